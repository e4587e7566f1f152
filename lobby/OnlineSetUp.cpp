/*
 * Copies what the server says about a match into the shared app state and then opens the board.
 * SetUpStart fills in the table and resets the turn, hands the players to SetPlayerJoidData and
 * only then calls MenuController. SetPlayerJoidData can also run alone and leaves the turn as it
 * is.
 */
#include "lobby/OnlineSetUp.h"

#include <algorithm>

#include "app/AppManager.h"
#include "engine/Device.h"
#include "lobby/MenuController.h"
#include "net/PlayerProfile.h"
#include "settings/Settings.h"

const PlayerJoinedData* OwnSeat(const std::vector<PlayerJoinedData>& players) {
  auto own =
      std::ranges::find(players, AppManager::Instance()->playerProfile->UserId(), &PlayerJoinedData::_userId);
  // The pointer leads into the caller's list and is valid only as long as that list lives
  // unchanged.
  return own == players.end() ? nullptr : &*own;
}

void SetPlayerJoidData(const std::vector<PlayerJoinedData>& players) {
  auto app = AppManager::Instance();
  app->playerJoined = players;
  // Cleared first, so that a repeated call doesn't count the same bots twice.
  app->botsTypeIngame.clear();
  for (auto& player : players)
    if (player.isBot) app->botsTypeIngame.push_back(player.botType);
  app->BotsCountInGame = int(app->botsTypeIngame.size());
  auto own = OwnSeat(players);
  // For someone without a seat, the undo data and the dice type keep their former values.
  if (!own) return;
  const UndoDice& undo = own->undoDice;
  app->undoInitData = {undo.undoRemaining, undo.gemsRequired, undo.undoTime,
                       Of<Purse>().CanPay({.gems = undo.gemsRequired})};
  app->DiceLogicType = own->diceValType;
}

void SetUpStart(const StartGameData& start) {
  auto app = AppManager::Instance();
  PlayerTap& tap = *app->playerTap;
  tap.BoardType = EBoard::CLASSIC;
  tap.SubModeType = start.mode;
  tap.NoOfPlayers = int(start.players.size());
  // At least one token each: a count of 0 becomes 1.
  tap.NoOfTokens = std::max(start.pawns, 1);
  tap.TurnNo = 0;
  tap.dv = start.dv;
  tap.cnt = 0;
  tap.DiceData.clear();
  tap.PowerupDice = start.pd;
  tap.UstTimeStamp = start.uts;
  tap.currentDP = start.currentDP;
  tap.previousDP = start.previousDP;
  app->roomTableId->tableId = start.tableId;
  app->InGameChatHistory.clear();
  SetPlayerJoidData(start.players);
  MenuController::PlayClicked(start);
  // The coming result is a new one, and the server has the bet now.
  Of<Device>().Protected().Set("PlayerSeenResult", false);
  Of<Device>().Protected().Set("CoinsToDeduct", 0);
  // The amount comes from the player's own seat; without a seat nothing is taken.
  if (auto own = OwnSeat(start.players)) Of<Purse>().Take({.coins = own->coins}, "bet");
  if (Of<Settings>().vibOn) Of<Device>().Vibrate();
}
