#pragma once

#include <string>

#include "base/EncryptionDecryptionManager.h"
#include "engine/core/Singleton.h"
#include "net/ServerTypes.h"

class CSocketHandler;

// The root of the network: the servers that can be chosen, the chosen one, and what identifies the player to
// it.
class CBestHttpNetworkManager : public WholeRun<CBestHttpNetworkManager> {
 public:
  // The file of servers to play against instead of the game's own; set before the first scene.
  struct ServerFile {
    std::string path;
  };

  Event<> onServers;  // they are known only now
  void SetServerData(ServerType type);
  const CServerData* CurrentSelectedServer() const {
    return selected < 0 ? nullptr : &servers.m_listOfServer[size_t(selected)];
  }
  // For those who build and test the game: what the keyboard and their panels can do besides.
  bool activeCheat() const { return selected >= 0 && CurrentSelectedServer()->activeCheat; }
  ServerType CurrentServerType() const { return servers.m_currentServerType; }
  const std::vector<CServerData>& Servers() const { return servers.m_listOfServer; }
  const std::string& ConfigServer() const { return servers.configServer; }
  const SharedSecrets& Secrets() const { return secrets; }
  const EncryptionDecryptionManager& Cipher() const { return cipher; }

  void ConnectToSocket();
  void DisconnectFromSocket();
  bool IsConnected() const;

  std::string m_AuthToken;  // of the player's session; empty when there is none
  std::string originKey = "Origin";
  Ref<CSocketHandler> m_SocketHandler;

 private:
  void OnInstance() override;
  void ReadServers();
  // Every server of the list takes over the ids of its platform; a missing file changes nothing.
  void LoadAdIds(const std::string& file, CAdsData CServerData::*ids);
  ServerList servers;
  SharedSecrets secrets;
  EncryptionDecryptionManager cipher;
  int selected = -1;
};
