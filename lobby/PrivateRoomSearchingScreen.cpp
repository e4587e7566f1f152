/*
 * Runs a friends' room from the first guest to the start of the match. Pushes, answers about the
 * table and a renewed join all end in Take, which replaces the list of players in TheMatch and
 * finds the owner. OnFrame redraws the texts and the start button from that state, heldUntil and
 * isPlay. A start goes from OnClickStart to the server, and the match begins when the connection
 * reports it to Begin. The second component asks before the player leaves.
 */
#include "lobby/PrivateRoomSearchingScreen.h"

#include <algorithm>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/AbbrevationUtility.h"
#include "app/Brag.h"
#include "app/CSocketRegisterEventListener.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/GameConfig.h"
#include "app/LocalizationManager.h"
#include "app/OfPlayer.h"
#include "app/PlayerNameUtils.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "base/Text.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "engine/ui/Painter.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "match/rules/Earnings.h"
#include "match/setup/PrivateRoom.h"
#include "match/setup/PrivateRoomRequest.h"
#include "match/setup/SeatPlayers.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "net/SocketReply.h"
#include "phone/ShareSheet.h"

COMPONENT(PrivateRoomSearchingScreen);
COMPONENT(LeavePrivateRoomScript);

namespace {

// kPatience is how long an answer is waited for, kFullRoomStarts how long a full room waits before
// it starts by itself, and kStartArrives how long the match may take to arrive after a granted
// start.
constexpr double kPatience = 5, kFullRoomStarts = 2, kStartArrives = 3;
constexpr int kNoRoom = 404;

std::string Said(const char* term) {
  return LocalizationManager::Instance()->GetTerm(term);
}

// Whoever has no game yet finds it behind the link.
std::string Invitation() {
  constexpr char kRoom = '6';
  return Fill(Said("private.invitation"), TheMatch().roomTableId.privateCode) + "\n" + ShareLink(kRoom);
}

// A lack of coins has a text of its own; for any other reason the caller's text is used.
std::string WhyRefused(const std::string& answer, const std::string& otherwise) {
  auto why = FromJson<ServerJoinRoomResponseError>(answer).data;
  return JoinRefusal(why.gameStatus) == JoinRefusal::TooFewCoins ? Said("ui.match.no-coins") : otherwise;
}

}  // namespace

void PrivateRoomSearchingScreen::OnCreate() {
  btnClose->onClick += {this, [] { ScreenFlow::Instance()->ShowScreen(EGameScreens::LEAVEROOM); }};
  SettingBtn->onClick += {this, [] { ScreenFlow::Instance()->ShowScreen(EGameScreens::GAMEPLAYSETTING); }};
  BtnStart->onClick += Handler(this, &PrivateRoomSearchingScreen::OnClickStart);
  BtnCopy->onClick += {this, [] {
                         Of<ShareSheet>().Copy(TheMatch().roomTableId.privateCode);
                         ToastManager::Instance()->ShowToast(Said("private.copied"));
                       }};
  BtnShare->onClick += {this, [] { Share(Of<Painter>().Picture()); }};
  // Offline, the tap ends with the notice. Otherwise, the general share sheet steps in if the
  // direct sending fails.
  BtnWhatssup->onClick += {this, [] {
                             if (!TellIfOffline() && !Of<ShareSheet>().Send(Invitation())) Share();
                           }};
  BtnAddFriend->onClick += Handler(this, &PrivateRoomSearchingScreen::Invite);
  // Each free seat does the same as the button for adding friends.
  for (auto& seat : freeSeats) seat->onClick += Handler(this, &PrivateRoomSearchingScreen::Invite);
  connection = Get<TableConnection>();
  connection->onStart += Handler(this, &PrivateRoomSearchingScreen::Begin);
  connection->onTable += Handler(this, &PrivateRoomSearchingScreen::OnTable);
  connection->onLost += {this, [] { ToastManager::Instance()->ShowConnectionToast(); }};
}

void PrivateRoomSearchingScreen::OnEnable() {
  if (!LudoController::Instance()) return;  // looked at alone
  isPlay = false;
  heldUntil = 0;
  // The three events share one receiver and one handler, so OnDisable can take them back with a
  // single call. Each of them is expected to carry the whole list of players, not just the one who
  // came or went.
  auto pushes = CSocketRegisterEventListener::Instance();
  for (auto event : {ESocketCallType::JoinRoom, ESocketCallType::LeaveRoom, ESocketCallType::PlayerLeft})
    pushes->Register(PushReceiver::PrivateRoomSearchingScreen, event,
                     SocketCallback(this, &PrivateRoomSearchingScreen::OnRoom));
  const std::string& code = TheMatch().roomTableId.privateCode;
  // A code shorter than the row of boxes leaves the rest blank: with 4 characters and 6 boxes, the
  // last two are emptied, which also clears what an earlier room showed there.
  for (size_t i = 0; i < digit.size(); ++i) digit[i]->Set(i < code.size() ? code.substr(i, 1) : "");
  ShowOwner();
}

void PrivateRoomSearchingScreen::OnDisable() {
  // The listener may be gone before this screen when the scene closes.
  if (auto pushes = CSocketRegisterEventListener::Instance())
    pushes->Unregister(PushReceiver::PrivateRoomSearchingScreen);
}

// What can be done changes also with the time and the connection.
void PrivateRoomSearchingScreen::OnFrame() {
  if (LudoController::Instance()) ShowOwner();
}

// --- Who is here ---

void PrivateRoomSearchingScreen::OnRoom(const std::string& push) {
  auto room = FromJson<JoinLobbyPmpData>(push);
  // The last match may still have something to say.
  if (room._tableId == TheMatch().roomTableId.tableId) Take(room.players, room._owner);
}

void PrivateRoomSearchingScreen::OnTable(const RoomTableId& table) {
  // The answer counts only if it is about this table and the table still waits. In any other case
  // the player joins again by the code, which TheMatch still holds.
  bool isHere = table.tableId == TheMatch().roomTableId.tableId;
  if (isHere && table.gameStatus == ELUDO_GAME_STATUS::WAITING) return Take(table.players, table._owner);
  // Whoever was away for long has lost the seat, but the others may still be there.
  ServerJoinRoom room;
  room.privateCode = TheMatch().roomTableId.privateCode;
  SocketController::Emit(ESocketCallType::JoinRoom, room,
                         SocketCallback(this, &PrivateRoomSearchingScreen::OnBack), kPatience);
}

void PrivateRoomSearchingScreen::OnBack(const std::string& answer) {
  auto ludo = LudoController::Instance();
  // The answer may come up to kPatience later, when the screen is closed or the player is on the
  // way out. It must not seat them again then.
  if (!IsActive() || ludo->IsLeaving()) return;
  auto reply = FromJson<ServerJoinRoomResponse>(answer);
  // Silence isn't a refusal: the room may still exist, so the connection is checked and nobody is
  // sent away.
  if (reply.status == SocketStatus::NoAnswer) return connection->Check();
  // An answer without data is treated like a refusal, since there would be no players to take
  // over.
  if (reply.status != SocketStatus::Done || !reply.data)
    return ludo->SendToMainMenu(WhyRefused(answer, "Room Expired!"));
  Take(reply.data->players, reply.data->_owner);
}

void PrivateRoomSearchingScreen::Take(const std::vector<PlayerJoinedData>& players,
                                      const std::string& owner) {
  auto& match = TheMatch();
  // Compares with the former list, so it has to run before playerJoined is replaced below. With A
  // and B known, a list of A, B and C has a newcomer; a list of A alone has none, and then neither
  // the sound nor the waiting time starts again.
  bool hasCome = std::ranges::any_of(players, [&](auto& player) {
    return std::ranges::find(match.playerJoined, player._userId, &PlayerJoinedData::_userId) ==
           match.playerJoined.end();
  });
  auto seat = std::ranges::find(players, owner, &PlayerJoinedData::_userId);
  // An owner who isn't in the list leaves an empty entry, so the data of an earlier owner doesn't
  // linger.
  OfPlayer<PrivateRoom>().PWFOwnerData = seat == players.end() ? PlayerJoinedData() : *seat;
  match.playerJoined = players;
  if (hasCome) {
    heldUntil = Of<Stage>().Time() + TheConfig().start.delayForStartGameOnJoinPlayer;
    PlaySound(EGameSfx::PLAYER_FOUND);
    // Each newcomer takes back a start that was already planned, so at most one is pending. A new
    // one is planned only on the owner's device and only when every seat is taken, as with 4 of 4.
    CancelCalls(&PrivateRoomSearchingScreen::OnClickStart);
    if (IsOwner() && int(players.size()) == match.playerTap.NoOfPlayers)
      CallLater(kFullRoomStarts, &PrivateRoomSearchingScreen::OnClickStart);
  }
  // Seats and listeners are told last, when the new list and its owner are both in place.
  SeatPlayers();
  EventManager::Instance()->ExecuteEvent(EMenuUI::UPDATECHALLENGEDATA);
}

bool PrivateRoomSearchingScreen::IsOwner() const {
  return OfPlayer<PrivateRoom>().PWFOwnerData._userId == ThePlayer().UserId();
}

bool PrivateRoomSearchingScreen::IsHeld() const {
  // OnEnable sets heldUntil to 0, so a room that has just been opened holds nobody back until a
  // newcomer is noticed.
  return Of<Stage>().Time() < heldUntil;
}

// As over the board: the winner gets bricks, the more, the more of them play. Nobody plays alone.
void PrivateRoomSearchingScreen::ShowPrize() {
  auto& match = TheMatch();
  if (!match.selectedLobbyData) return;
  // An owner who is still alone sees the prize for two, the smallest match there can be. With
  // three in the room, the prices for three are used.
  int players = std::max(2, int(match.playerJoined.size()));
  // The first entry is the winner's; if there is none, the former text stays.
  auto& bricks = PricesFor(match.selectedLobbyData->rewards, players).bricks;
  if (!bricks.empty()) prize->Set(AbbrevationUtility::AbbreviateNumber(bricks.front()));
}

// Worked out afresh on each frame, so nothing has to announce a change. For example, an owner with
// two guests sees the waiting text and the terms while the room is held, then the start button in
// place of the terms. Without a connection the guests count as absent, which hides the button too.
void PrivateRoomSearchingScreen::ShowOwner() {
  auto& match = TheMatch();
  int bet = match.selectedLobbyData ? match.selectedLobbyData->betCoins : 0;
  for (auto& amount : {Txt_Amount, stake}) amount->Set(AbbrevationUtility::AbbreviateNumber(bet));
  rules->SetTerm(match.playerTap.SubModeType == EModeType::QUICK ? "ui.quick" : "ui.classic");
  ShowPrize();
  bool isConnected = CSocketHandler::Instance()->SocketCurrentState() == SOCKET_STATE::Connected;
  bool hasGuests = isConnected && match.playerJoined.size() > 1;
  crown->SetShown(hasGuests);
  Text_OwnerDetails->align = hasGuests ? TextAlign::Start : TextAlign::Center;
  if (!hasGuests)
    Text_OwnerDetails->SetTerm(isConnected ? "private.waiting" : "629");
  else if (!IsOwner())
    Text_OwnerDetails->SetTerm("private.starts",
                               {PlayerNameUtils::InGameName(OfPlayer<PrivateRoom>().PWFOwnerData.name)});
  else
    Text_OwnerDetails->SetTerm(IsHeld() ? "160" : "private.you-start");
  bool canStart = hasGuests && IsOwner() && !IsHeld();
  BtnStart->Object().SetShown(canStart);
  terms->SetShown(!canStart);
  // Once the server has been asked, the button stays visible but takes no second tap.
  BtnStart->SetUsable(!isPlay);
}

// --- The start ---

void PrivateRoomSearchingScreen::OnClickStart() {
  // Reached by a tap and also by the planned start of a full room, so all conditions are tested
  // here again and not left to the button.
  if (isPlay || TellIfOffline()) return;
  if (IsHeld())
    return ToastManager::Instance()->ShowToast("Game is getting ready", ToastMsgType::Non_Sequential);
  // Set before the request goes out, so that a tap and the planned start can't both ask.
  isPlay = true;
  auto& room = TheMatch().roomTableId;
  SocketController::Emit(ESocketCallType::StartGame, PrivateGameStartEmit{room.tableId, room.privateCode},
                         SocketCallback(this, &PrivateRoomSearchingScreen::OnStarted), kPatience);
}

void PrivateRoomSearchingScreen::OnStarted(const std::string& answer) {
  auto reply = FromJson<ServerJoinRoomResponseError>(answer);
  // The push brings the match; should it get lost, the server is asked.
  if (reply.status == SocketStatus::Done)
    return connection->CallLater(kStartArrives, &TableConnection::Check);
  // The start has failed or its outcome is unknown, so the owner may try again, unless the room
  // itself is gone.
  isPlay = false;
  if (reply.status == SocketStatus::NoAnswer) return connection->Check();
  if (reply.status == kNoRoom) return LudoController::Instance()->SendToMainMenu();
  ToastManager::Instance()->ShowToast(WhyRefused(answer, Said("private.nobody-here")));
}

void PrivateRoomSearchingScreen::Begin(const StartGameData& start) {
  LudoController::Instance()->BeginOnline(start);
  // The stake is reported here and not when the start is asked for, so a refused start isn't
  // counted as coins spent. Without a chosen lobby there is no amount to report.
  if (auto& lobby = TheMatch().selectedLobbyData)
    FirebaseAnalyticEvents::GameEconomyTrackingEvent(
        ANALYTIC_EVENTS::coins_spend, GameEconomyKeyEvents::online_game_entry, lobby->betCoins);
}

void PrivateRoomSearchingScreen::Invite() {
  // A full room has no seat to offer, so the tap does nothing. The size is tested first, which
  // spares the offline notice in that case.
  if (int(TheMatch().playerJoined.size()) >= TheMatch().playerTap.NoOfPlayers || TellIfOffline()) return;
  ScreenFlow::Instance()->ShowScreen(EGameScreens::PRIVATE_FIREND_INVITE);
}

void PrivateRoomSearchingScreen::Share(const std::string& picture) {
  if (TellIfOffline()) return;
  std::string place = Of<ShareSheet>().Share(Invitation(), picture);
  // An empty place means that no target can be named; the player is then told that the invitation
  // was copied.
  ToastManager::Instance()->ShowToast(place.empty() ? Said("private.copied")
                                                    : Fill(Said("result.shared"), place));
}

void LeavePrivateRoomScript::OnCreate() {
  btnYes->onClick += Handler(this, &LeavePrivateRoomScript::OnYes);
  BtnNo->onClick += {this, [] { ScreenFlow::Instance()->ShowPrevScreen(); }};
}

void LeavePrivateRoomScript::OnYes() {
  // Blocks a second tap, which would leave twice.
  btnYes->SetUsable(false);
  ScreenFlow::Instance()->ShowPrevScreen();
  // Offline, the server can't be told now, so the table's id is handed over to be reported once
  // the connection is back. This comes before BackClicked, which starts the way out of the match.
  if (!InternetReachability::Instance()->IsOnline())
    PrivateRoomRequest::Instance()->LeaveWhenConnected(TheMatch().roomTableId.tableId);
  LudoController::Instance()->BackClicked();
}
