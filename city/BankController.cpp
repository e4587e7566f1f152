#include "city/BankController.h"

#include <algorithm>

#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "city/City.h"
#include "city/MapAPIController.h"
#include "city/MapDownloadController.h"
#include "city/MapSceneController.h"
#include "engine/ui/Text.h"
#include "net/InternetReachability.h"

namespace {
constexpr const char* kBankTerm = "257";
}

void BankController::Init() {
  PutSign().FindBelow("boardTitle")->Get<Text>()->SetTerm(kBankTerm);
  MapAPIController::Instance()->onUpdateBankData += Handler(this, &BankController::ShowBank);
  ShowBank();
}

void BankController::ShowBank() {
  auto& player = OfPlayer<PlayersCity>();
  if (!player.mapUserData) return;  // who has just left
  std::string key = MapDownloadController::Instance()->CurOpenedBankKey() + "/";
  auto& data = player.bankData;
  SceneObject &ground = *Object().Find("ground"), &body = *Object().Find("body");
  bool isBuilt = City::HasBank();
  if (isBuilt && !ground.IsShown()) {  // just now
    SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX, EGameSfx::BUSINESS_BUILD_SFX);
    MapSceneController::Instance()->LookAt(*this);
  }
  ground.SetShown(isBuilt);
  if (!isBuilt) return body.Get<Sprite>()->Stand(key + "plot.png", {});
  // It grows with each business of its city.
  key += std::to_string(std::clamp(1 + player.mapUserData->businessProgressForCurCity, 1, kTopLevel));
  std::string look = data->damagePercentage > 0 ? "-damaged" : data->balance >= data->capacity ? "-full" : "";
  ground.Get<Sprite>()->Stand(key + "-ground.png", {});
  body.Get<Sprite>()->Stand(key + look + ".png", {});
}

void BankController::OnClickStructure() {
  if (!InternetReachability::Instance()->IsConnectionAvailable(true)) return;
  ScreenFlow::Instance()->ShowScreen(City::HasBank() ? MapScreens::BankPopUp : MapScreens::BuildBankPopup);
}
