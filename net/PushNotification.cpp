#include "base/Log.h"
#include "engine/Device.h"
#include "engine/core/Singleton.h"
#include "engine/template/Templates.h"
#include "net/InternetReachability.h"
#include "phone/PushService.h"

// Keeps the token by which this device gets push messages; every login tells it to the game server.
class PushNotification : public WholeRun<PushNotification> {
 private:
  void OnStart() override {
    auto& service = Of<PushService>();
    service.onToken += Handler(this, &PushNotification::OnTokenReceived);
    service.onMessage += Handler(this, &PushNotification::OnMessageReceived);
    GetTokenAsync();
  }
  Routine GetTokenAsync() {
    co_await Until([] { return InternetReachability::Instance()->IsReachable(); });
    Of<PushService>().RequestToken();
  }
  void OnTokenReceived(std::string token) { Of<Device>().Protected().Set("fcmtoken", token); }
  void OnMessageReceived(std::string sender) { Log::Info("Received a new message from: {}", sender); }
};
COMPONENT(PushNotification);
