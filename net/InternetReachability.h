#pragma once

#include "engine/core/Singleton.h"
#include "engine/template/Fields.h"
#include "net/LoginTypes.h"
#include "net/RestAPI.h"

// Knows whether the game server can be reached and the live connection stands: asks every few seconds, and
// raises EInternetCheck::InternetCheck when that changes.
class InternetReachability : public WholeRun<InternetReachability> {
 public:
  bool IsAvailable() const { return _isConnected; }
  bool IsConnected() const { return _isConnected; }
  bool IsAvailableNet() const { return !TurnOffNet && _isConnected; }
  bool IsSocketAvailable() const;
  bool IsSocket() const { return !IsSockethack && IsSocketAvailable(); }
  // Both, and nobody has switched them off.
  bool IsGlobalConnect() const { return IsAvailableNet() && IsSocketAvailable(); }
  // Both, without the switch for the net.
  bool IsConnectionAvailable() const { return _isConnected && IsSocket(); }
  void ShowNoInternetForFTUE();

  float pingTime = 5;
  bool heckInternet = false, TurnOffNet = false, IsSockethack = false;  // developers' switches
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
