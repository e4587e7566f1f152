#pragma once

#include <algorithm>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "social/FriendRecords.h"

// The lists of the friends' room, by their tabs.
enum class ListType { FbFriend, GameFriend, Recent, Request };

// Whom the player knows, as the server told last: `OfPlayer<FriendLists>()`.
struct FriendLists {
  std::vector<Request> GameFriendsList, RecentPlayerList;
  std::vector<FaceBookUserIdData> fbFriendList;
  std::vector<RequestResponceData> requests;       // that wait for the player's answer
  std::vector<std::string> friendRequestSendList;  // who was asked to be a friend
  std::map<std::string, double> gfInviteList;      // who was invited to play, and when they can be again

  bool IsGameFriend(const std::string& userId) const {
    return std::ranges::find(GameFriendsList, userId, &Request::_userId) != GameFriendsList.end();
  }
  bool IsFacebookFriend(const std::string& userId) const {
    return std::ranges::find(fbFriendList, userId, &FaceBookUserIdData::_userId) != fbFriendList.end();
  }
  bool IsFriend(const std::string& userId) const { return Friend(userId).has_value(); }
  // From the game or from Facebook.
  std::optional<Request> Friend(const std::string& userId) const;
  // They want to be a friend.
  bool IsAskedBy(const std::string& userId) const {
    return std::ranges::any_of(
        requests, [&](auto& one) { return one.type == kFriendRequest && one._userId == userId; });
  }
  bool WasAsked(const std::string& userId) const {
    return std::ranges::find(friendRequestSendList, userId) != friendRequestSendList.end();
  }
};
