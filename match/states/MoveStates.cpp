/*
 * Carries a turn from the finished roll to the next seat: finds the legal moves, lets the player,
 * the AI or an automatic choice pick one, plays it and shows what came of it. The states share
 * TheBoard(): the pick lies in chosen, Play brings position up to date at once and leaves the
 * outcome in played, and the later states read it from there. So the rules are ahead of the
 * picture, and the walking routines fire the next event when the tokens have caught up. Offline
 * the device passes the turn; online the server's nextTurn decides.
 */
#include "match/states/MoveStates.h"

#include <algorithm>

#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "match/MatchPayloads.h"
#include "match/TheMatch.h"
#include "match/XpAndLevelManager.h"
#include "match/board/BoardSound.h"
#include "match/board/GratifyMessages.h"
#include "match/board/MatchRewards.h"
#include "match/online/BotInteraction.h"
#include "match/online/OnlineGenericEventReceiver.h"
#include "match/online/UndoHolder.h"
#include "net/PlayerProfile.h"

namespace {

template <class List>
std::vector<TokenRef> ListOf(const List& tokens) {
  return {tokens.begin(), tokens.end()};
}

// There is nothing to choose: one move, or several that lead to the same board. From the base the player
// chooses, since the tokens there wait at different places.
bool IsAutoMovePossible(const Position& position) {
  auto moves = position.LegalMoves();
  auto index = [&](Move move) { return position.InTurn().tokens[size_t(move.token)]; };
  // Needs at least one move, which the caller has checked. Two tokens at index 12 that can both go
  // 4 count as one choice; if one of the moves were a 2, the player would have to choose.
  return moves.count == 1 || (index(moves[0]) != Track::kBase && std::ranges::all_of(moves, [&](Move move) {
                                return index(move) == index(moves[0]) && move.value == moves[0].value;
                              }));
}

// A kill changes how the dice of both sides fall for a while. Only the seat in turn holds values.
template <class List>
void TellDice(Board& board, int killer, const List& killed) {
  board.player[size_t(killer)].fsm.Killed(killer == board.CurrTurn() ? board.position.held.count : 0);
  // Told once per token, so a seat that loses two at once hears it twice.
  for (TokenRef token : killed) board.player[size_t(token.seat)].fsm.WasKilled();
}

// A broken double pays the seat that stands there with equally many.
void RewardBrokenDouble(BoardController& table, const Played& played) {
  TokenHolder& victim = table.tokens->Holder(played.broken[0]);
  Log::Info("KILL LOGIC : TOKEN OF PLAYER : {}->KILLED BY : {}", victim.token.seat, played.brokenBy);
  Seat& killer = table.board.position.seats[size_t(played.brokenBy)];
  // Indices count along each seat's own way, so the two tokens are compared by their cell on the
  // board. The first match ends the search: all that stand there share one animation, which gets
  // the whole count.
  for (size_t i = 0; i < killer.tokens.size(); ++i)
    if (killer.tokens[i] >= 0 &&
        Track::CellOf(killer.color, killer.tokens[i]) == Track::CellOf(victim.color, victim.index))
      return MatchRewards::Instance()->ShowRewardAnimation({played.brokenBy, int8_t(i)}, ERewardType::KILL,
                                                           played.broken.count);
}

// What the server pays elsewhere is counted on the device in matches against the computer.
void AddExperience(int amount) {
  if (TheMatch().Is(EGameType::COMPUTER)) OfPlayer<XpAndLevelManager>().xpGain += amount;
}

// A single kill gets no banner, two are a double, and three or more count as a triple.
void ShowGratifyKills(int count) {
  if (count < 2) return;
  BoardSound(count == 2 ? EGameSfx::DOUBLE_KILL : EGameSfx::TRIPLE_KILL);
  GratifyMessages::Instance()->Show(count == 2 ? EGratifyMsg::DOUBLE_KILL : EGratifyMsg::TRIPLE_KILL);
}

}  // namespace

void TokenValidMoveState::Enter(const std::any&) {
  // A pass or an automatic move from an earlier entry may still be waiting; left running, it would
  // fire its event into this roll.
  autoMove.Stop();
  Tokens().UpdateTokenStacks();
  Board& board = TheBoard();
  auto moves = board.position.LegalMoves();
  if (moves.IsEmpty()) {
    // Online the server says who is next.
    if (!Ludo().IsOnline()) Ludo().Run(autoMove = PassTheTurn());
    return;
  }
  // Whoever practises plays every move with their own hand.
  bool isForced =
      Ludo().IsRealPlayer(board.CurrTurn()) && !TheMatch().ISFtueMode && IsAutoMovePossible(board.position);
  // Without an undo to wait for, the move is played at once and the input is skipped.
  if (isForced && !UndoHolder::Instance()->IsUndoTimerRunning())
    return Fire(LudoEvent::RunAutoMove, moves[0]);
  Fire(LudoEvent::OnFoundValidTokenMoves);
  if (isForced) Ludo().Run(autoMove = ChangeStateToAutoMove(moves[0]));
}

// What was rolled in vain stands for a moment, or nobody would know why the turn passes.
Routine TokenValidMoveState::PassTheTurn() {
  constexpr double kIsRead = 1;
  // With no values held there is nothing to read, and the turn passes without the wait.
  if (!TheBoard().position.held.IsEmpty()) co_await Seconds(kIsRead);
  Fire(LudoEvent::NotFoundAnyValidTokenMove);
}

// The roll can still be taken back: the move waits for it, unless the player plays it before.
Routine TokenValidMoveState::ChangeStateToAutoMove(Move move) {
  co_await Until([] { return !UndoHolder::Instance()->IsUndoTimerRunning(); });
  // Everything is checked again after the wait: a roll taken back may have removed the move, the
  // turn may have passed, or the player may have tapped and left the input state. In each case the
  // routine ends without an event.
  auto moves = TheBoard().position.LegalMoves();
  bool stands = Ludo().IsRealPlayer(TheBoard().CurrTurn()) && std::ranges::find(moves, move) != moves.end();
  if (stands && Ludo().Machine().Is(LudoStateType::TokenInputState)) Fire(LudoEvent::RunAutoMove, move);
}

void TokenInputState::Enter(const std::any&) {
  Board& board = TheBoard();
  int turn = board.CurrTurn();
  // Comes before the clock, so that no time runs for a seat whose player has gone.
  if (board.SeatOf(board.InTurn()).status == EPlayerState::LEFT) return Fire(LudoEvent::OnCurTurnPlayerLeft);
  Ludo().StartTurnClock();
  if (!Ludo().IsOnline() && board.InTurn().data.isBot) return Ludo().Get<AIManager>()->TokenClick();
  if (!Ludo().IsRealPlayer(turn)) return;
  // A token can be listed more than once: moves of 6 and of 2 for token 0 give 0 and 0.
  std::vector<int> movable;
  for (Move move : board.position.LegalMoves()) movable.push_back(move.token);
  Tokens().EnableTouch(movable);
}

void TokenInputState::Exit() {
  Tokens().DisableTouch();
}

// Expects the tapped token in chosen already, and a std::vector<int> in values; any other type
// makes any_cast throw.
void TokenDiceAccumulationInputState::Enter(const std::any& values) {
  Board& board = TheBoard();
  TokenHolder& token = Tokens().Holder({int8_t(board.CurrTurn()), board.chosen.token});
  auto& held = board.position.held;
  Table().picker->AccumulateInToken({held.begin(), held.end()}, std::any_cast<std::vector<int>>(values),
                                    token.Object().WorldPosition());
}

void TokenAutoMoveState::Enter(const std::any& move) {
  // PlayChosen isn't given the move, so it has to lie in chosen before the call. TokenMoveState
  // reads it from there too.
  TheBoard().chosen = std::any_cast<Move>(move);
  Ludo().PlayChosen(LudoEvent::MoveTokenFromAutoMove, LudoEvent::UserActionOnAutoMove);
}

void TokenMoveState::Enter(const std::any& data) {
  Board& board = TheBoard();
  // The server has played for this player before their own choice arrived.
  if (auto action = std::any_cast<OnUserAction>(&data); action && action->u1 == board.CurrTurn()) {
    board.chosen = {int8_t(action->t), int8_t(action->dv)};
    // Kept until the move has been played out; SwitchTurnState then takes the turn from it.
    board.nextTurn = action->u2;
  }
  Move move = board.chosen;
  auto moves = board.position.LegalMoves();
  // The server plays what can't be played here: this board has fallen behind.
  if (std::ranges::find(moves, move) == moves.end())
    return OnlineGenericEventReceiver::Instance()->DoGameSync();
  // The way must be worked out before Play, because Destination counts from where the token stands
  // now. A 3 asks for steps 1, 2 and 3 and gives three stops; leaving the base is a single stop at
  // 0, whatever was rolled.
  std::vector<int> way;
  if (board.position.InTurn().tokens[size_t(move.token)] == Track::kBase)
    way = {0};
  else
    for (int step = 1; step <= move.value; ++step)
      way.push_back(board.position.Destination(board.CurrTurn(), move.token, step));

  // From here position holds the board after the move, while the tokens on screen still stand as
  // before.
  Played& played = board.played = Play(board.position, move);
  Log::Info("Sync Log : Moving Player {}'s Token {} from {} to {}", played.moved.seat, move.token,
            played.from, played.to);
  board.next = played.next;
  Table().HolderInTurn().dice->ShowAccumulation(board.position.held);
  // The token that was left alone goes back while the other walks on.
  if (!played.broken.IsEmpty()) {
    ShowGratifyKills(played.broken.count);
    // Has to come before WalkBack: it finds the paid seat by the cell on which the victim's holder
    // still stands.
    RewardBrokenDouble(Table(), played);
    if (!Ludo().IsOnline()) TellDice(board, played.brokenBy, played.broken);
    if (TheBoard().IsSelf(played.brokenBy)) AddExperience(XpAndLevelManager::xpOfflineKill);
    if (Ludo().IsOnline() && board.IsOwnTurn()) Vibrate();
    Table().UpdatePathLocks();
    // Isn't awaited, so it runs beside the walk below and may outlast it. TokenReachedState waits
    // for that.
    Tokens().WalkBack(ListOf(played.broken), false);
  }
  Ludo().Run(MoveTokenTo(std::move(way)));
}

// The way is taken by value, so it lives as long as the routine does.
Routine TokenMoveState::MoveTokenTo(std::vector<int> way) {
  co_await Tokens().Walk(TheBoard().played.moved, std::move(way));
  Fire(LudoEvent::OnTokenReached);
}

void TokenReachedState::Enter(const std::any&) {
  Board& board = TheBoard();
  const Played& played = board.played;
  if (played.brick) {
    Table().UpdateBricks();
    BoardSound(EGameSfx::BRICKS_COLLECTED);
    MatchRewards::Instance()->ShowRewardAnimation(played.moved, ERewardType::None);
  }
  auto isNearHome = [](int index) { return index >= Track::kColumn && index <= Track::kHome; };
  // Told again at each arrival for as long as it holds, not just the first time.
  if (!Ludo().IsOnline() && std::ranges::all_of(board.position.InTurn().tokens, isNearHome))
    board.InTurn().fsm.AllNearHome();
  if (played.home) return ReachHome();

  int cell = Track::CellOf(board.position.InTurn().color, played.to);
  bool isDoubled = board.position.IsDoubled(cell);
  if (isDoubled && board.IsOwnTurn()) AddExperience(XpAndLevelManager::xpOfflineKill);
  // A kill goes its own way from here and fires KillToken later, so neither the safe sound nor the
  // event below may follow it.
  if (!played.killed.IsEmpty()) return Kill();
  if (cell < Track::kLap && (Track::IsSafe(cell) || isDoubled))
    BoardSound(EGameSfx::TOKEN_SAFE, EAudioSource::AUDIO_SOURCE_SFX1);
  // The token of a broken double may still be walking back; the next choice waits until the whole
  // board stands still.
  if (Tokens().IsStill()) return Fire(LudoEvent::StillExistValidTokenMoves);
  Ludo().Run(WaitForAutoKillTokenToReachSpawn());
}

void TokenReachedState::ReachHome() {
  TokenRef token = TheBoard().played.moved;
  Table().ShowHome(token);
  MatchRewards::Instance()->ShowRewardAnimation(token, ERewardType::HOME);
  auto& all = TheBoard().position.seats[size_t(token.seat)].tokens;
  // Play has already put this token at kHome, so it is part of the count.
  bool isLast = std::ranges::count(all, Track::kHome) == Track::kTokens;
  BoardSound(isLast ? EGameSfx::LAST_TOKEN_MOVE_TO_HOME : EGameSfx::TOKEN_REACH_HOME);
  AddExperience(XpAndLevelManager::xpOfflineHome);
  Vibrate();
  Fire(LudoEvent::OnTokenReachedHome);
}

void TokenReachedState::Kill() {
  Board& board = TheBoard();
  const Played& played = board.played;
  Log::Info("KILL LOGIC : TOKEN OF PLAYER : {}->KILLED BY : {}", played.killed[0].seat, played.moved.seat);
  Table().UpdatePathLocks();
  if (!Ludo().IsOnline()) {
    TellDice(board, board.CurrTurn(), played.killed);
  } else if (board.IsOwnTurn()) {
    ThePlayer().dailyKills += played.killed.count;
    // isBot adds 1 or 0, once for the move, however many tokens fell; dailyKills above grows by
    // each of them.
    Ludo().isAutoBotkillCount += board.Own().data.isBot;
  }
  MatchRewards::Instance()->ShowRewardAnimation(played.moved, ERewardType::KILL, played.killed.count, 1);
  if (Ludo().IsRealPlayer(board.CurrTurn())) Vibrate();
  Ludo().Run(ShowKill());
}

Routine TokenReachedState::WaitForAutoKillTokenToReachSpawn() {
  co_await Until([] { return Tokens().IsStill(); });
  Fire(LudoEvent::StillExistValidTokenMoves);
}

Routine TokenReachedState::ShowKill() {
  // The killed tokens stay on screen meanwhile; TokenDieState walks them back.
  co_await Table().ShowKill(TheBoard().played.moved);
  Fire(LudoEvent::KillToken);
}

void TokenDieState::Enter(const std::any&) {
  Board& board = TheBoard();
  ShowGratifyKills(board.played.killed.count);
  Player& killer = board.InTurn();
  // Goes by token and not by seat: two killed tokens of one seat make two calls for the victim and
  // two for the killer.
  for (TokenRef token : board.played.killed) {
    Player& victim = board.player[size_t(token.seat)];
    BotInteraction::Instance()->SendMessageType(victim, EBotInteractionMessageType::Die, killer.data._userId);
    BotInteraction::Instance()->SendMessageType(killer, EBotInteractionMessageType::Kill,
                                                victim.data._userId);
  }
  Ludo().Run(TokenDieAnimation());
}

Routine TokenDieState::TokenDieAnimation() {
  Board& board = TheBoard();
  co_await Tokens().WalkBack(ListOf(board.played.killed), true);
  // Looks at the whole seat, since a victim with another token still out isn't back at the start.
  // If two tokens of one seat were killed, AllInBase is called twice.
  for (TokenRef token : board.played.killed) {
    auto& tokens = board.position.seats[size_t(token.seat)].tokens;
    if (std::ranges::all_of(tokens, [](int index) { return index == Track::kBase; }))
      board.player[size_t(token.seat)].fsm.AllInBase();
  }
  Fire(LudoEvent::ReRollRewardOnKilledToken);
}

void SwitchTurnState::Enter(const std::any& data) {
  Board& board = TheBoard();
  // Other data, or none, gives null here and leaves nextTurn and the tokens as they were.
  if (auto turn = std::any_cast<OnTurnSkip>(&data)) {
    board.nextTurn = turn->u2;
    CheckForPawnPostions(turn->ps);
  }
  // Holder and player are fetched while the turn is still theirs. After PassTurn the same calls
  // could name the next seat, and the wrong timer and flags would be reset.
  PlayerHolder& before = Table().HolderInTurn();
  Player& player = board.InTurn();
  // A zero stays zero: the count goes on here but is started elsewhere.
  if (player.totalTurns > 0) ++player.totalTurns;
  player.isReceived6InCurrentTurn = false;
  before.ResetTimer();

  int turn = board.preTurn = board.CurrTurn();
  // Runs online too, though the server's choice then replaces the seat. If nextTurn lies outside
  // the players, the seat found here stands; a negative one is caught as well, since the cast
  // makes it huge.
  PassTurn(board.position);
  board.next = Next::Roll;
  // Online the server alone decides who is next.
  if (Ludo().IsOnline() && size_t(board.nextTurn) < board.player.size())
    board.position.turn = int8_t(board.nextTurn);
  // Stays unset when the same seat goes on, while a true from before is kept.
  board.newTurn |= turn != board.CurrTurn();
  before.dice->ShowAccumulation(board.position.held);
  Fire(LudoEvent::OnSwitchedTurn);
}

// What the server says of the tokens counts.
void SwitchTurnState::CheckForPawnPostions(const PawnStacks& stacks) {
  Board& board = TheBoard();
  bool differs = false;
  for (int i = 0; i < board.position.seatCount; ++i) {
    Seat& seat = board.position.seats[size_t(i)];
    for (size_t k = 0; k < std::min(seat.tokens.size(), stacks[i].size()); ++k) {
      // Clamped before it is narrowed, or a 300 would wrap to 44. The exchange below writes the
      // server's index for seats that have left as well; they just don't count as a difference to
      // show.
      auto index = int8_t(std::clamp(stacks[i][k], Track::kBase, Track::kLapEnd));
      // Of those who have left nothing is shown.
      differs |= std::exchange(seat.tokens[k], index) != index && seat.status != EPlayerState::LEFT;
    }
  }
  if (!differs) return;
  Log::Warning("the board differed from the server's and was set right");
  Tokens().ShowPosition();
  auto flow = ScreenFlow::Instance();
  // Over the notice of a lost connection it would hide that from whoever closes it.
  if (!flow->IsOn(EGameScreens::GAMESYNC_SCREEN, EGameScreens::NO_INTERNET_UI))
    flow->ShowScreen(EGameScreens::GAMESYNC_SCREEN);
}
