/*
 * Shows one reward, either money or a card record, and keeps the record so that later calls can
 * compare, merge or upgrade it. SetInfo picks which of the money, item and mystery faces is
 * visible, and the other methods go by that choice. TurnOver fills up an item's bar, TakeIn merges
 * a second card of the same item, and OfferUpgrade ties the card to ItemRequests.
 */
#include "chests/CardReward.h"

#include "app/NumberText.h"
#include "app/OfPlayer.h"
#include "engine/template/Templates.h"
#include "engine/ui/Image.h"
#include "items/CardCell.h"
#include "items/EquipmentDataRoot.h"
#include "items/ItemRequests.h"

COMPONENT(CardReward);

EquipmentItemData CardReward::ItemOf(const CardData& card) {
  auto known = OfPlayer<EquipmentDataRoot>().GetEquipmentOnId(card.INT, card.IID);
  // An item that the player does not have yet is built from the card alone. In both cases level,
  // count and state come from the card.
  EquipmentItemData item = known ? *known : EquipmentItemData{.id = card.IID, .card = card.CT};
  item.level = card.L;
  item.count = card.CC;
  item.state = EuipmentItemStatus(card.ST);
  return item;
}

void CardReward::SetInfo(GACHA::CurrencyType currency, int64_t amount) {
  struct Look {
    const char *art, *face, *name;
  };
  static constexpr Look looks[] = {{"icons/coin", "ui/tile-gold", "66"},
                                   {"icons/brick", "ui/tile-sky", "67"},
                                   {"icons/gem", "ui/tile-violet", "72"},
                                   {"icons/energy", "ui/tile-green", "73"}};
  // The currency's number is the index, so the rows must keep the order of CurrencyType, and a new
  // currency needs a row.
  const Look& look = looks[size_t(currency)];
  icon->SetArt(look.art);
  face->SetArt(look.face);
  rewardValue->Set(NumberText(amount));
  type->SetTerm(look.name);
}

void CardReward::SetInfo(const CardData& reward) {
  // Stored first, because IsMystery reads it in the lines below.
  card = reward;
  bool isItem = !IsMystery() && reward.IT == CardItemType::Inventory;
  money->SetShown(!isItem && !IsMystery());
  mystery->SetShown(IsMystery());
  item->Object().SetShown(isItem);
  if (isItem)
    item->ShowWon(reward.INT, ItemOf(reward), reward.CR);
  else if (!IsMystery())
    SetInfo(GACHA::CurrencyType(reward.IT), reward.A);
}

void CardReward::TurnOver() {
  Get<Animator>()->Play("Turns");
  if (!item->Object().IsShown()) return;
  // Spare cards do not go into the bar: with CR 10 and EC 4 it fills up by 6.
  int spare = card->CU ? card->CU->EC : 0;
  item->FillUp(card->CR - spare);
}

bool CardReward::TakeIn(const CardReward& repeated) {
  const auto &own = card, &more = repeated.card;
  bool isSame = own && more && !IsMystery() && !repeated.IsMystery() && own->IT == CardItemType::Inventory &&
                own->IT == more->IT && own->INT == more->INT && own->IID == more->IID;
  if (!isSame) return false;
  // The later one knows how many the player has now.
  CardData both = *more;
  // Only the won cards add up, 3 and then 5 making 8; all else is the later card's. SetInfo then
  // draws it anew.
  both.CR += own->CR;
  SetInfo(both);
  return true;
}

void CardReward::OfferUpgrade() {
  if (!card || IsMystery() || card->IT != CardItemType::Inventory) return;
  auto requests = ItemRequests::Instance();
  // onItems calls this method again, so the flag keeps the handlers from being added twice.
  if (!std::exchange(isOffering, true)) {
    item->onOffer +=
        {this, [this, requests](ItemOffer offer) { requests->TakeOffer(offer, card->INT, card->IID); }};
    requests->onItems += Handler(this, &CardReward::OfferUpgrade);
    requests->onUpgraded += Handler(this, &CardReward::OnUpgraded);
  }
  auto now = OfPlayer<EquipmentDataRoot>().GetEquipmentOnId(card->INT, card->IID);
  // Without a waiting upgrade the card stays as it was drawn.
  if (now && !now->upgrades.empty()) item->ShowWon(card->INT, *now, card->CR, true);
}

void CardReward::OnUpgraded(EquipmentItemType kind, int id) {
  // The event names the item that was upgraded, which may be another card's.
  if (kind == card->INT && id == card->IID) item->Celebrate();
}
