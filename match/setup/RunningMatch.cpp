/*
 * Sorts the server's answer about the player's table into a match to go back to, a result still to
 * be told, or neither. Both flags are cleared first, so an early return means neither.
 */
#include "match/setup/RunningMatch.h"

#include "app/OfPlayer.h"
#include "match/LevelUpScreen.h"
#include "match/setup/PrivateRoom.h"
#include "match/setup/ServerMatch.h"
#include "match/setup/WayBack.h"
#include "menu/LastMatch.h"

namespace {

void KeepResult(const PlayerJoinedData& own) {
  TheLastMatch().lastGamestatus = LastGamestatus(own.winIndex);
  if (own.levelUp) LevelUpScreen::Take(own.level, own.levelUpReward.value_or(levelUpReward()), true);
}

}  // namespace

void RunningMatch::Take(const CheckResumeGame& answer) {
  roomTableId = answer;
  isRunningGame = isLastGame = false;
  const RoomTableId& table = roomTableId.data;
  const PlayerJoinedData* own = OwnSeat(table.players);
  if (table.tableId.empty() || !own) return;
  for (auto& seat : table.players)
    if (seat._userId == table._owner) OfPlayer<PrivateRoom>().PWFOwnerData = seat;

  using enum ELUDO_GAME_STATUS;
  // A table that still runs is over for the player once their winIndex is 0 or more, though others
  // play on.
  bool isOver = table.gameStatus == COMPLETED ||
                (table.gameStatus == RUNNING && table.players.size() > 1 && own->winIndex >= 0);
  if (!isOver) {
    isRunningGame = WayBack::IsOpen(table);
    return;
  }
  auto& hasSeenResult = TheLastMatch().hasSeenResult;
  // For a table that still runs only told is set, and it keeps a repeated answer from taking the
  // same level-up twice.
  if (hasSeenResult || told == table.tableId) return;
  told = table.tableId;
  KeepResult(*own);
  // Who has won nothing needn't hear of it, unless they came last.
  bool isLast = own->winIndex == int(table.players.size()) - 1;
  // Of four players, winIndex 3 is the last and is told; winIndex 2 without bricks is told only
  // while the table still runs.
  isLastGame = table.gameStatus == RUNNING || isLast || own->wonBricks > 0;
  if (table.gameStatus == COMPLETED) hasSeenResult = true;
}
