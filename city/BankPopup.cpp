/*
 * Fills the popup of the bank and sends off collecting and repairing. SetData draws everything
 * from the player's bankData, at opening and again whenever news of the bank or the raid log
 * arrives. Between such news ShowTime counts the seconds down by itself. Collecting closes the
 * popup without waiting for an answer, while a repair keeps it open until one comes.
 */
#include "city/BankPopup.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/FtueFSM.h"
#include "app/NumberText.h"
#include "app/OfPlayer.h"
#include "app/PreferenceKeys.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "app/TimerUtility.h"
#include "app/ToastManager.h"
#include "app/TutorialProgress.h"
#include "base/Milliseconds.h"
#include "city/BuildingTutorial.h"
#include "city/City.h"
#include "city/CityNames.h"
#include "city/CityRequests.h"
#include "city/MapAPIController.h"
#include "city/business/CityBuildButtonDownloader.h"
#include "city/raid/RaidRequests.h"
#include "city/raid/Raids.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "menu/InsufficientPopups.h"
#include "menu/Promotion.h"
#include "net/Purse.h"
#include "net/TimeSynchronizer.h"

COMPONENT(BankBusiness);
COMPONENT(BankPopup);

namespace {

constexpr float kBesideText = 60;
constexpr float kPuffs = 0.1f;  // of smoke a second, for each percent of damage
constexpr int kPigs = 3;        // pictures of a pig that fills up, besides the empty one

bool IsNews(const UserRaidLog& raid) {
  // Both times are in milliseconds. A raid of exactly a day ago is no news any more.
  return TimeSynchronizer::Instance()->CurrentTimeStamp() - raid.raidTime < Milliseconds::kDay;
}

bool IsTutorial() {
  return FtueFSM::IsCurrentState(eFTUEState::BankCollectState);
}

}  // namespace

void BankBusiness::Show(const BusinessData& business, int capacity, int perHour) {
  businessName->Set(NameOf(business));
  businessNum->Set(std::to_string(business.sequence));
  maxIcomeText->Set(NumberText(capacity));
  incomePerHrText->SetTerm("city.an-hour", {NumberText(perHour)});
  // Pictures are counted from 0 and businesses from 1, so the first business takes picture 0.
  CityBuildButtonDownloader::DownloadCityBuildImage(business.sequence - 1, *businessIcon);
}

void BankPopup::OnCreate() {
  collectBtn->onClick += {this, &BankPopup::CollectBank};
  repairBtn->Get<Button>()->onClick += {this, &BankPopup::RepairBank};
  closeBtn->onClick += {this, [] { ScreenFlow::Instance()->CloseCurrentscreen(); }};
  infoBtn->onClick += {this, [] { ScreenFlow::Instance()->ShowPopup(EPopup::BANK_INFO_POPUP); }};
  exceedBtn->onClick += {this, [] { ScreenFlow::Instance()->ShowScreen(MapScreens::BusinessExceeded); }};
  raidLogButton->onClick += {this, [] { ScreenFlow::Instance()->ShowPopup(EPopup::RAID_LOG_PANEL); }};
  getEnergyBtn->onClick +=
      {this,
       [] { InsufficientPopup::Show(InsufficientCurrencyType::Energy, popuplistForInsufficient::bank); }};
  MapAPIController::Instance()->onUpdateBankData += Handler(this, &BankPopup::SetData);
  CallEvery(1, 1, &BankPopup::ShowTime);
}

void BankPopup::OnEnable() {
  // Shows what is already known, so that the popup is not empty while the two requests below are
  // under way.
  SetData();
  // The exchange clears the flag, so that opening the popup again does not introduce it twice.
  // Introduce stores the same for later.
  if (std::exchange(OfPlayer<TutorialProgress>().isNewBankFtueMig, false)) Introduce();
  MapAPIController::Instance()->FetchAllSpecialBusinessData();
  RaidRequests::Instance()->GetRaidLog(Handler(this, &BankPopup::SetData));
}

// It has changed since the player saw it last.
void BankPopup::Introduce() {
  Of<Device>().Protected().Set(MyGamePrefs::NewBankFtueMig, "false");
  ScreenFlow::Instance()->ShowPopup(EPopup::BANK_INFO_POPUP);
}

void BankPopup::SetData() {
  auto& bank = OfPlayer<PlayersCity>().bankData;
  if (!bank) return;
  // Has to come before exceedBtn is set, which asks whether a next business is shown.
  SetBusinessData(*bank);
  setDamageSlider(*bank);
  bool isFull = bank->balance >= bank->capacity;
  exceedBtn->Object().SetShown(isFull && nextBusiness->Object().IsShown() && !IsLed(FtueFSM::CurrentState()));
  if (isFull)
    bankWalletText->SetTerm("571");
  else
    bankWalletText->Set(NumberText(bank->balance) + " / " + NumberText(bank->capacity));
  collectionFillBar->SetFill(bank->capacity > 0 ? float(bank->balance) / float(bank->capacity) : 0);
  // An empty one looks plain, but says why.
  collectBtn->SetUsable(true);
  collectBtn->Get<Image>()->SetArt(bank->balance > 0 ? "ui/button-go" : "ui/button-plain");
  bool isFree = IsTutorial() || City::CanHaveFreeEnergy();
  collectFreeObj->SetShown(isFree);
  collectPrice->SetShown(!isFree);
  // One second too many, because ShowTime takes one off at once: 60 seconds become 61 here and are
  // shown as 60.
  requireTimeToFull = bank->SecondsUntilFull() + 1;
  ShowTime();
}

void BankPopup::SetBusinessData(const BankData& bank) {
  auto map = MapAPIController::Instance();
  auto current = map->CurBusinessData();
  // Without a current business both panels stay as they were.
  if (!current) return;
  currentBusiness->Show(*current, bank.capacity, bank.perHrEarn);
  // After the last business there is no next one, and the "coming soon" note takes its place.
  auto next = map->GetBusinessData(current->sequence + 1);
  nextBusiness->Object().SetShown(next != nullptr);
  nextComingSoonObj->SetShown(!next);
  if (next) nextBusiness->Show(*next, bank.nextCapacity, bank.nextPerHrEarn);
}

// What raids have broken holds nothing until it is repaired.
void BankPopup::setDamageSlider(const BankData& bank) {
  bool isDamaged = bank.damagePercentage > 0;
  damageFillBar->Object().SetShown(isDamaged);
  // 25 percent of damage gives 2.5 puffs a second, and none stops the smoke.
  smoke->rate = float(bank.damagePercentage) * kPuffs;
  SceneObject &broken = damageFillBar->Object(), &wallet = bankWalletText->Object();
  // On a bar 400 wide, 25 percent of damage covers 100. The text of the wallet then gets 400 - 100
  // - 60 = 240, so that it does not run under the broken part.
  float bar = broken.Parent()->Size().x, lost = bar * float(bank.damagePercentage) / 100;
  broken.SetSize({lost, broken.Size().y});
  wallet.SetSize({bar - lost - kBesideText, wallet.Size().y});
  damageText->Set("-" + NumberText(bank.Lost()));
  repairBtn->Object().SetShown(isDamaged);
  if (bank.repairCoin > 0)
    repairCoinText->Set(NumberText(bank.repairCoin));
  else
    repairCoinText->SetTerm("ui.free");
  raidLogButton->Object().SetShown(isDamaged);
  auto raids = std::ranges::count_if(OfPlayer<Raids>().RaidData.data.userRaidLogs, IsNews);
  raidCount->Object().Parent()->SetShown(raids > 0);
  raidCount->Set(std::to_string(raids));
  // What still fits beside the damage, but at least 1, since the next line divides by it.
  int64_t fits = std::max<int64_t>(1, bank.capacity - bank.Lost());
  // With 800 that fit, 400 coins give 400 * 3 / 800 = 1 and 800 give 3. A single coin would come
  // out as 0 and is raised to 1, because picture 0 is for an empty bank.
  int64_t pig = bank.balance > 0 ? std::clamp<int64_t>(bank.balance * kPigs / fits, 1, kPigs) : 0;
  piggieBankIcon->SetArt(fmt::format("bank/pig-{}{}", pig, isDamaged ? "-hurt" : ""));
}

void BankPopup::ShowRepaired() {
  PlaySound(EGameSfx::BANK_UPGRADE);
  sparkles->Restart();
  piggieBankIcon->Get<Animator>()->Play("Jumps");
}

void BankPopup::EndTutorial() {
  constexpr double kSaid = 2.3;
  afterRepairFtuePopup->Object().Show();
  afterRepairFtuePopup->Say("guide.repaired");
  CallLater(kSaid, &BankPopup::CloseRepairFTUE);
}

void BankPopup::CloseRepairFTUE() {
  afterRepairFtuePopup->Object().Hide();
}

void BankPopup::ShowTime() {
  // Stops at 0, where the next line hides the time along with its parent.
  requireTimeToFull = std::max<int64_t>(0, requireTimeToFull - 1);
  bankFullInfoText->Object().Parent()->SetShown(requireTimeToFull > 0);
  bankFullInfoText->Set(TimerUtility::GetFormattedTimeForIapEvent(requireTimeToFull));
}

void BankPopup::CollectBank() {
  auto& bank = OfPlayer<PlayersCity>().bankData;
  if (!bank || bank->balance < 1)
    return ToastManager::Instance()->ShowToast("The coins are not ready to collect");
  if (!BuildingTutorial::HasConnection()) return;
  // In the tutorial the energy is not asked for, so that newcomers cannot get stuck here.
  bool canPay = IsTutorial() || Of<Purse>().CanPay({.energies = 1});
  if (!canPay && !City::CanHaveFreeEnergy())
    return InsufficientCurrencyPopup::Show(InsufficientCurrencyType::Energy);
  // Keeps a second tap from collecting again. SetData makes the button usable once more.
  collectBtn->SetUsable(false);
  // Energy that the player has goes first. The free one is claimed only when there is none to pay
  // with.
  if (canPay)
    CityRequests::Instance()->ClaimMoneyFromBank();
  else
    EventManager::Instance()->ExecuteEvent(EClientEvent::CLAIM_FREE_ENERGY, "collect");
  OfPlayer<Promotion>().SendOnTapFollowUpEvent("bank_collected");
  ScreenFlow::Instance()->CloseCurrentscreen();
}

void BankPopup::RepairBank() {
  // One repair at a time: a tap while the answer is awaited does nothing.
  if (repairBtn->IsWaiting()) return;
  auto& bank = OfPlayer<PlayersCity>().bankData;
  if (!Of<Purse>().CanPay({.coins = bank->repairCoin}))
    return InsufficientCurrencyPopup::Show(InsufficientCurrencyType::Coins);
  repairBtn->SetWaiting(true);
  OfPlayer<Promotion>().SendOnTapFollowUpEvent("bank_repair_completed");
  // Read now and handed on, because the tutorial may have moved on by the time the answer comes.
  bool isTutorial = FtueFSM::IsCurrentState(eFTUEState::BankRepairState);
  // They have seen what raids do, and need no news of this one, whenever they come back.
  if (isTutorial) RaidRequests::Instance()->HaveReadAll();
  // The popup may be closed and gone before the answer, so the callback keeps a Ref that can be
  // checked instead of this.
  CityRequests::Instance()->RepairBank([popup = Ref(this), isTutorial](bool isRepaired) {
    if (!popup) return;
    // Done after a failure too, so that the player can try again.
    popup->repairBtn->SetWaiting(false);
    if (!isRepaired) return;
    popup->ShowRepaired();
    if (isTutorial) popup->EndTutorial();
  });
}
