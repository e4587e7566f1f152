/*
 * Keeps the private chats with friends. A text goes from the draft to the unsent ones, and
 * SendNext sends them one at a time for each friend, the reply starting the next. Messages come by
 * push or, after a connection, as those not delivered before; both ways end in Take, which sorts
 * out, stores and then lets the server delete them. The history is reached through History, which
 * loads the current player's file, while drafts and unsent texts stay outside that file. Listeners
 * learn of changes by the PERSONAL_CHAT event.
 */
#include "social/PersonalChatManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>

#include "app/BlockedPlayers.h"
#include "app/CSocketRegisterEventListener.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/OfPlayer.h"
#include "app/ToastManager.h"
#include "base/Cipher.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "net/CSocketHandler.h"
#include "net/PlayerProfile.h"
#include "net/SocketReply.h"
#include "net/TimeSynchronizer.h"
#include "social/FriendBanner.h"
#include "social/FriendRequests.h"
#include "social/PersonalChatUIScript.h"

COMPONENT(PersonalChatManager);

namespace {

constexpr double kPatience = 8;
constexpr size_t kIdLength = 24;

struct PersonalChats {
  std::string owner;  // once they have been read
  PersonalChatHistoryData personalChatHistoryData;
  std::map<std::string, std::string> drafts;  // by friend
  // One goes after the other, so that of several without a receipt only the first may have arrived.
  std::map<std::string, std::vector<std::string>> unsent;
  // Of each the last message without a receipt, by its id. It may have arrived.
  std::map<std::string, std::string> doubtful;
};

std::string FileOf(const std::string& player) {
  return Files::Inside(Of<Device>().DataFolder() + "/PersonalChat", player + ".dat").value_or("");
}

// The exchange notes the owner and compares in one step, so the file is read once and not at each
// call. If it can't be loaded, the history begins empty.
PersonalChatHistoryData& History() {
  auto& chats = OfPlayer<PersonalChats>();
  auto& player = ThePlayer().UserId();
  if (std::exchange(chats.owner, player) != player)
    chats.personalChatHistoryData =
        Files::Load<PersonalChatHistoryData>(FileOf(player)).value_or(PersonalChatHistoryData());
  return chats.personalChatHistoryData;
}

// The result matters to Take: as long as this fails, the server must keep its messages.
bool SaveLocalPersonalChatData() {
  constexpr bool kForNobodyElse = true;
  return Files::Write(FileOf(ThePlayer().UserId()), ToJson(History()), kForNobodyElse);
}

// The friend's id is stored as tableId. The pointer leads into a vector and holds only until a
// chat is added or removed.
ChatHistoryData* Find(const std::string& friendId) {
  auto& chats = History().data;
  auto found = std::ranges::find(chats, friendId, &ChatHistoryData::tableId);
  return found == chats.end() ? nullptr : &*found;
}

void AddToChatHistory(const std::string& friendId, const InGameChatResponse& message) {
  // Looked up again afterwards, because adding a chat may move the others.
  if (!Find(friendId)) History().data.push_back({friendId, {}});
  Find(friendId)->chatList.push_back(message);
}

// A message that was changed before it came again.
void ForgetEarlierForm(const InGameChatResponse& message) {
  auto chat = Find(message.sender);
  // The same id with another text replaces the old message. One unread mark goes with it, and Take
  // sets a new one unless the chat is open, so two unread stay two.
  if (!chat || !std::erase_if(chat->chatList, [&](auto& one) { return one.id == message.id; })) return;
  auto& unread = History().unread;
  if (auto it = std::ranges::find(unread, message.sender); it != unread.end()) unread.erase(it);
}

// Two players at one device have switches of their own. A set one keeps the friend's messages out.
std::string SwitchOf(const std::string& friendId) {
  return "ChatWith_" + friendId + "_" + ThePlayer().UserId();
}

void TellOfNews() {
  EventManager::Instance()->ExecuteEvent(EClientEvent::PERSONAL_CHAT);
}

}  // namespace

void PersonalChatManager::OnStart() {
  CSocketRegisterEventListener::Instance()->Register(
      PushReceiver::PersonalChatManager, ESocketCallType::PersonalChat,
      SocketCallback(this, &PersonalChatManager::InGameChatOnResponse));
  EventManager::Instance()->RegisterEvent(EClientEvent::READ_UNDELIVERD_MSG,
                                          Handler(this, &PersonalChatManager::ReadUndeliverMessage));
  // Messages sent while this player was away produce no push later, so they are asked for at each
  // connection.
  CSocketHandler::Instance()->SocketConnectionActions += {this, [this](SOCKET_STATE state) {
                                                            if (state == SOCKET_STATE::Connected)
                                                              ReadUndeliverMessage();
                                                          }};
}

// --- What there is ---

const std::vector<InGameChatResponse>& PersonalChatManager::With(const std::string& friendId) const {
  // Static, because a reference is returned and must outlive the call for friends without a chat.
  static const std::vector<InGameChatResponse> nothing;
  auto chat = Find(friendId);
  return chat ? chat->chatList : nothing;
}

// The sender is noted once for each unread message, so an id that stands there three times means
// 3.
int PersonalChatManager::UnreadFrom(const std::string& friendId) const {
  return int(std::ranges::count(History().unread, friendId));
}

// Nobody can open the chat with somebody who is no friend any more.
bool PersonalChatManager::HasUnread() const {
  auto& lists = OfPlayer<FriendLists>();
  return std::ranges::any_of(History().unread, [&](auto& id) { return lists.IsFriend(id); });
}

// From here on Take sets no unread mark for this friend, and a push shows no banner.
void PersonalChatManager::SetOpened(const std::string& friendId) {
  openedChatPlayerId = friendId;
  if (banner && bannerOf == friendId) banner->Close();
  // If nothing was unread, the file needs no writing and nobody needs telling.
  if (std::erase(History().unread, friendId) == 0) return;
  SaveLocalPersonalChatData();
  TellOfNews();
}

void PersonalChatManager::DeleteLocalPersonalChatData(const std::string& friendId) {
  std::erase_if(History().data, [&](auto& chat) { return chat.tableId == friendId; });
  std::erase(History().unread, friendId);
  // The switch goes too, so it doesn't outlast the chat it belonged to.
  Of<Device>().Protected().Delete(SwitchOf(friendId));
  SaveLocalPersonalChatData();
  TellOfNews();
}

bool PersonalChatManager::IsChatOn(const std::string& friendId) const {
  // Two things can keep a chat shut, the switch and a block, and neither may be there.
  return !Of<Device>().Protected().GetBool(SwitchOf(friendId)) && !BlockedPlayers().IsChatBlocked(friendId);
}

void PersonalChatManager::SetChatOn(const std::string& friendId, bool on) {
  // Stored the other way round, since a set switch means off. Turning the chat on also lifts a
  // block, or IsChatOn would still say no.
  Of<Device>().Protected().Set(SwitchOf(friendId), !on);
  if (on) BlockedPlayers().UnBlockAll(friendId);
}

// --- Sending ---

std::string& PersonalChatManager::Draft(const std::string& friendId) {
  return OfPlayer<PersonalChats>().drafts[friendId];
}

void PersonalChatManager::SendDraft(const std::string& friendId) {
  auto& unsent = OfPlayer<PersonalChats>().unsent[friendId];
  // The exchange leaves the draft empty, ready for the next words, while this text waits in line.
  unsent.emplace_back(Trim(std::exchange(Draft(friendId), "")));
  // Sends only if nothing else is in line. With two there, the first is still on its way, and its
  // reply calls SendNext.
  if (unsent.size() == 1) SendNext(friendId);
  TellOfNews();
}

// Needs at least one unsent text for this friend, as it takes the first without looking.
void PersonalChatManager::SendNext(const std::string& friendId) {
  std::string player = ThePlayer().UserId();
  auto& chats = OfPlayer<PersonalChats>();
  // A text whose receipt was lost goes out again under its old id, so that the receiver can tell
  // it from a new message. The entry is emptied, or the following message would get the same id.
  std::string before = std::exchange(chats.doubtful[friendId], "");
  ChatSendingData message{.type = EChatMsgType::PERSONAL_MSG,
                          .msg = chats.unsent[friendId].front(),
                          .sender = player,
                          .receiverId = friendId,
                          .personalChatType = !OfPlayer<FriendLists>().IsGameFriend(friendId),
                          .id = before.empty() ? RandomId(kIdLength) : before};
  auto answered = [=, this](const std::string& answer) {
    auto& unsent = OfPlayer<PersonalChats>().unsent[friendId];
    // By now somebody else may be signed in. The reply must not touch their texts or land in their
    // history.
    if (player != ThePlayer().UserId() || unsent.empty()) return;
    SocketReply<InGameChatResponse> reply;
    // Some servers repeat what has arrived of it, others only confirm it.
    reply.data = {.sender = player,
                  .type = message.type,
                  .msg = message.msg,
                  .receiverId = friendId,
                  .id = message.id,
                  .messageTime = std::to_string(TimeSynchronizer::Instance()->CurrentTimeStamp())};
    // Read over the record filled in above, so that an answer which merely confirms still yields a
    // whole message for the history.
    ReadJson(answer, reply);
    if (reply.status == SocketStatus::Done) {
      AddToChatHistory(friendId, reply.data);
      SaveLocalPersonalChatData();
      // Several that came back together can be too long for one message: the rest follows in the next.
      unsent.front().erase(0, reply.data.msg.size());
      // If 200 of 260 bytes were accepted, the other 60 stay in front and go next, as a message
      // with an id of its own. If nothing but blanks remain, the entry is dropped, and the next
      // text follows.
      if (Trim(unsent.front()).empty()) unsent.erase(unsent.begin());
      if (!unsent.empty()) SendNext(friendId);
    } else {
      // The id is kept for the next attempt. Should this text have arrived after all, the longer
      // one sent later under the same id takes its place through ForgetEarlierForm.
      OfPlayer<PersonalChats>().doubtful[friendId] = message.id;
      ToastManager::Instance()->ShowToast("Something Went Wrong");
      auto& draft = Draft(friendId);  // where the next one may be begun already
      // Whatever is unsent returns to the draft in its old order, with newly begun words at the
      // end: "a" and "b" in line and "c" in the draft become "a b c". The line is then empty, so
      // the next SendDraft sends at once.
      if (!draft.empty()) unsent.push_back(draft);
      draft = fmt::format("{}", fmt::join(std::exchange(unsent, {}), " "));
      FriendRequests::Instance()->Fetch(ListType::GameFriend);  // perhaps they are none any more
    }
    TellOfNews();
  };
  SocketController::Emit(ESocketCallType::PersonalChat, message, {this, answered}, kPatience);
}

// --- Receiving ---

void PersonalChatManager::InGameChatOnResponse(const std::string& push) {
  InGameChatResponse message;
  if (!ReadJson(push, message)) return Log::Warning("a friend's message can't be read");
  // Take says whether the message was new and wanted. Repeats and friends who are switched off
  // thus raise no banner, nor does the chat that is open.
  if (Take({message}) && message.sender != openedChatPlayerId) ShowBanner(message);
}

void PersonalChatManager::ReadUndeliverMessage() {
  SocketController::Emit(ESocketCallType::GetPersonalMessages, GetPersonalId{ThePlayer().UserId()},
                         SocketCallback(this, &PersonalChatManager::UndeliverdMsgResponce), kPatience);
}

void PersonalChatManager::UndeliverdMsgResponce(const std::string& answer) {
  auto reply = FromJson<UnreadPersonalChatData>(answer);
  // After a failure nothing is taken or removed; the next connection asks again.
  if (reply.status == SocketStatus::Done) Take(reply.data);
}

bool PersonalChatManager::Take(std::vector<InGameChatResponse> messages) {
  // They can be here before the profile that tells who plays. With it they are asked for again.
  std::erase_if(messages, [](auto& message) { return message.receiverId != ThePlayer().UserId(); });
  // Nothing was meant for this player, so the server isn't told to remove anything.
  if (messages.empty()) return false;
  RemovePersonalData removeDataList;
  bool isNews = false;
  for (auto& message : messages) {
    // Noted before the tests below, so that repeats and messages from a chat that is off are
    // removed from the server as well, instead of coming back each time.
    removeDataList.removeMessageIdArr.push_back(message.id);
    // One whose receipt got lost comes again.
    bool isKnown = std::ranges::any_of(
        With(message.sender), [&](auto& one) { return one.id == message.id && one.msg == message.msg; });
    // A known id with a different text isn't a repeat. It passes here and replaces its earlier
    // form.
    if (isKnown || !IsChatOn(message.sender)) continue;
    ForgetEarlierForm(message);
    AddToChatHistory(message.sender, message);
    if (message.sender != openedChatPlayerId) History().unread.push_back(message.sender);
    isNews = true;
  }
  // What can't be written down here stays at the server.
  if (SaveLocalPersonalChatData())
    SocketController::Emit(ESocketCallType::RemoveChatMessages, removeDataList, {});
  Log::Info("{} messages of friends have come", messages.size());
  if (isNews) TellOfNews();
  return isNews;
}

void PersonalChatManager::ShowBanner(const InGameChatResponse& message) {
  auto sender = OfPlayer<FriendLists>().Friend(message.sender);
  // The message is stored and marked unread already; only the banner is left out, as there is no
  // record to show the sender from.
  if (!sender) {  // they have become one since the lists were asked for
    for (ListType list : {ListType::GameFriend, ListType::FbFriend}) FriendRequests::Instance()->Fetch(list);
    return;
  }
  // Of several messages the last one is told.
  if (banner && bannerOf == message.sender) banner->Close();
  FriendNews news{.who = Person::Of(*sender), .words = message.msg};
  news.write = {this, [id = message.sender] { PersonalChatUIScript::Open(id); }};
  // Banner and sender are set together, because SetOpened and the next message go by the sender to
  // decide whether to close it.
  banner = FriendBanner::Show(news);
  bannerOf = message.sender;
}
