#pragma once

#include "app/config/StartConfig.h"
#include "base/Loop.h"
#include "net/ESocketCallType.h"
#include "server/Players.h"
#include "server/TableState.h"

class Table;

// The match that runs at a table. The rules judge; this gives everybody their time, acts for those who have
// none or are away, and tells what happens.
class Match {
 public:
  // Goes on where the table's game stands, once the phones have had that many seconds to show it.
  Match(Table& table, double pause);
  Match(const Match&) = delete;

  // What players ask for, by their seat. What the rules don't allow now is refused.
  DiceCallBackData AskRoll(int seat, const EmitRollDice& wish);
  EmitUserActionResponse::Data AskPlay(int seat, const EmitUserActionClassic& move);
  UndoResData Undo(int seat, PlayerAccount& player);
  DicePowerUpData BuyPowerUp(int seat, const EmitDicePowerUp& wish, PlayerAccount& player);
  void PlayMyself(int seat);
  void Leave(int seat);
  void Stop() { next = reveal = {}; }

  GameSyncData Sync(int seat) const;
  StartGameData Start(int seat) const;

 private:
  OnRollDice Roll(int seat, bool isFinal = false);
  OnUserAction Play(int seat, Move move);
  // Gives whoever is next their time; then the server acts for them.
  void Await();
  void OnTimeOver();
  void ActFor(int seat);
  void PassTurn();
  void Do(LudoGame::Input input);
  // What that seat's next roll would be with each power-up; nothing when it isn't to roll, or can't have one.
  std::vector<int> Promised(int seat) const;
  // What happens, to everybody but one; and to whoever rolls next, what they could buy.
  template <class T>
  void Tell(ESocketCallType event, T news, int butFor = -1);
  // The others see a roll once it can't be taken back any more.
  void TellRoll(const OnRollDice& roll, bool isFinal);
  void RevealRoll();
  bool CanUndo(int seat) const;
  bool CanPayUndo(int seat) const;
  // What the seat's player hears and answers takes that long.
  double OnItsWay(int seat) const;
  double UndoTime(int seat) const;
  double TimeToRead(int seat) const;
  // Lets the phones show something for that long before the next thing happens.
  void Show(double seconds);
  void After(double seconds, void (Match::*act)());

  const Chair& ChairAt(int seat) const { return state.chairs[size_t(seat)]; }
  int Turn() const { return state.game->Now().turn; }

  Table& table;
  TableState& state;
  const TimerValues pace;  // at which the phones show it
  std::optional<OnRollDice> hidden;
  int rolledBy = -1;  // whose roll was the last thing to happen, and may be taken back
  double shownUntil = 0;
  // When the turn's time is over, as its player sees it. A little later the server acts for them.
  std::optional<double> turnEnds;
  std::optional<double> rollEnds;  // the same before the last roll, for the others while that is hidden
  Random random;
  Loop::Timer next, reveal;
};
