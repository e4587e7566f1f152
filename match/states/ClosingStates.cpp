#include "match/states/ClosingStates.h"

#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "match/TheMatch.h"
#include "match/board/GratifyMessages.h"
#include "match/board/SeatArt.h"
#include "match/online/BotInteraction.h"
#include "match/online/MatchReports.h"

void CheckGameOverState::Enter(const std::any&) {
  Board& board = TheBoard();
  const Played& played = board.played;
  if (!played.won) return Fire(LudoEvent::ReRollRewardOnReachedHome);

  int seat = played.moved.seat, place = board.position.seats[size_t(seat)].place;
  if (place < board.position.seatCount - 1) Table().HolderOf(seat).ShowWinBadge(place);
  // Against the computer nothing is left to play for once the player is home.
  bool isComputerMatch = TheMatch().Is(EGameType::COMPUTER);
  bool isDone =
      TheBoard().IsSelf(seat) && (isComputerMatch || (Ludo().IsOnline() && !Ludo().isPlayerWatching));
  if (played.next == Next::Over || isDone) return Fire(LudoEvent::GameOver);
  // Online the server says who is next.
  if (!Ludo().IsOnline()) Fire(LudoEvent::FindValidTokenMovesAfterWin);
}

void GameOverState::Enter(const std::any&) {
  Board& board = TheBoard();
  for (auto& player : board.player) Table().HolderOf(player.id).ResetTimer();
  if (Ludo().IsOnline() && !Ludo().isPlayerWatching) MatchReports::GameOver();
  BotInteraction::Instance()->LogTotalMessageSentEvent();
  EGameType type = TheMatch().playerTap.MainGameType;
  if (type == EGameType::PASSNPLAY || Ludo().isPlayerWatching) return Fire(LudoEvent::ShowResult);
  // Against computers only the first has won.
  const Seat& own = board.OwnSeat();
  bool won = type == EGameType::COMPUTER ? own.place == 0 : board.HasWon(board.SelfId);
  GratifyMessages::Instance()->medal->SetArt(MedalOf(own, TheMatch().playerTap.SubModeType));
  GratifyMessages::Instance()->Show(
      won ? EGratifyMsg::YOU_WON : EGratifyMsg::OPPO_WON, [this] { Fire(LudoEvent::ShowResult); }, 0.5);
}

void ShowResultState::Enter(const std::any&) {
  auto flow = ScreenFlow::Instance();
  Ludo().ShowBoard();
  if (Ludo().IsOnline()) return flow->ShowScreen(EGameScreens::ONLINE_RESULT);
  Ludo().Run(ShowOfflineResult());
}

Routine ShowResultState::ShowOfflineResult() {
  // The last token's party at home is over when a banner has told who won.
  constexpr double kParty = 1.7, kAfterBanner = 0.7;
  bool hadBanner = TheMatch().Is(EGameType::COMPUTER);
  co_await Seconds(hadBanner ? kAfterBanner : kParty);
  Ludo().ShowBoard();  // something may have been opened meanwhile
  ScreenFlow::Instance()->ShowScreen(TheMatch().ISFtueMode ? EGameScreens::FTUE_RESULT
                                                           : EGameScreens::RESULT);
}
