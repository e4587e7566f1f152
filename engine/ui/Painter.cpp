/*
 * Flattens the scene trees into one sorted list of visuals, and draws, finds taps and measures
 * from it. Collect rebuilds the list when the stage's count of changes has moved: Add walks down
 * each tree, handing on position, opacity, order and mask, then the list is sorted and its veils
 * thinned. Draw goes through it from back to front, At from front to back. Items name their mask
 * by its index in `clips`, where each entry points to the one around it and -1 means none, so both
 * lists are rebuilt together.
 */
#include "engine/ui/Painter.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "engine/core/Run.h"
#include "engine/core/Stage.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/MemoryTarget.h"
#include "engine/input/Input.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/World.h"

namespace {

const Color kBehind = Color::Hex(0x17113F);
constexpr double kFadesAway = 0.2;  // seconds

// What a world is seen through: its own camera, or the scene's.
Affine ThroughCamera(const SceneObject& world) {
  auto camera = world.GetBelow<Camera>(Look::Shown);
  auto top = &world;
  while (top->Parent()) top = top->Parent();
  if (!camera) camera = top->GetBelow<Camera>(Look::Shown);
  return camera ? camera->ToScreen() : Affine{};
}

}  // namespace

Painter::Painter() {
  Of<Input>().finds = [this](Vec2 position) {
    Visual* foremost = At(position);
    return foremost ? &foremost->Object() : nullptr;
  };
  Of<Stage>().At(Phase::Motion, [this] {
    if (!leaving) return;
    // A fade changes nothing in the tree, so it has to report a change for Collect to run again.
    // This comes before the end is checked, so the list is also rebuilt once the object is gone.
    Of<Stage>().Changed();
    if (Of<Stage>().Time() >= leftAt + kFadesAway) leaving = nullptr;
  });
}

void Painter::FadeAway(SceneObject& object) {
  // Has to be asked before Hide. Only one object fades at a time: another call takes the place of
  // the first, which is then gone at once.
  if (object.IsActive()) {
    leaving = &object;
    leftAt = Of<Stage>().Time();
  }
  object.Hide();
}

Affine Painter::ToScreen(const SceneObject& object) {
  // The nearest world above decides, seen through its camera; without one, the position in the
  // tree is already that on the screen.
  for (auto o = &object; o; o = o->Parent())
    if (o->beginsWorld) return ThroughCamera(*o) * object.InWorld();
  return object.InWorld();
}

void Painter::Collect() {
  auto& stage = Of<Stage>();
  if (collectedAt == stage.Changes()) return;
  collectedAt = stage.Changes();
  items.clear();
  clips.clear();
  for (auto& top : stage.Scenes()) Add(*top, {});
  Add(stage.Kept(), {});
  // Stable, so that among equal orders the tree decides: what comes later lies in front. Veils are
  // thinned afterwards, since that depends on what is in front of what.
  std::stable_sort(items.begin(), items.end(), [](auto& a, auto& b) { return a.order < b.order; });
  ThinVeils();
}

// Each veil adds only what those in front of it lack to the darkest of all. So the screen keeps its light
// while one comes over another, or takes its place.
void Painter::ThinVeils() {
  float darkest = 0, sum = 0, light = 1;  // light is what those in front let through
  for (auto& item : items | std::views::reverse) {
    auto veil = dynamic_cast<const Veil*>(item.visual.get());
    float dark = veil ? veil->Tint().a : 0;
    // Once nothing shines through, the rest is left alone, which also keeps the division below
    // from a zero.
    if (dark * item.view.opacity <= 0 || light <= 0) continue;
    darkest = std::max(darkest, dark);
    sum += dark * item.view.opacity;
    // Take 0.5 in front of 0.6. The front one keeps its opacity of 1 and leaves 0.5 of the light.
    // The one behind may bring that down to 0.4, so it gets (1 - 0.4 / 0.5) / 0.6, a third. The
    // sum matters while a veil fades in: 0.6 at half opacity counts as 0.3 and stays as it is.
    float left = 1 - std::min(darkest, sum);
    item.view.opacity = (1 - left / light) / dark;
    light = left;
  }
}

void Painter::Add(const SceneObject& object, Around around) {
  // Below an object that fades away nothing is active any more, so there only the child's own
  // state is asked.
  if (around.isLeaving ? !object.IsShown() : !object.IsActive()) {
    if (&object != leaving.get()) return;
    // From 1 down to 0: half of it is left after 0.1 seconds. Meanwhile it catches no taps.
    around.opacity *= float(1 - (Of<Stage>().Time() - leftAt) / kFadesAway);
    around.touchable = false;
    around.isLeaving = true;
  }
  // A world drops the position handed down and starts afresh from its camera.
  if (object.beginsWorld) around.toScreen = ThroughCamera(object);
  around.toScreen = around.toScreen * object.InParent();
  const Mask* mask = nullptr;
  // A round of its own before the visuals, so that a fader or an order counts wherever it stands
  // among the components. `around` is a copy: siblings don't see these changes.
  for (auto& component : object.Components()) {
    if (!component->IsEnabled()) continue;
    if (auto fader = dynamic_cast<Fader*>(component.get())) {
      around.opacity *= fader->Opacity();
      around.touchable = around.touchable && fader->touchable;
    } else if (auto order = dynamic_cast<DrawingOrder*>(component.get())) {
      // Replaces the order from above instead of adding to it.
      around.order = order->Order();
    } else if (auto m = dynamic_cast<Mask*>(component.get())) {
      mask = m;
    }
  }
  // What can't be seen but may be touched is kept for At; Draw passes over it.
  if (around.opacity > 0 || around.touchable)
    for (auto& component : object.Components())
      if (auto visual = dynamic_cast<Visual*>(component.get()); visual && visual->IsEnabled())
        items.push_back(
            {visual, {around.toScreen, around.opacity}, around.order, around.clip, around.touchable});
  // Comes after the object's own visuals, so a mask cuts what is below its object but not the
  // object itself.
  if (mask) {
    clips.push_back({around.toScreen, object.Bounds(), around.clip});
    around.clip = int(clips.size()) - 1;
  }
  for (size_t i = 0; auto child = object.Child(i); ++i) Add(*child, around);
}

std::string Painter::Picture(int width) {
  Of<Layouts>().Arrange();
  Vec2 screen = Of<Stage>().ScreenSize();
  // Keeps the screen's proportions: 540 wide for a screen of 1080 by 1920 gives 960.
  MemoryTarget target(width, int(std::round(float(width) * screen.y / screen.x)));
  Canvas canvas(target, screen);
  Draw(canvas);
  return target.Picture().ToPng();
}

void Painter::Draw(Canvas& canvas) {
  Collect();
  int clip = -1;
  canvas.Clear(kBehind);
  canvas.SetClip(std::nullopt);
  for (auto& item : items) {
    Visual* visual = item.visual.get();
    if (!visual || item.view.opacity <= 0) continue;
    // The clip is set anew only where it differs from that of the item drawn before; -1 matches
    // the cleared clip above.
    if (item.clip != clip) {
      clip = item.clip;
      canvas.SetClip(clip < 0 ? std::nullopt : std::optional(Bounds(clip)));
    }
    Run::Current().Guard("Draw", visual, [&] { visual->Draw(canvas, item.view); });
  }
}

std::vector<Painter::Seen> Painter::All() {
  Collect();
  std::vector<Seen> all;
  for (auto& item : items)
    if (item.visual) all.push_back({item.visual, item.view, Bounds(item.clip), item.touchable});
  return all;
}

// What all masks around leave, on the screen.
Rect Painter::Bounds(int clip) const {
  Rect left{-1e6f, -1e6f, 2e6f, 2e6f};
  for (; clip >= 0; clip = clips[clip].around) {
    auto& c = clips[clip];
    Vec2 a = c.toScreen * Vec2{c.bounds.x, c.bounds.y},
         b = c.toScreen * Vec2{c.bounds.x + c.bounds.w, c.bounds.y + c.bounds.h};
    // Sorts the corners first, as a mirrored mask has them swapped. Then it keeps the overlap: 0
    // to 100 within 60 to 200 leaves 60 to 100. Masks that don't meet leave a size of 0.
    float x0 = std::max(left.x, std::min(a.x, b.x)), x1 = std::min(left.x + left.w, std::max(a.x, b.x));
    float y0 = std::max(left.y, std::min(a.y, b.y)), y1 = std::min(left.y + left.h, std::max(a.y, b.y));
    left = {x0, y0, std::max(0.f, x1 - x0), std::max(0.f, y1 - y0)};
  }
  return left;
}

bool Painter::IsInside(int clip, Vec2 screen) const {
  for (; clip >= 0; clip = clips[clip].around)
    if (!clips[clip].bounds.Contains(clips[clip].toScreen.Inverse() * screen)) return false;
  return true;
}

Visual* Painter::At(Vec2 screen) {
  Collect();
  for (size_t i = items.size(); i-- > 0;) {
    auto& item = items[i];
    Visual* visual = item.visual.get();
    // A visual that doesn't catch taps lets them through to what lies behind, however solid it
    // looks.
    if (!visual || !visual->CatchesTaps() || !item.touchable || !IsInside(item.clip, screen)) continue;
    if (visual->Touches(item.view.toScreen.Inverse() * screen)) return visual;
  }
  return nullptr;
}

std::optional<Vec2> Painter::PlaceToTap(const SceneObject& object) {
  if (!object.IsActive() || Of<Input>().IsTouchBlocked()) return std::nullopt;
  for (auto o = &object; o; o = o->Parent())
    if (auto fader = o->Get<Fader>(); fader && fader->Opacity() < 0.5f) return std::nullopt;
  Vec2 place = ToScreen(object) * object.Bounds().Center();
  Visual* under = At(place);
  // The foremost visual at the middle has to belong to the object; if something else covers it
  // there, the answer is none.
  return under && under->Object().IsBelow(object) ? std::optional(place) : std::nullopt;
}

Rect Painter::Reach(const SceneObject& object) {
  // Starts as a point in the object's middle and grows with each visual below it that catches
  // taps, even one that sticks out. Without any, the size stays 0.
  Collect();
  Vec2 low = ToScreen(object) * object.Bounds().Center(), high = low;
  for (auto& item : items) {
    Visual* visual = item.visual.get();
    if (!visual || !visual->CatchesTaps() || !visual->Object().IsBelow(object)) continue;
    Rect bounds = visual->Object().Bounds();
    for (Vec2 corner : {Vec2{bounds.x, bounds.y}, Vec2{bounds.x + bounds.w, bounds.y + bounds.h}}) {
      Vec2 seen = item.view.toScreen * corner;
      low = {std::min(low.x, seen.x), std::min(low.y, seen.y)};
      high = {std::max(high.x, seen.x), std::max(high.y, seen.y)};
    }
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}
