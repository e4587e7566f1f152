#include "lobby/ResumeGameScreen.h"

#include "account/LoginManager.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "lobby/RunningMatch.h"
#include "match/online/OnlineGenericEventReceiver.h"
#include "match/setup/ServerMatch.h"
#include "menu/PopupOrderManager.h"
#include "net/SocketController.h"

COMPONENT(ResumeGameScreen);
COMPONENT(ResumeGameLoadingScreen);

namespace {

constexpr double kPatience = 5, kAskAgain = 4;
constexpr int kQuestions = 8;  // about a match that doesn't come; then the player is free again

struct ResumeOffer {
  std::string asked;  // the table about which the player was asked last
};

}  // namespace

bool ResumeGameScreen::CanGoBack(const RoomTableId& table) {
  if (table.tableId.empty()) return false;
  if (table.gameStatus == ELUDO_GAME_STATUS::WAITING) return true;
  auto own = OwnSeat(table.players);
  return table.gameStatus == ELUDO_GAME_STATUS::RUNNING && table.players.size() > 1 && own &&
         own->status == EPlayerState::PLAYING;
}

void ResumeGameScreen::Open(const RoomTableId& table) {
  OfPlayer<ResumeOffer>().asked = table.tableId;
  auto popup = ScreenFlow::Instance()->ShowPopup<ResumeGameScreen>(EPopup::RESUME_GAME_SCREEN);
  if (!popup) return;  // it is open
  bool isWaiting = table.gameStatus == ELUDO_GAME_STATUS::WAITING;
  popup->question->SetTerm(isWaiting ? "lobby.resume-waits" : "lobby.resume-runs");
}

void ResumeGameScreen::Offer(const RoomTableId& table) {
  if (CanGoBack(table) && OfPlayer<ResumeOffer>().asked != table.tableId) Open(table);
}

void ResumeGameScreen::OnCreate() {
  // The menu's queue opens it as well.
  if (OfPlayer<RunningMatch>().roomTableId.data.gameStatus == ELUDO_GAME_STATUS::WAITING)
    question->SetTerm("lobby.resume-waits");
  btnYes->onClick += Handler(this, &ResumeGameScreen::OnClickYes);
  btnNo->onClick += Handler(this, &ResumeGameScreen::OnClickNo);
  btnback->onClick += Handler(this, &ResumeGameScreen::Close);
}

void ResumeGameScreen::Close() {
  Get<PopupLinker>()->PopupClose();
}

// The table may have gone on since the question was put, so it is asked about again.
void ResumeGameScreen::OnClickYes() {
  if (TellIfOffline()) return;
  Close();
  ResumeGameLoadingScreen::Open();
}

void ResumeGameScreen::OnClickNo() {
  if (TellIfOffline()) return;
  btnYes->SetUsable(false);
  btnNo->SetUsable(false);
  SocketController::Emit(ESocketCallType::PlayerLeft,
                         SocketCallback(this, &ResumeGameScreen::PlayerLeftCallBack), kPatience);
}

void ResumeGameScreen::PlayerLeftCallBack(const std::string&) {
  LoginManager::Instance()->GetUserProfile();
  Close();
}

void ResumeGameLoadingScreen::Open() {
  Of<Device>().Protected().Set("PlayerSeenResult", false);
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::RESUME_GAME_LOADING);
}

bool ResumeGameLoadingScreen::IsOpen() {
  auto flow = ScreenFlow::Instance();
  return IsIn(EScene::Menu) && flow && flow->curScreenId == int(EMenuScreens::RESUME_GAME_LOADING);
}

void ResumeGameLoadingScreen::GiveUp() {
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::MAINMENU);
  ToastManager::Instance()->ShowToast("Room Expired or not available!");
}

void ResumeGameLoadingScreen::TellHowItEnded() {
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::MAINMENU);
  PopupOrderManager::Instance()->AskForRunningGame();
}

void ResumeGameLoadingScreen::OnEnable() {
  Run(ShowGameResumeLoading());
}

// An answer can get lost.
Routine ResumeGameLoadingScreen::ShowGameResumeLoading() {
  for (int i = 0; i < kQuestions; ++i) {
    OnlineGenericEventReceiver::Instance()->DoGameSync();
    co_await Seconds(kAskAgain);
  }
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::MAINMENU);
  ToastManager::Instance()->ShowToast("Something went wrong, Try again later!");
}
