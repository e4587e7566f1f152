#include "city/Raids.h"

#include <gtest/gtest.h>

#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "city/CityRequests.h"
#include "city/MapAPIController.h"
#include "net/LoginManager.h"
#include "server/City.h"
#include "tests/driver/NewPlayer.h"

namespace {

class Raiding : public testing::Test {
 protected:
  Raiding() { id = NewPlayer(game); }

  PlayerAccount Account() { return *game.Server().players.Find(id); }
  // Changes what the server keeps of the player's city.
  void Change(const std::function<void(CityRecord&)>& change) {
    auto account = Account();
    City city(game.Server(), account);
    change(city.kept);
    city.Save();
    game.In([] { MapAPIController::Instance()->FetchAllSpecialBusinessData(); });
    game.Play(1);
  }
  void Give(Balances gift) {
    auto account = Account();
    game.Server().players.Book(account, gift, "test");
    game.In([] { LoginManager::Instance()->GetUserProfile(); });
    game.Play(1);
  }
  void EnterMap() {
    game.Tap("btnBrassmoor");
    EXPECT_TRUE(game.Until([&] { return game.Shows("ship"); }));
    game.Play(3);
  }
  void ExpectTheServersBalance() {
    game.Play(4);
    auto account = Account();
    game.In([&] {
      EXPECT_EQ(ThePlayer().coins, account.profile.coins);
      EXPECT_EQ(ThePlayer().energies, account.profile.energies);
      EXPECT_EQ(ThePlayer().stars, account.profile.stars);
    });
  }

  Driver game;
  std::string id;
};

TEST_F(Raiding, ThePlayerRepairsTheShipAndBringsCoinsHome) {
  Give({.bricks = 6});
  Change([](CityRecord& city) { city.hasBank = true; });
  EnterMap();
  game.Tap("ship");
  game.Play(1);
  game.Tap("buildBtn");
  EXPECT_TRUE(game.Until([] { return OfPlayer<PlayersCity>().shipData->isBuilt; }));
  game.Play(3);
  game.Tap("ship");
  game.Play(1);
  auto before = Account().profile;
  game.Tap("raidButton");
  game.Tap("fireButton");
  EXPECT_TRUE(game.Until([&] { return game.Shows("raidedCoinsLabel"); }));
  EXPECT_TRUE(game.Until([&] { return IsIn(EScene::Map) && game.Shows("ship"); }));
  ExpectTheServersBalance();
  EXPECT_EQ(Account().profile.energies, before.energies - 1);
  EXPECT_GT(Account().profile.coins, before.coins);
}

}  // namespace
