#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/core/Singleton.h"
#include "engine/template/Fields.h"
#include "engine/ui/Text.h"

enum class ToastMsgType { Sequential, Non_Sequential };

// Short messages that slide in from above, stay as long as it takes to read them, and go. They take turns,
// except that a non-sequential one doesn't wait. One that is repeated while it waits or shows appears only
// once. A change of scene drops them all; later ones are shown.
//
// The usual English messages are shown in the player's language.
class ToastManager : public WholeRun<ToastManager> {
 public:
  void ShowToast(const std::string& message, ToastMsgType type = ToastMsgType::Sequential);
  // Says whether the internet or the server is missing; nothing when neither is.
  void ShowConnectionToast(ToastMsgType type = ToastMsgType::Sequential);
  // For developers: what the player needn't know, and a request that failed.
  void ShowErrorToast(const std::string& message, ToastMsgType type = ToastMsgType::Sequential);
  void ShowErrorToast(int status);
  void ClearPool();

  std::vector<Ref<SceneObject>> ToastObjs;  // a message, no internet, no server
  Ref<::Text> txtMessage;
  float animdelay = 0.5f;  // seconds for the slide
  TEMPLATE_FIELDS(ToastObjs, txtMessage)

 private:
  struct Toast {
    size_t sign = 0;   // its place in ToastObjs
    std::string text;  // of a message
    bool operator==(const Toast&) const = default;
  };
  void OnInstance() override;
  void Start(const Toast& toast, ToastMsgType type);
  Routine ShowAll();
  void Slide();
  void Prolong();

  std::deque<Toast> qMessages;  // the first one shows
  Routine showing;
  double readBy = 0;
  Ref<SceneObject> toastObj;
  Vec2 toastObjPos;
};
