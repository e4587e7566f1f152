#pragma once

#include <memory>
#include <string>

#include "engine/draw/Canvas.h"
#include "engine/ui/Visual.h"

// <image art="icons/coin"/>: a picture in its object's rectangle. Without a size the object takes the
// picture's own. `keep="yes"` keeps its proportions, `color` tints it, `corner` rounds it, `fill` and
// `amount` show a part of it.
class Image : public Visual {
 public:
  const std::string& Art() const { return art; }
  void SetArt(const std::string& art);
  // A picture that isn't part of the art kit: an avatar, a download.
  void SetPicture(std::shared_ptr<const ::Art> picture);
  Vec2 NativeSize() const { return picture ? picture->size : Vec2{}; }
  void TakeNativeSize();
  void SetFill(float amount);
  float FillAmount() const { return amount; }
  FillKind fill = FillKind::Whole;
  bool keep = false, tiled = false, light = false;
  float corner = 0, sliceScale = 1;

  void Draw(Canvas& canvas, const DrawPlace& view) const override;
  OPTIONAL_FIELDS_BESIDE(Visual, art, fill, amount, keep, tiled, light, corner, sliceScale)

 private:
  friend class Button;
  void OnCreate() override;

  std::string art;
  float amount = 1;
  std::shared_ptr<const ::Art> picture;
};

Tween FillTo(Image& image, float amount, double seconds);

// <shade color="#000000AA"/>: one plain colour, with round corners when asked.
class Shade : public Visual {
 public:
  float corner = 0;
  void Draw(Canvas& canvas, const DrawPlace& view) const override {
    canvas.Rectangle(view.toScreen, Object().Bounds(), color.Faded(view.opacity), corner);
  }
  OPTIONAL_FIELDS_BESIDE(Visual, corner)
};

// A shade over all that lies behind it. Several over each other are no darker than the darkest alone: Painter
// sees to that.
class Veil : public Shade {};

// Invisible, but it catches taps.
class TapArea : public Visual {
 public:
  TapArea() { taps = true; }
  void Draw(Canvas&, const DrawPlace&) const override {}
};
