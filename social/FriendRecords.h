#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "app/ChatPayloads.h"
#include "base/Record.h"
#include "net/EquippedItem.h"
#include "net/SocketReply.h"

// --- Friends ---

// One friend or recent player.
struct Request {
  std::string name;
  int image = 0;
  int frame = 0;
  std::string pImg;
  std::string _userId;
  bool isOnline = false;
  std::string facebookId;
  std::string googleId;
  EquippedItem equippedItem;
  RECORD(name, image, frame, pImg, _userId, isOnline, facebookId, googleId, equippedItem)
};

// Answers GET "/user/friend/list".
struct RequestData {
  std::vector<Request> data;
  RECORD(data)
};

constexpr int kRoomInvitation = 0, kFriendRequest = 1;

// A friend request or an invitation that waits for an answer.
struct RequestResponceData {
  int type = kRoomInvitation;  // or kFriendRequest
  std::string name;
  int image = 0;
  std::string pImg;
  std::string _userId;
  std::string facebookId;
  std::string privateCode;
  int lobbyId = 0;
  int mode = 0;
  std::string inviteId;
  std::string tableId;
  EquippedItem equippedItem;
  RECORD(type, name, image, pImg, _userId, facebookId, privateCode, lobbyId, mode, inviteId, tableId,
         equippedItem)
};

// Answers GET "/user/friend/pending_requests".
struct RequestListData {
  std::vector<RequestResponceData> data;
  RECORD(data)
};

// A Facebook friend who plays the game.
struct FaceBookUserIdData {
  std::string _userId;
  std::string name;
  std::string facebookId;
  int image = 0;
  std::string pImg = "0";
  bool isOnline = false;
  EquippedItem equippedItem;
  RECORD(_userId, name, facebookId, image, pImg, isOnline, equippedItem)
};

// Body of GetFacebookFriendUserid, and its answer.
struct FacebookIdListData {
  std::vector<std::string> fbIdArray;
  RECORD(fbIdArray)
};
using FacebookUserIDResponceData = SocketReply<std::vector<FaceBookUserIdData>>;

// Body of GetRecentFriendList.
struct GetUserId {
  std::string _userId;
  RECORD(_userId)
};
using RecentPlayerData = SocketReply<std::vector<Request>>;

// Body of POST "/user/friend/ack".
struct CAckData {
  std::string friendId;
  std::string actionType;  // "0" removes the friend
  RECORD(friendId, actionType)
};

// Body of AddFriend, naming who is asked; push AddFriendResponse, naming who asks.
struct AddFriendId {
  std::string friendId;
  std::string facebookId;
  int image = 0;
  std::string pImg;
  std::string name;
  EquippedItem equippedItem;
  RECORD(friendId, facebookId, image, pImg, name, equippedItem)
};

// Answers AddFriend.
struct FriedRequestSentData {
  bool friendLimitReached = false;  // then nobody was asked, and the message says why
  std::string message;
  int64_t timeStamp_uts = 0;
  bool areFriends = false;  // they had asked as well: a push tells both of it
  RECORD(friendLimitReached, message, timeStamp_uts, areFriends)
};
using FriedRequestData = SocketReply<FriedRequestSentData>;

// Push FriendOnline.
struct PlayerOnlineResponceData {
  std::string name = "user";
  std::string _id = "0";
  int image = 0;
  std::string pImg;
  int level = 0;
  int pv = 0;  // of several who wait, the one with the highest is told first
  std::string _fbid = "0";
  EquippedItem equippedItem;
  RECORD(name, _id, image, pImg, level, pv, _fbid, equippedItem)
};

// Body of AddFriendRequestResponce and push AddFriendRequestAcknowledge: the answer to a friend request.
struct ResponceFriendId {
  std::string friendId;
  std::string facebookId;
  int actionType = 0;  // 1 accept, 0 reject
  int image = 0;
  std::string pImg;
  std::string name;
  EquippedItem equippedItem;
  RECORD(friendId, facebookId, actionType, image, pImg, name, equippedItem)
};

// --- Invitations into a private room ---

// Body of GameInvite.
struct GameInviteData {
  std::string tableId;
  std::string receiverId;
  int type = -1;        // 1 a game friend, 2 a Facebook friend
  std::string mode;     // in decimal
  std::string lobbyId;  // in decimal
  std::string privateCode;
  RECORD(tableId, receiverId, type, mode, lobbyId, privateCode)
};

// Who was invited, in the answer to GameInvite.
struct gameInviteSentData {
  std::string name;
  std::string facebookId;
  int image = -1;
  std::string pImg;
  int64_t timeStamp_uts = 0;
  std::string message;
  EquippedItem equippedItem;
  RECORD(name, facebookId, image, pImg, timeStamp_uts, message, equippedItem)
};
using GameInviteSentData = SocketReply<gameInviteSentData>;

// Push GameInvite.
struct GameInviteNotifyData {
  std::string _userId;
  std::string name;
  int image = -1;
  std::string pImg;
  std::string receiverId;
  std::string tableId;
  int mode = -1;
  int lobbyId = -1;
  std::string facebookId;
  std::string privateCode;
  EquippedItem equippedItem;
  RECORD(_userId, name, image, pImg, receiverId, tableId, mode, lobbyId, facebookId, privateCode,
         equippedItem)
};

enum class InviteAnswer { Wait = 1, Accept, Reject };

// Body of ResponseGameInvite.
struct GameInviteResponceData {
  std::string tableId;
  int status = 0;  // an InviteAnswer
  RECORD(tableId, status)
};

// Push ResponseGameInvite.
struct GameInviteAckData {
  std::string name;
  int image = -1;
  std::string pImg;
  int status = -1;  // an InviteAnswer
  std::string facebookId;
  std::string tableId;
  EquippedItem equippedItem;
  RECORD(name, image, pImg, status, facebookId, tableId, equippedItem)
};

// An invitation that a row of the request list holds; never sent.
struct InviteGameData {
  std::string privateCode;
  std::string name;
  std::string image;
  std::string facebookId;
  int lobbyId = 0;
  int mode = 0;
  std::string id;
  std::string _v;
  std::string tableId;
  RECORD(privateCode, name, image, facebookId, lobbyId, mode, id, _v, tableId)
};

// --- Chat between friends ---

// Body of GetPersonalMessages.
struct GetPersonalId {
  std::string userId;
  RECORD(userId)
};
using UnreadPersonalChatData = SocketReply<std::vector<InGameChatResponse>>;

// Body of RemoveChatMessages.
struct RemovePersonalData {
  std::vector<std::string> removeMessageIdArr;
  RECORD(removeMessageIdArr)
};

// A player's file of all that friends have written to them, and they to friends.
struct PersonalChatHistoryData {
  std::vector<ChatHistoryData> data;
  std::vector<std::string> unread;  // for each message that the player hasn't seen, whose it is
  RECORD(data, unread)
};
