/*
 * Words the question for the situation it is asked in and carries out the answer. Staying goes
 * back to the previous screen, and OnFrame takes that way by itself once the match is over.
 * Leaving splits by kind: without a match the game quits, a pass-and-play match goes on to the
 * save screen, and any other is given up before BackClicked leads out of it.
 */
#include "match_ui/GamePlayExitPopUp.h"

#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "match/online/MatchReports.h"
#include "match/setup/PrivateRoomRequest.h"
#include "match_ui/GameUI.h"
#include "match_ui/RoomForAd.h"
#include "menu/LastMatch.h"
#include "net/InternetReachability.h"

COMPONENT(GamePlayExitPopUp);

void GamePlayExitPopUp::OnCreate() {
  btnStay->onClick += Handler(this, &GamePlayExitPopUp::OnClickNo);
  btnLeave->onClick += Handler(this, &GamePlayExitPopUp::OnClickYes);
  Object().GetBelow<RoomForAd>()->onAd +=
      {this, [] {
         if (LudoController::Instance()) MatchReports::Ad(ANALYTIC_EVENTS::banner_ads, "ingame_exitscreen");
       }};
}

// Where the match has ended there is nothing to leave, and its result comes.
void GamePlayExitPopUp::OnFrame() {
  auto ludo = LudoController::Instance();
  // The check for EXIT matters, since ShowPrevScreen would otherwise close whatever other screen
  // is on top.
  if (ludo && ludo->IsOver() && ScreenFlow::Instance()->IsOn(EGameScreens::EXIT)) OnClickNo();
}

void GamePlayExitPopUp::SetUIText() {
  auto ludo = LudoController::Instance();
  if (!ludo) {
    title->SetTerm("458");
    question->SetTerm("456");
    return;
  }
  bool isKept = TheMatch().Is(EGameType::PASSNPLAY);
  title->SetTerm(ludo->isPlayerWatching ? "454" : "453");
  // The first case that fits wins: a watcher reads the watcher's text whatever kind of match it
  // is.
  question->SetTerm(ludo->isPlayerWatching  ? "455"
                    : isKept                ? "ui.match.leave-keeps"
                    : TheMatch().ISFtueMode ? "practice.leave"
                                            : "457");
}

void GamePlayExitPopUp::OnClickNo() {
  ScreenFlow::Instance()->ShowPrevScreen();
}

void GamePlayExitPopUp::OnClickYes() {
  auto ludo = LudoController::Instance();
  if (!ludo) return Of<Device>().Quit();
  EGameType type = TheMatch().playerTap.MainGameType;
  if (type == EGameType::PASSNPLAY) {  // it can be kept
    // The question closes first, so that the save screen doesn't open on top of it.
    OnClickNo();
    MatchReports::PassAndPlayExit();
    return ScreenFlow::Instance()->ShowScreen(EGameScreens::SAVE_GAME);
  }
  ludo->GiveUp();
  // With no connection the server can't be told now, so the table's id is handed over for later.
  if (ludo->IsOnline() && !InternetReachability::Instance()->IsOnline())
    PrivateRoomRequest::Instance()->LeaveWhenConnected(TheMatch().roomTableId.tableId);
  // Taken once and used twice: other kinds of match, and an online one without connection, get
  // neither the report nor the page.
  bool isLive = type == EGameType::ONLINE && InternetReachability::Instance()->IsOnline();
  if (isLive) MatchReports::NewcomersMatch(FTUE_PARAMETERS::ftue_first_game_exit);
  // Set before BackClicked, so that it is already in place when that runs.
  ludo->backFrom_exitScreen = true;
  ludo->BackClicked();
  if (!isLive) return;
  GameUI::ShowPageBetween("exitgame");
  TheLastMatch().firstGameInSession = true;
}
