#include "engine/ui/Visual.h"

#include "engine/core/Run.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"

COMPONENT(Fader);
COMPONENT(Mask);
COMPONENT(DrawingOrder);
COMPONENT(Camera);

void Visual::Changed() const {
  if (IsActive()) Of<Stage>().Changed();
}

void Visual::SetTint(Color tint) {
  if (color == tint) return;
  color = tint;
  Changed();
}

void Fader::SetOpacity(float to) {
  if (opacity == to) return;
  opacity = to;
  Of<Stage>().Changed();
}

void DrawingOrder::SetOrder(int to) {
  if (order == to) return;
  order = to;
  Of<Stage>().Changed();
}

void Camera::SetSize(float to) {
  if (size == to) return;
  size = to;
  Of<Stage>().Changed();
}

Affine Camera::ToScreen() const {
  Vec2 screen = Of<Stage>().ScreenSize(), eye = Object().WorldPosition();
  float unit = screen.y / (2 * size);
  return {unit, 0, 0, unit, screen.x / 2 - eye.x * unit, screen.y / 2 - eye.y * unit};
}

Rect Camera::Seen() const {
  Vec2 screen = Of<Stage>().ScreenSize(), low = ScreenToWorld({0, 0}), high = ScreenToWorld(screen);
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}
