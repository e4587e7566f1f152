#pragma once

#include <deque>
#include <string>
#include <vector>

#include "app/Singleton.h"
#include "engine/template/Fields.h"
#include "engine/ui/Text.h"

enum class ToastMsgType { Sequential, Non_Sequential };

// Short messages that slide up and go: they wait in one queue, and only a non-sequential one doesn't wait its
// turn. The usual English messages are shown in the player's language.
class ToastManager : public WholeRun<ToastManager> {
 public:
  void ShowToast(const std::string& message, ToastMsgType type = ToastMsgType::Sequential);
  // Says whether the internet or the server is missing; nothing when neither is.
  void ShowConnectionToast(ToastMsgType type = ToastMsgType::Sequential);
  void ShowToastNoSocket() { ShowConnectionToast(); }
  void ShowToastNoInternet() { ShowConnectionToast(); }
  // For developers.
  void ShowErrorToast(const std::string& message, ToastMsgType type = ToastMsgType::Sequential);
  void ClearPool();
  void RemoveMessage();

  std::vector<Ref<SceneObject>> ToastObjs;  // a message, no internet, no server
  Ref<::Text> txtMessage;
  float animdelay = 0.5f;
  TEMPLATE_FIELDS(ToastObjs, txtMessage)

 private:
  void OnInstance() override;
  void OnFocus(bool focused) override;
  void Start(ToastMsgType type, int kind);
  void Slide(SceneObject& toast);
  Routine RunQueue(int kind);
  Routine ShowNow();
  void Vibrate();

  std::deque<std::string> qMessages;
  Ref<SceneObject> toastObj;
  Vec2 toastObjPos;
  bool bStartRoutine = false;
};
