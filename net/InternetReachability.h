#pragma once

#include "engine/core/Singleton.h"
#include "engine/template/Fields.h"
#include "net/LoginTypes.h"
#include "net/RestAPI.h"

// Knows whether the game server can be reached: asks it every few seconds.
class InternetReachability : public WholeRun<InternetReachability> {
 public:
  // The server answers requests. Enough for whatever asks by RestAPI.
  bool IsReachable() const { return _isConnected && !TurnOffNet; }
  // The live connection stands, over which SocketController speaks.
  bool IsLive() const;
  // Both: matches and all that is played together need them. app/TellIfOffline.h also tells the player.
  bool IsOnline() const { return IsReachable() && IsLive(); }
  Event<bool> onChange;  // says what IsOnline is now
  // For a routine: until the live connection is back, but no longer than a button waits for it.
  Wait UntilLive() const;

  float pingTime = 5;
  // Developers' switches: the server counts as silent from the next look on, as unreachable at once, and the
  // live connection as down.
  bool heckInternet = false, TurnOffNet = false, IsSockethack = false;
  OPTIONAL_FIELDS(pingTime, heckInternet, TurnOffNet, IsSockethack)

 private:
  void OnInstance() override;
  void OnStart() override;
  void GetInteretResponce();
  void OnHealthy(const CRestResponse& reply);
  void OnUnhealthy(const CRestErrorResponse& reply);
  void OnSocket(SOCKET_STATE state);
  void OnNetwork(bool available);
  Routine Watch();

  bool _prevInternetStatus = false, _isConnected = false;
  Routine healthcheck;
};
