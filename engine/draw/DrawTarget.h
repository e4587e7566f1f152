#pragma once

#include <algorithm>

#include "engine/Geometry.h"

class Texture;

// A corner of a shape: where it lies on the screen in pixels, y down, and in the texture.
struct Corner {
  Vec2 at, texel;
};

// A rectangle of pixels, y down.
struct Box {
  int left = 0, top = 0, right = 0, bottom = 0;
  // Around a shape; empty when it has no sound place.
  static Box Around(const Corner* corners, int count);
  bool IsEmpty() const { return left >= right || top >= bottom; }
  Box Common(const Box& o) const {
    return {std::max(left, o.left), std::max(top, o.top), std::min(right, o.right),
            std::min(bottom, o.bottom)};
  }
  Box With(const Box& o) const {
    return {std::min(left, o.left), std::min(top, o.top), std::max(right, o.right),
            std::max(bottom, o.bottom)};
  }
  long Area() const { return IsEmpty() ? 0 : long(right - left) * (bottom - top); }
  bool operator==(const Box&) const = default;
};

// Where shapes end up: a graphics card, or memory.
class DrawTarget {
 public:
  virtual ~DrawTarget() = default;
  // Fills a convex shape with a texture, whose colours are multiplied by the tint, or with the tint alone.
  // The tint is multiplied by its own opacity already; one without opacity but with colour adds light.
  virtual void Fill(const Texture* texture, const Corner* corners, int count, Color tint) = 0;
  virtual void SetClip(int left, int top, int right, int bottom) = 0;
  virtual int Width() const = 0;
  virtual int Height() const = 0;
};
