#pragma once

#include "engine/motion/Tween.h"

// How a bubble comes and goes. One that is called back on its way out stays.
inline void OpenBubble(SceneObject& bubble, double seconds = 0.2) {
  Of<Tweens>().Kill(bubble);
  bubble.Show();
  bubble.SetScale(0);
  ScaleTo(bubble, 1, seconds).With(Ease::OutBack);
}
inline void CloseBubble(SceneObject& bubble, double seconds = 0.2) {
  Of<Tweens>().Kill(bubble);
  ScaleTo(bubble, 0, seconds).With(Ease::InBack).OnDone([&bubble] { bubble.Hide(); });
}
