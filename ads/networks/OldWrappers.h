#pragma once

#include <memory>
#include <string>

#include "engine/core/Singleton.h"

class NetworkAd;
struct CAdsData;

// How the game addressed the two ad networks before there was AdController. They still hear of the chosen
// server and are asked for a video when the player comes back after long, but nothing of theirs is shown.
class Ads_AdmobManager : public WholeRun<Ads_AdmobManager> {
 public:
  void setAdsKeys(const CAdsData& ids);
  void RequestAndLoadRewardedAd() const;  // loads nothing

 private:
  std::string RewardAdUnitId;
};

class Ads_UnityManager : public WholeRun<Ads_UnityManager> {
 public:
  void LoadRewardedAd();  // one, which it keeps
  std::string gameIdUnity;

 private:
  std::shared_ptr<NetworkAd> rewardedVideo;
};
