#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

// Amounts of what a player pays with.
struct Money {
  int64_t coins = 0, gems = 0, bricks = 0, energies = 0;
  Money& operator+=(const Money& more);
  Money operator-() const { return {-coins, -gems, -bricks, -energies}; }
};

// What the player has: the server's last balance, plus what its answers have confirmed since, minus what is
// held. PlayerProfile's balances are the result, and nobody else writes them.
class Purse {
 public:
  // An answer brings the balance; what is held stays held.
  void Take(const Money& balance);
  // One that brings the coins alone, and in which that hold is settled.
  void TakeCoins(int64_t coins, const std::string& settled = {});
  // An answer confirms a price (below zero) or a grant, but brings no balance.
  void Book(const Money& change);

  // The balance has it, but it isn't to be seen yet, or it will be taken soon. Below zero: it is to be seen,
  // but the balance hasn't got it yet. The same name again replaces the amount.
  void Hold(const std::string& name, const Money& amount);
  void Release(const std::string& name);
  // The next balance settles it.
  void ReleaseWithBalance(const std::string& name) { settled.push_back(name); }
  // For another player.
  void Empty();

  const Money& AtServer() const { return balance; }

 private:
  void Show() const;
  Money balance;
  std::map<std::string, Money> held;
  std::vector<std::string> settled;
};
