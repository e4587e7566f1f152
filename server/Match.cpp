#include "server/Match.h"

#include <algorithm>

#include "server/Table.h"

namespace {

// How long the phones take to show what has happened.
constexpr double kTumble = 0.9, kLanding = 0.3, kKill = 1.5;
constexpr int kHopIntoBase = 5;  // cells' worth
// A roll that can't be played stands long enough to be read.
constexpr double kRead = 1;
// What somebody gets beyond their turn's time as long as they could take their roll back.
constexpr double kUndoExtra = 3;
// A tap on the last moment still counts when it arrives, also over a slow line. For one slower than that the
// others don't wait.
constexpr double kOnItsWay = 0.4, kSlowestLine = 3;
// How long the server's own players seem to think.
constexpr double kQuickest = 0.4, kSlowest = 1.1;

// Killed tokens walk back one after another, so many cells from where they stood before the move.
template <class List>
int WalkBack(const Position& before, const List& killed) {
  int cells = 0;
  for (TokenRef ref : killed) {
    int index = before.seats[size_t(ref.seat)].tokens[size_t(ref.token)];
    cells += (index == Track::kLapEnd ? Track::kColumn : index) + kHopIntoBase;
  }
  return cells;
}

}  // namespace

Match::Match(Table& table, double pause)
    : table(table),
      state(table.state),
      pace(table.server.configuration.Values().start.gameplaytimers.Pace()),
      random(table.server.Chance()) {
  Show(pause);
  Await();
}

void Match::Show(double seconds) {
  shownUntil = std::max(shownUntil, table.server.loop.Now()) + seconds;
}

void Match::After(double seconds, void (Match::*act)()) {
  table.Later(next, seconds, [this, act] { (this->*act)(); });
}

bool Match::CanUndo(int seat) const {
  auto& chair = ChairAt(seat);
  return rolledBy == seat && !chair.IsBot() && !chair.isAutomatic && chair.data.undoDice.undoRemaining > 0;
}

bool Match::CanPayUndo(int seat) const {
  auto player = table.server.players.Find(ChairAt(seat).player);
  return player && player->profile.gems >= ChairAt(seat).data.undoDice.gemsRequired;
}

double Match::OnItsWay(int seat) const {
  return kOnItsWay + std::min(kSlowestLine, table.server.live.RoundTrip(ChairAt(seat).player));
}

double Match::UndoTime(int seat) const {
  return ChairAt(seat).data.undoDice.undoTime + OnItsWay(seat);
}

// Only what was rolled in vain: after a move the turn passes at once.
double Match::TimeToRead(int seat) const {
  if (state.game->Now().held.IsEmpty()) return 0;
  return CanUndo(seat) && CanPayUndo(seat) ? UndoTime(seat) : kRead;
}

void Match::Await() {
  double shown = std::max(0., shownUntil - table.server.loop.Now());
  int seat = Turn();
  bool canUndo = CanUndo(seat) && CanPayUndo(seat);
  Next expected = state.game->Expects();
  turnEnds.reset();
  if (expected == Next::Over) {
    table.Later(next, shown, [this] { table.Finish(0); });
  } else if (expected == Next::Pass || expected == Next::Void) {
    After(shown + TimeToRead(seat), &Match::PassTurn);
  } else if (ChairAt(seat).IsBot() || ChairAt(seat).isAutomatic) {
    After(shown + random.Between(kQuickest, kSlowest), &Match::OnTimeOver);
  } else {
    // The phones begin to count when the roll before has tumbled.
    double time = shown + kTumble + pace.turnTime;
    if (canUndo) time += kUndoExtra;
    turnEnds = table.server.loop.Now() + time;
    After(time + OnItsWay(seat), &Match::OnTimeOver);
  }
}

void Match::OnTimeOver() {
  int seat = Turn();
  Chair& chair = state.chairs[size_t(seat)];
  if (!chair.IsBot() && !std::exchange(chair.isAutomatic, true))
    table.Tell(ESocketCallType::AutoEnable, OnServerAutoTurn{seat});
  ActFor(seat);
}

void Match::ActFor(int seat) {
  if (state.game->Expects() == Next::Roll)
    Roll(seat);
  else
    Play(seat, AICalculator{kOnlinePoints}.Choose(state.game->Now(), ChairAt(seat).strength, random));
}

void Match::PassTurn() {
  RevealRoll();
  OnTurnSkip skip;
  skip.u1 = Turn();
  Do({LudoGame::Input::Pass, int8_t(Turn())});
  skip.u2 = Turn();
  skip.tc = ++state.counter;
  skip.uts = table.server.Now();
  skip.ps = state.Stacks();
  rolledBy = -1;
  Tell(ESocketCallType::TurnSkip, skip);
  Await();
}

void Match::Do(LudoGame::Input input) {
  if (!state.game->Do(input)) throw Refusal("that isn't possible now");
}

std::vector<int> Match::Promised(int seat) const {
  auto& game = *state.game;
  if (seat != Turn() || game.Expects() != Next::Roll || game.PowerUp() >= 0) return {};
  if (!table.server.configuration.Values().forceddice.PriceAfter(state.PowerUps(seat))) return {};
  return {game.Promised().begin(), game.Promised().end()};
}

template <class T>
void Match::Tell(ESocketCallType event, T news, int butFor) {
  for (int seat = 0; seat < int(state.chairs.size()); ++seat) {
    news.pd = Promised(seat);
    if (seat != butFor && ChairAt(seat).IsHere()) table.server.live.Push(ChairAt(seat).player, event, news);
  }
}

void Match::RevealRoll() {
  reveal = {};
  if (auto roll = std::exchange(hidden, std::nullopt)) table.Tell(ESocketCallType::RollDice, *roll, roll->u1);
}

void Match::TellRoll(const OnRollDice& roll, bool isFinal) {
  rolledBy = isFinal || ChairAt(roll.u1).isAutomatic ? -1 : roll.u1;
  Show(kTumble);
  if (CanUndo(roll.u1)) {
    hidden = roll;
    table.Later(reveal, kTumble + UndoTime(roll.u1), [this] { RevealRoll(); });
  } else {
    // Whoever plays for themselves gets the answer instead.
    Tell(ESocketCallType::RollDice, roll, roll.isAuto ? -1 : roll.u1);
  }
}

OnRollDice Match::Roll(int seat, bool isFinal) {
  Do({LudoGame::Input::Roll, int8_t(seat)});
  RevealRoll();
  OnRollDice roll;
  roll.u1 = seat;
  roll.dv = state.game->LastRoll();
  roll.isAuto = ChairAt(seat).isAutomatic;
  roll.uts = table.server.Now();
  roll.tc = ++state.counter;
  rollEnds = turnEnds;
  TellRoll(roll, isFinal);
  Await();
  return roll;
}

DiceCallBackData Match::AskRoll(int seat, const EmitRollDice& wish) {
  // Their phone doesn't know yet that the server plays for them, and would show both rolls.
  if (ChairAt(seat).isAutomatic) throw Refusal("the server plays for this seat");
  OnRollDice roll = Roll(seat, wish.isFinal.value_or(false));
  DiceCallBackData answer;
  answer.dv = roll.dv;
  answer.tc = roll.tc;
  answer.pd = Promised(seat);
  return answer;
}

// The next roll gets it, whoever makes it for this seat.
DicePowerUpData Match::BuyPowerUp(int seat, const EmitDicePowerUp& wish, PlayerAccount& player) {
  if (ChairAt(seat).isAutomatic) throw Refusal("the server plays for this seat");
  if (wish.tableId != state.id) throw Refusal("that match is over");
  if (wish.type < 0 || wish.type >= int(kPowerUps.size())) throw Refusal("there is no such power-up");
  auto& game = *state.game;
  int uses = state.PowerUps(seat);
  DicePowerUpData answer{game.Promised()[size_t(wish.type)]};
  // The first answer was lost.
  if (seat == Turn() && game.PowerUp() == wish.type && wish.use == uses - 1) return answer;
  auto price = table.server.configuration.Values().forceddice.PriceAfter(uses);
  if (!price || wish.use != uses) throw Refusal("there is no such power-up");
  Do({LudoGame::Input::PowerUp, int8_t(seat), 0, int8_t(wish.type)});
  if (!table.server.players.Book(player, {.gems = -*price}, "a power-up of the dice"))
    throw Refusal("not enough gems");
  // Whoever pays for the next roll lets the last one stand.
  RevealRoll();
  rolledBy = -1;
  return answer;
}

UndoResData Match::Undo(int seat, PlayerAccount& player) {
  auto& prices = table.server.configuration.Values().undoDiceConfig.gems;
  UndoDice& undo = state.chairs[size_t(seat)].data.undoDice;
  if (!hidden || !CanUndo(seat)) throw Refusal("there is no roll to take back");
  if (undo.gemsRequired > 0 &&
      !table.server.players.Book(player, {.gems = -undo.gemsRequired}, "a roll taken back"))
    throw Refusal("not enough gems");
  Do({LudoGame::Input::Undo, int8_t(seat)});
  ++undo.count;
  --undo.undoRemaining;
  if (!prices.empty()) undo.gemsRequired = prices[std::min(size_t(undo.count), prices.size() - 1)];
  OnRollDice roll = *std::exchange(hidden, std::nullopt);
  reveal = {};
  roll.dv = state.game->LastRoll();
  TellRoll(roll, false);
  Await();
  UndoResData answer;
  answer.undoSuccess = true;
  answer.dv = roll.dv;
  answer.u1 = answer.u2 = seat;
  answer.undoRemaining = undo.undoRemaining;
  answer.gemsRequired = undo.gemsRequired;
  answer.isSufficientGems = player.profile.gems >= undo.gemsRequired;
  answer.timeStamp_uts = table.server.Now();
  answer.pd = Promised(seat);
  return answer;
}

OnUserAction Match::Play(int seat, Move move) {
  Position before = state.game->Now();
  Do({LudoGame::Input::Move, int8_t(seat), move.token, move.value});
  RevealRoll();
  rolledBy = -1;
  const Played& played = state.game->LastMove();
  double walk = (played.from < 0 ? 2 : move.value) * pace.tokenMoveOnBoardTimeperCell + kLanding;
  double back = pace.tokenDieReturnTimeperCell;
  if (!played.killed.IsEmpty()) walk += kKill + back * WalkBack(before, played.killed);
  // What a broken double leaves behind goes back while the other one walks on.
  Show(std::max(walk, back * WalkBack(before, played.broken)));

  OnUserAction action;
  action.u1 = seat;
  action.u2 = Turn();
  action.t = move.token;
  action.dv = move.value;
  action.isAuto = ChairAt(seat).isAutomatic;
  action.tc = ++state.counter;
  action.uts = table.server.Now();
  action.ps = state.Stacks();
  Tell(ESocketCallType::UserAction, action, action.isAuto ? -1 : seat);
  if (played.won) table.TellWinners();
  Await();
  return action;
}

EmitUserActionResponse::Data Match::AskPlay(int seat, const EmitUserActionClassic& move) {
  if (ChairAt(seat).isAutomatic) throw Refusal("the server plays for this seat");
  if (move.t < 0 || move.t >= Track::kTokens || move.dv < 1 || move.dv > 6)
    throw Refusal("there is no such move");
  OnUserAction action = Play(seat, {int8_t(move.t), int8_t(move.dv)});
  EmitUserActionResponse::Data answer;
  answer.u1 = action.u1;
  answer.u2 = action.u2;
  answer.tc = action.tc;
  answer.uts = action.uts;
  answer.pd = Promised(seat);
  return answer;
}

void Match::PlayMyself(int seat) {
  // Asking again doesn't buy more time.
  if (std::exchange(state.chairs[size_t(seat)].isAutomatic, false) && Turn() == seat) Await();
}

void Match::Leave(int seat) {
  // Somebody else's turn goes on as it was: its roll can still be taken back, and its time runs.
  bool isInTurn = seat == Turn();
  if (isInTurn) RevealRoll();
  Do({LudoGame::Input::Leave, int8_t(seat)});
  table.Tell(ESocketCallType::PlayerLeft, OnGameLeave{state.Standings()}, seat);
  if (isInTurn && state.game->Expects() != Next::Over) Await();
}

StartGameData Match::Start(int seat) const {
  StartGameData start = state.Start(table.server.Now());
  start.pd = Promised(seat);
  return start;
}

GameSyncData Match::Sync(int seat) const {
  auto& now = state.game->Now();
  GameSyncData sync;
  sync.isAuto = ChairAt(seat).isAutomatic;
  sync.u1 = now.turn;
  sync.ps = state.Stacks();
  sync.brickCells = now.BrickCells();
  sync.d = {now.held.begin(), now.held.end()};
  sync.dv = state.game->LastRoll();
  sync.cnt = state.counter;
  sync.pd = Promised(seat);
  sync.pCounter = state.PowerUps(seat);
  // Somebody else's roll that may still be taken back hasn't happened yet.
  bool isSecret = hidden && hidden->u1 != seat;
  if (isSecret) {
    sync.d.pop_back();
    sync.dv = 0;
    --sync.cnt;
  }
  if (auto ends = isSecret ? rollEnds : turnEnds)
    sync.turnLeft = std::max(0., *ends - table.server.loop.Now());
  Next expected = state.game->Expects();
  sync.isRollDice = expected != Next::Roll && !isSecret;
  sync.inSkipTurn = expected == Next::Pass || expected == Next::Void;
  return sync;
}
