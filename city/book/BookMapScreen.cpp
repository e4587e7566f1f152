/*
 * Shows the book of cities in one of two ways, chosen in OnEnable by the screen the player came
 * from. On a visit, finished cities can be tapped for their picture or letter, and going back
 * closes the book. After CityCompletionScreen, LoadContries first draws the page as it stood
 * before the finish and remembers the finished city and the next one; SetCityPregress then plays
 * the change step by step. The next button and a tap on the new city both end in BackToMenu, which
 * shows the reward and hands it LeaveForNextCity.
 */
#include "city/book/BookMapScreen.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/GenericEconomyHeaderController.h"
#include "app/OfPlayer.h"
#include "app/RefuseBackKey.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "city/AreaReward.h"
#include "city/CityNames.h"
#include "city/MapAPIController.h"
#include "city/MapDownloadController.h"
#include "engine/template/Templates.h"

COMPONENT(BookMapScreen);

namespace {

constexpr int kSecondCity = 2;  // the first that the player is led to: they tap it themselves
constexpr double kBegins = 0.5, kPictureTurnsOut = 2.5, kPinIsOnItsWay = 0.75, kRoadAppears = 1,
                 kChestShines = 1.25;
constexpr float kLeap = 160;
constexpr double kLeaps = 1.25;
constexpr float kMoreToCome = 200;  // room to say so

}  // namespace

void BookMapScreen::OnCreate() {
  for (auto& button : {BackButton, nextButton}) button->onClick += Handler(this, &BookMapScreen::BackToMenu);
  page = Of<Templates>().Copy<CountryScript>(MapDownloadController::BOOK_MAP_SCREEN_ADDRESSABLE_ID,
                                             *ScrollView->content);
  // Taken once, before SetUpUI changes the size. Read later, it could already hold kMoreToCome,
  // and the page would grow with each opening.
  defaultContentHeight = page->Object().Size().y;
  for (size_t i = 0; i < page->listCities.size(); ++i) {
    // The index also picks the city in MapData, so both lists must run in the same order.
    // LoadContries hides the entries that have no city there.
    page->listCities[i]->buttonArea->onClick += {this, [this, i] { OnCityTapped(i); }};
    page->listCities[i]->letter->onClick += {this, [this, i] { OnLetterTapped(i); }};
  }
}

void BookMapScreen::OnCityTapped(size_t index) {
  if (!isVisit) return BackToMenu();
  photos->Show(*page->listCities[index]->imgCity,
               NameOf(MapAPIController::Instance()->MapData().cities[index]));
}

void BookMapScreen::OnLetterTapped(size_t index) {
  letters->EnvelopMovingAnim(page->listCities[index]->letter->Object(),
                             MapAPIController::Instance()->MapData().cities[index]);
}

void BookMapScreen::OnEnable() {
  isVisit = ScreenFlow::Instance()->PrevActiveScreen() != "CityCompletionScreen";
  SetUpUI();
}

void BookMapScreen::OnStart() {
  GenericEconomyHeaderController::Instance()->ShowBalancesOnly();
}

void BookMapScreen::SetUpUI() {
  // Has to come first: it sets unlockCityScript, which isLedOn reads, and places the pin that
  // ShowCurrent looks for.
  LoadContries();
  bool isFinished = MapAPIController::Instance()->areAllBusinessesFinished();
  page->comingSoon->SetShown(isFinished);
  page->Object().SetSize({page->Object().Size().x, defaultContentHeight + (isFinished ? kMoreToCome : 0)});
  BackButton->Object().SetShown(isVisit);
  bool isLedOn = unlockCityScript && OfPlayer<PlayersCity>().mapUserData->curCitySequence == kSecondCity;
  // Hidden when the player is led to the second city, since tapping that city is then the way on.
  // If the page can't show it, unlockCityScript is null and the button stays, so there is still a
  // way out.
  nextButton->Object().SetShown(!isVisit && !isLedOn);
  progress->SetShown(isVisit);
  ShowProgress();
  CallLater(0, &BookMapScreen::ShowCurrent);
  if (!isVisit) SetCityPregress();
}

// How many cities are finished.
void BookMapScreen::ShowProgress() {
  int all = int(MapAPIController::Instance()->MapData().cities.size());
  // The current city isn't finished yet, hence the -1: at sequence 4 of 10 it shows 3/10 and a
  // fill of 0.3. With no cities it shows 0/0, and the max below keeps the division from zero.
  int finished = std::clamp(OfPlayer<PlayersCity>().mapUserData->curCitySequence - 1, 0, all);
  slider->SetFill(float(finished) / float(std::max(1, all)));
  txtCountaryCount->Set(fmt::format("{}/{}", finished, all));
}

void BookMapScreen::ShowCurrent() {
  // A hidden pin means that no city on the page is open, so it scrolls to the last one. The page
  // needs at least one city for back().
  ScrollView->ShowChild(page->trPointer->IsShown() ? *page->trPointer : page->listCities.back()->Object());
}

// A city that the page doesn't have yet is left out.
void BookMapScreen::LoadContries() {
  completedCityScript = unlockCityScript = nullptr;
  page->trPointer->Hide();
  int current = OfPlayer<PlayersCity>().mapUserData->curCitySequence;
  auto& cities = MapAPIController::Instance()->MapData().cities;
  for (size_t i = 0; i < page->listCities.size(); ++i) {
    auto& entry = page->listCities[i];
    if (i >= cities.size()) {
      entry->Object().Hide();
      continue;
    }
    // What has just happened is still to be shown.
    int behind = current - cities[i].sequence + (isVisit ? 0 : -1);
    // With current at 3, a visit shows city 2 as COMPLETE, 3 as OPEN and 4 as LOCK. After a finish
    // the extra -1 sets them back by one: 2 is still OPEN and 3 still LOCK, ready to change before
    // the player's eyes.
    auto status = behind > 0 ? CITY_STATUS::COMPLETE : behind == 0 ? CITY_STATUS::OPEN : CITY_STATUS::LOCK;
    // InitCity has already hidden such an entry. Skipping the rest keeps the pin off it and leaves
    // its Ref null, which SetCityPregress allows for.
    if (!entry->InitCity(cities[i], status)) continue;
    if (status == CITY_STATUS::OPEN) SetLocationPin(*entry, false);
    for (auto& button : {entry->buttonArea, entry->letter})
      button->Object().SetShown(isVisit && status == CITY_STATUS::COMPLETE);
    if (!isVisit && behind == 0) completedCityScript = entry;
    if (!isVisit && behind == -1) unlockCityScript = entry;
  }
}

void BookMapScreen::SetLocationPin(CityScript& city, bool cityToCity) {
  SceneObject& pin = *page->trPointer;
  pin.Show();
  pin.SetParent(*city.PinParent);
  if (cityToCity)
    JumpWorldTo(pin, city.PinParent->WorldPosition(), kLeap, kLeaps);
  else
    pin.SetLocalPosition({});
}

// Counted in seconds from the start: the picture at 0.5, the pin at 3, the road and the next city
// at 3.75, the chest at 4.75, the reward at 6. Either city may be null, so each step checks the
// one it needs.
Routine BookMapScreen::SetCityPregress() {
  co_await Seconds(kBegins);
  if (completedCityScript) completedCityScript->AreaCompleted();
  co_await Seconds(kPictureTurnsOut);
  if (unlockCityScript) {
    SetLocationPin(*unlockCityScript, true);
    SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX2,
                                             EGameSfx::NEW_AREA_UNLOCKE_ANIMATION);
  } else {
    page->trPointer->Hide();
  }
  co_await Seconds(kPinIsOnItsWay);
  if (completedCityScript) completedCityScript->ShowRoadAndBridge();
  if (unlockCityScript) unlockCityScript->AreaUnlock();
  co_await Seconds(kRoadAppears);
  // The hidden button is the sign that the player is led on. The city can now be tapped instead,
  // and OnCityTapped passes that on to BackToMenu.
  if (unlockCityScript && !nextButton->Object().IsShown()) unlockCityScript->AddButtonListener();
  if (!completedCityScript) co_return;
  completedCityScript->ActiveChestBox();
  co_await Seconds(kChestShines);
  ShowAreaReward({});
}

void BookMapScreen::OnFrame() {
  // The popup is asked about first, so that TakeBack isn't even called and the key is left for it.
  // After that the innermost thing goes first: photo, letter, then the book.
  if (ScreenFlow::Instance()->IsPopActive() || !Of<Input>().TakeBack()) return;
  if (photos->IsOpen()) return photos->Hide();
  if (letters->IsOpen()) return letters->HideEnvelopMsg();
  if (isVisit) return BackToMenu();
  RefuseBackKey();
}

void BookMapScreen::BackToMenu() {
  if (isVisit) {
    Close();
    return;
  }
  // Whoever doesn't wait for the chest gets it all the same.
  StopRoutines();
  // SetCityPregress has been stopped by now, so it can't go on to show the same reward a second
  // time.
  ShowAreaReward(Handler(this, &BookMapScreen::LeaveForNextCity));
}

Routine BookMapScreen::Close() {
  // Lives as long as the coroutine does, so input stays blocked while the book closes and a second
  // tap can't start Close again.
  Input::Blocked untilClosed;
  book->Play("Closes");
  co_await Seconds(book->Length("Closes"));
  ScreenFlow::Instance()->ShowPrevScreen();
}

void BookMapScreen::LeaveForNextCity() {
  MapDownloadController::Instance()->LoadMapScene(SceneTransitionType::Wallpaper);
}
