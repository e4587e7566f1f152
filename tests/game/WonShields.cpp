/*
 * Wins an online match for four, once with no shields and once with as many as the bank allows,
 * and compares what the app then shows with what the server holds.
 */
#include <gtest/gtest.h>

#include "city/MapAPIController.h"
#include "server/City.h"
#include "tests/driver/WinMatch.h"

namespace {

TEST(WonShields, GuardTheBankOrLeaveBricksWhereItHasAll) {
  Driver game({.developer = true});
  std::string player = NewDeveloper(game);
  int most = game.Server().configuration.Prices().bank.shields;
  for (int before : {0, most}) {
    auto winner = *game.Server().players.Find(player);
    City city(game.Server(), winner);
    city.kept.hasBank = true;
    city.kept.shields = before;
    // The city is changed on the server, so the app must fetch it before the match.
    city.Save();
    game.In([] { MapAPIController::Instance()->FetchAllSpecialBusinessData(); });
    WinAMatch(game, "btnOnline4P");
    if (before == most) {
      EXPECT_TRUE(game.Until([&] { return game.Shows("shieldDiscard_Hud"); }));
    }
    ComeHome(game);
    EXPECT_EQ(MoneyShown(game), MoneyAt(game.Server(), player));
    EXPECT_EQ(game.Text("shieldCount"), fmt::format("{}/{}", std::min(before + 1, most), most));
  }
}

}  // namespace
