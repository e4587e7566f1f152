#pragma once

#include "app/config/StarMilestone.h"
#include "engine/ui/Button.h"

// One reward of a milestone: to come, to be collected, or collected.
class StarMilestoneRewardElement : public Component {
 public:
  void Show(int starLevel, int place, const StarMilestoneRewards& reward, bool isReached);
  bool CanBeCollected() const { return isReached && !reward.claimed; }
  TEMPLATE_FIELDS(glow, MilestoneBox, RewardImage, RewardText, CollectButton, waiting, StatusImage,
                  MilestoneAlpha)

 private:
  void OnCreate() override;
  void ShowStatus();
  void CollectReward();
  void Claim();
  void OnAnswer(const StarMilestoneRewards* granted);

  int Level = 0, Index = 0;
  StarMilestoneRewards reward;
  bool isReached = false, isAsked = false;
  Ref<SceneObject> glow, waiting, StatusImage, MilestoneAlpha;
  Ref<Image> MilestoneBox, RewardImage;
  Ref<::Text> RewardText;
  Ref<Button> CollectButton;
};

// A milestone on the road of stars, with the piece of road that leads up to it.
class MilestoneMarker : public Component {
 public:
  // `before` is the number of stars at which that piece of road begins.
  void Show(const StarMilestoneData& milestone, int before, int stars);
  bool HasRewardToCollect() const;
  TEMPLATE_FIELDS(BrickUnit, ActiveObj, NextPrizeImage, MarkerText, rewards)

 private:
  Ref<Image> BrickUnit;
  Ref<SceneObject> ActiveObj, NextPrizeImage;
  Ref<::Text> MarkerText;
  std::vector<Ref<StarMilestoneRewardElement>> rewards;
};
