#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"
#include "engine/Geometry.h"
#include "engine/draw/Art.h"
#include "engine/draw/TextLayout.h"

class DrawTarget;

enum class FillKind { Whole, FromLeft, FromRight, FromBottom, FromTop, Ring };
ENUM_NAMES(FillKind, Whole, FromLeft, FromRight, FromBottom, FromTop, Ring)

// How a picture is laid into its rectangle.
struct PictureLook {
  Color tint;
  bool tiled = false;  // repeated instead of stretched
  bool light = false;  // adds light to what is behind it
  float corner = 0;    // rounds the corners of the rectangle
  FillKind fill = FillKind::Whole;
  float amount = 1;  // how much of it shows; a ring begins at the top and runs with the clock
  float sliceScale = 1;
};

// Draws pictures and texts where the scene says. All places are the scene's own, with y up.
class Canvas {
 public:
  // Shows `reference` units, as large as they fit into the middle of the target.
  Canvas(DrawTarget& target, Vec2 reference);
  // From reference units to the pixels of a target of that size, y down.
  static Affine ToPixels(Vec2 pixels, Vec2 reference);

  void Clear(Color color);
  // Only what lies in this rectangle of the screen is drawn; none for everything.
  void SetClip(std::optional<Rect> screen);

  void Picture(const Art& art, const Affine& toScreen, Rect place, const PictureLook& look = {});
  void Rectangle(const Affine& toScreen, Rect place, Color color, float corner = 0);
  // `corner` is where the upper left corner of the text lies. Only the first characters are shown when it is
  // typed.
  void Text(const TextLayout& text, const TextStyle& style, const Affine& toScreen, Vec2 corner,
            float opacity = 1, int shown = -1);

 private:
  using Shapes = std::vector<std::vector<Vec2>>;
  bool IsSeen(const Affine& t, Rect place) const;
  void Cells(const Art& art, const Affine& t, Rect place, const PictureLook& look, Color tint,
             const Shapes& shapes);
  void Copy(const Art::Copy& copy, Vec2 artSize, const Affine& t, Rect place, Rect part, Color tint,
            const Shapes& shapes);
  const Art::Copy& Best(const Art& art, const Affine& t, Vec2 stretch) const;

  DrawTarget& target;
  Vec2 reference;
  float scale;
  Affine toPixels;
  Rect clip;  // in pixels of the target, y down
};
