#pragma once

#include "app/ChatPayloads.h"
#include "app/GenericEconomyHeaderController.h"
#include "engine/ui/Button.h"
#include "match_ui/Rematch.h"
#include "match_ui/ResultStage.h"

// The end of an online match, or of the player's own part in it: who has come in where, the prizes that fly
// to the counters, a new level, and all ways to go on.
class OnlineResultScreen : public Component {
 public:
  // Also by the device's own back key.
  void OnClickBack();
  TEMPLATE_FIELDS(header, stage, btnNextGame, WatchGameBtn, Menu_Btn, Share_Btn, btnBuild, Panel_Shield,
                  shieldDiscard_Hud)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void UpdateData();
  Routine HandOut();
  void TellOfFullBank();
  void HideFullBank() { shieldDiscard_Hud->Hide(); }
  void CheckForLevelUp();
  void TellOfChest();

  void ShowButtons();
  void SetOtherButtonsIntractable(bool isWaiting);
  void ShowResultChatResponse(InGameChatResponse chat);
  void ShowWish(const std::string& who, const std::string& term);

  void NextGameHandlerNew();
  void WatchGame();
  void OnBuildClicked();
  void OnShare();
  void LeaveTable();
  void GoToMenu();

  Ref<GenericEconomyHeaderController> header;
  Ref<ResultStage> stage;
  Ref<Rematch> rematch;
  Ref<Button> btnNextGame, WatchGameBtn, Menu_Btn, Share_Btn, btnBuild;
  Ref<SceneObject> Panel_Shield, shieldDiscard_Hud;  // the bank's, and that there is no room for more
  bool isLeaving = false;
};
