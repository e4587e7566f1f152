/*
 * Runs a collect handler at once, or keeps it in a popup until the player confirms.
 */
#include "menu/EnergyExceededPopup.h"

#include "app/Fitting.h"
#include "app/ScreenFlow.h"
#include "engine/template/Templates.h"

COMPONENT(EnergyExceededPopup);

void EnergyExceededPopup::Ask(std::optional<GACHA::CurrencyType> reward, HandlerOf<> collect) {
  // Asks for the part of one energy that still fits; 0 means full.
  bool hasRoom = Fitting({.energies = 1}).energies > 0;
  // An empty reward isn't energy either, so it is collected without a question.
  if (reward != GACHA::CurrencyType::ENERGY || hasRoom) return collect();
  if (auto popup = ScreenFlow::Instance()->ShowPopup<EnergyExceededPopup>(EPopup::ENERGY_EXCEED))
    popup->collect = std::move(collect);
}

void EnergyExceededPopup::OnCreate() {
  Btn_Cancel->onClick += Handler(Get<PopupLinker>(), &PopupLinker::PopupClose);
  Btn_Collect->onClick += {this, [this] {
                             std::exchange(collect, {})();
                             Get<PopupLinker>()->PopupClose();
                           }};
}
