#pragma once

#include "engine/ui/Button.h"

// The end of a match, or of the player's own part in it: who has come in at which place.
class OfflineResultScreen : public Component {
 public:
  // Somebody else has finished meanwhile.
  void UpdateData();
  TEMPLATE_FIELDS(fireworkEffects, trophy, rows, resultTitle, Menu_Btn, WatchGameBtn, btnNextGame, row)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnClickMenu();
  void WatchGame();
  // The menu goes on where a match of the same kind begins.
  void NextGame();

  Ref<SceneObject> fireworkEffects, trophy, rows;
  Ref<::Text> resultTitle;
  Ref<Button> Menu_Btn, WatchGameBtn, btnNextGame;
  std::string row;  // the template of one seat
};
