#include <algorithm>

#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "city/City.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "home/MainMenuScreen.h"
#include "lobby/LobbieConfigManager.h"
#include "menu/FeatureButton.h"
#include "menu/PopupOrderManager.h"
#include "menu/Promotion.h"
#include "net/PlayerProfile.h"

// Shows the way to the city, once: when there is something to build with, or nothing left to play for.
class BuildButtonPopUp : public Component {
 public:
  TEMPLATE_FIELDS(speech, btnBuild)

 private:
  void OnCreate() override;
  void OnBuild();

  Ref<::Text> speech;
  Ref<Button> btnBuild;
};
COMPONENT(BuildButtonPopUp);

namespace {

constexpr const char* kCount = "BuildButtonPopupCount";
constexpr int kManyBricks = 24;

bool HasManyBricks() {
  return ThePlayer().bricks > kManyBricks;
}

// Whether the player can pay the cheapest lobby of any kind. Until the lobbies are known, yes.
bool checkCoinsAvailabletoBet() {
  auto lobbies = LobbieConfigManager::CurrentLobbies();
  bool isKnown = false;
  for (auto* kind : {&lobbies.PRIVATE.CLASSIC, &lobbies.PUBLIC.CLASSIC, &lobbies.PUBLIC.QUICK}) {
    if (!*kind || (*kind)->empty()) continue;
    isKnown = true;
    if (ThePlayer().coins >= (*kind)->front().betCoins) return true;
  }
  return !isKnown;
}

// Who has a bank knows the way.
bool IsWorthGoing() {
  return !City::HasBank() && (HasManyBricks() || !checkCoinsAvailabletoBet());
}

const InPopupOrder build{
    {.kind = POPUPORDER::BuildButtonPopupFTUE,
     .popup = EPopup::BUILD_Button_POPUP,
     .isDue = [](const PopupData&) { return Of<Device>().Protected().GetInt(kCount) == 0 && IsWorthGoing(); },
     // The day's rewards may have brought coins meanwhile.
     .turn =
         [](const PopupData&) { return IsWorthGoing() ? PopupKind::Turn::Open : PopupKind::Turn::Skip; }}};

}  // namespace

void BuildButtonPopUp::OnCreate() {
  btnBuild->onClick += Handler(this, &BuildButtonPopUp::OnBuild);
  speech->SetTerm(checkCoinsAvailabletoBet() ? "queue.build-bricks" : "queue.build-coins");
  auto& store = Of<Device>().Protected();
  store.Set(kCount, store.GetInt(kCount) + 1);
  OfPlayer<Promotion>().isPromotionPopupShowOnceForSession = true;  // one such word is enough
}

void BuildButtonPopUp::OnBuild() {
  Get<PopupLinker>()->PopupClose();
  if (auto home = MainMenuScreen::Instance()) home->OpenMetaCityFromPromotionPopup();
}
