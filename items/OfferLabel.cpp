/*
 * Turns an offer and its item into an icon, a text and a colour. Show resets style and tint, then
 * each case fills the label through Put, directly or by way of ShowPrice. Only the time left goes
 * on changing afterwards, written anew each frame from the moment stored in `ends`.
 */
#include "items/OfferLabel.h"

#include <algorithm>

#include "app/AbbrevationUtility.h"
#include "app/GameConfig.h"
#include "app/NumberText.h"
#include "app/Price.h"
#include "app/TimerUtility.h"
#include "engine/Engine.h"
#include "engine/template/Templates.h"
#include "items/ItemRecords.h"

COMPONENT(OfferLabel);

// Only what is round is abbreviated: 2,500, but 5K.
static std::string Amount(int amount) {
  return amount % 1000 == 0 ? AbbrevationUtility::AbbreviateNumberForSpinWheel(amount) : NumberText(amount);
}

// The bet from which on an item's cards are won.
static std::string LobbyOf(const EquipmentItemData& item) {
  auto& classic = TheConfig().classicLobbies;
  if (!classic || !classic->PUBLIC.CLASSIC) return "";
  auto& lobbies = *classic->PUBLIC.CLASSIC;
  // A place outside the list, such as -1, leaves the text empty beside the coin.
  if (item.lobbyId < 0 || item.lobbyId >= int(lobbies.size())) return "";
  return Amount(lobbies[size_t(item.lobbyId)].betCoins) + "+";
}

void OfferLabel::Show(ItemOffer shown, const EquipmentItemData& item, bool onButton) {
  offer = shown;
  isOnButton = onButton;
  textOffer->SetStyle(isOnButton ? "button" : "brown-header");
  // An earlier price may have left its tint, and the other offers set none.
  textOffer->SetTint({});
  using enum ItemOffer;
  switch (offer) {
    case Cards:
      return Put("", "");
    case Lobby:
      return Put("icons/coin", LobbyOf(item));
    case Price:
      return ShowPrice(int(item.currencyType), item.amount);
    case Videos:
      return Put("icons/video", Fill("{0}/{1}", item.count, item.maxAmount));
    case Upgrade: {
      // Needs an item with upgrades, as GetNextUpgrade gives null without them.
      const UpgradeCard& price = item.GetNextUpgrade()->upgradeCurrency;
      return ShowPrice(int(price.currencyType), price.amount);
    }
    case Maxed:
      // Put comes first, since it would empty the text that the term sets.
      Put("", "");
      return textOffer->SetTerm("card.maxed");
    case TimeLeft:
      Put("icons/clock", "");
      // `exp` is a span, so it is turned into a fixed end: 90,000 ms end 90 seconds from now.
      ends = TheLoop().Now() + double(item.exp) / 1000;
      return ShowTimeLeft();
    case Use:
      Put("", "");
      return textOffer->SetTerm("card.use");
    case InUse:
      Put("", "");
      return textOffer->SetTerm("card.in-use");
  }
}

void OfferLabel::Put(const std::string& art, const std::string& text) {
  icon->Object().SetShown(!art.empty());
  if (!art.empty()) icon->SetArt(art);
  textOffer->Set(text);
}

void OfferLabel::ShowPrice(int currency, int amount) {
  // A number that is no currency counts as coins.
  auto kind = CurrencyFromNumber(currency).value_or(GACHA::CurrencyType::COIN);
  Put(ArtOf(kind), Amount(amount));
  textOffer->SetTint(PriceTint(Money::Of(kind, amount), isOnButton));
}

void OfferLabel::ShowTimeLeft() {
  // Nearly a second is added before the fraction is cut, so 0.4 seconds left still show as 1, and
  // a time past the end as 0.
  textOffer->Set(
      TimerUtility::GetFormattedTimeForIapEvent(int64_t(std::max(0.0, ends - TheLoop().Now() + 0.999))));
}

void OfferLabel::OnFrame() {
  if (offer == ItemOffer::TimeLeft) ShowTimeLeft();
}
