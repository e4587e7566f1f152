#pragma once

#include "engine/motion/Tween.h"

// How something takes its place that has just come; of a list, one row or card after another.
inline Tween SpringIn(SceneObject& object, int place = 0) {
  object.SetScale({0.6f, 0.6f});
  return ScaleTo(object, 1, 0.3).With(Ease::OutBack).After(0.028 * place);
}
