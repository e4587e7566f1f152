#pragma once

#include "engine/ui/Button.h"
#include "match_ui/ResultStage.h"

// The end of a match on this device, or of the player's own part in it.
class OfflineResultScreen : public Component {
 public:
  TEMPLATE_FIELDS(stage, Menu_Btn, WatchGameBtn, btnNextGame, Share_Btn)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void CountWin();
  void ShowButtons();
  void OnClickMenu();
  void WatchGame();
  // The menu goes on where a match of the same kind begins.
  void NextGame();

  Ref<ResultStage> stage;
  Ref<Button> Menu_Btn, WatchGameBtn, btnNextGame, Share_Btn;
};
