#pragma once

#include "app/Singleton.h"

// What reaches a player from outside wherever they are in the game.
class GameInviteManager : public WholeRun<GameInviteManager> {
 public:
  // The server has ended the session: the player leaves whatever runs, and the menu says so.
  void OnAutoLogout();
  // Says it in the menu, as soon as nothing more important stands there.
  void CheckforAutoLogOut();

 private:
  void OnStart() override;
};
