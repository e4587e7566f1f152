#include "match/online/OnlineEventReceiver.h"

#include "app/AppManager.h"
#include "app/ScreenFlow.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/states/RollStates.h"
#include "net/PlayerProfile.h"
#include "net/SocketController.h"

COMPONENT(OnlineEventReceiver);

namespace {

Board& TheBoard() {
  return BoardController::Instance()->board;
}

// A push may name a seat that isn't at this table.
bool IsSeat(int seat) {
  return seat >= 0 && size_t(seat) < TheBoard().player.size();
}

// The server plays the local seat as well when its player is away; otherwise what it tells of it is known
// already.
bool IsNews(int seat) {
  return !LudoController::Instance()->IsSelf(seat) || TheBoard().player[size_t(seat)].data.isBot;
}

}  // namespace

template <class Record>
void OnlineEventReceiver::Listen(ESocketCallType event, void (OnlineEventReceiver::*handle)(const Record&)) {
  SocketController::AddRegisterEvent(event, SocketCallback(this, [this, handle](const std::string& text) {
                                       Record record;
                                       bool isMatch =
                                           LudoController::Instance() && !TheBoard().player.empty();
                                       if (isMatch && ReadJson(text, record)) (this->*handle)(record);
                                     }));
}

void OnlineEventReceiver::OnStart() {
  Listen(ESocketCallType::RollDice, &OnlineEventReceiver::RollDiceCallBack);
  Listen(ESocketCallType::UserAction, &OnlineEventReceiver::UserActionRecieverCallBack);
  Listen(ESocketCallType::TurnSkip, &OnlineEventReceiver::TurnChangeCallBack);
  Listen(ESocketCallType::PlayerLeft, &OnlineEventReceiver::PlayerLeftResponse);
  Listen(ESocketCallType::FetchResult, &OnlineEventReceiver::GameResultResponse);
  Listen(ESocketCallType::AutoEnable, &OnlineEventReceiver::AutoEnableResponse);
  Listen(ESocketCallType::PlayerWon, &OnlineEventReceiver::PlayerWonResponse);
  Listen(ESocketCallType::InGameChat, &OnlineEventReceiver::InGameChatOnResponse);
}

void OnlineEventReceiver::SetAutoPlay(bool on) {
  auto ludo = LudoController::Instance();
  TheBoard().player[size_t(ludo->SelfId)].data.isBot = on;
  BoardController::Instance()->HolderOf(ludo->SelfId).ShowAutoPlay(on);
}

void OnlineEventReceiver::RollDiceCallBack(const OnRollDice& roll) {
  if (!IsSeat(roll.u1)) return;
  auto ludo = LudoController::Instance();
  TheBoard().player[size_t(roll.u1)].uts = roll.uts;
  if (ludo->IsSelf(roll.u1)) SetAutoPlay(roll.isAuto != 0);
  if (IsNews(roll.u1)) ludo->Fire(LudoEvent::RollDiceFromServer, ServerRoll{roll.dv}, roll.tc);
}

void OnlineEventReceiver::UserActionRecieverCallBack(const OnUserAction& action) {
  if (!IsSeat(action.u1)) return;
  if (IsNews(action.u1))
    LudoController::Instance()->Fire(LudoEvent::UserActionResponseFromServer, action, action.tc);
}

void OnlineEventReceiver::TurnChangeCallBack(const OnTurnSkip& turn) {
  if (!IsSeat(turn.u2)) return;
  TheBoard().player[size_t(turn.u2)].uts = turn.uts;
  LudoController::Instance()->Fire(LudoEvent::SwitchTurnFromServer, turn, turn.tc);
}

void OnlineEventReceiver::PlayerLeftResponse(const OnGameLeave& leave) {
  Board& board = TheBoard();
  for (size_t seat = 0; seat < std::min(leave.players.size(), board.player.size()); ++seat) {
    if (leave.players[seat].status != EPlayerState::LEFT ||
        board.position.seats[seat].status == EPlayerState::LEFT)
      continue;
    board.position.seats[seat].status = EPlayerState::LEFT;
    BoardController::Instance()->RemovePlayer(int(seat));
    if (board.CurrTurn() == int(seat)) LudoController::Instance()->Fire(LudoEvent::OnCurTurnPlayerLeft);
  }
}

void OnlineEventReceiver::AutoEnableResponse(const OnServerAutoTurn& turn) {
  if (LudoController::Instance()->IsSelf(turn.u1)) SetAutoPlay(true);
}

void OnlineEventReceiver::PlayerWonResponse(const OnPlayerWon& won) {
  Board& board = TheBoard();
  for (auto& data : won.players) {
    Player* player = board.Find(data._userId);
    if (!player) continue;
    player->chestType = data.chestType;
    player->wonEnergies = data.wonEnergies;
    player->wonShield = data.wonShield;
    player->wonSBricks = data.wonSBricks;
    if (data._userId != AppManager::Instance()->playerProfile->UserId()) continue;
    auto app = AppManager::Instance();
    app->isLevelUp = data.levelUp;
    app->levelNumber = data.level;
  }
}

void OnlineEventReceiver::ShowResult(const OnGameResult& result) {
  auto app = AppManager::Instance();
  Board& board = TheBoard();
  app->roomTableId->tableId = result.tableId;
  if (!result.privateCode.empty()) app->roomTableId->privateCode = result.privateCode;
  for (auto& data : result.players) {
    Player* player = board.Find(data._userId);
    if (!player) continue;
    Seat& seat = board.SeatOf(*player);
    seat.status = data.status;
    seat.place = int8_t(data.winIndex);
    seat.kills = uint8_t(data.kills);
    seat.died = uint8_t(data.died);
    player->resourceCollected = data.bricks;
    player->chestType = data.chestType;
    player->wonEnergies = data.wonEnergies;
    player->wonShield = data.wonShield;
    player->wonSBricks = data.wonSBricks;
    player->levelUp = data.levelUp;
    if (data._userId == app->playerProfile->UserId())
      app->playerProfile->resetWinStreak = data.status == EPlayerState::LOST;
  }
  if (result.flag == 1) return LudoController::Instance()->Fire(LudoEvent::GameOverFromServer);
  LudoController::Instance()->Run(TokenReached());
}

// The token that ended the match is still on its way.
Routine OnlineEventReceiver::TokenReached() {
  constexpr double kPatience = 8;
  double end = Of<Stage>().Time() + kPatience;
  co_await Until([end] {
    auto& machine = LudoController::Instance()->Machine();
    return machine.Is(LudoStateType::CheckGameOverState) || machine.Is(LudoStateType::GameOverState) ||
           machine.Is(LudoStateType::ShowResultState) || Of<Stage>().Time() > end;
  });
  auto& machine = LudoController::Instance()->Machine();
  if (machine.Is(LudoStateType::GameOverState) || machine.Is(LudoStateType::ShowResultState)) co_return;
  LudoController::Instance()->Fire(LudoEvent::GameOverFromServer);
}
