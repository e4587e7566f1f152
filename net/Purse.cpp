#include "net/Purse.h"

#include <algorithm>

#include "app/AppManager.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "net/LoginManager.h"
#include "net/PlayerProfile.h"

Money& Money::operator+=(const Money& more) {
  coins += more.coins;
  gems += more.gems;
  bricks += more.bricks;
  energies += more.energies;
  return *this;
}

void Purse::Take(const Money& now) {
  balance = now;
  for (auto& name : std::exchange(settled, {})) held.erase(name);
  Show();
}

void Purse::TakeCoins(int64_t coins, const std::string& isSettled) {
  balance.coins = coins;
  held.erase(isSettled);
  Show();
}

void Purse::Book(const Money& change) {
  balance += change;
  Show();
  // A balance may have crossed this answer on its way.
  if (auto login = LoginManager::Instance()) login->InvokeUserProfile(false);
}

void Purse::Hold(const std::string& name, const Money& amount) {
  held[name] = amount;
  Show();
}

void Purse::Release(const std::string& name) {
  if (held.erase(name)) Show();
}

void Purse::Empty() {
  *this = {};
  Show();
}

void Purse::Show() const {
  auto app = AppManager::Instance();
  if (!app || !app->playerProfile) return;
  Money sum = balance;
  for (auto& [name, amount] : held) sum += -amount;
  auto& profile = *app->playerProfile;
  profile.coins = std::max<int64_t>(0, sum.coins);
  profile.gems = std::max<int64_t>(0, sum.gems);
  profile.bricks = std::max<int64_t>(0, sum.bricks);
  profile.energies = std::max<int64_t>(0, sum.energies);
  auto events = EventManager::Instance();
  if (!events) return;
  events->ExecuteEvent(GACHA::CurrencyType::COIN);
  events->ExecuteEvent(GACHA::CurrencyType::ENERGY);
  events->ExecuteEvent(EMenuUI::UPDATECOINANDGEMS);
}
