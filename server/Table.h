#pragma once

#include <map>

#include "match/RematchPayloads.h"
#include "server/GameServer.h"
#include "server/Match.h"

// One table, from its first guest to the last one's leaving: who sits there, what the match costs and brings,
// and whether it is played again. A public one fills up with the server's own players; a private room waits
// for its owner.
class Table {
 public:
  Table(GameServer& server, TableState state);
  Table(const Table&) = delete;

  bool Fits(const TableInit& wish) const;
  bool IsPrivate() const { return state.gameType == EGameType::PRIVATE; }
  void Sit(const PlayerAccount& player, const InitTokenPositions& tokens);
  // The owner wants to begin with whoever is here and can pay; the others have to go. False when nobody is
  // left to play with.
  bool StartGame();
  OnGameLeave Leave(int seat);
  void Say(int seat, const ChatSendingData& message);
  GameSyncData Sync(int seat) const;

  RematchResponceData AskRematch(int seat, const PlayerAccount& player);
  RematchPlayerData RematchWishes() const;

  // Whatever changes a table happens in here, wholly or not at all, and is kept. Never within another
  // transaction, which might not be stored after this one.
  void InTransaction(const std::function<void()>& work);

  // What the match at this table needs.

  void TellWinners();
  void Finish(int flag);
  template <class T>
  void Tell(ESocketCallType event, const T& data, int butFor = -1) {
    for (size_t i = 0; i < state.chairs.size(); ++i)
      if (int(i) != butFor && state.chairs[i].IsHere()) server.live.Push(state.chairs[i].player, event, data);
  }
  // In a transaction of its own, which is tried again when the store fails.
  void Later(Loop::Timer& timer, double seconds, std::function<void()> act);

  GameServer& server;
  TableState state;
  std::optional<Match> match;  // the last one, also when it is over

 private:
  void Keep(const std::string& now);
  void GoOn(double pause);
  void After(double seconds, void (Table::*act)());
  PlayerJoinedData Describe(const PlayerAccount& player) const;
  void TellSeats();
  void InviteBot();
  void StartPublicGame();
  void Expire();
  void End(ELUDO_GAME_STATUS how);
  void LookWhoIsAway();
  // Nobody begins a match who is away or can't pay for it. False when somebody had to go.
  bool SendAwayWhoCantPlay();
  void SendAway(int seat);
  bool CanPay(const Chair& chair) const;
  bool CanPlay(const Chair& chair) const;
  void Begin(bool isRematch);
  void NoteWhoMeets();
  void NoteRematch(int seat, RematchNotice notice);
  bool HasAsked(const Chair& chair) const;
  bool IsRematchWanted() const;
  void GatherRematch();
  void PlayAgain();
  void TellNoRematch(const std::vector<Chair>& chairs);

  Loop::Timer next, patience;
  Random random = server.Chance();
  std::map<std::string, double> awaySince;      // from a waiting room
  std::map<std::string, RematchNotice> wishes;  // by the id that everybody at the table knows
  bool isRematchOpen = false;
  std::string kept;  // as it stands in the store, but for the inputs
  int undoneThen = 0;
};
