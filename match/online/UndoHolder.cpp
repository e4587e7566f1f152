/*
 * Runs the undo of the local player's roll, from the short window after it to the server's answer.
 * SetUndoState opens the window as a tween that empties the ring; a click closes it and asks the
 * server. The answer books the gems, replaces the allowance and fires OnClickUndo with the new
 * dice value. The allowance lives in the player's UndoState, so Show must run again after it
 * changes. When the request fails or the match has moved on, a full game sync brings the state
 * back in line.
 */
#include "match/online/UndoHolder.h"

#include "app/LocalizationManager.h"
#include "app/OfPlayer.h"
#include "app/ToastManager.h"
#include "engine/Device.h"
#include "engine/motion/Bubble.h"
#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/MatchChat.h"
#include "match/TheMatch.h"
#include "match/UndoState.h"
#include "match/online/MatchRequests.h"
#include "match/online/OnlineGenericEventReceiver.h"
#include "match/states/RollStates.h"
#include "net/InternetReachability.h"
#include "net/Purse.h"
#include "net/SocketController.h"
#include "net/SocketReply.h"

COMPONENT(UndoHolder);

namespace {

UndoInitData& Allowance() {
  return OfPlayer<UndoState>().undoInitData;
}

}  // namespace

void UndoHolder::OnInstance() {
  btUndo->onClick += Handler(this, &UndoHolder::OnClick_Undo);
  btnUndoInfo->onClick += Handler(this, &UndoHolder::OnClick_UndoInfo);
  btnClose->onClick += Handler(this, &UndoHolder::OnClick_UndoInfoClose);
  tglUndo->onChange += Handler(this, &UndoHolder::OnUndoToggle);
  // Matches the initial isUndoOn; silently, so that OnUndoToggle doesn't run during the setup.
  tglUndo->SetOnSilently(true);
  Of<Purse>().onChange += Handler(this, &UndoHolder::Show);  // gems may have been bought for it
  for (auto& bubble : {objUndoMessage, objUndoHint}) bubble->Hide();
  Object().Hide();
}

void UndoHolder::OnEnable() {
  InternetReachability::Instance()->onChange += Handler(this, &UndoHolder::ShowNointernetUi);
  // The event reports changes, so the present state has to be fetched once by hand.
  ShowNointernetUi(InternetReachability::Instance()->IsReachable());
}

void UndoHolder::OnDisable() {
  if (auto internet = InternetReachability::Instance())
    internet->onChange -= Handler(this, &UndoHolder::ShowNointernetUi);
}

void UndoHolder::ShowNointernetUi(bool available) {
  objNoInternet->SetShown(!available);
}

bool UndoHolder::CanPay() const {
  return Of<Purse>().CanPay({.gems = Allowance().gemsRequired});
}

void UndoHolder::InitValues() {
  isAsking = false;
  Object().SetShown(Allowance().undoRemaining > 0 && !LudoController::Instance()->isPlayerWatching);
  ResetFillAmount();
}

void UndoHolder::Show() {
  int left = Allowance().undoRemaining, price = Allowance().gemsRequired;
  txtUndoLeftOnIcon->Set(std::to_string(left));
  txtUndoLeftOnInfo->SetTerm("609", {left});
  txtUndoValue->Set(std::to_string(price));
  // Price and free sign exclude each other: with 2 undos left, a price of 5 shows the gems and a
  // price of 0 the free sign. With none left or the switch off, neither is shown.
  objDiamondValue->SetShown(isUndoOn && left > 0 && price > 0);
  Image_Free->SetShown(isUndoOn && left > 0 && price == 0);
  DisableMask->SetShown(!isUndoOn);
  bool isOpen = !window.IsDone();
  imgTimmer->Object().SetShown(isOpen);
  // Whoever lacks the gems is told so.
  btUndo->SetUsable(isOpen || (isUndoOn && left > 0 && !CanPay()));
}

void UndoHolder::SetUndoState() {
  ResetFillAmount();
  if (!isUndoOn || Allowance().undoRemaining < 1 || !CanPay()) return;
  // The ring runs empty evenly: when a quarter of the time has passed, the fill is 1 - 0.25 =
  // 0.75.
  window = Tween(*imgTimmer, Allowance().undoTime,
                 [fill = imgTimmer.get()] { return [fill](float part) { fill->SetFill(1 - part); }; })
               .With(Ease::Linear)
               .OnDone([this] { ResetFillAmount(); });
  // The Show within ResetFillAmount ran before the window existed; only this one shows the ring
  // and makes the button usable.
  Show();
}

void UndoHolder::ResetFillAmount() {
  window.Kill();
  // Emptied before Show, which reads the window to decide on ring and button.
  window = {};
  Show();
}

void UndoHolder::OnClick_Undo() {
  if (Allowance().undoRemaining < 1 || LudoController::Instance()->isPlayerWatching) return;
  // The purse comes before the window: SetUndoState opens none for a player without the gems, and
  // Show keeps the button usable for them so that this check can answer the click.
  if (!CanPayAtTable({.gems = Allowance().gemsRequired}) || window.IsDone()) return;
  ResetFillAmount();
  // The window is closed now, so this flag alone keeps IsUndoTimerRunning true and the roll open
  // until the answer is in.
  isAsking = true;
  BoardController::Instance()->HolderInTurn().dice->Rattle();
  constexpr double kPatience = 5;
  SocketController::Emit(ESocketCallType::Undo, OnRollDiceDummy(),
                         SocketCallback(this, &UndoHolder::UndoResponceString), kPatience);
}

void UndoHolder::UndoResponceString(const std::string& answer) {
  isAsking = false;
  DiceHolder& dice = *BoardController::Instance()->HolderInTurn().dice;
  dice.EnableTouch(dice.IsTouchable());  // it lies still again
  auto reply = FromJson<UndoResponceData>(answer);
  OfPlayer<UndoState>().undoResponce = reply.data;
  if (reply.status != SocketStatus::Done || !reply.data.undoSuccess) {
    ToastManager::Instance()->ShowToast("Something Went Wrong");
    // It may be taken back all the same, when just the answer got lost.
    return OnlineGenericEventReceiver::Instance()->DoGameSync();
  }
  Log::Info("Undo : Dice Value : {}", reply.data.dv);
  // Read before the allowance is replaced, as gemsRequired then holds the price of the next undo.
  // If it goes from 5 to 10, 5 gems are booked and reported while the button shows 10.
  int price = Allowance().gemsRequired;
  Of<Purse>().Book({.gems = -price});
  Allowance().undoRemaining = reply.data.undoRemaining;
  Allowance().gemsRequired = reply.data.gemsRequired;
  Allowance().isSufficientGems = reply.data.isSufficientGems;
  // Booking may already have run Show through the purse's onChange, but with the old allowance.
  Show();
  TheBoard().powerupDice = reply.data.pd;
  auto ludo = LudoController::Instance();
  ludo->Fire(LudoEvent::OnClickUndo, ServerRoll{reply.data.dv, true});
  // The player has gone on meanwhile, with the old value.
  if (!ludo->Machine().Is(LudoStateType::DiceRollState))
    return OnlineGenericEventReceiver::Instance()->DoGameSync();
  MatchRequests::Instance()->reports.TookBack(price, reply.data, TheBoard().position);
}

void UndoHolder::OnNewTurn(bool isOwn) {
  constexpr const char* kShown = "ShowUndoInfo";
  constexpr int kKnowsTheRest = 4;
  // A hint that stands alone goes with the next turn. If the message is open too, the player has
  // asked for the info, and both stay until closed.
  if (objUndoHint->IsShown() && !objUndoMessage->IsShown()) CloseBubble(*objUndoHint);
  auto& kept = Of<Device>().Protected();
  if (!isOwn || !Object().IsShown() || TheMatch().isGameResumed || kept.GetInt(kShown)) return;
  // Only turns that passed the checks above count. The first three return here, the fourth opens
  // the hint, and the flag kept on the device prevents it from then on.
  if (++ownTurns != kKnowsTheRest) return;
  kept.Set(kShown, 1);
  OpenBubble(*objUndoHint);
}

void UndoHolder::OnClick_UndoInfo() {
  for (auto& bubble : {objUndoHint, objUndoMessage}) OpenBubble(*bubble);
}

void UndoHolder::OnClick_UndoInfoClose() {
  for (auto& bubble : {objUndoHint, objUndoMessage}) CloseBubble(*bubble);
}

void UndoHolder::OnUndoToggle(bool on) {
  isUndoOn = on;
  // Turning the switch either way ends an open window; turning it on again doesn't bring the
  // window back for a roll already made.
  ResetFillAmount();
}
