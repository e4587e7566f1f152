#pragma once

#include "engine/core/Singleton.h"
#include "engine/ui/Button.h"
#include "menu/FeatureButton.h"

// What stands around the city's map: what the player has, how far their stars are from the next milestone,
// what they can build, and the ways to everything that belongs to the city. It follows what is known of the
// player by itself.
class MapUIScreen : public Singleton<MapUIScreen> {
 public:
  // Asks for what the city's stars have brought, and shows how far they are.
  void RefreshStarmilestone();

  // Points to the way to the other cities for a moment.
  void ShowMapButtonTooltipWithDelay();
  void ShowMapButtonTooltip();
  void HideMapButtonTooltip();

  // All but the star milestones, while the player is to look at something else.
  void EnableMapUIButtons(bool usable);

  TEMPLATE_FIELDS(btn_VeritcalBar, btn_DownArrow, btn_UpArrow, btn_Home, btn_RaidLog, btn_Build,
                  btn_StarMilestone, btn_Map, btn_Leaderboard, btn_Shield, btn_Settings, btn_DailyGoal,
                  closedBar, barObj, mapButtonTooltip, shineEffectObj, buildNotification,
                  MilestoneNotification, barNotification, buildNotificationText, buildText,
                  MilestoneNotificationText, barNotificationText, StarMilestoneStarText, StarMilestoneSlider,
                  starMilestoneAnim)

 private:
  void OnInstance() override;
  void OnEnable() override;
  void OnDisable() override;
  void ShowNews();
  void ShowBuildings();
  bool IsBankNext() const;
  void ShowStars();

  void OnLeaderboardClicked();
  void OnHomeClicked();
  void OnRaidLogClicked();
  void OnBuildClicked();
  void OnMapClicked();
  void OnSettingsClicked();
  void OnClick_StarMilestone();

  void OpenBar();
  void CloseBar();
  void FoldBar();

  Ref<Button> btn_VeritcalBar, btn_DownArrow, btn_UpArrow, btn_Home, btn_RaidLog, btn_Build,
      btn_StarMilestone;
  Ref<FeatureButton> btn_Map, btn_Leaderboard, btn_Shield, btn_Settings, btn_DailyGoal;
  Ref<SceneObject> closedBar, barObj, mapButtonTooltip, buildNotification, MilestoneNotification;
  Ref<SceneObject> barNotification;  // what waits in the bar while it is folded
  Ref<SceneObject> shineEffectObj;   // behind the way to the raids, when there was one
  Ref<::Text> buildNotificationText, buildText, MilestoneNotificationText, barNotificationText,
      StarMilestoneStarText;
  Ref<Image> StarMilestoneSlider;
  Ref<Animator> starMilestoneAnim;
};
