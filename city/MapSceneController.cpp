#include "city/MapSceneController.h"

#include <algorithm>

#include "app/GenericEconomyHeaderController.h"
#include "app/OfPlayer.h"
#include "app/SceneTransition.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "app/Unbuilt.h"
#include "base/Text.h"
#include "city/CityPlans.h"
#include "city/MapAPIController.h"
#include "city/MapDownloadController.h"
#include "city/StructureEventHandler.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "engine/ui/Text.h"
#include "net/InternetReachability.h"
#include "settings/Settings.h"

COMPONENT(MapSceneController);

namespace {

constexpr float kCityWidth = 27, kCityHeight = 48;  // of every city's picture, in units of the world
constexpr float kWholeCity = kCityHeight / 2;
constexpr float kNear = 14;  // how a single structure is looked at
constexpr int kSites = 3;    // pictures of a business while it grows

// A structure of the store on its place in the city.
SceneObject* Build(SceneObject& city, std::string_view place, const std::string& key) {
  SceneObject* where = city.Find(place);
  return where ? Of<Templates>().Copy(key, *where) : nullptr;
}

// What opens there will be called by that name.
void OpensLater(SceneObject& structure, const char* name) {
  auto& taps = structure.Add<StructureEventHandler>();
  taps.onClickStructure += {&taps, [name] {
                              Unbuilt(name);
                              ScreenFlow::Instance()->ShowPopup(EPopup::COMING_SOON);
                            }};
}

void ShowOnly(SceneObject& structure, std::string_view part) {
  for (auto& child : structure.Children()) child->SetShown(child->Name() == part);
}

// Their texts are numbered from 866 on. Whatever a newer map brings shows the name that it brings.
constexpr std::string_view kBusinesses[] = {
    "Beach Resort",  "Ludo Park",    "Food Court", "Library",     "Beer Brewery", "Casino",
    "Tower Hotel",   "Fire Station", "Garden",     "Toy Shop",    "Water Park",   "University",
    "Boating point", "Bakery",       "Carnival",   "Cinema Hall", "High Court"};
constexpr int kFirstBusinessTerm = 866;
constexpr const char* kBankTerm = "257";

SceneObject& PutSign(SceneObject& structure) {
  return *Of<Templates>().Copy("StructureSign", *structure.Parent());
}

void SayBusiness(Text& title, const std::string& name) {
  auto found = std::ranges::find(kBusinesses, name);
  if (found == std::end(kBusinesses)) return title.Set(name);
  title.SetTerm(std::to_string(kFirstBusinessTerm + (found - std::begin(kBusinesses))));
}

// How many of its buildings are finished.
void SayProgress(SceneObject& sign, const BusinessUserData& business) {
  auto& buildings = business.allBuildingUserData;
  auto done = std::ranges::count_if(buildings, [](auto& b) { return b.curLevel >= kTopLevel; });
  SceneObject& progress = *sign.FindBelow("progress");
  progress.Show();
  progress.GetBelow<Text>()->Set(Fill("{0}/{1}", done, buildings.size()));
  progress.FindBelow("filling")->Get<Image>()->SetFill(float(done) / float(buildings.size()));
}

std::string PartFor(StructureState state, const BusinessUserData* progress) {
  if (state == StructureState::Finished) return "finished";
  if (state == StructureState::OpenForConstruction) return "plot";
  if (state != StructureState::UnderConstruction || !progress) return "ruin";
  int done = 0, all = int(progress->allBuildingUserData.size()) * kTopLevel;
  for (auto& building : progress->allBuildingUserData) done += building.curLevel;
  return "site" + std::to_string(std::min(kSites, 1 + done * kSites / std::max(1, all)));
}

}  // namespace

void MapSceneController::OnInstance() {
  btnHome->onClick += {this, &MapSceneController::OnClickBack};
}

void MapSceneController::OnStart() {
  if (Of<Settings>().musicOn) SoundManager::Instance()->PlayBackgroundMusic(EGameMusic::CITY_MUSIC, 1);
  auto header = GenericEconomyHeaderController::Instance();
  header->SetHUD(VisiblityType::NoSetting);
  header->ToggleBuyBtns(false);
  MapDownloadController::Instance()->WaitTillNoPendingDownload([map = Ref(this)] {
    if (map) map->CreateMap();
  });
}

void MapSceneController::CreateMap() {
  MapAPIController::Instance()->SaveCurrentlyOpenedData();
  SceneObject* city = Of<Templates>().Copy(MapDownloadController::Instance()->CurOpenedCityKey(), *mapGrid);
  if (!city) return OnClickBack();
  CreateAllBusinesses(*city);
  CreateBank(*city);
  CreateShip(*city);
  touchGestureControllerRef->SetCameraParameters(kCityWidth, kCityHeight, kWholeCity, kWholeCity, {});
  if (std::exchange(OfPlayer<CityPlans>().option, {}) == Options::BankCollection) OnClickBank();
}

StructureState MapSceneController::StateOf(const BusinessData& business) {
  auto& progress = OfPlayer<PlayersCity>().mapUserData;
  if (!progress || business.sequence > progress->curBusinessSequence) return StructureState::Unbuilt;
  if (business.sequence < progress->curBusinessSequence) return StructureState::Finished;
  auto built = progress->FindBusinessUserData(business.sequence);
  if (!built || !built->IsUpgradeStarted()) return StructureState::OpenForConstruction;
  return built->IsAllUpgradeDone() ? StructureState::Finished : StructureState::UnderConstruction;
}

void MapSceneController::CreateAllBusinesses(SceneObject& city) {
  auto& progress = OfPlayer<PlayersCity>().mapUserData;
  int place = 0;
  for (auto& business : MapAPIController::Instance()->CurOpenedCityData()->businesses) {
    std::string key = Fill(MapDownloadController::BUSINESS_ADDRESSABLE_ID, business.slug);
    SceneObject* structure = Build(city, "business" + std::to_string(++place), key);
    if (!structure) continue;
    if (business.sequence == progress->curBusinessSequence)
      OpensLater(*structure, "MapDownloadController.LoadBusinessScene");
    auto state = StateOf(business);
    auto built = progress->FindBusinessUserData(business.sequence);
    ShowOnly(*structure, PartFor(state, built));
    if (state == StructureState::Unbuilt) continue;
    SceneObject& sign = PutSign(*structure);
    SayBusiness(*sign.FindBelow("boardTitle")->Get<Text>(), business.name);
    if (state == StructureState::UnderConstruction) SayProgress(sign, *built);
  }
}

void MapSceneController::CreateBank(SceneObject& city) {
  bank = Build(city, "bank", MapDownloadController::Instance()->CurOpenedBankKey());
  if (!bank) return;
  bank->Add<StructureEventHandler>().onClickStructure += Handler(this, &MapSceneController::OnClickBank);
  PutSign(*bank).FindBelow("boardTitle")->Get<Text>()->SetTerm(kBankTerm);
  MapAPIController::Instance()->onUpdateBankData += Handler(this, &MapSceneController::ShowBank);
  ShowBank();
}

void MapSceneController::ShowBank() {
  auto& player = OfPlayer<PlayersCity>();
  if (!player.mapUserData) return;  // who has just left
  std::string key = MapDownloadController::Instance()->CurOpenedBankKey() + "/";
  auto& data = player.bankData;
  SceneObject &ground = *bank->Find("ground"), &body = *bank->Find("body");
  bool isBuilt = data && data->isBuilt;
  if (isBuilt && !ground.IsShown()) {  // just now
    SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX, EGameSfx::BUSINESS_BUILD_SFX);
    touchGestureControllerRef->AnimateCameraTo(bank->WorldPosition(), kNear);
  }
  ground.SetShown(isBuilt);
  if (!isBuilt) return body.Get<Sprite>()->Stand(key + "plot.png", {});
  // It grows with each business of its city.
  key += std::to_string(std::clamp(1 + player.mapUserData->businessProgressForCurCity, 1, kTopLevel));
  std::string look = data->damagePercentage > 0 ? "-damaged" : data->balance >= data->capacity ? "-full" : "";
  ground.Get<Sprite>()->Stand(key + "-ground.png", {});
  body.Get<Sprite>()->Stand(key + look + ".png", {});
}

void MapSceneController::OnClickBank() {
  if (!InternetReachability::Instance()->IsConnectionAvailable(true)) return;
  auto& data = OfPlayer<PlayersCity>().bankData;
  ScreenFlow::Instance()->ShowScreen(data && data->isBuilt ? MapScreens::BankPopUp
                                                           : MapScreens::BuildBankPopup);
}

void MapSceneController::CreateShip(SceneObject& city) {
  auto& ship = OfPlayer<PlayersCity>().shipData;
  SceneObject* structure = Build(city, "ship", MapDownloadController::SHIP_ADDRESSABLE_ID);
  if (!structure) return;
  OpensLater(*structure, "MapScreens.ShipPopup");
  ShowOnly(*structure, ship && ship->isBuilt ? "body" : "wreck");
}

void MapSceneController::OnFrame() {
  bool isFree = !ScreenFlow::Instance()->IsPopActive() && SceneTransition::Instance()->CloudAnimState != 1;
  if (!isFree || !Of<Input>().TakeBack()) return;
  if (ScreenFlow::Instance()->CurrentActiveScreen() != "MapUIScreen")
    return ScreenFlow::Instance()->CloseCurrentscreen();
  OnClickBack();
}

void MapSceneController::OnClickBack() {
  if (SceneTransition::Instance()->CurrentScene == EScene::Menu) return;
  if (Of<Settings>().musicOn) SoundManager::Instance()->PlayBackgroundMusic(EGameMusic::MUSIC_CITY);
  SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::Cloud);
}
