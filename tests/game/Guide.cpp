#include "tutorial/Guide.h"

#include <gtest/gtest.h>

#include <set>

#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "base/Files.h"
#include "base/Text.h"
#include "chests/ChestRequests.h"
#include "city/MapAPIController.h"
#include "net/LoginManager.h"
#include "server/Chests.h"
#include "server/City.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/PlayMatch.h"
#include "tutorial/TutorialProgress.h"
#include "tutorial/eFTUEState.h"

namespace {

// Knows Ludo, and has spent all energy: what the hand asks for is free.
class Newcomer : public testing::Test {
 protected:
  Newcomer() {
    Open();
    id = NewPlayer(*game);
    game->Tap("DontShowLudobtn");
    game->Tap("collectRewardBtn");
    game->Until([&] { return Level() == eFTUEState::BuildBankState; });
    for (int twice = 0; twice < 2; ++twice) {  // then today's free one comes
      Book({.energies = -Account().profile.energies});
      Open();
    }
  }
  void Open() {
    game.reset();
    game = std::make_unique<Driver>(Start{.data = data, .loginRewards = true, .firstLevel = 0});
    game->Play(1);
  }
  PlayerAccount Account() { return *game->Server().players.Find(id); }
  void Book(const Balances& change) {
    PlayerAccount player = Account();
    EXPECT_TRUE(game->Server().players.Book(player, change, "test"));
  }
  eFTUEState Level() { return eFTUEState(Account().profile.ftueLevel); }
  Ref<SceneObject> Target() {
    return game->In([] { return Guide::Instance()->Target(); });
  }
  // To somebody who has spent all coins meanwhile.
  void ComeRaider() {
    Book({.coins = -Account().profile.coins});
    PlayerAccount player = Account();
    City city(game->Server(), player, City::Visitor::Raider);
    UserRaidLog raid;
    raid.raidTime = game->Server().Now();
    raid._userId = raid.userProfile._id = "somebody";
    city.LetRaid(raid, 100);
    game->In([] {
      MapAPIController::Instance()->FetchAllSpecialBusinessData();
      LoginManager::Instance()->GetUserProfile();
    });
  }
  void PlayTheMatch() {
    auto isOver = [] { return ScreenFlow::Instance()->CurrentActiveScreen() == "OnlineResultScreen"; };
    ASSERT_TRUE(PlayUntil(*game, isOver));
    game->Play(8);
    LeaveResult(*game);
  }
  // What somebody does whom no hand leads.
  void GoOn() {
    if (game->Shows("claimBtn"))
      game->Tap("claimBtn");
    else if (game->Shows("ChestReveal(Clone)"))
      game->Tap("ChestReveal(Clone)/panel/touch");
    else if (game->Shows("btnCollect"))
      game->Tap("btnCollect");  // the day's reward
    else if (game->In([] { return IsIn(EScene::Ludo); }))
      PlayTheMatch();
    else if (game->In([] { return bool(ScreenFlow::Instance()->GetLastPopup()); }) ||
             game->Shows("BuildScreen"))
      game->Back();
    else if (game->Shows("BtnMainMenu"))
      game->Tap("BtnMainMenu");
    else if (Level() == eFTUEState::BuildFirstBuildingComplete)
      ComeRaider();  // the police drives off the first one
  }

  TestFolder data;
  std::unique_ptr<Driver> game;
  std::string id;
};

TEST_F(Newcomer, IsLedFromTheFirstPlotToTheRepairedBank) {
  for (int steps = 0; Level() < eFTUEState::allFTUECompleted && !HasFailure(); ++steps) {
    ASSERT_LT(steps, 60);
    game->Play(5);
    if (auto target = Target())
      game->Tap(*target);
    else
      GoOn();
  }
  EXPECT_TRUE(game->Until([] { return OfPlayer<TutorialProgress>().showFTUEFBLogin; }))
      << "a sign-in is offered";
  std::set<std::string> told;  // to the analytics, which count how many get how far
  for (auto& line : Split(*Files::Read(game->Data() + "/analytics.jsonl"), '\n')) {
    auto event = Json::Parse(line).value_or(Json())["parameters"]["ftue_events"].Text();
    EXPECT_TRUE(event.empty() || told.insert(event).second) << event;
  }
  EXPECT_TRUE(told.contains("ftue_first_game_complete") && told.contains("ftue_raid_success"));
}

TEST_F(Newcomer, GoesOnWhereTheyWereWhereverTheGameIsClosed) {
  std::set<std::pair<eFTUEState, std::string>> closedAt;
  for (int steps = 0; Level() < eFTUEState::allFTUECompleted && !HasFailure(); ++steps) {
    ASSERT_LT(steps, 150);
    game->Play(5);
    auto target = Target();
    if (!target) {
      GoOn();
      continue;
    }
    bool isNew = closedAt.emplace(Level(), target->Name()).second;
    game->Tap(*target);
    if (isNew) Open();
  }
}

TEST_F(Newcomer, CanTapNothingElseButWhatOpensOverIt) {
  ASSERT_TRUE(game->Until([&] { return bool(Target()); }));
  for (auto& object : game->Tappable()) EXPECT_TRUE(object->IsBelow(*Target())) << object->Path();
  game->Back();
  EXPECT_TRUE(game->Shows("MainMenuScreen"));
  game->In([] { ScreenFlow::Instance()->ShowPopup(EPopup::THANK_YOU); });
  game->Play(1);
  EXPECT_FALSE(Target());
  game->Back();
  EXPECT_TRUE(game->Until([&] { return bool(Target()); }));
}

TEST(FirstChest, IsUnlockedAndOpenedByTheHand) {
  Driver game;
  PlayerAccount player = *game.Server().players.Find(NewPlayer(game));
  player.profile.gachaFTUECompletionState = "false";
  LobbiesModelData lobby;
  lobby.lobbyId = 1;
  lobby.betCoins = 500;
  Chests(game.Server(), player).Win(lobby, 0);
  game.Server().players.Save(player);
  auto news = [&] {
    game.In([] {
      LoginManager::Instance()->GetUserProfile();
      ChestRequests::Instance()->FetchSlotData();
    });
  };
  auto pointsAt = [&](const char* name) {
    return game.Until(
        [&] { return Guide::Instance()->Target() && Guide::Instance()->Target()->Name() == name; });
  };
  news();
  for (const char* name : {"ChestElement", "HatchButton"}) {
    ASSERT_TRUE(pointsAt(name));
    game.Play(1);
    game.Shot(testing::TempDir() + "guide-" + name + ".png");
    game.Tap(*game.In([] { return Guide::Instance()->Target(); }));
  }
  game.Play(5);
  EXPECT_FALSE(game.In([] { return Guide::Instance()->Target(); })) << "it hatches";
  game.Back();
  ASSERT_TRUE(pointsAt("ChestElement"));
  game.Tap(*game.In([] { return Guide::Instance()->Target(); }));
  EXPECT_TRUE(game.Until([&] { return game.Shows("ChestReveal(Clone)"); }));
}

}  // namespace
