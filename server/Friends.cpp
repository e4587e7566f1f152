/*
 * Keeps one player's relations to others in the database: friends, open requests, names from
 * Facebook and those met at a table. A friendship is two rows, one in each direction, and a
 * request is one row under the player who was asked. Ask and Answer lead to Join, which writes the
 * pair and clears the requests. Lists of accounts from these tables pass through Found.
 */
#include "server/Friends.h"

#include <algorithm>

#include "server/GameServer.h"
#include "social/FriendRecords.h"

namespace {

constexpr int kMostMet = 50;
constexpr size_t kMostNamed = 1000;
constexpr const char* kNamed = "friends on Facebook";

}  // namespace

// Expects an id in the first column. Rows of missing or deleted players are skipped but stay in
// the table, so a list can be shorter than the count that IsFull uses.
std::vector<PlayerAccount> Friends::Found(const std::vector<Database::Row>& rows) const {
  std::vector<PlayerAccount> found;
  for (auto& row : rows)
    if (auto other = server.players.Find(row[0].Text()); other && other->state != ACCOUNT_STATE::DELETED)
      found.push_back(*other);
  return found;
}

// --- Friends ---

std::vector<PlayerAccount> Friends::All() const {
  return Found(
      server.database.Ask("SELECT friend FROM friends WHERE player = ? ORDER BY rowid", {player.id}));
}

bool Friends::IsFriend(const std::string& other) const {
  return !server.database.Ask("SELECT 1 FROM friends WHERE player = ? AND friend = ?", {player.id, other})
              .empty();
}

bool Friends::Has(const PlayerAccount& other) const {
  if (IsFriend(other.id)) return true;
  // One direction is not enough: if A names B but B has not named A, they aren't friends. The
  // check for an empty id keeps a player without a Facebook account from matching an empty entry
  // in a list.
  auto names = [this](const PlayerAccount& one, const PlayerAccount& two) {
    auto named = server.players.Load<FacebookIdListData>(one.id, kNamed).fbIdArray;
    auto& id = two.profile.bindAccount.facebookId;
    return !id.empty() && std::ranges::find(named, id) != named.end();
  };
  return names(player, other) && names(other, player);
}

bool Friends::IsFull() const {
  return server.database.Ask("SELECT count(*) FROM friends WHERE player = ?", {player.id})[0][0].Int() >=
         kMost;
}

void Friends::Join(const std::string& other) {
  // For a and b this stores (a, b) and (b, a), so later lookups need one direction only. The limit
  // isn't checked here; that is up to the callers. Requests both ways are dropped, as either would
  // be pointless now.
  server.database.Change("INSERT OR IGNORE INTO friends VALUES(?1, ?2), (?2, ?1)", {player.id, other});
  server.database.Change(
      "DELETE FROM friendRequests WHERE (player = ?1 AND asker = ?2) OR (player = ?2 AND asker = ?1)",
      {player.id, other});
}

void Friends::Remove(const std::string& other) {
  server.database.Change(
      "DELETE FROM friends WHERE (player = ?1 AND friend = ?2) OR (player = ?2 AND friend = ?1)",
      {player.id, other});
}

// --- Requests ---

std::vector<PlayerAccount> Friends::Asking() const {
  return Found(
      server.database.Ask("SELECT asker FROM friendRequests WHERE player = ? ORDER BY rowid", {player.id}));
}

// The other one comes first among the values because the row belongs to whoever was asked.
bool Friends::HasAsked(const std::string& other) const {
  return !server.database
              .Ask("SELECT 1 FROM friendRequests WHERE player = ? AND asker = ?", {other, player.id})
              .empty();
}

bool Friends::Ask(const std::string& other) {
  if (IsFriend(other)) return false;
  // If the other has asked already, this accepts that request instead of storing a second one in
  // the opposite direction. False from here on means that the same request was there before.
  if (Answer(other, true)) return true;
  return server.database.Change("INSERT OR IGNORE INTO friendRequests VALUES(?, ?)", {other, player.id}) > 0;
}

bool Friends::Answer(const std::string& asker, bool isAccepted) {
  // The deletion is also the test: when no row goes, there was no request, and nobody can be
  // joined without one.
  if (!server.database.Change("DELETE FROM friendRequests WHERE player = ? AND asker = ?",
                              {player.id, asker}))
    return false;
  if (isAccepted) Join(asker);
  return true;
}

// --- Facebook ---

void Friends::NameOnFacebook(const std::vector<std::string>& ids) {
  FacebookIdListData named{ids};
  if (named.fbIdArray.size() > kMostNamed) named.fbIdArray.resize(kMostNamed);
  server.players.Store(player.id, kNamed, named);
}

std::vector<PlayerAccount> Friends::OnFacebook() const {
  std::vector<PlayerAccount> found;
  // Ids without an account, the player's own, and those who haven't named the player back are left
  // out, unless they are friends already.
  for (auto& id : server.players.Load<FacebookIdListData>(player.id, kNamed).fbIdArray)
    if (auto other = server.players.FindBy(Account::facebook, id);
        other && other->id != player.id && Has(*other))
      found.push_back(*other);
  return found;
}

// --- Everybody else ---

void Friends::Meet(const PlayerJoinedData& other) {
  // Meeting somebody again replaces the row with a new time. The seat is stored for bots and null
  // for others, which is how MetStranger and Met tell them apart.
  server.database.Change(
      "INSERT OR REPLACE INTO met VALUES(?, ?, ?, ?)",
      {player.id, other._userId, server.Now(), other.isBot ? Json(ToJson(other)) : Json()});
  // Bots count towards the 50 too, so Met can return fewer.
  server.database.Change(
      "DELETE FROM met WHERE player = ?1 AND rowid NOT IN "
      "(SELECT rowid FROM met WHERE player = ?1 ORDER BY at DESC LIMIT ?2)",
      {player.id, kMostMet});
}

bool Friends::HasMet(const std::string& other) const {
  return !server.database.Ask("SELECT 1 FROM met WHERE player = ? AND other = ?", {player.id, other}).empty();
}

std::optional<PlayerJoinedData> Friends::MetStranger(const std::string& other) const {
  auto rows = server.database.Ask("SELECT seat FROM met WHERE player = ? AND other = ? AND seat IS NOT NULL",
                                  {player.id, other});
  if (rows.empty()) return std::nullopt;
  return FromJson<PlayerJoinedData>(rows[0][0].Text());
}

std::vector<PlayerAccount> Friends::Met() const {
  return Found(server.database.Ask("SELECT other FROM met WHERE player = ? AND seat IS NULL ORDER BY at DESC",
                                   {player.id}));
}
