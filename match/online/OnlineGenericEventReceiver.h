#pragma once

#include "engine/core/Singleton.h"
#include "match/TablePayloads.h"
#include "net/LoginTypes.h"

// Keeps an online match in step with the server: whenever something may have been missed it asks whether the
// player still has a table and how that stands, and takes everything over. So a match can also be entered
// again from the menu.
class OnlineGenericEventReceiver : public WholeRun<OnlineGenericEventReceiver> {
 public:
  void DoGameSync();
  // Once more, a little later.
  void AskLater();

  // The table is gone to which the player was on the way back; or the match there is over.
  Event<bool> onTableGone;

 private:
  void OnStart() override;
  void OnFocus(bool focused) override;
  void SocketConnected(SOCKET_STATE state);
  Routine AskWhenConnected();
  void OnRunningGame(const std::string& answer);
  void OnRunningGameInMenu(const RoomTableId& running);
  void OnNoTable();

  void EmitGameSync(const std::string& tableId);
  void EmitGameSyncCallback(const std::string& answer);
  void EnterWaitingTable(const GameSyncData& data);
  void RunningGameSync(const GameSyncData& data);
  Routine WaitforBoardControl();
  void SetGameSyncData(const GameSyncData& data);

  void FetchResult();
  void ResultOnGameResume(const std::string& answer);

  Routine doGameSyncRoutine, gameSyncRoutine;
};
