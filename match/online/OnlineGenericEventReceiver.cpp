#include "match/online/OnlineGenericEventReceiver.h"

#include <algorithm>

#include "app/AppManager.h"
#include "app/PreferenceKeys.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/online/OnlineEventReceiver.h"
#include "match/setup/SeatPlayers.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "net/SocketController.h"

COMPONENT(OnlineGenericEventReceiver);

namespace {

constexpr int kDone = 200, kRefused = 400;

const PlayerJoinedData* OwnSeat(const std::vector<PlayerJoinedData>& players) {
  auto own =
      std::ranges::find(players, AppManager::Instance()->playerProfile->UserId(), &PlayerJoinedData::_userId);
  return own == players.end() ? nullptr : &*own;
}

}  // namespace

void OnlineGenericEventReceiver::OnStart() {
  CSocketHandler::Instance()->SocketConnectionActions +=
      Handler(this, &OnlineGenericEventReceiver::SocketConnected);
}

void OnlineGenericEventReceiver::SocketConnected(SOCKET_STATE state) {
  auto ludo = LudoController::Instance();
  // While the players are being seated the searching screen asks.
  if (state == SOCKET_STATE::Connected && ludo && ludo->IsOnline() &&
      !ludo->Machine().Is(LudoStateType::SetPlayerDataState))
    DoGameSync();
}

void OnlineGenericEventReceiver::DoGameSync() {
  if (!InternetReachability::Instance()->IsAvailable())
    return CSocketHandler::Instance()->StartReconnecting();
  doGameSyncRoutine.Stop();
  doGameSyncRoutine = Ask();
}

Routine OnlineGenericEventReceiver::Ask() {
  co_await Until([] { return InternetReachability::Instance()->IsGlobalConnect(); });
  if (AppManager::Instance()->IsOnline())
    SocketController::Emit(ESocketCallType::RunningGame,
                           SocketCallback(this, &OnlineGenericEventReceiver::OnRunningGame));
}

void OnlineGenericEventReceiver::OnRunningGame(const std::string& answer) {
  auto app = AppManager::Instance();
  auto running = FromJson<CheckResumeGame>(answer).data;
  auto ludo = LudoController::Instance();
  if (running.tableId.empty()) {
    if (!ludo || !app->IsOnline()) return;
    if (ludo->isPlayerLeft) return ludo->GoToMainMenu();
    return FetchResult();
  }
  app->roomTableId->tableId = running.tableId;
  if (running.gameStatus == ELUDO_GAME_STATUS::COMPLETED) return FetchResult();
  auto own = OwnSeat(running.players);
  bool plays = own && (own->status == EPlayerState::PLAYING || own->status == EPlayerState::WON);
  if (running.gameStatus == ELUDO_GAME_STATUS::RUNNING && plays) EmitGameSync(running.tableId);
}

void OnlineGenericEventReceiver::EmitGameSync(const std::string& tableId) {
  SocketController::Emit(ESocketCallType::GameSync, TableIdOnly{tableId},
                         SocketCallback(this, &OnlineGenericEventReceiver::EmitGameSyncCallback));
}

void OnlineGenericEventReceiver::EmitGameSyncCallback(const std::string& answer) {
  auto reply = FromJson<EmitGameSynCallBack>(answer);
  if (reply.status == kRefused && !IsIn(EScene::Menu))
    return SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::None);
  if (reply.status != kDone) return;
  auto own = OwnSeat(reply.data.players);
  if (own) AppManager::Instance()->playerProfile->SetCoins(own->coins);
  if (reply.data.status == int(ELUDO_GAME_STATUS::WAITING)) return;
  auto ludo = LudoController::Instance();
  bool isWatching = ludo && ludo->isPlayerWatching;
  if (own && own->winIndex >= 0 && !isWatching) return FetchResult();
  RunningGameSync(reply.data);
}

void OnlineGenericEventReceiver::FetchResult() {
  RoomTableId table;
  table.tableId = AppManager::Instance()->roomTableId->tableId;
  SocketController::Emit(ESocketCallType::FetchResult, table,
                         SocketCallback(this, &OnlineGenericEventReceiver::ResultOnGameResume));
}

void OnlineGenericEventReceiver::ResultOnGameResume(const std::string& answer) {
  auto reply = FromJson<EmitGameResult>(answer);
  auto ludo = LudoController::Instance();
  if (!ludo) return;
  // A match that was never begun here has nothing to show.
  if (reply.status != kDone || !ludo->gameStarted) return ludo->GoToMainMenu();
  reply.data.flag = 1;
  OnlineEventReceiver::Instance()->ShowResult(reply.data);
}

void OnlineGenericEventReceiver::SetPawnStacks(const PawnStacks& stacks) {
  auto app = AppManager::Instance();
  auto& places = app->playerTap->PawnStacks;
  places.assign(4, {std::vector<int>(size_t(app->playerTap->NoOfTokens), -1)});
  bool two = app->playerJoined.size() == 2;
  for (int seat = 0; seat < int(app->playerJoined.size()) && seat < 4; ++seat)
    if (!stacks[seat].empty()) places[size_t(two ? seat * 2 : seat)].pos = stacks[seat];
}

void OnlineGenericEventReceiver::SetUpFrom(const GameSyncData& data) {
  auto app = AppManager::Instance();
  PlayerTap& tap = *app->playerTap;
  tap.MainGameType = data.gameType;
  tap.SubModeType = data.mode;
  tap.NoOfPlayers = int(data.players.size());
  tap.TurnNo = data.u1;
  tap.dv = data.dv;
  tap.cnt = data.cnt;
  tap.DiceData = data.d;
  tap.BrickCell = data.brickCells;
  tap.SelfColor = Of<Device>().Protected().GetInt(NameOf(EKey::USER_COLOR));
  app->playerJoined = data.players;
  SetPawnStacks(data.ps);
  if (auto own = OwnSeat(data.players))
    app->undoInitData = {own->undoDice.undoRemaining, own->undoDice.gemsRequired, own->undoDice.undoTime,
                         app->playerProfile->gems >= own->undoDice.gemsRequired};
}

void OnlineGenericEventReceiver::RunningGameSync(const GameSyncData& data) {
  SetUpFrom(data);
  if (LudoController::Instance()) return Apply(data);
  // The match goes on where the player has just come from: at the start of the game or in the menu.
  AppManager::Instance()->isNewGame = false;
  SceneTransition::Instance()->ChangeScene(EScene::Ludo, SceneTransitionType::None);
  gameSyncRoutine.Stop();
  gameSyncRoutine = WaitforBoardControl(data);
}

Routine OnlineGenericEventReceiver::WaitforBoardControl(GameSyncData data) {
  co_await Until([] {
    return LudoController::Instance() &&
           LudoController::Instance()->Machine().Is(LudoStateType::SetPlayerDataState);
  });
  Apply(data);
}

void OnlineGenericEventReceiver::Apply(const GameSyncData& data) {
  auto ludo = LudoController::Instance();
  auto flow = ScreenFlow::Instance();
  if (flow->CurrentActiveScreen() == "IngameOnlineSearchingScreen") flow->ShowPrevScreen();
  ludo->StopRoutines();
  SeatPlayers();
  ludo->gameStarted = true;
  Board& board = BoardController::Instance()->board;
  board.player[size_t(ludo->SelfId)].data.isBot = data.isAuto != 0;
  BoardController::Instance()->HolderOf(ludo->SelfId).ShowAutoPlay(data.isAuto != 0);
  BoardController::Instance()->HolderInTurn().dice->ShowAccumulation(board.position.held);
  BoardController::Instance()->UpdateTurnIndicator();
  board.next = data.isRollDice ? Next::Choose : Next::Roll;
  ludo->Fire(LudoEvent::GameSync);
  if (!data.isRollDice)
    ludo->Fire(LudoEvent::NeedToRollDiceAfterSync);
  else if (!data.inSkipTurn)
    ludo->Fire(LudoEvent::NeedToTakeUserActionAfterSync);
}
