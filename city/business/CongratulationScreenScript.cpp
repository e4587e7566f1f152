/*
 * Fills the party screen with the business's name, picture and guests when it is created, and runs
 * its sound on enable: the music stops, a single effect plays, and a loop follows until the screen
 * is disabled. A tap brings back the strip at the top and then the previous screen. With effects
 * switched off the music is left alone.
 */
#include "city/business/CongratulationScreenScript.h"

#include "app/AddressableDownloadController.h"
#include "app/ScreenFlow.h"
#include "app/Settings.h"
#include "app/SoundManager.h"
#include "base/Text.h"
#include "city/CityNames.h"
#include "city/MapAPIController.h"
#include "city/business/CityBuildButtonDownloader.h"
#include "city/business/IslandUiManager.h"
#include "engine/template/Templates.h"

COMPONENT(CongratulationScreenScript);

namespace {
constexpr double kFanfare = 1.49;  // then the party goes on
constexpr const char* kGuests[] = {"girl-red", "person-blue", "girl-yellow", "person-green", "girl-violet"};
}  // namespace

void CongratulationScreenScript::OnCreate() {
  BtnTapToStart->onClick += Handler(this, &CongratulationScreenScript::ReadyForNextIsland);
  auto business = MapAPIController::Instance()->CurOpenedBusinessData();
  if (!business) return;
  businessName->Set(NameOf(*business));
  // The sequence counts from 1 and the picture's number from 0, so business 1 asks for picture 0.
  CityBuildButtonDownloader::DownloadCityBuildImage(business->sequence - 1, *businessIcon);
  auto store = AddressableDownloadController::Instance();
  // With more than five places the names start over: the sixth gets "girl-red" again.
  for (size_t i = 0; i < people.size(); ++i)
    store->ShowPicture(Fill("Things/{0}.png", kGuests[i % std::size(kGuests)]), *people[i]);
}

void CongratulationScreenScript::OnEnable() {
  if (!Of<Settings>().sfxOn) return;
  auto sounds = SoundManager::Instance();
  sounds->StopBackgroundMusic();
  sounds->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX1, EGameSfx::BUSINESS_COMPLETION_ONESHOT);
  CallLater(kFanfare, &CongratulationScreenScript::PlayOn);
}

void CongratulationScreenScript::PlayOn() {
  // The delayed call may come after a tap has closed the screen; without this test the loop would
  // begin after OnDisable has already stopped it.
  if (IsActive())
    SoundManager::Instance()->PlaySfxLoop(EAudioSource::AUDIO_SOURCE_SFX2, EGameSfx::BUSINESS_COMPLETION_VFX);
}

void CongratulationScreenScript::OnDisable() {
  if (auto sounds = SoundManager::Instance()) sounds->StopSfxSound(EAudioSource::AUDIO_SOURCE_SFX2, true);
}

void CongratulationScreenScript::ReadyForNextIsland() {
  IslandUiManager::Instance()->ShowHUD();
  ScreenFlow::Instance()->ShowPrevScreen();
}
