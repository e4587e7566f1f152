
/*
 * Plays raids from both sides: the player's ship sails out and fires, and the player's own bank is
 * robbed or guarded by police. The fixture gives a new player a bank and alters the city directly
 * on the server. Change then has the game fetch the city, while ChangeUnseen leaves it to the game
 * to find out. The tests tap through the popups and compare what the phone shows with the server's
 * account.
 */
#include <gtest/gtest.h>

#include "account/LoginManager.h"
#include "app/FtueFSM.h"
#include "app/OfPlayer.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/SoundManager.h"
#include "base/Files.h"
#include "city/MapAPIController.h"
#include "city/raid/RaidRequests.h"
#include "city/raid/ShipController.h"
#include "engine/core/Stage.h"
#include "engine/ui/Button.h"
#include "net/PlayerProfile.h"
#include "phone/ShareSheet.h"
#include "server/City.h"
#include "tests/driver/CityView.h"
#include "tests/driver/NewPlayer.h"
#include "tutorial/Guide.h"

namespace {

// What a raid finds in the bank; of these 300 the tests expect it to take 60, shown as "-60".
constexpr int64_t kBalance = 300;

// A player with a bank, on the home screen.
class Raiding : public testing::Test {
 protected:
  explicit Raiding(Start start = {}) : game(std::move(start)) {
    // Must come before Change, which looks the account up by this id.
    id = NewPlayer(game);
    Change([](City& city) { city.kept.hasBank = true; });
  }

  // Returns a copy of the present account, so one taken earlier stays as it was and can be
  // compared with a later one.
  PlayerAccount Account() { return *game.Server().players.Find(id); }
  // What happens to the player's city while they look elsewhere.
  void ChangeUnseen(const std::function<void(City&)>& change) {
    auto account = Account();
    City city(game.Server(), account);
    change(city);
    city.Save();
  }
  // The second of play gives the answer to the fetch time to arrive.
  void Change(const std::function<void(City&)>& change) {
    ChangeUnseen(change);
    game.In([] { MapAPIController::Instance()->FetchAllSpecialBusinessData(); });
    game.Play(1);
  }
  void BeRaided() {
    Change([&](City& city) {
      // Filled up each time, so that a second raid finds as much as the first.
      city.kept.balance = kBalance;
      UserRaidLog raid;
      raid.raidTime = game.Server().Now();
      raid._userId = raid.userProfile._id = "somebody";
      raid.userProfile.name = "Captain Ada";
      city.LetRaid(raid, 500);
    });
  }
  // Also asks for the summary, which makes the game tell of the raid at once. Tests that use
  // BeRaided alone check that the game asks by itself, on coming home or on being resumed.
  void ComeRaider() {
    BeRaided();
    game.In([] { RaidRequests::Instance()->GetLastRaidSummary(); });
  }
  void EnterMap() {
    game.Tap("btnBrassmoor");
    EXPECT_TRUE(game.Until([&] { return IsIn(EScene::Map) && game.Shows("ship"); }));
    game.Play(3);
  }
  // Starts from the home screen, where EnterMap finds its button, and ends with the ship ready to
  // fire. The ship is given rather than built, so no bricks are needed.
  void SailOut() {
    Change([](City& city) { city.kept.hasShip = true; });
    EnterMap();
    TapInCity(game, "ship");
    game.Tap("raidButton");
    EXPECT_TRUE(game.Until([&] { return game.Shows("fireButton"); }));
    game.Play(3);
  }
  // After a raid the phone's coins, energies and stars must equal the server's. The 4 seconds come
  // first because won coins are added to the phone's count only after the result is shown.
  void ComeBackToTheMap() {
    EXPECT_TRUE(game.Until([&] { return IsIn(EScene::Map) && game.Shows("ship"); }));
    game.Play(4);
    auto account = Account();
    game.In([&] {
      EXPECT_EQ(ThePlayer().coins, account.profile.coins);
      EXPECT_EQ(ThePlayer().energies, account.profile.energies);
      EXPECT_EQ(ThePlayer().stars, account.profile.stars);
    });
  }
  // The server calls the answer later, at each request, so locals captured by reference must
  // outlive the last shot.
  void Answer(const char* path, std::function<Json(Call&)> answer) {
    game.Server().Add({{{"PUT", path, std::move(answer)}}, {}, {}});
  }

  Driver game;
  std::string id;
};

TEST_F(Raiding, ThePlayerRepairsTheShipAndBringsCoinsHome) {
  auto account = Account();
  game.Server().players.Book(account, {.bricks = 6}, "test");
  // The bricks were booked on the server; the phone has to fetch the profile to know that it can
  // pay for the ship.
  game.In([] { LoginManager::Instance()->GetUserProfile(); });
  EnterMap();
  TapInCity(game, "ship");
  game.Tap("buildBtn");
  EXPECT_TRUE(game.Until([] { return OfPlayer<PlayersCity>().shipData->isBuilt; }));
  game.Play(4);
  // Taken after the repair is done, so that the differences below come from the raid alone: one
  // energy spent, some coins won.
  auto before = Account().profile;
  TapInCity(game, "ship");
  game.Tap("raidButton");
  game.Play(0.5);
  EXPECT_TRUE(game.In([] { return SoundManager::Instance()->isSfxPlaying(EAudioSource::AUDIO_SOURCE_SFX2); }))
      << "its horn goes on while it sails";
  game.Tap("fireButton");
  EXPECT_TRUE(game.Until([&] { return game.Shows("raidedCoinsLabel"); }));
  EXPECT_EQ(game.In([] { return ThePlayer().coins; }), before.coins) << "they haven't landed yet";
  game.Play(0.8);
  game.Shot(testing::TempDir() + "raid-won.png");
  ComeBackToTheMap();
  EXPECT_EQ(Account().profile.energies, before.energies - 1);
  EXPECT_GT(Account().profile.coins, before.coins);
}

TEST_F(Raiding, TwoTapsOnFireAreOneShot) {
  int shots = 0;
  bool isWin = false;
  Answer(NetworkConstant::raidlaunch, [&](Call&) {
    ++shots;
    return ToTree(RaidLauchData{.raidCoins = 70, .isRaidWin = isWin});
  });
  SailOut();
  for (bool outcome : {true, false}) {
    isWin = outcome;
    // Both clicks come within one call, with no frame between them in which the button could be
    // disabled.
    game.In([&] {
      auto fire = game.Find("fireButton")->Get<Button>();
      fire->Click();
      fire->Click();
    });
    EXPECT_TRUE(game.Until([&] { return game.Shows("raidedCoinsLabel"); }));
    EXPECT_EQ(game.Text("raidedCoinsLabel"), "70");
    EXPECT_EQ(game.Text("resultTitle"), isWin ? "What a raid!" : "Well defended!");
    EXPECT_EQ(game.Shows("BtnShare"), isWin);
    if (isWin) game.Tap("BtnShare");
    ComeBackToTheMap();
    if (!isWin) break;
    TapInCity(game, "ship");
    game.Tap("raidButton");
    EXPECT_TRUE(game.Until([&] { return game.Shows("fireButton"); }));
  }
  // Two sailings with two clicks each make four clicks, but only one launch per sailing may reach
  // the server.
  EXPECT_EQ(shots, 2);
  std::string words = game.In([] { return Of<ShareSheet>().copied; });
  EXPECT_NE(words.find("coins in a raid"), std::string::npos) << words;
}

TEST_F(Raiding, WhoeverClosesThePopupBeforeTheShipHasSailedStays) {
  Change([](City& city) { city.kept.hasShip = true; });
  EnterMap();
  TapInCity(game, "ship");
  game.Play(1);
  // The raid is ordered and the popup closed in the same moment; 5 seconds later the map must
  // still be there.
  game.In([&] {
    for (auto button : {"raidButton", "closeBtn"}) game.Find(button)->Get<Button>()->Click();
  });
  game.Play(5);
  EXPECT_TRUE(game.In([] { return IsIn(EScene::Map); }));
}

TEST_F(Raiding, AShotThatTheServerRefusesCostsNothing) {
  // Read before the shot: an energy that the phone takes off on firing has to be back after the
  // refusal.
  auto energies = Account().profile.energies;
  Answer(NetworkConstant::raidlaunch, [](Call&) -> Json { throw Refusal("no"); });
  SailOut();
  game.Tap("fireButton");
  EXPECT_TRUE(game.Until([&] { return game.Text("txtMessage") == "Something went wrong"; }));
  ComeBackToTheMap();
  EXPECT_EQ(game.In([] { return ThePlayer().energies; }), energies);
}

TEST_F(Raiding, WithoutTheServerTheShipWaits) {
  SailOut();
  game.StopServer();
  game.Play(10);
  game.Tap("fireButton");
  game.Tap("btnRetry");  // in vain
  // The first retry meets a stopped server, the second one that is running again. The shot must
  // then go through without another tap on fireButton.
  game.StartServer();
  game.Play(15);
  game.Tap("btnRetry");  // which fires
  EXPECT_TRUE(game.Until([&] { return game.Shows("raidedCoinsLabel"); }));
}

TEST_F(Raiding, WhoeverWasRaidedIsToldAndTakesRevenge) {
  Change([](City& city) { city.kept.hasShip = true; });
  ComeRaider();
  EXPECT_TRUE(game.Until([&] { return game.Shows("revengeBtn"); }));
  EXPECT_EQ(game.Text("panel/playerName"), "Captain Ada");
  EXPECT_EQ(game.Text("CoinsWon1"), "-60");
  game.Tap("revengeBtn");  // leads to the ship
  game.Tap("raidButton");
  // The target is picked from a list: tapping the raider's row closes it, and the opponent's panel
  // then bears the raider's name.
  game.Tap("Btn_Revenge");
  EXPECT_TRUE(game.Until([&] { return game.Shows("Content_Players"); }));
  game.Tap("RevengeRow(Clone)/Btn_Revenge");
  EXPECT_TRUE(game.Until([&] { return !game.Shows("Content_Players"); }));
  EXPECT_EQ(game.Text("opponentPlayerPanel/playerName"), "Captain Ada");
  game.Tap("fireButton");
  game.Back();                        // the list is closed, and the ship stays
  game.Tap("RaidResultPopUp/touch");  // before the coins have flown
  ComeBackToTheMap();
  EXPECT_EQ(Account().profile.analytics.revengeCount, 1);
}

TEST_F(Raiding, WhatHasHappenedMeanwhileShowsWhereverThePlayerLooks) {
  ChangeUnseen([](City& city) { city.kept.shields = 1; });
  // Opening the shields must itself fetch the city, as nothing else has told the phone of the new
  // one.
  game.Tap("PlayerShields");
  EXPECT_TRUE(game.Until([] { return OfPlayer<PlayersCity>().bankData->currentShield == 1; }));
  game.Back();
  game.Play(1);
  ChangeUnseen([](City& city) { city.kept.damage = 20; });
  EnterMap();
  EXPECT_TRUE(game.Until([&] { return game.Shows("PiggyDamaged(Clone)"); }));
  game.StopServer();
  game.Play(10);
  game.StartServer();
  // Mended while the phone stays on the map; the damage must vanish without a tap, even after the
  // server was away.
  ChangeUnseen([](City& city) { city.kept.damage = 0; });
  EXPECT_TRUE(game.Until([&] { return !game.Shows("PiggyDamaged(Clone)"); }));
  ChangeUnseen([](City& city) { city.LetRaid({.raidTime = city.server.Now()}, 500); });
  game.Tap("btn_RaidLog");
  // The raid has only just happened, and the list shows that as one minute, not zero.
  EXPECT_TRUE(game.Until([&] { return game.Text("whenRaided") == "1 min ago"; }));
  // Moves the clock on by 7200 seconds and resumes the game, whereupon the list that is still open
  // must say 2 h.
  game.TheLoop().Advance(2 * 3600);
  game.In([] { Of<Stage>().Pause(false); });
  EXPECT_TRUE(game.Until([&] { return game.Text("whenRaided") == "2 h ago"; }));
}

TEST_F(Raiding, IsToldOnceEvenIfTheServerHearsNothingOfIt) {
  // Both calls get an empty answer in place of the server's own work, so the phone has to remember
  // for itself which raid it has told of.
  game.Server().Add({{{"POST", NetworkConstant::metaReadRaidSummary, [](Call&) { return Json(); }},
                      {"GET", NetworkConstant::metaRaidLogPopUp, [](Call&) { return Json(); }}},
                     {},
                     {}});
  ComeRaider();
  game.Tap("okBtn");
  // Asks for the same raid once more; no second popup may come of it.
  game.In([] { RaidRequests::Instance()->GetLastRaidSummary(); });
  game.Play(3);
  EXPECT_FALSE(game.Shows("okBtn"));
  ComeRaider();
  EXPECT_TRUE(game.Until([&] { return game.Shows("Btn_RaidLog"); }))
      << "another one, and now there is a list";
}

TEST_F(Raiding, IsToldToWhoComesHomeFromAMatch) {
  game.Tap("btnComputer");
  game.Tap("btnPlay");
  ASSERT_TRUE(game.Until([] { return IsIn(EScene::Ludo); }));
  // The raid falls into the match, and nobody asks for its summary here: going to the menu has to
  // bring the popup.
  BeRaided();
  game.In([] { SceneTransition::Instance()->GoToMenu(); });
  game.Tap("okBtn");
  EXPECT_TRUE(game.Until([&] { return !Account().profile.raidPopup; })) << "no news on another phone";
}

TEST_F(Raiding, IsToldToTheAnalyticsWithTheBankOfWhoeverWasAway) {
  ChangeUnseen([](City& city) { city.LetRaid({}, 500); });
  game.In([] {
    // With the city emptied and the profile reset, what the event says of the bank can come only
    // from the login.
    OfPlayer<PlayersCity>() = {};  // as at a start
    ThePlayer().setDefaultValues();
    LoginManager::Instance()->LoginClicked();
  });
  EXPECT_TRUE(game.Until([&] {
    // The file may not exist yet, which counts as empty until the event has been written.
    return Files::Read(game.Data() + "/analytics.jsonl").value_or("").find("got_raided_1_1") !=
           std::string::npos;
  }));
}

TEST_F(Raiding, PoliceKeepsARaiderOut) {
  auto energies = Account().profile.energies;
  game.Tap("PlayerShields");
  game.Tap("hireApolice");
  EXPECT_TRUE(game.Until([] { return OfPlayer<PlayersCity>().bankData->currentShield == 1; }));
  EXPECT_TRUE(game.Until([&] { return !game.Shows("hireApolice"); }));
  EXPECT_EQ(game.In([] { return ThePlayer().energies; }), energies - 1);
  // The one shield is used up in place of the money: the balance stays at 300 and the shields go
  // from 1 to 0.
  ComeRaider();
  EXPECT_TRUE(game.Until([&] { return game.Shows("raidFailedPanel"); }));
  game.Tap("okBtn");
  EXPECT_EQ(game.In([] { return OfPlayer<PlayersCity>().bankData->balance; }), kBalance);
  EXPECT_EQ(game.In([] { return OfPlayer<PlayersCity>().bankData->currentShield; }), 0);
}

TEST_F(Raiding, WhoeverWasRobbedWhileAwayFromTheMapIsLedToThePolice) {
  EnterMap();
  BeRaided();
  // Resuming the game is what makes it look for raids while the map stays open.
  game.In([] { Of<Stage>().Pause(false); });
  EXPECT_TRUE(game.Until([&] { return game.Shows("alertOneAccept"); }));
  EXPECT_EQ(game.Text("raider/playerName"), "Captain Ada");
  EXPECT_EQ(game.Text("raidCoins"), "-60");
  game.Tap("alertOneAccept");
  EXPECT_TRUE(game.Until([&] { return !Account().profile.raidPopup; })) << "no news on another phone";
  // The second alert needs the server. A tap without it must leave the button there to be tapped
  // again.
  game.StopServer();
  game.Play(10);
  game.Tap("AlertTwoAccept");  // in vain
  game.StartServer();
  game.Play(10);
  game.Tap("AlertTwoAccept");
  EXPECT_TRUE(game.Until([&] { return game.Shows("hireHand"); }));
  game.Back();
  game.Play(5);
  EXPECT_FALSE(game.Shows("RaidAlert"));
  game.Tap("btn_Home");
  EXPECT_TRUE(game.Until([] { return IsIn(EScene::Menu); }));
  game.Play(5);
  EXPECT_FALSE(game.Shows("revengeBtn") || game.Shows("Btn_RaidLog")) << "it is told once";
}

// Starts in the middle of the tutorial, though the base fixture has already given the city its
// bank.
struct RaidedNewcomer : Raiding {
  RaidedNewcomer() : Raiding({.firstLevel = int(eFTUEState::BuildFirstBuildingComplete)}) {}
};

TEST_F(RaidedNewcomer, IsToldByTheLionAlone) {
  // Two raids one after the other: the first meets a shield, the second finds the bank full and
  // unguarded.
  ChangeUnseen([](City& city) {
    city.kept.shields = 1;
    city.LetRaid({}, 500);  // one whom the police has stopped
  });
  EnterMap();
  ChangeUnseen([](City& city) {
    city.kept.balance = kBalance;
    city.LetRaid({}, 500);
  });
  TapInCity(game, "bank");  // which hears of it before the profile does
  game.Play(1);
  game.Back();
  game.Play(1);
  EXPECT_FALSE(game.Shows("RaidAlert"));
  game.In([] { LoginManager::Instance()->GetUserProfile(); });
  // The guide has to point at the bank and then at its repair button. It may have no target
  // between two steps, hence the check before the name is read.
  for (auto name : {"bank", "repairBtn"}) {
    EXPECT_TRUE(game.Until(
        [&] { return Guide::Instance()->Target() && Guide::Instance()->Target()->Name() == name; }));
    game.Tap(name);
  }
  EXPECT_TRUE(game.Until([] { return FtueFSM::IsCurrentState(eFTUEState::allFTUECompleted); }));
  game.Back();
  game.Play(5);
  EXPECT_FALSE(game.Shows("RaidAlert"));
}

TEST_F(Raiding, WhoHiresPoliceIsShownTheGuardedBank) {
  EnterMap();
  // Turns the view to the ship first, so that it doesn't rest on the bank when the police is
  // hired.
  game.In([] {
    auto map = MapSceneController::Instance();
    map->LookAt(*map->shipController);
  });
  game.Play(2.5);
  EXPECT_TRUE(game.Shows("barNotification"));
  game.Tap("btn_DownArrow");
  game.Play(1);
  game.Tap("btn_Shield");
  game.Tap("hireApolice");
  EXPECT_TRUE(game.Until([&] { return !game.Shows("hireApolice"); }));
  game.Play(1);
  EXPECT_TRUE(game.Shows("ShieldAnimation(Clone)"));
  game.Tap("bank");
}

}  // namespace
