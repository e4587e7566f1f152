#include "tutorial/FtueController.h"

#include "match/setup/MatchOrder.h"
#include "net/PlayerProfile.h"

void FtueController::Begin() {
  PlayerJoinedData own, guest;
  own._userId = ThePlayer().UserId();
  own.name = ThePlayer().Name;
  own.color = EColor::RED;
  guest.name = "Guest";
  guest.color = EColor::YELLOW;
  guest.isBot = true;
  MatchOrder{.type = EGameType::COMPUTER, .seats = {own, guest}, .isTutorial = true}.Begin();
}
