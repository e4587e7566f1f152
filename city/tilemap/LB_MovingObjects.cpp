/*
 * Walks an object through the cells of `PatrolPoints`, one leg at a time. `BeginLeg` puts it on
 * the leg's first point; `Step` moves `P1Vec` towards `P2Vec` and goes on to the next leg on
 * arrival.
 */
#include "city/tilemap/LB_MovingObjects.h"

#include <cmath>

#include "base/Log.h"
#include "city/tilemap/CityBeat.h"
#include "engine/template/Templates.h"

COMPONENT(LB_MovingObjects);

namespace {
constexpr float kArrives = 0.1f;
}  // namespace

void LB_MovingObjects::OnStart() {
  RenderTileMap = Object().GetAbove<TileLayer>();
  if (!RenderTileMap || Count() < 2) {
    UpdateObject = false;
    return Log::Error("{} has no way to walk", Description());
  }
  // Four points have three legs, 0 to 2, so the last index is `Count() - 2`.
  index = std::clamp(startIndex, 0, Count() - 2);
  BeginLeg();
}

Vec2 LB_MovingObjects::PointAt(int i) const {
  size_t at = size_t(i) * 2;
  return RenderTileMap->PlaceOf({PatrolPoints[at], PatrolPoints[at + 1]});
}

void LB_MovingObjects::BeginLeg() {
  P1Vec = PointAt(index);
  P2Vec = PointAt(index + 1);
  Object().SetPosition(P1Vec);
  if (!ShallFlip || P1Vec.x == P2Vec.x) return;
  Vec2 scale = Object().Scale();
  Object().SetScale({std::copysign(scale.x, P1Vec.x - P2Vec.x), scale.y});  // they are drawn looking left
}

void LB_MovingObjects::OnBeat() {
  if (!UpdateObject || !CityBeat::IsNow()) return;
  Timer += CityBeat::kSeconds;
  if (Timer <= UpdateTime) return;
  Timer = 0;
  Step();
}

void LB_MovingObjects::Step() {
  Vec2 way = P2Vec - P1Vec;
  float length = std::hypot(way.x, way.y);
  if (length <= kArrives) {
    if (++index > Count() - 2) {
      index = 0;
      pauseTimer = 0;
    }
    return BeginLeg();
  }
  // Once past `PauseTime` the timer isn't cleared until a new round begins: hence one rest a
  // round.
  if (index == pauseIndex && (pauseTimer += CityBeat::kSeconds) <= PauseTime) return;
  P1Vec = P1Vec + way * (MoveSpeed / length);
  Object().SetPosition(P1Vec);
}
