#pragma once

#include <gtest/gtest.h>

#include "app/ScreenFlow.h"
#include "net/PlayerProfile.h"
#include "net/Purse.h"
#include "tests/TestFolder.h"
#include "tests/driver/Driver.h"

// The folder of an installation that is started several times; it is deleted with the test.
struct Installation {
  TestFolder data;
};

// How a failed test shows it.
inline void PrintTo(const Money& money, std::ostream* out) {
  *out << money.coins << " coins, " << money.gems << " gems, " << money.bricks << " bricks, "
       << money.energies << " energies";
}

// What a player has, as the server counts it.
inline Money MoneyAt(GameServer& server, const std::string& player) {
  auto own = server.players.Find(player)->profile;
  return {own.coins, own.gems, own.bricks, own.energies};
}

// And as the phone shows it.
inline Money MoneyShown(Driver& phone) {
  return phone.In([] {
    auto& own = ThePlayer();
    return Money{own.coins, own.gems, own.bricks, own.energies};
  });
}

// Plays until somebody is at home, and answers their id.
inline std::string WhoIsAtHome(Driver& game) {
  game.Until([&] { return game.Shows("MainMenuScreen") && ThePlayer().IsKnown(); });
  return game.In([] { return ThePlayer().UserId(); });
}

// The very first start: chooses the language, and sees what the game is about.
inline void PassTheStory(Driver& game) {
  game.Tap("confirmBtn");
  for (int page = 0; page < 3; ++page) game.Tap("checkPoin1Btn");
}

// And comes to the menu as a guest. Answers the player's id.
inline std::string NewPlayer(Driver& game) {
  PassTheStory(game);
  return WhoIsAtHome(game);
}

// From the login screen back into the game, past the present for whoever signs in.
inline void PlayAsGuest(Driver& game) {
  game.Tap("BtnGuest");
  game.Tap("Btn_Guest");
}
