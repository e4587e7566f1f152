/*
 * Shows the player's items as cards, with one page for each kind. `order` holds the ids of the
 * current page, and card i stands for order[i]. SortByState makes that order anew, while
 * RefreshCardData fills the cards from it and adds or hides cells. News comes in through the
 * events of ItemRequests, and an offer tapped on a card goes back there through TakeOffer.
 */
#include "items/PanelEquipment.h"

#include <algorithm>

#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "engine/motion/SpringIn.h"
#include "engine/template/Templates.h"
#include "items/EquipmentDataRoot.h"
#include "items/ItemRequests.h"
#include "items/NewItem.h"
#include "items/UIProChestPurchaseView.h"
#include "menu/MenuTap.h"

COMPONENT(PanelEquipment);

namespace {

// Greets what was just bought.
class NewItemPopup : public Component {
 public:
  Ref<NewItem> newItem;
  TEMPLATE_FIELDS(newItem)

 private:
  void OnCreate() override { newItem->onClick += Handler(Get<PopupLinker>(), &PopupLinker::PopupClose); }
};
COMPONENT(NewItemPopup);

// The index is also the number of the tab, for titles, badges and Open, so this list and the tab
// buttons must keep the same order.
constexpr struct {
  EquipmentItemType kind;
  const char* title;
} kPages[] = {{EquipmentItemType::DICE, "items.dice"},
              {EquipmentItemType::TOKEN, "items.tokens"},
              {EquipmentItemType::FRAME, "items.frames"},
              {EquipmentItemType::AVATAR, "items.pictures"},
              {EquipmentItemType::THEME, "items.boards"}};

EquipmentDataRoot& Items() {
  return OfPlayer<EquipmentDataRoot>();
}

// What the player wears comes first, then what they have, then what they have begun to collect.
int PlaceOf(EquipmentItemType kind, const EquipmentItemData& item) {
  // A worn item gets 0 whatever its state. A locked one with 3 cards gets 2, one without cards 3.
  if (CardCell::IsWorn(kind, item.id)) return 0;
  if (item.state != EuipmentItemStatus::LOCKED) return 1;
  return item.count > 0 ? 2 : 3;
}

}  // namespace

void PanelEquipment::Open(EquipmentItemType kind) {
  if (!MayOpen(Needs::Connection, "inventory")) return;
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::INVENTORY);
  // Comes after ShowScreen, because OnEnable chooses the first tab. The number is the kind's index
  // in `kPages`: FRAME gives 2.
  Instance()->tabs->SetTab(
      int(std::ranges::find(kPages, kind, [](auto& page) { return page.kind; }) - kPages));
}

void PanelEquipment::OnInstance() {
  tabs->onTab += Handler(this, &PanelEquipment::OnTab);
  auto requests = ItemRequests::Instance();
  if (!requests) return;  // a designer looks at it alone
  requests->onItems += Handler(this, &PanelEquipment::RefreshCardData);
  requests->onPurchased += Handler(this, &PanelEquipment::OnPurchased);
  requests->onUpgraded += Handler(this, &PanelEquipment::OnUpgraded);
}

void PanelEquipment::OnEnable() {
  tabs->SetTab(0);
  // Set after the tab is chosen, as a refresh uses it up; the next refresh then sorts once more.
  isNew = true;
  if (auto requests = ItemRequests::Instance()) requests->GetUserInventory();
}

void PanelEquipment::OnPause(bool paused) {
  // What was lent may have run out while the game was paused.
  if (!paused && IsActive()) ItemRequests::Instance()->GetUserInventory();
}

void PanelEquipment::OnTab(int tab) {
  // Changes first, because sorting and refreshing both read `kind`.
  kind = kPages[tab].kind;
  title->SetTerm(kPages[tab].title);
  SortByState();
  RefreshCardData();
  list->SetPosition(0);
  constexpr size_t kSeen = 15;
  for (size_t i = 0; i < std::min(cards.size(), kSeen); ++i) SpringIn(cards[i]->Object(), int(i));
}

void PanelEquipment::SortByState() {
  std::vector<std::pair<int, int>> places;
  for (auto& item : Items().GetEquipmentData(kind)) {
    // The free faces are chosen where the player's name is.
    bool isFreeFace = kind == EquipmentItemType::AVATAR && item.state == EuipmentItemStatus::FREE;
    if (!isFreeFace) places.emplace_back(PlaceOf(kind, item), item.id);
  }
  // Stable, so that items with the same place keep the catalogue's order.
  std::ranges::stable_sort(places, {}, [](auto& place) { return place.first; });
  order.clear();
  for (auto [place, id] : places) order.push_back(id);
}

void PanelEquipment::RefreshCardData() {
  if (!IsActive()) return;
  // Nobody's card changes its place under their finger.
  auto flow = ScreenFlow::Instance();
  // `exchange` stands first, so that `isNew` is used up even when a popup alone would be reason to
  // sort. Otherwise the cards get new contents in their old order.
  if (std::exchange(isNew, false) || (flow && flow->IsPopActive())) SortByState();
  while (cards.size() < order.size()) AddCell();
  for (size_t i = 0; i < cards.size(); ++i) {
    // Cells are kept for later: with 12 of them and 8 ids, the last 4 are hidden. So is a cell
    // whose id is no longer in the catalogue.
    auto item = i < order.size() ? Items().GetEquipmentOnId(kind, order[i]) : nullptr;
    cards[i]->Object().SetShown(item);
    if (!item) continue;
    cards[i]->Object().SetName("item" + std::to_string(item->id));
    cards[i]->Show(kind, *item);
  }
  // Whoever is led on to another page at once hasn't seen this one.
  CancelCalls(&PanelEquipment::ShowBadges);
  CallLater(0, &PanelEquipment::ShowBadges);
}

void PanelEquipment::ShowBadges() {
  // The page in view counts as seen. Its items go before the counting, so its own badge
  // disappears.
  std::erase_if(Items().fresh, [this](auto& item) { return item.first == kind; });
  for (size_t i = 0; i < tabs->tabButtons.size(); ++i) {
    auto count = std::ranges::count(Items().fresh, kPages[i].kind, &EquipmentDataRoot::Name::first);
    auto badge = tabs->tabButtons[i]->FindBelow("badge");
    badge->SetShown(count > 0);
    badge->GetBelow<::Text>()->Set(std::to_string(count));
  }
}

void PanelEquipment::AddCell() {
  auto card = Of<Templates>().Copy<CardCell>("CardCell", *cells);
  // `i` is taken before push_back and so is this cell's own index. `kind` and `order` are read at
  // the tap, which keeps the cell right after sorting or a change of page.
  card->onOffer += {this, [this, i = cards.size()](ItemOffer offer) {
                      ItemRequests::Instance()->TakeOffer(offer, kind, order[i]);
                    }};
  card->onClick += {this, [this, i = cards.size()] { UIProChestPurchaseView::Open(kind, order[i]); }};
  cards.push_back(card);
}

void PanelEquipment::OnPurchased(EquipmentItemType of, int id) {
  if (!IsActive()) return;
  // The popup must be up before the refresh below, which may sort while one is active.
  if (auto popup = ScreenFlow::Instance()->ShowPopup<NewItemPopup>(EPopup::NEW_ITEM))
    popup->newItem->Greet(of, *Items().GetEquipmentOnId(of, id));
  RefreshCardData();  // it finds its place behind the greeting
}

void PanelEquipment::OnUpgraded(EquipmentItemType of, int id) {
  // Ids are places within a kind and repeat between kinds, so the kind must match too. An id that
  // isn't found gives `order.size()`.
  auto place = std::ranges::find(order, id) - order.begin();
  if (!IsActive() || of != kind || size_t(place) == order.size()) return;
  cards[size_t(place)]->Celebrate();
}
