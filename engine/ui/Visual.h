#pragma once

#include "engine/core/SceneObject.h"
#include "engine/motion/Tween.h"
#include "engine/template/Fields.h"

class Canvas;

// Where and how strongly something is drawn.
struct DrawPlace {
  Affine toScreen;  // from the object's pivot to reference units of the screen
  float opacity = 1;
};

// Something visible in its object's rectangle.
class Visual : public Component {
 public:
  Color Tint() const { return color; }
  void SetTint(Color tint);
  void SetOpacity(float opacity) { SetTint({color.r, color.g, color.b, opacity}); }
  // Whether it stops taps from reaching what lies behind it.
  bool CatchesTaps() const { return taps; }
  void SetCatchesTaps(bool catches) { taps = catches; }

  virtual void Draw(Canvas& canvas, const DrawPlace& view) const = 0;
  // Whether a point, counted from the object's pivot, touches it.
  virtual bool Touches(Vec2 point) const { return Object().Bounds().Contains(point); }

  OPTIONAL_FIELDS(color, taps)

 protected:
  void OnEnable() override { Changed(); }
  void OnDisable() override { Changed(); }
  void Changed() const;

  Color color;
  bool taps = false;
};

// Fades an object with all that is below it, and can make all of it ignore taps.
class Fader : public Component {
 public:
  float Opacity() const { return opacity; }
  void SetOpacity(float opacity);
  bool touchable = true;
  OPTIONAL_FIELDS(opacity, touchable)

 private:
  float opacity = 1;
};

Tween FadeTo(Visual& visual, float opacity, double seconds);
Tween FadeTo(Fader& fader, float opacity, double seconds);
Tween TintTo(Visual& visual, Color tint, double seconds);

// Shows what is below its object only inside its rectangle.
class Mask : public Component {};

// Draws its object and all that is below it in front of everything with a lower order, and lets it be tapped
// there. Without one an object has its parent's order.
class DrawingOrder : public Component {
 public:
  int Order() const { return order; }
  void SetOrder(int order);
  OPTIONAL_FIELDS(order)

 private:
  int order = 0;
};
