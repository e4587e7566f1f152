#pragma once

#include <fmt/format.h>

#include <cstdint>
#include <string>

#include "ads/analytics/AnalyticEvents.h"

enum class InsufficientCurrencyType;
enum class Options;
struct Money;

// How far the player's bank has grown, which many keys say: `OfPlayer<ReportedBank>()`. The city tells it.
struct ReportedBank {
  int level = 0;  // before there is one
};

// Tells the analytics service what players do, in one line and from anywhere:
//
//   FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::ftue_events, FTUE_PARAMETERS::ftue_ship_unlocked);
//   FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::emoji, fmt::format("emoji_{}", index));
//   FirebaseAnalyticEvents::GameEconomyTrackingEvent(ANALYTIC_EVENTS::coins_spend, source, price);
//
// Values are short keys: never what a player wrote, nor anything that tells who they are. Nothing waits for
// an answer, and what happens before the service has started is not counted.
class FirebaseAnalyticEvents {
 public:
  // A key, or one of the vocabulary's names.
  class Value {
   public:
    template <class E>
    requires std::is_enum_v<E> Value(E value) : key(NameOf(value)) {}
    Value(std::string key) : key(std::move(key)) {}
    Value(const char* key) : key(key) {}
    const std::string key;
  };

  // The value goes into a parameter that is named like the event, if no other name is given.
  static void LogEvent(ANALYTIC_EVENTS event, const Value& value, const std::string& parameter = {});
  static void LogEvent(ANALYTIC_EVENTS event, const Value& value, int64_t amount);
  // What the player tapped when a currency was missing: "out_of_coins_tap_rv".
  static void LogEvent(ANALYTIC_EVENTS event, InsufficientCurrencyType missing, Options offer);

  // With the bank's level behind the key: "raid_tap_3".
  static void LogEventWithBank(ANALYTIC_EVENTS event, const std::string& key);

  // What the player earns and spends, with the bank's level and the size of the amount in the key:
  // "bank_collect_b3_501-1500". A source without a name of its own gets the bank's level only.
  static void GameEconomyTrackingEvent(ANALYTIC_EVENTS event, GameEconomyKeyEvents source, int64_t amount);
  static void GameEconomyTrackingEvent(ANALYTIC_EVENTS event, const std::string& source, int64_t amount);
  // All of a reward; bricks aren't counted.
  static void GameEconomyTrackingEvent(GameEconomyKeyEvents source, const Money& earned);
  // Out of a chest with so many rewards.
  static void KillChestLogEvent(ANALYTIC_EVENTS event, GameEconomyKeyEvents source, int64_t amount,
                                int rewards);

  // How much that is, roughly: "501-1500".
  static std::string GameEconomyCoinRange(int64_t amount);
  static std::string GameEconomyGemsRange(int64_t amount);
};
