/*
 * Fills the cards that are sold for money and starts their purchase. Each kind of card writes its
 * own texts and pictures, then hands a product id and a name to the ForMoney on the same object,
 * which shows the price and calls ShopPurchases. ForMoney stays busy from the tap until that calls
 * back.
 */
#include "store/PackCards.h"

#include "app/GameConfig.h"
#include "app/LocalizationManager.h"
#include "app/NumberText.h"
#include "base/Text.h"
#include "city/City.h"
#include "engine/template/Templates.h"
#include "net/PlayerProfile.h"
#include "phone/PhoneShop.h"
#include "store/PurchaseRecords.h"
#include "store/ShopPurchases.h"

COMPONENT(ForMoney);
COMPONENT(PackData);
COMPONENT(OffersPackData);
COMPONENT(NoAdsPackData);

namespace {

// The currency's value is the index into the text ids, so their order must follow the enum, and a
// new currency needs an entry here.
std::string NameOfPack(int amount, GACHA::CurrencyType currency) {
  constexpr const char* names[] = {"66", "67", "72", "73"};
  return NumberText(amount) + " " + LocalizationManager::Instance()->GetTerm(names[int(currency)]);
}

}  // namespace

// --- What costs money ---

void ForMoney::OnCreate() {
  card->onClick += Handler(this, &ForMoney::Buy);
}

void ForMoney::Offer(const std::string& productId, const std::string& shown) {
  product = productId;
  name = shown;
  buying->Object().GetBelow<::Text>()->Set(PhoneShop::PriceOf(product));
}

void ForMoney::Buy() {
  // The product is tested first, so a card without an offer is never marked as busy. The exchange
  // sets the flag and gives its old value, so a second tap before OnOver ends here.
  if (product.empty() || std::exchange(isBuying, true)) return;
  buying->SetWaiting(true);
  ShopPurchases::Instance()->Buy(product, name, Handler(this, &ForMoney::OnOver));
}

void ForMoney::OnOver() {
  isBuying = false;
  buying->SetWaiting(false);
}

// --- Coins, gems and energy ---

void PackData::SetValues(const Packs& pack, GACHA::CurrencyType currency) {
  Get<ForMoney>()->Offer(pack.pid, NameOfPack(pack.Amount(), currency));
  bestGlow->SetShown(pack.bestvalue);
  face->SetArt(pack.bestvalue ? "ui/face-epic" : "ui/face-standard");
  art->SetArt("store/" + pack.assetKey);
  txtQty->Set(NumberText(pack.Amount()));
  newQty->Object().SetShown(pack.sale.enable);
  newQty->Set(NumberText(pack.qty));
  ShowFlag(pack);
}

// A sale goes before best value, and best value before popular: a pack with a sale of 20 that is
// also the best value says "+20%".
void PackData::ShowFlag(const Packs& pack) {
  flag->Object().SetShown(pack.sale.enable || pack.bestvalue || pack.mostpopular);
  if (pack.sale.enable) {
    flag->SetArt("store/flag-stop");
    flagText->Set(Fill("+{0}%", pack.sale.more));
  } else {
    flag->SetArt(pack.bestvalue ? "store/flag-gift" : "store/flag-violet");
    flagText->SetTerm(pack.bestvalue ? "store.best" : "store.popular");
  }
}

// --- Offers ---

const OfferPack* OffersPackData::Current() {
  auto& packs = TheConfig().iapoffers.offerPacks;
  int number = ThePlayer().offerPack;  // the first stands for none
  // With three packs, 1 and 2 give an offer, while 0, 3 or a negative number give null. The
  // pointer leads into the configuration, so the caller doesn't own it.
  return packs && number > 0 && size_t(number) < packs->size() ? &(*packs)[size_t(number)] : nullptr;
}

void OffersPackData::SetValues(const OfferPack& pack) {
  auto value = pack.ValueFor(City::GetBankLevel());
  coinsAmountText->Set(NumberText(value.coins));
  gemsAmountText->Set(NumberText(value.gems));
  saleOfferObj->SetShown(pack.sale.enable);
  saleText->Set(Fill("-{0}%", pack.sale.off));
  for (auto& part : {noAdsObj, noAdsPlusSign}) part->SetShown(NoAdsPackData::IsOffered());
  // A card without ForMoney only shows the offer and sells nothing itself.
  if (auto sale = Get<ForMoney>())
    sale->Offer(pack.pid, LocalizationManager::Instance()->GetTerm("queue.offer"));
}

bool NoAdsPackData::IsOffered() {
  return TheConfig().start.noAdsOfferFlag && !ThePlayer().noAds;
}

void NoAdsPackData::OnStart() {
  Get<ForMoney>()->Offer(kNoAdsProduct, LocalizationManager::Instance()->GetTerm("store.no-ads"));
}
