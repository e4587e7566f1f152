#pragma once

#include <string>

#include "chests/ChestRecords.h"
#include "server/Economy.h"

class GameServer;
struct PlayerAccount;

// What is in a chest. All of them are opened here, whether won, bought or given.

// What it promises, in the bets and bricks of the moment in which the player gets it.
GACHA::ChestContents Promise(const Economy::Chests::Contents& contents, int64_t bet, int brickFactor);

// Rolls what was promised and gives it to the player. Cards are of items that can be won at that bet.
OpenChestResponse OpenChest(GameServer& server, PlayerAccount& player, const GACHA::ChestContents& promised,
                            int64_t bet, const std::string& reason);
// The card that a video reveals.
OpenChestResponse OpenMysteryCard(GameServer& server, PlayerAccount& player, int64_t bet);
