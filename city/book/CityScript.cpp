/*
 * Draws one city of the book for a given status and then lets it change in steps. InitCity puts
 * everything into a settled state: one of three pictures, the chest, the road, with effects and
 * buttons hidden. The later calls fade new pictures in over what is there and leave the old ones
 * beneath, so they rely on InitCity having run before.
 */
#include "city/book/CityScript.h"

#include "app/SoundManager.h"
#include "base/Text.h"
#include "city/MapDownloadController.h"
#include "city/MapRecords.h"
#include "engine/draw/Art.h"
#include "engine/template/Templates.h"

COMPONENT(CityScript);
COMPONENT(CountryScript);

namespace {

constexpr double kChanges = 1;
constexpr const char* sprtChests[] = {"chests/violet", "chests/gift", "chests/calm"};  // by the status
constexpr const char* kWonChest = "chests/gift-open";
const Color kAsleep = Color::Hex(0x9C93C8);

// The new picture comes up over the old one.
void ComeUp(Image& image) {
  image.Object().Show();
  image.SetOpacity(0);
  FadeTo(image, 1, kChanges);
}

}  // namespace

bool CityScript::InitCity(const CityData& city, CITY_STATUS status) {
  auto picture = [&](const char* progress) {
    return Fill("{0}/{1}-{2}.png", MapDownloadController::BOOK_MAP_SCREEN_ADDRESSABLE_ID, city.slug,
                progress);
  };
  // The finished picture answers for the whole set: the locked and the open one aren't looked up,
  // so they must come along with it.
  bool isDrawn = ArtStore::Has(picture("done"));
  Object().SetShown(isDrawn);
  if (!isDrawn) return false;
  this->status = status;
  for (auto& [image, progress, of] : {std::tuple(imgLocked, "locked", CITY_STATUS::LOCK),
                                      {ImgUCCity, "open", CITY_STATUS::OPEN},
                                      {imgCity, "done", CITY_STATUS::COMPLETE}}) {
    image->SetArt(picture(progress));
    image->TakeNativeSize();
    // A picture that ComeUp was still fading in would otherwise stay half transparent.
    image->SetOpacity(1);
    image->Object().SetShown(of == status);
  }
  // Goes by the order of the enum: LOCK is 0, OPEN 1, COMPLETE 2. A new status needs its entry in
  // sprtChests at the same place.
  imgChest->SetArt(sprtChests[int(status)]);
  imgChest->SetTint(status == CITY_STATUS::LOCK ? kAsleep : Color());
  imgRoad->Object().SetShown(status == CITY_STATUS::COMPLETE);
  for (auto& part : {VFXChest, VFX_Conffeti_Animation, FTUE_White_cricle}) part->Hide();
  for (auto& button : {buttonArea, letter}) button->Object().Hide();
  // The road leads towards the middle of the page.
  aside->SetScale({Object().Position().x > 0 ? -1.f : 1.f, 1});
  return true;
}

// ImgUCCity stays shown under the new picture, so there is no gap while it fades in. The chest
// keeps its look until ActiveChestBox.
void CityScript::AreaCompleted() {
  status = CITY_STATUS::COMPLETE;
  ComeUp(*imgCity);
  VFX_Conffeti_Animation->Show();
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX1, EGameSfx::AREA_COMPLETES);
}

void CityScript::ShowRoadAndBridge() {
  ComeUp(*imgRoad);
}

void CityScript::AreaUnlock() {
  status = CITY_STATUS::OPEN;
  ComeUp(*ImgUCCity);
  // The art changes at once; the tint follows over kChanges, starting from the kAsleep that
  // InitCity gave a locked city.
  imgChest->SetArt(sprtChests[int(status)]);
  TintTo(*imgChest, Color(), kChanges);
}

void CityScript::ActiveChestBox() {
  imgChest->SetArt(kWonChest);
  PunchScale(imgChest->Object(), 0.3f, kChanges, 3);
  VFXChest->Show();
}

// Adds no handler: BookMapScreen gave the button one in its OnCreate, and showing it is what lets
// the player tap.
void CityScript::AddButtonListener() {
  buttonArea->Object().Show();
  FTUE_White_cricle->Show();
}
