// How the app starts: what AppManager does from its creation until the splash takes over.

#include "account/SplashScreenController.h"
#include "ads/mediation/AdController.h"
#include "ads/networks/OldWrappers.h"
#include "app/AppManager.h"
#include "app/ConfigLoader.h"
#include "app/GameConfig.h"
#include "app/GamePerformanceManager.h"
#include "app/PreferenceKeys.h"
#include "base/Files.h"
#include "base/Log.h"
#include "city/AddressableDownloadController.h"
#include "city/MapAPIController.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "engine/ui/Text.h"
#include "match/MatchChat.h"
#include "match/MatchPace.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "net/SocketHistorySessionManager.h"
#include "settings/Settings.h"
#include "store/StoreOffer.h"

COMPONENT(AppManager);

const GameConfig& AppManager::GameConfigRef() const {
  return TheConfig();
}

// The order matters: SetGameValueAsPerConfig works through m_BestHttpNetworkManager, so that has
// to be set before it.
void AppManager::OnInstance() {
  auto& store = Of<Device>().Protected();
  numberofgames = store.GetInt("numberofgames");
  m_BestHttpNetworkManager = CBestHttpNetworkManager::Instance();
  SetGameValueAsPerConfig();
  // Written only when it is absent, so a value from an earlier run survives the start.
  if (!store.Has("FtueCheckPont")) store.Set("FtueCheckPont", 0);
  InitGame();
  Object().Add<GamePerformanceManager>().Initialize();
}

// Starts two coroutines that run side by side. ShowBanner waits for isAppLoaded, which GameSartup
// sets once the configuration is in.
void AppManager::OnStart() {
  GameSartup();
  ShowBanner();
}

ServerType AppManager::SavedServerType() const {
  auto& store = Of<Device>().Protected();
  // Until a type has been saved, the network manager's current one is used.
  return ServerType(store.GetInt("SavedServerType", int(m_BestHttpNetworkManager->CurrentServerType())));
}

void AppManager::SetServerType(ServerType type) {
  Of<Device>().Protected().Set("SavedServerType", int(type));
  SetGameValueAsPerConfig();
}

// Runs at creation and after each change of server. The server's data is set first, because
// everything after the null check reads from the server selected by it.
void AppManager::SetGameValueAsPerConfig() {
  m_BestHttpNetworkManager->SetServerData(SavedServerType());
  auto server = m_BestHttpNetworkManager->CurrentSelectedServer();
  Of<MatchPace>().SetGamePlayTimers();
  if (!server) return;
  activeCheat = server->activeCheat;
  // A server without activeLogs still lets warnings through, but not the Info lines.
  Log::SetLevel(server->activeLogs ? Log::Level::Info : Log::Level::Warning);
  if (auto old = Ads_AdmobManager::Instance()) old->setAdsKeys(server->adsData_Android);
  if (auto label = Of<Stage>().FindObject("BuildVerText", Look::All))
    label->Get<::Text>()->Set(fmt::format("VN_v{}_{}", Of<Device>().version, NameOf(server->m_ServerType)));
  // Follows the new server at once if the configuration is known; at the first start GameSartup
  // repeats it after the download.
  SetABRunTimePath();
}

void AppManager::InitGame() {
  playerProfile = &ThePlayer();
}

Routine AppManager::GameSartup() {
  Of<Settings>().GameSettingSetUp();
  // Everything below reads the downloaded configuration: the store's address, emojis, offers and
  // latency limits.
  co_await Until([] { return ::ConfigLoader::Instance()->IsDownloaded; });
  SetABRunTimePath();
  Of<MatchChat>().emojiConfig = EmojiConfig::Of(GameConfigRef().emojiPack);
  if (auto& offers = GameConfigRef().iapoffers.offerPacks)
    for (auto& offer : *offers) Of<StoreOffer>().storePopupSpriteData.push_back({offer.pid, "", nullptr});
  // Releases ShowBanner, which waits for this flag before it shows the splash banner.
  isAppLoaded = true;
  Of<StoreOffer>().setofferPopupData();
  auto& latency = GameConfigRef().start.latencyInfo;
  CSocketHandler::Instance()->minLatencyToSendLog = latency.minLatencyToSendLog;
  auto& measured = SocketHistorySessionManager::Instance()->enableSocketLogs;
  measured = latency.enableSocketLogs;
  // With cheats active the configured switches are replaced by a list with one true for each
  // SocketHistoryType.
  if (activeCheat) measured.assign(AllOf<SocketHistoryType>().size(), true);
  OnSetServer();
}

Routine AppManager::ShowBanner() {
  // The ads are requested before the wait, so they can load while the configuration is still on
  // its way.
  InitAdController();
  co_await Until([this] { return isAppLoaded; });
  co_await AdController::Instance()->ShowSplashBanner();
  startNormalFlow();
  // The banner goes only after startNormalFlow has been called.
  AdController::Instance()->DestroyBanner(AdType::Banner_SPLASH);
}

void AppManager::InitAdController() {
  AdController::Instance()->RequestMissingAds();
}

void AppManager::startNormalFlow() {
  // Without a splash controller this logs and returns, and the caller carries on.
  if (!m_SplashScreenController) return Log::Info("m_SplashScreenController is NULL Assign the reference ");
  m_SplashScreenController->startSplash();
}

void AppManager::OnSetServer() {
  // The flag is set and tested in one step, so the map is asked for by the first call only.
  if (std::exchange(isSetServerCalled, true)) return Log::Info("OnSetServer was called before");
  MapAPIController::Instance()->FetchMapData();
  if (isServerConfigFetched) AddressableDownloadController::Instance()->isReadyToDownload = true;
}

// The count is stored as well, because OnInstance reads it back at the next start. The offers are
// worked out anew, as they can depend on it.
void AppManager::SetOnlineGames(int count) {
  numberofgames = count;
  Of<Device>().Protected().Set("numberofgames", count);
  Of<StoreOffer>().setofferPopupData();
}
