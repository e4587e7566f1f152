#pragma once

#include "app/ChatPayloads.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"

// How many emojis, the first of the catalogue, go with a result.
constexpr int kResultEmojis = 6;

// What can be said about a result: a few words and faces, which show at the row of whoever says them.
class ResultChat : public Component {
 public:
  bool IsOpen() const { return chatPanel->IsShown(); }
  void Close();
  TEMPLATE_FIELDS(btnChat, chatPanel, btnCloseChat, texts, emojis)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void Open();
  void CloseByTap();
  void Say(EChatMsgType type, int index);
  void OnSent(bool wasSent);

  Ref<Button> btnChat, btnCloseChat;
  Ref<SceneObject> chatPanel, texts, emojis;
  Tween opening;
};
