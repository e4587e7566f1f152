/*
 * Writes the state of the socket and of the internet into two texts on every frame, green when
 * connected and red when not. Both are asked from InternetReachability, and shown only while
 * AppManager's activeCheat is on.
 */
#include "app/AppManager.h"
#include "app/Singleton.h"
#include "engine/template/Templates.h"
#include "engine/ui/Text.h"
#include "net/InternetReachability.h"

// For developers: how the connection stands, over whatever else is shown.
class ConnectionTexts : public WholeRun<ConnectionTexts> {
 public:
  // Both come from the template and are used unasked on every frame, so it has to provide both.
  Ref<::Text> Text_SocketState, Text_NetWorkState;
  TEMPLATE_FIELDS(Text_SocketState, Text_NetWorkState)

 private:
  void OnFrame() override {
    bool isOn = AppManager::Instance()->activeCheat;
    auto reachability = InternetReachability::Instance();
    Tell(*Text_SocketState, isOn, "Socket", reachability->IsSocketAvailable());
    Tell(*Text_NetWorkState, isOn, "Internet", reachability->IsAvailable());
  }
  static void Tell(::Text& text, bool isOn, const std::string& what, bool isConnected) {
    // Set on each frame, so switching activeCheat takes effect at once.
    text.Object().SetShown(isOn);
    text.Set(what + (isConnected ? " : Connected" : " : Disconnected"));
    text.SetTint(isConnected ? Color{0, 1, 0, 1} : Color{1, 0, 0, 1});
  }
};
COMPONENT(ConnectionTexts);
