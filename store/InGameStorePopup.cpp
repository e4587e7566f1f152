/*
 * Offers packs of coins or gems, either towards a price the player can't pay yet or, with a price
 * of 0, as a plain shop. Show sets currency and price before it calls Fill, because the title, the
 * icon and the offers follow from them. OnFrame compares the balance with the price and closes the
 * popup once nothing is missing, so a purchase needs to send it no message.
 */
#include "store/InGameStorePopup.h"

#include <algorithm>

#include "app/GameConfig.h"
#include "app/NumberText.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "city/City.h"
#include "engine/template/Templates.h"
#include "engine/ui/Layout.h"
#include "net/PlayerProfile.h"
#include "store/PackCards.h"

COMPONENT(InGameStorePopup);

namespace {

using enum GACHA::CurrencyType;

bool IsResult(int screen) {
  return screen == int(EGameScreens::RESULT) || screen == int(EGameScreens::ONLINE_RESULT);
}

// The products that the configuration has chosen for that moment.
std::vector<std::string> Chosen(GACHA::CurrencyType currency) {
  auto& config = TheConfig().iap;
  // The result screens count as after the match, and so does everything outside the Ludo scene.
  bool isInMatch = IsIn(EScene::Ludo) && !IsResult(ScreenFlow::Instance()->curScreenId);
  auto& packs = isInMatch ? config.NotEnoughNormalPacks : config.NotEnoughResultPacks;
  if (!packs) return {};
  return currency == COIN ? packs->coinspacks : packs->gemspacks;
}

}  // namespace

void InGameStorePopup::Show(GACHA::CurrencyType currency, int64_t price) {
  auto popup = ScreenFlow::Instance()->ShowPopup<InGameStorePopup>(EPopup::INGAME_IAP);
  if (!popup) return;
  popup->currency = currency;
  popup->price = price;
  popup->Fill();
}

void InGameStorePopup::OnCreate() {
  if (auto flow = ScreenFlow::Instance())
    flow->onChangeScreenEvent += Handler(this, &InGameStorePopup::OnScreen);
}

// The match is over, and with it what this was for.
void InGameStorePopup::OnScreen(int screen) {
  if (IsIn(EScene::Ludo) && IsResult(screen)) Get<PopupLinker>()->PopupClose();
}

void InGameStorePopup::Fill() {
  bool isCoins = currency == COIN;
  title->SetTerm(price ? (isCoins ? "478" : "480") : (isCoins ? "66" : "72"));
  needIcon->SetArt(ArtOf(currency));
  need->SetShown(price > 0);
  // The hidden line's height is taken off the panel, which would otherwise keep a gap.
  if (!price) panel->SetSize(panel->Size() - Vec2{0, need->Size().y});
  for (auto& one : Offered()) Of<Templates>().Copy<PackData>(pack, *packs)->SetValues(one, currency);
  PutFewInTheMiddle();
}

// Those chosen for that moment, with the smallest that is enough, or else the largest.
std::vector<Packs> InGameStorePopup::Offered() const {
  auto& config = TheConfig().iap;
  auto all = currency == COIN ? config.CoinsFor(City::GetBankLevel()) : config.Gems();
  // Sorted by amount, so the search below meets the smallest sufficient pack first, and back() is
  // the largest.
  std::ranges::stable_sort(all, {}, &Packs::Amount);
  auto offered = Chosen(currency);
  auto enough = std::ranges::find_if(all, [&](auto& one) { return one.Amount() >= Missing(); });
  // With packs of 100, 500 and 1000, a lack of 300 adds the 500 and a lack of 2000 adds the 1000.
  if (price > 0 && !all.empty()) offered.push_back((enough == all.end() ? all.back() : *enough).pid);
  // The chosen ids only filter: one named twice still gives one card, one that isn't in the list
  // gives none, and the order by amount stays.
  std::erase_if(all, [&](auto& one) { return std::ranges::count(offered, one.pid) == 0; });
  return all;
}

int64_t InGameStorePopup::Missing() const {
  auto& own = ThePlayer();
  return price - (currency == COIN ? own.coins : own.gems);
}

void InGameStorePopup::PutFewInTheMiddle() {
  // Arranged at once, because the width of the new cards is needed in the next lines.
  Of<Layouts>().Arrange(*packs);
  Vec2 room = list->Object().Size();
  // A row as wide as the list is left to scroll. A narrower one takes the list's whole size, with
  // fit off so that this size stays.
  if (packs->Size().x >= room.x) return;
  packs->Get<Stack>()->fit = false;
  packs->SetSize(room);
}

void InGameStorePopup::OnFrame() {
  bool isLong = list->SeenPart() < 1;
  for (auto& arrow : {backwards, onwards}) arrow->SetShown(isLong);
  int64_t now = Missing();
  // The text is set, and the popup closed, only in a frame where the missing amount has changed;
  // without a price nothing is compared.
  if (!price || std::exchange(missing, now) == now) return;
  needText->SetTerm("store.need", {NumberText(std::max<int64_t>(0, now))});
  if (now <= 0) Get<PopupLinker>()->PopupClose();  // what was bought has arrived
}
