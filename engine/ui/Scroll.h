#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/input/Input.h"
#include "engine/ui/Visual.h"

// <scroll direction="down">: shows a part of its content, which can be dragged, thrown and turned with the
// wheel. What stands inside the element goes into its object "content", a column (or a row) that grows with
// it.
class Scroll : public Component, public DragHandler, public TapHandler, public WheelHandler {
 public:
  enum class Direction { down, across };
  Direction direction = Direction::down;
  // 0 at the beginning, 1 at the end.
  float Position() const;
  void SetPosition(float position);
  // How much of its content it shows at once, from 0 to 1 for all.
  float SeenPart() const;
  void ShowChild(SceneObject& child);
  // A list across, where people read from there.
  bool BeginsRight() const;
  Ref<SceneObject> content;
  Event<> onScroll;
  OPTIONAL_FIELDS(direction, content)

 private:
  void OnFrame() override;
  bool OnCatch() override;
  void OnDragBegin(const Pointer&) override { held = true; }
  void OnDrag(const Pointer& pointer) override;
  void OnDragEnd(const Pointer&) override { held = false; }
  void OnWheel(float steps) override;
  float Room() const;  // how far it can go
  float Offset() const;
  float Along(Vec2 way) const;  // how far moving the content by that scrolls on
  void SetOffset(float offset);

  float speed = 0;
  bool held = false, isMoved = false;  // isMoved: in this frame
};
ENUM_NAMES(Scroll::Direction, down, across)

// <scroll bar="yes">: shows beside the list where it is, as long as there is more than can be seen.
class ScrollBar : public Component {
 public:
  Ref<Scroll> list;

 private:
  void OnFrame() override;
};

// A long list on an object with a Scroll: it makes only the rows that can be seen, and uses them again.
class LongList : public Component {
 public:
  // `fill` gives a row the item of that number.
  void Show(int count, std::function<void(SceneObject& row, int item)> fill);
  void Refresh();
  // The rows to be seen next spring in, as they do at each showing.
  void Arrive() { arrives = true; }
  std::string row;  // the template of a row
  float height = 120, gap = 16;
  float above = 0;  // the first row, for what shines or stands out over it
  TEMPLATE_FIELDS(row, height)
  OPTIONAL_FIELDS(gap, above)

 private:
  void OnEnable() override { Arrive(); }
  void OnLateFrame() override;
  int count = 0, first = -1;
  bool arrives = false;
  std::function<void(SceneObject&, int)> fill;
  std::vector<std::pair<Ref<SceneObject>, int>> rows;
};
