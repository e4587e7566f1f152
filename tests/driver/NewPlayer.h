#pragma once

#include <gtest/gtest.h>

#include "app/AppManager.h"
#include "app/ScreenFlow.h"
#include "net/PlayerProfile.h"
#include "tests/TestFolder.h"
#include "tests/driver/Driver.h"

// The folder of an installation that is started several times; it goes with the test.
struct Installation {
  TestFolder data;
};

inline PlayerProfile& ThePlayer() {
  return *AppManager::Instance()->playerProfile;
}

// A first start: chooses the language and comes to the menu as a guest. Answers the player's id.
inline std::string NewPlayer(Driver& game) {
  game.Until([] { return bool(ScreenFlow::Instance()->GetLastPopup()); });
  game.Tap("confirmBtn");
  game.Until([&] { return game.Shows("MainMenuScreen") && ThePlayer().UserId() != "Default"; });
  return game.In([] { return ThePlayer().UserId(); });
}
