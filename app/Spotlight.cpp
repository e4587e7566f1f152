/*
 * Light sets the hole and its frame, OnFrame fades the whole towards shown or hidden, and Draw
 * paints the dark around the hole.
 */
#include "app/Spotlight.h"

#include <algorithm>

#include "engine/core/Stage.h"
#include "engine/draw/Canvas.h"
#include "engine/template/Templates.h"

COMPONENT(Spotlight);

void Spotlight::Light(Rect place, float dark) {
  isOn = true;
  SetOpacity(dark);
  Vec2 corner = Object().FromWorld({place.x, place.y});
  Rect now{corner.x, corner.y, place.w, place.h};
  // The darkness is set before this, so it can change while the place stays.
  if (now == lit) return;
  lit = now;
  constexpr float kFrame = 22;
  // The negative inset widens: 100 by 50 becomes 144 by 94.
  frame->SetSize(place.Inset(-kFrame).Size());
  frame->SetWorldPosition(place.Center());
  Changed();
}

void Spotlight::OnFrame() {
  constexpr float kComes = 4, kGoes = 10;  // a second
  auto& fader = *Get<Fader>();
  // A quarter of a second to come, a tenth to go.
  float by = float(Of<Stage>().Delta()) * (isOn ? kComes : -kGoes);
  fader.SetOpacity(std::clamp(fader.Opacity() + by, 0.f, 1.f));
}

void Spotlight::Draw(Canvas& canvas, const DrawPlace& view) const {
  Rect all = Object().Bounds();
  float right = lit.x + lit.w, top = lit.y + lit.h;
  // Left and right take the full height, below and above only the hole's width. Overlapping strips
  // would be darker where they meet.
  for (Rect dark : {Rect{all.x, all.y, lit.x - all.x, all.h},
                    {right, all.y, all.x + all.w - right, all.h},
                    {lit.x, all.y, lit.w, lit.y - all.y},
                    {lit.x, top, lit.w, all.y + all.h - top}})
    canvas.Rectangle(view.toScreen, dark, color.Faded(view.opacity));
}
