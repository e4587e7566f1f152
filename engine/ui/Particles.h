#pragma once

#include <string>
#include <vector>

#include "engine/draw/Art.h"
#include "engine/ui/Visual.h"

// <particles art="effects/sparkle effects/confetti-1" burst="40" life="1.2" speed="300 600"/>: many small
// pictures that fly from the object's rectangle (or its middle) and fade. Pairs are the least and the most.
class Particles : public Visual {
 public:
  void Restart();
  void Stop() { running = false; }  // those in the air fly on
  bool IsDone() const { return !running && pieces.empty(); }

  std::vector<std::string> art;
  float rate = 0;                                        // a second
  int burst = 0;                                         // at once, at the beginning
  float duration = 1;                                    // of the rate; 0 for ever
  Vec2 life{1, 1}, speed{100, 100}, size{40, 40}, spin;  // seconds, units a second, units, degrees a second
  float direction = 90, spread = 360, gravity = 0, drag = 0;  // degrees, units a second
  bool fromArea = false, light = false, play = true, grows = false;
  std::vector<Color> colors;

  void Draw(Canvas& canvas, const DrawPlace& view) const override;
  OPTIONAL_FIELDS_BESIDE(Visual, art, rate, burst, duration, life, speed, size, spin, direction, spread,
                         gravity, drag, fromArea, light, play, grows, colors)

 private:
  struct Piece {
    Vec2 at, way;
    float angle, spin, size, age, life;
    Color tint;
    std::shared_ptr<const Art> art;
  };
  void OnEnable() override;
  void OnFrame() override;
  void OnBeat() override;
  // What falls for long moves with all that goes on for ever: see `Stage::IsBeat`.
  bool KeepsToBeat() const { return rate > 0 && (duration <= 0 || duration >= 5); }
  void Advance(float seconds);
  void Emit();
  float Random(Vec2 range);

  bool running = false;
  float age = 0, owed = 0;
  uint32_t seed = 12345;
  std::vector<Piece> pieces;
};
