/*
 * Settles whether the same table plays again. OnStanding starts one clock when the match is over
 * for all; answers, pushes and the asked-for standing then all go through Hear, which keeps the
 * latest wish of each player and decides whether to wait for the start or to end.
 * rematchtimerState only moves on from None to Running to Finished or straight to Finished, while
 * isStarting can outlast the clock. End is the common way to give up, and it always releases
 * whoever is waiting.
 */
#include "match_ui/Rematch.h"

#include <algorithm>
#include <cmath>

#include "app/CSocketRegisterEventListener.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "engine/Engine.h"
#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/TheMatch.h"
#include "match/online/MatchReports.h"
#include "match/online/OnlineGenericEventReceiver.h"
#include "match/setup/Bet.h"
#include "menu/LastMatch.h"
#include "net/CSocketHandler.h"
#include "net/PlayerProfile.h"
#include "net/SocketController.h"
#include "net/SocketReply.h"

COMPONENT(Rematch);

namespace {

// kPatience is how long a request waits for its answer, kStartComes how long the server's start
// may take once enough have agreed.
constexpr double kPatience = 5, kStartComes = 15;
constexpr int kTooLate = 404;

constexpr const char *kTimeIsUp = "594", *kNobodyLeft = "602", *kStarts = "603";

// In the words of whoever says it.
std::string TermOf(RematchNotice notice) {
  switch (notice) {
    case RematchNotice::ASKED:
      return "596";
    case RematchNotice::NO_ANSWER:
      return "597";
    case RematchNotice::TOO_POOR:
      return "598";
    case RematchNotice::LEFT:
      return "595";
    case RematchNotice::NONE:
      break;
  }
  // No text for NONE or for a number outside the enum, which can come in since the notices are
  // cast from the server's integers. The row then takes its lasting bubble away.
  return "";
}

}  // namespace

void Rematch::OnCreate() {
  btnRematch->onClick += Handler(this, &Rematch::OnClickReMatch);
  // Unusable until OnStanding starts the clock.
  btnRematch->SetUsable(false);
  txtCounter->Set("");
}

void Rematch::OnEnable() {
  if (!BoardController::Instance()) return;  // looked at alone
  auto pushes = CSocketRegisterEventListener::Instance();
  auto take = [&](ESocketCallType event, void (Rematch::*handle)(const std::string&)) {
    // All pushes are registered under the one receiver, so OnDisable can take them off together by
    // naming it.
    pushes->Register(PushReceiver::OnlineResultScreen, event, SocketCallback(this, handle));
  };
  take(ESocketCallType::RematchNotification, &Rematch::RematchNotificationResponce);
  take(ESocketCallType::NoPlayerFound, &Rematch::NoPlayerFound);
  CSocketHandler::Instance()->SocketConnectionActions += Handler(this, &Rematch::SocketConnected);
}

void Rematch::OnDisable() {
  if (!BoardController::Instance()) return;
  CSocketRegisterEventListener::Instance()->Unregister(PushReceiver::OnlineResultScreen);
  CSocketHandler::Instance()->SocketConnectionActions -= Handler(this, &Rematch::SocketConnected);
}

// --- Whether and how long ---

int Rematch::Company() const {
  // Counts whoever is still around: gone are those who said so here and those who left during the
  // match. Somebody too poor still counts as company, so at a public table of four with three who
  // asked, no start comes about and the clock runs out.
  auto& players = TheBoard().player;
  return int(std::ranges::count_if(players, [&](auto& player) {
    auto wish = wishes.find(player.data._userId);
    bool hasGone = wish != wishes.end() && wish->second == RematchNotice::LEFT;
    return !hasGone && TheBoard().SeatOf(player).status != EPlayerState::LEFT;
  }));
}

int Rematch::Asked() const {
  // A later notice replaces the earlier one under the same id, so somebody who asked and then left
  // isn't counted here any more.
  return int(std::ranges::count_if(wishes, [](auto& wish) { return wish.second == RematchNotice::ASKED; }));
}

// A public table plays with everybody or not at all, friends with whoever stays.
bool Rematch::IsEnough() const {
  int seats = int(TheBoard().player.size());
  // With one of four gone the company is 3: enough for friends, since 3 > 1, but not for a public
  // table, which needs all 4 seats.
  return TheMatch().Is(EGameType::PRIVATE) ? Company() > 1 : Company() == seats;
}

void Rematch::OnStanding() {
  btnRematch->Object().SetShown(TheBoard().position.IsOver());
  // The clock starts once: any state other than None has had its start or its end. Before the
  // match is over for all, the state stays None and a later call tries again.
  if (rematchtimerState != RematchTimerState::None || !TheBoard().position.IsOver()) return;
  if (!IsEnough()) return End(kNobodyLeft);
  rematchtimerState = RematchTimerState::Running;
  // Kept as a point in time and not counted down, so a late call of CountDown still finds the
  // right rest.
  endsAt = TheLoop().Now() + TheLastMatch().RematchTimer;
  btnRematch->SetUsable(true);
  CountDown();
  // Others may have seen the result earlier.
  AskForWishes();
}

// Also what passes while the phone sleeps counts.
void Rematch::CountDown() {
  if (rematchtimerState != RematchTimerState::Running) return;
  double left = endsAt - TheLoop().Now();
  if (left <= 0) return CounterFinished();
  // Rounded up: with 9.3 seconds left it says 10, and zero is never shown. While the start is
  // awaited its text stays, though the clock runs on beneath.
  if (!isStarting) txtCounter->SetTerm("result.seconds", {int(std::ceil(left))});
  // The last step is shorter: with 0.3 left it comes back after 0.3 and not after a whole second.
  CallLater(std::min(left, 1.0), &Rematch::CountDown);
}

void Rematch::CounterFinished() {
  rematchtimerState = RematchTimerState::Finished;
  btnRematch->SetUsable(false);
  // The start has a time limit of its own in OnNoStart and isn't cut short by the clock.
  if (isStarting) return;
  // Friends don't wait for those who haven't answered.
  bool goesOn = hasAsked && Asked() > 1 && (TheMatch().Is(EGameType::PRIVATE) || Asked() == Company());
  if (goesOn) return WaitForStart();
  End(kTimeIsUp);
}

void Rematch::Close() {
  End(kNobodyLeft);
}

void Rematch::End(const char* why) {
  rematchtimerState = RematchTimerState::Finished;
  isStarting = false;
  // Both pending calls must go, or an old one could replace the reason shown or sync the match
  // after all.
  CancelCalls(&Rematch::CountDown);
  CancelCalls(&Rematch::OnNoStart);
  btnRematch->SetUsable(false);
  txtCounter->SetTerm(why);
  // Comes last, so listeners of onWaiting find the state already settled.
  SetWaiting(false);
}

void Rematch::SetWaiting(bool waits) {
  // Tells listeners only of a real change, so End may be called again without repeating the event.
  if (std::exchange(isWaiting, waits) != waits) onWaiting(waits);
}

void Rematch::WaitForStart() {
  isStarting = true;
  txtCounter->SetTerm(kStarts);
  // End cancels this call, so it fires only if nothing has settled the matter within 15 seconds.
  CallLater(kStartComes, &Rematch::OnNoStart);
}

// Its push may have got lost: then the match is entered as it stands.
void Rematch::OnNoStart() {
  End(kNobodyLeft);
  OnlineGenericEventReceiver::Instance()->DoGameSync();
}

// --- The own wish ---

void Rematch::OnClickReMatch() {
  // While waiting, the wish is out already and must not be sent twice.
  if (isWaiting || TellIfOffline()) return;
  auto& match = TheMatch();
  RematchData wish;
  wish.tableId = match.roomTableId.tableId;
  wish.mode = int(match.tableInit.mode);
  wish.lobbyId = match.tableInit.lobbyId;
  if (TheMatch().Is(EGameType::PRIVATE))
    wish.privateCode = match.roomTableId.privateCode;
  else
    wish.botcount = match.BotsCountInGame;
  if (wish.tableId.empty() || wish.privateCode.empty())
    return ToastManager::Instance()->ShowToast("Socket Issue, Go to MAIN MENU");
  btnRematch->SetUsable(false);
  // Both are set before the request goes out, since the answer and the pushes look at them.
  hasAsked = true;
  SetWaiting(true);
  SocketController::Emit(ESocketCallType::Rematch, wish, SocketCallback(this, &Rematch::ReMatchResponse),
                         kPatience);
  MatchReports::Result(REULT_PARAMETERS::rematch_offer_);
}

void Rematch::ReMatchResponse(const std::string& answer) {
  auto reply = FromJson<SocketReply<RematchResponceData>>(answer);
  // The own wish goes the same way as the others' and may be the last one missing, so the start
  // can follow from here.
  if (reply.status == SocketStatus::Done) return Hear(ThePlayer().UserId(), RematchNotice::ASKED);
  // The clock ran out before the answer came. End has shown its reason already, so only the
  // waiting is released.
  if (rematchtimerState == RematchTimerState::Finished && !isStarting) return SetWaiting(false);
  if (reply.status == kTooLate) return End(kNobodyLeft);
  // The wish wasn't taken, so it is withdrawn here. The player may ask again, but only while the
  // clock still runs.
  hasAsked = false;
  SetWaiting(false);
  btnRematch->SetUsable(rematchtimerState == RematchTimerState::Running);
  if (SocketStatus::IsMaintenance(reply.status)) {
    ScreenFlow::Instance()->ShowPopup(EPopup::UNDERMANTAINCE);
  } else if (reply.status == SocketStatus::Refused && !reply.data.isEnoughCoins) {
    auto& lobby = TheMatch().selectedLobbyData;
    // Without a selected lobby the bet is taken as 0.
    CantBet(lobby ? lobby->betCoins : 0);
    MatchReports::Result(REULT_PARAMETERS::not_enough_coin_popup_);
  } else {
    ToastManager::Instance()->ShowToast("Socket Issue, Go to MAIN MENU");
  }
}

// --- What the others say ---

void Rematch::Hear(const std::string& who, RematchNotice notice) {
  wishes[who] = notice;
  onSaid(who, TermOf(notice));
  // The notice is still recorded and shown after the clock has finished, but it decides nothing
  // any more.
  if (rematchtimerState != RematchTimerState::Running) return;
  if (!IsEnough()) return End(kNobodyLeft);
  // Whoever hasn't asked is never drawn in: the others may all have agreed, and the clock still
  // runs on for this player's answer.
  if (hasAsked && !isStarting && Asked() == Company()) WaitForStart();
}

void Rematch::RematchNotificationResponce(const std::string& push) {
  auto told = FromJson<RematchRequestData>(push);
  Hear(told.sender, RematchNotice(told.type));
}

void Rematch::NoPlayerFound(const std::string& push) {
  for (auto& player : FromJson<NoTableFoundResponce>(push).players) {
    Player* seated = TheBoard().Find(player._userId);
    // Only who has asked waits for answers, and not for those who left during the match.
    if (!hasAsked || !seated || TheBoard().SeatOf(*seated).status == EPlayerState::LEFT) continue;
    // Here the first answers count from one less than in a notice.
    bool isSame = player.status >= int(RematchNotice::TOO_POOR);
    onSaid(player._userId, TermOf(RematchNotice(isSame ? player.status : player.status + 1)));
  }
  // Either state can still be open here: the clock may be running, or it has finished and only the
  // start is awaited. Once both are settled, the reason shown stays.
  if (rematchtimerState == RematchTimerState::Running || isStarting) End(kNobodyLeft);
}

void Rematch::SocketConnected(SOCKET_STATE state) {
  if (state == SOCKET_STATE::Connected) AskForWishes();
}

void Rematch::AskForWishes() {
  // Before the match is over for all there are no wishes to ask for, though the connection may
  // come back that early.
  if (rematchtimerState == RematchTimerState::None) return;
  SocketController::Emit(ESocketCallType::RematchPlayStatus, TableIdOnly{TheMatch().roomTableId.tableId},
                         SocketCallback(this, &Rematch::OnWishes), kPatience);
}

void Rematch::OnWishes(const std::string& answer) {
  auto reply = FromJson<SocketReply<RematchPlayerData>>(answer);
  // The line was down, and once it is back they are asked for again.
  if (reply.status == SocketStatus::NoAnswer) return;
  // The table has gone on without this player, or was given up.
  if (reply.status != SocketStatus::Done) return End(kNobodyLeft);
  for (auto& player : reply.data.players)
    if (player.type != int(RematchNotice::NO_ANSWER)) Hear(player.sender, RematchNotice(player.type));
}
