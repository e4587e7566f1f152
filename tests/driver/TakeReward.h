#pragma once

#include <gtest/gtest.h>

#include "tests/driver/Driver.h"

// Taps through an open reveal until all of its cards are shown.
inline void ShowAllCards(Driver& game) {
  ASSERT_TRUE(game.Until([&] { return game.Shows("ChestReveal(Clone)"); }));
  for (int taps = 0; taps < 60 && !game.Shows("claimBtn"); ++taps) {
    game.Tap(game.Shows("okBtn") ? "okBtn" : "touch");  // some are greeted
    game.Play(0.5);
  }
}

// And takes them: everything has landed, and it is over.
inline void TakeWhatIsInIt(Driver& game) {
  ShowAllCards(game);
  game.Tap("claimBtn");
  EXPECT_TRUE(game.Until([&] { return !game.Shows("ChestReveal(Clone)"); }));
  game.Play(3);
}
