/*
 * Plays the end of the practice match in two steps: opening it shows the stage with speech and
 * buttons hidden, and 1.6 seconds later ShowButtons brings both. The bricks take another way:
 * OnEnable asks FTUEManager for the win, and the handler set in OnCreate writes the announced
 * amount into the player's own row.
 */
#include "match_ui/FtueResultScreen.h"

#include "engine/motion/SpringIn.h"
#include "engine/template/Templates.h"
#include "match/LudoController.h"
#include "match_ui/PlayerResultUi.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/FtueController.h"

COMPONENT(FtueResultScreen);

void FtueResultScreen::OnCreate() {
  Menu_Btn->onClick += {this, [] { LudoController::Instance()->GoToMainMenu(); }};
  btnRematch->onClick += {this, [] { FtueController::Begin(); }};
  btnShare->onClick += {this, [this] { stage->Share(); }};
  FTUEManager::Instance()->onPracticeBricks += {this, [this](int64_t won) {
                                                  // Without an own row the amount is simply not shown.
                                                  if (auto own = stage->OwnRow()) own->ShowBricks(won);
                                                }};
}

void FtueResultScreen::OnEnable() {
  constexpr double kIsSeen = 1.6;
  if (!LudoController::Instance()) return;  // looked at alone
  header->SetHUD(VisiblityType::NoStarAndNoSetting);
  header->ToggleBuyBtns(false);
  stage->Open();
  speech->Object().Hide();
  obj2pButtonsHolder->Hide();
  CallLater(kIsSeen, &FtueResultScreen::ShowButtons);
  // Comes after the stage has opened, so the row can be there when the bricks are announced.
  FTUEManager::Instance()->WinPractice();
}

void FtueResultScreen::ShowButtons() {
  speech->Object().Show();
  speech->Say("practice.won");
  obj2pButtonsHolder->Show();
  SpringIn(*obj2pButtonsHolder);
}
