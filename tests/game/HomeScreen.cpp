/*
 * Plays through the home screen: its buttons, the ways out and back, quick taps, the counters of
 * coins and gems, and what the city's button tells. Each test starts a game of its own and waits
 * until the connection and the city's data are there, since several of them change that data
 * directly. Changes are made inside the game with In and then given time to show. Where a test is
 * about speed, it taps at places instead of waiting for buttons. The last tests ask the lobbies
 * and the map for their values without looking at the screen.
 */
#include <gtest/gtest.h>

#include "app/AddressableDownloadController.h"
#include "app/ItemCollectAnimationManager.h"
#include "app/OfPlayer.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "base/Files.h"
#include "base/Text.h"
#include "city/MapAPIController.h"
#include "engine/Device.h"
#include "engine/input/Input.h"
#include "engine/ui/Painter.h"
#include "lobby/LobbieConfigManager.h"
#include "match/TheMatch.h"
#include "menu/LastMatch.h"
#include "menu/MenuPlans.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/QuickTaps.h"

namespace {

// A failed ASSERT leaves only this function, and the calling test goes on. Callers rely on
// bankData and mapUserData being there, as they use both without looking.
void ComeHome(Driver& game) {
  NewPlayer(game);
  ASSERT_TRUE(game.Until([&] {
    return CBestHttpNetworkManager::Instance()->IsConnected() && OfPlayer<PlayersCity>().bankData &&
           OfPlayer<PlayersCity>().mapUserData;
  }));
  game.Play(2);
}

TEST(HomeScreen, EveryWayOutLeadsBack) {
  Driver game;
  ComeHome(game);
  auto isHome = [&] {
    return ScreenFlow::Instance()->CurrentActiveScreen() == "MainMenuScreen" &&
           !ScreenFlow::Instance()->IsPopActive();
  };
  for (auto button : {"btnPrivate", "btnBrassmoor", "Btn_FreeRewards", "btnDailyGoals", "Btn_Leaderboard",
                      "Btn_FeedbackForm", "btn_Setting", "btn_CoinsBuy", "btn_EnergyBuy", "Btnprofile",
                      "friends", "ranking", "inventory", "store"}) {
    SCOPED_TRACE(button);
    game.Tap(button);
    EXPECT_TRUE(game.Until([&] { return !isHome(); }));
    game.Play(1);
    // What plays on the map is seen first.
    for (int presses = 0; presses < 5 && !game.In(isHome); ++presses) {
      game.Back();
      game.Play(2);
    }
    EXPECT_TRUE(game.Until(isHome));
    game.Play(0.5);
  }
}

TEST(HomeScreen, ThePlacesOfTheFooterStayWhereTheyAreHoweverQuicklyTheyAreTapped) {
  Driver game;
  ComeHome(game);
  // Taken before the first tap. The back key comes 0.1 seconds after each press, while the footer
  // may still be moving, and six rounds would add up even a small drift.
  Vec2 before = game.Find("footerBtn/home/icon")->Position();
  for (int taps = 0; taps < 6; ++taps) {
    game.Press(*game.Find("ranking"));
    game.Play(0.1);
    game.Back();
    game.Play(1);
  }
  EXPECT_EQ(game.Find("footerBtn/home/icon")->Position().y, before.y);
}

TEST(HomeScreen, ASecondTapOnWhatClosesOpensNothingBelowIt) {
  Driver game;
  ComeHome(game);
  game.Tap("chestBtn");
  game.Play(1);
  // The taps that follow the first fall where the closed popup was. One that reached a button
  // below would open another screen.
  TapQuickly(game, "ok");
  game.Play(2);
  EXPECT_EQ(game.In([] { return ScreenFlow::Instance()->CurrentActiveScreen(); }), "MainMenuScreen");
}

// Each way is gone twice. The first time is slow and notes where every button lies, the second
// taps at those places every 0.05 seconds without looking whether the button is there yet.
TEST(HomeScreen, WhoeverKnowsTheWayGoesItWithoutWaiting) {
  Driver game;
  ComeHome(game);
  const std::vector<std::vector<std::string>> ways{{"friends", "ranking", "home", "btnPNP"},
                                                   {"Btn_Leaderboard", "closeBtn", "btnPNP"},
                                                   {"btnPNP", "btnBack", "btnPNP"}};
  for (auto& way : ways) {
    SCOPED_TRACE(way.front());
    std::vector<Vec2> places;
    for (auto& button : way) {
      game.Play(1);
      // Has to be read before the tap, while the button is still on the screen.
      places.push_back(*game.In([&] { return Of<Painter>().PlaceToTap(*game.Find(button)); }));
      game.Tap(button);
    }
    // Every way ends in the same screen, so one step back leads home, where the quick round must
    // begin.
    game.Tap("btnBack");
    game.Play(1);
    for (Vec2 place : places) {
      TapQuickly(game, place, 1);
      game.Play(0.05);
    }
    EXPECT_TRUE(game.Shows("PassNPlayScreen"));
    game.Tap("btnBack");
  }
}

TEST(HomeScreen, TheBackKeyLeadsThereFromEachPlaceOfTheFooter) {
  Driver game;
  ComeHome(game);
  // All four are visited in a row, and a single press of the back key must lead home, not to the
  // place before.
  for (auto place : {"friends", "ranking", "inventory", "store"}) game.Tap(place);
  game.Back();
  game.Play(1);
  EXPECT_TRUE(game.Shows("MainMenuScreen"));
}

TEST(HomeScreen, AMatchBeginsFromEveryPlayButton) {
  for (auto button : {"btnOnline2P", "btnOnline4P", "btnComputer", "btnPNP"}) {
    SCOPED_TRACE(button);
    // A new game for every button, because each round ends inside a match.
    Driver game;
    ComeHome(game);
    game.Tap(button);
    game.Tap("btnPlay");
    EXPECT_TRUE(game.Until([] { return IsIn(EScene::Ludo); }));
  }
}

TEST(HomeScreen, TheFirstTapsAreToldOnceEach) {
  Driver game;
  ComeHome(game);
  for (auto button : {"btn_CoinsBuy", "home", "btnPNP"}) game.Tap(button);
  std::vector<std::string> told;
  for (auto& line : Split(*Files::Read(game.Data() + "/analytics.jsonl"), '\n')) {
    // Lines that aren't valid or tell of something else give an empty text and are passed over, as
    // is the empty piece after the last line break.
    auto tap = Json::Parse(line).value_or(Json())["parameters"]["tap"].Text();
    if (!tap.empty()) told.push_back(tap);
  }
  // The tap on home isn't told and doesn't use up a number, so the third tap is the second one
  // counted.
  EXPECT_EQ(told, (std::vector<std::string>{"1_tap_store", "2_tap_pnp"}));
}

TEST(HomeScreen, TheWaysToOthersWaitForTheLiveConnectionAndAreFreeAgain) {
  Driver game;
  ComeHome(game);
  auto connect = [&](bool on) {
    game.In([on] { InternetReachability::Instance()->IsSockethack = !on; });
    game.Play(0.5);
  };
  for (auto [button, spinner] : {std::pair("btnOnline2P", "loader"), {"btnPrivate", "loaderPrivate"}}) {
    SCOPED_TRACE(button);
    // Cut off first, the tap must show the spinner and leave the player at home. Once connected,
    // the spinner goes and the same button has to work again.
    connect(false);
    game.Tap(button);
    game.Play(0.5);
    EXPECT_TRUE(game.Shows(spinner));
    connect(true);
    EXPECT_FALSE(game.Shows(spinner));
    game.Tap(button);
    EXPECT_TRUE(game.Until([&] { return !game.Shows("MainMenuScreen"); }));
    game.Back();
    game.Play(1);
  }
}

// It is in the purse, but not to be seen until it has landed.
void Fly(const Money& won, std::function<void()> landed = {}) {
  // The name must be the same in both calls, as it ties the coins held back to the flight that
  // sets them free.
  Of<Purse>().Hold("test", won);
  auto flights = ItemCollectAnimationManager::Instance();
  flights->ItemCollectionAnimation("test", won, {540, 900}, {flights.get(), [landed] {
                                                               if (landed) landed();
                                                             }});
}

TEST(HomeScreen, WhatIsWonFliesToItsCounterAndAllOfItArrives) {
  Driver game;
  ComeHome(game);
  auto owned = [&] { return game.In([] { return Money{ThePlayer().coins, ThePlayer().gems}; }); };
  auto isFlying = [&] {
    return game.In([] { return ItemCollectAnimationManager::Instance()->itemAnimating(); });
  };
  Money all = owned();
  bool hasLanded = false;
  game.In([&] { Fly({.coins = 27, .gems = 3}, [&] { hasLanded = true; }); });
  EXPECT_TRUE(isFlying());
  // With 27 coins and 3 gems in the air, the counters show exactly that much less, and the full
  // sum again after landing.
  EXPECT_EQ(owned(), (Money{all.coins - 27, all.gems - 3}));
  EXPECT_TRUE(game.Until([&] { return hasLanded; }));
  EXPECT_EQ(owned(), all);
  EXPECT_TRUE(game.Until([&] { return !isFlying(); }));
  // A negative amount has nothing to show in flight. The sum must be whole at once, without
  // waiting for a landing.
  game.In([&] { Fly({.coins = -7}, {}); });
  EXPECT_EQ(owned(), all) << "what can't fly isn't held back for ever";
}

TEST(HomeScreen, AFlightThatAChangeOfSceneCutsOffCostsNothing) {
  Driver game;
  ComeHome(game);
  auto coins = [&] { return game.In([] { return ThePlayer().coins; }); };
  int64_t all = coins();
  // No landing is waited for: the scene changes while the 50 coins are still held back, and the
  // new scene must show them all.
  game.In([] { Fly({.coins = 50}); });
  EXPECT_EQ(coins(), all - 50);
  game.Tap("btnPNP");
  game.Tap("btnPlay");
  ASSERT_TRUE(game.Until([] { return IsIn(EScene::Ludo); }));
  game.Play(3);
  EXPECT_EQ(coins(), all);
}

TEST(HomeScreen, OpensWhatAnotherSceneSentThePlayerFor) {
  Driver game;
  ComeHome(game);
  game.Tap("btnPNP");
  game.Tap("btnPlay");
  ASSERT_TRUE(game.Until([] { return IsIn(EScene::Ludo); }));
  game.In([] {
    OfPlayer<MenuPlans>().openDailyGoals = true;
    SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::None);
  });
  // The plan is cleared once it has been followed, so it can't open the goals again at the next
  // visit.
  EXPECT_TRUE(game.Until([] { return !OfPlayer<MenuPlans>().openDailyGoals; }));
}

TEST(HomeScreen, GoesOnWhereTheLastResultSaid) {
  struct Case {
    NextGameState next;
    EGameType mode;
    int players;
  };
  // The first case names its next step directly, the others only the mode they came from. The last
  // column is the number of players the match must then have.
  for (auto& [next, mode, players] : {Case{NextGameState::GOTOONLINE4P, EGameType::NONE, 4},
                                      {NextGameState::NONE, EGameType::ONLINE, 2},
                                      {NextGameState::NONE, EGameType::PASSNPLAY, 2}}) {
    Driver game;
    ComeHome(game);
    game.In([&] {
      // The stored choice is 2, so the 4 of the first case can only come from the next step
      // itself.
      Of<Device>().Protected().Set("onlinePlayers", 2);
      TheLastMatch().nextGameState = next;
      TheLastMatch().GotoMenuMode = mode;
      SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::None);
    });
    game.Tap("btnPlay");
    EXPECT_TRUE(game.Until([] { return IsIn(EScene::Ludo); }));
    EXPECT_EQ(game.In([] { return TheMatch().playerTap.NoOfPlayers; }), players);
  }
}

TEST(HomeScreen, TheCitysButtonCountsTheReasonsToGoThere) {
  Driver game;
  ComeHome(game);
  game.Play(5);  // until no answer of the server is due that would say otherwise
  struct Case {
    int energy, bricks, shields, balance, damage, reasons;
  };
  // The second row gives all four reasons at once, the third only the damage. In the last, missing
  // shields and a balance of 500 count for nothing while there is no energy.
  for (auto& [energy, bricks, shields, balance, damage, reasons] :
       {Case{0, 0, 3, 0, 0, 0}, {2, 500, 1, 500, 0, 4}, {0, 0, 3, 0, 20, 1}, {0, 0, 0, 500, 0, 0}}) {
    game.In([&] {
      Of<Purse>().Take({.bricks = bricks, .energies = energy});
      auto& bank = *OfPlayer<PlayersCity>().bankData;
      bank.currentShield = shields;
      bank.maxShield = 3;
      bank.balance = balance;
      bank.damagePercentage = damage;
      bank.repairCoin = 10;
    });
    game.Play(1.1);
    EXPECT_EQ(game.Shows("Obj_Notification"), reasons > 0);
    if (reasons > 0) {
      // The number is read only where the badge shows, as none is expected without a reason.
      EXPECT_EQ(game.Text("Text_Count"), std::to_string(reasons));
    }
  }
}

TEST(HomeScreen, TheCitysButtonShowsWhatIsBeingBuilt) {
  Driver game;
  ComeHome(game);
  auto& picture = *game.Find("imgCityBuild")->Get<Image>();
  EXPECT_EQ(picture.Art(), "icons/bank");
  int last = game.In([] { return MapAPIController::Instance()->maxBusinessSequence; });
  // One past the end is how the progress says that everything is built.
  for (int business : {1, 6, last + 1}) {  // then all are finished, and the last one stays
    game.In([&] {
      OfPlayer<PlayersCity>().bankData->isBuilt = true;
      OfPlayer<PlayersCity>().mapUserData->curBusinessSequence = business;
    });
    // The pictures count from 0: business 1 has number 0 and business 6 has number 5. One past the
    // end is brought back to the last, so it shows the same picture as the last business.
    std::string key = "CityBuildImages/CityBuild_" + std::to_string(std::min(business, last) - 1) + ".png";
    EXPECT_TRUE(game.Until([&] {
      // Null until the picture has been fetched, so the size is compared only afterwards. The size
      // stands in for the picture's identity here.
      auto fetched = AddressableDownloadController::Instance()->GetDownloadedAsset<Art>(key);
      return fetched && picture.NativeSize() == fetched->size;
    })) << business;
  }
}

TEST(Lobbies, GrowWithTheBank) {
  Driver game;
  ComeHome(game);
  struct Case {
    int level, firstPublic, privates;
  };
  // The public lobbies stay three in number while their lowest bet rises, from 100 at level 1 to
  // 500 at level 5. The private ones grow in number, from 3 to 5 and then 9.
  for (auto& [level, firstPublic, privates] : {Case{1, 100, 3}, {2, 100, 3}, {5, 500, 5}, {40, 10000, 9}})
    game.In([&] {
      OfPlayer<PlayersCity>().bankData->level = level;
      auto lobbies = LobbieConfigManager::CurrentLobbies();
      EXPECT_EQ(lobbies.PUBLIC.CLASSIC->front().betCoins, firstPublic) << level;
      EXPECT_EQ(lobbies.PUBLIC.CLASSIC->size(), 3u) << level;
      EXPECT_EQ(int(lobbies.PRIVATE.CLASSIC->size()), privates) << level;
    });
}

TEST(City, TheLastBusinessStaysInSightOnceAllAreFinished) {
  Driver game;
  ComeHome(game);
  game.In([] {
    auto map = MapAPIController::Instance();
    auto& progress = *OfPlayer<PlayersCity>().mapUserData;
    EXPECT_EQ(map->CurBusinessData()->sequence, 1);
    // Both counters are set one beyond their last entry, where no data exists. The lookups must
    // fall back to the last entry instead of returning nothing.
    progress.curBusinessSequence = map->maxBusinessSequence + 1;
    progress.curCitySequence = map->maxCitySequence + 1;
    EXPECT_TRUE(map->areAllBusinessesFinished());
    EXPECT_EQ(map->CurBusinessData()->sequence, map->maxBusinessSequence);
    EXPECT_EQ(map->CurCityData()->sequence, map->maxCitySequence);
  });
}

}  // namespace
