/*
 * Reads the secrets and the servers from the game's config folder, keeps the chosen server as an
 * index into the list, and passes the session's token on to the socket handler. OnInstance starts
 * it all; ReadServers calls itself again until its file is there, and fires onServers when list
 * and ad ids are complete. SetServerData can find a server only after that.
 */
#include "net/CBestHttpNetworkManager.h"

#include "base/Files.h"
#include "base/Log.h"
#include "engine/Engine.h"
#include "engine/template/Templates.h"
#include "net/CSocketHandler.h"

COMPONENT(CBestHttpNetworkManager);

namespace {
constexpr double kLooksAgain = 2;
}

void CBestHttpNetworkManager::OnInstance() {
  if (auto text = Files::Read(Engine::Folder() + "/assets/config/secrets.json")) ReadJson(*text, secrets);
  // Built from the secrets, so it has to come after they are read.
  cipher = {secrets.keys, secrets.ivs};
  m_SocketHandler = Get<CSocketHandler>();
  ReadServers();
}

void CBestHttpNetworkManager::ReadServers() {
  std::string folder = Engine::Folder() + "/assets/config/", own = Of<ServerFile>().path;
  auto text = Files::Read(own.empty() ? folder + "servers.json" : own);
  // The game's own server writes it, and may not have had the room to start yet.
  if (!text) return CallLater(kLooksAgain, &CBestHttpNetworkManager::ReadServers);
  ReadJson(*text, servers);
  // The ids are written into the servers just read, so this follows ReadJson; it precedes
  // onServers, so that listeners find them in place.
  LoadAdIds(folder + "adsIdConfigAndroid.json", &CServerData::adsData_Android);
  LoadAdIds(folder + "adsIdConfigIos.json", &CServerData::adsData_Ios);
  onServers();
}

void CBestHttpNetworkManager::LoadAdIds(const std::string& file, CAdsData CServerData::*ids) {
  auto text = Files::Read(file);
  // Read into a separate object first: a file that can't be parsed leaves the servers' ids as they
  // were.
  CAdsData found;
  if (!text || !ReadJson(*text, found)) return;
  for (auto& server : servers.m_listOfServer) server.*ids = found;
}

void CBestHttpNetworkManager::SetServerData(ServerType type) {
  auto& list = servers.m_listOfServer;
  for (size_t i = 0; i < list.size(); ++i)
    if (list[i].m_ServerType == type) return void(selected = int(i));
  // An earlier choice stays. Without one, the list's own current type is tried, and since the
  // second call then asks for that very type, it can't call itself again.
  Log::Error("selected Server is not present in current server list");
  // It was chosen from another file of servers.
  if (selected < 0 && type != servers.m_currentServerType) SetServerData(servers.m_currentServerType);
}

void CBestHttpNetworkManager::ConnectToSocket() {
  if (m_AuthToken.empty()) return Log::Info("m_AuthToken is NULL");
  if (m_SocketHandler) m_SocketHandler->CallSocketConnection("token", m_AuthToken);
}

void CBestHttpNetworkManager::DisconnectFromSocket() {
  if (m_SocketHandler) m_SocketHandler->DisconnectSocketConnection();
}

bool CBestHttpNetworkManager::IsConnected() const {
  return m_SocketHandler && m_SocketHandler->SocketCurrentState() == SOCKET_STATE::Connected;
}
