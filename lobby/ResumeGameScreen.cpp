/*
 * Brings a player back to a match that still runs. The popup queue asks the server, RunningMatch
 * keeps the answer, and the question popup opens if a game is running. Yes goes on through
 * WayBack, no tells the server that the player has left. The loading screen then asks for the
 * table again and again until it is left, the table turns out to be gone, or its patience ends in
 * the main menu.
 */
#include "lobby/ResumeGameScreen.h"

#include "account/LoginManager.h"
#include "app/NoInternetPopup.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "engine/template/Templates.h"
#include "match/online/OnlineGenericEventReceiver.h"
#include "match/setup/RunningMatch.h"
#include "match/setup/WayBack.h"
#include "menu/PopupOrderManager.h"
#include "net/InternetReachability.h"
#include "net/SocketController.h"

COMPONENT(ResumeGameScreen);
COMPONENT(ResumeGameLoadingScreen);

namespace {

constexpr double kPatience = 5, kAskAgain = 4, kQueueWaits = 3;
constexpr int kQuestions = 8;  // about a match that doesn't come; then the player is free again

// Whether a match runs, or has ended without the player, only the server knows.
void AskForRunningMatch() {
  auto told = [](const std::string& answer) {
    auto queue = PopupOrderManager::Instance();
    auto reply = FromJson<CheckResumeGame>(answer);
    OfPlayer<RunningMatch>().Take(reply);
    // One answer settles both popups, the running match and the one that has ended, so both are
    // reported to the queue, even if no answer came.
    queue->OnTold({POPUPORDER::ResumeGameOnAppKill, POPUPORDER::PreviousGameInfo});
    // Other news doesn't wait for a slow answer, but the match isn't forgotten.
    bool isUnknown = reply.status == SocketStatus::NoAnswer && InternetReachability::Instance()->IsLive();
    if (isUnknown) queue->CallLater(kAskAgain, &PopupOrderManager::AskServer);
  };
  auto queue = PopupOrderManager::Instance();
  SocketController::Emit(ESocketCallType::RunningGame, {queue.get(), told},
                         queue->AwaitsProfile() ? kQueueWaits : kPatience);
}

const InPopupOrder resume{{.kind = POPUPORDER::ResumeGameOnAppKill,
                           .popup = EPopup::RESUME_GAME_SCREEN,
                           .isDue = [](const PopupData&) { return OfPlayer<RunningMatch>().isRunningGame; },
                           .ask = AskForRunningMatch,
                           .inTutorials = true,
                           .turn =
                               [](const PopupData&) {
                                 // Has to be set before the popup opens, because OnCreate reads
                                 // the status of this table to choose its question.
                                 OfPlayer<WayBack>().asked = OfPlayer<RunningMatch>().roomTableId.data;
                                 return PopupKind::Turn::Open;
                               },
                           .room = PopupKind::Room::Always}};

}  // namespace

void ResumeGameScreen::OnCreate() {
  bool isWaiting = OfPlayer<WayBack>().asked.gameStatus == ELUDO_GAME_STATUS::WAITING;
  question->SetTerm(isWaiting ? "lobby.resume-waits" : "lobby.resume-runs");
  btnYes->onClick += Handler(this, &ResumeGameScreen::OnClickYes);
  btnNo->onClick += Handler(this, &ResumeGameScreen::OnClickNo);
  btnback->onClick += Handler(this, &ResumeGameScreen::Close);
}

void ResumeGameScreen::Close() {
  Get<PopupLinker>()->PopupClose();
}

// The table may have gone on since the question was put, so it is asked about again.
void ResumeGameScreen::OnClickYes() {
  // Offline, the popup stays open, so the player can answer once the connection is back.
  if (TellIfOffline()) return;
  Close();
  WayBack::Go();
}

void ResumeGameScreen::OnClickNo() {
  if (TellIfOffline()) return;
  // Both answers are blocked while the server is told, so the player can't return to a match they
  // are just giving up. The back button still closes the popup.
  btnYes->SetUsable(false);
  btnNo->SetUsable(false);
  SocketController::Emit(ESocketCallType::PlayerLeft,
                         SocketCallback(this, &ResumeGameScreen::PlayerLeftCallBack), kPatience);
}

// Runs whatever the answer says, and closes the popup in each case. The profile is fetched anew,
// since giving up a match may have changed it.
void ResumeGameScreen::PlayerLeftCallBack(const std::string&) {
  LoginManager::Instance()->GetUserProfile();
  Close();
}

void ResumeGameLoadingScreen::OnEnable() {
  // Subscribed before the first question goes out in the routine below, so that no answer finds
  // this screen without a listener.
  OnlineGenericEventReceiver::Instance()->onTableGone += Handler(this, &ResumeGameLoadingScreen::OnGone);
  InternetReachability::Instance()->onChange += Handler(this, &ResumeGameLoadingScreen::CheckForInternet);
  Run(ShowGameResumeLoading());
}

void ResumeGameLoadingScreen::OnDisable() {
  // Either object may be gone already when the app closes, so each is tested before its handler is
  // removed.
  if (auto sync = OnlineGenericEventReceiver::Instance())
    sync->onTableGone -= Handler(this, &ResumeGameLoadingScreen::OnGone);
  if (auto internet = InternetReachability::Instance())
    internet->onChange -= Handler(this, &ResumeGameLoadingScreen::CheckForInternet);
}

void ResumeGameLoadingScreen::OnGone(bool isOver) {
  // The menu comes first in both cases, so that the popup or the toast appears over it and not
  // over the loading screen.
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::MAINMENU);
  // The menu's queue tells how it ended.
  if (isOver) return void(PopupOrderManager::Instance()->AskServer());
  ToastManager::Instance()->ShowToast("Room Expired or not available!");
}

void ResumeGameLoadingScreen::CheckForInternet(bool available) {
  if (available) return NoInternetPopup::CloseAny();
  // The change can be reported again while the notice is open, and a second one on top of it would
  // have to be closed as well. Its handler leads to the main menu, so the player isn't stuck here
  // while offline.
  if (!ScreenFlow::Instance()->IsCurrentActivePop(EPopup::NOINTERNET))
    NoInternetPopup::Show(NoInternetPopup::ConnectionLost, {},
                          {this, [] { ScreenFlow::Instance()->ShowScreen(EMenuScreens::MAINMENU); }});
}

// An answer can get lost.
Routine ResumeGameLoadingScreen::ShowGameResumeLoading() {
  // Eight questions, 4 seconds apart, give the match about 32 seconds to come. The wait after the
  // last one lets its answer arrive before the player is sent to the menu.
  for (int i = 0; i < kQuestions; ++i) {
    OnlineGenericEventReceiver::Instance()->DoGameSync();
    co_await Seconds(kAskAgain);
    // It may have been missing already.
    if (i == 0) CheckForInternet(InternetReachability::Instance()->IsOnline());
  }
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::MAINMENU);
  ToastManager::Instance()->ShowToast("Something went wrong, Try again later!");
}
