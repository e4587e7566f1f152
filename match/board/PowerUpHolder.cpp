/*
 * Sells the local player a say in the next roll and follows each purchase through its stages. A
 * tap on the button opens the options, and a tap on an option puts it in asked and sends the wish.
 * The answer moves it from asked to chosen, books the gems and raises powerupUseCount, from which
 * price and remaining count are worked out. OnFrame drops chosen as soon as the game leaves the
 * state that waits for a roll, and closes the options whenever they can't be used.
 */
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
#include "match/online/OnlineGenericEventReceiver.h"
#include "match/online/UndoHolder.h"
#include "match/rules/LudoGame.h"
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

void PowerUpHolder::OnInstance() {
  match = RandomId(20);
  // Between people at one device nobody's gems are spent.
  bool isSold = !TheMatch().Is(EGameType::PASSNPLAY) && !TheMatch().ISFtueMode;
  // What counts is whether there is a price for the first use at all; a price of 0 would still
  // show the button.
  Object().SetShown(isSold && Offer().PriceAfter(0));
  for (auto& part : {roomForUndo, trnDiceOptionParent, noInternetParent}) part->Hide();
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
  // The instance may be gone by the time this is disabled, so it is checked here.
  if (auto internet = InternetReachability::Instance())
    internet->onChange -= Handler(this, &PowerUpHolder::CheckForInternet);
}

void PowerUpHolder::CheckForInternet(bool available) {
  if (available) DisablePowerupNoInternet();
}

void PowerUpHolder::OnClickHelp() {
  ScreenFlow::Instance()->ShowScreen(EGameScreens::POWERUP_INFO);
}

bool PowerUpHolder::IsAway() const {
  Board& board = TheBoard();
  // The players are checked first, because Own needs a seat to look at and OnFrame asks on every
  // frame.
  return TheMatch().IsOnline() && !board.player.empty() && board.Own().data.isBot;
}

bool PowerUpHolder::CanBeUsed() const {
  auto ludo = LudoController::Instance();
  // One purchase at a time: neither while a choice waits for its roll nor while an answer is
  // outstanding, and not once the uses have run out of prices.
  if (IsOn() || asked >= 0 || !Offer().PriceAfter(powerupUseCount)) return false;
  if (!ludo->Machine().Is(LudoStateType::DiceInputState) || !ludo->IsRealPlayer(TheBoard().CurrTurn()))
    return false;
  if (!ludo->IsOnline()) return true;
  // The die has been tapped already, or the roll before may still change.
  bool isLate = !BoardController::Instance()->HolderInTurn().dice->IsTouchable();
  // Online there must also be drawn results to choose from, and no undo may be pending.
  return !TheBoard().powerupDice.empty() && !isLate && !UndoHolder::Instance()->IsAsking();
}

void PowerUpHolder::OnFrame() {
  bool can = CanBeUsed(), isAway = IsAway();
  // Whom the server plays for is told so.
  btnPowerUp->SetUsable(can || isAway);
  btnHelp->Object().SetShown(price->IsShown() && !isAway);
  if (!can && trnDiceOptionParent->IsShown()) ResetPowerupInfo(false);
  // The roll has used it up.
  if (IsOn() && !LudoController::Instance()->Machine().Is(LudoStateType::DiceInputState)) chosen = -1;
}

void PowerUpHolder::UpdateOnSync(int uses) {
  Object().SetShown(Offer().PriceAfter(0) && !LudoController::Instance()->isPlayerWatching);
  roomForUndo->SetShown(UndoHolder::Instance()->Object().IsShown());
  // The server's count replaces the local one, and with it price and remaining uses. A choice
  // still waiting for its roll is dropped.
  powerupUseCount = uses;
  chosen = -1;
  UpdateGemsText();
}

int PowerUpHolder::Price() const {
  return Offer().PriceAfter(powerupUseCount).value_or(0);
}

void PowerUpHolder::UpdateGemsText() {
  price->SetShown(Offer().PriceAfter(powerupUseCount).has_value());
  txtPowerUpValue->Set(std::to_string(Price()));
  txtPowerUpCount->Set(std::to_string(std::max(0, Offer().maxcount - powerupUseCount)));
}

void PowerUpHolder::OnclickDicePowerUp() {
  bool isConnected = InternetReachability::Instance()->IsOnline();
  if (!isConnected || IsAway()) {
    ResetPowerupInfo(false);
    noInternetParent->Show();
    noInternet->SetShown(!isConnected);
    autoPlay->SetShown(isConnected);
    // A further tap starts the three seconds anew instead of letting the earlier call hide the
    // note too soon.
    CancelCalls(&PowerUpHolder::DisablePowerupNoInternet);
    return CallLater(kNoteStays, &PowerUpHolder::DisablePowerupNoInternet);
  }
  if (trnDiceOptionParent->IsShown()) return ResetPowerupInfo(false);
  // Opening the options costs nothing yet; the gems are booked when the answer has come.
  if (CanPayAtTable({.gems = Price()})) ResetPowerupInfo(true);
}

bool PowerUpHolder::CloseOptions() {
  bool wereOpen = trnDiceOptionParent->IsShown();
  ResetPowerupInfo(false);
  return wereOpen;
}

void PowerUpHolder::ResetPowerupInfo(bool open) {
  trnDiceOptionParent->SetShown(open);
  if (!open) return;
  ShowPromised();
  trnDiceOptionParent->SetScale(0);
  // The second tap on the button chooses and pays for none.
  auto choice = options.front()->Object().GetAbove<Fader>();
  choice->touchable = false;
  ScaleTo(*trnDiceOptionParent, 1, kOpens).With(Ease::OutBack).OnDone([choice] { choice->touchable = true; });
}

// Of each option's faces the one that it would give. Offline any of them may come.
void PowerUpHolder::ShowPromised() {
  constexpr float kPale = 0.3f;
  auto& promised = TheBoard().powerupDice;
  // With no promised results the loop doesn't run, and the faces keep the opacity they had.
  for (size_t i = 0; i < std::min(options.size(), promised.size()); ++i) {
    auto faces = options[i]->Object().FindBelow("faces")->AllBelow<Image>();
    for (size_t face = 0; face < faces.size(); ++face)
      faces[face]->SetOpacity(kPowerUps[i][face] == promised[i] ? 1 : kPale);
  }
}

void PowerUpHolder::DisablePowerupNoInternet() {
  CancelCalls(&PowerUpHolder::DisablePowerupNoInternet);
  noInternetParent->Hide();
}

void PowerUpHolder::OnClickDiceOption(int option) {
  // Asked again here, as the turn may have moved on since the options opened.
  if (!CanBeUsed()) return;
  // Set before the wish goes out: it blocks a second purchase, and the callback takes the option
  // from it.
  asked = option;
  ResetPowerupInfo(false);
  // The die waits, or it would fall before the power-up works.
  BoardController::Instance()->HolderInTurn().dice->EnableTouch(false);
  EmitDicePowerUp wish{option, powerupUseCount, match};
  if (TheMatch().IsOnline()) {
    wish.tableId = TheMatch().roomTableId.tableId;
    UndoHolder::Instance()->ResetFillAmount();  // the last roll stands
  }
  SocketController::Emit(ESocketCallType::DicePowerUp, wish,
                         SocketCallback(this, &PowerUpHolder::DicePowerUpCallback), kPatience);
}

void PowerUpHolder::DicePowerUpCallback(const std::string& answer) {
  // Taking the option out also clears it, so a further answer finds -1 and books nothing twice.
  int option = std::exchange(asked, -1);
  if (option < 0) return;
  bool isOnline = TheMatch().IsOnline();
  Board& board = TheBoard();
  DiceHolder& dice = *BoardController::Instance()->HolderOf(board.SelfId).dice;
  // Online the turn may be over by now.
  if (board.IsOwnTurn() && LudoController::Instance()->Machine().Is(LudoStateType::DiceInputState))
    dice.EnableTouch(true);
  // Without an answer it may be paid all the same. Online the server knows; offline the next tap brings it.
  if (FromJson<EmitDicePowerUpCallBack>(answer).status != SocketStatus::Done)
    return isOnline ? OnlineGenericEventReceiver::Instance()->DoGameSync() : void();
  // Booked before the count goes up, since Price depends on it and would otherwise give the price
  // of the next use.
  Of<Purse>().Book({.gems = -Price()});
  ++powerupUseCount;
  UpdateGemsText();
  chosen = option;
  dice.ShowDiceVFX();
  // Offline the own seat's state machine has to be told of the option; online the server has
  // already drawn the result.
  if (!isOnline) board.Own().fsm.Boost(option, board.position.held.count);
}
