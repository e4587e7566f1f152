/*
 * Eases the object's scale towards a target on each frame; the last pinch decides whether that
 * lies above or below the starting scale.
 */
#include "city/tilemap/MetaCityLinearScale.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Stage.h"
#include "engine/input/Input.h"
#include "engine/template/Templates.h"

COMPONENT(MetaCityLinearScale);

namespace {
constexpr float kFurthest = 0.25f;
constexpr float kThere = 0.001f;
}  // namespace

void MetaCityLinearScale::OnStart() {
  initialScaleValue = std::max(Object().Scale().x, Object().Scale().y);
}

void MetaCityLinearScale::OnFrame() {
  float pinch = Of<Input>().Pinch();
  if (pinch != 1) zoom = pinch > 1 ? kFurthest : -kFurthest;
  // With the default limits and a start of 1, the target is 1.125 or 0.875: 0.5 * 0.25 to either
  // side.
  float target = initialScaleValue + (maxZoom - minZoom) * zoom, now = Object().Scale().x;
  if (std::abs(target - now) < kThere) return;
  float part = std::clamp(linearIncrementRate * float(Of<Stage>().Delta()), 0.f, 1.f);
  Object().SetScale(now + (target - now) * part);
}
