#pragma once

#include "engine/ui/Button.h"

// Asks by which of several values a token shall move: dice on a plate that points at it. A tap beside them
// closes it.
class TokenDiceAccumulationHolder : public Component {
 public:
  // The dice that the local player has equipped.
  void SetCurrentDice(int diceId);
  // `values` are all that the seat holds; those that can't move this token are shown, but can't be chosen.
  // The token stands at that place on the screen.
  void AccumulateInToken(const std::vector<int>& values, const std::vector<int>& usable, Vec2 world);
  // Closes it as a tap beside it does: it shrinks away, and onHide tells that nothing was chosen.
  void HideAccumulation();
  // Closes it at once, without onHide.
  void Close();
  bool IsOpen() const { return Object().IsShown(); }
  Event<int> onChoose;
  Event<> onHide;
  TEMPLATE_FIELDS(background, frame, plate, tail, dice)

 private:
  void OnCreate() override;
  void Choose(int value);

  Ref<Button> background;
  Ref<SceneObject> frame, plate, tail, dice;
  int current = 0;
  bool isClosing = false;
};
