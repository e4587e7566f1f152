#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"
#include "net/EquippedItem.h"

enum class EChatMsgType {
  NONE,
  QUICK,
  EMOJI,
  LIVE,
  REMATCH,
  TWO_P_RESULT_MSG,
  TWO_P_RESULT_EMOJI,
  FOUR_P_RESULT_MSG,
  FOUR_P_RESULT_EMOJI,
  GIFT,
  PERSONAL_MSG,
};
ENUM_NAMES(EChatMsgType, NONE, QUICK, EMOJI, LIVE, REMATCH, TWO_P_RESULT_MSG, TWO_P_RESULT_EMOJI,
           FOUR_P_RESULT_MSG, FOUR_P_RESULT_EMOJI, GIFT, PERSONAL_MSG)

// What a client sends. In a match the sender stays empty: the server knows who speaks.
struct ChatSendingData {
  EChatMsgType type = EChatMsgType::NONE;
  int index = 0;  // the text, emoji or gift, by type
  std::string msg;
  std::string sender;
  std::string receiverId;
  int sendAll = 0;  // 1: a gift to everybody else
  int personalChatType = 0;
  std::string id{};  // of a message to a friend: one that is sent again arrives once
  RECORD(type, index, msg, sender, receiverId, sendAll, personalChatType, id)
};

// A message as the server hands it on.
struct InGameChatResponse {
  std::string sender;
  EChatMsgType type = EChatMsgType::NONE;
  int index = 0;
  std::string msg;
  std::string receiverId;
  int sendAll = 0;
  std::string id;
  std::string messageTime;  // the server's milliseconds, in decimal
  int personalChatType = 0;
  std::string pImg;
  EquippedItem sEquippedItem;
  std::optional<int64_t> coins{};  // in a match, what the sender has left
  RECORD(sender, type, index, msg, receiverId, sendAll, id, messageTime, personalChatType, pImg,
         sEquippedItem, coins)
};

// All that was said at one table, or with one friend: then the id is the friend's.
struct ChatHistoryData {
  std::string tableId;
  std::vector<InGameChatResponse> chatList;
  RECORD(tableId, chatList)
};

struct EventResponceData {
  int status = 0;
  RECORD(status)
};
