/*
 * Closes the settings or leads from them to the exit question, and picks which switches are shown
 * each time the screen opens.
 */
#include "match_ui/GamePlaySetting.h"

#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "engine/template/Templates.h"
#include "match/LudoController.h"

COMPONENT(GamePlaySetting);

void GamePlaySetting::OnCreate() {
  btnClose->onClick += Handler(this, &GamePlaySetting::HideGamePlaySetting);
  btnExit->onClick += Handler(this, &GamePlaySetting::OnClickExit);
}

void GamePlaySetting::OnEnable() {
  auto ludo = LudoController::Instance();
  // Without a match both are shown as well.
  for (auto& button : {btnNotification, btnChat}) button->Object().SetShown(!ludo || ludo->IsOnline());
}

void GamePlaySetting::HideGamePlaySetting() {
  ScreenFlow::Instance()->ShowPrevScreen();
}

void GamePlaySetting::OnClickExit() {
  // Has to come first: with the settings gone, IsOn below sees the screen they lay over, and the
  // next one opens on that.
  HideGamePlaySetting();
  // Where friends are still waited for there is no match to lose.
  bool isWaitingRoom = ScreenFlow::Instance()->IsOn(EGameScreens::PRIVATE_SEARCHING);
  ScreenFlow::Instance()->ShowScreen(isWaitingRoom ? EGameScreens::LEAVEROOM : EGameScreens::EXIT);
}
