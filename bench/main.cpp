// varnel-bench: what players feel, in milliseconds of one core. A screen of 720 x 1280 is drawn in memory, as
// where there is no graphics card. Ends with 1 when something takes longer than it may.
#include <algorithm>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <functional>
#include <vector>

#include "app/GameConfig.h"
#include "base/Cipher.h"
#include "base/Files.h"
#include "base/Log.h"
#include "engine/core/Stage.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/MemoryScreen.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "engine/ui/Image.h"
#include "engine/ui/Painter.h"
#include "engine/ui/Text.h"
#include "match/rules/ComputerPlayer.h"
#include "match/setup/MatchOrder.h"
#include "start/Game.h"

namespace {

// Set by any Report over its limit and never reset; it decides the exit code.
bool isSlow = false;

// Of the processor, so that other programs don't count.
double Milliseconds(const std::function<void()>& work) {
  auto now = [] {
    timespec time{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
  };
  double begin = now();
  work();
  return now() - begin;
}

// A time equal to the limit still passes.
void Report(const std::string& what, double time, double limit) {
  std::printf("%-58s %8.3f ms   (at most %g)%s\n", what.c_str(), time, limit,
              time > limit ? "   TOO SLOW" : "");
  isSlow = isSlow || time > limit;
}

// The mean of many runs.
void Measure(const std::string& what, double limit, int runs, const std::function<void()>& work) {
  // The limit applies to the total divided by the runs, so a single slow run can be evened out by
  // the others.
  Report(what, Milliseconds([&] {
                 for (int i = 0; i < runs; ++i) work();
               }) / runs,
         limit);
}

// Nothing sets isOver, so each routine stays waiting and its condition remains to be checked.
struct Waiter : Component {
  Routine Wait() {
    co_await Until([this] { return isOver; });
  }
  bool isOver = false;
};

class Bench {
 public:
  explicit Bench(const std::string& data) : game(loop, {{data}, "", false}) {
    Log::SetLevel(Log::Level::None);
  }

  void MeasureAll() {
    MeasureTemplates();  // first, while hardly any was opened
    MeasureWidgets();
    MeasureRoutines();
    MeasureMatch();
    Run::Entry entry(game.engine.TheRun());
    std::string text = Files::Read(Engine::Folder() + "/assets/config/gameconfig.json").value_or("{}");
    Measure("reading the largest record, the configuration", 7, 100, [&] {
      GameConfig config;
      ReadJson(text, config);
    });
    // The second number is matches per second that must be reached: 20000 allows 1000 / 20000 =
    // 0.05 ms for a match, 3500 about 0.286 ms.
    MeasureComputers(2, 20000);
    MeasureComputers(4, 3500);
  }

 private:
  // As a window does it 60 times a second.
  void Frame() {
    game.engine.Frame(1 / 60.);
    Run::Entry entry(game.engine.TheRun());
    auto& stage = Of<Stage>();
    // Stores the current count of changes and compares the one before. When nothing has changed
    // the drawing is skipped, so a still frame costs only the engine's part.
    if (std::exchange(drawn, stage.Changes()) == stage.Changes()) return;
    screen.Show([&](DrawTarget& target) {
      Canvas canvas(target, stage.ScreenSize());
      Of<Painter>().Draw(canvas);
    });
  }

  void MeasureTemplates() {
    std::string slowest;
    double longest = 0;
    Run::Entry entry(game.engine.TheRun());
    auto& templates = Of<Templates>();
    templates.Copy("LoginPage", Of<Stage>().Scene())->Destroy();  // typefaces are read at the start
    Frame();
    for (auto& name : templates.Names()) {
      SceneObject* made = nullptr;
      // Both the copying and the first frame with the new template count, since a player waits for
      // both.
      double time = Milliseconds([&] {
        made = templates.Copy(name, Of<Stage>().Scene());
        Frame();
      });
      // Only the slowest template is reported, so one limit serves for all of them.
      if (time > longest) longest = time, slowest = name;
      // Removed outside the timed part, with a frame after it, so that the next template isn't
      // charged for this one.
      if (made) made->DestroyNow();
      Frame();
    }
    Report("opening a template for the first time: " + slowest, longest, 700);
  }

  void MeasureWidgets() {
    Run::Entry entry(game.engine.TheRun());
    SceneObject& page = *SceneObject::Make(Of<Stage>().Scene(), "page");
    for (int i = 0; i < 400; ++i) {
      SceneObject& widget = *SceneObject::Make(page, "widget");
      widget.SetSize({120, 60});
      // Twenty columns 50 apart, from -500 to 450, and twenty rows 80 apart, from -800 to 720.
      widget.SetPosition({float(i % 20) * 50 - 500, float(i / 20) * 80 - 800});
      if (i % 2)
        widget.Add<Text>().Set("Item " + std::to_string(i));
      else
        widget.Add<Image>().SetArt("icons/coin");
      // The multiples of 6 below 400 are 67 widgets. They are even, so it is the images that move
      // and the texts that stand still. The 300 measured frames make 5 seconds, far less than the
      // 1000 repeats of one second.
      if (i % 6 == 0) MoveTo(widget, {300, 300}, 1).With(Ease::InOutSine).Repeat(1000, true);
    }
    // The first drawing of the new page happens here, outside the measurement.
    Frame();
    Measure("a frame with 400 widgets, 67 of them on their way", 20, 300, [&] { Frame(); });
    page.DestroyNow();
    Frame();
  }

  void MeasureRoutines() {
    Run::Entry entry(game.engine.TheRun());
    Waiter& waiter = SceneObject::Make(Of<Stage>().Scene(), "waiter")->Add<Waiter>();
    // One component carries all 1,000 routines. The limit of 0.06 ms for a frame leaves each of
    // them 60 nanoseconds, the engine's other work included.
    for (int i = 0; i < 1000; ++i) waiter.Wait();
    // Undrawn: the scene around them moves by itself.
    Measure("a frame of 1,000 routines that wait for conditions", 0.06, 300,
            [&] { game.engine.Frame(1 / 60.); });
    waiter.Object().DestroyNow();
  }

  void MeasureMatch() {
    {
      Run::Entry entry(game.engine.TheRun());
      MatchOrder::From("pass,4")->Begin();
    }
    // 600 frames are 10 seconds of game time, which pass before the measuring starts.
    for (int i = 0; i < 600; ++i) Frame();
    Measure("a frame of a match that waits for a roll", 4, 600, [&] { Frame(); });
  }

  void MeasureComputers(int seats, double atLeast) {
    constexpr int kMatches = 3000;
    AICalculator computer;
    double time = Milliseconds([&] {
      for (int i = 0; i < kMatches; ++i) {
        Position p = Position::Start(seats, EModeType::CLASSIC);
        // The number of the match is the seed, so each run of the bench plays with the same dice
        // and its times can be compared.
        Random random{uint64_t(i)};
        for (Next next = Next::Roll; next != Next::Over;) {
          // The rules say what comes next: a roll, a choice of the computer, or otherwise the turn
          // is passed on and the next roll follows.
          if (next == Next::Roll) {
            next = Roll(p, random.Die());
          } else if (next == Next::Choose) {
            next = Play(p, computer.Choose(p, EAIMode::HARD, random)).next;
          } else {
            PassTurn(p);
            next = Next::Roll;
          }
        }
      }
    });
    Report(Fill("a match of {0} computer players", seats), time / kMatches, 1000 / atLeast);
  }

  // Must stay above game, which is built with it: members are made in this order and destroyed in
  // reverse, so the loop outlives the game.
  Loop loop{Loop::Time::Driven};
  Game game;
  MemoryScreen screen{720, 1280};
  // Starts at -1, so that a count of changes from 0 up leads to a first drawing.
  long drawn = -1;
};

}  // namespace

int main() {
  // The random part gives each run a data folder of its own, so runs side by side don't disturb
  // each other.
  std::string data = std::filesystem::temp_directory_path() / ("varnel-bench-" + RandomId(8));
  // The Bench is a temporary and is gone at the end of this statement, so the game is destroyed
  // before its folder is removed.
  Bench(data).MeasureAll();
  std::filesystem::remove_all(data);
  return isSlow ? 1 : 0;
}
