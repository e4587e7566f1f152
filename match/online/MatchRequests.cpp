/*
 * Sends the local player's roll, move, return from auto play and departure to the server and
 * applies the answers. An accepted roll or move updates the board first and then fires an event
 * with the server's counter, which puts it in order with the pushes. Any other status leads to a
 * full sync instead of a local repair. The dice reports are fed along the way.
 */
#include "match/online/MatchRequests.h"

#include "app/ToastManager.h"
#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/MatchPayloads.h"
#include "match/online/MatchReports.h"
#include "match/online/OnlineEventReceiver.h"
#include "match/online/OnlineGenericEventReceiver.h"
#include "match/online/UndoHolder.h"
#include "match/states/RollStates.h"
#include "net/SocketReply.h"

COMPONENT(MatchRequests);

namespace {

constexpr double kPatience = 5;

// The server tells how things stand. Developers see why it was asked.
void OnRefused(int status) {
  // Every status but Done ends up here, so a request left without an answer also leads to a sync.
  ToastManager::Instance()->ShowErrorToast(status);
  OnlineGenericEventReceiver::Instance()->DoGameSync();
}

}  // namespace

void MatchRequests::RollDice() {
  // Counted before sending, so the tap that brings the first six is included in the number
  // reported with it.
  reports.Tapped();
  EmitRollDice wish;
  if (!UndoHolder::Instance()->IsOn()) wish.isFinal = true;
  SocketController::Emit(ESocketCallType::RollDice, wish,
                         SocketCallback(this, &MatchRequests::RollDiceResponse), kPatience);
}

void MatchRequests::RollDiceResponse(const std::string& answer) {
  auto reply = FromJson<EmitRollDiceResponse>(answer);
  if (reply.status != SocketStatus::Done) return OnRefused(reply.status);
  TheBoard().powerupDice = reply.data.pd;
  LudoController::Instance()->Fire(LudoEvent::RollDiceFromServer, ServerRoll{reply.data.dv}, reply.data.tc);
  // Comes after Fire, since Rolled counts the sixes held in the position as it stands at this
  // call.
  reports.Rolled(reply.data.dv, TheBoard().position);
}

void MatchRequests::UserAction(Move move) {
  // The move is captured by value, so the answer can be compared with what the board has chosen by
  // then.
  auto answered = [this, move](const std::string& answer) { UserActionResponse(move, answer); };
  SocketController::Emit(ESocketCallType::UserAction, EmitUserActionClassic{move.value, move.token},
                         SocketCallback(this, answered), kPatience);
}

void MatchRequests::UserActionResponse(Move move, const std::string& answer) {
  auto reply = FromJson<EmitUserActionResponse>(answer);
  if (reply.status != SocketStatus::Done) return OnRefused(reply.status);
  // A sync has come in between, and perhaps another choice: the move is played at the server, and this board
  // doesn't know.
  bool isAwaited = LudoController::Instance()->Machine().Is(LudoStateType::UserActionState);
  if (!isAwaited || TheBoard().chosen != move) return OnlineGenericEventReceiver::Instance()->DoGameSync();
  TheBoard().nextTurn = reply.data.u2;
  TheBoard().powerupDice = reply.data.pd;
  // The payload is empty because the move is the board's own choice, just compared above; a push
  // carries its action along.
  LudoController::Instance()->Fire(LudoEvent::UserActionResponseFromServer, {}, reply.data.tc);
}

void MatchRequests::Leave(SocketCallback answered) {
  SocketController::Emit(ESocketCallType::PlayerLeft, std::move(answered));
}

void MatchRequests::AutoDisable() {
  SocketController::Emit(ESocketCallType::AutoDisable, SocketCallback(this, &MatchRequests::DisableAutoBot),
                         kPatience);
}

void MatchRequests::DisableAutoBot(const std::string& answer) {
  MatchReports::AutoPlayOff();
  int status = FromJson<DisableAutoBotResponse>(answer).status;
  if (status != SocketStatus::Done) return OnRefused(status);
  // Also makes pushes about the local seat count as known again, so its rolls and moves aren't
  // played twice.
  OnlineEventReceiver::SetAutoPlay(false);
  // What waits for the player right now can be tapped again, and the server gives the whole time for it.
  auto ludo = LudoController::Instance();
  if (!TheBoard().IsOwnTurn()) return;
  if (!ludo->Machine().Is(LudoStateType::DiceInputState) &&
      !ludo->Machine().Is(LudoStateType::TokenInputState))
    return;
  BoardController::Instance()->HolderInTurn().ResetTimer();
  // Runs the current state's entry again without a transition, after the timer has been reset.
  // Other states are left alone, as they don't wait for a tap.
  ludo->Machine().CurrentState()->Enter({});
}
