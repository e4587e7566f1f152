/*
 * Turns rows of the players table into PlayerAccount copies and writes changes back, each kind by
 * its own statement. Every lookup ends in Read, which lays the balance columns over the stored
 * profile. Save writes the name and the profile, SetState the state, and Book the balances
 * together with a row in the ledger. As callers hold copies, Book also brings the caller's copy up
 * to date. What a feature keeps lies apart, as one JSON text for each player and feature.
 */
#include "server/Players.h"

#include "base/Cipher.h"

namespace {
constexpr int64_t kFirstNumber = 10000001;
constexpr size_t kIdLength = 24;
}  // namespace

// The column becomes part of the statement's text, as a placeholder can stand for values alone, so
// it has to be a name fixed in the code. An empty value finds nobody.
std::optional<PlayerAccount> Players::Read(const std::string& column, const std::string& value) {
  if (value.empty()) return std::nullopt;
  auto rows = database.Ask(
      "SELECT id, number, name, state, profile, coins, gems, bricks, energies, stars, bStars FROM players "
      "WHERE " +
          column + " = ?",
      {value});
  if (rows.empty()) return std::nullopt;
  auto& row = rows[0];
  PlayerAccount player{row[0].Text(), row[2].Text(), ACCOUNT_STATE(row[3].Int()), {}};
  auto& profile = player.profile;
  // The JSON comes first, so that the columns read after it win: balances that an old profile text
  // may still carry have no effect.
  ReadJson(row[4].Text(), profile);
  profile._userId = player.id;
  profile.playerId = std::to_string(row[1].Int());
  profile.coins = row[5].Int();
  profile.gems = row[6].Int();
  profile.bricks = row[7].Int();
  profile.energies = row[8].Int();
  profile.stars = int(row[9].Int());
  profile.bStars = int(row[10].Int());
  return player;
}

PlayerAccount Players::Create(const std::string& name) {
  std::string id = RandomId(kIdLength);
  // In an empty table max(number) + 1 is NULL, so coalesce picks 10000001; the next player gets
  // 10000002. Columns not named here take the table's defaults, which is why the account is read
  // back.
  database.Change(
      "INSERT INTO players(id, number, name, state, stateSince, profile) "
      "VALUES(?, (SELECT coalesce(max(number) + 1, ?) FROM players), ?, 0, ?, '{}')",
      {id, kFirstNumber, name, now()});
  return *Find(id);
}

void Players::Save(const PlayerAccount& player) {
  database.Change("UPDATE players SET name = ?, profile = ? WHERE id = ?",
                  {player.name, ToJson(player.profile), player.id});
}

// An empty id takes the binding away, as an empty Json is stored instead of an empty text.
void Players::Bind(const PlayerAccount& player, Account kind, const std::string& id) {
  database.Change("UPDATE players SET " + NameOf(kind) + " = ? WHERE id = ?",
                  {id.empty() ? Json() : Json(id), player.id});
}

std::string Players::BoundTo(const PlayerAccount& player, Account kind) {
  auto rows = database.Ask("SELECT " + NameOf(kind) + " FROM players WHERE id = ?", {player.id});
  return rows.empty() ? std::string() : rows[0][0].Text();
}

void Players::SetState(const std::string& id, ACCOUNT_STATE state) {
  database.Change("UPDATE players SET state = ?, stateSince = ? WHERE id = ?", {int(state), now(), id});
}

// The row itself stays, marked as deleted, so max(number) in Create doesn't fall and the number
// isn't given out again.
void Players::Delete(const std::string& id) {
  SetState(id, ACCOUNT_STATE::DELETED);
  database.Change(
      "UPDATE players SET name = '', profile = '{}', device = NULL, facebook = NULL, google = NULL, "
      "apple = NULL WHERE id = ?",
      {id});
  for (const char* table : {"features", "answers", "friends", "friendRequests", "met", "messages"})
    database.Change(std::string("DELETE FROM ") + table + " WHERE player = ?", {id});
  // Friendships and requests have two sides; the loop removed this player's own rows, these two
  // remove the rows that others have about them.
  database.Change("DELETE FROM friends WHERE friend = ?", {id});
  database.Change("DELETE FROM friendRequests WHERE asker = ?", {id});
}

// Counts from stateSince, which SetState renews, so asking again starts the wait anew.
void Players::DeleteRequested(int64_t milliseconds) {
  for (auto& row : database.Ask("SELECT id FROM players WHERE state = ? AND stateSince < ?",
                                {int(ACCOUNT_STATE::REQUESTED), now() - milliseconds}))
    Delete(row[0].Text());
}

bool Players::Book(PlayerAccount& player, const Balances& change, const std::string& reason,
                   const std::string& once) {
  bool done = false;
  // The check of `once`, the new balances and the ledger row belong in one transaction: a booking
  // without its ledger row could be repeated.
  database.InTransaction([&] {
    if (!once.empty() && WasBooked(player, once)) return;
    auto& [coins, gems, bricks, energies, stars, bStars] = change;
    // The smallest of the six sums decides. With 50 coins and a change of -80 it is at most -30,
    // so no row matches and nothing is booked.
    done = database.Change(
        "UPDATE players SET coins = coins + ?2, gems = gems + ?3, bricks = bricks + ?4, "
        "energies = energies + ?5, stars = stars + ?6, bStars = bStars + ?7 WHERE id = ?1 AND "
        "min(coins + ?2, gems + ?3, bricks + ?4, energies + ?5, stars + ?6, bStars + ?7) >= 0",
        {player.id, coins, gems, bricks, energies, stars, bStars});
    if (!done) return;
    database.Change("INSERT INTO ledger VALUES(?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
                    {player.id, now(), reason, once.empty() ? Json() : Json(once), coins, gems, bricks,
                     energies, stars, bStars});
    // Reached after both writes, so a refused booking leaves the caller's copy as it was.
    auto& profile = player.profile;
    profile.coins += coins;
    profile.gems += gems;
    profile.bricks += bricks;
    profile.energies += energies;
    profile.stars += int(stars);
    profile.bStars += int(bStars);
  });
  return done;
}

// Looks at one player's rows, so two players can each book the same `once`.
bool Players::WasBooked(const PlayerAccount& player, const std::string& once) {
  return !database.Ask("SELECT 1 FROM ledger WHERE player = ? AND once = ?", {player.id, once}).empty();
}

int Players::TimesBooked(const PlayerAccount& player, const std::string& reason) {
  return int(
      database.Ask("SELECT count(*) FROM ledger WHERE player = ? AND reason = ?", {player.id, reason})[0][0]
          .Int());
}

// Without a record the answer is an empty object, from which Load makes a record with its default
// values.
std::string Players::ReadFeature(const std::string& player, const std::string& feature) {
  auto rows = database.Ask("SELECT record FROM features WHERE player = ? AND feature = ?", {player, feature});
  return rows.empty() ? "{}" : rows[0][0].Text();
}

void Players::WriteFeature(const std::string& player, const std::string& feature, const std::string& json) {
  database.Change("INSERT OR REPLACE INTO features VALUES(?, ?, ?)", {player, feature, json});
}
