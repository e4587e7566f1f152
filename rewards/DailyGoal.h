#pragma once

#include "engine/ui/Button.h"
#include "rewards/DailyGoalsData.h"

// What it asks for, as a picture on its tile and in words.
void ShowKind(const Goal& goal, Image& tile, Image& icon, Text& name);

// One of the day's goals: how far it is, what it brings, and the way to it.
class DailyGoal : public Component {
 public:
  // Another goal than before turns up with a swing.
  void Init(const Goal& goal, int place);
  // Until it is initialised again.
  void Wait();

  Ref<Image> RewardIcon;
  Ref<SceneObject> starIcon;
  TEMPLATE_FIELDS(face, reached, GoalPanel, GoalIcon, HeaderText, goalSlider, fullSlider, dailyGoalFilltext,
                  StarValueText, RewardIcon, dailyGoalRewardValuetext, dailyGoalCollectButton,
                  dailyGoalProceedButton, resetGoalBtn, starIcon, claimed, waiting)

 private:
  void OnCreate() override;
  void OnDisable() override;
  void Show();
  Routine TurnOver();
  void ActivateButtons();
  void OnCollect();
  void CollectReward();

  Goal shown;
  int place = 0;
  Ref<SceneObject> face, reached, fullSlider, claimed, waiting;
  Ref<Image> GoalPanel, GoalIcon, goalSlider;
  Ref<::Text> HeaderText, dailyGoalFilltext, StarValueText, dailyGoalRewardValuetext;
  Ref<Button> dailyGoalCollectButton, dailyGoalProceedButton, resetGoalBtn;
};
