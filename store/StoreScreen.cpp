/*
 * Fills the store's shelves from the configuration, the player's offer and the stored chests.
 * OnEnable shows what is at hand and then asks for fresh chests and a fresh profile. The chest
 * shelf is filled again by the request's handler, and the offers whenever the Purse reports a
 * change. The packs are filled only on enabling. What OnEnable registers, OnDisable takes off
 * again.
 */
#include "store/StoreScreen.h"

#include <iterator>

#include "account/LoginManager.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "chests/ChestRequests.h"
#include "chests/StoreChests.h"
#include "city/City.h"
#include "engine/motion/SpringIn.h"
#include "engine/template/Templates.h"
#include "net/Purse.h"
#include "store/PackCards.h"
#include "store/UIPurchasableChest.h"

COMPONENT(StoreScreen);

namespace {

// The callers refill the shelf right away, so the old cards must be gone at once, or they would
// stand beside the new ones.
void Clear(SceneObject& shelf) {
  for (auto& child : shelf.Children()) child->DestroyNow();
}

}  // namespace

void StoreScreen::OnCreate() {
  tab->onTab += Handler(this, &StoreScreen::OnTab);
  energies->SetShown(TheConfig().start.isIAPEnergy);
}

void StoreScreen::OnEnable() {
  auto events = EventManager::Instance();
  events->RegisterEvent(IapTab::DefaultIndex, Handler(this, &StoreScreen::SetTabGroupDefaultIndex));
  Of<Purse>().onChange += Handler(this, &StoreScreen::updateOffersUI);
  UpdateUI();
  updateOffersUI();
  Update_ChestsUI();
  ChestRequests::Instance()->GetStoreChestsConfig(Handler(this, &StoreScreen::Update_ChestsUI));
  LoginManager::Instance()->GetUserProfile();  // another phone may have bought something
  tab->SetTab(tab->defaultTab);
}

void StoreScreen::OnDisable() {
  auto events = EventManager::Instance();
  if (!events) return;
  events->UnRegisterEvent(IapTab::DefaultIndex, Handler(this, &StoreScreen::SetTabGroupDefaultIndex));
  Of<Purse>().onChange -= Handler(this, &StoreScreen::updateOffersUI);
}

void StoreScreen::SetTabGroupDefaultIndex(int page) {
  // Kept as the default too, so that the next OnEnable opens the same page.
  tab->defaultTab = page;
  tab->SetTab(page);
}

// The page is the index into both tables. Page 1 takes the title "72" and the gem shelf; page 3
// takes "store.offers" and returns, as there are only three shelves. SpringIn reaches just the
// cards that stand there by now, so the shelves have to be filled before.
void StoreScreen::OnTab(int page) {
  constexpr const char* titles[] = {"66", "72", "73", "store.offers", "rules.chests"};
  title->SetTerm(titles[page]);
  // Only in grids: what grows in a column pushes the others away below the finger.
  Ref<SceneObject> shelves[] = {coinsPackParent, gemsPackParent, energyPackParent};
  if (page >= int(std::size(shelves))) return;
  int place = 0;
  for (auto& ware : shelves[page]->Children()) SpringIn(*ware, place++);
}

void StoreScreen::UpdateUI() {
  using enum GACHA::CurrencyType;
  auto& packs = TheConfig().iap;
  // These packs depend on the bank's level, which is read anew at each call.
  Fill(*coinsPackParent, packs.CoinsFor(City::GetBankLevel()), COIN);
  Fill(*gemsPackParent, packs.Gems(), GEMS);
  Fill(*energyPackParent, packs.energyPacks.packs, ENERGY);
}

void StoreScreen::Fill(SceneObject& shelf, const std::vector<Packs>& packs, GACHA::CurrencyType currency) {
  Clear(shelf);
  for (auto& one : packs) Of<Templates>().Copy<PackData>(pack, shelf)->SetValues(one, currency);
}

// The note that offers are still to come shows only when both the offer and the pack without ads
// are lacking. The badge is for the offer alone, and as there is at most one, its count is fixed.
void StoreScreen::updateOffersUI() {
  auto current = OffersPackData::Current();
  offer->Object().SetShown(current != nullptr);
  if (current) offer->SetValues(*current);
  noAds->SetShown(NoAdsPackData::IsOffered());
  offersComingsoon->SetShown(!current && !NoAdsPackData::IsOffered());
  // What is there every day is no news.
  offerNotif->SetShown(current != nullptr);
  offerNotifCount->Set("1");
}

void StoreScreen::Update_ChestsUI() {
  Clear(*ChestPakParent);
  for (auto& one : OfPlayer<StoreChests>().storeChestsConfig.data)
    Of<Templates>().Copy<UIPurchasableChest>(chest, *ChestPakParent)->Init(one);
}
