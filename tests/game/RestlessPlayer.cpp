#include <gtest/gtest.h>

#include <deque>
#include <random>

#include "app/ScreenFlow.h"
#include "base/Milliseconds.h"
#include "match/TheMatch.h"
#include "match/board/DiceHolder.h"
#include "match/board/TokenHolder.h"
#include "tests/driver/NewPlayer.h"

namespace {

int Wish(const char* name, int otherwise) {
  auto value = std::getenv(name);
  return value ? std::stoi(value) : otherwise;
}

struct Restless {
  int phones, firstLevel;
};

// Have no plan at all: tap whatever can be tapped, go back, leave the phone lying, lose the connection, close
// the game and set its clock wrong. Two of them look for each other. To look for faults, let them play for
// long:
//
//   SEED=7 STEPS=5000 build/test-game --gtest_filter='*RestlessPlayer*'
class RestlessPlayer : public testing::TestWithParam<Restless> {
 protected:
  struct Phone {
    TestFolder data;
    std::unique_ptr<Driver> game;
    int idle = 0;
  };

  void SetUp() override {
    StartServer();
    for (auto& phone : phones) {
      Open(phone);
      // Can afford to see what lies far into the game.
      auto player = server->players.Find(NewPlayer(*phone.game));
      server->players.Book(*player, {.gems = 2000, .bricks = 2000}, "test");
    }
  }
  void StartServer() {
    server.emplace(
        loop, GameServer::Options{
                  .data = data, .assets = Engine::Folder() + "/assets", .firstLevel = GetParam().firstLevel});
  }
  void Open(Phone& phone) {
    phone.game.reset();
    phone.game = std::make_unique<Driver>(Start{.data = phone.data,
                                                .servers = GameServer::ServersFile(data),
                                                .loop = &loop,
                                                .firstLevel = GetParam().firstLevel});
  }
  bool Chance(int of) { return random() % of == 0; }
  void Note(const std::string& step) {
    trail.push_back(step);
    if (trail.size() > 15) trail.pop_front();
  }

  using Choice = std::vector<Ref<SceneObject>>;
  void TapSomething(Driver& game, Choice choice) {
    // Mostly whoever is at a board plays on.
    Choice moves;
    for (auto& object : choice)
      if (object->Get<TokenHolder>() || object->Get<DiceHolder>()) moves.push_back(object);
    if (!moves.empty() && !Chance(10)) choice = moves;
    auto& object = *choice[random() % choice.size()];
    Note("tapped " + object.Name());
    game.Tap(object);
  }

  // The way into a private room, and on to a match there.
  bool LooksForTheOther(Phone& phone, const Choice& choice) {
    if (phones.size() < 2 || Chance(2)) return false;
    auto& other = &phone == &phones.front() ? phones.back() : phones.front();
    std::string code = other.game->In([] { return TheMatch().roomTableId.privateCode; });
    for (std::string wish :
         {"joinRoomBtn", "joinScreenBtn", "BtnStart", "btnRematch", "createRooBtn", "btnPrivate"}) {
      auto found = std::ranges::find_if(choice, [&](auto& object) { return object->Name() == wish; });
      if (found == choice.end() || (wish.starts_with("join") && code.empty())) continue;
      Note("looked for the other by " + wish);
      phone.game->Tap(**found);
      if (wish == "joinScreenBtn") phone.game->Type(code);
      return true;
    }
    return false;
  }

  void Step(Phone& phone) {
    Driver& game = *phone.game;
    auto choice = game.Tappable();
    if (choice.empty()) {
      game.Play(1);
      ASSERT_LT(++phone.idle, 60) << "nothing to tap for a minute";
      return;
    }
    phone.idle = 0;
    if (Chance(20)) {
      Note("went back");
      game.Back();
    } else if (Chance(100)) {
      Note("was without a connection");
      server.reset();
      game.Play(int(random() % 40));
      StartServer();
    } else if (Chance(150)) {
      Note("closed the game");
      Open(phone);
    } else if (Chance(150)) {
      Note("left the phone lying");
      game.Play(200);
    } else if (Chance(200)) {
      Note("set the clock wrong");
      constexpr int kMonth = 30;
      loop.SetUtc(loop.UtcMilliseconds() + (int(random() % (2 * kMonth + 1)) - kMonth) * Milliseconds::kDay);
    } else if (!LooksForTheOther(phone, choice)) {
      TapSomething(game, choice);
    }
    phone.game->Play(Chance(3) ? 2.5 : 0.4);
    Money shown = MoneyShown(*phone.game);
    ASSERT_GE(std::min({shown.coins, shown.gems, shown.bricks, shown.energies}), 0);
  }

  std::mt19937 random{unsigned(Wish("SEED", 1))};
  std::deque<std::string> trail;
  TestFolder data;
  Loop loop{Loop::Time::Driven};
  std::optional<GameServer> server;
  std::vector<Phone> phones{size_t(GetParam().phones)};
};

TEST_P(RestlessPlayer, NeverComesToADeadEnd) {
  Log::Listener faults([](Log::Level level, const std::string& line) {
    if (level == Log::Level::Error) ADD_FAILURE() << line;
  });
  for (int steps = Wish("STEPS", 500); steps > 0 && !HasFailure(); --steps)
    Step(phones[size_t(steps) % phones.size()]);
  EXPECT_EQ(server->database.Ask("SELECT sum(coins), sum(gems), sum(bricks) FROM players"),
            server->database.Ask("SELECT sum(coins), sum(gems), sum(bricks) FROM ledger"));
  if (!HasFailure()) return;
  for (auto& step : trail) fmt::print("{}\n", step);
  for (size_t i = 0; i < phones.size(); ++i)
    phones[i].game->Shot(fmt::format("{}varnel-dead-end-{}.png", testing::TempDir(), i));
}
// As a newcomer, behind the tutorials, and two of them.
INSTANTIATE_TEST_SUITE_P(From, RestlessPlayer,
                         testing::Values(Restless{1, 0}, Restless{1, 21}, Restless{2, 21}));

}  // namespace
