/*
 * Connects what the player, the network and the server do with the state machine that plays the
 * match. Taps on dice and tokens count only in the matching input state; offline they fire an
 * event at once, while online a roll goes out as a request and a move takes an event of its own.
 * `chosen` on the board carries the picked token and value to the states that move it. The ways
 * out end in GoToMainMenu or LeaveForFriends, and isPlayerLeft and isGameExit keep late answers
 * and timers from leaving twice.
 */
#include "match/LudoController.h"

#include <algorithm>

#include "account/AccountNotices.h"
#include "ads/facade/AdsManager.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/GameUIHandler.h"
#include "app/MatchPace.h"
#include "app/NoInternetPopup.h"
#include "app/PreferenceKeys.h"
#include "app/SceneTransition.h"
#include "app/ScreenFlow.h"
#include "app/ToastManager.h"
#include "base/Random.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/SavedMatches.h"
#include "match/TheMatch.h"
#include "match/board/TesterPanel.h"
#include "match/online/MatchReports.h"
#include "match/online/MatchRequests.h"
#include "match/online/OnlineEventReceiver.h"
#include "match/online/OnlineGenericEventReceiver.h"
#include "match/online/UndoHolder.h"
#include "match/rules/ComputerPlayer.h"
#include "match/setup/SeatPlayers.h"
#include "match/setup/ServerMatch.h"
#include "menu/LastMatch.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "net/Purse.h"

COMPONENT(LudoController);
COMPONENT(AIManager);

namespace {

// How long BackClicked lets the server answer before LeaveInTime goes to the menu without it.
constexpr double kLeavingTime = 4;

}  // namespace

void LudoController::OnInstance() {
  stateMachine = Get<LudoStateMachine>();
  SceneTransition::Instance()->leaveMatch = Handler(this, &LudoController::BackClicked);
  InternetReachability::Instance()->onChange += Handler(this, &LudoController::CheckForInternet);
}

void LudoController::OnStart() {
  auto board = BoardController::Instance();
  board->tokens->onTap += Handler(this, &LudoController::OnTokenTap);
  board->picker->onChoose += Handler(this, &LudoController::OnChooseValue);
  board->picker->onHide += Handler(this, &LudoController::OnHidePicker);
  stateMachine->Initialize();
  stateMachine->StartStateMachine();
  if (IsOnline()) stateMachine->onSyncCounter = [] { OnlineGenericEventReceiver::Instance()->DoGameSync(); };
}

void LudoController::OnEnable() {
  EventManager::Instance()->RegisterEvent(EClientEvent::RESULT,
                                          Handler(this, &LudoController::ShowResultCallback));
}

void LudoController::OnDisable() {
  // Instance() may give nothing while the scene closes, so both singletons are checked before use.
  if (auto events = EventManager::Instance()) events->ClearTable();
  if (auto ads = AdsManager::Instance()) ads->Hidebanner(Placements_BannerAd::InGame);
  // The server has taken the bet by now, or never will: the search may have ended in many ways.
  Of<Purse>().Release("bet");
}

// Whoever closes the game in the middle of a match at this device finds it among those that were kept.
void LudoController::OnQuit() {
  if (gameStarted && TheMatch().Is(EGameType::PASSNPLAY)) GiveUp();
}

bool LudoController::IsOnline() const {
  return TheMatch().IsOnline();
}

// With two people at one device both seats count as real; online only the own seat does, though
// the others may be people too.
bool LudoController::IsRealPlayer(int seat) const {
  bool isBot = TheBoard().player[size_t(seat)].data.isBot;
  return !isBot && (!IsOnline() || TheBoard().IsSelf(seat));
}

void LudoController::BeginOnline(const StartGameData& start) {
  TakeOver(start);
  // The server has the bet now.
  if (auto own = OwnSeat(start.players)) Of<Purse>().Take({.coins = own->coins}, "bet");
  ShowBoard();
  SeatPlayers();
  // The table gives StartGame a way only out of SetPlayerDataState, so this belongs to the time
  // when IsWaiting() is true.
  Fire(LudoEvent::StartGame);
  MatchReports::GameStart();
}

void LudoController::BindSeats() {
  for (auto& player : TheBoard().player) {
    auto& dice = *BoardController::Instance()->HolderOf(player.id).dice;
    // Without clearing, a second call would add the handler again and one tap would roll twice.
    dice.onClick.Clear();
    dice.onClick += Handler(this, &LudoController::RollDice);
  }
}

// The computer's roll ends here as well, so these checks hold for it and for a person's tap alike.
void LudoController::RollDice() {
  if (!stateMachine->Is(LudoStateType::DiceInputState) || UndoHolder::Instance()->IsAsking()) return;
  // Online no event is fired here and the machine stays in DiceInputState, so the state check
  // alone wouldn't stop a second tap from sending another request.
  BoardController::Instance()->HolderInTurn().dice->EnableTouch(false);
  if (!IsOnline()) return Fire(LudoEvent::OnClickDice);
  UndoHolder::Instance()->ResetFillAmount();
  // BindSeats gives each seat's dice this handler, so somebody else's may be tapped too; only the
  // own turn sends a request.
  if (!TheBoard().IsOwnTurn()) return;
  BoardController::Instance()->HolderInTurn().dice->Rattle();
  MatchRequests::Instance()->RollDice();
}

void LudoController::OnTokenTap(TokenRef token) {
  if (TesterPanel::Instance()->TakesTap(token) || UndoHolder::Instance()->IsAsking()) return;
  bool waits = stateMachine->Is(LudoStateType::TokenInputState) && token.seat == TheBoard().CurrTurn();
  if (waits) ChooseToken(token.token);
}

// Gathers the values that move this token. With legal moves token 2 by 6, token 2 by 3 and token 0
// by 6, token 2 yields {6, 3} and opens the picker, token 0 plays its 6 at once, and token 1 is
// ignored.
void LudoController::ChooseToken(int token) {
  Board& board = TheBoard();
  std::vector<int> values;
  for (Move move : board.position.LegalMoves())
    if (move.token == token) values.push_back(move.value);
  if (values.empty()) return;
  UndoHolder::Instance()->ResetFillAmount();  // the roll stands, also while one of its values is picked
  board.chosen = {int8_t(token), int8_t(values.front())};
  if (values.size() > 1) return Fire(LudoEvent::OnOpenAccumulationPopUp, values);
  PlayChosen(LudoEvent::OnClickToken, LudoEvent::UserActionOnClickToken);
}

void LudoController::OnChooseValue(int value) {
  // ChooseToken has set the token before the picker opened, so only the value is replaced.
  TheBoard().chosen.value = int8_t(value);
  PlayChosen(LudoEvent::OnClickAccumulationValue, LudoEvent::UserActionOnClickAccumulationValue);
}

void LudoController::OnHidePicker() {
  // The table takes this event only from the picker's state and leads back to TokenValidMoveState,
  // so the token can be chosen anew.
  Fire(LudoEvent::OnHideAccumulationPopUp);
}

// The offline events lead straight to TokenMoveState, the online ones to UserActionState, which
// goes on only when the server has answered.
void LudoController::PlayChosen(LudoEvent offline, LudoEvent online) {
  Fire(IsOnline() ? online : offline);
}

bool LudoController::IsWaiting() const {
  return stateMachine->Is(LudoStateType::SetPlayerDataState);
}

void LudoController::StartTurnClock(std::optional<double> left) {
  constexpr double kUndoExtra = 3;
  auto table = BoardController::Instance();
  // The other clocks are stopped offline too, since this comes before the check for an online
  // match.
  for (auto& player : TheBoard().player)
    if (player.id != TheBoard().CurrTurn()) table->HolderOf(player.id).ResetTimer();
  if (!IsOnline()) return;
  double seconds = Of<MatchPace>().GamePlayTimerValues.turnTime;
  if (UndoHolder::Instance()->IsUndoTimerRunning()) seconds += kUndoExtra;
  double time = left.value_or(seconds);
  // The first number is the full length and never less than what is left. With a turn time of 10
  // and the undo timer running, `seconds` is 13: 5 left gives (13, 5), 20 left gives (20, 20), and
  // no `left` gives (13, 13).
  table->HolderInTurn().StartTimer(std::max(seconds, time), time);
}

bool LudoController::IsAtResult() const {
  using enum EGameScreens;
  return ScreenFlow::Instance()->IsOn(ONLINE_RESULT, RESULT, FTUE_RESULT);
}

bool LudoController::IsOver() const {
  return stateMachine->Is(LudoStateType::GameOverState) || stateMachine->Is(LudoStateType::ShowResultState);
}

void LudoController::GiveUp() {
  EGameType type = TheMatch().playerTap.MainGameType;
  if (TheMatch().ISFtueMode) return;
  if (type == EGameType::PASSNPLAY) return SavedMatches::Save(SavedMatches::DefaultTitle());
  // IsOver alone isn't enough: WatchGame has restarted the machine, which is then no longer in a
  // result state.
  if (isPlayerWatching || IsOver()) return;
  // Meanwhile one on the server may have ended, which the player is still to hear of.
  if (IsOnline()) TheLastMatch().hasSeenResult = true;
  auto& profile = ThePlayer();
  // A match against the computer loses its own streak here and the general one below; a private
  // match loses neither.
  if (type == EGameType::COMPUTER) profile.CompModeWinStreak = 0;
  if (type != EGameType::PRIVATE) profile.resetWinStreak = true;
}

void LudoController::LeaveForFriends() {
  // This has to come before ExitGame: GiveUp asks IsOver, and once the machine has moved to its
  // exit state a finished match would count as given up.
  if (gameStarted) GiveUp();
  isGameExit = true;
  Fire(LudoEvent::ExitGame);
}

void LudoController::BackClicked() {
  bool canTell =
      IsOnline() && InternetReachability::Instance()->IsOnline() && !Of<AccountNotices>().autoLogout;
  // A second click while the server is still being told goes to the menu at once.
  if (!canTell || isPlayerLeft) return GoToMainMenu();
  isPlayerLeft = true;
  GameUIHandler::Instance()->ShowSimpleLoading("the way out of a match");
  MatchRequests::Instance()->Leave(SocketCallback(this, &LudoController::PlayerLeftCallBack));
  // The answer and this timer race: the first to reach GoToMainMenu sets isGameExit, and the other
  // then does nothing.
  CallLater(kLeavingTime, &LudoController::LeaveInTime);
}

void LudoController::LeaveInTime() {
  if (!isGameExit) GoToMainMenu();
}

void LudoController::PlayerLeftCallBack(const std::string& answer) {
  if (isGameExit) return;
  // Level-ups are taken over before the scene changes, and only from the player's own entry among
  // all the seats.
  for (auto& player : FromJson<EmitPlayerLeft>(answer).data.players)
    if (player._userId == ThePlayer().UserId())
      OnlineEventReceiver::TakeLevelUp(player.levelUp, player.level, player.levelUpReward);
  GoToMainMenu();
}

void LudoController::GoToMainMenu() {
  auto& match = TheMatch();
  // Set before the event, so that whatever runs on ExitGame already sees IsLeaving(). Keeping the
  // match or ending the streak is GiveUp's part and isn't done here.
  isGameExit = true;
  if (backFrom_exitScreen) MatchReports::Exit();
  Fire(LudoEvent::ExitGame);
  // IsOnline asks TheMatch, so it is asked before the match's data is reset below.
  if (!IsOnline()) match.isLoadSaveGame = match.ISFtueMode = false;
  Of<Device>().Protected().Set(NameOf(EKey::TABLE_ID), "");
  GameUIHandler::Instance()->HideLoading();
  match.playerTap.ResetAll();
  match.roomTableId = {};
  match.InGameChatHistory.clear();
  TheLastMatch().isRematchGame = false;
  SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::None);
}

void LudoController::SendToMainMenu(const std::string& why) {
  GoToMainMenu();
  ToastManager::Instance()->ShowToast(why);
}

void LudoController::WatchGame() {
  isPlayerWatching = true;
  ScreenFlow::Instance()->ShowPrevScreen();
  // Offline the others play on at this device, so the game goes on with the next turn.
  if (!IsOnline())
    return stateMachine->RestartStateMachine(&stateMachine->StateOf(LudoStateType::TurnSwitchState));
  // The restart comes first, so that what the sync brings finds the machine already waiting for
  // it.
  stateMachine->RestartStateMachine();
  OnlineGenericEventReceiver::Instance()->DoGameSync();
}

// A notice may lie over another screen.
void LudoController::ShowBoard() {
  NoInternetPopup::CloseAny();
  auto flow = ScreenFlow::Instance();
  // Stops at the board or the online result, and also when no screen is left.
  while (flow->CurrScreen() && !flow->IsOn(EGameScreens::GAME, EGameScreens::ONLINE_RESULT))
    flow->ShowPrevScreen();
}

void LudoController::CheckForInternet(bool available) {
  using enum EGameScreens;
  auto flow = ScreenFlow::Instance();
  // The screens that wait for other players look after themselves.
  bool isWaiting = flow->IsOn(ONLINE_SEARCHING, LEAVEROOM, PRIVATE_SEARCHING, PRIVATE_FIREND_INVITE) ||
                   (flow->IsOn(GAMEPLAYSETTING) && IsWaiting());
  if (!IsOnline() || isWaiting) return;
  bool isTold = flow->IsOn(NO_INTERNET_UI);
  // Goes on only when the notice doesn't fit the connection: lost and not yet told (false, false),
  // or back and still told (true, true). Repeated reports of the same state end here.
  if (available != isTold) return;
  ShowBoard();
  if (!available) return flow->ShowScreen(NO_INTERNET_UI);
  if (!InternetReachability::Instance()->IsLive()) CSocketHandler::Instance()->StartReconnecting();
}

// The server has told who came in where.
void LudoController::ShowResultCallback() {
  auto flow = ScreenFlow::Instance();
  if (flow->IsOn(EGameScreens::EXIT)) flow->ShowPrevScreen();
  TheLastMatch().firstGameInSession = true;
  // The banner that is up already leads there, and a result that is shown follows by itself.
  if (!IsOver()) Fire(LudoEvent::GameOverFromServer);
}

void AIManager::DiceClick() {
  Roll();
}

Routine AIManager::Roll() {
  co_await Seconds(Of<Random>().Between(0.2, 0.5));
  // RollDice checks the state after the wait, so nothing is rolled if the match was left
  // meanwhile.
  LudoController::Instance()->RollDice();
}

void AIManager::TokenClick() {
  Choose();
}

Routine AIManager::Choose() {
  co_await Seconds(Of<Random>().Between(0.5, 0.75));
  Board& board = TheBoard();
  // The position is read after the wait. Token and value are chosen together, so this needs
  // neither ChooseToken nor the picker and fires the offline event directly.
  board.chosen = AICalculator().Choose(board.position, board.InTurn().data.aiMode, Of<Random>());
  Log::Info("AI Manager: Selected AI token {} dv: {}", board.chosen.token, board.chosen.value);
  LudoController::Instance()->Fire(LudoEvent::OnClickToken);
}
