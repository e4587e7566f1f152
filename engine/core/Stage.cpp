/*
 * Keeps the scenes and drives each frame through its fixed steps. Time moves on first, then the
 * callbacks run, and at the end due objects are destroyed, queued scene changes are done and
 * removed things are freed. Callbacks may wake, add or remove things while a step runs, so the
 * steps work on copies or walk their lists by index. Every change of the screen goes through
 * `FitScreen`, which fits all tops again.
 */
#include "engine/core/Stage.h"

#include <algorithm>
#include <cmath>

#include "engine/Device.h"
#include "engine/core/Run.h"

namespace {

constexpr Vec2 kSmallest{1080, 1920};  // what every screen is laid out for
constexpr float kSquare = 1, kHighest = 21 / 9.f;
constexpr double kBeat = 1 / 30., kEarly = 1 / 200.;  // frames never come exactly in time

}  // namespace

Stage::Stage() {
  Of<Routines>();  // made first, so that it ends after all that stands in a scene
  kept = SceneObject::MakeTop("Kept");
  Fit(*kept);
  kept->active = true;
  scene = kept;
}

Stage::~Stage() {
  while (!scenes.empty()) RemoveScene(*scenes.back());
  kept->EndAll();
}

std::vector<std::shared_ptr<SceneObject>> Stage::Tops() const {
  auto tops = scenes;
  tops.push_back(kept);
  return tops;
}

std::vector<Ref<SceneObject>> Stage::Scenes() const {
  std::vector<Ref<SceneObject>> tops;
  for (auto& top : scenes) tops.push_back(top.get());
  return tops;
}

SceneObject& Stage::Scene() const {
  return *scene;
}

void Stage::SetScene(SceneObject& top) {
  for (auto& s : scenes)
    if (s.get() == &top) scene = s;
}

SceneObject& Stage::AddScene(std::string name) {
  scenes.push_back(SceneObject::MakeTop(std::move(name)));
  Fit(*scenes.back());
  return *scenes.back();
}

void Stage::Begin(SceneObject& top) {
  // Made current before it wakes, so that what its components create while waking can belong to
  // the new scene.
  SetScene(top);
  top.UpdateActive(true);
  Changed();
}

void Stage::RemoveScene(SceneObject& top) {
  auto found = std::find_if(scenes.begin(), scenes.end(), [&](auto& s) { return s.get() == &top; });
  if (found == scenes.end()) return;
  std::shared_ptr<SceneObject> leaving = *found;
  leaving->EndAll();
  // Callbacks in `EndAll` may change `scenes` and make `found` invalid, so this searches again by
  // value.
  std::erase(scenes, leaving);
  if (scene == leaving) scene = scenes.empty() ? kept : scenes.back();
  gone.push_back(std::move(leaving));
  Changed();
}

void Stage::AfterFrame(std::function<void()> operation) {
  afterFrame.push_back(std::move(operation));
}

void Stage::SetDevice(Vec2 size) {
  device = size;
  FitScreen();
}

void Stage::SetHidden(float above, float below) {
  hiddenAbove = above;
  hiddenBelow = below;
  FitScreen();
}

void Stage::SetBanner(float height) {
  banner = height;
  FitScreen();
}

Rect Stage::SafeArea() const {
  float below = hiddenBelow + banner;
  return {0, below, screenSize.x, screenSize.y - hiddenAbove - below};
}

void Stage::FitScreen() {
  float shape = std::clamp(device.y / std::max(1.f, device.x), kSquare, kHighest);
  // Takes the larger of what the width and the height need. A 1536 x 2048 device with a banner of
  // 160 has shape 1.333: the width asks for 1440, the height for 1920 + 160 = 2080, so the screen
  // becomes 1560 x 2080.
  float height = std::max(kSmallest.x * shape, kSmallest.y + hiddenAbove + hiddenBelow + banner);
  screenSize = {std::round(height / shape), std::round(height)};
  for (auto& top : Tops()) Fit(*top);
}

void Stage::Fit(SceneObject& top) const {
  Rect safe = SafeArea();
  top.SetPosition({safe.x, safe.y});
  top.SetSize(safe.Size());
}

SceneObject* Stage::FindObject(std::string_view name, Look look) const {
  for (auto& top : Tops())
    if (auto found = top->FindBelow(name, look)) return found;
  return nullptr;
}

void Stage::At(Phase phase, std::function<void()> operation) {
  phases.emplace_back(phase, std::move(operation));
}

void Stage::RunPhase(Phase phase) {
  for (size_t i = 0; i < phases.size(); ++i)
    if (phases[i].first == phase) Run::Current().Guard("a step of the frame", nullptr, phases[i].second);
}

void Stage::Frame(double seconds) {
  delta = seconds * pace;
  time += delta;
  ++frames;
  sinceBeat += delta;
  // At 60 frames a second two frames make 0.0333, so every second one is a beat. The early margin
  // lets 0.033 count too, instead of waiting for a third frame. What goes beyond a beat is not
  // carried over.
  onBeat = sinceBeat >= kBeat - kEarly;
  if (onBeat) {
    beatDelta = std::exchange(sinceBeat, 0);
    ++beats;
  }
  RunPhase(Phase::Input);
  RunCalls();
  RunFrames();
  if (IsBeat()) RunBeat();
  RunPhase(Phase::Motion);
  Of<Routines>().RunWaiting(time);
  RunLateFrames();
  RunPhase(Phase::Layout);
  RunPhase(Phase::Drawing);
  Of<Routines>().RunFrameEnd();
  DestroyDue();
  // The list is emptied before it runs: an operation queued by one of these waits for the end of
  // the next frame.
  for (auto& operation : std::exchange(afterFrame, {}))
    Run::Current().Guard("a change of scene", nullptr, operation);
  // Must come before `gone.clear()`: the list holds bare pointers, and components of removed
  // objects are still read here.
  std::erase_if(withFrames, [](Component* c) { return !(c->hasFrames = c->awake); });
  gone.clear();
}

void Stage::RunCalls() {
  std::vector<Call> due;
  std::erase_if(calls, [&](Call& c) {
    if (!c.target) return true;
    if (c.at > time) return false;
    due.push_back(c);
    if (c.interval <= 0) return true;
    // Missed turns are not all made up. A call due at 1.0 with interval 0.5, first seen at 1.8,
    // runs once now, once in the next frame, and then at 2.3.
    c.at = std::max(c.at + c.interval, time);
    return false;
  });
  std::stable_sort(due.begin(), due.end(), [](auto& a, auto& b) { return a.at < b.at; });
  // The calls run only after the walk over `calls`, since they may add new ones. One may also end
  // the target of a later one, so each target is looked up again.
  for (auto& call : due)
    if (auto target = call.target.get()) Run::Current().Guard("a delayed call", target, call.call);
}

void Stage::RunFrames() {
  // Those that wake during this frame have their first one next time.
  size_t count = withFrames.size();
  for (size_t i = 0; i < count; ++i) {
    Component* c = withFrames[i];
    if (!c->awake || c->started) continue;
    // Set before the call, so that OnStart is not repeated if it fails.
    c->started = true;
    Run::Current().Guard("OnStart", c, [c] { c->OnStart(); });
  }
  for (size_t i = 0; i < count; ++i) {
    Component* c = withFrames[i];
    if (c->awake) Run::Current().Guard("OnFrame", c, [c] { c->OnFrame(); });
  }
}

void Stage::RunBeat() {
  size_t count = withFrames.size();
  for (size_t i = 0; i < count; ++i) {
    Component* c = withFrames[i];
    // Whatever woke during RunFrames is in the list by now but has had no OnStart, so it is left
    // out.
    if (c->awake && c->started) Run::Current().Guard("OnBeat", c, [c] { c->OnBeat(); });
  }
}

void Stage::RunLateFrames() {
  size_t count = withFrames.size();
  for (size_t i = 0; i < count; ++i) {
    Component* c = withFrames[i];
    if (c->awake && c->started) Run::Current().Guard("OnLateFrame", c, [c] { c->OnLateFrame(); });
  }
}

void Stage::DestroyDue() {
  std::vector<Ref<SceneObject>> due;
  // Collected first, because ending an object may add to `dying`. An entry whose object is already
  // gone is dropped before its time.
  std::erase_if(dying, [&](auto& entry) {
    if (entry.first > time) return !entry.second;
    due.push_back(entry.second);
    return true;
  });
  for (auto& object : due)
    if (object) object->DestroyNow();
}

void Stage::Tell(const char* what, const std::function<void(Component&)>& notice) {
  for (auto& c : All<Component>())
    if (c && c->created) Run::Current().Guard(what, c.get(), [&] { notice(*c); });
}

void Stage::Pause(bool paused) {
  Tell("OnPause", [=](Component& c) { c.OnPause(paused); });
  if (paused) Of<Device>().SavePreferences();  // a phone may end a sleeping game without a word
}
void Stage::Focus(bool focused) {
  Tell("OnFocus", [=](Component& c) { c.OnFocus(focused); });
}
void Stage::Quit() {
  Tell("OnQuit", [](Component& c) { c.OnQuit(); });
  Of<Device>().SavePreferences();
}
