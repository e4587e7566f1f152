/*
 * Lays the practice pages over the ordinary roll and move states: Enter runs the usual state first
 * and then turns a page, and Exit hides it. The page that FtueScreenFlow is on is the only memory
 * of how far the lesson has come; it decides the next roll and which token may be tapped. The
 * switch of turns is replaced altogether by a staged board.
 */
#include "match/states/FtueStates.h"

#include "match/states/FtueScreenFlow.h"

namespace {

using enum EFtueIngameScreen;

FtueScreenFlow& Pages() {
  return *FtueScreenFlow::Instance();
}

// What is rolled on which page.
constexpr std::pair<EFtueIngameScreen, int> kRolls[] = {
    {DiceRollFtue1, 6},  {DiceRollFtue2, 2},  {DiceInput3Ftue, 3},
    {DiceInput4Ftue, 6}, {DiceInput5Ftue, 1}, {DiceInput6Ftue, 1},
};

}  // namespace

void FtueDiceInputState::Enter(const std::any& data) {
  DiceInputState::Enter(data);
  Pages().ShowNextScreen(Table().HolderInTurn().dice->Object(), true);
}

void FtueDiceInputState::Exit() {
  Pages().Hide();
  DiceInputState::Exit();
}

int FtueDiceRollState::GetDiceNum() {
  // On DiceInput3Ftue this gives 3, for example; a page without an entry rolls as in any other
  // match.
  for (auto [page, value] : kRolls)
    if (page == Pages().CurrentScreen()) return value;
  return DiceRollState::GetDiceNum();
}

void FtueTokenInputState::Enter(const std::any& data) {
  // The usual state switches the touch on, so it has to run before the second token is taken out
  // again below.
  TokenInputState::Enter(data);
  int8_t seat = TheBoard().position.turn, first = TheBoard().position.LegalMoves()[0].token;
  SceneObject& token = Tokens().Holder({seat, first}).Object();
  // The picker was closed without a choice.
  if (Pages().CurrentScreen() == TokenAccumalationFtue)
    Pages().ShowPrevScreen(token);
  else
    Pages().ShowNextScreen(token);
  // The other one is for later.
  if (Pages().CurrentScreen() == TokenTapFtue) Tokens().Holder({seat, int8_t(first + 1)}).ToggleTouch(false);
}

void FtueTokenInputState::Exit() {
  Pages().Hide();
  TokenInputState::Exit();
}

void FtueTokenDiceAccuInputState::Enter(const std::any& values) {
  int first = std::any_cast<std::vector<int>>(values).front();
  TokenDiceAccumulationInputState::Enter(std::vector{first});
  // The picker must have been filled by the line above, or there is no child such as "value-6" to
  // point at.
  Pages().ShowNextScreen(*Table().picker->Object().FindBelow(fmt::format("value-{}", first)));
}

void FtueTokenDiceAccuInputState::Exit() {
  Pages().Hide();
}

void FtueSwitchTurnState::Enter(const std::any&) {
  Ludo().Run(GoOnLater());
}

Routine FtueSwitchTurnState::GoOnLater() {
  co_await Pages().CoverTable(&FtueSwitchTurnState::StageBoard);
  Fire(LudoEvent::OnSwitchedTurn);
}

// A three catches the opponent's last token, a six then brings the catcher home, and two ones the other.
void FtueSwitchTurnState::StageBoard() {
  using Track::kHome;
  Board& board = TheBoard();
  board.position.seats[0].tokens = {kHome - 9, kHome - 2, kHome, kHome};
  board.position.seats[1].tokens = {kHome - 32, kHome, kHome, kHome};
  // The turn itself isn't touched, so the seat that was in turn rolls on.
  board.next = Next::Roll;
  board.newTurn = true;
  Tokens().ShowPosition();
}
