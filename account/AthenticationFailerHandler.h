#pragma once

#include "engine/core/Singleton.h"
#include "net/LoginTypes.h"

// The server refuses the session, or has ended it: the player has to sign in again.
class AthenticationFailerHandler : public WholeRun<AthenticationFailerHandler> {
 public:
  // It has ended it: the player leaves whatever runs, and the menu says so.
  void OnAutoLogout();
  // Says it in the menu, as soon as nothing more important stands there.
  void CheckforAutoLogOut();

 private:
  void OnInstance() override;
  void OnStart() override;
  void SocketConnected(SOCKET_STATE state);
  void AuthenticationFailed();
  void ResetData();
  void OnSceneChange(std::string from, std::string to);
  Routine ShowLoginScreen();

  bool Is_AuthFail = false;
};
