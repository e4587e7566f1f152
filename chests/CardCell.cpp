/*
 * Fills an item's card from its record and the player's profile. Show first decides the one offer
 * for the foot through IsWorn and OfferOf; ShowLook and ShowOffer then read it from the field, so
 * it must be set before them. ShowWon takes the same way with an offer that can't be tapped. Time
 * left is the one offer that OnFrame keeps refreshing; other changes need another Show.
 */
#include "chests/CardCell.h"

#include <algorithm>

#include "app/AbbrevationUtility.h"
#include "app/AppManager.h"
#include "app/GameConfig.h"
#include "app/TimerUtility.h"
#include "chests/ItemRecords.h"
#include "engine/Engine.h"
#include "engine/template/Templates.h"
#include "net/PlayerProfile.h"
#include "net/Purse.h"

COMPONENT(CardCell);

namespace {

constexpr const char* kRarities[] = {"standard", "rare", "epic"};
// Reds for a price the player can't pay: the first for the bare foot, the second for the upgrade
// button.
constexpr Color kTooDear = Color::Hex(0xE0372F), kTooDearOnButton = Color::Hex(0xFFA094);

Money PriceOf(UpgradeCurrencyType currency, int amount) {
  // Converted by number, so the values of both enums have to agree.
  return Money::Of(GACHA::CurrencyType(currency), amount);
}

// The bet from which on an item's cards are won.
std::string LobbyOf(const EquipmentItemData& item) {
  // Empty when there is no app, no list of lobbies, or the item's lobby lies outside the list.
  auto app = AppManager::Instance();
  auto& classic = app ? TheConfig().classicLobbies : std::optional<ClassicLobbies>();
  if (!classic || !classic->PUBLIC.CLASSIC) return "";
  auto& lobbies = *classic->PUBLIC.CLASSIC;
  if (item.lobbyId < 0 || item.lobbyId >= int(lobbies.size())) return "";
  return AbbrevationUtility::AbbreviateNumFromKWithOneRound(lobbies[size_t(item.lobbyId)].betCoins) + "+";
}

}  // namespace

bool CardCell::IsWorn(EquipmentItemType kind, int id) {
  if (!AppManager::Instance()) return false;
  auto& profile = ThePlayer();
  auto& worn = profile.equippedItem;
  switch (kind) {
    case EquipmentItemType::DICE:
      // A negative id counts as item 0: with diceId -1, dice 0 is the one worn.
      return std::max(0, worn.diceId) == id;
    case EquipmentItemType::FRAME:
      return std::max(0, worn.frameId) == id;
    case EquipmentItemType::TOKEN:
      return std::max(0, worn.tokensId) == id;
    case EquipmentItemType::THEME:
      return std::max(0, worn.themeId) == id;
    case EquipmentItemType::AVATAR:
      // The profile keeps its picture as text, so avatar 7 is worn when that text is "7".
      return profile.ProfileImageData() == std::to_string(id);
    case EquipmentItemType::EMOJI:
      break;
  }
  return false;
}

// The order of the tests decides. A locked item is first a matter of videos, then of a price,
// where an amount of 0 still counts as one, then of cards. An unlocked one shows its time left
// before anything else, and worn or not matters only for items without upgrades.
ItemOffer CardCell::OfferOf(const EquipmentItemData& item, bool isWorn) {
  using enum ItemOffer;
  if (item.state == EuipmentItemStatus::LOCKED) {
    if (item.currencyType == UpgradeCurrencyType::VIDEO) return Videos;
    if (item.amount >= 0) return Price;
    // The lobby is named only while no card has been collected and the item has one; after the
    // first card the progress is shown.
    return item.count > 0 || item.lobbyId < 0 ? Cards : Lobby;
  }
  if (item.exp > 0) return TimeLeft;
  if (item.upgrades.empty()) return isWorn ? InUse : Use;
  if (item.IsMaxedOut()) return Maxed;
  // GetUpgrade can give null, so the test for maxed must come first. If the next level takes 10
  // cards, 9 give Cards and 10 give Upgrade.
  return item.count >= item.GetUpgrade(item.level + 1)->cardRequired ? Upgrade : Cards;
}

void CardCell::OnCreate() {
  body->onClick += HandlerOf<>(this, [this] { onClick(); });
  // Reads the offer at the moment of the tap, so the handler stays right after another Show.
  foot->onClick += HandlerOf<>(this, [this] { onOffer(offer); });
}

void CardCell::Show(EquipmentItemType kind, const EquipmentItemData& item) {
  bool isWorn = IsWorn(kind, item.id);
  offer = OfferOf(item, isWorn);
  ShowLook(kind, item, isWorn);
  ShowOffer(item);
}

void CardCell::ShowWon(EquipmentItemType kind, const EquipmentItemData& item, int cards) {
  // Neither offer can be tapped: Cards hides the foot, and Maxed leaves it unusable.
  offer = item.IsMaxedOut() ? ItemOffer::Maxed : ItemOffer::Cards;
  ShowLook(kind, item, false);
  ShowOffer(item);
  // After ShowLook, which hides this badge.
  won->SetShown(cards > 0);
  textWon->Set("x" + std::to_string(cards));
}

void CardCell::ShowLook(EquipmentItemType kind, const EquipmentItemData& item, bool isWorn) {
  bool isLocked = item.state == EuipmentItemStatus::LOCKED;
  // Clamped, so a rarity outside 0 to 2 takes the nearest name and stays within the array.
  const char* rarity = kRarities[std::clamp(item.card, 0, 2)];
  imageCard->SetArt(std::string("ui/face-") + (isLocked ? "locked" : rarity));
  cardIcon->SetArt(std::string("icons/card-") + rarity);
  cardPreview->Show(kind, item.id);
  cardPreview->Get<Fader>()->SetOpacity(isLocked ? 0.68f : 1);
  if (!item.title.empty()) textName->SetTerm(item.title);
  textName->Object().SetShown(!item.title.empty());  // the free faces have no names
  mLock->SetShown(isLocked);
  objInUse->SetShown(isWorn);
  won->Hide();
  mLevelNumber->SetShown(!isLocked && !item.upgrades.empty());
  // Levels count from 0 in the record and from 1 on the card.
  textCardLevel->Set(std::to_string(item.level + 1));
  bool canGrow = offer == ItemOffer::Upgrade;
  halo->Object().SetShown(isWorn || canGrow);
  // An item both worn and ready to grow takes the colour of the worn one.
  halo->SetTint(isWorn ? Color::Hex(0xFFF2A6) : Color::Hex(0xB9FF8A));
}

void CardCell::ShowOffer(const EquipmentItemData& item) {
  using enum ItemOffer;
  bool isButton = offer == Upgrade || offer == Use, isBar = offer == Cards;
  mLevelProgress->SetShown(isBar);
  foot->Object().SetShown(!isBar);
  foot->SetUsable(isButton || offer == Price || offer == Videos);
  plate->Object().SetShown(isButton);
  plate->SetArt(offer == Upgrade ? "ui/button-go" : "ui/button-calm");
  textOffer->SetStyle(isButton ? "button" : "brown-header");
  // Clears the red that an earlier price may have left, since a card is filled again and again.
  textOffer->SetTint({});

  // An empty name hides its picture: mark stands for the first name, icon for the second.
  auto pictures = [this](const std::string& before, const std::string& own) {
    mark->Object().SetShown(!before.empty());
    icon->Object().SetShown(!own.empty());
    if (!before.empty()) mark->SetArt(before);
    if (!own.empty()) icon->SetArt(own);
  };
  auto price = [&](const std::string& before, UpgradeCurrencyType currency, int amount) {
    pictures(before, ArtOf(GACHA::CurrencyType(currency)));
    textOffer->Set(AbbrevationUtility::AbbreviateNumFromKWithOneRound(amount));
    // A price that is too dear only changes colour. The foot stays usable, so the tap still
    // reaches onOffer.
    if (!Of<Purse>().CanPay(PriceOf(currency, amount)))
      textOffer->SetTint(isButton ? kTooDearOnButton : kTooDear);
  };
  // Offers that set no pictures below must not keep those of the offer before.
  pictures("", "");
  const EquipmentUpgrade* next = item.GetUpgrade(item.level + 1);
  bool isLocked = item.state == EuipmentItemStatus::LOCKED;
  switch (offer) {
    case Cards:
      // A locked item, or one without a next level, is measured against its own requirement,
      // otherwise against that of the next upgrade.
      return ShowCards(item.count, isLocked || !next ? item.cardRequired : next->cardRequired);
    case Lobby:
      pictures("icons/unlock", "icons/coin");
      return textOffer->Set(LobbyOf(item));
    case Price:
      return price("", item.currencyType, item.amount);
    case Videos:
      pictures("", "icons/video");
      // With a negative maxAmount and an amount of 5 this reads "0/5"; otherwise a count of 2 and
      // a maxAmount of 5 read "2/5".
      return textOffer->Set(item.maxAmount < 0 ? "0/" + std::to_string(item.amount)
                                               : Fill("{0}/{1}", item.count, item.maxAmount));
    case Upgrade:
      // next isn't null here, since OfferOf chooses Upgrade only after reading that same level.
      return price("icons/up", next->upgradeCurrency.currencyType, next->upgradeCurrency.amount);
    case Maxed:
      return textOffer->SetTerm("card.maxed");
    case TimeLeft:
      pictures("", "icons/clock");
      // exp is what remains in milliseconds: 90000 ends 90 seconds from now. Fixing the end on the
      // loop's clock lets each frame work out the rest anew.
      ends = TheLoop().Now() + double(item.exp) / 1000;
      return ShowTimeLeft();
    case Use:
      return textOffer->SetTerm("card.use");
    case InUse:
      return textOffer->SetTerm("card.in-use");
  }
}

void CardCell::ShowCards(int count, int needed) {
  bool isFull = count >= needed;
  filling->SetArt(isFull ? "ui/bar-go" : "ui/bar-calm");
  // 3 of 10 cards fill 0.3 of the bar. More than needed stops at 1 while the text still says
  // "12/10", and a need of 0 counts as full without a division.
  filling->SetFill(needed > 0 ? std::min(1.f, float(count) / float(needed)) : 1);
  filling->Object().SetShown(count > 0);
  textCardCount->Set(Fill("{0}/{1}", count, needed));
}

void CardCell::ShowTimeLeft() {
  // Nearly a second is added before the fraction is cut off, so 4.2 seconds left show as 5. Once
  // the time is over it stays at 0.
  textOffer->Set(
      TimerUtility::GetFormattedTimeForIapEvent(int64_t(std::max(0.0, ends - TheLoop().Now() + 0.999))));
}

void CardCell::OnFrame() {
  if (offer == ItemOffer::TimeLeft) ShowTimeLeft();
}
