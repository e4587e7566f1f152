/*
 * Keeps logins as rows of the sessions table, named by the SHA-256 of a random token; the token
 * itself goes only to the caller of Begin. Begin also clears out the device's old rows, and the
 * lookups turn rows into Session values.
 */
#include "server/Sessions.h"

#include "base/Cipher.h"
#include "base/Milliseconds.h"
#include "base/Text.h"

namespace {

constexpr size_t kTokenLength = 48;
constexpr int64_t kLongestWay = 5 * Milliseconds::kMinute;

// Reads columns by position: each query must select id, player, device and isReplaced in this
// order.
std::vector<Session> ToSessions(const std::vector<Database::Row>& rows) {
  std::vector<Session> sessions;
  for (auto& row : rows) sessions.push_back({row[0].Text(), row[1].Text(), row[2].Text(), row[3].Int() != 0});
  return sessions;
}

}  // namespace

// Whoever reads the database can't log in with what it holds.
std::string Sessions::IdOf(const std::string& token) {
  return ToHex(Sha256(token));
}

std::string Sessions::Begin(const std::string& player, const std::string& device,
                            const std::string& askedFrom) {
  std::string token = RandomId(kTokenLength);
  // Has to come before the DELETE: a session that began an hour ago on this device would be
  // removed there, but with its time renewed it stays for another five minutes.
  database.Change("UPDATE sessions SET at = ? WHERE id = ?", {now(), askedFrom});
  database.Change("DELETE FROM sessions WHERE device = ? AND at < ?", {device, now() - kLongestWay});
  database.Change("INSERT INTO sessions(id, player, device, at) VALUES(?, ?, ?, ?)",
                  {IdOf(token), player, device, now()});
  return token;
}

std::optional<Session> Sessions::Find(const std::string& id) {
  auto found =
      ToSessions(database.Ask("SELECT id, player, device, isReplaced FROM sessions WHERE id = ?", {id}));
  return found.empty() ? std::nullopt : std::optional(found[0]);
}

std::vector<Session> Sessions::Of(const std::string& player) {
  return ToSessions(
      database.Ask("SELECT id, player, device, isReplaced FROM sessions WHERE player = ?", {player}));
}

void Sessions::SetReplaced(const std::string& id, bool isReplaced) {
  database.Change("UPDATE sessions SET isReplaced = ? WHERE id = ?", {isReplaced, id});
}

void Sessions::End(const std::string& id) {
  database.Change("DELETE FROM sessions WHERE id = ?", {id});
}
