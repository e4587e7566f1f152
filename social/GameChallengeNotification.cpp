/*
 * Puts a friend's invitation to a room before the player as a popup, in two forms that share
 * InvitationCard. The card shows who invites and to which match, counts the time down and calls
 * onTimeUp when it is over. GameChallengeNotification sends back accept, wait or reject, while
 * GameSceneInvite joins the room on accept and otherwise just closes. The Ask of each opens its
 * popup and starts the card with a time limit of its own.
 */
#include "social/GameChallengeNotification.h"

#include <fmt/format.h>

#include <cmath>

#include "app/PlayerNameUtils.h"
#include "app/PlayerPictures.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "engine/Engine.h"
#include "engine/template/Templates.h"
#include "items/ItemEffect.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "menu/PopupOrderManager.h"
#include "social/FriendRequests.h"
#include "social/GameInviteManager.h"
#include "social/InvitedMatch.h"

COMPONENT(InvitationCard);
COMPONENT(GameChallengeNotification);
COMPONENT(GameSceneInvite);

namespace {

constexpr double kToAnswer = 15, kToLeave = 30;

// A friend waits, and other news would hide the question until its time is over.
const KeepsPopupsBack whileOneIsAsked{[] { return bool(ScreenFlow::Instance()->Find(EPopup::GAMEINVITE)); }};

}  // namespace

void InvitationCard::Show(const RequestResponceData& of, double wait) {
  invitation = of;
  seconds = wait;
  // The end is kept as a point in time, so the countdown doesn't depend on the frame rate. With a
  // wait of 0 there is no countdown, and onTimeUp isn't called.
  until = TheLoop().Now() + wait;
  playerName->Set(PlayerNameUtils::InGameName(of.name));
  GetProfileImageByPImg(of.pImg, *profileImage);
  ShowFrame(*imgFrame, of.equippedItem.frameId);
  ShowMatch(of, *LobbyAmount, *LobbyText);
}

void InvitationCard::OnFrame() {
  if (seconds <= 0) return;  // looked at alone
  double left = until - TheLoop().Now();
  timer->SetFill(float(std::max(0., left / seconds)));
  // Rounded up, so that 00:00 appears only when the time is over: 14.2 seconds left of 15 read
  // 00:15, while the bar stands at about 0.95.
  int whole = std::max(0, int(std::ceil(left)));
  txtTimmer->Set(fmt::format("{:02}:{:02}", whole / 60, whole % 60));
  if (left > 0) return;
  // Cleared before the call, so that the end is told once and a handler that shows a new
  // invitation keeps its new time.
  seconds = 0;
  onTimeUp();
}

void GameChallengeNotification::Ask(const RequestResponceData& invitation) {
  // While one stands there, others wait among the requests.
  auto popup = ScreenFlow::Instance()->ShowPopup<GameChallengeNotification>(EPopup::GAMEINVITE);
  if (popup) popup->card->Show(invitation, kToAnswer);
}

void GameChallengeNotification::OnCreate() {
  acceptBtn->onClick += {this, [this] { Answer(InviteAnswer::Accept); }};
  waitBtn->onClick += {this, [this] { Answer(InviteAnswer::Wait); }};
  declineBtn->onClick += {this, [this] { Answer(InviteAnswer::Reject); }};
  closeBtn->onClick += Handler(this, &GameChallengeNotification::Close);
  card->onTimeUp += Handler(this, &GameChallengeNotification::Close);
  Get<PopupLinker>()->onBack += Handler(this, &GameChallengeNotification::Close);
}

// The room may have closed meanwhile: then nothing waits for the player.
void GameChallengeNotification::Close() {
  FriendRequests::Instance()->Fetch(ListType::Request);
  Get<PopupLinker>()->PopupClose();
}

void GameChallengeNotification::Answer(InviteAnswer answer) {
  // Offline the popup stays, and the player can try again until the time is up.
  if (TellIfOffline()) return;
  GameInviteManager::Instance()->Answer(card->Invitation(), answer);
  Get<PopupLinker>()->CurrentPopupClose(Object());
}

void GameSceneInvite::Ask(const RequestResponceData& invitation) {
  auto flow = ScreenFlow::Instance();
  if (flow->IsOn(EGameScreens::EXIT)) flow->ShowPrevScreen();
  auto popup = flow->ShowPopup<GameSceneInvite>(EPopup::LUDOSCENEGAMEINVITE);
  if (!popup) return;
  popup->card->Show(invitation, kToLeave);
  bool isKept = TheMatch().Is(EGameType::PASSNPLAY);
  popup->Text_Info->SetTerm(isKept ? "522" : "521");
}

void GameSceneInvite::OnCreate() {
  auto link = Get<PopupLinker>();
  acceptBtn->onClick += Handler(this, &GameSceneInvite::Accept);
  // Neither rejecting nor letting the time run out sends an answer through GameInviteManager from
  // here.
  rejectBtn->onClick += Handler(link, &PopupLinker::PopupClose);
  card->onTimeUp += Handler(link, &PopupLinker::PopupClose);
  // False without a controller or when the match is already running; OnFrame then leaves the popup
  // open.
  wasWaiting = LudoController::Instance() && LudoController::Instance()->IsWaiting();
}

// Leaving cost nothing when the question was put: now the match has begun, and the bet is paid.
void GameSceneInvite::OnFrame() {
  auto match = LudoController::Instance();
  // The order of the tests matters: the exchange is reached only once the match no longer waits,
  // so it closes the popup a single time, at the change from waiting to playing. One that was
  // opened in mid-match stays.
  if (!match || match->IsWaiting() || !std::exchange(wasWaiting, false)) return;
  Get<PopupLinker>()->CurrentPopupClose(Object());
}

void GameSceneInvite::Accept() {
  GameInviteManager::Instance()->Join(card->Invitation());
  Get<PopupLinker>()->CurrentPopupClose(Object());
}
