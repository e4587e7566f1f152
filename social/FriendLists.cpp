/*
 * Searches the game's friends before those from Facebook, so the first list wins for somebody in
 * both.
 */
#include "social/FriendLists.h"

std::optional<Request> FriendLists::Friend(const std::string& userId) const {
  auto known = std::ranges::find(GameFriendsList, userId, &Request::_userId);
  if (known != GameFriendsList.end()) return *known;
  auto found = std::ranges::find(fbFriendList, userId, &FaceBookUserIdData::_userId);
  if (found == fbFriendList.end()) return std::nullopt;
  Request player;
  // Copies by field name; frame and googleId have no counterpart and keep their defaults.
  ReadJson(ToTree(*found), player);
  return player;
}
