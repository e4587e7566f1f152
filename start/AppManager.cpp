/*
 * Brings the app up in two routines that OnStart sets going: GameSartup waits for the
 * configuration and hands it to those that need it, while ShowBanner waits for isAppLoaded and
 * then gives way to the splash. Server settings are applied apart from that, at creation and again
 * when the servers or the choice change. Servers and configuration may come late, so steps that
 * lack them return early and are called again.
 */
#include "start/AppManager.h"

#include "ads/mediation/AdController.h"
#include "ads/networks/OldWrappers.h"
#include "app/AddressableDownloadController.h"
#include "app/ConfigLoader.h"
#include "app/GameConfig.h"
#include "app/MatchPace.h"
#include "app/Settings.h"
#include "app/ToastManager.h"
#include "base/Files.h"
#include "base/Log.h"
#include "city/MapAPIController.h"
#include "engine/Device.h"
#include "engine/GameAssets.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "engine/ui/Text.h"
#include "match/MatchChat.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/CSocketHandler.h"
#include "net/SocketHistorySessionManager.h"
#include "start/GamePerformanceManager.h"
#include "start/SplashScreenController.h"
#include "store/StoreOffer.h"

COMPONENT(AppManager);

namespace {
void AllowDownloads() {
  AddressableDownloadController::Instance()->isReadyToDownload = true;
}
}  // namespace

void AppManager::OnInstance() {
  m_BestHttpNetworkManager = CBestHttpNetworkManager::Instance();
  // Uses the pointer set just above, so the two can't change places.
  SetGameValueAsPerConfig();
  m_BestHttpNetworkManager->onServers += Handler(this, &AppManager::SetGameValueAsPerConfig);
  ::ConfigLoader::Instance()->onConfig += Handler(this, &AppManager::OnConfig);
  Object().Add<GamePerformanceManager>().Initialize();
}

void AppManager::OnStart() {
  GameSartup();
  ShowBanner();
}

ServerType AppManager::SavedServerType() const {
  auto& store = Of<Device>().Protected();
  // With nothing saved, the type in use now is the answer.
  return ServerType(store.GetInt("SavedServerType", int(m_BestHttpNetworkManager->CurrentServerType())));
}

void AppManager::SetServerType(ServerType type) {
  // Saved first, because SetGameValueAsPerConfig reads the choice back through SavedServerType.
  Of<Device>().Protected().Set("SavedServerType", int(type));
  SetGameValueAsPerConfig();
}

void AppManager::SetGameValueAsPerConfig() {
  m_BestHttpNetworkManager->SetServerData(SavedServerType());
  auto server = m_BestHttpNetworkManager->CurrentSelectedServer();
  SetGamePlayTimers();
  // The pace above is set even without a server; the rest waits until onServers calls this again.
  if (!server) return;
  Log::SetLevel(server->activeLogs ? Log::Level::Info : Log::Level::Warning);
  if (auto old = Ads_AdmobManager::Instance()) old->setAdsKeys(server->adsData_Android);
  if (auto label = Of<Stage>().FindObject("BuildVerText", Look::All))
    label->Get<::Text>()->Set(fmt::format("VN_v{}_{}", Of<Device>().version, NameOf(server->m_ServerType)));
  SetABRunTimePath();
}

void AppManager::SetGamePlayTimers() {
  Of<MatchPace>().SetGamePlayTimers();
  auto server = m_BestHttpNetworkManager->CurrentSelectedServer();
  // The pace is set for every server; only the label below is for development.
  if (!server || server->m_ServerType != ServerType::Development) return;
  auto& pace = Of<MatchPace>().GamePlayTimerValues;
  if (auto label = Of<Stage>().FindObject("TurnDelayTime", Look::All))
    label->Get<::Text>()->Set(fmt::format("Turn Time :{} CellmoveTime : {} TurnDelayTime: {}", pace.turnTime,
                                          pace.tokenMoveTimeperCell, pace.bufferDelayTurnChange));
}

void AppManager::SetABRunTimePath() {
  auto server = m_BestHttpNetworkManager->CurrentSelectedServer();
  auto& stores = TheConfig().abConfig;
  // Either can be missing early on, which is why GameSartup and OnConfig call this again.
  if (!server || !stores) return;
  std::string path = server->m_ServerType == ServerType::Development ? stores->downloadURLForDev
                     : server->m_ServerType == ServerType::Stagging  ? stores->downloadURLForStag
                                                                     : stores->downloadURL;
  // Without an address of its own the store lies on the game's server.
  if (path.find("://") == path.npos) path = server->m_ApiBaseURL + "/" + path;
  // The address ends without a slash: with base B and path art/, the steps give B/art/ and then
  // B/art.
  if (path.ends_with('/')) path.pop_back();
  Log::Info("ABPath.RuntimePath : {}, Server : {}", path, NameOf(server->m_ServerType));
  Of<GameAssets>().SetAddress(path);
}

Routine AppManager::GameSartup() {
  Of<Settings>().GameSettingSetUp();
  co_await Until([] { return ::ConfigLoader::Instance()->IsDownloaded; });
  // The call made from OnInstance may have found no abConfig and left the address unset.
  SetABRunTimePath();
  Of<MatchChat>().emojiConfig = EmojiConfig::Of(TheConfig().emojiPack);
  if (auto& offers = TheConfig().iapoffers.offerPacks)
    for (auto& offer : *offers) Of<StoreOffer>().storePopupSpriteData.push_back({offer.pid, "", nullptr});
  // Releases ShowBanner, which waits for this flag.
  isAppLoaded = true;
  Of<StoreOffer>().setofferPopupData();
  auto& latency = TheConfig().start.latencyInfo;
  CSocketHandler::Instance()->minLatencyToSendLog = latency.minLatencyToSendLog;
  auto& measured = SocketHistorySessionManager::Instance()->enableSocketLogs;
  measured = latency.enableSocketLogs;
  // With cheats active the configured choice is overruled: one true for each SocketHistoryType.
  if (m_BestHttpNetworkManager->activeCheat()) measured.assign(AllOf<SocketHistoryType>().size(), true);
  OnSetServer();
}

Routine AppManager::ShowBanner() {
  AdController::Instance()->RequestMissingAds();
  co_await Until([this] { return isAppLoaded; });
  co_await AdController::Instance()->ShowSplashBanner();
  if (auto splash = SplashScreenController::Instance()) splash->startSplash();
  AdController::Instance()->DestroyBanner(AdType::Banner_SPLASH);
}

void AppManager::OnSetServer() {
  // The exchange sets the flag and gives back its old value, so only the first call gets past.
  // GameSartup and the server selection's OnDisable both come here.
  if (std::exchange(isSetServerCalled, true)) return Log::Info("OnSetServer was called before");
  MapAPIController::Instance()->FetchMapData();
  // Downloads need both this call and the server's configuration. Whichever is last opens them:
  // here if the configuration was first, in OnConfig if it comes later.
  if (::ConfigLoader::Instance()->isServerConfigFetched) AllowDownloads();
}

// What has been worked out of the last one, or waited for this.
void AppManager::OnConfig() {
  SetGamePlayTimers();
  if (!::ConfigLoader::Instance()->isServerConfigFetched) return;
  SetABRunTimePath();
  if (isSetServerCalled) AllowDownloads();
  Of<StoreOffer>().GetInventoryIcons();
}
