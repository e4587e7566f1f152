/*
 * Opens or enters a friends' room through the server, and gives back a seat that was left without
 * a connection. Create and JoinRoomCall share AskingForSeat as a lock: they begin it before they
 * emit, and CanGoOn ends it when the answer is handled. Good answers meet in Enter, which fills a
 * PRIVATE MatchOrder and begins it; the others are told apart by their status. LeaveWhenConnected
 * starts a loop of its own between AskForLeftTable and GiveSeatBack, which ends when the server no
 * longer keeps the seat or Enter has cleared the left table.
 */
#include "match/setup/PrivateRoomRequest.h"

#include <algorithm>

#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/LocalizationManager.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "engine/template/Templates.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "match/setup/AskingForSeat.h"
#include "match/setup/Bet.h"
#include "match/setup/MatchOrder.h"
#include "match/setup/PrivateRoom.h"
#include "match/setup/ServerMatch.h"
#include "match/setup/TableRequest.h"
#include "match/setup/WayBack.h"
#include "net/InternetReachability.h"
#include "net/SocketController.h"
#include "net/SocketReply.h"

COMPONENT(PrivateRoomRequest);

namespace {

constexpr double kPatience = 5, kAskAgain = 2;
constexpr int kSeats = 4;

void Enter(const std::string& tableId, const std::string& code, EModeType mode, int lobbyId,
           const std::vector<PlayerJoinedData>& players, const std::string& owner) {
  // An open match is left before the order overwrites TheMatch().
  if (auto match = LudoController::Instance()) match->LeaveForFriends();
  // The owner may be missing among the players; an empty entry then replaces the owner of the
  // former room.
  auto seat = std::ranges::find(players, owner, &PlayerJoinedData::_userId);
  OfPlayer<PrivateRoom>().PWFOwnerData = seat == players.end() ? PlayerJoinedData() : *seat;
  // Ends a GiveSeatBack loop that still runs for a table left earlier. Otherwise it could give up
  // the seat of a player who has just come back to that very table.
  OfPlayer<WayBack>().left.clear();
  MatchOrder order{.type = EGameType::PRIVATE, .mode = mode, .players = kSeats, .seats = players};
  // A lobby that isn't found leaves order.lobby empty, and the room opens all the same.
  if (auto lobby = LobbyOf(EGameType::PRIVATE, mode, lobbyId)) order.lobby = *lobby;
  order.tableId = tableId;
  order.privateCode = code;
  order.Begin();
}

// The way to a table begins in the menu, which offers it to whoever comes from another one.
void AskForSeat() {
  auto match = LudoController::Instance();
  if (!match) return WayBack::Go();
  // Only an offline match is given up; an online one is merely left for the menu.
  if (!match->IsOnline()) match->GiveUp();
  match->GoToMainMenu();
}

// Two have invited each other, and the other one was quicker to come.
bool IsHere(const std::string& friendId) {
  // TheMatch() outlives its board, so its seats count only while a LudoController is there.
  return LudoController::Instance() &&
         std::ranges::count(TheMatch().playerJoined, friendId, &PlayerJoinedData::_userId) > 0;
}

// Whoever was to be challenged hears of the room that was opened for it.
void InviteFriend(const RoomData& room) {
  // Taken and emptied in one step, so that the friend isn't invited again into the next room.
  std::string id = std::exchange(OfPlayer<PrivateRoom>().receiverId, {});
  int kind = OfPlayer<PrivateRoom>().InviteType;
  if (id.empty()) return;
  EventManager::Instance()->ExecuteEvent(EInivte::SetInviteData, room.privateCode, room.tableId, id, kind);
}

}  // namespace

void PrivateRoomRequest::Create(const ServerGameInit& room) {
  // IsOn is asked first, so a second tap during a request is dropped without a word about the
  // connection.
  if (OfPlayer<AskingForSeat>().IsOn() || TellIfOffline()) return;
  // Kept for OnCreated, which hands it to Enter.
  mode = room.mode;
  OfPlayer<AskingForSeat>().Begin();
  SocketController::Emit(ESocketCallType::CreateRoom, room,
                         SocketCallback(this, &PrivateRoomRequest::OnCreated), kPatience);
}

void PrivateRoomRequest::JoinRoomCall(const std::string& privateCode, const std::string& tableId,
                                      const InitTokenPositions& tokens, const std::string& friendId) {
  if (OfPlayer<AskingForSeat>().IsOn() || TellIfOffline()) return;
  // Set on every join, also to empty, so that Refuse never compares with the inviter of an earlier
  // one.
  invitedBy = friendId;
  ServerJoinRoom room{tokens};
  room.privateCode = privateCode;
  room.tableId = tableId;
  OfPlayer<AskingForSeat>().Begin();
  SocketController::Emit(ESocketCallType::JoinRoom, room,
                         SocketCallback(this, &PrivateRoomRequest::JoinRoomResponse), kPatience);
}

// What goes wrong in the same way for all requests.
bool PrivateRoomRequest::CanGoOn(int status) {
  // This comes before any return; otherwise the lock would stay on, and Create and JoinRoomCall
  // would stop at their first line.
  OfPlayer<AskingForSeat>().End();
  if (status == SocketStatus::NoAnswer) {
    // It may have been lost, and the player has a seat without knowing.
    AskForSeat();
    return false;
  }
  // Other statuses, a refusal among them, count as going on here, and the callers sort them out.
  if (!SocketStatus::IsMaintenance(status)) return true;
  ScreenFlow::Instance()->ShowPopup(EPopup::UNDERMANTAINCE);
  return false;
}

void PrivateRoomRequest::OnCreated(const std::string& answer) {
  auto reply = FromJson<ServerCreateRoom>(answer);
  if (!CanGoOn(reply.status)) return;
  if (reply.status == SocketStatus::Refused) return TableRequest::Instance()->FindOutWhy();
  // The players must not be empty, since the first of them is taken as the owner below.
  if (reply.status != SocketStatus::Done || !reply.data || reply.data->players.empty())
    return ToastManager::Instance()->ShowToast("Something Went Wrong");
  auto& room = *reply.data;
  Enter(room.tableId, room.privateCode, mode, room.lobbyId, room.players, room.players[0]._userId);
  InviteFriend(room);
}

void PrivateRoomRequest::JoinRoomResponse(const std::string& answer) {
  // The status is read by itself first, because the data of a refusal has another shape than that
  // of a room.
  int status = FromJson<ServerJoinRoomResponseError>(answer).status;
  if (!CanGoOn(status)) return;
  if (status == SocketStatus::Refused) return Refuse(FromJson<ServerJoinRoomResponseError>(answer).data);
  auto reply = FromJson<ServerJoinRoomResponse>(answer);
  if (status != SocketStatus::Done || !reply.data)
    return ToastManager::Instance()->ShowToast("Something Went Wrong");
  auto& room = *reply.data;
  // It has begun while the player was away.
  if (room.gameStatus != ELUDO_GAME_STATUS::WAITING) return AskForSeat();
  Enter(room._tableId, room.privateCode, room.mode, room.lobbyId, room.players, room._owner);
}

void PrivateRoomRequest::LeaveWhenConnected(const std::string& tableId) {
  // Needs an open board, as its controller tells whether the match had begun.
  bool hasBegun = LudoController::Instance()->gameStarted;
  // Noted before the asking starts, since GiveSeatBack stops as soon as it finds this empty.
  OfPlayer<WayBack>().left = tableId;
  OfPlayer<WayBack>().leftAs = hasBegun ? ELUDO_GAME_STATUS::RUNNING : ELUDO_GAME_STATUS::WAITING;
  AskForLeftTable();
}

Routine PrivateRoomRequest::AskForLeftTable() {
  // Nothing is sent before the connection is live, so kPatience doesn't run out while the player
  // is still offline.
  co_await Until([] { return InternetReachability::Instance()->IsLive(); });
  SocketController::Emit(ESocketCallType::RunningGame,
                         SocketCallback(this, &PrivateRoomRequest::GiveSeatBack), kPatience);
}

// A line that has just come back often breaks again, so it is asked until the server keeps no seat.
void PrivateRoomRequest::GiveSeatBack(const std::string& answer) {
  auto& wayBack = OfPlayer<WayBack>();
  auto reply = FromJson<CheckResumeGame>(answer);
  bool isKept = wayBack.HasLeft(reply.data);
  // A missing answer proves nothing and leads to another try. An answer that doesn't show the left
  // table ends the loop.
  if (wayBack.left.empty() || (reply.status != SocketStatus::NoAnswer && !isKept)) return;
  // The reply to PlayerLeft is ignored; the next RunningGame answer shows whether it worked. If
  // the table is still kept, PlayerLeft goes out and the question is repeated after 2; once the
  // table is gone from the answer, the line above returns.
  if (isKept)
    SocketController::Emit(ESocketCallType::PlayerLeft, SocketCallback(this, [](const std::string&) {}));
  CallLater(kAskAgain, &PrivateRoomRequest::AskForLeftTable);
}

void PrivateRoomRequest::Refuse(const ResponseErrorData& why) {
  if (IsHere(invitedBy)) return;
  constexpr std::pair<JoinRefusal, const char*> kReasons[] = {
      {JoinRefusal::NotYetStarted, "Match not yet started"},
      {JoinRefusal::AlreadyStarted, "Match has already been started"},
      {JoinRefusal::VersionMismatch, "Version Mismatch"},
      {JoinRefusal::NoSuchRoom, "Invalid Code or Room Does not exists"},
      {JoinRefusal::Expired, "Room Expired!"},
      {JoinRefusal::Completed, "Game Completed"},
      {JoinRefusal::Full, "This room is full, try another room code"},
  };
  auto texts = LocalizationManager::Instance();
  // Stays when gameStatus fits none of the reasons below.
  std::string said = "Something Went Wrong";
  // Returns before the toast, as CantBet deals with this refusal instead.
  if (JoinRefusal(why.gameStatus) == JoinRefusal::TooFewCoins) return CantBet(why.lobbyCoins);
  // This reason isn't in kReasons, so the loop below doesn't replace its text.
  if (JoinRefusal(why.gameStatus) == JoinRefusal::TooManyTries)
    said = texts->GetTerm("private.too-many-tries");
  for (auto& [reason, words] : kReasons)
    if (int(reason) == why.gameStatus) said = words;
  ToastManager::Instance()->ShowToast(said);
}
