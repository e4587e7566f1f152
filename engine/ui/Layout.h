#pragma once

#include "engine/core/SceneObject.h"
#include "engine/template/Fields.h"

// Arranges its object's shown children, in the layout step of each frame in which something changed and
// whenever code asks for it. Attributes: gap, padding="left top right bottom", fit="yes" to take the size of
// what is inside.
class Layout : public Component {
 public:
  virtual void Arrange() = 0;
  // How far children are apart.
  float gap = 0;
  std::vector<float> padding;
  bool fit = false;
  OPTIONAL_FIELDS(gap, padding, fit)

 protected:
  void OnEnable() override;
  std::vector<SceneObject*> Arranged() const;
  float Padding(size_t side) const;  // 0 left, 1 top, 2 right, 3 bottom
  static Vec2 Taken(const SceneObject& child);
  // Puts a child's lower left corner there, counted from the object's lower left corner.
  void Put(SceneObject& child, Vec2 corner) const;
};

enum class Align { Start, Center, End, Stretch };
ENUM_NAMES(Align, Start, Center, End, Stretch)

// <row> and <column>: one after another, in the direction of the language. `align` is along the row, `across`
// the other way. A child with a Grow shares the room that the others leave.
class Stack : public Layout {
 public:
  Align align = Align::Center, across = Align::Center;
  void Arrange() override;
  OPTIONAL_FIELDS_BESIDE(Layout, align, across)

 protected:
  virtual bool IsColumn() const { return false; }
};
class Column : public Stack {
  bool IsColumn() const override { return true; }
};

// <grid columns="3" cell="200 240">: rows of equal cells from the top down.
class Grid : public Layout {
 public:
  int columns = 1;
  Vec2 cell;
  void Arrange() override;
  OPTIONAL_FIELDS_BESIDE(Layout, columns, cell)
};

class Grow : public Component {
 public:
  float share = 1;
  OPTIONAL_FIELDS(share)
};

// Takes no part in its parent's layout.
class Floating : public Component {};

// Keeps its object as wide as `ratio` times its height, as large as its parent allows, or just covering it.
class AspectFitter : public Layout {
 public:
  float ratio = 1;
  bool cover = false;
  void Arrange() override;
  OPTIONAL_FIELDS_BESIDE(Layout, ratio, cover)
};

// The background of a screen: it covers the device's whole screen, even what a notch, a bar or an ad hides.
// Its parent fills the safe area, as a scene's top and a <screen> do.
class Backdrop : public Layout {
 public:
  void Arrange() override;
};

// For what must be fully visible in a backdrop: it fills the safe area again.
class SafeArea : public Layout {
 public:
  void Arrange() override;
};

// All layouts of a run.
class Layouts {
 public:
  Layouts();
  // Everything, or what stands below that object, now.
  void Arrange();
  void Arrange(SceneObject& object);

 private:
  long arrangedAt = -1;
};
