#pragma once

#include "app/Singleton.h"

// The small front through which login and match open and renew the live connection.
class SocketManager : public WholeRun<SocketManager> {
 public:
  void Init();
  bool IsConnected() const;
  void ManualReconnect();
  void CloseSocket();  // only says so: DisconnectFromSocket closes
};
