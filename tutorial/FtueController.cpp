/*
 * Seats the player as red against a computer player as yellow, marks the order as a tutorial and
 * begins the match straight away.
 */
#include "tutorial/FtueController.h"

#include "app/LocalizationManager.h"
#include "match/setup/MatchOrder.h"
#include "net/PlayerProfile.h"

void FtueController::Begin() {
  PlayerJoinedData own, computer;
  own._userId = ThePlayer().UserId();
  own.name = ThePlayer().Name;
  own.color = EColor::RED;
  computer.name = LocalizationManager::Instance()->GetTerm("home.computer");
  computer.color = EColor::YELLOW;
  computer.isBot = true;
  MatchOrder{.type = EGameType::COMPUTER, .seats = {own, computer}, .isTutorial = true}.Begin();
}
