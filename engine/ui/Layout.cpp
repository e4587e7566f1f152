/*
 * Sizes and places objects in rows, columns, grids and boxes that follow the screen. An enabled
 * layout asks for Layouts, whose constructor hooks into the stage's layout phase; there it walks
 * the trees, children before parents, and repeats while the stage's count of changes moves, up to
 * four rounds. Stacks and grids gather children with Arranged, measure them with Taken and place
 * them with Put, with y growing upwards from the lower left corner.
 */
#include "engine/ui/Layout.h"

#include <algorithm>

#include "engine/core/Run.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"

WIDGET("row", Stack);
WIDGET("column", Column);
WIDGET("grid", Grid);
COMPONENT(Grow);
COMPONENT(Floating);
COMPONENT(AspectFitter);
COMPONENT(Backdrop);
COMPONENT(SafeArea);

void Layout::OnEnable() {
  Of<Layouts>();
}

std::vector<SceneObject*> Layout::Arranged() const {
  std::vector<SceneObject*> all;
  for (size_t i = 0; auto child = Object().Child(i); ++i)
    if (child->IsShown() && !child->Get<Floating>()) all.push_back(child);
  return all;
}

float Layout::Padding(size_t side) const {
  // A single value holds for all four sides; otherwise missing ones are 0, so "10 20" pads left
  // and top only.
  if (padding.size() == 1) return padding[0];
  return side < padding.size() ? padding[side] : 0;
}

// A mirrored one takes as much room as it would unmirrored.
Vec2 Layout::Taken(const SceneObject& child) {
  return child.Size() * Vec2{std::abs(child.Scale().x), std::abs(child.Scale().y)};
}

void Layout::Put(SceneObject& child, Vec2 corner) const {
  Rect own = Object().Bounds();
  Vec2 pivot = child.Place().pivot, scale = child.Scale();
  // A flipped child has its pivot at the other side: 100 wide with pivot 0.2, it stands 80 from
  // its left edge, not 20.
  if (scale.x < 0) pivot.x = 1 - pivot.x;
  if (scale.y < 0) pivot.y = 1 - pivot.y;
  child.SetLocalPosition(Vec2{own.x, own.y} + corner + Taken(child) * pivot);
}

namespace {

float Offset(Align align, float room) {
  return align == Align::Start ? 0 : align == Align::End ? room : room / 2;
}

}  // namespace

void Stack::Arrange() {
  // From here on `along` is the direction of the stack and `beside` the other, so one piece of
  // code serves rows and columns.
  bool column = IsColumn();
  auto along = [&](Vec2 v) { return column ? v.y : v.x; };
  auto beside = [&](Vec2 v) { return column ? v.x : v.y; };
  auto vec = [&](float a, float b) { return column ? Vec2{b, a} : Vec2{a, b}; };
  Vec2 around{Padding(0) + Padding(2), Padding(1) + Padding(3)};
  auto children = Arranged();

  float taken = children.empty() ? 0 : gap * float(children.size() - 1), widest = 0, shares = 0;
  for (auto child : children) {
    Vec2 size = Taken(*child);
    widest = std::max(widest, beside(size));
    if (auto grow = child->Get<Grow>())
      shares += grow->share;
    else
      taken += along(size);
  }
  if (fit)
    Object().SetSize(
        vec(shares > 0 ? along(Object().Size()) : taken + along(around), widest + beside(around)));

  Vec2 inner = Object().Size() - around;
  float left = along(inner) - taken;
  bool turned = Of<Templates>().Turns(Object());
  float at = shares > 0 ? 0 : Offset(align, left);
  for (auto child : children) {
    // With 300 left and shares of 1 and 2, they get 100 and 200. If the others already take too
    // much, they get 0.
    if (auto grow = child->Get<Grow>())
      child->SetSize(vec(std::max(0.f, left * grow->share / shares), beside(child->Size())));
    if (across == Align::Stretch) child->SetSize(vec(along(child->Size()), beside(inner)));
    Vec2 size = Taken(*child);
    // Columns run downwards, rows with the language.
    bool backwards = column || turned;
    // Counted from the far end: 300 long, a first child of 50 starts at 250, which is the top of a
    // column.
    float a = backwards ? along(inner) - at - along(size) : at;
    float room = beside(inner) - beside(size);
    // Start means the top in a row and the left in a column, or the right when the language turns
    // it.
    float b = column && !turned ? Offset(across, room) : room - Offset(across, room);
    Put(*child, vec(a, b) + Vec2{Padding(0), Padding(3)});
    at += along(size) + gap;
  }
}

void Grid::Arrange() {
  auto children = Arranged();
  // Rounds up: 7 children in 3 columns make 3 rows.
  int rows = (int(children.size()) + columns - 1) / std::max(1, columns);
  Vec2 whole{columns * (cell.x + gap) - gap, std::max(0.f, rows * (cell.y + gap) - gap)};
  // Only the height fits; the width stays, and the columns are centred in it.
  if (fit) Object().SetSize({Object().Size().x, whole.y + Padding(1) + Padding(3)});
  Vec2 size = Object().Size();
  float left = (size.x - whole.x) / 2;
  bool turned = Of<Templates>().Turns(Object());
  for (size_t i = 0; i < children.size(); ++i) {
    int column = int(i) % columns, row = int(i) / columns;
    if (turned) column = columns - 1 - column;
    Vec2 inCell = (cell - Taken(*children[i])) * 0.5f;
    Put(*children[i],
        Vec2{left + column * (cell.x + gap), size.y - Padding(1) - row * (cell.y + gap) - cell.y} + inCell);
  }
}

void AspectFitter::Arrange() {
  if (!Object().Parent()) return;
  Vec2 room = Object().Parent()->Size();
  // In a room of 400 by 300 with ratio 2, the full width gives 400 by 200, which fits. `cover`
  // picks the other way: 600 by 300.
  bool byWidth = (room.x / ratio < room.y) != cover;
  Object().SetSize(byWidth ? Vec2{room.x, room.x / ratio} : Vec2{room.y * ratio, room.y});
}

void Backdrop::Arrange() {
  Rect safe = Of<Stage>().SafeArea();
  Vec2 screen = Of<Stage>().ScreenSize();
  // Relative to a parent that fills the safe area: if that is 0 to 1900 of a screen 2000 high,
  // this moves up by 50 and grows by 100.
  Object().SetPlace({{0, 0}, {1, 1}, {0.5f, 0.5f}, screen * 0.5f - safe.Center(), screen - safe.Size()});
}

void SafeArea::Arrange() {
  Rect safe = Of<Stage>().SafeArea();
  Vec2 screen = Of<Stage>().ScreenSize();
  bool isInBackdrop = Object().Parent() && Object().Parent()->Size() == screen;
  // In a parent of another size both differences become 0, and it simply fills that parent. A
  // backdrop is arranged after its children, so its new size counts from the next round.
  if (!isInBackdrop) safe = {0, 0, screen.x, screen.y};
  Object().SetPlace({{0, 0}, {1, 1}, {0.5f, 0.5f}, safe.Center() - screen * 0.5f, safe.Size() - screen});
}

Layouts::Layouts() {
  Of<Stage>().At(Phase::Layout, [this] { Arrange(); });
}

void Layouts::Arrange() {
  auto& stage = Of<Stage>();
  // What one layout changes can change the one around it; a few rounds settle every sensible screen.
  for (int round = 0; round < 4 && arrangedAt != stage.Changes(); ++round) {
    // Noted before arranging, so that changes made in this round call for another.
    arrangedAt = stage.Changes();
    for (auto& top : stage.Scenes()) Arrange(*top);
    Arrange(stage.Kept());
  }
  // What the last round changed counts as done; otherwise a screen that doesn't settle would be
  // arranged again in each frame.
  arrangedAt = stage.Changes();
}

void Layouts::Arrange(SceneObject& object) {
  if (!object.IsActive()) return;
  // Children first, so that a parent that fits itself reads their finished sizes.
  for (size_t i = 0; auto child = object.Child(i); ++i) Arrange(*child);
  for (auto& component : object.Components())
    if (auto layout = dynamic_cast<Layout*>(component.get()); layout && layout->IsEnabled())
      layout->Arrange();
}
