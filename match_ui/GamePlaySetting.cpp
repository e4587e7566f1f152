#include "match_ui/GamePlaySetting.h"

#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "engine/template/Templates.h"
#include "match/LudoController.h"

COMPONENT(GamePlaySetting);

void GamePlaySetting::OnCreate() {
  btnExit->onClick += Handler(this, &GamePlaySetting::OnClickExit);
}

void GamePlaySetting::OnEnable() {
  auto ludo = LudoController::Instance();
  for (auto& button : {btnNotification, btnChat}) button->Object().SetShown(!ludo || ludo->IsOnline());
}

void GamePlaySetting::OnClickExit() {
  ScreenFlow::Instance()->ShowPrevScreen();
  ScreenFlow::Instance()->ShowScreen(EGameScreens::EXIT);
}
