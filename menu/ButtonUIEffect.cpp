/*
 * Raises and enlarges a footer icon when its place is chosen, and brings it back afterwards.
 */
#include "menu/ButtonUIEffect.h"

#include "engine/template/Templates.h"

COMPONENT(ButtonUIEffect);

namespace {
constexpr float kRaised = 22, kLarger = 1.2f;
constexpr double kStep = 0.12;
}  // namespace

void ButtonUIEffect::SetSelected(bool selected) {
  // The move below is relative, so a repeated call with the same value would shift the icon by
  // another 22.
  if (std::exchange(isSelected, selected) == selected) return;
  chosen->SetShown(selected);
  Of<Tweens>().Kill(*icon, true);  // or it would never find back
  Vec2 place = icon->Position();
  MoveTo(*icon, place + Vec2{0, selected ? kRaised : -kRaised}, kStep).With(Ease::OutQuad);
  Sequence(*icon)
      .Then(ScaleTo(*icon, selected ? kLarger * 1.15f : 1, kStep))
      .Then(ScaleTo(*icon, selected ? kLarger : 1, kStep));
}
