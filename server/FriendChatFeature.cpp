/*
 * Stores a message for its receiver and pushes it at once, so that a receiver who is offline can
 * fetch it later. Write checks the friendship, saves and pushes; Kept lists what is waiting, and
 * Forget deletes what the client says it has. Reading alone removes nothing.
 */
#include "base/Cipher.h"
#include "base/Text.h"
#include "server/Friends.h"
#include "server/GameServer.h"
#include "server/Names.h"
#include "social/FriendRecords.h"

// What friends write to each other. A message is kept until its receiver has it.

namespace {

constexpr size_t kIdLength = 24;
constexpr int kMostKept = 200;  // for one player; the oldest go

Json Write(Call& call) {
  auto wish = call.Body<ChatSendingData>();
  auto& server = call.server;
  auto receiver = server.players.Find(wish.receiverId);
  // Has also accepts two players who name each other on Facebook, without a row in friends.
  if (!receiver || !Friends(server, call.player).Has(*receiver))
    throw Refusal("only friends can be written to");
  InGameChatResponse message;
  message.msg = CutMessage(wish.msg);
  if (Trim(message.msg).empty()) throw Refusal("there is nothing to say");
  // Keeping the client's id makes a repeated message replace the stored one. The upsert's WHERE
  // leaves a row alone if its id belongs to a message for another receiver.
  message.id = wish.id.size() == kIdLength ? wish.id : RandomId(kIdLength);
  message.sender = call.player.id;
  message.receiverId = receiver->id;
  message.type = EChatMsgType::PERSONAL_MSG;
  message.personalChatType = wish.personalChatType;
  message.messageTime = std::to_string(server.Now());
  message.pImg = call.player.profile.pImg;
  message.sEquippedItem = call.player.profile.equippedItem;
  // One without a receipt comes again, perhaps in other words.
  server.database.Change(
      "INSERT INTO messages VALUES(?, ?, ?, ?) ON CONFLICT(id) DO UPDATE SET message = excluded.message "
      "WHERE player = excluded.player",
      {message.id, receiver->id, server.Now(), ToJson(message)});
  // The highest rowids stay: with 201 messages the one stored first goes. A repeated message keeps
  // its rowid and so its place.
  server.database.Change(
      "DELETE FROM messages WHERE player = ?1 AND rowid NOT IN "
      "(SELECT rowid FROM messages WHERE player = ?1 ORDER BY rowid DESC LIMIT ?2)",
      {receiver->id, kMostKept});
  server.live.Push(receiver->id, ESocketCallType::PersonalChat, message);
  return ToTree(message);
}

Json Kept(Call& call) {
  std::vector<InGameChatResponse> messages;
  for (auto& row : call.server.database.Ask("SELECT message FROM messages WHERE player = ? ORDER BY rowid",
                                            {call.player.id}))
    messages.push_back(FromJson<InGameChatResponse>(row[0].Text()));
  return ToTree(messages);
}

Json Forget(Call& call) {
  // The player is part of the condition, so an id from somebody else's messages deletes nothing.
  for (auto& id : call.Body<RemovePersonalData>().removeMessageIdArr)
    call.server.database.Change("DELETE FROM messages WHERE player = ? AND id = ?", {call.player.id, id});
  return {};
}

}  // namespace

Feature FriendChatFeature(GameServer&) {
  using enum ESocketCallType;
  return {{}, {{PersonalChat, Write}, {GetPersonalMessages, Kept}, {RemoveChatMessages, Forget}}, {}};
}
