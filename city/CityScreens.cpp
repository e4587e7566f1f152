/*
 * Fills the map's small screens from what MapAPIController holds and hands their taps on to
 * ScreenFlow and the map's controllers. Buttons are wired in OnCreate; the fanfare and the text
 * about the current business belong to OnEnable. The greetings and the completion screen show the
 * city that SaveCurrentlyOpenedData was told last, so that call has to come before they are
 * created. BusinessInfoPopup goes by the business being built instead.
 */
#include "city/CityScreens.h"

#include "app/Brag.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "app/TellIfOffline.h"
#include "city/AreaReward.h"
#include "city/BankController.h"
#include "city/CityMoments.h"
#include "city/CityNames.h"
#include "city/MapAPIController.h"
#include "city/MapDownloadController.h"
#include "city/MapSceneController.h"
#include "city/business/CityBuildButtonDownloader.h"
#include "engine/StoredValue.h"
#include "engine/template/Templates.h"

COMPONENT(IntroduceCity);
COMPONENT(CityIntroductionScreen);
COMPONENT(CityCompletionScreen);
COMPONENT(BusinessInfoPopup);
COMPONENT(BusinessExceedPopup);
COMPONENT(MetacitySettings);
COMPONENT(MapPageFrame);

namespace {

constexpr double kFanfare = 1.5;  // then the party goes on
constexpr int kSecondCity = 2;    // the first one that is introduced

// Empty when no city is opened, so a title stays blank instead of being read through null.
std::string OpenedCity() {
  auto city = MapAPIController::Instance()->CurOpenedCityData();
  return city ? NameOf(*city) : "";
}

void ClosesByTap(Component& screen, Button& button) {
  button.onClick += {&screen, [] { ScreenFlow::Instance()->CloseCurrentscreen(); }};
}

}  // namespace

// --- A new city ---

void IntroduceCity::OnCreate() {
  title->Set(OpenedCity());
  okButton->onClick += Handler(Get<PopupLinker>(), &PopupLinker::PopupClose);
}

void CityIntroductionScreen::OnCreate() {
  tapToContinueButton->onClick += Handler(this, &CityIntroductionScreen::OnClickTapToContinueButton);
  auto city = MapAPIController::Instance()->CurOpenedCityData();
  // The button is wired by now, so the player can leave this screen even when no city is known.
  if (!city) return;
  welcome->SetTerm("map.welcome", {NameOf(*city)});
  ftueHand->SetShown(city->sequence == kSecondCity);
}

void CityIntroductionScreen::OnClickTapToContinueButton() {
  ScreenFlow::Instance()->ShowPrevScreen();
  if (auto& bank = MapSceneController::Instance()->bankController) bank->PlayPiggyLandBankAnimation();
}

// --- A finished city ---

void CityCompletionScreen::OnCreate() {
  nextButton->onClick += Handler(this, &CityCompletionScreen::OnClickNextButton);
  bragButton->onClick += Handler(this, &CityCompletionScreen::OnClickBragButton);
  title->Set(OpenedCity());
  // With 48 as the map's last business, a player who has reached 49 reads that the whole map is
  // complete; at 48 or below it is only this city.
  message->SetTerm(MapAPIController::Instance()->areAllBusinessesFinished() ? "map.all-complete"
                                                                            : "map.complete");
}

void CityCompletionScreen::OnEnable() {
  if (auto map = MapSceneController::Instance()) map->LookAtAll();
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX1,
                                           EGameSfx::LANDSCAPE_COMPLETE_SUCCESS);
  CallLater(kFanfare, &CityCompletionScreen::playLoopSound);
}

// Comes kFanfare seconds after the screen was shown. The player may have gone on by then, and a
// loop started after OnDisable would have nobody to stop it.
void CityCompletionScreen::playLoopSound() {
  if (IsActive())
    SoundManager::Instance()->PlaySfxLoop(EAudioSource::AUDIO_SOURCE_SFX2, EGameSfx::BUSINESS_COMPLETION_VFX);
}

void CityCompletionScreen::OnDisable() {
  if (auto sounds = SoundManager::Instance()) sounds->StopSfxSound(EAudioSource::AUDIO_SOURCE_SFX2, true);
}

// Reward and moment are settled first, and only then does the book map take over from this screen.
void CityCompletionScreen::OnClickNextButton() {
  RecallAreaReward();
  OfPlayer<CityMoments>().Revealed();
  ScreenFlow::Instance()->ShowScreen(MapScreens::BookMapScreen);
}

void CityCompletionScreen::OnClickBragButton() {
  Brag("business.shared", OpenedCity(), '5');
}

// --- The business that is built, and the settings ---

void BusinessInfoPopup::OnCreate() {
  closeBtn->onClick += Handler(this, &BusinessInfoPopup::close);
}

void BusinessInfoPopup::OnEnable() {
  auto business = MapAPIController::Instance()->CurBusinessData();
  if (!business) return;
  title->Set(NameOf(*business));
  infoText->Set(InfoOf(*business));
  // Pictures are counted from 0 here: the business with sequence 3 asks for picture 2.
  CityBuildButtonDownloader::DownloadCityBuildImage(business->sequence - 1, *businessIcon);
}

void BusinessInfoPopup::close() {
  ScreenFlow::Instance()->CloseCurrentscreen();
  StoredValue<bool> isRead("BuildInfoClicked");
  // Written at the first closing only; later ones find it true and leave the store alone.
  if (!isRead) isRead = true;
}

void BusinessExceedPopup::OnCreate() {
  upgradeBtn->onClick += Handler(this, &BusinessExceedPopup::upgradeBank);
}

void BusinessExceedPopup::upgradeBank() {
  // Without a connection the player is told so and stays on this popup.
  if (!TellIfOffline()) MapDownloadController::Instance()->LoadBusinessScene();
}

void MetacitySettings::OnCreate() {
  ClosesByTap(*this, *backBtn);
}

// --- Around a page ---

void MapPageFrame::OnCreate() {
  btnBack->onClick += {this, [] { Of<Input>().Back(); }};
  header->ShowBalancesOnly();
}
