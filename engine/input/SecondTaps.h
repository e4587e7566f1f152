#pragma once

#include <string>

#include "engine/Geometry.h"
#include "engine/core/Component.h"

// Whoever taps a place twice means what they saw there, not what has come there since: the second tap on what
// closes opens nothing below it, and nobody pays for what they haven't read.
class SecondTaps {
 public:
  // To be asked once for each tap, with what lies there, or null. False for one that was meant for what the
  // tap before it has found.
  bool IsMeant(Vec2 place, Component* found);
  // One that found nothing, as while a popup opens. Those that follow it at once weren't meant for that.
  void OnMissed(Vec2 place);
  // Where a finger comes down again that hasn't gone on since the last tap, however hastily.
  bool IsNear(Vec2 place) const;

 private:
  bool FollowsAtOnce(Vec2 place) const;
  bool IsExpected(Component* found) const;

  // The last tap that counted.
  Vec2 last;
  std::string name;  // of what it found and where that lies: a list's row may show another one by now
  Ref<Component> tapped;
  double countedAt = -1,
         followedAt = -1;  // followedAt: when the last one came there, whether it counted or not
};
