/*
 * Shows one item as a card and decides what its foot offers. The three Show methods first settle
 * `offer`, by way of OfferOf or a narrower choice, then call ShowLook for the picture and marks
 * and ShowOffer for the foot. That order is needed, because both helpers read `offer`. Taps on the
 * foot go out through onOffer if there is something to take, and otherwise through onClick like
 * the rest of the card.
 */
#include "items/CardCell.h"

#include <algorithm>

#include "app/ConfiguredWords.h"
#include "app/OfPlayer.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "items/EquipmentDataRoot.h"
#include "net/PlayerProfile.h"

COMPONENT(CardCell);

bool CardCell::IsWorn(EquipmentItemType kind, int id) {
  auto& profile = ThePlayer();
  auto& worn = profile.equippedItem;
  switch (kind) {
    // A negative id means that nothing was chosen and counts as 0, so with diceId -1 the dice with
    // id 0 show as worn. The same goes for the next three kinds.
    case EquipmentItemType::DICE:
      return std::max(0, worn.diceId) == id;
    case EquipmentItemType::FRAME:
      return std::max(0, worn.frameId) == id;
    case EquipmentItemType::TOKEN:
      return std::max(0, worn.tokensId) == id;
    case EquipmentItemType::THEME:
      return std::max(0, worn.themeId) == id;
    case EquipmentItemType::AVATAR:
      return profile.ProfileImageData() == std::to_string(id);
    case EquipmentItemType::EMOJI:
      break;
  }
  return false;
}

ItemOffer CardCell::OfferOf(const EquipmentItemData& item, bool isWorn) {
  using enum ItemOffer;
  // Videos come before the price, since such an item has an amount too. A negative amount means it
  // isn't for sale; it then shows its cards if it has any or names no lobby, and otherwise the
  // lobby.
  if (item.state == EuipmentItemStatus::LOCKED) {
    if (item.currencyType == UpgradeCurrencyType::VIDEO) return Videos;
    if (item.amount >= 0) return Price;
    return item.count > 0 || item.lobbyId < 0 ? Cards : Lobby;
  }
  // Checked before the upgrades, so an item on loan shows its time even if it has levels.
  if (item.exp > 0) return TimeLeft;
  if (item.upgrades.empty()) return isWorn ? InUse : Use;
  if (item.IsMaxedOut()) return Maxed;
  // With 10 cards needed, 12 give Upgrade and 8 give Cards.
  return item.count >= item.CardsForNext() ? Upgrade : Cards;
}

void CardCell::OnCreate() {
  body->onClick += HandlerOf<>(this, [this] { onClick(); });
  foot->Get<Button>()->onClick += Handler(this, &CardCell::OnFoot);
}

void CardCell::OnFoot() {
  using enum ItemOffer;
  bool isOffer = offer == Price || offer == Videos || offer == Upgrade || offer == Use;
  isOffer ? onOffer(offer) : onClick();
}

void CardCell::Show(EquipmentItemType kind, const EquipmentItemData& item) {
  bool isWorn = IsWorn(kind, item.id);
  offer = OfferOf(item, isWorn);
  // What is for sale shows all its colours.
  bool isForSale = offer == ItemOffer::Price || offer == ItemOffer::Videos;
  ShowLook(kind, item, isWorn, item.state == EuipmentItemStatus::LOCKED && !isForSale);
  ShowOffer(item);
  foot->SetWaiting(OfPlayer<EquipmentDataRoot>().asked.contains({kind, item.id}));
}

void CardCell::ShowWon(EquipmentItemType kind, const EquipmentItemData& item, int cards, bool mayOffer) {
  // Whether it is worn makes no difference here, as only an upgrade may be offered.
  bool isOffered = mayOffer && OfferOf(item, false) == ItemOffer::Upgrade;
  offer = isOffered ? ItemOffer::Upgrade : item.IsMaxedOut() ? ItemOffer::Maxed : ItemOffer::Cards;
  ShowLook(kind, item, false);
  ShowOffer(item);
  body->Get<Image>()->SetCatchesTaps(false);
  foot->Get<TapArea>()->SetCatchesTaps(isOffered);
  foot->SetWaiting(OfPlayer<EquipmentDataRoot>().asked.contains({kind, item.id}));
  // Has to follow ShowLook, which hides this mark.
  won->SetShown(cards > 0);
  textWon->Set("x" + std::to_string(cards));
}

// The item is a copy, so it can be stripped freely. Unlocked, without levels or time, it leaves
// OfferOf just Use or InUse.
void CardCell::ShowFree(EquipmentItemType kind, EquipmentItemData item, bool isChosen) {
  item.state = EuipmentItemStatus::FREE;
  item.upgrades.clear();
  item.exp = 0;
  offer = OfferOf(item, isChosen);
  ShowLook(kind, item, isChosen);
  ShowOffer(item);
}

void CardCell::ShowLook(EquipmentItemType kind, const EquipmentItemData& item, bool isWorn, bool isLocked) {
  imageCard->SetArt("ui/face-" + (isLocked ? "locked" : item.Rarity()));
  cardPreview->Show(kind, item.id);
  cardPreview->Get<Fader>()->SetOpacity(isLocked ? 0.68f : 1);
  textName->Set(ConfiguredWords(item.title));
  textName->Object().SetShown(!item.title.empty());  // the free faces have no names
  mLock->SetShown(isLocked);
  objInUse->SetShown(isWorn);
  won->Hide();
  mLevelNumber->SetShown(item.state != EuipmentItemStatus::LOCKED && !item.upgrades.empty());
  // Levels count from 0, so level 0 reads "1".
  textCardLevel->Set(std::to_string(item.level + 1));
  bool canGrow = offer == ItemOffer::Upgrade;
  halo->Object().SetShown(isWorn || canGrow);
  halo->SetTint(isWorn ? Color::Hex(0xFFF2A6) : Color::Hex(0xB9FF8A));
}

void CardCell::ShowOffer(const EquipmentItemData& item) {
  using enum ItemOffer;
  bool isButton = offer == Upgrade || offer == Use, isBar = offer == Cards;
  mLevelProgress->Object().SetShown(isBar);
  foot->Object().SetShown(!isBar);
  // The bar takes the place of the foot, so the rest needs no setting.
  if (isBar) return mLevelProgress->Show(item);
  plate->Object().SetShown(isButton);
  plate->SetArt(offer == Upgrade ? "ui/button-go" : "ui/button-calm");
  mark->Object().SetShown(offer == Upgrade || offer == Lobby);
  mark->SetArt(offer == Upgrade ? "icons/up" : "icons/unlock");
  label->Show(offer, item, isButton);
}

void CardCell::Celebrate() {
  sparkles->Restart();
  PunchScale(*mLevelNumber, 0.6f, 0.6, 3);
  PunchScale(cardPreview->Object(), 0.25f, 0.6, 3);
}
