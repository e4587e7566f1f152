/*
 * Holds the table of prompts, with a condition for each and the ways its buttons lead. A prompt is
 * due when its day of rest is over and its condition holds; the moment it was last shown is kept
 * in the protected preferences under its state's name. The conditions read the player's profile,
 * city, raids and lobbies, and those that need a bank or a lobby's bet say no while it isn't
 * known. The table's order decides which of several due prompts comes first.
 */
#include "home/FeaturePrompts.h"

#include "app/OfPlayer.h"
#include "app/SceneTransition.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "base/DateTime.h"
#include "base/Milliseconds.h"
#include "city/City.h"
#include "city/MapAPIController.h"
#include "city/MapDownloadController.h"
#include "city/raid/RaidRequests.h"
#include "city/raid/Raids.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "home/MainMenuScreen.h"
#include "lobby/LobbieConfigManager.h"
#include "menu/CurrencyWays.h"
#include "net/PlayerProfile.h"

namespace {

using Milliseconds::kDay;
constexpr int kMatchesBeforeRepair = 5, kWorthCollecting = 51;  // per cent

Preferences& Store() {
  return Of<Device>().Protected();
}

// Moments are kept in milliseconds; one that can't be read is long ago.
bool IsADayAgo(const std::string& key) {
  // The distance counts in both directions, so a stored moment that lies in the future, after the
  // clock was set back, holds a prompt up for a day at most.
  return std::abs(TheLoop().UtcMilliseconds() - Store().GetLong(key)) >= kDay;
}

// --- What the conditions ask ---

const BankData* Bank() {
  // A bank that is known but not built counts as none, so callers need just the one check for
  // null.
  auto& bank = OfPlayer<PlayersCity>().bankData;
  return bank && bank->isBuilt ? &*bank : nullptr;
}

// Whether the player can pay the first match, and how near they are to it. Nothing is due before the lobbies
// are known.
enum class Coins { Unknown, TooFew, JustEnough, Enough };
Coins CoinsForAMatch() {
  auto lobbies = LobbieConfigManager::CurrentLobbies().PUBLIC.CLASSIC;
  if (!lobbies || lobbies->empty()) return Coins::Unknown;
  // The first lobby's bet is the measure. At a bet of 100, 99 coins are TooFew, 100 JustEnough and
  // 101 Enough.
  int64_t bet = lobbies->front().betCoins;
  return ThePlayer().coins < bet    ? Coins::TooFew
         : ThePlayer().coins == bet ? Coins::JustEnough
                                    : Coins::Enough;
}
bool IsShortOfCoins() {
  Coins coins = CoinsForAMatch();
  // Exactly enough counts as short too, since one lost bet would leave nothing. Unknown is not
  // short.
  return coins == Coins::TooFew || coins == Coins::JustEnough;
}
bool LacksCoins() {
  return CoinsForAMatch() == Coins::TooFew;
}
bool HasEnergy() {
  return ThePlayer().energies > 0;
}

// The lobbies count the day's matches.
bool HasPlayedEnoughToday() {
  std::string today = DateTime::Local(TheLoop().UtcMilliseconds()).Shown("yyyy-MM-dd");
  // Asking has an effect: the first call on a new local day drops the count of the day before.
  if (Store().GetText("PreviousDay") != today) {
    Store().Set("PreviousDay", today);
    Store().Delete("PerDayMatchesCount");
  }
  return Store().GetInt("PerDayMatchesCount") >= kMatchesBeforeRepair;
}

bool IsBankFull() {
  auto bank = Bank();
  // Without the check of the capacity, an empty bank with a capacity of 0 would count as full.
  // Whatever passes here passes CanCollect as well, so this prompt gets its chance while
  // OUT_OF_COINS_BANK rests.
  return bank && HasEnergy() && IsShortOfCoins() && bank->capacity > 0 && bank->balance >= bank->capacity;
}
bool IsBankDamaged() {
  auto bank = Bank();
  return bank && HasPlayedEnoughToday() && bank->damagePercentage > 0 &&
         ThePlayer().coins >= bank->repairCoin;
}
bool CanCollect() {
  auto bank = Bank();
  // Widened before the multiplication, which could overflow an int. The division rounds down: 510
  // of 1000 gives 51 and is worth it, 509 gives 50 and isn't.
  return bank && HasEnergy() && IsShortOfCoins() && bank->capacity > 0 &&
         int64_t(bank->balance) * 100 / bank->capacity >= kWorthCollecting;
}
bool ComesFromCity() {
  EScene before = SceneTransition::Instance()->PrevScene;
  return before == EScene::Map || before == EScene::Business;
}
// Players who come from the city right now have seen what they can build.
bool CanBuild() {
  if (ComesFromCity()) return false;
  auto business = MapAPIController::Instance()->GetCurOrMaxBusinessUserData();
  if (!business) return false;
  int64_t bricks = 0;
  for (auto& building : business->allBuildingUserData) bricks += building.bricksRequired;
  // Half of what all the buildings of the business still need is enough, rounded down: 3 bricks
  // for 7. A sum of 0 means there is nothing left to build.
  return bricks > 0 && ThePlayer().bricks >= bricks / 2;
}
// The player comes from the city, where their bricks don't suffice for anything more.
bool LacksBricks() {
  auto map = MapAPIController::Instance();
  auto business = map->GetCurOrMaxBusinessUserData();
  // CanBuild refuses players who come from the city and this one asks for them, so the two don't
  // hold together.
  return ComesFromCity() && City::HasBank() && business && !map->areAllBusinessesFinished() &&
         business->GetTotalUpgradebleUnit(ThePlayer().bricks) == 0;
}
bool CanWatchForCoins() {
  return IsShortOfCoins() && CurrencyWays::IsOpen(Options::RewardedVideo, InsufficientCurrencyType::Coins);
}
bool CanRaidForCoins() {
  // Stricter than the other ways to coins: a player with exactly the bet isn't sent raiding.
  return City::HasBank() && HasEnergy() && LacksCoins();
}
bool MayRaidBack() {
  return HasEnergy() && RaidRequests::CheckForLastRaidTime() &&
         !OfPlayer<Raids>().RaidData.data.userRaidLogs.empty();
}
// There is nothing to take back from a last raider whom the police has kept out.
bool MayRevenge() {
  auto& raids = OfPlayer<Raids>().RaidData.data.userRaidLogs;
  // This key is separate from the prompt's own rest, so both have to be a day old. The check for
  // an empty list has to stay before front().
  return HasEnergy() && IsADayAgo("LastRevengeAttempted") && !raids.empty() && raids.front().isRaidWin;
}
// The bank grows with each business.
bool CanGrowBank() {
  return City::HasBank() && !MapAPIController::Instance()->areAllBusinessesFinished();
}
bool HasNoShield() {
  auto bank = Bank();
  // Not the same as !LacksCoins(), which would also hold while the lobbies are unknown.
  bool canPlay = CoinsForAMatch() == Coins::JustEnough || CoinsForAMatch() == Coins::Enough;
  return bank && HasEnergy() && canPlay && bank->currentShield < 1;
}

// --- Where the buttons lead ---

bool GoToBank() {
  return CurrencyWays::Go(Options::BankCollection);
}
// Straight to the building site, but for the last one of all.
bool GoBuilding() {
  // False keeps the popup open, so the player can try again or take the other button.
  if (TellIfOffline()) return false;
  auto& progress = OfPlayer<PlayersCity>().mapUserData;
  // At business 4 of 5 the building scene loads; at 5 of 5, or while the progress is unknown, home
  // opens the city instead.
  if (progress && progress->curBusinessSequence < MapAPIController::Instance()->maxBusinessSequence)
    MapDownloadController::Instance()->LoadBusinessScene();
  else
    MainMenuScreen::Instance()->OpenMetaCityFromPromotionPopup();
  return true;
}
bool GoToRaid() {
  return CurrencyWays::Go(Options::RaidNeighbours);
}
bool PlayLudo() {
  MainMenuScreen::Instance()->OnClickOnline2P();
  return true;
}
bool PlayForFree() {
  MainMenuScreen::Instance()->OnClickComputer();
  return true;
}
bool WatchVideos() {
  return CurrencyWays::Go(Options::RewardedVideo);
}
bool BuyCoins() {
  return CurrencyWays::Buy(InsufficientCurrencyType::Coins);
}
bool HirePolice() {
  if (TellIfOffline()) return false;
  ScreenFlow::Instance()->ShowPopup(EPopup::POLICEHIRE_POPUP);
  return true;
}

// kNone has no go(), and that is what hides a button. kPlay and kPlayForBricks lead to the same
// match but differ in the name that is reported and in whether the player is followed there.
constexpr FeatureWay kNone, kBank{"257", "icons/bank", GoToBank}, kRepair{"445", "icons/spanner", GoToBank},
    kUpgrade{"446", "icons/up", GoBuilding}, kBuild{"447", "icons/city", GoBuilding},
    kRaid{"701", "icons/sword", GoToRaid}, kRevenge{"452", "icons/sword", GoToRaid},
    kWatch{"450", "icons/video", WatchVideos, "tap", false},
    kCoins{"449", "icons/cart", BuyCoins, "tap", false},
    kPolice{"451", "icons/police", HirePolice, "hire_tap"},
    kPlay{"448", "icons/play", PlayLudo, "playludo_tap"},
    kPlayForBricks{"448", "icons/play", PlayLudo, "tap", false},
    kPlayForFree{"448", "icons/play", PlayForFree, "tap", false};

// CheckForOpen walks the rows from the top and stops at the first AtOnce that is due, so the
// AtOnce rows stand before those that wait. A waiting row placed above them would stay gathered
// while another prompt opens. Pointers to the rows are kept by the manager, which is why the table
// has to be static.
constexpr FeaturePrompt kPrompts[] = {
    {PromotionStates::OUT_OF_COINS_BANK, "people/piggy", "435", "436", kBank, kCoins, CanCollect},
    {PromotionStates::OUT_OF_COINS_REWARDED_VIDEOS, "icons/video", "435", "438", kWatch, kCoins,
     CanWatchForCoins},
    {PromotionStates::OUT_OF_COINS_RAID, "places/ship", "435", "437", kRaid, kCoins, CanRaidForCoins},
    // Once the ways to coins have been shown today.
    {PromotionStates::NO_COINS_NO_WORRY, "icons/coin", "431", "432", kPlayForFree, kNone, LacksCoins},
    {PromotionStates::BANK_REPAIR, "icons/spanner", "425", "426", kRepair, kNone, IsBankDamaged},
    {PromotionStates::BUILD_MORE, "icons/brick", "429", "430", kBuild, kNone, CanBuild},
    {PromotionStates::SHIELD_ALERT, "icons/shield", "441", "442", kPolice, kPlay, HasNoShield},
    {PromotionStates::BANK_FULL, "people/piggy", "423", "424", kBank, kNone, IsBankFull,
     FeaturePrompt::AtItsMoment},
    // The city news says this one.
    {PromotionStates::RAID_AWAITS, "", "", "", kNone, kNone, MayRaidBack, FeaturePrompt::AtItsMoment},
    {PromotionStates::OUT_OF_BRICKS, "icons/brick", "433", "486", kPlayForBricks, kNone, LacksBricks,
     FeaturePrompt::AtItsMoment},
    {PromotionStates::BANK_UPGRAGE, "icons/bank", "427", "428", kUpgrade, kNone, CanGrowBank,
     FeaturePrompt::AtItsMoment},
    {PromotionStates::UNLEASH_REVENGE, "icons/sword", "443", "444", kRevenge, kNone, MayRevenge,
     FeaturePrompt::AsksServer},
};

}  // namespace

std::span<const FeaturePrompt> FeaturePrompts() {
  return kPrompts;
}

bool FeaturePrompt::IsDue() const {
  // The rest is checked first, so a resting prompt's condition isn't asked at all, nor does its
  // effect on the stored match count happen.
  return IsADayAgo(NameOf(state)) && isWanted();
}

void FeaturePrompt::Rest() const {
  // The state's name is the key: renaming a state forgets its rest, and the prompt may come again
  // the same day. Choose calls this on showing, whether or not a button is tapped later.
  Store().Set(NameOf(state), TheLoop().UtcMilliseconds());
}
