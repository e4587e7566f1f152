/*
 * Plays the game with random input on one or two phones and fails on a logged error, on nothing
 * left to tap, on money below zero or on accounts that disagree with the ledger. Server, middleman
 * and phones run in one driven loop, and the phones get the list of servers whose path was handed
 * to the middleman, which can harm or delay answers. In each step one phone may meet a mishap,
 * then taps something and has its money checked. The random choices here, and the seeds given to
 * server and games, come from one generator, so a seed names a run.
 */
#include <gtest/gtest.h>

#include <deque>
#include <random>

#include "account/AccountNotices.h"
#include "account/SocialSignIn.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "base/Milliseconds.h"
#include "engine/input/PhoneKeyboard.h"
#include "match/TheMatch.h"
#include "match/board/DiceHolder.h"
#include "match/board/TokenHolder.h"
#include "net/InternetReachability.h"
#include "server/City.h"
#include "server/Friends.h"
#include "server/Leagues.h"
#include "server/Operator.h"
#include "social/GameInviteManager.h"
#include "tests/driver/Middleman.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/Past.h"

namespace {

// A value that isn't a number counts as 0, since atoi gives 0 for it; only a variable that isn't
// set gives the other value.
int Wish(const char* name, int otherwise) {
  auto value = std::getenv(name);
  return value ? std::atoi(value) : otherwise;
}

// Made from bare lists, so the order of the fields matters: {2, 21, true} is two phones, first
// level 21, one account, no past.
struct Restless {
  int phones, firstLevel;
  bool isOneAccount = false;
  int past = 0;  // the seed of what they did before; 0 for nothing
};

// Have no plan at all: tap whatever can be tapped, twice or two things at once, write anything anywhere, go
// back, leave the phone lying and close the game, while answers get lost or damaged, the server restarts and
// clocks are wrong. Two of them are friends who look for each other, or share an account; others have played
// before, and begin anywhere. To look for faults, let them play for long, or let many play; those who fail
// are named:
//
//   SEED=7 STEPS=5000 build/test-game --gtest_filter='*RestlessPlayer*'
//   seq 999 |
//     xargs -P 8 -I{} sh -c 'SEED={} build/test-game --gtest_filter=WithAPast* >/tmp/{} 2>&1 || echo {}'
class RestlessPlayer : public testing::TestWithParam<Restless> {
 protected:
  // The folder is declared before the game and so outlives it; Open puts a new game on the same
  // folder, which is how a phone keeps what it has stored.
  struct Phone {
    TestFolder data;
    std::unique_ptr<Driver> game;
    int idle = 0;
  };
  // What happens beside all the taps, once in so many steps.
  struct Mishap {
    // One in this many steps, if no mishap further up the list has happened in that step.
    int steps;
    const char* what;
    std::function<void(Phone&)> happen;
  };

  // The order counts: the middleman is made from the file of a server that has started, and the
  // phones are opened with the servers.json it was given.
  void SetUp() override {
    Say("begins");
    StartServer();
    middleman.emplace(loop, GameServer::ServersFile(data + "/server"), data + "/servers.json");
    for (auto& phone : phones) {
      Open(phone);
      std::string id = NewPlayer(*phone.game);
      // Leaves SetUp with the first phone, so a past goes with one phone only: no gift, no league
      // and no friend follow.
      if (GetParam().past) return ComeBack(phone, id);
      // Can afford to see what lies far into the game.
      auto player = server->players.Find(id);
      // Given by Book and not written into the account, because ExpectNothingIsLost later compares
      // the sums of players and ledger.
      server->players.Book(*player, {.gems = 2000, .bricks = 2000}, "test");
      if (GetParam().firstLevel) JoinLeague(*player);
      if (!GetParam().isOneAccount) continue;
      // Each phone signs in under the same name, which is how both come to one account.
      phone.game->Play(3);
      phone.game->In([] { SocialSignIn::With(ELoginType::FACEBOOK)->Login(); });
      phone.game->Tap("Amira");
    }
    if (phones.size() > 1 && !GetParam().isOneAccount) Befriend();
  }
  void TearDown() override { Say("is over"); }
  // Also whoever ends the whole program is to be known.
  void Say(const char* what) {
    auto test = testing::UnitTest::GetInstance()->current_test_info();
    fmt::print("{}.{} with SEED={} {}\n", test->test_suite_name(), test->name(), seed, what);
    std::fflush(stdout);
  }
  // The game is closed while the server's side is changed, and opened again afterwards so that it
  // starts with the new past. Chance has its own generator, but is seeded from the common one, so
  // the past follows from the seed too.
  void ComeBack(Phone& phone, const std::string& id) {
    phone.game.reset();
    Random chance(random());
    GiveAPast(*server, id, chance);
    Open(phone);
  }
  void JoinLeague(PlayerAccount& player) {
    player.profile.level = kLeagueLevel;
    server->players.Save(player);
    server->InTransaction([&] { Leagues(*server, player).Count(20); });
  }
  // Each asks the other, and nobody has to accept: two requests that cross are enough here.
  void Befriend() {
    std::vector<PlayerAccount> players;
    for (auto& phone : phones)
      players.push_back(*server->players.Find(phone.game->In([] { return ThePlayer().UserId(); })));
    Friends(*server, players[0]).Ask(players[1].id);
    Friends(*server, players[1]).Ask(players[0].id);
  }
  // Also used for a restart. The folder stays the same, so the new server finds the accounts of
  // the old one, while clock and seed may differ.
  void StartServer() {
    server.emplace(loop, GameServer::Options{.data = data + "/server",
                                             .assets = Engine::Folder() + "/assets",
                                             .clockAhead = clockAhead,
                                             .firstLevel = GetParam().firstLevel,
                                             .seed = random()});
  }
  void Open(Phone& phone) {
    // Closed first, because the assignment below would build the new game before it destroys the
    // old one, and two games would share a folder.
    phone.game.reset();
    phone.game = std::make_unique<Driver>(Start{.data = phone.data,
                                                .servers = data + "/servers.json",
                                                .loop = &loop,
                                                .firstLevel = GetParam().firstLevel});
    phone.game->In([&] {
      Of<Random>().Seed(random());
      // One start in two has a keyboard that takes up part of the screen, the others have one
      // without any height.
      Of<PhoneKeyboard>().height = Chance(2) ? 800 : 0;
    });
  }
  // With a single phone front and back are the same, and the phone gets itself.
  Phone& OtherThan(Phone& phone) { return &phone == &phones.front() ? phones.back() : phones.front(); }
  bool Chance(int of) { return random() % of == 0; }
  template <class List>
  auto& AnyOf(const List& list) {
    // The list must not be empty, as the remainder by 0 is undefined. The result refers into the
    // list, so one from a temporary has to be copied within the same statement, as the callers do.
    return list[random() % std::size(list)];
  }
  // Keeps the last 30 steps, which are printed after a failure.
  void Note(const std::string& step) {
    trail.push_back(step);
    if (trail.size() > 30) trail.pop_front();
  }

  // --- What happens to them ---

  void RestartServer(Phone& phone) {
    server.reset();
    phone.game->Play(int(random() % 40));
    // One restart in three sets the clock an hour back, right or an hour ahead: 0, 1, 2 become -1,
    // 0, 1. The cast has to come before the subtraction, since 0 - 1 would wrap around without a
    // sign. The value also holds for later restarts, until it is drawn anew.
    if (Chance(3)) clockAhead = (int(random() % 3) - 1) * Milliseconds::kHour;
    StartServer();
  }
  void HarmAnswers() {
    using enum Middleman::Harm;
    // The harm lasts over many steps, until HearTheServer or another mishap changes it.
    middleman->harm = AnyOf(std::array{Late, CutOff, Undecipherable, Fails, Unheard, Doubled});
    middleman->isMute = Chance(4);
  }
  void SlowDown() { middleman->delay = AnyOf(std::array{0.2, 0.6, 1.5}); }
  // Nothing comes through, and no error either.
  void GoIntoATunnel() {
    middleman->harm = Middleman::Harm::Unheard;
    middleman->isMute = true;
    middleman->health = HttpServer::Reply{503, "", {}, {}};
  }
  void HearTheServer() {
    // Takes back all that HarmAnswers, SlowDown and GoIntoATunnel set; whatever they come to set
    // in addition has to be undone here too.
    middleman->harm = Middleman::Harm::None;
    middleman->isMute = false;
    middleman->delay = 0;
    middleman->health.reset();
  }
  void OrderSomething() {
    constexpr const char* kOrders[] = {"store-offer", "free-coins", "treasure", "new-day",
                                       "warn",        "forgive",    "city-news"};
    std::string order = AnyOf(kOrders), answer;
    Note("ordered " + order);
    bool isDone = Operator(data + "/server", Engine::Folder() + "/assets").Do({order}, answer);
    EXPECT_TRUE(isDone || answer == "There is no such player.\n") << answer;  // all may have logged out
  }
  // The bank is full, and perhaps somebody has just been there.
  void LetCityLive(Phone& phone) {
    auto player = server->players.Find(phone.game->In([] { return ThePlayer().UserId(); }));
    if (!player) return;
    City city(*server, *player);
    // Those who start behind the tutorials are given a bank; a newcomer without one is left alone.
    city.kept.hasBank |= GetParam().firstLevel > 0;
    if (!city.kept.hasBank) return;
    city.kept.damage = 0;
    city.kept.balance = city.Capacity();
    if (Chance(3)) city.LetRaid({.raidTime = server->Now()}, 0);
    city.Save();
  }
  // Out of the middle of a match.
  void CallFriend(Phone& phone) {
    auto& playmate = OtherThan(phone);
    // Needs the playmate in a match and the caller in the main menu; otherwise, or with one
    // account for both, nothing happens.
    bool isPlaying = playmate.game->In([] { return IsIn(EScene::Ludo); });
    if (!isPlaying || GetParam().isOneAccount || !phone.game->Shows("MainMenuScreen")) return;
    std::string id = playmate.game->In([] { return ThePlayer().UserId(); });
    phone.game->In([&] { GameInviteManager::Instance()->Challenge(id); });
    phone.game->Play(1);
    if (auto button = phone.game->Find("createRooBtn")) phone.game->Press(*button);
  }
  // Whoever takes it out again presses the back key first.
  void Pocket(Phone& phone) {
    auto tell = [&](bool isAwake) {
      phone.game->In([&] {
        Of<Stage>().Focus(isAwake);
        Of<Stage>().Pause(!isAwake);
      });
    };
    tell(false);
    loop.Advance(AnyOf(std::array{60, 3600, 90'000}));
    tell(true);
    phone.game->Back();
  }
  void SetClock() {
    constexpr int kMonth = 30;
    // A remainder of 0 to 60 less 30 gives -30 to 30 days. It is counted from the present time of
    // the loop, so several wrong settings add up.
    loop.SetUtc(loop.UtcMilliseconds() + (int(random() % (2 * kMonth + 1)) - kMonth) * Milliseconds::kDay);
  }
  // Step goes through these from the top and takes the first that is drawn, so one further down
  // comes a little less often than its number says: "went back" at 11/12 of 1/20, about once in 22
  // steps.
  const std::vector<Mishap> mishaps = {
      {12, "heard the server", [this](Phone&) { HearTheServer(); }},
      {20, "went back", [](Phone& phone) { phone.game->Back(); }},
      {40, "had a bad connection", [this](Phone&) { HarmAnswers(); }},
      {60, "had a slow connection", [this](Phone&) { SlowDown(); }},
      {60, "went into a tunnel", [this](Phone&) { GoIntoATunnel(); }},
      {60, "got something from the operator", [this](Phone&) { OrderSomething(); }},
      {30, "has a city where something happens", [this](Phone& phone) { LetCityLive(phone); }},
      {30, "called the friend", [this](Phone& phone) { CallFriend(phone); }},
      {100, "was without a server", [this](Phone& phone) { RestartServer(phone); }},
      {100, "closed the game", [this](Phone& phone) { Open(phone); }},
      {150, "left the phone lying", [](Phone& phone) { phone.game->Play(200); }},
      {60, "put the phone into the pocket", [this](Phone& phone) { Pocket(phone); }},
      {200, "set the clock wrong", [this](Phone&) { SetClock(); }},
  };

  // --- What they do ---

  using Choice = std::vector<Ref<SceneObject>>;
  // What they have tapped least, of a few; but mostly whoever is at a board plays on.
  Ref<SceneObject> Choose(Choice choice) {
    // The choice must not be empty. With tokens or dice in it, nine times in ten one of them is
    // taken. Otherwise four are drawn by shuffling before the cut, and the one with the lowest
    // count wins: with 5, 0, 3, 0 the first 0. A path not yet tapped enters the map with 0. This
    // leads away from buttons that have been tapped often.
    Choice moves;
    for (auto& object : choice)
      if (object->Get<TokenHolder>() || object->Get<DiceHolder>()) moves.push_back(object);
    if (!moves.empty() && !Chance(10)) return AnyOf(moves);
    std::ranges::shuffle(choice, random);
    choice.resize(std::min(choice.size(), size_t(4)));
    return *std::ranges::min_element(choice, {}, [&](auto& object) { return taps[object->Path()]; });
  }

  void TapSomething(Phone& phone, const Choice& choice) {
    Ref<SceneObject> chosen = Choose(choice);
    ++taps[chosen->Path()];
    Note("tapped " + chosen->Name());
    phone.game->Press(*chosen);
    // Half the time the same object again, otherwise any, and of both only one in three is
    // pressed. No time is played in between, so the game gets both taps before it can react to the
    // first.
    if (auto also = Chance(2) ? chosen : AnyOf(choice); also && Chance(3)) {
      Note("and at once " + also->Name());
      phone.game->Press(*also);
    }
    if (Chance(60)) {
      Note("and closed the game");
      // Closes the game with the effects of the tap still under way.
      return Open(phone);
    }
    phone.game->Play(0.1);
    // Typed whether or not a text field is open.
    if (Chance(5)) phone.game->Type(AnyOf(kOddTexts));
  }

  // The way into a private room, and on to a match there.
  bool LooksForTheOther(Phone& phone, const Choice& choice) {
    if (phones.size() < 2 || Chance(2)) return false;
    std::string code = OtherThan(phone).game->In([] { return TheMatch().roomTableId.privateCode; });
    // In order of preference, the first that can be tapped wins. The two that begin with "join"
    // are passed over while the other phone has no room code; then this phone can come to
    // createRooBtn and make a room itself, whose code the other finds in a later step.
    for (std::string wish : {Chance(3) ? "waitBtn" : "acceptBtn", "joinRoomBtn", "joinScreenBtn", "BtnStart",
                             "btnRematch", "createRooBtn", "inviteBtn", "btnPrivate"}) {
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
    auto mishap = std::ranges::find_if(mishaps, [this](auto& each) { return Chance(each.steps); });
    if (mishap != mishaps.end()) {
      Note(mishap->what);
      mishap->happen(phone);
    }
    // Asked for only after the mishap, which may have replaced the game or changed the screen.
    auto choice = phone.game->Tappable();
    if (choice.empty()) {
      phone.game->Play(1);
      // Each empty step plays one second, and the sixtieth in a row fails. The assertion leaves
      // only Step; the test's loop stops because it looks at HasFailure.
      ASSERT_LT(++phone.idle, 60) << "nothing to tap for a minute";
      return;
    }
    phone.idle = 0;
    if (!LooksForTheOther(phone, choice)) TapSomething(phone, choice);
    phone.game->Play(Chance(3) ? 2.5 : 0.4);
    Money shown = MoneyShown(*phone.game);
    ASSERT_GE(std::min({shown.coins, shown.gems, shown.bricks, shown.energies}), 0);
  }

  // --- What is always so ---

  // Once the server has been heard for a while.
  void ExpectNothingIsLost() {
    HearTheServer();
    for (int seconds = 0; seconds < 30; ++seconds)
      for (auto& phone : phones) phone.game->Play(1);
    // What all players own must be what the ledger's entries add up to, whatever was lost, sent
    // twice or cut off on the way.
    EXPECT_EQ(server->database.Ask("SELECT sum(coins), sum(gems), sum(bricks) FROM players"),
              server->database.Ask("SELECT sum(coins), sum(gems), sum(bricks) FROM ledger"));
    for (auto& phone : phones) {
      // A phone that is elsewhere, signed out or offline isn't compared, as it may rightly know
      // less than the server.
      bool isAtHome = phone.game->In([] {
        return IsIn(EScene::Menu) && ThePlayer().IsKnown() && InternetReachability::Instance()->IsLive() &&
               !Of<AccountNotices>().disconnectedPopupActive;  // else the account plays at the other phone
      });
      if (!isAtHome) continue;
      std::string player = phone.game->In([] { return ThePlayer().UserId(); });
      EXPECT_EQ(phone.game->In([] { return Of<Purse>().AtServer(); }), MoneyAt(*server, player));
      // Rewards are held back only until they have been shown.
      bool isQuiet = phone.game->In([] {
        auto flow = ScreenFlow::Instance();
        return flow->CurrentActiveScreen() == "MainMenuScreen" && !flow->IsPopActive();
      });
      if (isQuiet) {
        EXPECT_EQ(MoneyShown(*phone.game), MoneyAt(*server, player));
      }
    }
  }

  // Very long, turned in direction, joined from many code points, with tags, placeholders or
  // quotes, not valid UTF-8, nearly invisible, and plain digits.
  static inline const std::vector<std::string> kOddTexts = {
      std::string(500, 'W'),
      "\u202Eturned round\u202C",
      "👨‍👩‍👧‍👦👩🏽‍🚀🏳️‍🌈",
      "a\u0300\u0301\u0302\u0303\u0304\u0305",
      "</b><size=900>",
      "مرحبا بالعالم",
      "{0}{1}%s%n",
      "'; DROP TABLE players;--",
      "\xff\xfe\x80",
      " \u200b\n\t",
      "123456"};

  // Declared before the generator, which is seeded from it. A past gives the seed for the whole
  // run, not only for what happened before.
  const int seed = GetParam().past ? GetParam().past : Wish("SEED", 1);
  std::mt19937 random{unsigned(seed)};
  std::deque<std::string> trail;
  std::map<std::string, int> taps;
  TestFolder data;
  Loop loop{Loop::Time::Driven};
  int64_t clockAhead = 0;
  std::optional<GameServer> server;
  std::optional<Middleman> middleman;
  // Declared last and so destroyed first, while the server, the middleman and the loop that the
  // games use still exist.
  std::vector<Phone> phones{size_t(GetParam().phones)};
};

TEST_P(RestlessPlayer, NeverComesToADeadEnd) {
  // Turns each error the game or server logs into a failure, which ends the loop below after the
  // current step.
  Log::Listener faults([](Log::Level level, const std::string& line) {
    if (level == Log::Level::Error) ADD_FAILURE() << line;
  });
  constexpr int kLooksEvery = 250;
  for (int step = 1, steps = Wish("STEPS", 250); step <= steps && !HasFailure(); ++step) {
    Step(phones[size_t(step) % phones.size()]);
    // With the default of 250 steps this happens once, at the very end; with STEPS=5000 twenty
    // times, and with fewer than 250 not at all.
    if (step % kLooksEvery == 0 && !HasFailure()) ExpectNothingIsLost();
  }
  if (!HasFailure()) return;
  for (auto& step : trail) fmt::print("{}\n", step);
  for (size_t i = 0; i < phones.size(); ++i)
    phones[i].game->Shot(fmt::format("{}varnel-dead-end-{}.png", testing::TempDir(), i));
}
// As a newcomer, behind the tutorials, two of them, and one with two phones.
INSTANTIATE_TEST_SUITE_P(From, RestlessPlayer,
                         testing::Values(Restless{1, 0}, Restless{1, 21}, Restless{2, 21},
                                         Restless{2, 21, true}));

std::vector<Restless> WithAPast() {
  // SEED replaces the three fixed pasts by a single one; unset or 0 leaves them.
  if (int seed = Wish("SEED", 0)) return {{1, 0, false, seed}};
  return {{1, 0, false, 118}, {1, 0, false, 143}, {1, 0, false, 263}};
}
INSTANTIATE_TEST_SUITE_P(WithAPast, RestlessPlayer, testing::ValuesIn(WithAPast()));

}  // namespace
