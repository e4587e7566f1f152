// How the app starts: what AppManager does from its creation until the splash takes over.

#include "app/AppManager.h"
#include "app/ConfigLoader.h"
#include "app/PreferenceKeys.h"
#include "app/Unbuilt.h"
#include "base/Log.h"
#include "engine/Device.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "net/SocketHistorySessionManager.h"
#include "net/SplashScreenController.h"

COMPONENT(AppManager);

namespace {
constexpr double kBannerShown = 4, kNoBanner = 2;
}

const GameConfig& AppManager::GameConfigRef() const {
  return ::ConfigLoader::Instance()->gameConfig;
}

void AppManager::OnInstance() {
  auto& store = Of<Device>().Protected();
  numberofgames = store.GetInt("numberofgames");
  m_BestHttpNetworkManager = CBestHttpNetworkManager::Instance();
  SetGameValueAsPerConfig();
  if (!store.Has("FtueCheckPont")) store.Set("FtueCheckPont", 0);
  InitGame();
}

void AppManager::OnStart() {
  GameSartup();
  ShowBanner();
}

ServerType AppManager::SavedServerType() const {
  auto& store = Of<Device>().Protected();
  return ServerType(store.GetInt("SavedServerType", int(m_BestHttpNetworkManager->CurrentServerType())));
}

void AppManager::SetServerType(ServerType type) {
  Of<Device>().Protected().Set("SavedServerType", int(type));
  SetGameValueAsPerConfig();
}

void AppManager::SetGameValueAsPerConfig() {
  m_BestHttpNetworkManager->SetServerData(SavedServerType());
  auto server = m_BestHttpNetworkManager->CurrentSelectedServer();
  SetGamePlayTimers();
  if (!server) return;
  activeCheat = server->activeCheat;
  Log::SetLevel(server->activeLogs ? Log::Level::Info : Log::Level::Warning);
  Unbuilt("AdController.Initialise");
}

void AppManager::InitGame() {
  if (!playerProfile) playerProfile = std::make_shared<PlayerProfile>();
  if (!playerTap) playerTap = std::make_shared<PlayerTap>();
  if (!roomTableId) roomTableId = std::make_shared<RoomTableId>();
  if (!tableInit) tableInit = std::make_shared<TableInit>();
  if (!saveGameDetails) saveGameDetails = std::make_shared<SaveGameDetails>();
}

void AppManager::GameSettingSetUp() {
  auto& store = Of<Device>().Protected();
  musicOn = store.GetBool(NameOf(EKey::MUSIC), true);
  sfxOn = store.GetBool(NameOf(EKey::SFX), true);
  notifOn = store.GetBool(NameOf(EKey::NOTIFICATION), true);
  vibOn = store.GetBool(NameOf(EKey::VIBRATION), false);
  ChatOn = store.GetBool(NameOf(EKey::IS_CHAT_DISABLE), false);
}

Routine AppManager::GameSartup() {
  GameSettingSetUp();
  co_await Until([] { return ::ConfigLoader::Instance()->IsDownloaded; });
  isAppLoaded = true;
  Unbuilt("AdsManager.LoadAdConfig");
  auto& latency = GameConfigRef().start.latencyInfo;
  CSocketHandler::Instance()->minLatencyToSendLog = latency.minLatencyToSendLog;
  SocketHistorySessionManager::Instance()->enableSocketLogs = latency.enableSocketLogs;
  OnSetServer();
}

Routine AppManager::ShowBanner() {
  co_await FrameEnd();
  bool hasNetwork = Of<Device>().hasNetwork;
  if (hasNetwork) Unbuilt("AdController.RequestBanner");
  showBannerAds = false;
  // Without ads there is nothing to wait for but the configuration.
  co_await Until([this] { return isAppLoaded; });
  startNormalFlow();
}

void AppManager::startNormalFlow() {
  showBannerAds = false;
  if (!m_SplashScreenController) return Log::Info("m_SplashScreenController is NULL Assign the reference ");
  m_SplashScreenController->startSplash();
}

void AppManager::OnSetServer() {
  if (std::exchange(isSetServerCalled, true)) return Log::Info("OnSetServer was called before");
  Unbuilt("MapAPIController.FetchMapData");
  if (isServerConfigFetched) Unbuilt("AddressableDownloadController.isReadyToDownload");
}

void AppManager::SetOnlineGames(int count) {
  numberofgames = count;
  Of<Device>().Protected().Set("numberofgames", count);
}
