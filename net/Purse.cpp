/*
 * Keeps the server's amounts and the named holds apart and derives from them what the player sees.
 * Balances, bookings, holds and releases change one or both of these and then go through Show,
 * which works out the result afresh, copies it into the player's profile and fires onChange.
 * Bookings also raise a counter, by which LoginManager notices that a profile on its way is out of
 * date.
 */
#include "net/Purse.h"

#include <algorithm>

#include "net/PlayerProfile.h"
#include "net/ProfileChanges.h"

namespace {

using enum GACHA::CurrencyType;
constexpr GACHA::CurrencyType kAll[] = {COIN, BRICKS, GEMS, ENERGY};

std::optional<int64_t> In(const Balance& balance, GACHA::CurrencyType currency) {
  switch (currency) {
    case COIN:
      return balance.coins;
    case BRICKS:
      return balance.bricks;
    case GEMS:
      return balance.gems;
    case ENERGY:
      return balance.energies;
  }
  return std::nullopt;
}

}  // namespace

Money Money::Of(GACHA::CurrencyType currency, int64_t amount) {
  Money money;
  money[currency] = amount;
  return money;
}

int64_t& Money::operator[](GACHA::CurrencyType currency) {
  switch (currency) {
    case COIN:
      return coins;
    case BRICKS:
      return bricks;
    case GEMS:
      return gems;
    case ENERGY:
      break;
  }
  return energies;
}

Money& Money::operator+=(const Money& more) {
  coins += more.coins;
  gems += more.gems;
  bricks += more.bricks;
  energies += more.energies;
  return *this;
}

bool Purse::CanPay(const Money& price) const {
  return shown.coins >= price.coins && shown.gems >= price.gems && shown.bricks >= price.bricks &&
         shown.energies >= price.energies;
}

void Purse::Take(const Balance& balance, const std::string& settled) {
  held.erase(settled);
  for (auto currency : kAll) {
    auto now = In(balance, currency);
    if (!now) continue;
    atServer[currency] = *now;
    for (auto& [name, hold] : held)
      if (hold.endsWithBalance) hold.amount[currency] = 0;
  }
  Show();
}

void Purse::Book(const Money& change, const std::string& settled) {
  held.erase(settled);
  atServer += change;
  ++changes;
  Show();
  Of<ProfileChanges>().onBooked();
}

void Purse::BookAndHold(const std::string& name, const Money& granted) {
  held[name] = {granted};
  Book(granted);
}

void Purse::Hold(const std::string& name, const Money& amount) {
  held[name] = {amount};
  Show();
}

void Purse::Release(const std::string& name, const Money& part) {
  auto found = held.find(name);
  if (found == held.end()) return;
  Money& left = found->second.amount;
  Money landed = part;
  // The part is kept between zero and what is left, whichever side of zero that is. With 250 left,
  // a part of 300 takes 250; with -100 left, a part of -40 leaves -60 and a part of 40 takes
  // nothing.
  for (auto currency : kAll)
    left[currency] -= std::clamp(landed[currency], std::min<int64_t>(0, left[currency]),
                                 std::max<int64_t>(0, left[currency]));
  Show();
}

void Purse::Release(const std::string& name) {
  if (held.erase(name)) Show();
}

void Purse::ReleaseWithBalance(const std::string& name) {
  auto found = held.find(name);
  if (found == held.end()) return;
  found->second.endsWithBalance = true;
  // Nothing on the screen changes yet, so Show isn't needed. The count makes a profile that was
  // asked for earlier be fetched again instead of settling this hold with an old balance.
  ++changes;
}

void Purse::Empty() {
  atServer = {};
  held.clear();
  ++changes;
  Show();
}

void Purse::Show() {
  std::erase_if(held, [](auto& hold) { return hold.second.amount == Money(); });
  shown = atServer;
  for (auto& [name, hold] : held) shown += -hold.amount;
  // Holds can exceed what the server has: 100 less a hold of 250 shows 0, not -150.
  for (auto currency : kAll) shown[currency] = std::max<int64_t>(0, shown[currency]);

  auto& profile = ThePlayer();
  profile.coins = shown.coins;
  profile.gems = shown.gems;
  profile.bricks = shown.bricks;
  profile.energies = shown.energies;
  onChange();
}
