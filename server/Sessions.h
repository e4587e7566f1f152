#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "server/Database.h"

// A login of a player on one device.
struct Session {
  std::string id;  // of the token, which only its device knows
  std::string player, device;
  bool isReplaced = false;  // another device has logged in since, and this one hasn't answered yet
};

// Who is logged in, and where.
class Sessions {
 public:
  Sessions(Database& database, std::function<int64_t()> now) : database(database), now(std::move(now)) {}

  // Answers the token, and ends the device's earlier ones but for those of the last minutes: this login may
  // have been under way for longer than one that was sent after it. The session that it was `askedFrom` stays
  // as long, since the same request may arrive once more.
  std::string Begin(const std::string& player, const std::string& device, const std::string& askedFrom);
  std::optional<Session> FindByToken(const std::string& token) { return Find(IdOf(token)); }
  std::optional<Session> Find(const std::string& id);
  std::vector<Session> Of(const std::string& player);
  void SetReplaced(const std::string& id, bool isReplaced);
  void End(const std::string& id);

 private:
  static std::string IdOf(const std::string& token);
  Database& database;
  std::function<int64_t()> now;
};
