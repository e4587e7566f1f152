#pragma once

#include <string>

#include "app/GameConfig.h"
#include "engine/core/Singleton.h"
#include "net/RestAPI.h"

// Brings the game configuration: the copy built into the app, the cached one in its place, and what the
// configuration server lays over it when its version differs. Whatever happens, the load ends.
class ConfigLoader : public WholeRun<ConfigLoader> {
 public:
  GameConfig& gameConfig = Of<GameConfig>();
  Event<> onConfig;  // it was loaded, or the server has answered
  bool IsDownloaded = false;
  bool isServerConfigFetched = false;

  void startLoadConfigFile();
  void LoadOnlineConfig();
  void DeleteConfig();
  std::string currVersionStr() const;  // one digit after the point
  int GetPlatfromCode() const { return 2; }

 private:
  void OnInstance() override;
  void OnStart() override;
  void Load();
  Routine AskServer();
  void ParseVersion();
  void OnConfig(const CRestResponse& reply);
  void OnNoConfig(const CRestErrorResponse& reply);
  std::string CacheFile() const;

  float CurrentVersion = 1;
};
