#pragma once

#include <string>
#include <vector>

#include "app/GameConfig.h"
#include "server/Database.h"

// The game's configuration as the server sends it: the built-in document, with the notices that were switched
// on.
class Configuration {
 public:
  Configuration(Database& database, const std::string& file);

  // The server's own prices and rewards.
  const GameConfig& Values() const { return values; }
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
};
