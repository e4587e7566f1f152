/*
 * Registers the three rules pages and leads from the main one to two further screens, a popup and
 * a replay of the first lessons.
 */
#include "tutorial/RulesPages.h"

#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "engine/template/Templates.h"
#include "tutorial/FTUE_2P.h"

COMPONENT(howToPlayRules);
COMPONENT(DoubingRules);
COMPONENT(ChestRuleScreen);

void howToPlayRules::OnCreate() {
  auto opens = [this](Ref<Button>& button, EMenuScreens screen) {
    // The screen is captured by value, as the click comes long after this call has ended.
    button->onClick += HandlerOf<>(this, [screen] { ScreenFlow::Instance()->ShowScreen(screen); });
  };
  opens(BtnMoreDOublingRules, EMenuScreens::DOUBLINGRULES);
  opens(BtnMoreChesrRules, EMenuScreens::CHESTRULES);
  BtnFairPlay->onClick += {this, [] { ScreenFlow::Instance()->ShowPopup(EPopup::FAIR_PLAY); }};
  BtnShowMe->onClick += {this, [] { FTUE_2P::Instance()->PlayAgain(); }};
}
