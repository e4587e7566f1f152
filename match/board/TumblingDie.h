#pragma once

#include <memory>

#include "engine/ui/Visual.h"

struct Art;

// A die in the air: a cube with the faces of its kind, seen from any side.
class TumblingDie : public Visual {
 public:
  void SetDiceImages(int diceId) { dice = diceId; }
  // It will come to lie with this face to the player.
  void SetValue(int value);
  // How much of the throw is over; at 1 it lies flat.
  void Turn(float part);
  void Draw(Canvas& canvas, const DrawPlace& view) const override;

 private:
  int dice = 0;
  // The front, the back, and the other four so that opposite ones make seven.
  std::shared_ptr<const Art> faces[6];
  float over = 0;
};
