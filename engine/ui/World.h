#pragma once

#include <map>
#include <memory>
#include <string>
#include <tuple>
#include <vector>

#include "engine/draw/Art.h"
#include "engine/ui/Visual.h"

// Below <world> places are in units of a world, which isn't mirrored with the language and is seen through
// its own camera, or the scene's if it has none. What is nearer comes later among the children. Widgets are
// made in the units of the screen, so in a world they stand below an object with a small scale:
//
//   <world name="city">
//     <object name="view" pos="0 3"><component type="Camera" size="14"/></object>
//     <sprite name="bank" art="Shore/bank-4.png" foot="212 390" pos="-4 2"/>
//     <object scale="0.025" pos="-4 1"><text text="Bank"/></object>
//   </world>

// An orthographic camera whose height is twice its size.
class Camera : public Component {
 public:
  float Size() const { return size; }
  void SetSize(float size);
  // The part of the world that is seen.
  Rect Seen() const;
  Affine ToScreen() const;
  Vec2 WorldToScreen(Vec2 world) const { return ToScreen() * world; }
  Vec2 ScreenToWorld(Vec2 screen) const { return ToScreen().Inverse() * screen; }
  OPTIONAL_FIELDS(size)

 private:
  float size = 5;
};

// <sprite art="Shore/bank-4.png" foot="212 390"/>: an image that stands in a world with its foot on its
// object's place, as large as it was drawn.
class Sprite : public Component {
 public:
  // Another picture on the same place.
  void Stand(const std::string& art, Vec2 foot);
  Vec2 foot;           // in the picture's pixels from its upper left corner; the lower middle unless said
  float density = 80;  // how many of them make a unit of the world
  OPTIONAL_FIELDS(foot, density)

 private:
  void OnCreate() override { Place(); }
  void Place();
};

// What stands on a cell: a picture, or several that follow each other.
struct Tile {
  std::string name;
  std::vector<std::string> art;
  float speed = 1;  // pictures a second
  // One that is wider than its cell: so many pixels make a unit of the world, the picture's middle lies over
  // the cell's, and it reaches so far below it.
  float density = 0, below = 0;
  bool isMirrored = false;
};

// <tiles cells="places/road 0 0 10 1, places/tree 4 1 1 1"/>: square cells from the object's pivot to the
// right and up, each with a tile or none. `cells` paints boxes of them: a picture, the lower left cell, width
// and height. A tile is as wide as its cell unless it has a density of its own; a higher one stands on it and
// covers what is behind.
class TileLayer : public Visual {
 public:
  struct Cell {
    int x = 0, y = 0, z = 0;  // a larger z lies above
  };
  // None empties the cell.
  void SetTile(Cell cell, std::shared_ptr<const Tile> tile);
  std::shared_ptr<const Tile> TileAt(Cell cell) const;
  // The cell at a point that counts from the object's pivot, and a cell's lower left corner.
  Cell CellAt(Vec2 point) const;
  Vec2 PlaceOf(Cell cell) const { return Vec2{float(cell.x), float(cell.y)} * side; }

  float side = 1;
  std::vector<std::string> cells;
  double fades = 0;  // seconds in which a tile that is taken away does so
  void Draw(Canvas& canvas, const DrawPlace& view) const override;
  bool Touches(Vec2 point) const override;
  OPTIONAL_FIELDS_BESIDE(Visual, side, cells, fades)

 private:
  struct Placed {
    std::shared_ptr<const Tile> tile;
    std::vector<std::shared_ptr<const Art>> pictures;
  };
  void OnCreate() override;
  void OnBeat() override;
  static size_t Step(const Placed& placed, double time);  // which picture shows
  void Draw(Canvas& canvas, const DrawPlace& view, Vec2 corner, const Placed& placed, float opacity) const;
  // In the order in which they are drawn: from below to above, from the back to the front.
  static auto Key(Cell c) { return std::tuple(c.z, -c.y, c.x); }

  std::map<std::tuple<int, int, int>, Placed> placed;
  int moving = 0;  // cells whose pictures follow each other
  struct Leaving {
    Vec2 corner;
    Placed placed;
    double gone;  // the game's time
  };
  std::vector<Leaving> leaving;
};
