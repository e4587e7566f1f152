#include "match/online/OnlineGenericEventReceiver.h"

#include <algorithm>

#include "app/NoInternetPopup.h"
#include "app/OfPlayer.h"
#include "app/PreferenceKeys.h"
#include "app/SceneTransition.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "match/board/MatchRewards.h"
#include "match/online/OnlineEventReceiver.h"
#include "match/setup/PrivateRoomRequest.h"
#include "match/setup/SeatPlayers.h"
#include "match/setup/ServerMatch.h"
#include "match/setup/TableRequest.h"
#include "match/setup/WayBack.h"
#include "menu/LastMatch.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/SocketController.h"
#include "net/SocketReply.h"

COMPONENT(OnlineGenericEventReceiver);

namespace {

constexpr double kAskAgain = 3, kPatience = 5;

bool BoardWaits() {
  auto ludo = LudoController::Instance();
  return ludo && ludo->IsWaiting();
}

// The result is up. The machine has come to its end there, so another match needs a board of its own.
bool IsResultUp() {
  auto ludo = LudoController::Instance();
  return ludo && ludo->Machine().Is(LudoStateType::ShowResultState);
}

// A match on this device isn't disturbed by one on the server.
bool PlaysHere() {
  auto ludo = LudoController::Instance();
  return ludo && !ludo->IsOnline();
}

}  // namespace

void OnlineGenericEventReceiver::OnStart() {
  CSocketHandler::Instance()->SocketConnectionActions +=
      Handler(this, &OnlineGenericEventReceiver::SocketConnected);
}

void OnlineGenericEventReceiver::SocketConnected(SOCKET_STATE state) {
  auto ludo = LudoController::Instance();
  // In the menu the queue of its popups asks, and while players are being seated the searching screen.
  if (state == SOCKET_STATE::Connected && ludo && ludo->IsOnline() && !BoardWaits()) DoGameSync();
}

// The player comes back to the game, and the match may have ended meanwhile.
void OnlineGenericEventReceiver::OnFocus(bool focused) {
  auto table = BoardController::Instance();
  if (!focused || !table || table->board.player.empty() || !TheMatch().IsOnline()) return;
  EPlayerState own = table->board.OwnSeat().status;
  bool isOver = own == EPlayerState::WON || own == EPlayerState::LOST;
  if (isOver && !TheLastMatch().hasSeenResult) DoGameSync();
}

void OnlineGenericEventReceiver::DoGameSync() {
  auto socket = CSocketHandler::Instance();
  // A connection that has just come back stays: whether the server is well is asked at this moment.
  if (!InternetReachability::Instance()->IsReachable() &&
      socket->SocketCurrentState() != SOCKET_STATE::Connected)
    return socket->StartReconnecting();
  doGameSyncRoutine.Stop();
  doGameSyncRoutine = AskWhenConnected();
}

Routine OnlineGenericEventReceiver::AskWhenConnected() {
  co_await Until([] { return InternetReachability::Instance()->IsOnline(); });
  if (PlaysHere()) co_return;
  SocketController::Emit(ESocketCallType::RunningGame,
                         SocketCallback(this, &OnlineGenericEventReceiver::OnRunningGame), kPatience);
}

void OnlineGenericEventReceiver::AskLater() {
  CancelCalls(&OnlineGenericEventReceiver::DoGameSync);
  CallLater(kAskAgain, &OnlineGenericEventReceiver::DoGameSync);
}

void OnlineGenericEventReceiver::OnRunningGame(const std::string& answer) {
  if (PlaysHere()) return;
  auto reply = FromJson<CheckResumeGame>(answer);
  if (reply.status == SocketStatus::NoAnswer) return AskLater();
  auto& running = reply.data;
  if (running.tableId.empty()) return OnNoTable();
  TheMatch().roomTableId.tableId = running.tableId;
  if (IsIn(EScene::Menu)) return OnRunningGameInMenu(running);
  if (running.gameStatus == ELUDO_GAME_STATUS::COMPLETED) return FetchResult();
  auto own = OwnSeat(running.players);
  bool plays = own && (own->status == EPlayerState::PLAYING || own->status == EPlayerState::WON);
  if (running.gameStatus == ELUDO_GAME_STATUS::RUNNING && plays) EmitGameSync(running.tableId);
}

// Whoever is on the way to their table comes there; all others are asked whether they want to.
void OnlineGenericEventReceiver::OnRunningGameInMenu(const RoomTableId& running) {
  if (!WayBack::IsOpen(running)) return onTableGone(running.gameStatus == ELUDO_GAME_STATUS::COMPLETED);
  if (!WayBack::IsGoing()) return OfPlayer<WayBack>().Offer(running);
  if (running.gameStatus == ELUDO_GAME_STATUS::WAITING && running.gameType == EGameType::PRIVATE)
    return PrivateRoomRequest::Instance()->JoinRoomCall("", running.tableId);
  EmitGameSync(running.tableId);
}

void OnlineGenericEventReceiver::OnNoTable() {
  Of<Device>().Protected().Set(NameOf(EKey::TABLE_ID), "");
  auto ludo = LudoController::Instance();
  if (ludo) {
    if (ludo->isPlayerLeft) return ludo->GoToMainMenu();
    return FetchResult();
  }
  onTableGone(false);
}

void OnlineGenericEventReceiver::EmitGameSync(const std::string& tableId) {
  SocketController::Emit(ESocketCallType::GameSync, TableIdOnly{tableId},
                         SocketCallback(this, &OnlineGenericEventReceiver::EmitGameSyncCallback), kPatience);
}

void OnlineGenericEventReceiver::EmitGameSyncCallback(const std::string& answer) {
  if (PlaysHere()) return;
  auto reply = FromJson<EmitGameSynCallBack>(answer);
  if (reply.status == SocketStatus::NoAnswer) return AskLater();
  auto ludo = LudoController::Instance();
  auto own = OwnSeat(reply.data.players);
  bool isShutOut = reply.status == SocketStatus::Refused || (reply.status == SocketStatus::Done && !own);
  if (isShutOut && ludo) return ludo->GoToMainMenu();
  if (reply.status != SocketStatus::Done || !own) return;
  bool isWaiting = reply.data.status == int(ELUDO_GAME_STATUS::WAITING);
  Of<Purse>().Take({.coins = own->coins}, isWaiting ? "" : "bet");
  if (isWaiting) return EnterWaitingTable(reply.data);
  bool isWatching = ludo && ludo->isPlayerWatching;
  if (own->winIndex >= 0 && !isWatching) return FetchResult();
  RunningGameSync(reply.data);
}

// A public one, where the others are still looked for.
void OnlineGenericEventReceiver::EnterWaitingTable(const GameSyncData& data) {
  if (!WayBack::IsGoing()) return;
  MatchOrder order{.type = EGameType::ONLINE, .mode = data.mode};
  int wished = Of<Device>().Protected().GetInt(NameOf(EKey::ONLINE_DEFAULT_NO_PLAYER));
  order.players = data.players.size() > 2 || wished == 4 ? 4 : 2;
  order.seats = data.players;
  if (auto lobby = LobbyOf(data.gameType, data.mode, data.lobbyId)) order.lobby = *lobby;
  TableRequest::Enter(order);
}

void OnlineGenericEventReceiver::RunningGameSync(const GameSyncData& data) {
  // The same table plays again, and the start was missed.
  bool isNext = IsResultUp() && OwnSeat(data.players)->winIndex < 0;
  TakeOver(data);
  if (BoardController::Instance() && !isNext) return SetGameSyncData(data);
  if (LudoController::Instance() && !isNext) return;  // its board is just opening, and asks again
  // The match goes on where the player has just come from: the start of the game, the menu, or the last
  // result.
  TheMatch().isNewGame = false;
  SceneTransition::Instance()->ChangeScene(EScene::Ludo, SceneTransitionType::None);
  gameSyncRoutine.Stop();
  gameSyncRoutine = WaitforBoardControl();
}

// The match has gone on while its board was opening, so that has to be asked again; an answer can get lost.
Routine OnlineGenericEventReceiver::WaitforBoardControl() {
  co_await Until([] { return BoardWaits(); });
  while (BoardWaits()) {
    DoGameSync();
    co_await Seconds(kAskAgain);
  }
}

void OnlineGenericEventReceiver::SetGameSyncData(const GameSyncData& data) {
  auto ludo = LudoController::Instance();
  auto table = BoardController::Instance();
  if (BoardWaits()) {  // nobody is waited for any more, though the start was missed
    ludo->ShowBoard();
    TheLastMatch().hasSeenResult = false;
  }
  NoInternetPopup::CloseAny();
  ludo->StopRoutines();
  TheMatch().isNewGame = false;
  SeatPlayers();
  if (auto rewards = MatchRewards::Instance()) rewards->ShowFoundBricks();
  ludo->gameStarted = true;

  Board& board = table->board;
  for (auto& player : board.player) {
    table->HolderOf(player.id).ResetTimer();
    if (board.SeatOf(player).status == EPlayerState::LEFT) table->RemovePlayer(player.id);
  }
  if (data.turnLeft) ludo->StartTurnClock(data.turnLeft);
  OnlineEventReceiver::SetAutoPlay(data.isAuto != 0);
  table->HolderInTurn().dice->ShowAccumulation(board.position.held);
  table->UpdateTurnIndicator();
  board.next = data.isRollDice ? Next::Choose : Next::Roll;
  ludo->Fire(LudoEvent::GameSync, {}, data.cnt);
  if (!data.isRollDice)
    ludo->Fire(LudoEvent::NeedToRollDiceAfterSync);
  else if (!data.inSkipTurn)
    ludo->Fire(LudoEvent::NeedToTakeUserActionAfterSync);
  // Nobody is left to play against: the server will know the result.
  if (board.position.IsOver()) AskLater();
}

void OnlineGenericEventReceiver::FetchResult() {
  RoomTableId table;
  table.tableId = TheMatch().roomTableId.tableId;
  SocketController::Emit(ESocketCallType::FetchResult, table,
                         SocketCallback(this, &OnlineGenericEventReceiver::ResultOnGameResume), kPatience);
}

void OnlineGenericEventReceiver::ResultOnGameResume(const std::string& answer) {
  auto reply = FromJson<EmitGameResult>(answer);
  auto ludo = LudoController::Instance();
  if (!ludo) return;
  if (reply.status == SocketStatus::NoAnswer) return AskLater();
  // What is shown stays, also when the server has forgotten it by now.
  if (reply.status != SocketStatus::Done && ludo->Machine().Is(LudoStateType::ShowResultState)) return;
  // A match that was never begun here has nothing to show.
  if (reply.status != SocketStatus::Done || !ludo->gameStarted) return ludo->GoToMainMenu();
  reply.data.flag = 1;
  OnlineEventReceiver::Instance()->ShowResult(reply.data);
}
