/*
 * Takes a roll from the waiting dice to the decision on what follows. DiceInputState arms the dice
 * of the seat in turn, DiceRollState settles the value and its consequence, and
 * DiceRollFinishState shows them and fires the next event. The states share board.rolled and
 * board.next, which are fixed before the dice begins to tumble.
 */
#include "match/states/RollStates.h"

#include "app/GameConfig.h"
#include "app/ScreenFlow.h"
#include "base/Random.h"
#include "match/board/BoardSound.h"
#include "match/online/BotInteraction.h"
#include "match/online/OnlineGenericEventReceiver.h"
#include "match/online/UndoHolder.h"

void DiceInputState::Enter(const std::any&) {
  Board& board = TheBoard();
  int turn = board.CurrTurn();
  // Whoever left while something else was shown is noticed here.
  if (board.SeatOf(board.InTurn()).status == EPlayerState::LEFT) return Fire(LudoEvent::OnCurTurnPlayerLeft);

  board.InTurn().fsm.BeforeRoll(board.position.held.count);
  for (auto& player : board.player) {
    PlayerHolder& holder = Table().HolderOf(player.id);
    // One dice is enabled, that of the seat in turn, and it takes touches only if IsRealPlayer
    // holds for that seat too.
    bool isTurn = player.id == turn;
    holder.dice->EnableDice(isTurn);
    holder.dice->EnableTouch(isTurn && Ludo().IsRealPlayer(turn));
  }
  Ludo().StartTurnClock();
  ActivateIndicator();
  if (Ludo().IsRealPlayer(turn)) CloseChats();
  if (!Ludo().IsOnline() && board.InTurn().data.isBot) Ludo().Get<AIManager>()->DiceClick();
}

void DiceInputState::ActivateIndicator() {
  Table().UpdateTurnIndicator();
  // The flag is read and cleared in one step, so a further roll in the same turn brings no second
  // sound and no second OnNewTurn.
  if (!std::exchange(TheBoard().newTurn, false)) return;
  bool isOurs = Ludo().IsRealPlayer(TheBoard().CurrTurn());
  if (Ludo().IsOnline()) UndoHolder::Instance()->OnNewTurn(isOurs);
  if (!isOurs) return;
  BoardSound(EGameSfx::TURN_CHANGE);
  Vibrate();
}

// What is written at the table, or to a friend, lies over the own die.
void DiceInputState::CloseChats() {
  auto flow = ScreenFlow::Instance();
  if (flow->IsOn(EGameScreens::GROUP_CHAT)) flow->ShowPrevScreen();
  if (auto letters = flow->Find(EPopup::PERSONALCHAT)) letters->PopupClose();
}

void DiceInputState::Exit() {
  // Once the roll is under way, another tap must not reach the dice.
  Table().HolderInTurn().dice->EnableTouch(false);
}

void DiceRollState::Enter(const std::any& data) {
  BoardSound(EGameSfx::DICE_ROLL);
  Table().HolderInTurn().ResetTimer();
  Tokens().DisableTouch();
  Board& board = TheBoard();
  // The pointer form of any_cast gives null if the data is no ServerRoll, and the value is then
  // drawn here.
  auto server = std::any_cast<ServerRoll>(&data);
  // A face outside 1 to 6 never reaches the board: a sync is asked for, and the dice doesn't
  // tumble.
  if (server && (server->value < 1 || server->value > 6))
    return OnlineGenericEventReceiver::Instance()->DoGameSync();
  board.rolled = server ? server->value : GetDiceNum();
  board.next = server && server->instead ? RollAgainInstead(board.position, board.rolled)
                                         : Roll(board.position, board.rolled);
  Ludo().Run(Tumble(board.rolled));
}

Routine DiceRollState::Tumble(int value) {
  // The result is announced only after the tumble, so nobody sees the consequence before the face.
  co_await Table().HolderInTurn().dice->Roll(value);
  Fire(LudoEvent::OnDiceRolled);
}

int DiceRollState::GetDiceNum() {
  Board& board = TheBoard();
  // The draw also takes a value kept by the seat of preTurn, which must be a valid index: a
  // negative one would turn into a huge size_t.
  int before = board.player[size_t(board.preTurn)].fsm.localLastChildFaceValue;
  return board.InTurn().fsm.Roll(TheConfig().dicefsm, board.dice, before, Of<Random>());
}

void DiceRollFinishState::Enter(const std::any&) {
  Board& board = TheBoard();
  DiceHolder& dice = *Table().HolderInTurn().dice;
  dice.ShowAccumulation(board.position.held);
  // Void is asked first, so a six that voids the roll shows the void mark and not the effect of a
  // six.
  if (board.next == Next::Void) {
    dice.ShowVoid();
    BotInteraction::Instance()->SendMessageType(board.InTurn(), EBotInteractionMessageType::Triple6);
  } else if (board.rolled == 6) {
    dice.ShowDiceVFX();
    BotInteraction::Instance()->ReactToSix(board.InTurn());
  }
  if (board.rolled == 6 && Ludo().IsOnline() && board.IsOwnTurn()) Vibrate();
  if (Ludo().IsOnline() && board.IsOwnTurn() && Ludo().IsRealPlayer(board.CurrTurn()))
    UndoHolder::Instance()->SetUndoState();
  // Another roll comes first, then the search for a move. What is left is Void, with an event of
  // its own for online and offline play.
  if (board.next == Next::Roll) return Fire(LudoEvent::OnRolled6);
  if (board.next != Next::Void) return Fire(LudoEvent::FindValidTokenMovesAfterRoll);
  Fire(Ludo().IsOnline() ? LudoEvent::OnRolled3Consecutive6InOnline
                         : LudoEvent::OnRolled3Consecutive6InOffline);
}
