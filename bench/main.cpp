// varnel-bench: what the engine costs on one core, without drawing.
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <functional>
#include <vector>

#include "app/Game.h"
#include "app/GameConfig.h"
#include "base/Cipher.h"
#include "base/Files.h"
#include "base/Log.h"
#include "engine/core/Stage.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "match/rules/ComputerPlayer.h"

namespace {

double Milliseconds(const std::function<void()>& work) {
  using Clock = std::chrono::steady_clock;
  auto begin = Clock::now();
  work();
  return std::chrono::duration<double, std::milli>(Clock::now() - begin).count();
}

// The median of many runs, beside what it may cost.
void Measure(const char* what, double target, int runs, const std::function<void()>& work) {
  std::vector<double> times;
  for (int i = 0; i < runs; ++i) times.push_back(Milliseconds(work));
  std::nth_element(times.begin(), times.begin() + runs / 2, times.end());
  std::printf("%-52s %8.3f ms   (at most %g ms)\n", what, times[size_t(runs) / 2], target);
}

class Waiter : public Component {
 public:
  Routine Wait() { co_await Seconds(1e6); }
};

void MeasureAll(const std::string& data) {
  Loop loop(Loop::Time::Driven);
  Game game(loop, {{data}, "", false});
  Log::SetLevel(Log::Level::None);
  Run::Entry entry(game.engine.TheRun());
  auto& stage = Of<Stage>();

  SceneObject& screen = *SceneObject::Make(stage.Scene(), "screen");
  std::vector<SceneObject*> widgets;
  for (int i = 0; i < 400; ++i) {
    SceneObject& widget = *SceneObject::Make(screen, "widget");
    widget.SetSize({120, 60});
    widget.SetPosition({float(i % 20) * 50 - 500, float(i / 20) * 80 - 800});
    if (i % 2)
      widget.Add<Text>().Set("Item " + std::to_string(i));
    else
      widget.Add<Image>().SetArt("icons/coin");
    widgets.push_back(&widget);
  }
  for (int i = 0; i < 60; ++i) MoveTo(*widgets[size_t(i) * 6], {300, 300}, 1).Repeat(-1, true);
  Measure("a frame of 400 visible widgets and 60 tweens", 1, 300, [&] { stage.Frame(1 / 60.); });
  screen.DestroyNow();
  stage.Frame(1 / 60.);

  Waiter& waiter = SceneObject::Make(stage.Scene(), "waiter")->Add<Waiter>();
  for (int i = 0; i < 10000; ++i) waiter.Wait();
  Measure("a frame of 10,000 waiting routines", 0.5, 300, [&] { stage.Frame(1 / 60.); });
  waiter.Object().DestroyNow();

  std::string largest;
  double longest = 0;
  auto& templates = Of<Templates>();
  for (auto& name : templates.Names()) {
    auto open = [&] {
      if (SceneObject* made = templates.Copy(name, stage.Scene())) made->DestroyNow();
    };
    open();
    if (double time = Milliseconds(open); time > longest) longest = time, largest = name;
  }
  Measure(("opening the largest template, " + largest).c_str(), 5, 50, [&] {
    templates.Copy(largest, stage.Scene())->DestroyNow();
    stage.Frame(1 / 60.);
  });

  std::string text = Files::Read(Engine::Folder() + "/assets/config/gameconfig.json").value_or("{}");
  Measure("reading the largest record, the configuration", 2, 100, [&] {
    GameConfig config;
    ReadJson(text, config);
  });

  AICalculator computer;
  for (int seats : {2, 4}) {
    constexpr int kMatches = 3000;
    double time = Milliseconds([&] {
      for (int i = 0; i < kMatches; ++i) {
        Position p = Position::Start(seats, EModeType::CLASSIC);
        Random random{uint64_t(i)};
        for (Next next = Next::Roll; next != Next::Over;) {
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
    std::printf("matches of %d computer players a second %21.0f      (at least %d)\n", seats,
                kMatches / time * 1000, seats == 2 ? 20000 : 3500);
  }
}

}  // namespace

int main() {
  std::string data = std::filesystem::temp_directory_path() / ("varnel-bench-" + RandomId(8));
  MeasureAll(data);
  std::filesystem::remove_all(data);
  return 0;
}
