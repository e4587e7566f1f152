/*
 * Loads what the player's city needs and holds a scene change back until it is there.
 * DownloadAllMapAssets works in stages, as progress, map and catalogs must be known before the
 * keys can be asked for. Load starts it together with the scene change, and the Wait routine then
 * looks at the combined status in each frame, passes the progress to SceneTransition and shows a
 * popup when things don't go on. From that popup the player either tries again or cancels, which
 * ends the waiting.
 */
#include "city/MapDownloadController.h"

#include <algorithm>

#include "app/NoInternetPopup.h"
#include "app/OfPlayer.h"
#include "app/SceneTransition.h"
#include "app/ScreenFlow.h"
#include "base/Log.h"
#include "base/Text.h"
#include "city/CityMoments.h"
#include "city/CityPlans.h"
#include "city/MapAPIController.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "net/InternetReachability.h"

COMPONENT(MapDownloadController);

namespace {

constexpr double kPatience = 10;  // seconds for the server to say what the player's city is

// An empty key stands for a city or business that isn't known.
std::string KeyOf(const char* format, const EntityData* entity) {
  return entity ? Fill(format, entity->slug) : "";
}

}  // namespace

void MapDownloadController::OnStart() {
  // Tells the asset store how to turn bytes into this type, before a download can ask for it. Text
  // that can't be read gives a null pointer; the decltype keeps both returns of the lambda the
  // same type.
  Of<GameAssets>().Makes<UpgradeScriptableObject>([](const std::string& key, const std::string& bytes) {
    auto made = std::make_shared<UpgradeScriptableObject>();
    if (!ReadJson(bytes, *made)) return decltype(made)();
    made->pictures = Of<GameAssets>().PicturesOf(key);
    return made;
  });
  AddressableDownloadController::Instance()->DownloadCatalogs();
}

std::string MapDownloadController::CurCityKey() const {
  return KeyOf(CITY_ADDRESSABLE_ID, MapAPIController::Instance()->CurCityData());
}
std::string MapDownloadController::CurBankKey() const {
  return KeyOf(BANK_ADDRESSABLE_ID, MapAPIController::Instance()->CurCityData());
}
std::string MapDownloadController::CurBusinessSceneKey() const {
  return KeyOf(SCENE_ADDRESSABLE_ID, MapAPIController::Instance()->CurBusinessData());
}
std::string MapDownloadController::CurBusinessUpgradeSOKey() const {
  return KeyOf(UPGRADE_SCRIPTABLE_ADDRESSABLE_ID, MapAPIController::Instance()->CurBusinessData());
}
std::string MapDownloadController::CurOpenedCityKey() const {
  return KeyOf(CITY_ADDRESSABLE_ID, MapAPIController::Instance()->CurOpenedCityData());
}
std::string MapDownloadController::CurOpenedBankKey() const {
  return KeyOf(BANK_ADDRESSABLE_ID, MapAPIController::Instance()->CurOpenedCityData());
}

// Needs a known city, because `current` is read without a check. Both callers make sure of that
// first.
std::vector<std::string> MapDownloadController::TemplateKeys() const {
  std::vector<std::string> keys = {SHIP_ADDRESSABLE_ID, CITY_LIFE_ADDRESSABLE_ID,
                                   BOOK_MAP_SCREEN_ADDRESSABLE_ID, CurBusinessSceneKey()};
  auto addCity = [&](const CityData& city) {
    for (auto kind : {CITY_ADDRESSABLE_ID, BANK_ADDRESSABLE_ID}) keys.push_back(KeyOf(kind, &city));
    for (auto& business : city.businesses) keys.push_back(KeyOf(BUSINESS_ADDRESSABLE_ID, &business));
  };
  auto map = MapAPIController::Instance();
  auto current = map->CurCityData();
  addCity(*current);
  // The last business of a city is still revealed there.
  auto shown = OfPlayer<CityMoments>().ShownBusiness();
  // Both pointers lead into the same map, so comparing them tells whether it is the same city,
  // whose keys must not be listed twice.
  if (auto city = shown ? map->GetCityOf(*shown) : nullptr; city && city != current) addCity(*city);
  return keys;
}

// Each return is a stage that isn't reached yet. Missing progress and missing catalogs lead back
// here when they have come, so calling this again at any time is how to go on or to try again.
void MapDownloadController::DownloadAllMapAssets() {
  auto map = MapAPIController::Instance();
  if (!OfPlayer<PlayersCity>().mapUserData) return map->FetchPlayersCity();  // which comes back here
  if (!map->CurCityData() || !map->CurBusinessData()) return map->FetchMapData();
  auto downloads = AddressableDownloadController::Instance();
  if (downloads->downloadStatusForCatalogs != DownloadStatus::Downloaded)
    return downloads->DownloadCatalogs({this, &MapDownloadController::DownloadAllMapAssets});
  for (auto& key : TemplateKeys()) downloads->Download<StoredTemplate>(key);
  downloads->Download<UpgradeScriptableObject>(CurBusinessUpgradeSOKey());
}

// Empty while city or business is unknown. Otherwise it has at least the entry for the upgrades,
// which callers use to tell the two apart.
std::vector<DownloadStatus> MapDownloadController::StatusOfKeys() const {
  auto map = MapAPIController::Instance();
  if (!map->CurCityData() || !map->CurBusinessData()) return {};
  auto downloads = AddressableDownloadController::Instance();
  std::vector<DownloadStatus> all = {downloads->GetDownloadStatus(CurBusinessUpgradeSOKey())};
  for (auto& key : TemplateKeys()) all.push_back(downloads->GetDownloadStatus(key));
  return all;
}

// The order of the checks is the rule. One file still loading outweighs one that failed, so a
// failure is reported only once nothing is running, and Downloaded needs every key to be there.
DownloadStatus MapDownloadController::GetCombinedDownloadStatus() const {
  auto all = StatusOfKeys();
  if (all.empty()) return DownloadStatus::None;
  auto catalogs = AddressableDownloadController::Instance()->downloadStatusForCatalogs;
  if (catalogs != DownloadStatus::Downloaded) return catalogs;
  auto any = [&](DownloadStatus status) { return std::ranges::count(all, status) > 0; };
  if (any(DownloadStatus::Downloading) || any(DownloadStatus::Retrying)) return DownloadStatus::Downloading;
  if (any(DownloadStatus::Failed)) return DownloadStatus::Failed;
  return any(DownloadStatus::None) ? DownloadStatus::None : DownloadStatus::Downloaded;
}

// Counts files, not bytes, with the catalogs as one more. A city of four businesses has ten
// templates, the upgrades and the catalogs: with 6 of these 12 there, the result is 0.5.
double MapDownloadController::GetDownloadPercentage() const {
  auto all = StatusOfKeys();
  if (all.empty()) return 0;
  all.push_back(AddressableDownloadController::Instance()->downloadStatusForCatalogs);
  return double(std::ranges::count(all, DownloadStatus::Downloaded)) / double(all.size());
}

void MapDownloadController::LoadMapScene(SceneTransitionType sceneTransitionType) {
  Load(EScene::Map, sceneTransitionType);
}

void MapDownloadController::LoadBusinessScene() {
  Load(EScene::Business, SceneTransitionType::Cloud);
}

void MapDownloadController::Load(EScene scene, SceneTransitionType sceneTransitionType) {
  DownloadAllMapAssets();
  SceneTransition::Instance()->ChangeScene(scene, sceneTransitionType);
  Wait([] { SceneTransition::Instance()->areAssetsLoaded = true; }, true);
}

// Ends the waiting before the change is called off, so that a late download can't set
// areAssetsLoaded for a scene nobody wants any more. The plans for the city are reset as well.
void MapDownloadController::CancelLoading() {
  StopRoutines();
  OfPlayer<CityPlans>() = {};
  SceneTransition::Instance()->CancelChangeScene();
}

// Waits without popups: a failure isn't shown and doesn't end the waiting, which goes on until the
// files are there.
void MapDownloadController::WaitTillNoPendingDownload(std::function<void()> onCompleteDownload) {
  Wait(std::move(onCompleteDownload), false);
}

Routine MapDownloadController::Wait(std::function<void()> onCompleteDownload, bool showErrorPopup) {
  double unknownSince = Of<Stage>().Time();
  while (true) {
    auto status = GetCombinedDownloadStatus();
    if (status == DownloadStatus::Downloaded) break;
    SceneTransition::Instance()->loadedPart = GetDownloadPercentage();
    // A city that nobody can tell is a failure too.
    double now = Of<Stage>().Time();
    // The clock runs only while the status is None and no popup is open. Unknown since second 20,
    // it counts as failed after second 30; a popup keeps moving the start, so a new try gets the
    // full time again.
    if (status != DownloadStatus::None || IsProblemShown()) unknownSince = now;
    bool hasFailed = status == DownloadStatus::Failed || now > unknownSince + kPatience;
    if (showErrorPopup) ShowProblem(hasFailed);
    co_await NextFrame();
  }
  // A player who is back at the menu by now has no use for the result, so `onCompleteDownload`
  // isn't called.
  if (SceneTransition::Instance()->CurrentScene == EScene::Menu) co_return;
  if (showErrorPopup && IsProblemShown()) ScreenFlow::Instance()->closeLastPopup();
  Log::Info("MapDownloadController : Download is finished");
  onCompleteDownload();
}

// Also asked when there is no ScreenFlow, and then the answer is no.
bool MapDownloadController::IsProblemShown() const {
  auto flow = ScreenFlow::Instance();
  return flow && flow->IsCurrentActivePop(EPopup::NOINTERNET);
}

// Why it doesn't go on. That there is no connection is said only until there is one.
void MapDownloadController::ShowProblem(bool hasFailed) {
  auto flow = ScreenFlow::Instance();
  bool isOnline = InternetReachability::Instance()->IsReachable();
  if (IsProblemShown()) {
    // The flag is taken back only when online, as `&&` stops before the exchange otherwise. A
    // popup about a failed download or missing room stays until the player answers it.
    if (isOnline && std::exchange(isOfflineShown, false)) flow->closeLastPopup();
    return;
  }
  isOfflineShown = !isOnline;
  // Being offline is told at once, without waiting for a failure. Online, the popup needs one.
  if (!flow || (isOnline && !hasFailed)) return;
  bool hasRoom = AddressableDownloadController::Instance()->hasRoom;
  // The first cause that fits is named: no connection comes before missing room, and a plain
  // failure is what remains.
  auto cause = !isOnline ? NoInternetPopup::CityOffline
               : hasRoom ? NoInternetPopup::CityFailed
                         : NoInternetPopup::NoRoomForCity;
  NoInternetPopup::Show(cause, Handler(this, &MapDownloadController::DownloadAllMapAssets),
                        Handler(this, &MapDownloadController::CancelLoading));
}
