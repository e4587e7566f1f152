#include "city/BankPopup.h"

#include <algorithm>

#include "app/AppManager.h"
#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "app/TimerUtility.h"
#include "app/ToastManager.h"
#include "base/Text.h"
#include "city/CityRequests.h"
#include "city/MapAPIController.h"
#include "engine/template/Templates.h"
#include "menu/InsufficientPopups.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"

COMPONENT(BankPopup);

namespace {

constexpr int64_t kHour = 3600;

// Nothing is earned in the hour that has begun before its end.
int64_t SecondsUntilFull(const BankData& bank) {
  int64_t lost = int64_t(bank.capacity) * bank.damagePercentage / 100;
  int64_t missing = bank.capacity - lost - bank.balance;
  if (missing <= 0 || bank.perHrEarn <= 0) return 0;
  int64_t hours = (missing + bank.perHrEarn - 1) / bank.perHrEarn;
  return (hours - 1) * kHour + std::max<int64_t>(0, bank.nextCollectTime);
}

void CloseScreen() {
  ScreenFlow::Instance()->CloseCurrentscreen();
}

}  // namespace

void BankPopup::OnCreate() {
  collectBtn->onClick += {this, &BankPopup::CollectBank};
  repairBtn->onClick += {this, &BankPopup::RepairBank};
  closeBtn->onClick += {this, CloseScreen};
  MapAPIController::Instance()->onUpdateBankData += Handler(this, &BankPopup::SetData);
  CallEvery(1, 1, &BankPopup::ShowTime);
}

void BankPopup::OnEnable() {
  SetData();
  Refresh();
}

void BankPopup::OnDisable() {
  CancelCalls(&BankPopup::Refresh);
}

void BankPopup::Refresh() {
  MapAPIController::Instance()->FetchAllSpecialBusinessData();
}

void BankPopup::SetData() {
  auto& bank = OfPlayer<PlayersCity>().bankData;
  if (!bank) return;
  bankWalletText->Set(Fill("{0:N0} / {1:N0}", bank->balance, bank->capacity));
  collectionFillBar->SetFill(bank->capacity > 0 ? float(bank->balance) / float(bank->capacity) : 0);
  currentIncomePerHrText->SetTerm("city.an-hour", {Fill("{0:N0}", bank->perHrEarn)});
  collectBtn->SetUsable(bank->balance > 0);
  repairBtn->Object().SetShown(bank->damagePercentage > 0);
  repairBtn->SetUsable(true);
  repairCoinText->Set(Fill("{0:N0}", bank->repairCoin));
  requireTimeToFull = SecondsUntilFull(*bank) + 1;
  ShowTime();
  // The next hour's coins come while the player looks.
  CancelCalls(&BankPopup::Refresh);
  if (IsActive() && requireTimeToFull > 0 && bank->nextCollectTime > 0)
    CallLater(double(bank->nextCollectTime) + 1, &BankPopup::Refresh);
}

void BankPopup::ShowTime() {
  requireTimeToFull = std::max<int64_t>(0, requireTimeToFull - 1);
  bankFullInfoText->Object().Parent()->SetShown(requireTimeToFull > 0);
  bankFullInfoText->Set(TimerUtility::GetFormattedTimeForIapEvent(requireTimeToFull));
}

void BankPopup::CollectBank() {
  if (!Of<Purse>().CanPay({.energies = 1}))
    return InsufficientCurrencyPopup::Show(InsufficientCurrencyType::Energy);
  if (!InternetReachability::Instance()->IsConnectionAvailable(true)) return;
  collectBtn->SetUsable(false);
  CityRequests::Instance()->ClaimMoneyFromBank();
  CloseScreen();
}

void BankPopup::RepairBank() {
  auto& bank = OfPlayer<PlayersCity>().bankData;
  if (!Of<Purse>().CanPay({.coins = bank->repairCoin}))
    return InsufficientCurrencyPopup::Show(InsufficientCurrencyType::Coins);
  repairBtn->SetUsable(false);
  CityRequests::Instance()->RepairBank([popup = Ref(this)] {
    if (popup) popup->repairBtn->SetUsable(true);
  });
}
