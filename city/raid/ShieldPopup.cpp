/*
 * Hires shields for the bank, one or all that are missing, and keeps the buttons in step with the
 * bank, the energy and a running request. Both ways lead through Hire, which sends one request.
 * When it succeeds, a shield flies to its slot, the row is redrawn on landing, and the popup
 * closes after a short look. `hirepoliceclick` locks both hiring buttons from the request on, and
 * only a refusal releases it.
 */
#include "city/raid/ShieldPopup.h"

#include <algorithm>

#include "app/FtueFSM.h"
#include "app/ItemCollectAnimationManager.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "app/TellIfOffline.h"
#include "app/WaitingButton.h"
#include "city/BuildingTutorial.h"
#include "city/CityRequests.h"
#include "city/MapAPIController.h"
#include "city/raid/ShieldManagement.h"
#include "engine/template/Templates.h"
#include "menu/CurrencyWays.h"
#include "menu/InsufficientPopups.h"
#include "menu/Promotion.h"
#include "net/PlayerProfile.h"
#include "net/Purse.h"

COMPONENT(ShieldPopup);

namespace {

constexpr double kSeen = 0.9;  // seconds that the new shields can be looked at

// In this tutorial state a single hire skips the energy check, and the free label takes the place
// of the price.
bool IsFree() {
  return FtueFSM::IsCurrentState(eFTUEState::PoliceHireState);
}

// Some energy waits for the player, so that they needn't buy any.
bool IsEnergyWaiting() {
  auto brings = [](Options way) { return CurrencyWays::IsOpen(way, InsufficientCurrencyType::Energy); };
  return ThePlayer().claimFreeEnergy || brings(Options::StarMilestone) || brings(Options::DailyGoal) ||
         brings(Options::RewardedVideo);
}

}  // namespace

void ShieldPopup::OnCreate() {
  hireApolice->onClick += {this, &ShieldPopup::HirePolice};
  hireMaxPolice->onClick += {this, &ShieldPopup::MaxPoliceHire};
  buyEnergyBtn->onClick +=
      {this,
       [] { InsufficientPopup::Show(InsufficientCurrencyType::Energy, popuplistForInsufficient::shield); }};
  playLudoButton->onClick += {this, [this] {
                                CurrencyWays::Go(Options::PlayLudo);
                                Close();
                              }};
  if (auto map = MapAPIController::Instance()) {
    map->onUpdateBankData += Handler(this, &ShieldPopup::updatePopupInfo);
    // The subscription comes before this request, so that no bank update it may bring is missed.
    // Until then the popup shows what is stored.
    map->FetchAllSpecialBusinessData();  // raiders may have come since
  }
  updatePopupInfo();
}

int ShieldPopup::Missing() const {
  auto& bank = OfPlayer<PlayersCity>().bankData;
  // More shields than places count as none missing, and so does a bank that isn't built; both
  // hiring buttons are then unusable.
  return bank && bank->isBuilt ? std::max(0, bank->maxShield - bank->currentShield) : 0;
}

void ShieldPopup::updatePopupInfo() {
  int missing = Missing();
  hireApolice->SetUsable(!hirepoliceclick && missing > 0);
  hireMaxPolice->SetUsable(!hirepoliceclick && missing > 0);
  bool hasEnergy = Of<Purse>().CanPay({.energies = 1});
  // For one missing shield this button would do the same as the single one. With 3 missing and an
  // energy at hand, both this and the buying button show. Without energy, only this one shows if
  // some is waiting, and only the buying button if none is.
  hireMaxPolice->Object().SetShown(missing > 1 && (hasEnergy || IsEnergyWaiting()));
  buyEnergyBtn->Object().SetShown(hasEnergy || missing == 0 || !IsEnergyWaiting());
  maxEnergyText->Set(std::to_string(missing));
  freeText->SetShown(IsFree());
  price->SetShown(!IsFree());
  if (missing == 0) hireHand->Hide();
}

void ShieldPopup::HirePolice() {
  if (!BuildingTutorial::HasConnection()) return;
  if (IsFree() || Of<Purse>().CanPay({.energies = 1})) return Hire(1);
  // The first popup has a free energy for whoever may take one, the second knows all other ways.
  if (ThePlayer().claimFreeEnergy)
    InsufficientPopup::Show(InsufficientCurrencyType::Energy, popuplistForInsufficient::shield);
  else
    InsufficientCurrencyPopup::Show(InsufficientCurrencyType::Energy);
}

void ShieldPopup::MaxPoliceHire() {
  if (TellIfOffline()) return;
  // All or nothing: 4 missing shields need 4 energies, and with 3 none is hired. A count of 0 is
  // turned away by Hire.
  if (!Of<Purse>().CanPay({.energies = Missing()}))
    return InsufficientPopup::Show(InsufficientCurrencyType::Energy, popuplistForInsufficient::shield);
  Hire(Missing());
}

void ShieldPopup::Hire(int count) {
  // The exchange sets the lock and returns its old value, so a second press during a request ends
  // here. The count is tested first, because a 0 mustn't leave the lock set.
  if (count < 1 || std::exchange(hirepoliceclick, true)) return;
  hireHand->Hide();
  updatePopupInfo();
  auto shields = Object().GetBelow<ShieldManagement>();
  auto& asked = *(count > 1 ? hireMaxPolice : hireApolice)->Get<WaitingButton>();
  asked.SetWaiting(true);
  Vec2 from = asked.Object().WorldPosition();
  // The place is taken before the request, since PlaceForNew adds the count to the shields the
  // bank has now. Once the bank counts the new ones too, they would be added twice. With 1 shield
  // and 2 new ones it is the third slot.
  Vec2 to = shields->PlaceForNew(count);
  CityRequests::Instance()->HirePolice(count, shields->Object().WorldPosition(),
                                       [=, popup = Ref(this), button = Ref(&asked)](bool isHired) {
                                         // The popup may have gone while the server was being
                                         // asked.
                                         if (!popup) return;
                                         button->SetWaiting(false);
                                         if (isHired) return popup->OnHired(from, to);
                                         // After a success the lock stays set until the popup
                                         // closes, so nothing more can be hired while the shield
                                         // flies.
                                         popup->hirepoliceclick = false;
                                         popup->updatePopupInfo();
                                       });
}

void ShieldPopup::OnHired(Vec2 from, Vec2 to) {
  OfPlayer<Promotion>().SendOnTapFollowUpEvent("police_activated");
  // One shield flies however many were hired, and it goes to the slot of the last.
  ItemCollectAnimationManager::Instance()->ItemCollectionAnimation(
      {.type = EItemCollectAnimation::Shield,
       .amount = 1,
       .origin = from,
       .callback = Handler(this, &ShieldPopup::OnLanded),
       .destination = to});
}

void ShieldPopup::OnLanded() {
  PlaySound(EGameSfx::POLICE_HIRE);
  // Draws at once, without the wait for the item animation that a bank update goes through.
  Object().GetBelow<ShieldManagement>()->ShowShields();
  CallLater(kSeen, &ShieldPopup::Close);
}

void ShieldPopup::Close() {
  Get<PopupLinker>()->CurrentPopupClose(Object());
}
