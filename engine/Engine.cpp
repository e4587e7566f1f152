/*
 * Builds one run in a fixed order and then moves it frame by frame. Play takes the window's
 * events, calls Frame with the time that has passed, draws if something changed and waits on the
 * loop. Without a window the same frames run and nothing is drawn, but Picture still paints on
 * request.
 */
#include "engine/Engine.h"

#include <algorithm>
#include <cmath>
#include <filesystem>

#include "engine/Device.h"
#include "engine/ScreenPixels.h"
#include "engine/draw/Art.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Window.h"
#include "engine/input/Input.h"
#include "engine/input/PhoneKeyboard.h"
#include "engine/motion/Tween.h"
#include "engine/sound/Mixer.h"
#include "engine/template/Templates.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Painter.h"
#include "engine/ui/Text.h"

namespace {

constexpr double kFrame = 1 / 60., kLongestFrame = 0.1, kTidyEvery = 5;

}  // namespace

std::string Engine::Folder() {
  static const std::string folder = std::filesystem::read_symlink("/proc/self/exe").parent_path().string();
  // The link leads to the running program, so the working directory doesn't matter. It is read
  // once, and read_symlink throws if that fails.
  return folder;
}

Engine::Engine(Loop& loop, const Options& options) : loop(loop) {
  ::Run::Entry entry(run);
  std::string folder = Folder(), assets = folder + "/assets";
  ArtStore::SetFolder(folder + "/art");
  Fonts::SetFolder(folder + "/fonts");
  Styles::Load(assets + "/styles.xml");
  // The loop and the data folder are set before the rest, as GameAssets takes both when it is
  // made.
  Of<LoopLink>().loop = &loop;
  Of<Device>().SetDataFolder(options.data);
  Of<Stage>().SetDevice(options.screen);
  Of<ScreenPixels>() = {options.screen};
  // These take their turns in a frame in the order of their making.
  Of<Input>();
  Of<PhoneKeyboard>();
  Of<Painter>();
  Of<Tweens>();
  Of<Animators>().AddFolder(assets + "/animations");
  Of<Layouts>();
  Of<Templates>().AddFolder(assets + "/templates");
  Of<Mixer>().Open(folder + "/sounds", options.window);
  if (options.window) window = Window::Open("Varnel", whyNoWindow);
  if (window) Of<Device>().vibrates = [this] { window->Shake(); };
  Of<Device>().quits = [this] { Quit(); };
}

Engine::~Engine() {
  ::Run::Entry entry(run);
  // Done in the body, while the window and the run still stand; the members go afterwards, the
  // window before the run.
  Of<Stage>().Quit();
}

void Engine::Frame(double seconds) {
  ::Run::Entry entry(run);
  Of<Stage>().Frame(seconds);
  Of<Mixer>().Advance(seconds);
  // Goes by the loop's clock, not by the seconds given, so many short frames don't save more often
  // than every five seconds.
  if (loop.Now() >= tidiedAt + kTidyEvery) {
    tidiedAt = loop.Now();
    Of<Device>().SavePreferences();
    ArtStore::Tidy();
  }
}

void Engine::Draw() {
  auto& stage = Of<Stage>();
  if (window->WasResized()) {
    stage.SetDevice(window->Size());
    Of<ScreenPixels>() = {window->Size()};
    Of<Layouts>().Arrange();
    // Forgets the count of the last picture, so that the new size is drawn even if the stage
    // reports no change.
    drawn = -1;
  }
  if (drawn == stage.Changes()) return;
  drawn = stage.Changes();
  window->Show([&](DrawTarget& target) {
    Canvas canvas(target, stage.ScreenSize());
    Of<Painter>().Draw(canvas);
  });
}

void Engine::Play(double seconds) {
  // Zero or less means no end: the loop's time never reaches HUGE_VAL.
  double end = seconds > 0 ? loop.Now() + seconds : HUGE_VAL, before = loop.Now();
  while (!quits && loop.Now() < end) {
    double now = loop.Now();
    {
      ::Run::Entry entry(run);
      if (window && !window->TakeEvents(Of<Stage>().ScreenSize())) break;
      Ref<SceneObject> scene = &Of<Stage>().Scene();
      // After a stall of 3 seconds the game moves on by 0.1 only, instead of leaping.
      Frame(std::min(now - before, kLongestFrame));
      // What stands in a new scene takes its place in its first frame, and is not to be seen before.
      if (window && window->IsSeen() && scene == &Of<Stage>().Scene()) Draw();
    }
    before = now;
    // Counted from the frame's start, so a frame that took 10 ms waits about 6.7 ms more.
    loop.WaitUntil(now + kFrame);
  }
}

std::string Engine::Picture(int width) {
  ::Run::Entry entry(run);
  return Of<Painter>().Picture(width);
}
