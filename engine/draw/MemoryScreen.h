#pragma once

#include <cstdint>
#include <functional>
#include <unordered_map>
#include <vector>

#include "engine/draw/MemoryTarget.h"

// A screen in memory. Each picture is first only noted down, shape by shape; where the notes differ from
// those of the picture before, and only there, it is then drawn.
class MemoryScreen {
 public:
  MemoryScreen(int width, int height) : target(width, height), noted(width, height) {}
  // Answers the parts that are new now; none overlap.
  std::vector<Box> Show(const std::function<void(DrawTarget&)>& draw);
  Texture& Picture() { return target.Picture(); }

 private:
  struct Shape {
    uint64_t what;  // all that decides how it looks
    Box where;
    const Texture* texture;
    Color tint;
    size_t first;  // of its corners
    int count;
  };
  class Notes : public DrawTarget {
   public:
    Notes(int width, int height) : screen{0, 0, width, height}, clip(screen) {}
    void Fill(const Texture* texture, const Corner* corners, int count, Color tint) override;
    void SetClip(int left, int top, int right, int bottom) override {
      clip = Box{left, top, right, bottom}.Common(screen);
    }
    int Width() const override { return screen.right; }
    int Height() const override { return screen.bottom; }

    std::vector<Shape> shapes;
    std::vector<Corner> corners;

   private:
    Box screen, clip;
  };
  std::vector<Box> FindChanges() const;
  // The last shape that hides all behind it in this part: what comes before it needn't be drawn.
  size_t FirstSeen(const Box& part);
  bool Hides(const Shape& shape, const Box& part);
  bool IsOpaque(const Texture& texture, const Box& texels);

  MemoryTarget target;
  Notes noted;
  std::vector<Shape> before;
  std::unordered_map<uint64_t, bool> opaque;  // parts of textures that were looked through
};
