#include "match/board/TokenDiceAccumulationHolder.h"

#include <algorithm>

#include "app/SoundManager.h"
#include "engine/core/Stage.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"

COMPONENT(TokenDiceAccumulationHolder);

namespace {
constexpr float kDie = 116, kRoom = 34, kHeight = 168, kAbove = 150, kEdge = 24;
}

void TokenDiceAccumulationHolder::OnCreate() {
  background->onClick += Handler(this, &TokenDiceAccumulationHolder::OnBackground);
}

void TokenDiceAccumulationHolder::AccumulateInToken(const std::vector<int>& values, Vec2 world) {
  for (auto& old : dice->Children()) old->DestroyNow();
  for (int value : values) {
    Image& die = SceneObject::Make(*dice, "value-" + std::to_string(value))->Add<Image>();
    die.SetArt("dice/face-" + std::to_string(value));
    die.SetCatchesTaps(true);
    die.Object().SetSize({kDie, kDie});
    die.Object().Add<Button>().onClick += HandlerOf<>(this, [this, value] { Choose(value); });
  }
  Object().Show();
  float width = float(values.size()) * (kDie + 12) + 2 * kRoom,
        half = Of<Stage>().ScreenSize().x / 2 - width / 2 - kEdge;
  bubble->SetSize({width, kHeight});
  Vec2 place = Object().FromWorld(world) + Vec2{0, kAbove};
  bubble->SetLocalPosition({std::clamp(place.x, -half, half), place.y});
  bubble->SetScale(0);
  ScaleTo(*bubble, 1, 0.3).With(Ease::OutBack);
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX, EGameSfx::ACCUMILATION_POPUP);
}

void TokenDiceAccumulationHolder::HideAccumulation() {
  Object().Hide();
}

void TokenDiceAccumulationHolder::OnBackground() {
  HideAccumulation();
  onHide();
}

void TokenDiceAccumulationHolder::Choose(int value) {
  HideAccumulation();
  onChoose(value);
}
