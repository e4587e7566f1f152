#pragma once

#include <string>
#include <vector>

#include "base/Record.h"

struct Block {
  std::string playerId;
  bool blockChat = false, blockGift = false;
  RECORD(playerId, blockChat, blockGift)
};

struct BlockWrap {
  std::vector<Block> b;
  RECORD(b)
};

// Whose words and gifts don't reach the player, who has said so: `BlockedPlayers().IsExists(userId)`. The
// list lies on this device, for each player who plays here.
class BlockedPlayers {
 public:
  BlockedPlayers();
  bool IsExists(const std::string& userId) const { return Find(userId) != nullptr; }
  bool IsChatBlocked(const std::string& userId) const;
  bool IsGiftBlocked(const std::string& userId) const;
  void BlockAll(const std::string& userId);
  void UnBlockAll(const std::string& userId);

 private:
  const Block* Find(const std::string& userId) const;
  void Save() const;

  std::string key;
  BlockWrap p;
};
