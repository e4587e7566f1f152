/*
 * Shows how a match on this device ended and leads on from there. Each time the screen opens it
 * drops the loaded saved match and opens the stage anew, while the win and the report pass only
 * once, held by a flag in LudoController that outlasts the screen. After that the player watches
 * on, shares, or goes back to the menu, and the next game takes that same way back.
 */
#include "match_ui/OfflineResultScreen.h"

#include "ads/facade/AdsManager.h"
#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/SavedMatches.h"
#include "match/TheMatch.h"
#include "match/online/MatchReports.h"
#include "menu/LastMatch.h"
#include "net/PlayerProfile.h"
#include "settings/RateUsScript.h"

COMPONENT(OfflineResultScreen);

void OfflineResultScreen::OnCreate() {
  Menu_Btn->onClick += Handler(this, &OfflineResultScreen::OnClickMenu);
  WatchGameBtn->onClick += Handler(this, &OfflineResultScreen::WatchGame);
  btnNextGame->onClick += Handler(this, &OfflineResultScreen::NextGame);
  Share_Btn->onClick += {this, [this] { stage->Share(); }};
}

void OfflineResultScreen::OnEnable() {
  if (!LudoController::Instance()) return;  // looked at alone
  SavedMatches::RemoveLoaded();
  if (auto ads = AdsManager::Instance()) ads->Hidebanner(Placements_BannerAd::InGame);
  // Whoever watches on comes here again.
  if (!std::exchange(LudoController::Instance()->isResultCounted, true)) {
    CountWin();
    MatchReports::OfflineResult();
  }
  stage->Open();
  ShowButtons();
}

// Victories lead to the question how the player likes the game.
void OfflineResultScreen::CountWin() {
  if (!ResultStage::HasWon()) return;
  auto& profile = ThePlayer();
  RateUsScript::CountWin();
  bool isComputerMatch = TheMatch().Is(EGameType::COMPUTER);
  // The streak grows only in matches against the computer, and only as long as BotLevelPopShow is
  // not set.
  if (isComputerMatch && !profile.BotLevelPopShow) profile.CompModeWinStreak = profile.CompModeWinStreak + 1;
}

void OfflineResultScreen::ShowButtons() {
  // Exactly one of the two is shown: watching on while the position is still open, a next game
  // once it is over.
  WatchGameBtn->Object().SetShown(!TheBoard().position.IsOver());
  btnNextGame->Object().SetShown(TheBoard().position.IsOver());
}

void OfflineResultScreen::WatchGame() {
  LudoController::Instance()->WatchGame();
}

void OfflineResultScreen::NextGame() {
  // Noted before OnClickMenu, which already starts to leave the match that the type is read from.
  TheLastMatch().GotoMenuMode = TheMatch().playerTap.MainGameType;
  OnClickMenu();
}

void OfflineResultScreen::OnClickMenu() {
  LudoController::Instance()->GoToMainMenu();
}
