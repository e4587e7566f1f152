#pragma once

#include "engine/core/Singleton.h"
#include "social/FriendLists.h"

// Matches between friends: invitations reach players wherever they are in the game.
class GameInviteManager : public WholeRun<GameInviteManager> {
 public:
  // Invites a friend into the room that waits, or leads to opening one first.
  void Challenge(const std::string& userId);
  int SecondsUntilNextInvitation(const std::string& userId) const;

  // To an invitation that has come. Whoever accepts it in the middle of a match is asked first whether to
  // leave it.
  void Answer(const RequestResponceData& invitation, InviteAnswer answer);
  // Accepts it, whatever the player leaves for it.
  void Join(const RequestResponceData& invitation);

 private:
  void OnStart() override;
  void SendInvitation(std::string privateCode, std::string tableId, std::string userId, int kind);
  void Tell(const RequestResponceData& invitation, InviteAnswer answer);
  void OnList(ListType list, bool);
  void AskPlayer(RequestResponceData invitation);

  // Pushes.
  void GameInviteNotify(const std::string& push);
  void GameInviteAck(const std::string& push);
  void AddFriendRequestResponse(const std::string& push);
  void AddFriendResponceResult(const std::string& push);

  std::vector<RequestResponceData> arrived;  // while the server is asked whether they still stand
};
