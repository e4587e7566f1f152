/*
 * Two steps of leaving a match. ExitGameScreen asks first: a pass-and-play match goes on to
 * SaveGameScreen, while any other is marked as ended and left at once through BackClicked.
 * SaveGameScreen offers a title and the date, and each of its answers leaves the match too.
 */
#include "match_ui/LeaveScreens.h"

#include "app/AppManager.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TimeFormator.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "match/LudoController.h"
#include "match/SavedMatches.h"
#include "match/TheMatch.h"
#include "net/PlayerProfile.h"

COMPONENT(ExitGameScreen);
COMPONENT(SaveGameScreen);

void ExitGameScreen::OnCreate() {
  btnStay->onClick += Handler(this, &ExitGameScreen::OnClickBack);
  btnLeave->onClick += Handler(this, &ExitGameScreen::OnClickLeave);
}

void ExitGameScreen::OnClickBack() {
  ScreenFlow::Instance()->ShowPrevScreen();
}

void ExitGameScreen::OnClickLeave() {
  bool canBeKept = TheMatch().playerTap.MainGameType == EGameType::PASSNPLAY;
  if (!canBeKept) {
    // Whoever leaves knows how it ends: nothing leads back to this match, and the winning streak is over.
    Of<Device>().Protected().Set("PlayerSeenResult", true);
    // Matches on this device don't touch the streak.
    if (LudoController::Instance()->IsOnline()) AppManager::Instance()->playerProfile->resetWinStreak = true;
    // Has to be set before BackClicked runs.
    LudoController::Instance()->backFrom_exitScreen = true;
    return LudoController::Instance()->BackClicked();
  }
  // Goes back first, so that the save screen replaces this one.
  OnClickBack();
  ScreenFlow::Instance()->ShowScreen(EGameScreens::SAVE_GAME);
}

void SaveGameScreen::OnCreate() {
  btnYes->onClick += Handler(this, &SaveGameScreen::OnclickSaveGameYes);
  // Closing the window counts as a no: it doesn't lead back to the board.
  for (auto& button : {btnNo, btnClose}) button->onClick += Handler(this, &SaveGameScreen::OnclickNo);
}

void SaveGameScreen::OnEnable() {
  if (!LudoController::Instance()) return;
  // Only a proposal: what stands in the field when the player says yes is the title saved.
  gameTitle->SetValue(SavedMatches::DefaultTitle());
  date->Set(TimeFormator::GetFormatedCurrentDate() + "  " + TimeFormator::GetFormatedCurrentTime());
}

void SaveGameScreen::OnclickSaveGameYes() {
  // Saved before BackClicked starts to leave the match.
  SavedMatches::Save(gameTitle->Value());
  LudoController::Instance()->BackClicked();
}

void SaveGameScreen::OnclickNo() {
  SavedMatches::RemoveLoaded();
  LudoController::Instance()->BackClicked();
}
