#pragma once

#include "app/Singleton.h"
#include "lobby/TablePayloads.h"
#include "net/LoginTypes.h"

// Keeps an online match in step with the server: whenever something may have been missed it asks whether the
// player still has a table, and how that stands.
class OnlineGenericEventReceiver : public WholeRun<OnlineGenericEventReceiver> {
 public:
  void DoGameSync();
  // Fills the set-up of the match with the server's seats, tokens and turn.
  static void SetUpFrom(const GameSyncData& data);
  static void SetPawnStacks(const PawnStacks& stacks);

 private:
  void OnStart() override;
  void SocketConnected(SOCKET_STATE state);
  Routine Ask();
  void OnRunningGame(const std::string& answer);
  void EmitGameSync(const std::string& tableId);
  void EmitGameSyncCallback(const std::string& answer);
  void FetchResult();
  void ResultOnGameResume(const std::string& answer);
  void RunningGameSync(const GameSyncData& data);
  Routine WaitforBoardControl(GameSyncData data);
  void Apply(const GameSyncData& data);

  Routine doGameSyncRoutine, gameSyncRoutine;
};
