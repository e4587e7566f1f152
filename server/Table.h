#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/Loop.h"
#include "lobby/TablePayloads.h"
#include "match/MatchPayloads.h"
#include "match/rules/LudoGame.h"
#include "server/GameServer.h"
#include "server/OpenBet.h"

// One table: it waits for its players, fills up with the server's own, and runs their match. The rules judge;
// the table gives everybody their time and tells what happens. Every roll, move and change of turn counts one
// further.
class Table {
 public:
  Table(GameServer& server, const TableInit& wish, LobbiesModelData lobby);
  Table(const Table&) = delete;

  const std::string id;
  ELUDO_GAME_STATUS Status() const { return status; }
  bool Fits(const TableInit& wish) const;
  void Sit(const PlayerAccount& player);
  // The place of a player who still belongs here; -1 for nobody.
  int SeatOf(const std::string& player) const;
  bool IsAbandoned() const;
  // When the match ended, by the loop's clock.
  double EndedAt() const { return endedAt; }

  // What its players ask for, by their seat. What the rules don't allow now is refused.
  DiceCallBackData Roll(int seat);
  EmitUserActionResponse::Data Play(int seat, const EmitUserActionClassic& move);
  UndoResData Undo(int seat, PlayerAccount& player);
  ServerTime PlayMyself(int seat);
  OnGameLeave Leave(int seat);
  void Say(int seat, const ChatSendingData& message);

  RoomTableId Room() const;
  OmpPlayerData Seats() const;
  GameSyncData State(int seat) const;
  OnGameResult Result(int flag) const;

 private:
  struct Chair {
    std::string player;  // nobody's account for one of the server's own
    PlayerJoinedData data;
    EAIMode strength = EAIMode::MEDIUM;
    bool isAutomatic = false;  // the player is away
    bool hasLeft = false, isRewarded = false;
  };

  void InviteBot();
  void StartMatch();
  // Gives whoever is next their time; then the server acts for them.
  void Await();
  void ActFor(int seat);
  void Do(LudoGame::Input input);
  void PassTurn();
  void AfterMove();
  void Finish(int flag);
  void Reward(int seat);
  void TellWinners();
  // The others see a roll once it can't be taken back any more.
  void TellRoll(const OnRollDice& roll);
  void RevealRoll();
  bool CanUndo(int seat) const;
  // Lets the games show something for that long before the next thing happens.
  void Show(double seconds);
  void After(double seconds, void (Table::*act)()) { Later(next, seconds, act); }
  // In a step of its own, which is tried again when the store fails.
  void Later(Loop::Timer& timer, double seconds, void (Table::*act)());
  template <class T>
  void Tell(ESocketCallType event, const T& data, int butFor = -1);

  bool IsBot(int seat) const { return chairs[size_t(seat)].player.empty(); }
  int Turn() const { return game->Now().turn; }
  PawnStacks Stacks() const;
  IngamePlayer Standing(int seat) const;

  GameServer& server;
  TableInit wish;
  LobbiesModelData lobby;
  std::vector<Chair> chairs;
  std::optional<LudoGame> game;
  ELUDO_GAME_STATUS status = ELUDO_GAME_STATUS::WAITING;
  std::optional<OnRollDice> hidden;  // a roll that may still be taken back: the others don't see it yet
  int rolledBy = -1;                 // whose roll was the last thing to happen
  int counter = 0;
  double shownUntil = 0, endedAt = 0;
  Random random;
  Loop::Timer next, reveal, winners;
};
