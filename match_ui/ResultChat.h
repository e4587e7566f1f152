#pragma once

#include "engine/ui/Button.h"
#include "match/ChatPayloads.h"

// How many emojis, the first of the catalogue, go with a result.
constexpr int kResultEmojis = 6;

// What can be said about a result: a few words and faces, which show at the row of whoever says them.
class ResultChat : public Component {
 public:
  TEMPLATE_FIELDS(btnChat, chatPanel, btnCloseChat, texts, emojis)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void Toggle();
  void Say(EChatMsgType type, int index);
  void OnSent(bool wasSent);

  Ref<Button> btnChat, btnCloseChat;
  Ref<SceneObject> chatPanel, texts, emojis;
};
