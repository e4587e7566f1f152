#pragma once

#include "app/config/LobbiesConfig.h"
#include "match/rules/GameTypes.h"

class Image;
class Text;

// The bet lobbies that the player may use now. The higher their bank has grown, the dearer the public ones,
// and the more private ones there are.
struct LobbieConfigManager {
  // Until the bank is known, as for one of level 1.
  static ClassicLobbies CurrentLobbies();

  // The rules with which the public lobby opens, and its places for any rules. The cheapest classic ones are
  // closed to players with many coins.
  static EModeType FirstMode();
  static std::vector<LobbiesModelData> Places(EModeType mode);
  // The place that it shows first: home promises what is won there.
  static std::optional<LobbiesModelData> FirstPlace();
};

// Of those that are open the dearest one that costs no more than a quarter of the coins, or else the first.
int FavorableLobby(const std::vector<LobbiesModelData>& lobbies, int64_t coins);

// How the place of a lobby looks, and its name in the player's language.
void ShowPlace(const LobbiesModelData& lobby, Image& picture, Text& name);
// What a match there costs, reddish for whoever can't pay it.
void ShowBet(const LobbiesModelData& lobby, Text& amount);
