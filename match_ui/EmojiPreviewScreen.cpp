/*
 * Pages through a list of emojis and repeats the animation of the current one. SetNaivgation has
 * to come before the screen is enabled, since SetShown then decides from the list whether btnLook
 * can be pressed.
 */
#include "match_ui/EmojiPreviewScreen.h"

#include <algorithm>

#include "engine/template/Templates.h"
#include "match/board/SeatChat.h"

COMPONENT(EmojiPreviewScreen);

void EmojiPreviewScreen::OnCreate() {
  leftBtn->onClick += {this, [this] { Navigation(-1); }};
  rigthBtn->onClick += {this, [this] { Navigation(1); }};
  btnLook->onClick += {this, [this] {
                         SetShown(true);
                         // A step of 0 plays the emoji that was asked for.
                         Navigation(0);
                       }};
}

void EmojiPreviewScreen::SetNaivgation(std::vector<int> emojis, int first) {
  emojiIndexToshow = std::move(emojis);
  currentIndex = first;
}

void EmojiPreviewScreen::SetShown(bool on) {
  notice->SetShown(!on);
  stage->SetShown(on);
  btnLook->SetUsable(!on && !emojiIndexToshow.empty());
}

void EmojiPreviewScreen::Navigation(int step) {
  int last = int(emojiIndexToshow.size()) - 1;
  if (last < 0) return;
  // Held at the ends: of three emojis, a step of 1 from place 2 stays at 2.
  currentIndex = std::clamp(currentIndex + step, 0, last);
  leftBtn->Object().SetShown(currentIndex > 0);
  rigthBtn->Object().SetShown(currentIndex < last);
  // The loop stops before its copies go, or it would keep adding new ones beside the next preview.
  playing.Stop();
  for (auto& old : emojiParent->Children()) old->DestroyNow();
  playing = ShowPreview(emojiIndexToshow[size_t(currentIndex)]);
}

// Again and again, until another one is asked for.
Routine EmojiPreviewScreen::ShowPreview(int emoji) {
  for (;;) {
    auto shown = Of<Templates>().Copy<EmojiAnimObj>("Emoji", *emojiParent);
    co_await shown->PerformAnimation(emoji, emojiParent);
  }
}
