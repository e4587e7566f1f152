#pragma once

#include <memory>
#include <string>

#include "base/SocketIo.h"
#include "engine/core/Singleton.h"
#include "net/LoginTypes.h"

// Owns the live connection: opens it with the session's token, says how it stands, and connects again by
// itself after a drop or an error, except when the server refuses the token or the origin.
class CSocketHandler : public WholeRun<CSocketHandler> {
 public:
  void CallSocketConnection(const std::string& key, const std::string& value);
  void DisconnectSocketConnection();
  void StartReconnecting();
  void StopReconnection();

  SOCKET_STATE SocketCurrentState() const { return m_currentState; }
  const std::optional<SocketIoClient::Error>& SocketCurrentError() const { return error; }
  // Null while not connected or connecting.
  std::shared_ptr<SocketIoClient> socketObj;

  // Announces Connected, Error, and Disconnected for a disconnection on request. A drop isn't announced: the
  // next notice is Connected.
  Event<SOCKET_STATE> SocketConnectionActions;
  Event<> onStartConnectingToSocket;
  Event<int> SendLatencyHighEvent;                            // milliseconds
  Event<int, std::string> OnSocketError, OnSocketDisconnect;  // the last latency, what happened

  // Of every request and acknowledgement.
  void UpdateLastPingTime(int milliseconds, const std::string& label);
  int minLatencyToSendLog = 2500;
  bool InternetConnected = true;

 private:
  void OnFrame() override;
  void OnDestroy() override;
  void Attempt();
  void Connected();
  void Failed(const SocketIoClient::Error& why);
  Routine Reconnect();
  void SetState(SOCKET_STATE state) { m_currentState = state; }

  SOCKET_STATE m_currentState = SOCKET_STATE::None;
  std::optional<SocketIoClient::Error> error;
  std::string m_lastKey, m_lastData;
  Routine reconnecting;
  double reconnectInterval = 2, connectionTime = 10, connectionCalledTime = 0;
  bool serverConnectionCalled = false;
  int lastPingTime = 0;
};
