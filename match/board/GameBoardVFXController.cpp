/*
 * Makes short-lived effects as children of its own object and lets each remove itself. Template
 * effects go through Show(), which places a copy and destroys it after a set time; FlyReward()
 * builds its picture by hand and chains tweens. Because all hang below one object, Clear() can
 * sweep them away together.
 */
#include "match/board/GameBoardVFXController.h"

#include "app/ItemCollectAnimationManager.h"
#include "engine/core/Run.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "engine/ui/Image.h"

COMPONENT(GameBoardVFXController);

SceneObject* GameBoardVFXController::Show(const char* effect, Vec2 place, double seconds) {
  SceneObject* made = Of<Templates>().Copy(effect, Object());
  made->SetLocalPosition(place);
  made->Destroy(seconds);
  return made;
}

void GameBoardVFXController::Show_KillVFX(Vec2 place) {
  // The sword comes from the side that has more room.
  Show("KillVfx", place, 1.5)->SetScale({place.x > 0 ? -1.f : 1.f, 1});
}

void GameBoardVFXController::ShowPuff(Vec2 place) {
  Show("PuffVfx", place, 1);
}

void GameBoardVFXController::Show_TokenReachedHomeVFX(Vec2 place, bool last) {
  Show("HomeVfx", place, 2.5);
  if (last) Show("AllHomeVfx", {}, 3);
}

void GameBoardVFXController::Show_BarricadeVFX(Image& lock) {
  // Read before the lock is destroyed, and turned from world into board coordinates.
  Vec2 place = Object().FromWorld(lock.Object().WorldPosition());
  lock.Object().Destroy();
  Show("BarricadeVfx", place, 1.6);
}

// The prize rises for 0.7 seconds and flies for 0.55, so `landed` comes after about 1.25. The
// target's place is read when the flight begins, so `to` has to exist until then.
void GameBoardVFXController::FlyReward(const std::string& art, Vec2 from, SceneObject& to,
                                       std::function<void()> landed) {
  constexpr float kRises = 60, kSize = 84;
  constexpr double kRise = 0.7, kFlight = 0.55;
  SceneObject& prize = *SceneObject::Make(Object(), "reward");
  prize.SetSize({kSize, kSize});
  prize.Add<Image>().SetArt(art);
  prize.SetLocalPosition(from);
  prize.SetScale(0);
  ScaleTo(prize, 1, 0.3).With(Ease::OutBack);
  MoveLocalTo(prize, from + Vec2{0, kRises}, kRise).With(Ease::OutCubic).OnDone([this, &prize, &to, landed] {
    MoveLocalTo(prize, Object().FromWorld(MiddleOf(to)), kFlight)
        .With(Ease::InBack, 1)
        .OnDone([&prize, landed] {
          prize.Destroy();
          landed();
        });
    ScaleTo(prize, 0.7f, kFlight).With(Ease::InQuad);
  });
}

void GameBoardVFXController::Clear() {
  for (auto& shown : Object().Children()) shown->DestroyNow();
}
