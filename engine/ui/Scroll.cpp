/*
 * Moves a content object behind a mask, shows with a bar how far it has gone, and fills long lists
 * with a few rows used in turn. Dragging, the wheel, gliding and the calls from outside all end in
 * SetOffset, which moves the content and raises onScroll. The offset is 0 at the beginning and
 * grows towards the end in each direction, because Along hides the sign of the axis. The bar and
 * the long list keep no scroll state of their own but read it anew as frames pass.
 */
#include "engine/ui/Scroll.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Run.h"
#include "engine/core/Stage.h"
#include "engine/motion/SpringIn.h"
#include "engine/template/Templates.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"

COMPONENT(Scroll);
COMPONENT(ScrollBar);
COMPONENT(LongList);

namespace {

constexpr float kSlowing = 4, kPullBack = 12, kWheelStep = 160, kStill = 8, kBar = 12;

SceneObject& BuildScroll(SceneObject& object, FieldReader& reader) {
  bool across = reader.Attribute("direction") && std::string_view(reader.Attribute("direction")) == "across";
  object.Add<Scroll>();
  object.Add<Mask>();
  object.Add<TapArea>();
  SceneObject& content = *SceneObject::Make(object, "content");
  Layout& layout = across ? content.Add<Stack>() : static_cast<Layout&>(content.Add<Column>());
  layout.fit = true;
  if (const char* gap = reader.Attribute("gap")) layout.gap = std::strtof(gap, nullptr);
  Placement place;
  // The content hangs from the edge where reading begins, so its position there is 0 and its
  // distance from 0 is the offset. BeginsRight relies on the pivot that mirroring moves to 1.
  place.anchorMin = across ? Vec2{0, 0} : Vec2{0, 1};
  place.anchorMax = across ? Vec2{0, 1} : Vec2{1, 1};
  place.pivot = across ? Vec2{0, 0.5f} : Vec2{0.5f, 1};
  content.SetPlace(place);
  content.mirrors = across;
  if (across && Of<Templates>().IsRightToLeft()) content.MirrorPlace();
  if (reader.Attribute("bar")) {
    SceneObject& bar = *SceneObject::Make(object, "bar");
    bar.Add<Shade>().corner = kBar / 2;
    bar.Get<Shade>()->SetTint(Color::Hex(0x7A4A1E, 0.5f));
    bar.Add<ScrollBar>().list = object.Get<Scroll>();
  }
  return content;
}
const TemplateElement scroll("scroll", BuildScroll);

}  // namespace

float Scroll::Room() const {
  if (!content) return 0;
  // Content 1500 high in a window of 900 leaves 600 to go; content that is smaller than the window
  // leaves 0.
  Vec2 room = content->Size() * content->Scale() - Object().Size();
  return std::max(0.f, direction == Direction::down ? room.y : room.x);
}

bool Scroll::BeginsRight() const {
  return direction == Direction::across && content->Place().pivot.x == 1;
}

float Scroll::Along(Vec2 way) const {
  return direction == Direction::down ? way.y : BeginsRight() ? way.x : -way.x;
}

float Scroll::Offset() const {
  return content ? Along(content->Position()) : 0;
}

// Sets no limits itself: dragging and gliding may pass the ends, and the other callers clamp
// first. An unchanged offset raises no event.
void Scroll::SetOffset(float offset) {
  if (!content || offset == Offset()) return;
  Vec2 at = content->Position();
  content->SetPosition(direction == Direction::down ? Vec2{at.x, offset}
                                                    : Vec2{BeginsRight() ? offset : -offset, at.y});
  onScroll();
}

float Scroll::Position() const {
  return Room() > 0 ? std::clamp(Offset() / Room(), 0.f, 1.f) : 0;
}

float Scroll::SeenPart() const {
  float seen = direction == Direction::down ? Object().Size().y : Object().Size().x;
  return seen > 0 ? seen / (seen + Room()) : 1;
}

void Scroll::SetPosition(float position) {
  // The layout must be up to date first, since Room is measured from the content's size.
  Of<Layouts>().Arrange(Object());
  speed = 0;
  SetOffset(std::clamp(position, 0.f, 1.f) * Room());
}

void Scroll::ShowChild(SceneObject& child) {
  Of<Layouts>().Arrange(Object());
  Vec2 at = content->FromWorld(child.WorldPosition());
  float half = (direction == Direction::down ? Object().Size().y : Object().Size().x) / 2;
  // Brings the child's pivot to the middle: at 700 below the top in a window of 900, the offset
  // becomes 700 - 450 = 250.
  float wanted = -Along(at) - half;
  SetOffset(std::clamp(wanted, 0.f, Room()));
}

// What glides by slower than that can still be aimed at.
bool Scroll::OnCatch() {
  constexpr float kFast = 200;
  return std::abs(std::exchange(speed, 0)) > kFast;
}

void Scroll::OnDrag(const Pointer& pointer) {
  if (!content) return;
  isMoved = true;
  float by = Along(pointer.delta), at = Offset();
  // Beyond its ends it follows half as far.
  if ((at < 0 && by < 0) || (at > Room() && by > 0)) by /= 2;
  SetOffset(at + by);
  float seconds = float(std::max(Of<Stage>().Delta(), 0.001));
  // Averaging with the speed so far evens out single jerks: 12 units in 0.016 seconds are 750,
  // which from rest gives 375.
  speed = Between(speed, by / seconds, 0.5f);
}

void Scroll::OnWheel(float steps) {
  speed = 0;
  SetOffset(std::clamp(Offset() - steps * kWheelStep, 0.f, Room()));
}

void Scroll::OnFrame() {
  // Where a finger has come to rest, the list stays when that lets go.
  if (!std::exchange(isMoved, false) && held) speed /= 2;
  if (held) return;
  float seconds = float(Of<Stage>().Delta()), at = Offset(), within = std::clamp(at, 0.f, Room());
  // Past an end the glide stops and the list returns by a share of the way: 60 too far at 1/60
  // second becomes 48. The share is capped at 1 so that a long frame can't carry it past the end,
  // and the last half unit is skipped.
  if (at != within) {
    speed = 0;
    float next = Between(at, within, std::min(1.f, seconds * kPullBack));
    return SetOffset(std::abs(next - within) < 0.5f ? within : next);
  }
  if (std::abs(speed) < kStill) return;
  // It may run over the end here; the next frame then pulls it back.
  SetOffset(at + speed * seconds);
  speed *= std::exp(-kSlowing * seconds);
}

void ScrollBar::OnFrame() {
  // With 0.6 seen at position 0.5, the bar begins at 0.4 * 0.5 = 0.2 and ends at 0.8. Going down,
  // both are taken from 1 because anchors count from the bottom.
  float seen = list->SeenPart(), from = (1 - seen) * list->Position();
  Placement place;
  if (list->direction == Scroll::Direction::down)
    place = {{1, 1 - from - seen}, {1, 1 - from}, {1, 0.5f}, {}, {kBar, 0}};
  else if (list->BeginsRight())
    place = {{1 - from - seen, 0}, {1 - from, 0}, {0.5f, 0}, {}, {0, kBar}};
  else
    place = {{from, 0}, {from + seen, 0}, {0.5f, 0}, {}, {0, kBar}};
  Object().SetPlace(place);
  // Only the shade is turned off, so this method goes on running and can show the bar again.
  Get<Shade>()->SetEnabled(seen < 1);
}

void LongList::Show(int items, std::function<void(SceneObject&, int)> with) {
  count = items;
  fill = std::move(with);
  auto scroll = Get<Scroll>();
  // The list places its rows itself.
  for (auto& component : scroll->content->Components())
    if (auto layout = dynamic_cast<Layout*>(component.get())) layout->SetEnabled(false);
  // The last row has no gap after it: 10 rows of 120 with a gap of 16 make 1344. Without items the
  // sum could fall below 0.
  scroll->content->SetSize(
      {scroll->content->Size().x, std::max(0.f, above + float(count) * (height + gap) - gap)});
  Refresh();
}

void LongList::Refresh() {
  // The row objects are kept, but as -1 is no item, each counts as free and is filled again.
  for (auto& [row, item] : rows) item = -1;
  first = -1;
}

void LongList::OnLateFrame() {
  if (!fill) return;
  auto scroll = Get<Scroll>();
  SceneObject& content = *scroll->content;
  float step = height + gap;
  float top = content.Position().y - above;
  // With a step of 136, an offset of 300 and a window of 900, from is 2 and to is 9, so items 2 to
  // 8 are wanted.
  int from = std::max(0, int(std::floor(top / step)));
  int to = std::min(count, int(std::ceil((top + Object().Size().y) / step)));
  if (from == first && int(rows.size()) >= to - from) return;
  first = from;
  for (int item = from; item < to; ++item) {
    auto there = std::find_if(rows.begin(), rows.end(), [&](auto& r) { return r.second == item; });
    if (there != rows.end()) continue;
    // A row outside the wanted range is taken over before a new one is copied from the template.
    auto free =
        std::find_if(rows.begin(), rows.end(), [&](auto& r) { return r.second < from || r.second >= to; });
    if (free == rows.end()) {
      SceneObject* made = Of<Templates>().Copy(row, content);
      if (!made) return;
      free = rows.insert(rows.end(), {made, -1});
    }
    free->second = item;
    Placement place = free->first->Place();
    place.anchorMin = place.anchorMax = {0.5f, 1};
    place.pivot = {0.5f, 1};
    place.position = {0, -above - float(item) * step};
    free->first->SetPlace(place);
    free->first->Show();
    fill(*free->first, item);
    if (arrives) SpringIn(*free->first, item - from);
  }
  // An empty list keeps the flag, so its first rows still spring in when they come.
  if (to > from) arrives = false;
  for (auto& [row, item] : rows)
    if (item < from || item >= to) row->Hide();
}
