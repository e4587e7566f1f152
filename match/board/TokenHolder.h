#pragma once

#include "engine/input/Input.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "match/rules/Position.h"

// One token on the board.
class TokenHolder : public Component, public TapHandler {
 public:
  Event<TokenRef> onTap;  // while it waits to be chosen
  // In the figures that its player has equipped.
  void SetUp(TokenRef token, EColor color, int tokensId);

  // Whether it waits to be chosen: it bobs under an arrow, and a ring glows around its foot.
  void ToggleTouch(bool on);
  bool IsTouchable() const { return touchable; }

  // Chosen: it trips on the spot until the server has answered.
  void Trip();
  // One leap to a place on the board; it lands squashed, and `Land` lets it spring up again.
  void HopTo(Vec2 place, float height, double seconds);
  void Land();
  void StandAt(Vec2 place, float scale);
  // Jumps up and comes down on whoever stands there; the blow falls when the time is over.
  void Strike(double seconds);
  // Killed: flat on the ground, then a ghost on its way back.
  void Flatten();
  void showKillVfx(bool show);
  // Stops whatever it does.
  void Settle();

  TokenRef token;
  EColor color = EColor::RED;
  int index = Track::kBase;  // where on its path it is seen: the rules may already know better
  float size = 1;            // as it stands on its cell, or soon will: in a crowd it is small
  bool isMoving = false;
  TEMPLATE_FIELDS(body, shadow, ring, pointer)

 private:
  void OnCreate() override;
  void OnTap(const Pointer&) override;
  // How high the figure is lifted, and how it is stretched.
  void Pose(float height, Vec2 stretch);

  bool touchable = false;
  Ref<Image> body, shadow, ring, pointer;
  Vec2 foot, above;  // where body and arrow rest
  Tween bob, glow, point, standing, leap;
};
