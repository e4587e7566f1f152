#include "match/board/TokenHolder.h"

#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "match/board/SeatArt.h"

COMPONENT(TokenHolder);

void TokenHolder::SetUp(TokenRef ref, EColor of) {
  token = ref;
  color = of;
  body->SetArt("tokens/" + ArtNameOf(of));
  ring->Object().Hide();
}

void TokenHolder::ToggleTouch(bool on) {
  if (touchable == on) return;
  touchable = on;
  ring->Object().SetShown(on);
  bob.Kill();
  glow.Kill();
  SceneObject& figure = body->Object();
  figure.SetScale(1);
  figure.SetPosition({0, figure.Position().y});
  if (!on) return;
  bob = ScaleTo(figure, {1.08f, 1.12f}, 0.32).With(Ease::InOutSine).Repeat(-1, true);
  ring->Object().SetScale(0.85f);
  glow = ScaleTo(ring->Object(), 1.1f, 0.45).With(Ease::InOutSine).Repeat(-1, true);
}

void TokenHolder::HopTo(Vec2 place, float height, double seconds) {
  standing.Kill(true);
  standing = MoveLocalTo(Object(), place, seconds).With(Ease::Linear);
  SceneObject& figure = body->Object();
  Vec2 rest = figure.Position();
  Tween(figure, seconds, [&figure, rest, height] {
    return [&figure, rest, height](float part) {
      float up = 4 * part * (1 - part);
      figure.SetPosition(rest + Vec2{0, height * up});
      figure.SetScale({1 - 0.08f * up, 1 + 0.12f * up});
    };
  });
}

void TokenHolder::StandAt(Vec2 place, float scale) {
  if (isMoving) return;
  if (Object().LocalPosition() == place && Object().Scale().x == scale) return;
  standing.Kill();
  standing = MoveLocalTo(Object(), place, 0.12).With(Ease::OutQuad);
  ScaleTo(Object(), scale, 0.12);
}

void TokenHolder::showKillVfx(bool show) {
  body->SetOpacity(show ? 0.75f : 1);
  shadow->Object().SetShown(!show);
}

void TokenHolder::OnTap(const Pointer&) {
  onTap(token);
}
