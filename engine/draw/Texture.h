#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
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
  // What a PNG or JPEG says of its size before its pixels begin: a small file may unpack to gigabytes. None
  // for one that can't be used.
  static std::optional<Vec2> SizeOf(std::string_view bytes);
  std::string ToPng() const;
  static constexpr int kLargest = 4096;
  // Half as wide and high: each pixel is the mean of four.
  std::shared_ptr<Texture> Halved() const;

  // Made by whoever draws with a graphics card, and freed with it.
  mutable std::shared_ptr<void> onCard;

 private:
  inline static uint64_t made = 0;
  std::vector<uint32_t> own;
  const uint32_t* pixels;
  std::shared_ptr<void> keeps;
};
