#include "city/raid/ShieldManagement.h"

#include "app/ItemCollectAnimationManager.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "city/MapAPIController.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "menu/MenuTap.h"

COMPONENT(ShieldManagement);

namespace {
constexpr double kSpringsUp = 0.4;  // seconds
}

void ShieldManagement::OpenPolicePopup() {
  if (MayOpen(Needs::Connection, "sheild")) ScreenFlow::Instance()->ShowPopup(EPopup::POLICEHIRE_POPUP);
}

void ShieldManagement::OnCreate() {
  if (BtnShield) BtnShield->onClick += {this, [] { OpenPolicePopup(); }};
  if (auto map = MapAPIController::Instance())
    map->onUpdateBankData += {this, [this] {
                                if (IsActive()) Run(Activate());
                              }};
}

void ShieldManagement::OnEnable() {
  if (MapAPIController::Instance()) ShowShields();
}

Routine ShieldManagement::Activate() {
  co_await Until([] { return !ItemCollectAnimationManager::Instance()->itemAnimating(); });
  ShowShields();
}

void ShieldManagement::ShowShields() {
  auto& bank = OfPlayer<PlayersCity>().bankData;
  int hired = bank ? bank->currentShield : 0, most = bank ? bank->maxShield : 0;
  for (int i = 0; i < int(_listOfGameobjectsShield.size()); ++i) {
    SceneObject& slot = *_listOfGameobjectsShield[size_t(i)];
    SceneObject& lit = *slot.Find("lit");
    slot.SetShown(i < most);
    if (i < hired && !lit.IsShown()) ScaleTo(lit, 0, kSpringsUp).With(Ease::OutBack).From();
    lit.SetShown(i < hired);
  }
  if (BtnShield) BtnShield->SetUsable(hired < most);
}
