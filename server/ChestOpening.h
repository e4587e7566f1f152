#pragma once

#include <string>

#include "chests/ChestRecords.h"
#include "server/Economy.h"

class Configuration;
class GameServer;
struct PlayerAccount;

// What is in a chest, whether it was won, bought or given: promised first, and rolled when it is opened.

// In the coins of that bet, and the bricks of a player with that bank.
GACHA::ChestContents Promise(const Configuration& configuration, const Economy::Chests::Contents& contents,
                             int64_t bet, int bankLevel);

// Gives the player what comes out, and answers it card by card. The items are those that can be won at that
// bet.
OpenChestResponse OpenChest(GameServer& server, PlayerAccount& player, const GACHA::ChestContents& promised,
                            int64_t bet, const std::string& reason, const std::string& once = {});
