#pragma once

#include <gtest/gtest.h>

#include "tests/driver/NewPlayer.h"
#include "tests/driver/PlayMatch.h"

// At home with the first coins, for the first time. Answers the player's id.
inline std::string NewDeveloper(Driver& game) {
  PassTheStory(game);
  for (auto button : {"Btn_Ok", "btnConfirm"}) game.Tap(button);
  game.Until([&] { return game.Shows("MainMenuScreen") && ThePlayer().coins > 0; });
  game.Play(2);
  return game.In([] { return ThePlayer().UserId(); });
}

// From the result back to a quiet home.
inline void ComeHome(Driver& game) {
  LeaveResult(game);
  game.Play(1);
  if (game.Shows("AdPage(Clone)")) game.Tap("btnClose");
  game.Until([&] { return game.Shows("MainMenuScreen"); });
  // What greets the player there.
  for (int popups = 0; popups < 5; ++popups) {
    game.Play(2);
    game.In([] { ScreenFlow::Instance()->RemoveAllActivePopups(); });
  }
}

// For developers, who choose in the lobby where their tokens begin.
inline void BeginNearHome(Driver& game) {
  for (auto [field, place] :
       {std::pair("token1", "55"), {"token2", "54"}, {"token3", "53"}, {"token4", "52"}}) {
    game.Tap(field);
    game.Type(place);
  }
}

// For them, too: by the quick rules one token at home is enough. The button at home names the table.
inline void WinAMatch(Driver& game, const std::string& table) {
  auto isOver = [] { return ScreenFlow::Instance()->CurrentActiveScreen() == "OnlineResultScreen"; };
  auto hasWon = [&] { return isOver() && TheBoard().OwnSeat().place == 0; };
  for (int tries = 0; tries < 20 && !game.In(hasWon); ++tries) {
    if (game.In(isOver)) ComeHome(game);
    game.Tap(table);
    game.Tap("QuickBtn");
    BeginNearHome(game);
    game.Tap("btnPlay");
    ASSERT_TRUE(PlayUntil(game, isOver));
  }
  game.Play(4);
}
