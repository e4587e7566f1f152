#pragma once

#include "engine/ui/Button.h"

// Asks by which of several values a token shall move: dice in a bubble above it. A tap beside them closes it.
class TokenDiceAccumulationHolder : public Component {
 public:
  // At a place on the screen; `values` are those that the token can use.
  void AccumulateInToken(const std::vector<int>& values, Vec2 world);
  void HideAccumulation();
  bool IsOpen() const { return Object().IsShown(); }
  Event<int> onChoose;
  Event<> onHide;
  TEMPLATE_FIELDS(background, bubble, dice)

 private:
  void OnCreate() override;
  void OnBackground();
  void Choose(int value);

  Ref<Button> background;
  Ref<SceneObject> bubble, dice;
};
