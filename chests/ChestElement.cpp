#include "chests/ChestElement.h"

#include <algorithm>

#include "app/AppManager.h"
#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "app/SoundManager.h"
#include "app/TimerUtility.h"
#include "chests/ChestLook.h"
#include "chests/ChestSlots.h"
#include "engine/template/Templates.h"

COMPONENT(ChestElement);

struct ChestElement::Look {
  const char *face, *motion;
  bool hasChest, hasTimer, hasWord, isReady, isOffer;
};

namespace {

enum State { Empty, Rented, ForRent, Locked, Hatching, Ready };

State StateAt(int place) {
  auto& slots = OfPlayer<ChestSlots>();
  if (auto chest = slots.GetChestInSlot(place)) {
    auto state = slots.StateOf(*chest);
    return state == GACHA::ChestState::LOCKED     ? Locked
           : state == GACHA::ChestState::HATCHING ? Hatching
                                                  : Ready;
  }
  if (slots.IsForRent(place)) return ForRent;
  return place == ChestSlots::MAX_CHEST_SLOT - 1 && slots.RentLeft() > 0 ? Rented : Empty;
}

// Of the packs for the fourth place.
int CheapestRent() {
  auto& packs = TheConfig().iap.chestSlotUnlockPacks;
  return packs.empty() ? 0 : std::ranges::min(packs, {}, &ChestSlotUnlockPack::gems).gems;
}

}  // namespace

// In the order of State.
const ChestElement::Look ChestElement::looks[] = {
    {"ui/well", "Still", false, false, false, false, false},
    {"ui/well", "Still", false, true, false, false, false},
    {"ui/well", "Still", false, false, false, false, true},
    {"chests/slot-locked", "Sleeps", true, false, true, false, false},
    {"chests/slot-hatching", "Hatches", true, true, false, false, false},
    {"chests/slot-ready", "Ready", true, false, true, true, false},
};

void ChestElement::SetUiState(int place, bool awaitsChest) {
  auto& slots = OfPlayer<ChestSlots>();
  State state = awaitsChest ? Empty : StateAt(place);
  const Look& look = looks[state];
  Get<Image>()->SetArt(look.face);
  shape->SetShown(!look.hasChest && !look.isOffer);
  offer->SetShown(look.isOffer);
  timer->SetShown(look.hasTimer);
  word->Object().SetShown(look.hasWord);
  light->SetShown(look.isReady);
  sparkles->SetShown(look.isReady);
  chestIcon->Object().SetShown(look.hasChest);
  if (look.isOffer) price->Set(std::to_string(CheapestRent()));
  if (state == Rented) txtTimeRemaining->Set(TimerUtility::GetTimeFormat(slots.RentLeft() / 1000));
  auto chest = slots.GetChestInSlot(place);
  waiting->SetShown(chest && slots.asked.contains(chest->_id));
  if (!look.hasChest) return;

  chestIcon->SetArt("chests/" + ChestLook(chest->CHT));
  auto motion = chestIcon->Get<Animator>();
  if (motion->State() != look.motion && motion->State() != "Appears") motion->Play(look.motion);
  if (state == Hatching)
    txtTimeRemaining->Set(TimerUtility::GetTimeFormat((slots.RemainingHatchTime(*chest) + 999) / 1000));
  if (state == Locked) word->Set(TimerUtility::GetDuration(chest->SPS.UA / 1000));
  if (state == Ready) word->SetTerm("chests.ready");
  word->SetTint(state == Ready ? Color::Hex(0xFFE66B) : Color());
}

void ChestElement::Appear(bool isNew) {
  chestIcon->Get<Animator>()->Play(isNew ? "Appears" : "Hops");
  if (isNew) SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX, EGameSfx::CHEST_DROP);
}
