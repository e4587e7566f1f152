/*
 * Checks what becomes of the player's money, energy and city when requests are refused, lost,
 * repeated or answered in unusual ways. Requests are made mostly by calling CityRequests and
 * RaidRequests inside the game. Some tests replace single routes of the server to choose its
 * answer, and LostAnswers puts a middleman between phone and server that spoils one chosen
 * request. What the phone believes is then compared with what was expected or with what the server
 * has.
 */
#include "city/CityRequests.h"

#include <gtest/gtest.h>

#include "app/OfPlayer.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "city/MapAPIController.h"
#include "city/StarMilestoneClaim.h"
#include "city/raid/RaidRequests.h"
#include "city/raid/Raids.h"
#include "net/PlayerProfile.h"
#include "server/City.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"

namespace {

TEST(CityRequests, ARefusedRaidCostsNoEnergyHoweverOftenItIsTapped) {
  Driver game;
  NewPlayer(game);
  game.Play(5);
  auto energy = [&] { return game.In([] { return ThePlayer().energies; }); };
  for (int had : {1, 2, 9}) {
    game.In([&] {
      Of<Purse>().Take({.energies = had});
      RaidRequests::Instance()->RaidNow();
      RaidRequests::Instance()->RaidNow();
    });
    // Two taps, but at most one energy is taken in advance: 2 becomes 1 and 9 becomes 8, while a
    // single one isn't touched. A second later the refusal has arrived and the full number is
    // back.
    EXPECT_EQ(energy(), had == 1 ? 1 : had - 1);
    game.Play(1);
    EXPECT_EQ(energy(), had);
  }
}

TEST(CityRequests, ANewerMapAlsoReachesWhoeverStartedWithoutTheServer) {
  Driver game({.server = false});
  PassTheStory(game);
  EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
  // Without a server the phone has only the map it came with. Its version is noted before the
  // server starts, to compare with later.
  int known = game.In([] { return MapAPIController::Instance()->MapData().version; });
  game.StartServer();
  // Answers with the server's own map, one version higher. The map is changed in a copy, so the
  // configuration stays as it is.
  auto newer = [](Call& call) {
    auto map = call.server.configuration.Map();
    ++map.version;
    return ToTree(map);
  };
  game.Server().Add({{{"POST", MapPaths::FETCH_MAP_DATA_API, newer}}, {}, {}});
  EXPECT_TRUE(game.Until([&] { return MapAPIController::Instance()->MapData().version > known; }));
}

// What the player asks for reaches the server, but its answer is lost.
class LostAnswers : public testing::Test, protected FarServer {
 protected:
  // The bank gets 90 coins and a damage of 20, so that both collecting and repairing have
  // something to change. The phone has to fetch this before a test begins.
  LostAnswers() {
    City city(server, account);
    city.kept.hasBank = city.kept.hasShip = true;
    city.kept.balance = 90;
    city.kept.damage = 20;
    city.Save();
    game.In([] { MapAPIController::Instance()->FetchAllSpecialBusinessData(); });
    game.Play(5);
  }
  // Only this one request is spoiled, and the rest pass as usual. A further call replaces the
  // request chosen before.
  void Lose(const char* request) {
    middleman.harm = Middleman::Harm::Late;
    middleman.only = request;
  }
  Money AtServer() { return MoneyAt(server, account.id); }

  // The order matters: NewPlayer needs the running game, and both need the FarServer, which as a
  // base class is ready before them. The account is a copy from that time and doesn't follow later
  // changes at the server.
  Driver game{phone};
  PlayerAccount account = *server.players.Find(NewPlayer(game));
};

TEST_F(LostAnswers, WhatIsDoneInTheCityCounts) {
  // The phone can't work out the sum from the balance alone. The purses agree only if it learns
  // what the server really gave.
  account.profile.equippedItem.diceItemConfig.coinBoost = "20";  // the bank gives more than is in it
  server.players.Save(account);
  // Empty until the callback comes, so an answer that is missing can be told from a refusal.
  std::optional<bool> isHired, isRepaired;
  struct {
    const char* path;
    std::function<void()> ask;
    std::function<bool(const BankData&)> isDone;
  } cases[] = {
      {NetworkConstant::metaUpgradePoliceShield,
       [&] { CityRequests::Instance()->HirePolice(1, {}, [&](bool well) { isHired = well; }); },
       [](auto& bank) { return bank.currentShield == 1; }},
      {NetworkConstant::metaRepairBank,
       [&] { CityRequests::Instance()->RepairBank([&](bool well) { isRepaired = well; }); },
       [](auto& bank) { return bank.damagePercentage == 0; }},
      {NetworkConstant::metaBankClaimCoins, [&] { CityRequests::Instance()->ClaimMoneyFromBank(); },
       [](auto& bank) { return bank.balance == 0; }},
  };
  for (auto& [path, ask, isDone] : cases) {
    Lose(path);
    game.In(ask);
    EXPECT_TRUE(game.Until([&] { return isDone(*OfPlayer<PlayersCity>().bankData); })) << path;
    // Whatever still arrives late is in the purse by then, so a sum counted twice would show.
    game.Play(5);
    EXPECT_EQ(game.In([] { return Of<Purse>().AtServer(); }), AtServer()) << path;
    EXPECT_FALSE(game.Shows("txtMessage")) << "nothing went wrong";
  }
  EXPECT_EQ(isHired, true);
  EXPECT_EQ(isRepaired, true);
}

TEST_F(LostAnswers, ARepairedOrCollectedBankIsSeenBeforeTheServerTellsOfIt) {
  // With the bank's own data held up, the zeros below can't come from a fresh fetch. They must
  // follow from the repair and the collecting themselves, within one second.
  Lose(MapPaths::FETCH_SPECIAL_BUSINESS_DATA_API);
  game.In([] {
    CityRequests::Instance()->RepairBank([](bool) {});
    CityRequests::Instance()->ClaimMoneyFromBank();
  });
  game.Play(1);
  EXPECT_EQ(game.In([] { return OfPlayer<PlayersCity>().bankData->damagePercentage; }), 0);
  EXPECT_EQ(game.In([] { return OfPlayer<PlayersCity>().bankData->balance; }), 0);
}

TEST_F(LostAnswers, AShotIsFiredAgainButPaidOnce) {
  Money before = AtServer();
  game.In([] { RaidRequests::Instance()->RaidNow(); });
  EXPECT_TRUE(game.Until([&] { return game.Shows("fireButton"); }));
  game.Play(3);
  // Spoiled only now, because the raid has to be found and entered normally first.
  Lose(NetworkConstant::raidlaunch);
  game.Tap("fireButton");
  EXPECT_TRUE(game.Until([&] { return game.Text("txtMessage") == "Something went wrong"; }));
  middleman.harm = Middleman::Harm::None;
  // The first shot may have counted at the server although its answer was lost. Firing again must
  // bring its result without taking a second energy.
  game.Tap("fireButton");
  EXPECT_TRUE(game.Until([&] { return game.Shows("raidedCoinsLabel"); }));
  game.Play(10);
  EXPECT_EQ(AtServer().energies, before.energies - 1);
  EXPECT_EQ(game.In([] { return Of<Purse>().AtServer(); }), AtServer());
}

TEST(CityRequests, AClaimSaysWhetherItWasGranted) {
  Driver game;
  NewPlayer(game);
  std::optional<bool> granted;
  game.In([&] {
    // The callback gets a null reward when the claim is refused. The optional also shows that it
    // was called at all.
    CityRequests::Instance()->ClaimStarMilestoneData(1, 0, false,
                                                     [&](auto* reward) { granted = reward != nullptr; });
  });
  game.Play(1);
  EXPECT_EQ(granted, false) << "the player's city has no stars yet";
}

TEST(CityRequests, ARaidLeadsToWhomTheServerHasChosen) {
  Driver game;
  NewPlayer(game);
  game.Play(5);
  // Stands in for the server's choice. The amount is sent as bankBalance and must arrive in the
  // target as balance.
  auto opponent = [](Call&) {
    return ToTree(RaidOpponentProfile{._id = "u7", .name = "Amira", .image = 3, .bankBalance = 900});
  };
  game.Server().Add({{{"GET", NetworkConstant::raidfetch, opponent}}, {}, {}});
  game.In([] {
    Of<Purse>().Take({.energies = 5});
    RaidRequests::Instance()->RaidNow();
  });
  EXPECT_TRUE(game.Until([] { return IsIn(EScene::Raid); }));
  game.In([] {
    auto& target = OfPlayer<Raids>().userRaidData.data.raidUserProfile;
    EXPECT_EQ(target._id + " " + target.name, "u7 Amira");
    EXPECT_EQ(target.balance, 900);
    // Entering the raid has taken one of the five. It comes back below, as the raid is left
    // without a shot.
    EXPECT_EQ(ThePlayer().energies, 4);
    SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::None);
  });
  game.Play(5);
  EXPECT_EQ(game.In([] { return ThePlayer().energies; }), 5) << "whoever leaves without firing keeps it";
}

TEST(CityRequests, EachMilestoneThatTheCityHasReachedIsClaimedOnce) {
  Driver game;
  NewPlayer(game);
  game.Play(5);
  StarMilestoneRewards open{.type = "coins", .count = 10}, taken{.type = "gems", .count = 5, .claimed = true};
  // With three stars, milestone 1 is claimed once although two of its rewards are open, 2 is
  // skipped because it is taken, 3 is claimed, and 4 is still out of reach. That gives the two
  // entries expected below.
  std::vector<StarMilestoneData> milestones = {
      {1, {taken, open, open}}, {2, {taken}}, {3, {open}}, {4, {open}}};
  std::string claims;
  auto answer = [&](Call&) {
    Json list = Json::MakeArray();
    for (auto& milestone : milestones) list.Add(ToTree(milestone));
    return list;
  };
  auto claim = [&](Call& call) {
    auto wish = call.Body<CCliamStarData>();
    // Written down in the order of arrival, so a claim too many or a wrong order changes the text.
    claims += wish.stars + ":" + wish.index + ":" + wish.isBusinessCompleted + " ";
    return Json();
  };
  game.Server().Add({{{"GET", NetworkConstant::businessstarmilestonedata, answer},
                      {"POST", NetworkConstant::ClaimStarRewards, claim}},
                     {},
                     {}});
  game.In([] {
    ThePlayer().bStars = 3;
    CityRequests::Instance()->GetBusinessStarData();
  });
  game.Play(1);
  EXPECT_EQ(claims, "1:-1:1 3:-1:1 ");
}

}  // namespace
