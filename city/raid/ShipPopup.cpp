/*
 * Starts a raid from the ship's popup: for an energy, free in the tutorial, or after a free energy
 * was claimed. The waiting state of the raid button is the lock against a second press.
 * OnclickRaid sets it, and ShowPrice clears it after a refusal, after a claim and whenever the
 * popup is enabled.
 */
#include "city/raid/ShipPopup.h"

#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/FtueFSM.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "city/BuildingTutorial.h"
#include "city/City.h"
#include "city/raid/RaidRequests.h"
#include "engine/template/Templates.h"
#include "menu/InsufficientPopups.h"
#include "net/Purse.h"

COMPONENT(ShipPopup);

namespace {

constexpr double kClaimTakes = 2;  // seconds

bool IsTutorial() {
  return FtueFSM::IsCurrentState(eFTUEState::RaidFTUEState);
}

}  // namespace

void ShipPopup::OnCreate() {
  raidButton->Get<Button>()->onClick += {this, &ShipPopup::OnclickRaid};
  buyEnergyBtn->onClick +=
      {this,
       [] { InsufficientPopup::Show(InsufficientCurrencyType::Energy, popuplistForInsufficient::raid); }};
  closeBtn->onClick += {this, [] { ScreenFlow::Instance()->CloseCurrentscreen(); }};
}

void ShipPopup::OnDisable() {
  // Runs however the popup is left, even when no raid is being asked for.
  if (auto requests = RaidRequests::Instance()) requests->CallOff();
}

void ShipPopup::ShowPrice() {
  raidButton->SetWaiting(false);
  bool isFree = IsTutorial() || City::CanHaveFreeEnergy();
  freeFTUEObj->SetShown(isFree);
  price->SetShown(!isFree);
}

void ShipPopup::OnclickRaid() {
  if (raidButton->IsWaiting() || !BuildingTutorial::HasConnection()) return;
  // The tutorial goes first, so that its raid starts with an empty purse too. Only a refusal
  // brings the button back.
  if (IsTutorial() || Of<Purse>().CanPay({.energies = 1})) {
    SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX2, EGameSfx::RAID_LAUNCH);
    raidButton->SetWaiting(true);
    return RaidRequests::Instance()->RaidNow([popup = Ref(this)] {
      if (popup) popup->ShowPrice();
    });
  }
  if (!City::CanHaveFreeEnergy()) return InsufficientCurrencyPopup::Show(InsufficientCurrencyType::Energy);
  // It sails as soon as the player has it.
  EventManager::Instance()->ExecuteEvent(EClientEvent::CLAIM_FREE_ENERGY, "raid");
  raidButton->SetWaiting(true);
  // The claim reports nothing back to this popup, so the button waits a fixed 2 seconds before
  // ShowPrice frees it.
  CallLater(kClaimTakes, &ShipPopup::ShowPrice);
}
