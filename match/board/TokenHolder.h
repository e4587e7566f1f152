#pragma once

#include "engine/input/Input.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "match/rules/Position.h"

// One token on the board.
class TokenHolder : public Component, public TapHandler {
 public:
  Event<TokenRef> onTap;
  void SetUp(TokenRef token, EColor color);

  // Whether it waits to be chosen: it bobs, and a ring glows around its foot.
  void ToggleTouch(bool on);
  bool IsTouchable() const { return touchable; }
  // One leap to a place on the board.
  void HopTo(Vec2 place, float height, double seconds);
  void StandAt(Vec2 place, float scale);
  void showKillVfx(bool show);

  TokenRef token;
  EColor color = EColor::RED;
  int index = Track::kBase;  // where on its path it is seen: the rules may already know better
  bool isMoving = false;
  TEMPLATE_FIELDS(body, shadow, ring)

 private:
  void OnTap(const Pointer&) override;

  bool touchable = false;
  Ref<Image> body, shadow, ring;
  Tween bob, glow, standing;
};
