#pragma once

#include "app/Singleton.h"
#include "social/FriendRecords.h"

// Matches between friends, and what else reaches a player from outside wherever they are in the game.
class GameInviteManager : public WholeRun<GameInviteManager> {
 public:
  // Invites a friend into the room that waits, or leads to opening one first.
  void Challenge(const std::string& userId);
  int SecondsUntilNextInvitation(const std::string& userId) const;
  // To an invitation that has come. Accepting it leads into the room.
  void Answer(const RequestResponceData& invitation, InviteAnswer answer);

  // The server has ended the session: the player leaves whatever runs, and the menu says so.
  void OnAutoLogout();
  // Says it in the menu, as soon as nothing more important stands there.
  void CheckforAutoLogOut();

 private:
  void OnStart() override;
  void SendInvitation(std::string privateCode, std::string tableId, std::string userId, int kind);
  void Forget(const std::string& tableId);
};
