#pragma once

#include "engine/motion/Tween.h"

// How something takes its place that has just come; of a list, one row or card after another. What was still
// on its way begins anew.
inline Tween SpringIn(SceneObject& object, int place = 0) {
  Of<Tweens>().Kill(object);
  object.SetScale({0.6f, 0.6f});
  return ScaleTo(object, 1, 0.3).With(Ease::OutBack).After(0.028 * place);
}
