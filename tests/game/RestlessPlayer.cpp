#include <gtest/gtest.h>

#include <deque>
#include <random>

#include "app/ScreenFlow.h"
#include "match/board/DiceHolder.h"
#include "match/board/TokenHolder.h"
#include "tests/driver/NewPlayer.h"

namespace {

int Wish(const char* name, int otherwise) {
  auto value = std::getenv(name);
  return value ? std::stoi(value) : otherwise;
}

// Has no plan at all: taps whatever can be tapped, goes back, leaves the phone lying, loses the connection
// and closes the game. To look for faults, let them play for long:
//
//   SEED=7 STEPS=5000 build/test-game --gtest_filter='*RestlessPlayer*'
class RestlessPlayer : public testing::TestWithParam<int> {
 protected:
  void SetUp() override {
    Open();
    // Can afford to see what lies far into the game.
    auto player = game->Server().players.Find(NewPlayer(*game));
    game->Server().players.Book(*player, {.gems = 2000, .bricks = 2000}, "test");
  }
  void Open() {
    game.reset();
    game =
        std::make_unique<Driver>(Start{.data = data, .loginRewards = true, .firstLevel = GetParam()});
  }
  bool Chance(int of) { return random() % of == 0; }
  void Note(const std::string& step) {
    trail.push_back(step);
    if (trail.size() > 15) trail.pop_front();
  }

  void TapSomething(std::vector<Ref<SceneObject>> choice) {
    // Mostly whoever is at a board plays on.
    std::vector<Ref<SceneObject>> moves;
    for (auto& object : choice)
      if (object->Get<TokenHolder>() || object->Get<DiceHolder>()) moves.push_back(object);
    if (!moves.empty() && !Chance(10)) choice = moves;
    auto& object = *choice[random() % choice.size()];
    Note("tapped " + object.Name());
    game->Tap(object);
  }

  void Step() {
    auto choice = game->Tappable();
    if (choice.empty()) {
      game->Play(1);
      ASSERT_LT(++idle, 60) << "nothing to tap for a minute";
      return;
    }
    idle = 0;
    if (Chance(20)) {
      Note("went back");
      game->Back();
    } else if (Chance(100)) {
      Note("was without a connection");
      game->StopServer();
      game->Play(int(random() % 40));
      game->StartServer();
    } else if (Chance(150)) {
      Note("closed the game");
      Open();
    } else if (Chance(150)) {
      Note("left the phone lying");
      game->Play(200);
    } else {
      TapSomething(choice);
    }
    game->Play(Chance(3) ? 2.5 : 0.4);
    Money shown = MoneyShown(*game);
    ASSERT_GE(std::min({shown.coins, shown.gems, shown.bricks, shown.energies}), 0);
  }

  int seed = Wish("SEED", 1), idle = 0;
  std::mt19937 random{unsigned(seed)};
  std::deque<std::string> trail;
  TestFolder data;
  std::unique_ptr<Driver> game;
};

TEST_P(RestlessPlayer, NeverComesToADeadEnd) {
  Log::Listener faults([](Log::Level level, const std::string& line) {
    if (level == Log::Level::Error) ADD_FAILURE() << line;
  });
  for (int steps = Wish("STEPS", 500); steps > 0 && !HasFailure(); --steps) Step();
  if (!HasFailure()) return;
  for (auto& step : trail) fmt::print("{}\n", step);
  game->Shot(testing::TempDir() + "varnel-dead-end.png");
}
// As a newcomer, and behind the tutorials.
INSTANTIATE_TEST_SUITE_P(From, RestlessPlayer, testing::Values(0, 21));

}  // namespace
