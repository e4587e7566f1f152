#pragma once

#include "engine/core/Component.h"
#include "match/TablePayloads.h"
#include "net/LoginTypes.h"

// Keeps whoever waits at a table on the server in touch with it. Whatever was missed, while the board opened
// or the line was down, it asks for; a match that has begun meanwhile is entered as it stands.
class TableConnection : public Component {
 public:
  Event<const StartGameData&> onStart;  // of the match, just now
  Event<const RoomTableId&> onTable;    // as the server has it when no match runs there
  Event<> onLost;                       // the connection, for the first time
  void Check();
  // Since the player has come to wait.
  bool WasAway() const { return wasAway; }

 private:
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;
  void SocketConnected(SOCKET_STATE state);
  void CheckForInternet(bool available);
  Routine AskRunningGame();
  void OnRunningGame(const std::string& answer);

  bool wasAway = false, noInternet = false;
  Routine asking;
};
