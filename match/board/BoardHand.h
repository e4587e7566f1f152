#pragma once

#include "app/ItemCollectAnimationManager.h"

// Lets the hand over a board point at what is to be tapped there: <use name="hand" template="BoardHand"/>
inline void PointAt(SceneObject& hand, const SceneObject& target, bool isDie) {
  // The die's face stays in sight, and the words below it too.
  constexpr Vec2 kBesideDie{38, -16};
  hand.SetRotation(isDie ? 55 : 0);
  hand.SetWorldPosition(MiddleOf(target) + (isDie ? kBesideDie : Vec2{}));
}
