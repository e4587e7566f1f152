#include "match/board/PowerUpHolder.h"

#include <algorithm>

#include "app/GameConfig.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "base/Cipher.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/MatchChat.h"
#include "match/MatchPayloads.h"
#include "match/TheMatch.h"
#include "net/InternetReachability.h"
#include "net/Purse.h"
#include "net/SocketController.h"
#include "net/SocketReply.h"

COMPONENT(PowerUpHolder);

namespace {

constexpr double kPatience = 5;
constexpr double kNoteStays = 3, kOpens = 0.25;

const ForcedDiceConfig& Offer() {
  return TheConfig().forceddice;
}

}  // namespace

void PowerUpHolder::OnCreate() {
  match = RandomId(20);
  // Between people at one device nobody's gems are spent.
  bool isSolo = TheMatch().Is(EGameType::COMPUTER) && !TheMatch().ISFtueMode;
  Object().SetShown(isSolo && Offer().enable && !Offer().gems.empty());
  trnDiceOptionParent->Hide();
  noInternetParent->Hide();
  btnPowerUp->onClick += Handler(this, &PowerUpHolder::OnclickDicePowerUp);
  btnHelp->onClick += Handler(this, &PowerUpHolder::OnClickHelp);
  for (size_t i = 0; i < options.size(); ++i)
    options[i]->onClick += HandlerOf<>(this, [this, i] { OnClickDiceOption(int(i)); });
  UpdateGemsText();
}

void PowerUpHolder::OnEnable() {
  InternetReachability::Instance()->onChange += Handler(this, &PowerUpHolder::CheckForInternet);
}

void PowerUpHolder::OnDisable() {
  if (auto internet = InternetReachability::Instance())
    internet->onChange -= Handler(this, &PowerUpHolder::CheckForInternet);
}

void PowerUpHolder::CheckForInternet(bool available) {
  if (available) DisablePowerupNoInternet();
}

void PowerUpHolder::OnClickHelp() {
  ScreenFlow::Instance()->ShowScreen(EGameScreens::POWERUP_INFO);
}

bool PowerUpHolder::CanBeUsed() const {
  auto ludo = LudoController::Instance();
  return powerupUseCount < Offer().maxcount && !IsOn() && asked < 0 &&
         ludo->Machine().Is(LudoStateType::DiceInputState) && ludo->IsRealPlayer(TheBoard().CurrTurn());
}

void PowerUpHolder::OnFrame() {
  bool can = CanBeUsed();
  btnPowerUp->SetUsable(can);
  if (!can && trnDiceOptionParent->IsShown()) ResetPowerupInfo(false);
  // The roll has used it up.
  if (IsOn() && !LudoController::Instance()->Machine().Is(LudoStateType::DiceInputState)) chosen = -1;
}

int PowerUpHolder::Price() const {
  auto& gems = Offer().gems;
  return gems[std::min(size_t(powerupUseCount), gems.size() - 1)];
}

void PowerUpHolder::UpdateGemsText() {
  if (Offer().gems.empty()) return;
  txtPowerUpValue->Set(std::to_string(Price()));
  txtPowerUpCount->Set(std::to_string(std::max(0, Offer().maxcount - powerupUseCount)));
}

void PowerUpHolder::OnclickDicePowerUp() {
  if (!InternetReachability::Instance()->IsOnline()) {
    ResetPowerupInfo(false);
    noInternetParent->Show();
    CancelCalls(&PowerUpHolder::DisablePowerupNoInternet);
    return CallLater(kNoteStays, &PowerUpHolder::DisablePowerupNoInternet);
  }
  if (trnDiceOptionParent->IsShown()) return ResetPowerupInfo(false);
  if (CanPayAtTable({.gems = Price()})) ResetPowerupInfo(true);
}

void PowerUpHolder::ResetPowerupInfo(bool open) {
  trnDiceOptionParent->SetShown(open);
  if (!open) return;
  trnDiceOptionParent->SetScale(0);
  ScaleTo(*trnDiceOptionParent, 1, kOpens).With(Ease::OutBack);
}

void PowerUpHolder::DisablePowerupNoInternet() {
  CancelCalls(&PowerUpHolder::DisablePowerupNoInternet);
  noInternetParent->Hide();
}

void PowerUpHolder::OnClickDiceOption(int option) {
  if (!CanBeUsed()) return;
  asked = option;
  ResetPowerupInfo(false);
  // The die waits, or it would fall before the power-up works.
  BoardController::Instance()->HolderInTurn().dice->EnableTouch(false);
  SocketController::Emit(ESocketCallType::DicePowerUp, EmitDicePowerUp{option, powerupUseCount, match},
                         SocketCallback(this, &PowerUpHolder::DicePowerUpCallback), kPatience);
}

void PowerUpHolder::DicePowerUpCallback(const std::string& answer) {
  int option = std::exchange(asked, -1);
  if (option < 0) return;
  DiceHolder& dice = *BoardController::Instance()->HolderInTurn().dice;
  dice.EnableTouch(true);
  // Without an answer it may be paid all the same; then the next tap brings it.
  if (FromJson<EmitDicePowerUpCallBack>(answer).status != SocketStatus::Done) return;
  Of<Purse>().Book({.gems = -Price()});
  ++powerupUseCount;
  UpdateGemsText();
  chosen = option;
  dice.ShowDiceVFX();
  Board& board = TheBoard();
  board.Own().fsm.Boost(option, board.position.held.count);
}
