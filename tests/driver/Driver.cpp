/*
 * Runs a whole game, and usually its server, on a clock that moves just when a test plays. Play
 * advances the loop and then draws a frame; Until repeats that until a condition holds, and the
 * taps, drags and keys are built on these two. Calls that reach the game's own objects go through
 * In, which enters its run so that Of<> finds them. A failed wait leaves a picture of the screen
 * behind.
 */
#include "tests/driver/Driver.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "app/PreferenceKeys.h"
#include "base/Files.h"
#include "base/Text.h"
#include "engine/Device.h"
#include "engine/input/Input.h"
#include "engine/template/Templates.h"
#include "engine/ui/Painter.h"
#include "engine/ui/Text.h"
#include "match/setup/MatchOrder.h"
#include "phone/AdConsent.h"
#include "tests/NextSeed.h"

namespace {

// In seconds: a frame, the longest wait in Until, and how long something new is looked at before
// it is tapped.
constexpr double kFrame = 1 / 30., kPatience = 60, kSees = 0.6;
constexpr float kOnePlace = 100;

// The last press that landed, kept in the game's run. The early start value lets the first tap of
// a game go without a wait.
struct Tapped {
  Ref<SceneObject> object;
  Vec2 place;
  double at = -kSees;
};

// Gives nothing when the painter finds no place, or when the place lies outside the screen.
std::optional<Vec2> PlaceToTap(const SceneObject& object) {
  auto place = Of<Painter>().PlaceToTap(object);
  Vec2 screen = Of<Stage>().ScreenSize();
  return place && Rect{0, 0, screen.x, screen.y}.Contains(*place) ? place : std::nullopt;
}

// A picture for each failure, so that the first one's is still there after all that followed from it.
std::string PictureOfFailure() {
  static int count = 0;
  auto& test = *testing::UnitTest::GetInstance()->current_test_info();
  // Names of parameterized tests contain slashes, which would otherwise be taken for folders.
  std::string name = fmt::format("varnel-{}.{}-{}.png", test.test_suite_name(), test.name(), ++count);
  return testing::TempDir() + Replace(name, "/", "-");
}

}  // namespace

// The members are set in the order of their declaration: ownLoop has to exist before loop can
// refer to it, and ownData before data takes its path.
Driver::Driver(Start start)
    : missingTexts([](Log::Level, const std::string& line) {
        if (line.starts_with("Localization Key not found")) ADD_FAILURE() << line;
      }),
      ownLoop(start.loop ? nullptr : std::make_unique<Loop>(Loop::Time::Driven)),
      loop(start.loop ? *start.loop : *ownLoop),
      data(start.data.empty() ? ownData : start.data),
      developer(start.developer),
      loginRewards(start.loginRewards),
      firstLevel(start.firstLevel),
      clockAhead(start.clockAhead),
      language(start.language) {
  bool hasOwnServer = start.servers.empty() && start.open.empty() && start.match.empty();
  if (hasOwnServer) StartServer();  // also where none answers: then the game knows where one would
  if (!start.server) StopServer();
  game = std::make_unique<Game>(loop, Game::Options{{data},
                                                    hasOwnServer ? ServersFile() : start.servers,
                                                    start.open.empty() && start.match.empty()});
  In([&] {
    // The seed comes before any frame is played, so the same test draws the same numbers.
    Of<Random>().Seed(NextSeed());
    // Only tests of that very question leave it open.
    if (auto& consent = Of<AdConsent>(); consent.IsDue()) consent.answer = ConsentAnswer::General;
    // Players behind the tutorials know this as well.
    if (firstLevel > 0) {
      Of<Device>().Protected().Set("QuickBuildFTUEShown", true);
      Of<Device>().Protected().Set(MyGamePrefs::OnlineLobbyClicked, "true");
    }
    Of<Device>().opens = [this](auto& address) { opened = address; };
  });
  if (!start.open.empty()) {
    EXPECT_TRUE(game->Open(start.open));
  }
  if (start.match.empty()) return;
  // The game gets a frame to start in before the match begins, and another one to show it.
  Play(kFrame);
  In([&] { MatchOrder::From(start.match)->Begin(); });
  Play(kFrame);
}

// Takes its settings from the members kept since the constructor, so a test can stop the server
// and later start it over the same data. Just the seed is a new one.
void Driver::StartServer() {
  GameServer::Options options{data, Engine::Folder() + "/assets"};
  options.developer = developer;
  options.clockAhead = clockAhead;
  options.firstLevel = firstLevel;
  options.loginRewards = loginRewards;
  options.seed = NextSeed();
  options.language = language;
  server = std::make_unique<GameServer>(loop, options);
}

Driver::~Driver() {
  // The game ends before the server that it talks to.
  game.reset();
  server.reset();
}

void Driver::Play(double seconds) {
  // Half a frame less makes up for rounding, as 1/30 isn't exact: two frames' worth of seconds
  // ends the loop at one and a half, after exactly two frames. Zero seconds play none.
  for (double end = loop.Now() + seconds - kFrame / 2; loop.Now() < end;) {
    loop.Advance(kFrame);
    game->engine.Frame(kFrame);
  }
}

bool Driver::Until(const std::function<bool()>& condition) {
  // The condition is asked before the first frame, so what already holds takes no time.
  for (double end = loop.Now() + kPatience; loop.Now() < end; Play(kFrame)) try {
      if (In([&] { return condition(); })) return true;
    } catch (const EmptyReference&) {
      // What it asks about isn't there yet.
    }
  std::string picture = PictureOfFailure();
  Shot(picture);
  ADD_FAILURE() << "a minute passed in vain; what the screen showed: " << picture;
  return false;
}

SceneObject* Driver::Find(const std::string& name) {
  return In([&]() -> SceneObject* {
    // In "a/b/c" the stage looks for "a", and that object then looks for "b/c" below itself.
    // Without a slash the whole name goes to the stage.
    size_t slash = name.find('/');
    SceneObject* found = Of<Stage>().FindObject(name.substr(0, slash));
    return found && slash != name.npos ? found->Find(name.substr(slash + 1)) : found;
  });
}

void Driver::Tap(const std::string& name) {
  bool can = Until([&] {
    SceneObject* object = Find(name);
    return object && PlaceToTap(*object);
  });
  if (!can) {
    ADD_FAILURE() << name << " can't be tapped";
    return;
  }
  // Until returned without playing on, so the object found here is the one that could be tapped.
  Tap(*Find(name));
}

std::vector<Ref<SceneObject>> Driver::Tappable() {
  return In([&] {
    std::vector<Ref<SceneObject>> found;
    // An object appears once for each tap handler it carries.
    for (auto& component : Of<Stage>().All<Component>())
      if (dynamic_cast<TapHandler*>(&*component) && PlaceToTap(component->Object()))
        found.push_back(&component->Object());
    return found;
  });
}

void Driver::Tap(SceneObject& object) {
  // Nobody taps what has just come under their finger before they have seen it.
  double wait = In([&] {
    // After a tap at 10.0, another object less than 100 units from it at 10.1 has to wait 0.5
    // seconds. The same object, or one farther away, is tapped at once.
    auto& last = Of<Tapped>();
    auto place = PlaceToTap(object);
    bool isNew = place && last.object != &object && (*place - last.place).Length() < kOnePlace;
    return isNew ? last.at + kSees - loop.Now() : 0;
  });
  if (wait > 0) Play(wait);
  EXPECT_TRUE(Press(object)) << object.Path() << " can't be tapped";
  Play(3 * kFrame);
}

bool Driver::Press(SceneObject& object) {
  return In([&] {
    auto place = PlaceToTap(object);
    if (!place) return false;
    Of<Input>().Press(0, *place);
    Of<Input>().Release(0, *place);
    // Recorded just for presses that landed; the next Tap measures its wait from here.
    Of<Tapped>() = {&object, *place, loop.Now()};
    return true;
  });
}

void Driver::Drag(const std::string& name, Vec2 by, double seconds) {
  std::optional<Vec2> found;
  if (!Until([&] { return Find(name) && (found = PlaceToTap(*Find(name))); })) return;
  Vec2 place = *found;
  In([&] { Of<Input>().Press(0, place); });
  Play(kFrame);
  // One move per frame, and at least one however short the drag is. The last move covers the full
  // way, so the finger is released where it already stands.
  int steps = std::max(1, int(seconds / kFrame));
  for (int i = 1; i <= steps; ++i) {
    In([&] { Of<Input>().Move(0, place + by * (float(i) / float(steps))); });
    Play(kFrame);
  }
  In([&] { Of<Input>().Release(0, place + by); });
  Play(2 * kFrame);
}

void Driver::Type(const std::string& text) {
  In([&] { Of<Input>().Type(text); });
  Play(kFrame);
}

void Driver::Back() {
  In([&] { Of<Input>().Back(); });
  Play(2 * kFrame);
}

// Gives an empty string both when the object is missing and when it shows no text. Inside the
// class, Text names this method, hence ::Text for the component.
std::string Driver::Text(const std::string& name) {
  SceneObject* object = Find(name);
  auto text = object ? object->GetBelow<::Text>(Look::Shown) : nullptr;
  return text ? text->Shown() : std::string();
}

void Driver::Shot(const std::string& file, int width) {
  Files::Write(file, game->engine.Picture(width));
}
