/*
 * Moves one token in two layers: the object itself travels over the board through standing, while
 * the body inside it is lifted and stretched through Pose. The body's motions share leap, so each
 * of them first kills the one before. What marks a token that can be chosen, bob, glow and point,
 * is kept apart and belongs to ToggleTouch. A hop ends squashed and needs a call of Land or
 * another hop after it, whereas Strike calls Land by itself.
 */
#include "match/board/TokenHolder.h"

#include <algorithm>

#include "app/ItemArt.h"
#include "engine/template/Templates.h"

COMPONENT(TokenHolder);

void TokenHolder::OnCreate() {
  // Pose and the arrow's motion start from these places and not from the current ones, so repeated
  // motions can't make the parts drift.
  foot = body->Object().Position();
  above = pointer->Object().Position();
}

void TokenHolder::SetUp(TokenRef ref, EColor of, int tokensId) {
  token = ref;
  color = of;
  body->SetArt(TokenArt(of, tokensId));
  ring->Object().Hide();
  pointer->Object().Hide();
}

void TokenHolder::Pose(float height, Vec2 stretch) {
  body->Object().SetPosition(foot + Vec2{0, height});
  body->Object().SetScale(stretch);
  // The shadow shrinks as the body rises: 0.75 at a height of 40, and 0.5 from 80 on.
  shadow->Object().SetScale(std::max(0.5f, 1 - height / 160));
}

void TokenHolder::ToggleTouch(bool on) {
  if (touchable == on) return;
  touchable = on;
  ring->Object().SetShown(on);
  // In the base it would cover the next one.
  pointer->Object().SetShown(on && index != Track::kBase);
  // The list holds copies, so this works only as long as a copied Tween stops the same motion.
  for (auto& motion : {bob, glow, point}) motion.Kill();
  Pose(0, {1, 1});
  if (!on) return;
  bob = Tween(*body, 0.34,
              [this] {
                return [this](float part) { Pose(9 * part, {1.05f - 0.07f * part, 0.95f + 0.11f * part}); };
              })
            .With(Ease::InOutSine)
            .Repeat(-1, true);
  ring->Object().SetScale(0.88f);
  glow = ScaleTo(ring->Object(), 1.12f, 0.34).With(Ease::InOutSine).Repeat(-1, true);
  pointer->Object().SetPosition(above);
  point = MoveTo(pointer->Object(), above + Vec2{0, 16}, 0.34).With(Ease::OutQuad).Repeat(-1, true);
}

void TokenHolder::Trip() {
  leap.Kill();
  leap = Tween(*body, 0.09, [this] {
           return [this](float part) { Pose(11 * part, {1 - 0.04f * part, 1 + 0.05f * part}); };
         }).Repeat(-1, true);
}

void TokenHolder::HopTo(Vec2 place, float height, double seconds) {
  standing.Kill(true);
  leap.Kill();
  standing = MoveLocalTo(Object(), place, seconds).With(Ease::Linear);
  leap = Tween(*body, seconds, [this, height] {
    return [this, height](float part) {
      // Over the hop, up goes from 0 to 1 and back, and ground is 1 at both ends but 0 from 0.2 to
      // 0.8. The body is thus 0.93 by 1.13 at the top and 1.13 by 0.83 at the ends, close to the
      // 1.16 by 0.8 from which Land springs up.
      float up = 4 * part * (1 - part), ground = std::max(0.f, 1 - 5 * std::min(part, 1 - part));
      Pose(height * up, {1 - 0.07f * up + 0.13f * ground, 1 + 0.13f * up - 0.17f * ground});
    };
  });
}

void TokenHolder::Land() {
  leap.Kill();
  leap = Tween(*body, 0.3, [this] {
           return [this](float part) { Pose(0, {1.16f - 0.16f * part, 0.8f + 0.2f * part}); };
         }).With(Ease::OutBack, 4);
}

void TokenHolder::StandAt(Vec2 place, float scale) {
  // While the token moves, even size keeps its old value, so the call must be repeated once
  // isMoving is off.
  if (isMoving) return;
  size = scale;
  if (Object().LocalPosition() == place && Object().Scale().x == scale) return;
  standing.Kill();
  standing = MoveLocalTo(Object(), place, 0.14).With(Ease::OutQuad);
  ScaleTo(Object(), scale, 0.14);
}

void TokenHolder::Strike(double seconds) {
  leap.Kill();
  leap = Tween(*body, seconds, [this] {
           return [this](float part) {
             // Up in an arc that hangs for a moment, then down with all its weight.
             constexpr float kTop = 0.62f, kHeight = 130;
             bool falls = part > kTop;
             float way = falls ? (part - kTop) / (1 - kTop) : part / kTop;
             // Both parts meet at the full height and a stretch of 1.3 by 1.3, so nothing jumps at
             // kTop. Halfway down, up is still 1 - 0.125 = 0.875, and most of the fall comes at
             // the end.
             float up = falls ? 1 - way * way * way : Eased(Ease::OutCubic, way);
             Pose(kHeight * up,
                  falls ? Vec2{1.3f - 0.1f * way, 1.3f + 0.2f * way} : Vec2{1 + 0.3f * up, 1 + 0.3f * up});
           };
         }).OnDone([this] { Land(); });
}

void TokenHolder::Flatten() {
  leap.Kill();
  leap = Tween(*body, 0.12, [this] {
    // Ends at 1.6 by 0.3 and stays so until something poses the body again, as showKillVfx does.
    return [this](float part) { Pose(0, {1 + 0.6f * part, 1 - 0.7f * part}); };
  });
}

void TokenHolder::showKillVfx(bool show) {
  leap.Kill();
  Pose(0, {1, 1});
  body->SetOpacity(show ? 0.65f : 1);
  shadow->Object().SetShown(!show);
}

void TokenHolder::Settle() {
  // The motions of ToggleTouch go on; only travel and leap end here. The call below then restores
  // the upright pose, the full opacity and the shadow.
  for (auto& motion : {standing, leap}) motion.Kill();
  isMoving = false;
  showKillVfx(false);
}

void TokenHolder::OnTap(const Pointer&) {
  if (touchable) onTap(token);
}
