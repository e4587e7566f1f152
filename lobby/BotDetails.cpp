#include "lobby/BotDetails.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/TheMatch.h"

COMPONENT(BotDetails);

// While the seats fill up there is no board yet; on it the player's own seat may be among them.
void BotDetails::OnFrame() {
  auto table = BoardController::Instance();
  std::string bots;
  auto add = [&](const PlayerJoinedData& seat) {
    if (seat.isBot) bots += fmt::format("   {} ({}, {})", seat.name, seat.botType, seat.botMovementType);
  };
  if (table && TheMatch().IsOnline()) {
    if (table->board.player.empty()) std::ranges::for_each(TheMatch().playerJoined, add);
    for (auto& player : table->board.player) add(player.data);
  }
  Text_BotDetails->Set(bots.empty() ? "" : "Played by the server:" + bots);
}
