#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "engine/core/Operation.h"
#include "net/Currencies.h"

// Amounts of what a player pays with. What isn't named is zero: Money{.coins = 250}.
struct Money {
  int64_t coins = 0, gems = 0, bricks = 0, energies = 0;

  static Money Of(GACHA::CurrencyType currency, int64_t amount);
  int64_t& operator[](GACHA::CurrencyType currency);
  int64_t operator[](GACHA::CurrencyType currency) const { return Money(*this)[currency]; }
  Money& operator+=(const Money& more);
  Money operator-() const { return {-coins, -gems, -bricks, -energies}; }
  bool operator==(const Money&) const = default;
};

// What a server's answer says that the player has. Only what is named counts: {.coins = seat.coins}.
struct Balance {
  std::optional<int64_t> coins{}, gems{}, bricks{}, energies{};
};

// The one place that works out what the player owns. There is one, Of<Purse>(); it empties with the account.
//
//   shown = what the server has  -  what is held
//
// To show it, write <balance of="gems"/> in a template: the counter follows by itself. To read it, take
// PlayerProfile's coins, gems, bricks and energies, and listen to onChange. Nobody else writes those, adds or
// subtracts.
//
// A claimed reward that flies to its counter:
//
//   // 1. The server's answer: the player has it now, but the counters don't show it yet.
//   Of<Purse>().BookAndHold("goal reward", {.coins = 250});
//   // 2. Whenever an item lands, the counter rises by that much.
//   Of<Purse>().Release("goal reward", {.coins = 50});
//   // 3. The flight has ended or was cut off, or its popup closed without one: the whole rest.
//   Of<Purse>().Release("goal reward");
//
// A price, while the player waits for the server:
//
//   Of<Purse>().Hold("build", {.coins = price});   // asked: they see the coins go at once
//   Of<Purse>().Book({.coins = -price}, "build");  // granted: the price takes the place of the hold
//   Of<Purse>().Release("build");                  // or refused: the coins are back
class Purse {
 public:
  Purse() = default;
  Purse(const Purse&) = delete;

  bool CanPay(const Money& price) const;
  Event<> onChange;  // what is shown may have changed

  // --- What the server has ---

  // An answer brings balances: they replace what was known. All that is held stays held, except the one hold
  // that they have settled: the bet, when a match has begun.
  void Take(const Balance& balance, const std::string& settled = {});
  // An answer confirms a price (below zero) or a grant, but brings no balance. Once only, and only what was
  // really given: no energy where the answer says that it was discarded. The profile is fetched soon after.
  void Book(const Money& change, const std::string& settled = {});
  // Both in one step, for what was just claimed: nothing changes on the screen until it is released.
  void BookAndHold(const std::string& name, const Money& granted);
  // Not what is shown.
  const Money& AtServer() const { return atServer; }

  // --- What is held, under a name of your own ---

  // The server has it, but it isn't to be seen: a reward that will fly, a price that will be taken. The same
  // name again replaces the amount, never adds. Below zero it is the other way round: the player sees what
  // the server will only give later.
  void Hold(const std::string& name, const Money& amount);
  // That part of it has landed. Never more than was held, so a late item does no harm.
  void Release(const std::string& name, const Money& part);
  // All that is left of it. Call it wherever what could hand it out ends; a second call does nothing.
  void Release(const std::string& name);
  // The next balance of these currencies will have it settled.
  void ReleaseWithBalance(const std::string& name);

  // --- For the profile alone ---

  // How often something was booked or settled. A profile that was asked for before doesn't know of it.
  int Changes() const { return changes; }
  void Empty();

 private:
  struct Held {
    Money amount;
    bool endsWithBalance = false;
  };
  void Show();

  Money atServer, shown;
  std::map<std::string, Held> held;
  int changes = 0;
};
