/*
 * Keeps the list of blocked players in memory and writes it whole to the device's protected
 * storage after each change, so the questions about a player read no storage.
 */
#include "app/BlockedPlayers.h"

#include <algorithm>

#include "engine/Device.h"
#include "engine/core/Run.h"
#include "net/PlayerProfile.h"

// The key is made once from the current player's id: an object made earlier keeps the former
// player's list when another one logs in.
BlockedPlayers::BlockedPlayers() : key("__pblock__" + ThePlayer().UserId()) {
  ReadJson(Of<Device>().Protected().GetText(key), p);
}

const Block* BlockedPlayers::Find(const std::string& userId) const {
  auto found = std::ranges::find(p.b, userId, &Block::playerId);
  return found == p.b.end() ? nullptr : &*found;
}

bool BlockedPlayers::IsChatBlocked(const std::string& userId) const {
  auto found = Find(userId);
  return found && found->blockChat;
}

bool BlockedPlayers::IsGiftBlocked(const std::string& userId) const {
  auto found = Find(userId);
  return found && found->blockGift;
}

void BlockedPlayers::BlockAll(const std::string& userId) {
  // The old entry goes first, so an id stands in the list at most once and a partial block becomes
  // a full one.
  std::erase_if(p.b, [&](auto& one) { return one.playerId == userId; });
  p.b.push_back({userId, true, true});
  Save();
}

void BlockedPlayers::UnBlockAll(const std::string& userId) {
  std::erase_if(p.b, [&](auto& one) { return one.playerId == userId; });
  Save();
}

void BlockedPlayers::Save() const {
  Of<Device>().Protected().Set(key, ToJson(p));
}
