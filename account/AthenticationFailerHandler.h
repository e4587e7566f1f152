#pragma once

#include "app/Singleton.h"
#include "net/LoginTypes.h"

// The server refuses the session: the player has to sign in again.
class AthenticationFailerHandler : public WholeRun<AthenticationFailerHandler> {
 private:
  void OnInstance() override;
  void SocketConnected(SOCKET_STATE state);
  void AuthenticationFailed();
  void ResetData();
  void OnSceneChange(std::string from, std::string to);
  Routine ShowLoginScreen();

  bool Is_AuthFail = false;
};
