/*
 * Looks over the screen that a game shows now and describes, a line each, what a person would
 * stumble over: texts that are cut, covered, shrunken or overlapping, buttons out of reach, taps
 * that get through to hidden things, and backgrounds that stop short of the edge. A Looker takes
 * the painter's list of visuals once, in the order in which they are drawn, and its checks compare
 * places in that list. Where boxes are too rough it paints single visuals into a small picture and
 * counts pixels. Texts are checked first, since the comparison of pairs uses the ink collected
 * there.
 */
#include "tests/driver/Flaws.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Stage.h"
#include "engine/draw/MemoryTarget.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Painter.h"
#include "engine/ui/Scroll.h"
#include "engine/ui/Text.h"
#include "match/board/TokenHolder.h"

namespace {

// A screen 1080 units wide is painted 360 pixels wide, which keeps the many pictures cheap.
constexpr int kCoarse = 3;              // units of the screen to a pixel
constexpr float kSmallestPart = 0.6f;   // of the size that a text was meant to have
constexpr float kSmallestLetters = 24;  // in units of the screen
constexpr float kSmallestButton = 80;
constexpr uint8_t kSeen = 100, kSolid = 160;  // of 255: what can be seen of a text, and what hides it
constexpr float kNoticed = 0.04f;             // part of a text

struct Pixels {
  Box box;  // around all that isn't clear
  std::vector<uint8_t> opacity;
  // The opacities hold just the rows of the box, from its top left corner. With a box from 10 to
  // 14 across and from 5 down, the point (12, 6) is entry 1 * 4 + 2 = 6. Outside the box it is 0,
  // so callers needn't check.
  uint8_t At(int x, int y) const {
    if (x < box.left || x >= box.right || y < box.top || y >= box.bottom) return 0;
    return opacity[size_t(y - box.top) * size_t(box.right - box.left) + size_t(x - box.left)];
  }
};

// Has to be made and used inside the game's run, because it asks Of<> throughout. It keeps
// pointers to visuals without owning them, so no frame may be played while it works.
class Looker {
 public:
  // The last curtain in drawing order wins; checks that start at front skip what lies behind it.
  Looker() : screen(Of<Stage>().ScreenSize()), all(Of<Painter>().All()) {
    for (size_t i = 0; i < all.size(); ++i)
      if (all[i].touchable && IsCurtain(all[i])) front = i;
  }

  std::vector<std::string> Find() {
    // CheckText fills texts as it goes, so the pairs can be compared only afterwards.
    for (size_t i = front; i < all.size(); ++i)
      if (auto text = dynamic_cast<Text*>(all[i].visual.get())) CheckText(i, *text);
    for (size_t i = 0; i < texts.size(); ++i)
      for (size_t k = i + 1; k < texts.size(); ++k) CheckPair(texts[i], texts[k]);
    CheckButtons();
    CheckHiddenButtons();
    CheckCurtains();
    return flaws;
  }

 private:
  // A text that passed the visibility checks of CheckText, with its pixels as if nothing hid or
  // masked it.
  struct Written {
    Text* text;
    Pixels ink;
  };

  static std::string Name(const SceneObject& object) {
    std::string path = object.Path();
    // Drops up to two leading parts while the path is longer than 70 characters. If that isn't
    // enough, the name begins at the first slash within the last 70; with no slash there it stays
    // whole.
    for (int i = 0; i < 2; ++i)  // whole paths are long
      if (size_t slash = path.find('/'); path.size() > 70 && slash != path.npos)
        path = path.substr(slash + 1);
    size_t from = path.size() > 70 ? path.find('/', path.size() - 70) : 0;
    return path.substr(from == path.npos ? 0 : from);
  }
  static bool IsInWorld(const SceneObject& object) {
    for (auto o = &object; o; o = o->Parent())
      if (o->beginsWorld) return true;
    return false;
  }
  // It points, is said, flies or sparkles, and covers the rest for a moment.
  static bool IsPassing(const SceneObject& object) {
    // The object itself counts as well as what it lies in. Names have to match in full, so
    // "handle" is not taken for "hand".
    for (auto o = &object; o; o = o->Parent())
      for (auto name : {"hand", "FTUEHand", "talk", "Collected", "sparkle"})
        if (o->Name() == name) return true;
    return false;
  }
  template <class... A>
  void Add(const SceneObject& object, fmt::format_string<A...> format, A&&... values) {
    flaws.push_back(Name(object) + " " + fmt::format(format, std::forward<A>(values)...));
  }

  // The upright rectangle around the four corners after the view has moved, scaled or turned them:
  // a square of 100 turned by 45 degrees gives about 141 by 141. The y axis points up here.
  Rect OnScreen(const Painter::Seen& seen) const {
    Rect b = seen.visual->Object().Bounds();
    Vec2 low{1e6f, 1e6f}, high{-1e6f, -1e6f};
    for (Vec2 corner : {Vec2{b.x, b.y}, {b.x + b.w, b.y}, {b.x, b.y + b.h}, {b.x + b.w, b.y + b.h}}) {
      Vec2 at = seen.view.toScreen * corner;
      low = {std::min(low.x, at.x), std::min(low.y, at.y)};
      high = {std::max(high.x, at.x), std::max(high.y, at.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
  }
  // The margins forgive frames that stop a little short: on a screen of 1080 by 1920, something
  // from (20, 150) to (1060, 1750) still covers it.
  bool Covers(Rect r) const {
    return r.x < 30 && r.y < 200 && r.x + r.w > screen.x - 30 && r.y + r.h > screen.y - 200;
  }

  // Nothing behind it can be tapped. The guide's has a hole, or takes no taps at all.
  bool IsCurtain(const Painter::Seen& seen) const {
    if (!seen.visual->CatchesTaps() || !Covers(OnScreen(seen))) return false;
    // Asks at points spread over the screen, taken back into the visual's own space. A single one
    // that it doesn't catch is a hole, and then it is no curtain.
    for (float x : {0.1f, 0.3f, 0.5f, 0.7f, 0.9f})
      for (float y = 0.15f; y < 0.9f; y += 0.05f)
        if (!seen.visual->Touches(seen.view.toScreen.Inverse() * Vec2{x * screen.x, y * screen.y}))
          return false;
    return true;
  }

  // How what is drawn covers the screen.
  template <class F>
  Pixels Paint(F&& draw) {
    // The canvas is told the size in units and the target in pixels, so drawing code works as it
    // does on the real screen.
    int w = int(screen.x) / kCoarse, h = int(screen.y) / kCoarse;
    MemoryTarget target(w, h);
    Canvas canvas(target, screen);
    draw(canvas);
    const uint32_t* pixels = target.Picture().Pixels();
    // Begins inside out, so that it stays empty when no pixel is strong enough. Right and bottom
    // lie one past the last pixel.
    Box box{w, h, 0, 0};
    for (int y = 0; y < h; ++y)
      for (int x = 0; x < w; ++x)
        if (pixels[y * w + x] >> 24 > kSeen)
          box = {std::min(box.left, x), std::min(box.top, y), std::max(box.right, x + 1),
                 std::max(box.bottom, y + 1)};
    Pixels made{box, {}};
    if (box.IsEmpty()) return made;
    // Row after row, as At reads them. Faint pixels inside the box are kept with their real value.
    for (int y = box.top; y < box.bottom; ++y)
      for (int x = box.left; x < box.right; ++x) made.opacity.push_back(uint8_t(pixels[y * w + x] >> 24));
    return made;
  }

  void CheckText(size_t index, Text& text) {
    auto& seen = all[index];
    auto& object = text.Object();
    if (IsInWorld(object) || text.Shown().find_first_not_of(" \n") == std::string::npos ||
        seen.view.opacity < 0.3f || text.Tint().a < 0.3f)
      return;
    // Drawn alone, unmasked and at full view opacity, so that the ink shows the whole text. Masks
    // and covers are compared with it below.
    Pixels ink = Paint([&](Canvas& canvas) { text.Draw(canvas, {seen.view.toScreen, 1}); });
    if (ink.box.IsEmpty()) return;  // beyond the screen
    // What masks leave of it: in a list, whoever scrolls sees the rest.
    auto scroll = object.GetAbove<Scroll>();
    Box left = ToBox(seen.within).Common(ink.box);
    if (left.IsEmpty()) return;
    // A difference of one pixel is rounding.
    bool isCutAcross = left.left > ink.box.left + 1 || left.right < ink.box.right - 1;
    bool isCutDown = left.top > ink.box.top + 1 || left.bottom < ink.box.bottom - 1;
    // A list excuses a cut only in the direction in which it scrolls: one that scrolls across may
    // cut left and right, but not top and bottom.
    bool mayAcross = scroll && scroll->direction == Scroll::Direction::across, mayDown = scroll && !mayAcross;
    if (!object.GetAbove<InputField>() && ((isCutAcross && !mayAcross) || (isCutDown && !mayDown)))
      Add(object, "is cut by its frame: {}", text.Shown());
    // The measurements below would judge half a text, so a cut one goes no further and isn't
    // compared with others either.
    if (isCutAcross || isCutDown) return;

    // What is drawn later may hide it.
    std::string by;
    bool byButton = false;
    // Paints together what is drawn after the text and accepted by counts, and returns the part of
    // the ink beneath it. On the way, by and byButton keep the last visual that reached the text's
    // box.
    auto hiddenPart = [&](auto&& counts) {
      Pixels cover = Paint([&](Canvas& canvas) {
        for (size_t i = index + 1; i < all.size(); ++i) {
          auto& above = all[i].visual->Object();
          // Other texts are left to CheckPair. What is faint, belongs to the text itself or merely
          // passes doesn't count as a cover.
          if (dynamic_cast<Text*>(all[i].visual.get()) || all[i].view.opacity < 0.5f ||
              above.IsBelow(object) || IsPassing(above) || !counts(above) ||
              ToBox(OnScreen(all[i])).Common(ink.box).IsEmpty())
            continue;
          by = Name(above);
          auto button = ButtonOf(*all[i].visual);
          byButton = button && !object.IsBelow(*button) && !Covers(OnScreen(all[i]));
          canvas.SetClip(all[i].within);
          all[i].visual->Draw(canvas, all[i].view);
        }
      });
      float whole = 0, hidden = 0;
      for (int y = ink.box.top; y < ink.box.bottom; ++y)
        for (int x = ink.box.left; x < ink.box.right; ++x)
          if (ink.At(x, y) > kSeen) ++whole, hidden += cover.At(x, y) > kSolid;
      // With 500 visible pixels and 30 of them below solid ones this is 0.06, above kNoticed. The
      // maximum prevents a division by zero.
      return hidden / std::max(1.f, whole);
    };
    // Lists pass below what frames them.
    if (scroll && hiddenPart([&](auto& above) { return !above.IsBelow(scroll->Object()); }) > kNoticed)
      return;
    // What lies outside the list was dealt with above, so for a text in a list just its neighbours
    // inside count now; elsewhere everything does.
    float hidden = hiddenPart([&](auto& above) { return !scroll || above.IsBelow(scroll->Object()); });
    if (hidden > 0.9f) {  // mostly it isn't meant to be seen
      if (byButton) Add(object, "lies below a button, {}: {}", by, text.Shown());
      return;
    }
    if (hidden > kNoticed) Add(object, "is covered by {}: {}", by, text.Shown());

    if (text.LineCount() > 1 && object.Name() == "label" && ButtonOf(text))
      Add(object, "wraps on its button: {}", text.Shown());
    if (!text.Fits()) Add(object, "does not fit: {}", text.Shown());
    float part = text.FontSize() / text.WantedFontSize();
    // The length of (c, d) is the scale of the letters' height, also when the text is turned. Size
    // 40 at scale 0.5 gives 20, which is too small.
    float letters = text.FontSize() * std::hypot(seen.view.toScreen.c, seen.view.toScreen.d);
    if (part < kSmallestPart) Add(object, "shrank to {:.0f}%: {}", part * 100, text.Shown());
    if (letters < kSmallestLetters) Add(object, "has letters of {:.0f}: {}", letters, text.Shown());
    int w = int(screen.x) / kCoarse, h = int(screen.y) / kCoarse;
    // The picture ends at the screen, so the ink of a text that runs beyond it stops at the
    // outermost pixel and is noticed here too.
    if (!scroll && !GroundLeavesScreen(text) &&
        (ink.box.left <= 1 || ink.box.top <= 1 || ink.box.right >= w - 1 || ink.box.bottom >= h - 1))
      Add(object, "touches the screen's edge: {}", text.Shown());
    CheckGround(index, text, ink.box);
    // The ink is moved away, so this has to come after the last use of its box.
    texts.push_back({&text, std::move(ink)});
  }

  // Pixels around it.
  Box ToBox(Rect r) const {
    // Clamped first, because turning a float beyond int's range into an int is undefined.
    auto pixel = [](float place) { return int(std::floor(std::clamp(place, -1e4f, 1e4f) / kCoarse)); };
    // Pixels count down from the top, units up from the bottom. On a screen 1920 high, a rectangle
    // from 1800 to 1860 gets the rows from 20 up to, but not including, 41.
    return {pixel(r.x), pixel(screen.y - r.y - r.h), pixel(r.x + r.w) + 1, pixel(screen.y - r.y) + 1};
  }

  // It is seen in part, as the neighbours of what was chosen.
  bool GroundLeavesScreen(const Text& text) const {
    auto above = text.Object().Parent();
    for (auto& ground : all)
      for (auto o = above; o; o = o->Parent())
        if (&ground.visual->Object() == o && dynamic_cast<Image*>(ground.visual.get())) {
          // Just the left and right edges count, with 10 units to spare.
          Rect r = OnScreen(ground);
          if (!Covers(r) && (r.x < -10 || r.x + r.w > screen.x + 10)) return true;
        }
    return false;
  }

  // What it stands on, a pill or a button, is wide enough for it.
  void CheckGround(size_t index, Text& text, Box ink) {
    // Goes from the nearest parent outwards, and for each one back through what was drawn before
    // the text. The first visual that qualifies as ground decides, whatever the result.
    for (auto above = text.Object().Parent(); above; above = above->Parent()) {
      for (size_t i = index; i-- > 0;) {
        auto& ground = all[i];
        if (&ground.visual->Object() != above || dynamic_cast<Text*>(ground.visual.get()) ||
            dynamic_cast<TapArea*>(ground.visual.get()) || ground.view.opacity < 0.3f ||
            ground.visual->Tint().a < 0.2f)
          continue;
        Box box = ToBox(OnScreen(ground));
        Box common = box.Common(ink);
        // With ink of 40 by 10 pixels, less than 200 shared pixels mean that the text stands next
        // to its ground.
        if (common.Area() < ink.Area() / 2) return;  // beside it, on purpose
        // One pixel to spare at the sides and three above and below, where letters reach out of
        // their line.
        if (ink.left < box.left - 1 || ink.right > box.right + 1 || ink.top < box.top - 3 ||
            ink.bottom > box.bottom + 3)
          Add(text.Object(), "leaves {}: {}", Name(*above), text.Shown());
        return;
      }
    }
  }

  // Boxes may overlap while the letters don't, so the shared area is counted pixel by pixel. Up to
  // five common pixels are let pass.
  void CheckPair(const Written& a, const Written& b) {
    Box common = a.ink.box.Common(b.ink.box);
    if (common.IsEmpty()) return;
    int both = 0;
    for (int y = common.top; y < common.bottom; ++y)
      for (int x = common.left; x < common.right; ++x)
        both += a.ink.At(x, y) > kSeen && b.ink.At(x, y) > kSeen;
    if (both > 5)
      Add(a.text->Object(), "overlaps {}: {} | {}", Name(b.text->Object()), a.text->Shown(), b.text->Shown());
  }

  // The nearest object from the visual upwards that handles taps. A Scroll is a handler too, but
  // it would make a button of everything in its list.
  static SceneObject* ButtonOf(const Visual& visual) {
    for (auto o = &visual.Object(); o; o = o->Parent())
      for (auto& component : o->Components())
        if (dynamic_cast<TapHandler*>(component.get()) && !dynamic_cast<Scroll*>(component.get())) return o;
    return nullptr;
  }

  void CheckButtons() {
    // A button may have several visuals that catch taps; it is judged once.
    std::vector<SceneObject*> done;
    for (size_t i = front; i < all.size(); ++i) {
      auto& seen = all[i];
      if (!seen.visual->CatchesTaps() || !seen.touchable) continue;
      SceneObject* button = ButtonOf(*seen.visual);
      if (!button || IsInWorld(*button) || std::ranges::find(done, button) != done.end()) continue;
      done.push_back(button);
      if (button->Get<TokenHolder>()) continue;  // several share a cell
      Rect reach = Of<Painter>().Reach(*button);
      if (Covers(reach)) continue;
      Vec2 middle = Painter::ToScreen(*button) * button->Bounds().Center();
      // Scrolled out of sight in a list is no flaw, since scrolling brings it back. Without a list
      // the next check reports it.
      if (!seen.within.Contains(middle) && button->GetAbove<Scroll>()) continue;
      if (!Rect{0, 0, screen.x, screen.y}.Contains(middle)) {
        Add(*button, "lies outside the screen");
        continue;
      }
      Visual* under = Of<Painter>().At(middle);
      // Something at least as large as the screen receives the tap, so this button is shut off as
      // a whole rather than covered by accident.
      bool isLeftOut = under && under->Object().Size().x >= screen.x && under->Object().Size().y >= screen.y;
      if (isLeftOut) continue;  // the guide's light lies elsewhere
      auto list = button->GetAbove<Scroll>();
      if (list && under && !under->Object().IsBelow(list->Object())) continue;  // it passes below a frame
      if (!under || !under->Object().IsBelow(*button))
        Add(*button, "can't be tapped in its middle: {} is there", under ? Name(under->Object()) : "nothing");
      if (reach.x < -10 || reach.y < -10 || reach.x + reach.w > screen.x + 10 ||
          reach.y + reach.h > screen.y + 10)
        if (!button->GetAbove<Scroll>()) Add(*button, "reaches out of the screen");
      // The shorter side decides: 120 by 70 is reported.
      if (std::min(reach.w, reach.h) < kSmallestButton)
        Add(*button, "is small to tap: {:.0f} x {:.0f}", reach.w, reach.h);
    }
  }

  // A page that lets taps through to what it hides.
  void CheckHiddenButtons() {
    std::vector<Vec2> places;
    // Five columns by ten rows, which makes fifty places on any screen.
    for (float x = 0.1f; x < 1; x += 0.2f)
      for (float y = 0.05f; y < 1; y += 0.1f) places.push_back({x * screen.x, y * screen.y});
    for (Vec2 place : places) {
      Visual* under = Of<Painter>().At(place);
      if (!under) continue;
      // Finds the position of the visual in drawing order; what comes after it can hide it. The
      // search needs the painter's answer to be in the list, which holds as long as nothing
      // changes in between.
      size_t at = 0;
      while (all[at].visual.get() != under) ++at;
      if (!ButtonOf(*under) || !IsInWorld(under->Object())) continue;
      Pixels cover = Paint([&](Canvas& canvas) {
        for (size_t i = at + 1; i < all.size(); ++i) {
          if (all[i].visual->Object().IsBelow(under->Object()) || all[i].view.opacity < 0.9f ||
              !OnScreen(all[i]).Contains(place))
            continue;
          // Just one pixel is read in the end, so painting a small square around the place is
          // enough.
          canvas.SetClip(Rect{place.x - 10, place.y - 10, 20, 20});
          all[i].visual->Draw(canvas, all[i].view);
        }
      });
      // Nearly solid, above 240 of 255: a button that still shines through is not called hidden.
      if (cover.At(int(place.x) / kCoarse, int(screen.y - place.y) / kCoarse) > 240)
        Add(under->Object(), "is hidden, but can be tapped");
    }
  }

  // What fills the safe area reaches beyond it, or a notch lies in a strip of its own.
  void CheckCurtains() {
    Rect safe = Of<Stage>().SafeArea();
    // The safe area is as high as the screen, so there is no strip that a background could leave
    // bare.
    if (safe.h >= screen.y) return;
    for (auto& seen : all) {
      auto image = dynamic_cast<Image*>(seen.visual.get());
      bool isPainted = (image && image->NativeSize().x > 0) || dynamic_cast<Shade*>(seen.visual.get());
      if (!isPainted || seen.view.opacity * seen.visual->Tint().a < 0.1f) continue;
      Rect r = OnScreen(seen);
      // Position and size have to match the safe area within 4 units on both axes. A background
      // that reaches beyond it, or a smaller picture, isn't reported.
      auto isAt = [](float a, float b) { return std::abs(a - b) < 4; };
      if (isAt(r.x, safe.x) && isAt(r.w, safe.w) && isAt(r.y, safe.y) && isAt(r.h, safe.h))
        Add(seen.visual->Object(), "doesn't reach the edges of the screen");
    }
  }

  Vec2 screen;
  std::vector<Painter::Seen> all;
  size_t front = 0;  // what lies behind is covered by a curtain
  std::vector<Written> texts;
  std::vector<std::string> flaws;
};

}  // namespace

// Arranges the layouts first, since the places of all visuals depend on them and a change since
// the last frame may still be waiting.
std::vector<std::string> FlawsOf(Driver& game) {
  return game.In([] {
    Of<Layouts>().Arrange();
    return Looker().Find();
  });
}
