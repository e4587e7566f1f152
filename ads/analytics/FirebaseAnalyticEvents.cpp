/*
 * Turns what players do into short keys and hands them to the analytics service. The economy
 * methods start from the name of the source and append the bank's level and a rough range of the
 * amount, depending on the event; then they pass the key on with the exact amount through
 * LogEvent. The level comes from ReportedBank, where 0 means that there is no bank yet, and most
 * economy keys then leave that part out.
 */
#include "ads/analytics/FirebaseAnalyticEvents.h"

#include <fmt/format.h>

#include <iterator>

#include "app/OfPlayer.h"
#include "engine/Device.h"
#include "net/Purse.h"
#include "phone/AnalyticsService.h"

namespace {

using enum ANALYTIC_EVENTS;

// The service's own name for what it can add up.
constexpr const char* kAmount = "value";

// The upper limit is inclusive; the lower one is implied by the entry before. A table must
// therefore be sorted by upTo, and its names must be kept in step by hand.
struct Range {
  int64_t upTo;
  const char* name;
};
// Zero has an entry of its own, so "0-500" in fact holds 1 to 500. A negative amount would also be
// reported as "0".
constexpr Range kCoinRanges[] = {{0, "0"},
                                 {500, "0-500"},
                                 {1'500, "501-1500"},
                                 {5'000, "1501-5000"},
                                 {15'000, "5001-15000"},
                                 {45'000, "15001-45000"},
                                 {90'000, "45001-90000"},
                                 {150'000, "90001-150000"},
                                 {300'000, "150001-300000"},
                                 {600'000, "300001-600000"},
                                 {1'000'000, "600001-1000000"},
                                 {2'000'000, "1000001-2000000"}};
constexpr Range kGemRanges[] = {{0, "0"},
                                {2, "0-2"},
                                {5, "3-5"},
                                {10, "6-10"},
                                {20, "11-20"},
                                {50, "21-50"},
                                {100, "51-100"},
                                {500, "101-500"},
                                {1'500, "501-1500"},
                                {3'000, "1501-3000"},
                                {5'000, "3001-5000"},
                                {10'000, "5001-10000"},
                                {30'000, "10001-30000"}};

template <size_t N>
std::string RangeOf(int64_t amount, const Range (&ranges)[N]) {
  // The first limit that isn't exceeded wins: 1500 coins are "501-1500", 1501 are "1501-5000".
  for (auto& range : ranges)
    if (amount <= range.upTo) return range.name;
  // Above the last limit the range is open: "2000001+" for coins, "30001+" for gems.
  return fmt::format("{}+", std::end(ranges)[-1].upTo + 1);
}

// By InsufficientCurrencyType and by Options.
constexpr const char* kCurrencies[] = {"coins", "gems", "energy", "bricks"};
// In the order of Options, whose number is the index; a new option needs its word here at the same
// position.
constexpr const char* kOffers[] = {"dailygoal", "starmilestone", "rv", "ludo", "bank", "raid", "buy"};

}  // namespace

void FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS event, const Value& value,
                                      const std::string& parameter) {
  const std::string& name = NameOf(event);
  Of<AnalyticsService>().LogEvent(name, {{parameter.empty() ? name : parameter, value.key}});
}

void FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS event, const Value& value, int64_t amount) {
  // The key goes under the event's own name and the amount beside it as a number, so the exact sum
  // is kept although the key tells only a range.
  Of<AnalyticsService>().LogEvent(NameOf(event), {{NameOf(event), value.key}, {kAmount, amount}});
}

void FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS event, InsufficientCurrencyType missing,
                                      Options offer) {
  // Neither index is checked. Number 1 of the currencies with number 2 of the offers gives
  // "out_of_gems_tap_rv".
  LogEvent(event, fmt::format("out_of_{}_tap_{}", kCurrencies[int(missing)], kOffers[int(offer)]));
}

void FirebaseAnalyticEvents::LogEventWithBank(ANALYTIC_EVENTS event, const std::string& key) {
  // The level is appended even when it is 0, unlike in the economy keys: "raid_tap_0" before there
  // is a bank.
  LogEvent(event, fmt::format("{}_{}", key, OfPlayer<ReportedBank>().level));
}

void FirebaseAnalyticEvents::GameEconomyTrackingEvent(ANALYTIC_EVENTS event, GameEconomyKeyEvents source,
                                                      int64_t amount) {
  std::string key = NameOf(source);
  int bank = OfPlayer<ReportedBank>().level;
  // Without a bank a coin event matches none of the branches and keeps the bare name of the
  // source, even for free_coins.
  if ((event == coins_earned || event == coins_spend) && bank > 0) {
    // Free coins also carry the stored count and the exact amount, ahead of the usual ending:
    // count 2, 500 coins and bank 3 give "free_coins_2_500_b3_0-500".
    if (source == GameEconomyKeyEvents::free_coins)
      key += fmt::format("_{}_{}", Of<Device>().Protected().GetInt("freeRewardCollect_Count"), amount);
    key += fmt::format("_b{}_{}", bank, GameEconomyCoinRange(amount));
  } else if (event == gems_earned || event == gems_spend) {
    // Gems never mention the bank: 12 of them from daily_goals give "daily_goals_11-20".
    key += "_" + GameEconomyGemsRange(amount);
  } else if (event == bricks_earned && bank > 0) {
    key += fmt::format("_b{}", bank);
  }
  LogEvent(event, key, amount);
}

void FirebaseAnalyticEvents::GameEconomyTrackingEvent(ANALYTIC_EVENTS event, const std::string& source,
                                                      int64_t amount) {
  int bank = OfPlayer<ReportedBank>().level;
  LogEvent(event, bank > 0 ? fmt::format("{}_b{}", source, bank) : source, amount);
}

void FirebaseAnalyticEvents::GameEconomyTrackingEvent(GameEconomyKeyEvents source, const Money& earned) {
  using enum GACHA::CurrencyType;
  // Each currency becomes an event of its own, and those with nothing earned send none: 100 coins
  // and 2 gems make two events.
  for (auto currency : {COIN, GEMS, ENERGY})
    if (earned[currency] > 0) GameEconomyTrackingEvent(EarnedEventOf(currency), source, earned[currency]);
}

void FirebaseAnalyticEvents::KillChestLogEvent(ANALYTIC_EVENTS event, GameEconomyKeyEvents source,
                                               int64_t amount, int rewards) {
  std::string key = NameOf(source);
  int bank = OfPlayer<ReportedBank>().level;
  // At most one of the three conditions holds. With 3 rewards, energy from kill_chest gives
  // "kill_chest_3", 10 gems give "kill_chest_3_6-10", and 1000 coins at bank 2 give
  // "kill_chest_3_b2_501-1500". Coins without a bank leave the number of rewards out as well.
  if (event == energy_earned) key += fmt::format("_{}", rewards);
  if (event == gems_earned) key += fmt::format("_{}_{}", rewards, GameEconomyGemsRange(amount));
  if (event == coins_earned && bank > 0)
    key += fmt::format("_{}_b{}_{}", rewards, bank, GameEconomyCoinRange(amount));
  LogEvent(event, key, amount);
}

std::string FirebaseAnalyticEvents::GameEconomyCoinRange(int64_t amount) {
  return RangeOf(amount, kCoinRanges);
}

std::string FirebaseAnalyticEvents::GameEconomyGemsRange(int64_t amount) {
  return RangeOf(amount, kGemRanges);
}
