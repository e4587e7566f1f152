#include "tutorial/Guide.h"

#include <gtest/gtest.h>

#include "tests/driver/NewPlayer.h"
#include "tutorial/FtueFSM.h"

namespace {

// Taps only what the hand points at.
class Newcomer : public testing::Test {
 protected:
  void Open() {
    game.reset();
    game = std::make_unique<Driver>(Start{.data = data});
    game->Play(1);
  }
  void BeginAt(eFTUEState level, const Balances& owned) {
    Open();
    auto player = *game->Server().players.Find(NewPlayer(*game));
    player.profile.ftueLevel = int(level);
    game->Server().players.Save(player);
    game->Server().players.Book(player, owned, "test");
    Open();
  }
  eFTUEState Level() {
    return game->In([] { return FtueFSM::CurrentState(); });
  }
  Ref<SceneObject> Target() {
    return game->In([] { return Guide::Instance()->Target(); });
  }
  void TapTarget() {
    ASSERT_TRUE(game->Until([&] { return bool(Target()); }));
    game->Tap(*Target());
  }
  std::unique_ptr<Driver> game;
  TestFolder data;
};

TEST_F(Newcomer, ComesFromHomeToTheFirstCoinsOfTheBankWheneverTheGameIsClosed) {
  for (int closedAfter = 0; closedAfter < 6; ++closedAfter) {
    SCOPED_TRACE(closedAfter);
    TestFolder fresh;
    std::swap(data, fresh);
    BeginAt(eFTUEState::BuildBankState, {.bricks = 6});
    auto isThrough = [&] { return Level() == eFTUEState::SecondLudoFtue && game->Shows("MainMenuScreen"); };
    for (int taps = 0; !isThrough() && !HasFailure(); ++taps) {
      ASSERT_LT(taps, 12);
      TapTarget();
      if (taps == closedAfter) Open();
      game->Play(5);
    }
    EXPECT_GT(MoneyShown(*game).coins, 0);
  }
}

TEST_F(Newcomer, CanTapNothingElseButWhatOpensOverIt) {
  BeginAt(eFTUEState::BuildBankState, {.bricks = 6});
  ASSERT_TRUE(game->Until([&] { return bool(Target()); }));
  for (auto& object : game->Tappable()) EXPECT_TRUE(object->IsBelow(*Target())) << object->Path();
  game->Back();
  EXPECT_TRUE(game->Shows("MainMenuScreen"));
  game->In([] { ScreenFlow::Instance()->ShowPopup(EPopup::COMING_SOON); });
  game->Play(1);
  EXPECT_FALSE(Target());
  game->Back();
  EXPECT_TRUE(game->Until([&] { return bool(Target()); }));
}

}  // namespace
