#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/Geometry.h"

// Pixels in memory: four bytes each (red, green, blue, opacity), colours already multiplied by the opacity,
// the top row first. What a graphics card made of them is kept beside them.
class Texture {
 public:
  Texture(int width, int height)
      : width(width), height(height), own(size_t(width) * size_t(height)), pixels(own.data()) {}
  // Pixels that lie elsewhere, such as in a mapped file, which `keeps` holds open.
  Texture(int width, int height, const uint32_t* pixels, std::shared_ptr<void> keeps)
      : width(width), height(height), pixels(pixels), keeps(std::move(keeps)) {}
  Texture(const Texture&) = delete;

  const int width, height;
  const uint64_t id = ++made;  // no other has or had it
  const uint32_t* Pixels() const { return pixels; }
  uint32_t* Own() { return own.data(); }

  // From a PNG or JPEG; none, and a line in the log, when it is damaged or beyond 4096 pixels.
  static std::shared_ptr<Texture> FromBytes(const std::string& bytes, const std::string& name);
  std::string ToPng() const;

  // Made by whoever draws with a graphics card, and freed with it.
  mutable std::shared_ptr<void> onCard;

 private:
  inline static uint64_t made = 0;
  std::vector<uint32_t> own;
  const uint32_t* pixels;
  std::shared_ptr<void> keeps;
};

// A corner of a shape: where it lies on the screen in pixels, y down, and in the texture.
struct Corner {
  Vec2 at, texel;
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

// A rectangle of pixels, y down.
struct Box {
  int left = 0, top = 0, right = 0, bottom = 0;
  bool IsEmpty() const { return left >= right || top >= bottom; }
  Box Common(const Box& o) const {
    return {std::max(left, o.left), std::max(top, o.top), std::min(right, o.right), std::min(bottom, o.bottom)};
  }
  Box Around(const Box& o) const {
    return {std::min(left, o.left), std::min(top, o.top), std::max(right, o.right), std::max(bottom, o.bottom)};
  }
  long Area() const { return IsEmpty() ? 0 : long(right - left) * (bottom - top); }
};

// Draws nothing, but notes what would be drawn where, and so finds the parts of the screen that have changed.
class ChangeFinder : public DrawTarget {
 public:
  ChangeFinder(int width, int height) : size{0, 0, width, height}, clip(size) {}
  void Fill(const Texture* texture, const Corner* corners, int count, Color tint) override;
  void SetClip(int left, int top, int right, int bottom) override {
    clip = Box{left, top, right, bottom}.Common(size);
  }
  int Width() const override { return size.right; }
  int Height() const override { return size.bottom; }
  // Since the last call; none overlap.
  std::vector<Box> Changes();

 private:
  struct Mark {
    uint64_t what;
    Box where;
  };
  Box size, clip;
  std::vector<Mark> marks, before;
};

// Draws into memory, the same everywhere: pictures for tests and for screens without a graphics card.
class MemoryTarget : public DrawTarget {
 public:
  MemoryTarget(int width, int height) : picture(std::make_shared<Texture>(width, height)) {
    SetClip(0, 0, width, height);
  }
  void Fill(const Texture* texture, const Corner* corners, int count, Color tint) override;
  void SetClip(int left, int top, int right, int bottom) override;
  int Width() const override { return picture->width; }
  int Height() const override { return picture->height; }
  Texture& Picture() { return *picture; }
  // Only in these parts of the picture; they don't overlap.
  void SetParts(std::vector<Box> to) { parts = std::move(to); }

 private:
  void FillIn(const Box& clip, const Texture* texture, const Corner* corners, int count, Color tint);
  std::vector<Box> parts{{0, 0, 1 << 20, 1 << 20}};
  std::shared_ptr<Texture> picture;
  int clipLeft = 0, clipTop = 0, clipRight = 0, clipBottom = 0;
};
