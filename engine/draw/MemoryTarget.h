#pragma once

#include <memory>

#include "engine/draw/DrawTarget.h"
#include "engine/draw/Texture.h"

// Draws into memory, the same everywhere: pictures for tests and for screens without a graphics card.
class MemoryTarget : public DrawTarget {
 public:
  MemoryTarget(int width, int height)
      : picture(std::make_shared<Texture>(width, height)), clip{0, 0, width, height} {}
  void Fill(const Texture* texture, const Corner* corners, int count, Color tint) override;
  void SetClip(int left, int top, int right, int bottom) override;
  int Width() const override { return picture->width; }
  int Height() const override { return picture->height; }
  Texture& Picture() { return *picture; }

 private:
  std::shared_ptr<Texture> picture;
  Box clip;
};
