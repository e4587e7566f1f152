#pragma once

#include "engine/core/Component.h"
#include "engine/template/Fields.h"

// What floats between the city and the player grows as two fingers spread, and shrinks as they close.
class MetaCityLinearScale : public Component {
 public:
  float minZoom = 0.9f, maxZoom = 1.4f;  // half of the way between them is what two fingers move it by
  float linearIncrementRate = 0.8f;      // how much of the rest of its way it comes in a second
  OPTIONAL_FIELDS(minZoom, maxZoom, linearIncrementRate)

 private:
  void OnStart() override;
  void OnFrame() override;

  float initialScaleValue = 1;
  float zoom = -0.25f;
};
