#pragma once

#include "app/Singleton.h"
#include "social/FriendRecords.h"

// Matches between friends, and what else reaches a player from outside wherever they are in the game.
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

  // The server has ended the session: the player leaves whatever runs, and the menu says so.
  void OnAutoLogout();
  // Says it in the menu, as soon as nothing more important stands there.
  void CheckforAutoLogOut();

 private:
  void OnStart() override;
  void SendInvitation(std::string privateCode, std::string tableId, std::string userId, int kind);
  void Tell(const RequestResponceData& invitation, InviteAnswer answer);
  void AskPlayer(RequestResponceData invitation);

  // Pushes.
  void GameInviteNotify(const std::string& push);
  void GameInviteAck(const std::string& push);
  void AddFriendRequestResponse(const std::string& push);
  void AddFriendResponceResult(const std::string& push);

  std::string answering;  // the table whose invitation is just being answered
};
