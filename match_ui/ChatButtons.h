#pragma once

#include "engine/core/Singleton.h"
#include "engine/ui/Button.h"

// Beside the board of an online match: open what can be written and said there.
class ChatButtons : public Singleton<ChatButtons> {
 public:
  // Nobody talks while their last words are still to be seen: off for that long, then on by itself.
  void SetResetEmojiAndMsg(bool usable);
  TEMPLATE_FIELDS(ChatAndEmoji, btnChat, btnEmoji, ChatToggleImage, EmojiToggleImage)

 private:
  void OnInstance() override;
  void OnFrame() override;
  void OnClickChat();
  void OnClickEmoji();

  Ref<SceneObject> ChatAndEmoji, ChatToggleImage, EmojiToggleImage;  // the marks say that the chat is off
  Ref<Button> btnChat, btnEmoji;
  double comeAt = 0;
};
