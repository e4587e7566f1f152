#pragma once

#include <optional>
#include <string>
#include <vector>

#include "match/PlayerJoinedData.h"
#include "server/Players.h"

class GameServer;

// Whom a player knows: their friends, who asks to become one, and everybody they have played with.
class Friends {
 public:
  static constexpr int kMost = 100;
  Friends(GameServer& server, const PlayerAccount& player) : server(server), player(player) {}

  // Friends made in the game, the oldest first.
  std::vector<PlayerAccount> All() const;
  bool IsFriend(const std::string& other) const;
  // Also a friend from Facebook: two who name each other there.
  bool Has(const PlayerAccount& other) const;
  bool IsFull() const;
  void Remove(const std::string& other);

  // Who waits for this player's answer.
  std::vector<PlayerAccount> Asking() const;
  bool HasAsked(const std::string& other) const;
  // Whoever asks back accepts, and then both are friends. False when it was asked before.
  bool Ask(const std::string& other);
  // False when that player doesn't ask, or no longer does.
  bool Answer(const std::string& asker, bool isAccepted);

  // Facebook has told this player's friends there.
  void NameOnFacebook(const std::vector<std::string>& ids);
  // Those who play and name this player as well.
  std::vector<PlayerAccount> OnFacebook() const;

  // A match with them begins. One of the server's own players is known by the seat alone.
  void Meet(const PlayerJoinedData& other);
  bool HasMet(const std::string& other) const;
  // The server's own player, as they sat at the table.
  std::optional<PlayerJoinedData> MetStranger(const std::string& other) const;
  // Real players, the latest first.
  std::vector<PlayerAccount> Met() const;

 private:
  std::vector<PlayerAccount> Found(const std::vector<Database::Row>& rows) const;
  void Join(const std::string& other);

  GameServer& server;
  const PlayerAccount& player;
};

// What others may see of a player, in whichever record tells of them: members of the same name say the same.
template <IsRecord T>
T SeenByOthers(const PlayerAccount& player) {
  T seen;
  ReadJson(ToTree(player.profile), seen);
  seen.name = player.name;
  if constexpr (requires { seen.facebookId = player.name; })
    seen.facebookId = player.profile.bindAccount.facebookId;
  return seen;
}
