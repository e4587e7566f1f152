#pragma once

#include "app/Speech.h"
#include "app/Spotlight.h"
#include "engine/core/Singleton.h"

// The pages of the practice match, in the order in which they come.
enum class EFtueIngameScreen {
  FtueNone,
  DiceRollFtue1,
  DiceRollFtue2,
  TokenInputFtue,
  TokenMoveFromStartFtue,
  DiceInput3Ftue,
  TokenKillFtue,
  DiceInput4Ftue,
  DiceInput5Ftue,
  TokenTapFtue,
  TokenAccumalationFtue,
  DiceInput6Ftue,
  WinGameTokenMoveFtue_1,
  WinGameTokenMoveFtue_2,
};

// Leads through the practice match, over its board: on each page the lion says what is next, and a hand
// points at it. The states of that match turn the pages; in others nothing is seen of them.
class FtueScreenFlow : public Singleton<FtueScreenFlow> {
 public:
  // The next one. For dice all else is darkened; for a move the board is to be seen.
  void ShowNextScreen(SceneObject& target, bool isDice = false);
  // Back to the page before it: its tap comes once more.
  void ShowPrevScreen(SceneObject& target);
  // Until the next page only the board is seen.
  void Hide();
  EFtueIngameScreen CurrentScreen() const { return current; }
  // What the player is to tap; none while they only watch.
  Ref<SceneObject> Target() const { return target; }

  // Turns pass that nobody wants to watch: says so on a curtain over the table, behind which it is changed.
  Routine CoverTable(std::function<void()> change);
  TEMPLATE_FIELDS(light, hand, speech, cover)

 private:
  void OnInstance() override;
  void OnFrame() override;
  void Show(SceneObject& target);

  EFtueIngameScreen current = EFtueIngameScreen::FtueNone;
  bool isDice = false;
  Ref<SceneObject> target, hand;
  Ref<Spotlight> light;
  Ref<Speech> speech;
  Ref<Fader> cover;
};
