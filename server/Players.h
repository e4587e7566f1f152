#pragma once

#include <functional>
#include <optional>
#include <string>

#include "base/Record.h"
#include "net/LoginTypes.h"
#include "net/ProfileRecords.h"
#include "server/Database.h"

// What a player owns, or what changes in it.
struct Balances {
  int64_t coins = 0, gems = 0, bricks = 0, energies = 0;
  int64_t stars = 0, bStars = 0;  // of the city
  RECORD(coins, gems, bricks, energies, stars, bStars)
  Balances operator-() const { return {-coins, -gems, -bricks, -energies, -stars, -bStars}; }
};

// One player, as they stand in the database.
struct PlayerAccount {
  std::string id;  // 24 characters
  std::string name;
  ACCOUNT_STATE state = ACCOUNT_STATE::NONE;
  // As the player sees it. The balances in it can only be read: they change by Players::Book alone.
  PlayerProfileData profile;
};

// What an account can be found by.
enum class Account { device, facebook, google, apple };
ENUM_NAMES(Account, device, facebook, google, apple)

// All players, in the database.
class Players {
 public:
  Players(Database& database, std::function<int64_t()> now) : database(database), now(std::move(now)) {}

  std::optional<PlayerAccount> Find(const std::string& id) { return Read("id", id); }
  std::optional<PlayerAccount> FindBy(Account kind, const std::string& id) { return Read(NameOf(kind), id); }
  std::optional<PlayerAccount> FindByNumber(const std::string& playerId) { return Read("number", playerId); }
  PlayerAccount Create(const std::string& name);
  // All but the balances.
  void Save(const PlayerAccount& player);
  void Bind(const PlayerAccount& player, Account kind, const std::string& id);
  std::string BoundTo(const PlayerAccount& player, Account kind);
  void SetState(const std::string& id, ACCOUNT_STATE state);
  // Forgets who it was; the account can't be used again.
  void Delete(const std::string& id);
  // Deletes all accounts whose players asked for it that long ago.
  void DeleteRequested(int64_t milliseconds);

  // Changes balances, with the reason. False, and nothing changes, when one would fall below zero or, with
  // `once`, when that was booked before.
  bool Book(PlayerAccount& player, const Balances& change, const std::string& reason,
            const std::string& once = {});
  bool WasBooked(const PlayerAccount& player, const std::string& once);
  int TimesBooked(const PlayerAccount& player, const std::string& reason);

  // What a feature keeps of a player, in a record of its own.
  template <IsRecord T>
  T Load(const std::string& player, const std::string& feature) {
    return FromJson<T>(ReadFeature(player, feature));
  }
  template <IsRecord T>
  void Store(const std::string& player, const std::string& feature, const T& record) {
    WriteFeature(player, feature, ToJson(record));
  }

 private:
  std::optional<PlayerAccount> Read(const std::string& column, const std::string& value);
  std::string ReadFeature(const std::string& player, const std::string& feature);
  void WriteFeature(const std::string& player, const std::string& feature, const std::string& json);

  Database& database;
  std::function<int64_t()> now;
};
