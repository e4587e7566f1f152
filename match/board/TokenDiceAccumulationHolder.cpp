/*
 * Builds a row of dice over a token and reports which one is tapped. AccumulateInToken makes the
 * dice anew at each opening, in the look last given to SetCurrentDice. From there Choose hides the
 * panel at once and fires onChoose, while HideAccumulation shrinks it first and then fires onHide.
 * isClosing marks the time of shrinking, in which neither a choice nor a second closing tap
 * counts; the next opening clears it.
 */
#include "match/board/TokenDiceAccumulationHolder.h"

#include <algorithm>

#include "app/ItemArt.h"
#include "app/SoundManager.h"
#include "engine/core/Stage.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"

COMPONENT(TokenDiceAccumulationHolder);

namespace {
constexpr float kDie = 112, kGap = 12, kRoom = 30, kHeight = 168, kAbove = 68, kEdge = 20, kTail = 40,
                kTailRoom = 62;
}

void TokenDiceAccumulationHolder::OnCreate() {
  background->onClick += Handler(this, &TokenDiceAccumulationHolder::HideAccumulation);
}

void TokenDiceAccumulationHolder::SetCurrentDice(int diceId) {
  current = diceId;
}

void TokenDiceAccumulationHolder::AccumulateInToken(const std::vector<int>& values,
                                                    const std::vector<int>& usable, Vec2 world) {
  for (auto& old : dice->Children()) old->DestroyNow();
  for (int value : values) {
    Image& die = SceneObject::Make(*dice, "value-" + std::to_string(value))->Add<Image>();
    die.SetArt(DiceArt(current, value));
    die.corner = kDie * 0.2f;
    die.SetCatchesTaps(true);
    die.Object().SetSize({kDie, kDie});
    bool canMove = std::ranges::find(usable, value) != usable.end();
    die.SetTint(canMove ? Color() : Color{0.5f, 0.5f, 0.5f, 1});
    // The button keeps the value and not the place in the row, so two equal dice choose the same.
    if (canMove) die.Object().Add<Button>().onClick += HandlerOf<>(this, [this, value] { Choose(value); });
  }
  isClosing = false;
  Object().Show();
  // Three dice make 3 * 124 - 12 + 60 = 420. On a screen 1080 wide, half is then 540 - 210 - 20 =
  // 310, the farthest the plate's middle may lie from the centre.
  float width = float(values.size()) * (kDie + kGap) - kGap + 2 * kRoom,
        half = Of<Stage>().ScreenSize().x / 2 - width / 2 - kEdge;
  plate->SetSize({width, kHeight});
  // The frame grows out of the token; the plate moves aside where the screen ends.
  Vec2 token = Object().FromWorld(world) + Vec2{0, kAbove};
  frame->SetLocalPosition(token);
  // Counted from the frame, which sits at the token: with half at 310, a token at 500 moves the
  // plate to -190.
  plate->SetLocalPosition({std::clamp(token.x, -half, half) - token.x, kHeight / 2 + kTail});
  // Stays at the token, 0, while the plate reaches over it. For a plate 420 wide at -190 the
  // limits are -338 and -42, so the tail stops at -42.
  tail->SetLocalPosition({std::clamp(0.f, plate->LocalPosition().x - width / 2 + kTailRoom,
                                     plate->LocalPosition().x + width / 2 - kTailRoom),
                          kTail + 13});
  frame->SetScale(0);
  ScaleTo(*frame, 1, 0.35).With(Ease::OutBack);
  PlaySound(EGameSfx::ACCUMILATION_POPUP);
}

void TokenDiceAccumulationHolder::Close() {
  Of<Tweens>().Kill(*frame);
  Object().Hide();
}

void TokenDiceAccumulationHolder::HideAccumulation() {
  // The flag is set only if the panel is open, and a second call while it shrinks ends here, so
  // onHide isn't fired twice.
  if (!IsOpen() || std::exchange(isClosing, true)) return;
  Of<Tweens>().Kill(*frame);  // it may still be growing
  ScaleTo(*frame, 0, 0.2).With(Ease::InBack).OnDone([this] {
    Object().Hide();
    onHide();
  });
}

void TokenDiceAccumulationHolder::Choose(int value) {
  if (isClosing) return;
  // Closes before it tells, so that a handler may open the panel again without having it hidden
  // right after.
  Close();
  onChoose(value);
}
