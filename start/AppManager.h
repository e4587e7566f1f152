#pragma once

#include <string>

#include "engine/core/Singleton.h"
#include "net/ServerTypes.h"

class CBestHttpNetworkManager;

// Starts the app: from its creation until the splash takes over. What belongs to all is asked for directly:
// ThePlayer(), TheConfig(). Each room keeps its own state: see OfPlayer.h.
class AppManager : public WholeRun<AppManager> {
 public:
  bool isAppLoaded = false, isSetServerCalled = false;
  Ref<CBestHttpNetworkManager> m_BestHttpNetworkManager;

  void SetServerType(ServerType type);
  ServerType SavedServerType() const;
  // Everything that depends on the chosen server.
  void SetGameValueAsPerConfig();
  // Asks for the city map once; the asset downloads wait for it and for the configuration.
  void OnSetServer();

 private:
  void OnInstance() override;
  void OnStart() override;
  void OnConfig();
  Routine GameSartup();
  Routine ShowBanner();
  // The development server has a pace of its own, which testers are shown.
  void SetGamePlayTimers();
  // Art that isn't part of the app comes from where the configuration says.
  void SetABRunTimePath();
};
