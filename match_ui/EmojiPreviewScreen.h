#pragma once

#include "engine/ui/Button.h"

// On the notice that an emoji is locked: shows how it moves, and the other locked ones beside it.
class EmojiPreviewScreen : public Component {
 public:
  // The emojis to page through, by their numbers, and the place of the one that was asked for.
  void SetNaivgation(std::vector<int> emojis, int first);
  TEMPLATE_FIELDS(notice, stage, emojiParent, leftBtn, rigthBtn, btnLook)

 private:
  void OnCreate() override;
  void OnEnable() override { SetShown(false); }
  void SetShown(bool on);
  void Navigation(int step);
  Routine ShowPreview(int emoji);

  std::vector<int> emojiIndexToshow;
  int currentIndex = 0;
  Ref<SceneObject> notice, stage, emojiParent;
  Ref<Button> leftBtn, rigthBtn, btnLook;
  Routine playing;
};
