/*
 * Turns the server's answer for an opened chest into a reveal. RevealChest has RevealOf describe
 * it, books the money under a name that the reveal carries, brings the item cards up to date, and
 * only then shows it.
 */
#include "chests/OpenedChest.h"

#include "app/OfPlayer.h"
#include "app/SceneTransition.h"
#include "chests/ChestLook.h"
#include "items/EquipmentDataRoot.h"
#include "items/ItemRequests.h"

void UpadteInventoryCards(const OpenChestResponse& opened) {
  if (opened.CA.empty()) return;
  for (auto& card : opened.CA)
    if (card.RC == CardRewardCategory::Card) OfPlayer<EquipmentDataRoot>().UpdateData(card);
  ItemRequests::Instance()->onItems();
  // The answer may have been on its way for long, and say what the player had then.
  ItemRequests::Instance()->GetUserInventory();
}

ChestReveal RevealOf(const OpenChestResponse& opened) {
  ChestReveal reveal{.won = MoneyOf(opened.CUR),
                     .chest = ChestLook(opened.CHT),
                     .title = ChestName(opened.CHT),
                     .opened = opened,
                     .isEnergyDiscarded = opened.CUR.discardEnergies};
  if (opened.sold.empty()) return reveal;
  // A chest that was sold goes by what it was sold as, which replaces the look and title taken
  // from CHT.
  reveal.chest = ChestLook(opened.sold);
  reveal.title = ChestName(opened.sold);
  return reveal;
}

bool IsRoomForReveal() {
  return SceneTransition::Instance()->IsSceneReady() && (IsIn(EScene::Menu) || IsIn(EScene::Map));
}

void RevealChest(const OpenChestResponse& opened, HandlerOf<> then) {
  ChestReveal reveal = RevealOf(opened);
  // The count of cards is part of the name, so a second answer for the same chest with another
  // count is held apart from the first.
  reveal.held =
      "chest " + opened.CID + " " + std::to_string(opened.CA.size());  // its mystery card may follow
  reveal.then = std::move(then);
  Money booked = reveal.won;
  // Only the booking leaves them out: reveal.won keeps the discarded energies for display.
  if (reveal.isEnergyDiscarded) booked.energies = 0;
  if (booked != Money()) Of<Purse>().BookAndHold(reveal.held, booked);
  UpadteInventoryCards(opened);
  reveal.Show();
}
