/*
 * Turns the answer to an opened chest into analytics events. TellOfGift logs the opening and hands
 * over to TellOfCards, which sends each card to the helper for its kind; TellOfMysteryCard does
 * the same for the card revealed by a video, under its own prefix. The event texts are put
 * together from the chest's type, the item and the amounts, so a change to their form changes what
 * is reported.
 */
#include "chests/ChestAnalytics.h"

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/ChestRewards.h"

namespace {

using enum ANALYTIC_EVENTS;
using Tell = FirebaseAnalyticEvents;

std::string TypeOf(const OpenChestResponse& opened) {
  return NameOf(ChestType(opened.CHT));
}

// "DICE_Rare_4"
std::string ItemIn(const CardData& card) {
  return fmt::format("{}_{}_{}", NameOf(card.INT), NameOf(card.CT), card.IID);
}

void TellOfMoney(GACHA::CurrencyType currency, int64_t amount, const std::string& from) {
  // Amounts are told as ranges, not as exact numbers. Gems have a scale of their own; what else
  // comes here uses that of coins.
  bool isGems = currency == GACHA::CurrencyType::GEMS;
  Tell::LogEvent(
      EarnedEventOf(currency),
      from + "_" + (isGems ? Tell::GameEconomyGemsRange(amount) : Tell::GameEconomyCoinRange(amount)));
}

void TellOfItem(const CardData& card, const std::string& chest) {
  // A new item logs this and then one of the events below as well.
  if (card.isNew) Tell::LogEvent(gacha_chest, fmt::format("unlocked_{}_level_{}", ItemIn(card), card.L));
  // Without money in exchange, or with less than 1 of it, the cards are told with their number.
  // Otherwise a repeat is logged without the number, and the money follows as an event of its own.
  if (!card.CU || card.CU->A < 1)
    return Tell::LogEvent(gacha_chest, fmt::format("cards_{}_{}_{}", chest, ItemIn(card), card.CR));
  Tell::LogEvent(gacha_chest, fmt::format("repeat_cards_{}_{}", chest, ItemIn(card)));
  TellOfMoney(card.CU->CUT, card.CU->A, "chest_" + chest);
}

}  // namespace

void ChestAnalytics::TellOfCards(const OpenChestResponse& opened) {
  std::string chest = TypeOf(opened);
  for (auto& card : opened.CA) {
    // Its content is told by TellOfMysteryCard; counting it here too would tell it twice.
    if (card.RC == CardRewardCategory::MysteryCard) continue;
    // Energy falls through all the branches and logs nothing.
    if (card.IT == CardItemType::Inventory)
      TellOfItem(card, chest);
    else if (card.IT == CardItemType::Bricks)
      Tell::LogEvent(bricks_earned, "chest_" + chest);
    else if (card.IT != CardItemType::Energy)
      TellOfMoney(GACHA::CurrencyType(card.IT), card.A, "chest_" + chest);
  }
}

void ChestAnalytics::TellOfGift(const OpenChestResponse& opened) {
  // These three types go by other names in the opening event only: a Silver chest logs
  // "chest_open_Master", while its cards still carry the name from TypeOf.
  std::string kind = opened.CHT == int(ChestType::Bronze)   ? "Pro"
                     : opened.CHT == int(ChestType::Silver) ? "Master"
                     : opened.CHT == int(ChestType::Gold)   ? "Supreme"
                                                            : TypeOf(opened);
  Tell::LogEvent(gacha_chest, "chest_open_" + kind);
  TellOfCards(opened);
}

void ChestAnalytics::TellOfMysteryCard(const OpenChestResponse& found) {
  if (found.CA.empty()) return;
  // Only the first card is told. Bricks carry their amount here, unlike in TellOfCards.
  auto& card = found.CA.front();
  std::string from = "extra_item_" + TypeOf(found);
  if (card.IT == CardItemType::Inventory)
    Tell::LogEvent(gacha_chest, fmt::format("{}_{}_{}", from, ItemIn(card), card.CR));
  else if (card.IT == CardItemType::Bricks)
    Tell::LogEvent(bricks_earned, fmt::format("{}_{}", from, card.A));
  else if (card.IT != CardItemType::Energy)
    TellOfMoney(GACHA::CurrencyType(card.IT), card.A, from);
}
