/*
 * Fills a page with the cards of one kind of item and stores the player's choice in LocalLook.
 * ShowTab builds the cards anew for a tab, while Select and ShowChoice only redraw those that
 * stand there. Both rely on shownTab, which must therefore change before the cards are drawn.
 */
#include "lobby/BoardInventory.h"

#include <algorithm>

#include "app/OfPlayer.h"
#include "engine/template/Templates.h"
#include "items/EquipmentDataRoot.h"
#include "match/setup/LocalLook.h"

COMPONENT(BoardInventory);

namespace {

// In the order of the tabs.
const struct {
  EquipmentItemType kind;
  // Points to the field of LocalLook that holds this tab's choice, so that one piece of code
  // serves all the tabs.
  StoredValue<int> LocalLook::*chosen;
} kTabs[] = {{EquipmentItemType::THEME, &LocalLook::themeIndex},
             {EquipmentItemType::TOKEN, &LocalLook::tokenTypeIndex},
             {EquipmentItemType::DICE, &LocalLook::DiceTypeIndex},
             {EquipmentItemType::FRAME, &LocalLook::playerFrameIndex}};

}  // namespace

void BoardInventory::OnCreate() {
  for (size_t i = 0; i < tabButtons.size(); ++i)
    tabButtons[i]->onClick += HandlerOf<>(this, [this, i] { ShowTab(i); });
}

void BoardInventory::Open() {
  Object().Show();
  ShowTab(0);
}

void BoardInventory::ShowTab(size_t tab) {
  shownTab = tab;
  for (size_t i = 0; i < tabButtons.size(); ++i)
    tabButtons[i]->Object().FindBelow("chosen")->SetShown(i == tab);
  for (auto& old : cells->Children()) old->DestroyNow();
  cards.clear();
  for (auto& item : OfPlayer<EquipmentDataRoot>().GetEquipmentData(kTabs[tab].kind)) {
    auto card = Of<Templates>().Copy<CardCell>("CardCell", *cells);
    auto choose = [this, id = item.id] { Select(id); };
    card->onClick += HandlerOf<>(this, choose);
    // A tap on the card's offer button chooses the item just as a tap on the card does.
    card->onOffer += HandlerOf<ItemOffer>(this, [choose](ItemOffer) { choose(); });
    cards.push_back(card);
  }
  list->SetPosition(0);
  ShowChoice();
}

void BoardInventory::Select(int id) {
  Of<LocalLook>().*kTabs[shownTab].chosen = id;
  ShowChoice();
}

void BoardInventory::ShowChoice() {
  auto& [kind, chosen] = kTabs[shownTab];
  auto& items = OfPlayer<EquipmentDataRoot>().GetEquipmentData(kind);
  // The smaller count guards against a list that has changed since the cards were made: with 5
  // cards and 6 items, the first 5 are drawn.
  for (size_t i = 0; i < std::min(cards.size(), items.size()); ++i)
    cards[i]->ShowFree(kind, items[i], items[i].id == Of<LocalLook>().*chosen);
}
