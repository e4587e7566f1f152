#pragma once

#include <vector>

#include "engine/core/Singleton.h"
#include "engine/ui/Button.h"

struct CFreeReward;
struct CReward;

// One reward of the screen: the gift, or a link of the chain of videos.
class FreeRewardData : public Component {
 public:
  enum class Status { Open, Waits, Collected, Locked };
  void ResetPanel(const CReward& reward, Status status);
  void SetIndex(int index);  // of a link, from 1
  void ShowTime(int64_t milliseconds);
  Event<>& OnCollect() { return btnCollect->onClick; }
  void OpenChest();  // for a moment
  Vec2 Middle() const { return Img_Reward->Object().WorldPosition(); }
  TEMPLATE_FIELDS(glow, BgPanel, Img_Reward, Text_Reward, btnCollect)
  OPTIONAL_FIELDS(chain, IndexPanel, Text_Index, CollectTickMarkObj, lock, TimerImage, collectedText, chest)

 private:
  void CloseChest() { chest->SetArt("chests/gift"); }
  Ref<Shade> chain;  // to the link before
  Ref<SceneObject> glow, CollectTickMarkObj, lock, TimerImage;
  Ref<Image> BgPanel, IndexPanel, Img_Reward, chest;
  Ref<::Text> Text_Reward, Text_Index, collectedText;
  Ref<Button> btnCollect;
};

// A gift every few hours, and each day a chain of videos with a reward each.
class FreeRewardsScreen : public Singleton<FreeRewardsScreen> {
 public:
  // What the server knows them by.
  static constexpr const char *kGift = "freeReward", *kVideo = "watchReward";

  // Shows what the server has told.
  void checkforCollectedRewards();
  // It was granted, as the server has just told: flies from its place, if that is shown.
  static void CollectReward(const CFreeReward& claim);
  TEMPLATE_FIELDS(panel, gift, Panels_VideoRewards, explanation, rewardTimerObj, VideoRewardTime)

 private:
  void OnInstance() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnPause(bool paused) override;
  void Count();
  void ShowTimes();
  void Fetch();
  void CollectGift();
  void BtnAct_Collect();
  void Watch();

  std::string panel;  // the template of a link
  Ref<FreeRewardData> gift;
  Ref<SceneObject> Panels_VideoRewards, explanation, rewardTimerObj;
  Ref<::Text> VideoRewardTime;
  std::vector<Ref<FreeRewardData>> links;
  bool wasGiftReady = false, wasVideoReady = false;
};
