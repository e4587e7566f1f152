#include "match/online/UndoHolder.h"

#include "app/AppManager.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/ToastManager.h"
#include "engine/template/Templates.h"
#include "match/LudoController.h"
#include "match/states/RollStates.h"
#include "net/PlayerProfile.h"
#include "net/SocketController.h"

COMPONENT(UndoHolder);

namespace {

constexpr int kDone = 200;

UndoInitData& Allowance() {
  return AppManager::Instance()->undoInitData;
}

}  // namespace

void UndoHolder::OnInstance() {
  btUndo->onClick += Handler(this, &UndoHolder::OnClick_Undo);
  btnUndoInfo->onClick += Handler(this, &UndoHolder::OnClick_UndoInfo);
  btnUndoInfoClose->onClick += Handler(this, &UndoHolder::OnClick_UndoInfoClose);
  tglUndo->onChange += Handler(this, &UndoHolder::OnUndoToggle);
  tglUndo->SetOnSilently(true);
  objUndoMessage->Hide();
  Object().Hide();
}

void UndoHolder::InitValues() {
  Object().SetShown(Allowance().undoRemaining > 0);
  ResetFillAmount();
  Show();
}

void UndoHolder::Show() {
  UndoInitData& allowance = Allowance();
  txtUndoLeftOnIcon->Set(std::to_string(allowance.undoRemaining));
  txtUndoValue->Set(std::to_string(allowance.gemsRequired));
  objDiamondValue->SetShown(allowance.gemsRequired > 0);
}

void UndoHolder::SetUndoState() {
  UndoInitData& allowance = Allowance();
  ResetFillAmount();
  bool canPay = AppManager::Instance()->playerProfile->gems >= allowance.gemsRequired;
  if (!isUndoOn || allowance.undoRemaining < 1 || !canPay) return;
  btUndo->SetUsable(true);
  imgTimmer->Object().Show();
  window = Tween(*imgTimmer, allowance.undoTime,
                 [fill = imgTimmer.get()] { return [fill](float part) { fill->SetFill(1 - part); }; })
               .With(Ease::Linear)
               .OnDone([this] { ResetFillAmount(); });
}

void UndoHolder::ResetFillAmount() {
  window.Kill();
  window = {};
  btUndo->SetUsable(false);
  imgTimmer->Object().Hide();
}

void UndoHolder::OnClick_Undo() {
  if (!IsUndoTimerRunning() || LudoController::Instance()->isPlayerWatching) return;
  ResetFillAmount();
  SocketController::Emit(ESocketCallType::Undo, OnRollDiceDummy(),
                         SocketCallback(this, &UndoHolder::UndoResponceString));
}

void UndoHolder::UndoResponceString(const std::string& answer) {
  auto reply = FromJson<UndoResponceData>(answer);
  auto app = AppManager::Instance();
  app->undoResponce = reply.data;
  if (reply.status != kDone || !reply.data.undoSuccess)
    return ToastManager::Instance()->ShowToast("Something Went Wrong");
  app->playerProfile->gems -= Allowance().gemsRequired;
  EventManager::Instance()->ExecuteEvent(EMenuUI::UPDATECOINANDGEMS);
  Allowance().undoRemaining = reply.data.undoRemaining;
  Allowance().gemsRequired = reply.data.gemsRequired;
  Allowance().isSufficientGems = reply.data.isSufficientGems;
  Show();
  LudoController::Instance()->Fire(LudoEvent::OnClickUndo, ServerRoll{reply.data.dv, true});
}

void UndoHolder::OnClick_UndoInfo() {
  objUndoMessage->Show();
  objUndoMessage->SetScale(0);
  ScaleTo(*objUndoMessage, 1, 0.3).With(Ease::OutBack);
}

void UndoHolder::OnClick_UndoInfoClose() {
  ScaleTo(*objUndoMessage, 0, 0.2).With(Ease::InBack).OnDone([message = objUndoMessage] { message->Hide(); });
}

void UndoHolder::OnUndoToggle(bool on) {
  isUndoOn = on;
  if (!on) ResetFillAmount();
}
