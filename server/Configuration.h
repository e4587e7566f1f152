#pragma once

#include <string>
#include <vector>

#include "app/GameConfig.h"
#include "city/MapRecords.h"
#include "items/ItemRecords.h"
#include "server/Database.h"
#include "server/Economy.h"
#include "server/Players.h"

// The game's configuration as the server sends it: the built-in document, with the notices that were switched
// on.
class Configuration {
 public:
  Configuration(Database& database, const std::string& folder);

  // The server's own prices and rewards.
  const GameConfig& Values() const { return values; }
  const Economy& Prices() const { return economy; }
  const MapData& Map() const { return *map.data; }
  // The catalogue, in its lists, and as the file has it.
  const EquipmentData& Items() const { return items; }
  const Json& ItemsAsTold() const { return itemsAsTold; }
  // The cheapest bet of a player with that bank, or one so many steps dearer. Rewards are counted in the
  // cheapest, so that they grow with the bets.
  int64_t Bet(int bankLevel, int dearer = 0) const;
  // What that reward is worth to a player with that bank.
  Balances Worth(const Economy::Reward& reward, int bankLevel) const {
    return Worth(reward, Bet(bankLevel), economy.BrickFactor(bankLevel));
  }
  // The same where the bet was fixed when it was earned.
  static Balances Worth(const Economy::Reward& reward, int64_t bet, int brickFactor);
  // The document for the game; its version changes with it.
  std::string Document() const;

  // Notices that open in every game that fetches its configuration.
  struct Notice {
    const char* name;
    POPUPORDER popup;
    const char* help;
  };
  static const std::vector<Notice>& Notices();
  bool IsOn(POPUPORDER notice) const;
  void Switch(POPUPORDER notice, bool on);
  // What the document says of it now, or none.
  std::optional<PopupData> Shown(POPUPORDER notice) const;

 private:
  Database& database;
  Json builtIn;
  GameConfig values;
  Economy economy;
  MapDataParent map;
  Json itemsAsTold;
  EquipmentData items;
};
