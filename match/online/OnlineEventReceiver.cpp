#include "match/online/OnlineEventReceiver.h"

#include "app/CSocketRegisterEventListener.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/Scenes.h"
#include "app/Settings.h"
#include "base/Log.h"
#include "engine/Device.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/LevelUpScreen.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "match/board/MatchRewards.h"
#include "match/online/MatchReports.h"
#include "match/online/UndoHolder.h"
#include "match/setup/PlayerJoinedEventController.h"
#include "match/states/RollStates.h"
#include "net/PlayerProfile.h"
#include "net/ProfileChanges.h"
#include "settings/FeedbackForm.h"
#include "settings/RateUsScript.h"

COMPONENT(OnlineEventReceiver);

namespace {

constexpr double kPatience = 8;  // until the board has shown what was played

// A push may name a seat that isn't at this table.
bool IsSeat(int seat) {
  return seat >= 0 && size_t(seat) < TheBoard().player.size();
}

// The server plays the local seat as well when its player is away; otherwise what it tells of it is known
// already.
bool IsNews(int seat) {
  return !TheBoard().IsSelf(seat) || TheBoard().player[size_t(seat)].data.isBot;
}

// By their places, whatever order they came in. An entry with a place that this table doesn't have is left
// out.
template <class Entry>
std::vector<const Entry*> InWinOrder(const std::vector<Entry>& players) {
  std::vector<const Entry*> order;
  for (int place = 0; place < int(players.size()); ++place)
    for (auto& entry : players)
      if (entry.winIndex == place) order.push_back(&entry);
  return order;
}

// A match has begun, but its board is still opening. Whoever comes back to one is told how it stands instead.
bool IsStartDue() {
  return IsIn(EScene::Ludo) && TheMatch().IsOnline() && TheMatch().isNewGame &&
         PlayerJoinedEventController::Instance()->startGameData;
}

// What a seat has won, as both kinds of news say it.
void TakeRewards(Player& player, const auto& data) {
  player.chestType = data.chestType;
  player.wonEnergies = data.wonEnergies;
  player.wonShield = data.wonShield;
  player.wonSBricks = data.wonSBricks;
  player.winCoins = data.winCoins;
}

// A defeat ends the streak; victories lead to the question how the player likes the game.
void CountForPlayer(PlayerProfile& profile, EPlayerState status) {
  if (status == EPlayerState::LOST) profile.resetWinStreak = true;
  if (status != EPlayerState::WON) return;
  FeedBackPopup::CountOnlineWin();
  RateUsScript::CountWin();
}

}  // namespace

void OnlineEventReceiver::TakeLevelUp(bool levelUp, int level, const std::optional<levelUpReward>& reward) {
  if (levelUp) LevelUpScreen::Take(level, reward.value_or(levelUpReward()), false);
}

template <class Record>
void OnlineEventReceiver::Listen(ESocketCallType event, void (OnlineEventReceiver::*handle)(const Record&)) {
  auto take = [this, event, handle](const std::string& text) {
    Record record;
    auto ludo = LudoController::Instance();
    bool isMatch = ludo && BoardController::Instance() && ludo->IsOnline() && !TheBoard().player.empty();
    if (isMatch && ReadJson(text, record)) return (this->*handle)(record);
    // A match that its player has left goes on without them, and they get what it brings.
    bool isBooked = event == ESocketCallType::PlayerWon || event == ESocketCallType::FetchResult;
    if (!isMatch && isBooked) Of<ProfileChanges>().onBooked();
  };
  auto takeInTurn = [this, take](const std::string& text) { TakeInTurn(take, text); };
  CSocketRegisterEventListener::Instance()->Register(PushReceiver::OnlineEventReceiver, event,
                                                     SocketCallback(this, takeInTurn));
}

// Somebody may leave at the very beginning.
Routine OnlineEventReceiver::TakeInTurn(std::function<void(const std::string&)> take, std::string text) {
  if (IsStartDue()) co_await Until([] { return !IsStartDue(); });
  take(text);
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
  TheBoard().Own().data.isBot = on;
  BoardController::Instance()->HolderOf(TheBoard().SelfId).ShowAutoPlay(on);
  UndoHolder::Instance()->OnUpdateAutoBot(on);
  if (on) BoardController::Instance()->picker->HideAccumulation();
}

void OnlineEventReceiver::RollDiceCallBack(const OnRollDice& roll) {
  if (!IsSeat(roll.u1)) return;
  Log::Info("Sync Log : Dice Value : {} rolled by Other User : {} at time : {}", roll.dv, roll.u1, roll.uts);
  auto ludo = LudoController::Instance();
  TheBoard().player[size_t(roll.u1)].uts = roll.uts;
  if (TheBoard().IsSelf(roll.u1)) SetAutoPlay(roll.isAuto != 0);
  TheBoard().powerupDice = roll.pd;
  if (IsNews(roll.u1)) ludo->Fire(LudoEvent::RollDiceFromServer, ServerRoll{roll.dv}, roll.tc);
}

void OnlineEventReceiver::UserActionRecieverCallBack(const OnUserAction& action) {
  if (!IsSeat(action.u1)) return;
  if (!action.pd.empty()) TheBoard().powerupDice = action.pd;
  if (IsNews(action.u1))
    LudoController::Instance()->Fire(LudoEvent::UserActionResponseFromServer, action, action.tc);
}

void OnlineEventReceiver::TurnChangeCallBack(const OnTurnSkip& turn) {
  if (!IsSeat(turn.u2)) return;
  TheBoard().player[size_t(turn.u2)].uts = turn.uts;
  TheBoard().powerupDice = turn.pd;
  LudoController::Instance()->Fire(LudoEvent::SwitchTurnFromServer, turn, turn.tc);
}

void OnlineEventReceiver::PlayerLeftResponse(const OnGameLeave& leave) {
  LudoController::Instance()->Run(RemoveWhoLeft(leave));
}

// What was played before comes first: it may have been their last move, or have killed them.
Routine OnlineEventReceiver::RemoveWhoLeft(OnGameLeave leave) {
  double end = Of<Stage>().Time() + kPatience;
  int counter = LudoController::Instance()->Machine().LastCounter();
  co_await Until([end, counter] {
    auto ludo = LudoController::Instance();
    return ludo->IsOver() || !ludo->Machine().IsBehind(counter) || Of<Stage>().Time() > end;
  });
  Board& board = TheBoard();
  for (size_t seat = 0; seat < std::min(leave.players.size(), board.player.size()); ++seat) {
    if (leave.players[seat].status != EPlayerState::LEFT ||
        board.position.seats[seat].status == EPlayerState::LEFT)
      continue;
    board.position.seats[seat].status = EPlayerState::LEFT;
    BoardController::Instance()->RemovePlayer(int(seat));
    if (board.CurrTurn() == int(seat)) LudoController::Instance()->Fire(LudoEvent::OnCurTurnPlayerLeft);
  }
  // Whoever has finished sees it in the result.
  if (LudoController::Instance()->IsOver()) EventManager::Instance()->ExecuteEvent(EClientEvent::RESULT);
}

void OnlineEventReceiver::AutoEnableResponse(const OnServerAutoTurn& turn) {
  if (!TheBoard().IsSelf(turn.u1)) return;
  SetAutoPlay(true);
  if (Of<Settings>().vibOn) Of<Device>().Vibrate();
}

void OnlineEventReceiver::PlayerWonResponse(const OnPlayerWon& won) {
  Board& board = TheBoard();
  auto ludo = LudoController::Instance();
  // While the match runs the board finds out by itself who wins.
  bool isDone = ludo->IsOver();
  for (auto data : InWinOrder(won.players)) {
    Player* player = board.Find(data->_userId);
    if (!player) continue;
    TakeRewards(*player, *data);
    player->resourceCollected = data->wonBricks;
    if (TheBoard().IsSelf(player->id)) {
      TakeLevelUp(data->levelUp, data->level, data->levelUpReward);
      MatchRewards::Instance()->OnOwnResult(*player, data->winIndex);
      if (data->winIndex == 0 && !std::exchange(ludo->OpponentTokenCountAdded, true))
        MatchReports::FirstPlace(won.ps);
    }
    Seat& seat = board.SeatOf(*player);
    if (!isDone || data->status != int(EPlayerState::WON) || seat.place >= 0) continue;
    seat.status = EPlayerState::WON;
    seat.place = int8_t(data->winIndex);
    seat.kills = uint8_t(data->kills);
    seat.died = uint8_t(data->died);
  }
  if (isDone) EventManager::Instance()->ExecuteEvent(EClientEvent::RESULT);
}

void OnlineEventReceiver::ShowResult(const OnGameResult& result) {
  Board& board = TheBoard();
  TheMatch().roomTableId.tableId = result.tableId;
  if (!result.privateCode.empty()) TheMatch().roomTableId.privateCode = result.privateCode;
  for (auto data : InWinOrder(result.players)) {
    Player* player = board.Find(data->_userId);
    if (!player) continue;
    player->resourceCollected = data->bricks;
    player->levelUp = data->levelUp;
    TakeRewards(*player, *data);
    if (!TheBoard().IsSelf(player->id)) continue;
    if (data->levelUp) TakeLevelUp(data->levelUp, data->level, data->levelUpReward);
    // The result may be asked for again, after a lost connection.
    if (!std::exchange(LudoController::Instance()->isResultCounted, true))
      CountForPlayer(ThePlayer(), data->status);
    bool hasWon = data->status == EPlayerState::WON;
    MatchRewards::Instance()->OnOwnResult(*player, hasWon ? data->winIndex : -1);
  }
  if (result.flag == 1) return ShowStanding(result);
  LudoController::Instance()->Run(TokenReached(result));
}

void OnlineEventReceiver::ShowStanding(const OnGameResult& result) {
  Board& board = TheBoard();
  int placeOfLoser = 1;  // by the quick rules one wins, and the others follow
  for (auto data : InWinOrder(result.players)) {
    Player* player = board.Find(data->_userId);
    if (!player) continue;
    Seat& seat = board.SeatOf(*player);
    seat.status = data->status;
    bool hasOwnPlace = board.position.mode != EModeType::QUICK || data->status == EPlayerState::WON;
    seat.place = int8_t(hasOwnPlace ? data->winIndex : placeOfLoser++);
    seat.kills = uint8_t(data->kills);
    seat.died = uint8_t(data->died);
  }
  EventManager::Instance()->ExecuteEvent(EClientEvent::RESULT);
}

// The token that ended the match is still on its way, and what it does there is in the standing already.
Routine OnlineEventReceiver::TokenReached(OnGameResult result) {
  double end = Of<Stage>().Time() + kPatience;
  co_await Until([end] {
    auto& machine = LudoController::Instance()->Machine();
    return machine.Is(LudoStateType::CheckGameOverState) || machine.Is(LudoStateType::GameOverState) ||
           machine.Is(LudoStateType::ShowResultState) || Of<Stage>().Time() > end;
  });
  ShowStanding(result);
}
