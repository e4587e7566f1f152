/*
 * Draws one place of the chest row from the player's ChestSlots. SetUiState reduces the place to
 * one State, takes that state's row from the table of appearances, and then shows or hides each
 * part by its bits. Texts, times and motion are set only for the states that have them. Appear
 * plays the greeting motion, and needs a SetUiState that has made the chest visible first.
 */
#include "chests/ChestElement.h"

#include <algorithm>

#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "app/SoundManager.h"
#include "app/TimerUtility.h"
#include "app/WaitingButton.h"
#include "base/Milliseconds.h"
#include "chests/ChestLook.h"
#include "chests/ChestSlots.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"

COMPONENT(ChestElement);

namespace {

// The values index the table of appearances, so both must keep the same order.
enum State { Empty, Rented, ForRent, Locked, Hatching, Ready };

constexpr const char *kAppears = "Appears", *kHops = "Hops";

// One bit for each part, so that a row can join them: Chest | Timer is 12, and has(Timer) finds
// the 8 in it.
enum Part { Shape = 1, Offer = 2, Chest = 4, Timer = 8, Word = 16, Light = 32 };
struct Appearance {
  const char *face, *motion;
  int parts;
};
constexpr Appearance appearances[] = {
    {"ui/well", "Still", Shape},                           // Empty
    {"ui/well", "Still", Shape | Timer},                   // Rented
    {"ui/well", "Still", Offer},                           // ForRent
    {"chests/slot-locked", "Sleeps", Chest | Word},        // Locked
    {"chests/slot-hatching", "Hatches", Chest | Timer},    // Hatching
    {"chests/slot-ready", "Ready", Chest | Word | Light},  // Ready
};

// A chest in the place outranks rent, so one in the rented place shows its own state and not the
// rent's time.
State StateAt(int place) {
  auto& slots = OfPlayer<ChestSlots>();
  if (auto chest = slots.GetChestInSlot(place)) {
    auto state = slots.StateOf(*chest);
    // Whatever is neither locked nor hatching counts as ready.
    return state == GACHA::ChestState::LOCKED     ? Locked
           : state == GACHA::ChestState::HATCHING ? Hatching
                                                  : Ready;
  }
  if (slots.IsForRent(place)) return ForRent;
  // Only the last place can be Rented, and only while rent is left.
  return place == ChestSlots::MAX_CHEST_SLOT - 1 && slots.RentLeft() > 0 ? Rented : Empty;
}

// Of the packs for the fourth place.
int CheapestRent() {
  auto& packs = TheConfig().iap.chestSlotUnlockPacks;
  // The minimum of an empty range is undefined, hence the test.
  return packs.empty() ? 0 : std::ranges::min(packs, {}, &ChestSlotUnlockPack::gems).gems;
}

}  // namespace

void ChestElement::SetUiState(int place, bool awaitsChest) {
  auto& slots = OfPlayer<ChestSlots>();
  // While a chest is awaited the place is drawn empty, even if ChestSlots already has it.
  State state = awaitsChest ? Empty : StateAt(place);
  const Appearance& look = appearances[state];
  auto has = [&](Part part) { return (look.parts & part) != 0; };
  Get<Image>()->SetArt(look.face);
  shape->SetShown(has(Shape));
  offer->SetShown(has(Offer));
  chestIcon->Object().SetShown(has(Chest));
  timer->SetShown(has(Timer));
  word->Object().SetShown(has(Word));
  light->SetShown(has(Light));
  sparkles->SetShown(has(Light));
  if (has(Offer)) price->Set(std::to_string(CheapestRent()));
  if (state == Rented) ShowTimeLeft(slots.RentLeft());
  auto chest = slots.GetChestInSlot(place);
  // Waiting lasts as long as the chest's id is among those asked for; a place without a chest
  // never waits.
  Get<WaitingButton>()->SetWaiting(chest && slots.asked.contains(chest->_id));
  // Past this line chest is not null: the Chest bit belongs only to states that StateAt gives for
  // a chest it has found.
  if (!has(Chest)) return;

  chestIcon->SetArt("chests/" + ChestLook(chest->CHT));
  auto motion = chestIcon->Get<Animator>();
  // A greeting is not cut short by a refresh. A motion that already plays is not started again
  // either, or each refresh would throw it back to its start.
  bool isGreeting = motion->State() == kAppears || motion->State() == kHops;
  // Out of sight it rests, and begins anew.
  if (motion->IsActive() && motion->State() != look.motion && !isGreeting) motion->Play(look.motion);
  if (state == Hatching) ShowTimeLeft(slots.RemainingHatchTime(*chest));
  if (state == Locked) word->Set(TimerUtility::GetDuration(chest->SPS.UA / Milliseconds::kSecond));
  if (state == Ready) word->SetTerm("chests.ready");
  word->SetTint(state == Ready ? Color::Hex(0xFFE66B) : Color());
}

// The last seconds beat.
void ChestElement::ShowTimeLeft(int64_t milliseconds) {
  constexpr int64_t kLast = 10;
  int64_t seconds = Milliseconds::InSeconds(milliseconds);
  std::string time = TimerUtility::GetTimeFormat(seconds);
  // Compared before Set below changes the text, so several refreshes within one second give a
  // single beat. It starts at 10 seconds.
  if (seconds <= kLast && txtTimeRemaining->Shown() != time) PunchScale(*timer, 0.12f, 0.4, 1);
  txtTimeRemaining->Set(time);
}

void ChestElement::Appear(bool isNew) {
  // SetUiState hides the icon for an awaited chest, so it has to be called without awaitsChest
  // before this.
  if (!chestIcon->IsActive()) return;  // the player waits for an answer about it
  chestIcon->Get<Animator>()->Play(isNew ? kAppears : kHops);
  if (isNew) PlaySound(EGameSfx::CHEST_DROP);
}
