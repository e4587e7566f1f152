#pragma once

#include <string>
#include <vector>

#include "base/Record.h"

enum class ServerType { Development, Stagging, Production, Local };
ENUM_NAMES(ServerType, Development, Stagging, Production, Local)

// The ad unit ids of one platform.
struct CAdsData {
  bool useTestIds = false;
  std::string BannerAdUnitId_High;
  std::string BannerAdUnitId_Catch;
  std::string BannerAdUnitId_Splash;
  std::string RectBannerAdUnitId_High;
  std::string RectBannerAdUnitId_Catch;
  std::string InterstitialAdUnitId_High;
  std::string InterstitialAdUnitId_Catch;
  std::string RewardAdUnitId_High;
  std::string RewardAdUnitId_Catch;
  std::string BannerAdUnitTestId;
  std::string InterstitialAdUnitTestId;
  std::string RewardAdUnitTestId;
  std::string SecondNetworkGameId;
  RECORD(useTestIds, BannerAdUnitId_High, BannerAdUnitId_Catch, BannerAdUnitId_Splash,
         RectBannerAdUnitId_High, RectBannerAdUnitId_Catch, InterstitialAdUnitId_High,
         InterstitialAdUnitId_Catch, RewardAdUnitId_High, RewardAdUnitId_Catch, BannerAdUnitTestId,
         InterstitialAdUnitTestId, RewardAdUnitTestId, SecondNetworkGameId)
};

// One server that the game can play against.
struct CServerData {
  ServerType m_ServerType = ServerType::Development;
  std::string m_ApiBaseURL;  // paths follow with their leading "/"
  std::string m_RestEndPoint;
  std::string m_RestVer;
  std::string m_SocketBaseURL;
  std::string m_SocketVer;
  std::string m_SocketEndPoint;
  float m_SocketReconnectionTime = 2;  // seconds between attempts
  bool m_useOrigin = false;            // every request names its origin
  CAdsData adsData_Android;
  CAdsData adsData_Ios;
  // For developers: the log, error toasts, the log viewer, the overlay with its cheats.
  bool activeLogs = false;
  bool activeToastMessage = false;
  bool activeReporter = false;
  bool activeCheat = false;
  RECORD(m_ServerType, m_ApiBaseURL, m_RestEndPoint, m_RestVer, m_SocketBaseURL, m_SocketVer,
         m_SocketEndPoint, m_SocketReconnectionTime, m_useOrigin, adsData_Android, adsData_Ios, activeLogs,
         activeToastMessage, activeReporter, activeCheat)

  std::string GetBaseURL() const { return m_ApiBaseURL + m_RestEndPoint + m_RestVer; }
};

// The file of servers: `config/servers.json`, or the one given at the start.
struct ServerList {
  ServerType m_currentServerType = ServerType::Local;  // chosen as long as the player hasn't picked another
  std::string configServer;                            // base address of the configuration server
  std::vector<CServerData> m_listOfServer;
  RECORD(m_currentServerType, configServer, m_listOfServer)
};

// What game and server must share and nobody else may know: `config/secrets.json`.
struct SharedSecrets {
  std::vector<std::string> keys;  // one to ten AES keys of 16, 24 or 32 bytes
  std::vector<std::string> ivs;   // one to ten of 16 bytes
  std::string m_ClientId;
  std::string m_ClientSecret;
  std::string m_BearerToken;
  RECORD(keys, ivs, m_ClientId, m_ClientSecret, m_BearerToken)
};
