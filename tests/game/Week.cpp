#include <gtest/gtest.h>

#include <algorithm>
#include <random>

#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "base/Milliseconds.h"
#include "base/Random.h"
#include "engine/input/PhoneKeyboard.h"
#include "match/TheMatch.h"
#include "match/setup/PrivateRoomRequest.h"
#include "rewards/LeagueRecords.h"
#include "tests/driver/Hand.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/PlayMatch.h"
#include "tests/driver/Sight.h"
#include "tutorial/Guide.h"

namespace {

using Milliseconds::kDay, Milliseconds::kHour;

constexpr int64_t kSaturday = 1'799'452'800'000;  // so that the league's second week begins on the third day
constexpr int kMatchesADay = 3;
constexpr double kStep = 1.5, kPatience = 2;  // seconds

std::string FromOutside(const char* name, const char* otherwise) {
  auto value = std::getenv(name);
  return value ? value : otherwise;
}

// How much somebody wants to tap a thing.
enum class Wish { MainButton, Treasure, Anything, WayOut, Curtain, Never };

Wish WishFor(const SceneObject& object) {
  auto is = [&](auto... parts) { return ((object.Name().find(parts) != std::string::npos) || ...); };
  // Whoever signs in as somebody else begins anew.
  if (is("ogout", "LogOut", "elete", "LoginFB", "Google")) return Wish::Never;
  if (is("other-", "own-")) return Wish::Never;  // tokens of the first match, before the hand points at them
  if (is("touch", "Blocker")) return Wish::Curtain;
  if (is("ack", "lose", "xit", "Home", "home", "Menu", "Leave", "skip", "claim")) return Wish::WayOut;
  auto image = object.Get<Image>();
  std::string face = image ? image->Art() : "";
  return face == "ui/button-go"     ? Wish::MainButton
         : face == "ui/button-gift" ? Wish::Treasure
                                    : Wish::Anything;
}

// The screen or popup that something stands on.
std::string PlaceOf(const SceneObject& object) {
  std::string place = NameOf(EScene(Of<Scenes>().CurrentNumber()));
  for (auto o = &object; o; o = o->Parent()) {
    if (o->Get<PopupLinker>() || o->Get<ScreenLinker>())
      return o->Name() == "popup" ? o->Parent()->Name() : o->Name();
    if (o->Name().ends_with("(Clone)")) place = o->Name();
  }
  return place;
}

std::string Screen() {
  return ScreenFlow::Instance() ? ScreenFlow::Instance()->CurrentActiveScreen() : "";
}

// Somebody who has never heard of the game and taps what it shows: what it points at, else whatever they
// haven't tried today, the largest promise first. Where nothing is left they go back, until home has nothing
// new either. A button that does nothing, a wait without a word and a popup over another one's question are
// faults. To follow them through all seven days, with a picture of each place:
//
//   SEED=7 DAYS=7 SHOTS=/tmp/week build/test-game --gtest_filter='Week.*'
class Week : public testing::Test {
 protected:
  void LiveThroughDay() {
    game = std::make_unique<Driver>(Phone("/phone"));
    game->In([this] {
      Of<Random>().Seed(seed);
      Of<PhoneKeyboard>().height = 800;
    });
    tapped.clear();
    matches = 0;
    isWithFriend = false;
    for (int steps = 0; Step(); ++steps) ASSERT_LT(steps, 1000) << "the day has no end";
    id = WhoIsAtHome(*game);
    EXPECT_TRUE(game->Until([&] { return MoneyShown(*game) == MoneyAt(server, id); }));
    Money own = MoneyShown(*game);
    Note(fmt::format("level {} {} has {} coins, {} gems, {} bricks, {} energy",
                     game->In([] { return ThePlayer().level; }), server.players.Find(id)->profile.ftueLevel,
                     own.coins, own.gems, own.bricks, own.energies));
    game.reset();
    friendsPhone.reset();  // both draw with the same pictures of the city
  }

  // As if they had played through the night: the leagues are open.
  void ComeOfAge() {
    PlayerAccount account = *server.players.Find(id);
    account.profile.level = std::max(account.profile.level, kLeagueLevel);
    server.players.Save(account);
  }

  // False when the day is over.
  bool Step() {
    Settle();
    auto choice = Choice();
    auto pointedAt = PointedAt(choice);
    if (!pointedAt && IsAtBoard()) return PlayMatch();
    bool isSearching = game->In([] { return Screen().ends_with("SearchingScreen"); });
    if (choice.empty() || isSearching) return Wait();
    idle = 0;
    CheckPopups();
    Remember(*choice.back());
    if (game->Shows("PlayWithFriendInviteNShareScreen") && !friendsPhone) CallFriend();
    if (pointedAt) return Tap(*pointedAt);

    bool isHome = std::ranges::any_of(choice, [](auto& one) { return one->Name() == "btnOnline2P"; });
    if (auto next = Best(choice, isHome)) return Tap(*next);
    if (isHome) return false;
    Note("goes back");
    tappedOn.clear();
    game->Back();
    return true;
  }

  // --- What they see ---

  // Until what comes by itself has come; what doesn't rest at all says nothing of a tap.
  void Settle() {
    game->Play(0.9);
    Sight before = LookAt(*game);
    game->Play(0.3);
    Sight between = LookAt(*game);
    game->Play(0.3);
    restless = Changes(before, between);
    restless.merge(Changes(between, LookAt(*game)));
  }

  // All that looks as if it did something: not what is grey or chosen already.
  std::vector<Ref<SceneObject>> Choice() {
    auto choice = game->Tappable();
    std::erase_if(choice, [&](auto& one) {
      return game->In([&] {
        auto button = one->template Get<Button>();
        auto isShown = [&](const char* part) {
          auto found = one->FindBelow(part);
          return found && found->IsActive();
        };
        auto isBeside = [&](const char* mark) {
          auto found = one->Parent() ? one->Parent()->Find(mark) : nullptr;
          return found && found->IsActive();
        };
        bool isFlat = one->FindBelow("plate") && !isShown("plate");
        return (button && !button->IsUsable()) || one->template Get<Scroll>() || isShown("chosen") ||
               isShown("on") || isFlat || isBeside("objInUse") || isBeside("tick");
      });
    });
    return choice;
  }

  Ref<SceneObject> PointedAt(const std::vector<Ref<SceneObject>>& choice) {
    if (auto target = game->In([] { return Guide::Instance() ? Guide::Instance()->Target() : nullptr; }))
      return target;
    return UnderHand(*game, choice);
  }

  // Ways out are for when all else has been tried; home has none. Some pages have only one way on.
  Ref<SceneObject> Best(std::vector<Ref<SceneObject>> choice, bool isHome) {
    std::ranges::shuffle(choice, random);
    Ref<SceneObject> best, onlyWay;
    Wish most = Wish::Never;
    for (auto& one : choice) {
      Wish wish = game->In([&] { return WishFor(*one); });
      bool isMatch = one->Name() == "btnPlay" || one->Name() == "btnRematch" || one->Name() == "BtnStart";
      if (isMatch && matches >= kMatchesADay) continue;
      if (wish == Wish::MainButton) onlyWay = one;
      bool isTried = wish >= Wish::WayOut ? isHome : tapped.contains(KeyOf(*one));
      if (isTried || wish >= most) continue;
      most = wish;
      best = one;
    }
    return best || isHome ? best : onlyWay;
  }
  // A match for two is another thing than one for four, and whoever has bricks left builds once more.
  std::string KeyOf(const SceneObject& object) {
    std::string key = game->In([&] { return PlaceOf(object) + "/" + object.Name(); });
    if (object.Name() == "btnPlay") key += " for " + game->Text("Title");
    if (key == "MainUI/BtnBusiness" || key == "BuildScreen/buildBtn")
      key += fmt::format(" with {} bricks", MoneyShown(*game).bricks);
    return key;
  }

  // --- What they do ---

  bool Tap(SceneObject& object) {
    std::string key = KeyOf(object);
    tapped.insert(key);
    tappedOn = game->In([&] { return PlaceOf(object); });
    Note("taps " + key);
    game->opened.clear();
    Sight before = LookAt(*game);
    bool isJudged = IsButtonAtRest(object);
    game->Tap(object);
    for (double end = loop.Now() + kPatience; loop.Now() < end; game->Play(0.2))
      if (HasAnswered(before)) return true;
    if (isJudged) Blame(key + " does nothing");
    return true;
  }
  bool IsButtonAtRest(const SceneObject& object) {
    return game->In([&] {
      // A picture that hops, and the own place in a list, which may be in sight already.
      bool isToy = object.Name() == "area" || object.Name() == "ownBtn";
      bool isMoving = std::ranges::any_of(Of<Painter>().All(), [&](auto& seen) {
        return seen.visual->Object().IsBelow(object) && restless.contains(&*seen.visual);
      });
      return WishFor(object) != Wish::Curtain && !isToy && !isMoving;
    });
  }
  bool HasAnswered(const Sight& before) {
    if (!game->opened.empty() || game->Shows("txtMessage")) return true;  // in the browser, by a toast
    return std::ranges::any_of(Changes(before, LookAt(*game)),
                               [&](auto one) { return !restless.contains(one); });
  }

  bool IsAtBoard() {
    return game->In([] {
      return Screen() == "LudoScreen" && BoardController::Instance() && !TheBoard().player.empty() &&
             !ScreenFlow::Instance()->GetLastPopup();
    });
  }
  bool PlayMatch() {
    Note("plays");
    ++matches;
    tappedOn.clear();
    auto isOver = [] { return Screen() != "LudoScreen"; };
    if (std::exchange(isWithFriend, false))
      for (int turns = 0; turns < 3600 && !PlayUntil(*game, isOver, 1); ++turns)
        PlayUntil(*friendsPhone, isOver, 1);
    else
      PlayUntil(*game, isOver);
    EXPECT_FALSE(IsAtBoard()) << "an hour, and no end";
    game->Play(5);
    return true;
  }

  // They hear the room's code and come.
  void CallFriend() {
    std::string code = game->In([] { return TheMatch().roomTableId.privateCode; });
    friendsPhone = std::make_unique<Driver>(Phone("/friend"));
    if (friendsId.empty()) {
      PlayerAccount account = *server.players.Find(friendsId = NewPlayer(*friendsPhone));
      account.profile.ftueLevel = 21;  // has played for long
      server.players.Save(account);
      server.players.Book(account, {.coins = 100'000}, "test");
      friendsPhone.reset();
      friendsPhone = std::make_unique<Driver>(Phone("/friend"));
    }
    WhoIsAtHome(*friendsPhone);
    friendsPhone->Play(2);
    isWithFriend = true;
    friendsPhone->In([&] { PrivateRoomRequest::Instance()->JoinRoomCall(code); });
    friendsPhone->Play(3);
  }

  // --- What would annoy them ---

  bool Wait() {
    idle += kStep;
    Sight now = LookAt(*game);  // a countdown ticks once a second
    bool isExplained = !Changes(std::exchange(lastSight, now), now).empty() || game->Shows("sliderLoading") ||
                       IsSomethingMoving();
    silence = isExplained ? 0 : silence + kStep;
    Note("waits");
    if (silence > kPatience) Blame("nothing can be tapped, and nothing says why");
    EXPECT_LT(idle, 60) << "nothing to tap for a minute";
    return idle < 60;
  }
  bool IsSomethingMoving() {
    auto places = [&] {
      return game->In([] {
        float sum = 0;
        for (auto& seen : Of<Painter>().All())
          sum += seen.view.toScreen.tx + seen.view.toScreen.ty + seen.view.toScreen.b;
        return sum;
      });
    };
    float before = places();
    game->Play(0.3);
    return places() != before;
  }

  // A popup may lie over another only when it was asked for there, and none over a page that was.
  void CheckPopups() {
    auto [top, below, page] = game->In([] {
      auto flow = ScreenFlow::Instance();
      auto name = [](auto popup) { return popup ? PlaceOf(popup->Object()) : std::string(); };
      return std::tuple(name(flow->GetLastPopup()), name(flow->GetPrevPopup()), Screen());
    });
    bool isAsked = tappedOn == "SignInPage(Clone)";  // it answers over whatever led there
    bool isOld = !top.empty() && (top == popup || top == popupBelow);
    if (top != popup && !below.empty() && below == popup && tappedOn != below && !isAsked)
      Blame(top + " lies over " + below);
    if (isOld && page != screen) Blame(top + " lies over " + page);
    popup = top;
    popupBelow = below;
    screen = page;
  }

  void Blame(const std::string& fault) {
    if (!faults.insert(fault).second) return;
    ADD_FAILURE() << fault;
    Note("!!! " + fault);
    Shoot(fmt::format("fault-{:02}", faults.size()));
  }
  void Remember(const SceneObject& object) {
    std::string place = game->In([&] { return PlaceOf(object); });
    if (places.insert(place).second) Shoot(fmt::format("place-{:02}-{}", places.size(), place));
  }
  void Shoot(const std::string& name) {
    if (!shots.empty()) game->Shot(shots + "/" + name + ".png", 360);
  }
  void Note(const std::string& step) {
    if (shots.empty()) return;
    fmt::print("{:7.1f} {}\n", loop.Now(), step);
    std::fflush(stdout);
  }

  Start Phone(const std::string& folder) {
    return {.data = data + folder,
            .servers = GameServer::ServersFile(data + "/server"),
            .loop = &loop,
            .firstLevel = 0};
  }

  uint64_t seed = std::stoull(FromOutside("SEED", "1"));
  std::mt19937 random{unsigned(seed)};
  TestFolder data;
  Loop loop{Loop::Time::Driven};
  GameServer server{loop, {.data = data + "/server", .assets = Engine::Folder() + "/assets", .seed = seed}};
  std::unique_ptr<Driver> game, friendsPhone;
  std::string id, friendsId;
  bool isWithFriend = false;

  std::set<std::string> tapped;      // today
  int matches = 0;                   // today
  std::set<const Visual*> restless;  // what changes by itself
  std::string screen, popup, popupBelow, tappedOn;
  Sight lastSight;               // while waiting
  double idle = 0, silence = 0;  // seconds without anything to tap, and without a sign why
  std::string shots = FromOutside("SHOTS", "");
  std::set<std::string> places, faults;
};

TEST_F(Week, OfSomebodyWhoOnlyTapsWhatIsShown) {
  Log::Listener errors([](Log::Level level, const std::string& line) {
    if (level == Log::Level::Error) ADD_FAILURE() << line;
  });
  for (int day = 0, days = std::stoi(FromOutside("DAYS", "3")); day < days && !HasFatalFailure(); ++day) {
    loop.SetUtc(kSaturday + day * kDay + 10 * kHour);
    Note(fmt::format("=== day {}", day + 1));
    LiveThroughDay();
    if (!HasFatalFailure()) ComeOfAge();
  }
}

}  // namespace
