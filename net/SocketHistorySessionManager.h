#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/Singleton.h"
#include "net/LoginTypes.h"
#include "net/RestAPI.h"

enum class SocketHistoryType {
  None,
  Login,
  LoginWithoutMinimize,
  ConnectAfterLogin,
  ReconnectAfterPause,
  Reconnect
};
ENUM_NAMES(SocketHistoryType, None, Login, LoginWithoutMinimize, ConnectAfterLogin, ReconnectAfterPause,
           Reconnect)

// One open measurement; in Unix milliseconds.
struct SocketHistorySession {
  SocketHistoryType type = SocketHistoryType::None;
  int64_t startTime = 0;
  int retryCount = 0;  // how often it began anew
};

// Measures how long the live connection takes to stand, in the situations that the configuration asks for,
// and tells the server.
class SocketHistorySessionManager : public WholeRun<SocketHistorySessionManager> {
 public:
  // Begins a measurement, or begins it anew. It ends when the connection stands.
  void StartSocketHistorySession(SocketHistoryType type);
  std::vector<bool> enableSocketLogs;  // from Login on

 private:
  void OnStart() override;
  void OnPause(bool paused) override;
  void OnStartConnectingToSocket();
  void OnSocket(SOCKET_STATE state);
  void End(const SocketHistorySession& session);
  void OnSuccessfullySentSocketHistory(const CRestResponse& reply);
  void OnFailedToSendSocketHistory(const CRestErrorResponse& reply);
  SocketHistorySession* Find(SocketHistoryType type);

  std::vector<SocketHistorySession> curSocketHistorySessionList;
  double applicationResumedTime = -1000;  // seconds of game time; long ago
  int64_t pausedAt = 0;
};
