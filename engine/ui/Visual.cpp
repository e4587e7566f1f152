/*
 * Changes how things look and tells the Stage when a value really differs. Setting the same value
 * again does nothing, so it can be done every frame without marking a change. The tweens work
 * through the same getters and setters, and so report their steps in the same way.
 */
#include "engine/ui/Visual.h"

#include "engine/core/Run.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"

COMPONENT(Fader);
COMPONENT(Mask);
COMPONENT(DrawingOrder);

void Visual::Changed() const {
  // A hidden visual reports nothing; OnEnable calls this when it appears.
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

Tween FadeTo(Visual& v, float to, double seconds) {
  return Tween(v, std::function([&v] { return v.Tint().a; }),
               std::function([&v](float a) { v.SetOpacity(a); }), to, seconds);
}
Tween FadeTo(Fader& f, float to, double seconds) {
  return Tween(f, std::function([&f] { return f.Opacity(); }),
               std::function([&f](float a) { f.SetOpacity(a); }), to, seconds);
}
Tween TintTo(Visual& v, Color to, double seconds) {
  return Tween(v, std::function([&v] { return v.Tint(); }), std::function([&v](Color c) { v.SetTint(c); }),
               to, seconds);
}

void DrawingOrder::SetOrder(int to) {
  if (order == to) return;
  order = to;
  Of<Stage>().Changed();
}
