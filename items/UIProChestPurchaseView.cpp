/*
 * Shows one item in a popup and lets the player use it, buy it or upgrade it. Open notes the
 * item's kind and id, then Show looks the item up and passes it to three drawing steps and last to
 * the listeners of onItem. A tapped button goes through Take to ItemRequests, whose onItems event
 * leads back to Show, so the handlers don't patch single labels themselves. The popup closes by
 * itself when the screen changes or when the reveal of a chest ends.
 */
#include "items/UIProChestPurchaseView.h"

#include <algorithm>

#include "app/ConfiguredWords.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "engine/motion/SpringIn.h"
#include "engine/template/Templates.h"
#include "items/DiceStatsPopUp.h"
#include "items/EquipmentDataRoot.h"
#include "items/ItemRequests.h"

COMPONENT(UIProChestPurchaseView);

namespace {

constexpr double kEffectLasts = 3;
constexpr float kNameHeight = 150;
constexpr Color kLight[] = {Color::Hex(0x8FD0FF), Color::Hex(0xC9A4FF), Color::Hex(0xFFE08A)};  // by rarity

const char* AboutKind(EquipmentItemType kind) {
  // Indexed by the number of the kind, so the texts must stay in the order of the enum, and a new
  // kind needs an entry here too.
  constexpr const char* texts[] = {
      "", "items.frame-text", "items.token-text", "items.board-text", "items.picture-text", ""};
  return texts[int(kind)];
}

}  // namespace

void UIProChestPurchaseView::Open(EquipmentItemType kind, int id) {
  if (TellIfOffline()) return;
  auto view = ScreenFlow::Instance()->ShowPopup<UIProChestPurchaseView>(EPopup::ITEM);
  if (!view) return;
  // Both must be set before Show, which finds the item by them.
  view->kind = kind;
  view->id = id;
  view->Show();
  SpringIn(*view->cardPreview->Object().Parent());
}

void UIProChestPurchaseView::OnCreate() {
  if (!ScreenFlow::Instance()) return;  // a designer looks at it alone
  header->SetHeaderType(HeaderType::Small);
  header->SetTopHudSmall(SmallVisibilityType::Bricks);
  btnBack->onClick += Handler(Get<PopupLinker>(), &PopupLinker::PopupClose);
  Btn_PlayAnim->onClick += Handler(this, &UIProChestPurchaseView::BtnAct_PlayVfx);
  Btn_DiceStats->onClick += Handler(this, &UIProChestPurchaseView::Open_DiceStats);
  btnEquip->Get<Button>()->onClick += {this, [this] { Take(ItemOffer::Use, *btnEquip); }};
  btnOffer->Get<Button>()->onClick += {this, [this] {
                                         // The offer is worked out at the tap, from the item as it
                                         // stands then, not as it was when the button was drawn.
                                         auto item = OfPlayer<EquipmentDataRoot>().GetEquipmentOnId(kind, id);
                                         Take(CardCell::OfferOf(*item, false), *btnOffer);
                                       }};
  auto requests = ItemRequests::Instance();
  requests->onItems += Handler(this, &UIProChestPurchaseView::Show);
  requests->onUpgraded += Handler(this, &UIProChestPurchaseView::OnUpgraded);
  ScreenFlow::Instance()->onChangeScreenEvent += Handler(this, &UIProChestPurchaseView::OnScreen);
}

// A chest that was bought here takes the player back to all their items.
void UIProChestPurchaseView::OnFrame() {
  bool isRevealing = ScreenFlow::Instance() && ScreenFlow::Instance()->Find(EPopup::CHEST_REVEAL);
  // The exchange stores the new value and returns that of the frame before, so this holds just on
  // the frame where the reveal has gone: true before, false now.
  if (std::exchange(wasRevealing, isRevealing) && !isRevealing) Get<PopupLinker>()->PopupClose();
}

// As large as there is room between its name and all that is said of it.
void UIProChestPurchaseView::OnLateFrame() {
  float room = stage->Size().y - kNameHeight;
  // With a stage 950 high the room is 800, and a thing of 1000 is scaled to 0.8. With a room of
  // 500 it would be 0.5, which is raised to 0.7, so on a low stage it may need more than the room.
  thing->SetScale(std::clamp(room / thing->Size().y, 0.7f, 1.25f));
}

void UIProChestPurchaseView::OnScreen(int) {
  Get<PopupLinker>()->PopupClose();
}

void UIProChestPurchaseView::Show() {
  auto item = OfPlayer<EquipmentDataRoot>().GetEquipmentOnId(kind, id);
  // An unknown item leaves the popup as it was, and onItem isn't raised either.
  if (!item) return;
  ShowWhatItIs(*item);
  ShowWayToMore(*item);
  ShowButtons(*item);
  onItem(*item);
}

void UIProChestPurchaseView::ShowWhatItIs(const EquipmentItemData& item) {
  bool isLocked = item.state == EuipmentItemStatus::LOCKED, isDice = kind == EquipmentItemType::DICE;
  headerText->Set(ConfiguredWords(item.title));
  // While the effect plays, its end is still due as a delayed call. A redraw in that time leaves
  // the preview alone, so that an answer coming in doesn't disturb the effect.
  if (!IsCallDue(&UIProChestPurchaseView::SetOffVFX)) cardPreview->Show(kind, id);
  podium->SetArt("items/podium-" + item.Rarity());
  rays->SetTint(kLight[int(item.card)]);
  textRarity->SetTerm("card." + item.Rarity());
  mLevelNumber->SetShown(!isLocked && !item.upgrades.empty());
  // Levels count from 0 in the data and from 1 on the screen: level 0 reads "1".
  textCardLevel->Set(std::to_string(item.level + 1));
  timeLeft->Object().SetShown(item.exp > 0);
  if (item.exp > 0) timeLeft->Show(ItemOffer::TimeLeft, item, true);
  Btn_PlayAnim->Object().SetShown(item.isVfx == 1 && item.state != EuipmentItemStatus::FREE);
  Btn_DiceStats->Object().SetShown(isDice);
  powers->Object().SetShown(isDice);
  powers->Show(item);
  about->SetShown(!isDice);
  // A text of the item's own goes before the general one for its kind. Dice show their powers in
  // this place instead.
  if (!isDice) aboutText->Set(ConfiguredWords(item.info.empty() ? AboutKind(kind) : item.info));
}

// Its cards, as long as it needs some, and where the first ones are won.
void UIProChestPurchaseView::ShowWayToMore(const EquipmentItemData& item) {
  int needed = item.CardsForNext();
  // Here the offer is asked for as if the item weren't worn. If it is the lobby, the place where
  // the item is unlocked takes the place of the words about cards.
  bool isHidden = CardCell::OfferOf(item, false) == ItemOffer::Lobby;
  mLevelProgress->Object().SetShown(needed > 0);
  mLevelProgress->Show(item);
  bool isLocked = item.state == EuipmentItemStatus::LOCKED;
  aboutCards->Object().SetShown(needed > 0 && !isHidden);
  // The order matters: an item with time left is called lent even if it is locked as well.
  aboutCards->SetTerm(item.exp > 0 ? "items.lent" : isLocked ? "items.collect" : "items.raise");
  unlocks->SetShown(isHidden);
  if (isHidden) unlocksAt->Show(ItemOffer::Lobby, item, true);
}

void UIProChestPurchaseView::ShowButtons(const EquipmentItemData& item) {
  using enum ItemOffer;
  bool isLocked = item.state == EuipmentItemStatus::LOCKED, isWorn = CardCell::IsWorn(kind, id);
  auto offer = CardCell::OfferOf(item, isWorn);
  bool isOffered = offer == Price || offer == Videos || offer == Upgrade;
  bool isAsked = OfPlayer<EquipmentDataRoot>().asked.contains({kind, id});
  btnEquip->Object().SetShown(!isLocked && !isWorn);
  // The set of open requests knows the item but not the button, so tapped decides which of the two
  // waits.
  btnEquip->SetWaiting(isAsked && tapped == btnEquip);
  inUse->SetShown(isWorn);
  btnOffer->Object().SetShown(isOffered);
  btnOffer->SetWaiting(isAsked && tapped == btnOffer);
  offerWord->SetTerm(offer == Upgrade ? "items.upgrade" : offer == Videos ? "450" : "items.buy");
  if (isOffered) price->Show(offer, item, true);
  // The whole row goes only when a locked item has nothing to offer. A locked one with a price
  // keeps it, with the equip button hidden.
  buttons->SetShown(!isLocked || isOffered);
}

void UIProChestPurchaseView::Take(ItemOffer offer, WaitingButton& by) {
  // Noted before the request goes out, so that a redraw it sets off already finds the right
  // button.
  tapped = &by;
  ItemRequests::Instance()->TakeOffer(offer, kind, id);
}

void UIProChestPurchaseView::BtnAct_PlayVfx() {
  cardPreview->SetVFX(true);
  PunchScale(cardPreview->Object(), 0.3f, 0.7, 3);
  // Unusable until SetOffVFX, so that more taps can't start the effect again and queue a second
  // end for it.
  Btn_PlayAnim->SetUsable(false);
  CallLater(kEffectLasts, &UIProChestPurchaseView::SetOffVFX);
}

void UIProChestPurchaseView::SetOffVFX() {
  cardPreview->SetVFX(false);
  Btn_PlayAnim->SetUsable(true);
}

void UIProChestPurchaseView::Open_DiceStats() {
  DiceStatsPopUp::Show(*OfPlayer<EquipmentDataRoot>().GetEquipmentOnId(kind, id));
}

void UIProChestPurchaseView::OnUpgraded(EquipmentItemType of, int which) {
  // The event tells of upgrades to other items too, and these mustn't set off the sparkles here.
  if (of != kind || which != id) return;
  sparkles->Restart();
  PunchScale(*mLevelNumber, 0.7f, 0.7, 3);
  PunchScale(cardPreview->Object(), 0.4f, 0.7, 3);
}
