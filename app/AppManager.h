#pragma once

#include <string>
#include <vector>

#include "app/Currencies.h"
#include "app/Singleton.h"
#include "net/ServerTypes.h"

class CBestHttpNetworkManager;
struct GameConfig;
class Image;
struct PlayerProfile;
class SplashScreenController;

// Starts the app (see AppStart.cpp) and holds what truly belongs to all. Each room keeps its own state: see
// OfPlayer.h.
class AppManager : public WholeRun<AppManager> {
 public:
  // Services.
  Ref<CBestHttpNetworkManager> m_BestHttpNetworkManager;
  Ref<SplashScreenController> m_SplashScreenController;
  const GameConfig& GameConfigRef() const;  // TheConfig()
  PlayerProfile* playerProfile = nullptr;   // ThePlayer()

  int numberofgames = 0;  // matches on the server

  // Start-up.
  bool isAppLoaded = false, isServerConfigFetched = false, isSetServerCalled = false;
  bool activeCheat = false;

  // Every match on the server counts, for the offers that come after some.
  void SetOnlineGames(int count);
  void SetServerType(ServerType type);
  ServerType SavedServerType() const;
  // Everything that depends on the chosen server.
  void SetGameValueAsPerConfig();
  // Asks for the city map once; the asset downloads wait for it and for the configuration.
  void OnSetServer();
  // Art that isn't part of the app comes from where the configuration says.
  void SetABRunTimePath();
  // Asks for the ads that are missing, at the start and whenever the connection is back.
  void InitAdController();
  void startNormalFlow();

  // The picture of a player, by what their record says of it; and that of the player at this device.
  void GetProfileImageByPImg(const std::string& pImg, Image& image);
  void SetPlayerProfilePic(Image& image);

  void InitGenericEconomyHeader(SceneObject& parent);
  void ToggleGenericEconomyHeader(bool shown);
  // For developers: a request that failed.
  void ShowErrorToast(int status);

 private:
  void OnInstance() override;
  void OnStart() override;
  Routine GameSartup();
  Routine ShowBanner();
  void InitGame();
};
