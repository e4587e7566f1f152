#pragma once

#include "engine/ui/Visual.h"

// Appears, drifts away and fades, again and again: a puff of smoke, a glint on the water, a twinkle.
class Drifts : public Component {
 public:
  Vec2 way;         // how far it comes
  float lasts = 3;  // seconds, and as long until it comes again where it `rests`
  float rests = 0;
  float after = 0;  // seconds by which it is ahead of the others
  float grows = 0;  // by which part of its size
  OPTIONAL_FIELDS(way, lasts, rests, after, grows)

 private:
  void OnStart() override;
  void OnBeat() override;

  Vec2 home;
  Vec2 size;
  double time = 0;
};
