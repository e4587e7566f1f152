/*
 * Draws the bank's shields as a row of slots and works out how many more can be hired. Bank
 * updates, socket changes and enabling all lead to ShowShields, which sets every slot from the
 * stored bank record, so repeated calls give the same picture. Only the bank update first waits
 * for the item animation to end.
 */
#include "city/raid/ShieldManagement.h"

#include <algorithm>

#include "app/FtueFSM.h"
#include "app/ItemCollectAnimationManager.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "city/BuildingTutorial.h"
#include "city/MapAPIController.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "menu/MenuTap.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"

COMPONENT(ShieldManagement);

namespace {
constexpr double kSpringsUp = 0.4;  // seconds
}

void ShieldManagement::OpenPolicePopup() {
  if (BuildingTutorial::HasConnection() && MayOpen(Needs::Connection, "sheild"))
    ScreenFlow::Instance()->ShowPopup(EPopup::POLICEHIRE_POPUP);
}

int ShieldManagement::Hireable() {
  auto& bank = OfPlayer<PlayersCity>().bankData;
  if (!bank || !bank->isBuilt || FtueFSM::CurrentState() < eFTUEState::BuildFirstBuildingComplete) return 0;
  // The smaller of the free places and the energies counts: with maxShield 5, currentShield 2 and
  // 10 energies it is 3, with 1 energy it is 1.
  return int(std::min<int64_t>(bank->maxShield - bank->currentShield, ThePlayer().energies));
}

void ShieldManagement::OnCreate() {
  if (BtnShield) BtnShield->onClick += {this, [] { OpenPolicePopup(); }};
  auto map = MapAPIController::Instance();
  if (!map) return;
  map->onUpdateBankData += {this, [this] {
                              // An inactive row needn't follow, since OnEnable draws it anew.
                              if (IsActive()) Run(Activate());
                            }};
  CSocketHandler::Instance()->SocketConnectionActions += Handler(this, &ShieldManagement::SocketConnected);
}

void ShieldManagement::OnEnable() {
  if (MapAPIController::Instance()) ShowShields();
}

void ShieldManagement::SocketConnected(SOCKET_STATE state) {
  // While the socket reconnects, the last picture stays as it was.
  if (state != SOCKET_STATE::Reconnecting) ShowShields();
}

Routine ShieldManagement::Activate() {
  co_await Until([] { return !ItemCollectAnimationManager::Instance()->itemAnimating(); });
  ShowShields();
}

Vec2 ShieldManagement::PlaceForNew(int count) const {
  auto& bank = OfPlayer<PlayersCity>().bankData;
  int last = (bank ? bank->currentShield : 0) + count;
  // The sum counts from one, the slots from zero: 2 shields and 1 new one give index 2. A sum
  // beyond the row ends at its last slot. It must be at least 1, and the row mustn't be empty.
  return _listOfGameobjectsShield[std::min(size_t(last), _listOfGameobjectsShield.size()) - 1]
      ->WorldPosition();
}

void ShieldManagement::ShowShields() {
  auto& bank = OfPlayer<PlayersCity>().bankData;
  bool isKnown = InternetReachability::Instance()->IsLive();
  int hired = bank && isKnown ? bank->currentShield : 0, most = bank ? bank->maxShield : 0;
  Loaders->SetShown(!isKnown);
  for (int i = 0; i < int(_listOfGameobjectsShield.size()); ++i) {
    SceneObject& slot = *_listOfGameobjectsShield[size_t(i)];
    SceneObject& lit = *slot.Find("lit");
    slot.SetShown(i < most);
    // Only a shield that wasn't lit yet springs up, so this test has to come before SetShown
    // below.
    if (i < hired && !lit.IsShown()) ScaleTo(lit, 0, kSpringsUp).With(Ease::OutBack).From();
    lit.SetShown(i < hired);
  }
  if (BtnShield) BtnShield->SetUsable(hired < most);
}
