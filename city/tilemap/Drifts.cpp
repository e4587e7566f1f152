/*
 * Advances a looping clock on each city beat and derives opacity, place and size from it and the
 * values saved at start, so no error adds up.
 */
#include "city/tilemap/Drifts.h"

#include <cmath>
#include <numbers>

#include "city/tilemap/CityBeat.h"
#include "engine/template/Templates.h"

COMPONENT(Drifts);

void Drifts::OnStart() {
  home = Object().Position();
  size = Object().Scale();
  time = after;
  Get<Visual>()->SetOpacity(0);
}

void Drifts::OnBeat() {
  if (!CityBeat::IsNow()) return;
  time = std::fmod(time + CityBeat::kSeconds, lasts + rests);
  float part = std::min(1.f, float(time) / lasts);
  auto visual = Get<Visual>();
  float opacity = std::sin(part * std::numbers::pi_v<float>);
  // A rest needs one beat to hide it; once it is hidden, the others are skipped.
  if (part == 1 && visual->Tint().a == 0) return;
  visual->SetOpacity(part < 1 ? opacity : 0);
  Object().SetPosition(home + way * part);
  Object().SetScale(size * (1 + grows * part));
}
