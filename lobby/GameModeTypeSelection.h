#pragma once

#include "engine/core/Singleton.h"
#include "engine/ui/Button.h"

// Stands between the menu's online buttons and the lobby: whoever still sits at a table is asked about that
// one first. While the live connection is on its way back, the buttons wait with the player.
class GameModeTypeSelection : public Singleton<GameModeTypeSelection> {
 public:
  // The lobby opens in a moment.
  bool IsAsking() const { return isAsking; }

  TEMPLATE_FIELDS(btnOnline2P, btnOnline4P, loader, loader4P)

 private:
  void OnEnable() override;
  void OnDisable() override;
  void OnClickOnlineMode();
  Routine WaitForSocket();
  void SetLoading(bool to);
  void OnChecked(bool isFree);
  void OpenLobby();

  Ref<Button> btnOnline2P, btnOnline4P;
  Ref<SceneObject> loader, loader4P;
  Routine waiting;
  bool isAsking = false;
};
