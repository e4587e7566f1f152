/*
 * Lets the player name and keep a local match, or drop it, on the way out. Yes and No first change
 * the saved matches and then both leave through LudoController's BackClicked, while closing
 * returns to the previous screen.
 */
#include "match_ui/SaveGameScreen.h"

#include "app/ScreenFlow.h"
#include "app/TimeFormator.h"
#include "engine/template/Templates.h"
#include "match/LudoController.h"
#include "match/SavedMatches.h"

COMPONENT(SaveGameScreen);

void SaveGameScreen::OnCreate() {
  btnYes->onClick += Handler(this, &SaveGameScreen::OnclickSaveGameYes);
  btnNo->onClick += Handler(this, &SaveGameScreen::OnclickNo);
  btnClose->onClick += {this, [] { ScreenFlow::Instance()->ShowPrevScreen(); }};
}

void SaveGameScreen::OnEnable() {
  // Without a controller the title and date stay as they are.
  if (!LudoController::Instance()) return;
  gameTitle->SetValue(SavedMatches::DefaultTitle());
  date->Set(TimeFormator::GetFormatedCurrentDate() + "  " + TimeFormator::GetFormatedCurrentTime());
}

void SaveGameScreen::OnclickSaveGameYes() {
  SavedMatches::Save(gameTitle->Value());
  LudoController::Instance()->BackClicked();
}

void SaveGameScreen::OnclickNo() {
  SavedMatches::RemoveLoaded();
  LudoController::Instance()->BackClicked();
}
