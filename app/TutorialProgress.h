#pragma once

#include <optional>

// How far the player has come in the tutorials: `OfPlayer<TutorialProgress>()`.
struct TutorialProgress {
  int ftueLevel = 0;  // an eFTUEState
  // Once an account has moved to the newer tutorials it stays there.
  bool isNewFtueMig = false, isNewBankFtueMig = false, isNewBuildFtueMig = false;
  bool isStoryTold = false;  // just now: the first tutorial follows at once
  // Earned in the first match, which is over: only its bricks are still to be collected.
  std::optional<int> extraBricks;
};

// On the device: 1 once the player has heard the story, or needn't.
inline constexpr const char* kStoryCheckpoint = "FtueCheckPont";

// Whether guests are still to be asked if they want to keep what they have. On the device from the last step
// or the first finished city on, whichever comes first.
inline constexpr const char* kSignInOffer = "SignInOffer";
