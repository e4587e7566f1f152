/*
 * Presents booked purchases and has the purse hold their amounts until the player collects them.
 * Show uses the open popup or brings up a new one, Add puts the amounts on hold, and Collect hands
 * the hold to the flying animation.
 */
#include "store/BoughtPopup.h"

#include <algorithm>

#include "app/ItemCollectAnimationManager.h"
#include "app/NumberText.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "base/Cipher.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "store/PurchaseRecords.h"

COMPONENT(BoughtPopup);

void BoughtPopup::Show(const BookedPurchase& bought) {
  auto flow = ScreenFlow::Instance();  // none while a scene loads
  auto open = flow ? flow->Find(EPopup::IAPSUCCESS) : nullptr;
  BoughtPopup* popup = open ? open->Get<BoughtPopup>() : nullptr;
  // A collected popup is already closing, so a purchase that comes then gets a new one.
  if (flow && (!popup || popup->isCollected)) popup = flow->ShowPopup<BoughtPopup>(EPopup::IAPSUCCESS);
  // The hold has to be in place before the purse takes the new balance, or the counters could run
  // ahead of the flight.
  if (popup) popup->Add(bought);
  // The answer says what there is now, so nothing counts twice.
  auto& now = bought.currency;
  Of<Purse>().Take({now.coins, now.gems, now.bricks, now.energies});
}

void BoughtPopup::OnCreate() {
  btnCollect->onClick += Handler(this, &BoughtPopup::Collect);
  held = "bought " + RandomId(8);
  PlaySound(EGameSfx::DAILY_LOGIN_REWARD);
}

void BoughtPopup::OnDestroy() {
  // After Collect the hold belongs to the flight and mustn't be released here.
  if (!isCollected) Of<Purse>().Release(held);
}

void BoughtPopup::Add(const BookedPurchase& more) {
  bought += {.coins = more.coins, .gems = more.gems, .energies = more.energies};
  // Passes the sum so far, not just the latest part: 100 coins and then 50 make 150.
  Of<Purse>().Hold(held, bought);
  for (size_t i = 0; i < goods.size(); ++i) {
    int64_t amount = bought[GACHA::CurrencyType(i)];
    goods[i]->SetShown(amount > 0);
    goods[i]->GetBelow<::Text>()->Set(NumberText(amount));
  }
  if (more.noAds) noAds->Show();
  // One thing alone is shown large.
  auto isShown = [](auto& good) { return good->IsShown(); };
  // Coins alone count 1 and grow to 1.3; coins with noAds count 2 and end at 1.
  bool isAlone = std::ranges::count_if(goods, isShown) + noAds->IsShown() == 1;
  SceneObject& row = *goods.front()->Parent()->Parent();
  row.SetScale(0.4f);
  ScaleTo(row, isAlone ? 1.3f : 1, 0.4).With(Ease::OutBack).After(0.1);
}

void BoughtPopup::Collect() {
  if (std::exchange(isCollected, true)) return;
  PlaySound(EGameSfx::COLLECT_BUTTON);
  auto flights = ItemCollectAnimationManager::Instance();
  flights->ItemCollectionAnimation(held, bought, MiddleOf(*goods.front()->Parent()));
  Get<PopupLinker>()->PopupClose();
}
