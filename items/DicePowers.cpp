/*
 * Shows the powers of dice as bars of parts, at their level now and at the next one once it can be
 * had. PowerBar remembers the last value to animate growth.
 */
#include "items/DicePowers.h"

#include <algorithm>

#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "engine/ui/Animator.h"
#include "items/ItemRecords.h"

COMPONENT(PowerBar);
COMPONENT(DicePowers);

void PowerBar::Show(int now, int next) {
  constexpr double kOneAfterTheOther = 0.12;
  int before = std::exchange(shown, now);
  for (int i = 0; i < int(parts.size()); ++i) {
    // With now 3 and next 5, the parts at index 3 and 4 blink.
    bool isNext = i >= now && i < next;
    parts[size_t(i)]->SetArt(i < now  ? "items/power-full"
                             : isNext ? "items/power-next"
                                      : "items/power-empty");
    parts[size_t(i)]->Get<Animator>()->SetBool("calls", isNext);
    // At the first Show `before` is -1 and nothing jumps. Growing from 3 to 5 moves part 3 at once
    // and part 4 after 0.12 seconds.
    if (before >= 0 && i >= before && i < now)
      ScaleTo(parts[size_t(i)]->Object(), 1.7f, 0.4)
          .From()
          .With(Ease::OutBack)
          .After((i - before) * kOneAfterTheOther);
  }
  value->Set(std::to_string(now));
  more->Object().SetShown(next > now);
  more->Set("+" + std::to_string(next - now));
}

void DicePowers::Show(const EquipmentItemData& dice) {
  const EquipmentUpgrade* now = dice.GetCurrentUpgrade();
  if (!now) return;
  // Dice on loan have `exp` set and can't grow.
  bool isOwned = dice.state != EuipmentItemStatus::LOCKED && !dice.exp;
  bool canGrow = isOwned && !dice.IsMaxedOut() && dice.count >= dice.CardsForNext();
  // Without growth both values are the same, which hides the "+" text.
  const EquipmentUpgrade* next = canGrow ? dice.GetNextUpgrade() : now;
  coins->Show(now->coinsBar, next->coinsBar);
  xp->Show(now->xpBar, next->xpBar);
  raids->Show(now->raidBar, next->raidBar);
  trajectory->SetShown(std::ranges::any_of(dice.upgrades, &EquipmentUpgrade::trajectory));
  trajectoryMark->SetArt(now->trajectory ? "icons/check-badge" : "icons/lock");
}
