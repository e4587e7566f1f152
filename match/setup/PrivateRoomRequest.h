#pragma once

#include "engine/core/Singleton.h"
#include "match/PrivateRoomPayloads.h"

// Opens a friends' room, or enters one by its code, and takes the player to its board. Nothing else can be
// tapped until the server has answered; whatever it answers, the player hears why nothing came of it.
class PrivateRoomRequest : public WholeRun<PrivateRoomRequest> {
 public:
  void Create(const ServerGameInit& room);
  // Also for invitations, from `friendId`. Whoever was in the room may come back by its table's id alone.
  void JoinRoomCall(const std::string& privateCode, const std::string& tableId = {},
                    const InitTokenPositions& tokens = {}, const std::string& friendId = {});
  // The seat at a table that the player leaves without a connection: it would still be played, and paid for.
  void LeaveWhenConnected(const std::string& tableId);

 private:
  bool CanGoOn(int status);
  void OnCreated(const std::string& answer);
  void JoinRoomResponse(const std::string& answer);
  void Refuse(const ResponseErrorData& why);

  Routine AskForLeftTable();
  void GiveSeatBack(const std::string& answer);

  EModeType mode = EModeType::CLASSIC;  // of the room that is being opened
  std::string invitedBy;                // into the one that is being entered
};
