#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"

struct CReward {
  int type = 0;  // a GACHA::CurrencyType
  int value = 0;
  bool discard = false;  // energy beyond the player's limit, which the server dropped
  RECORD(type, value, discard)
};

struct FreeReward {
  bool collect = false;
  int64_t tz = 0;
  CReward reward;
  int64_t remainTime = 0;  // milliseconds; 0: ready
  RECORD(collect, tz, reward, remainTime)
};

// One link of the chain of rewards for watched videos.
struct WatchReward {
  int index = 0;
  bool collect = false;  // already claimed
  CReward reward;
  RECORD(index, collect, reward)
};

struct VideoReward {
  FreeReward freeReward;
  int64_t watchTz = 0;  // when the last video was rewarded
  std::vector<WatchReward> watchReward;
  int64_t watchTimeRem = 0;  // milliseconds until the next video
  std::string day;           // of the chain, which begins anew each day
  RECORD(freeReward, watchTz, watchReward, watchTimeRem, day)
};

struct FreeRewards_Data {
  struct RewardsConfig {
    int watchAds = 0;
    int freeAds = 0;
    RECORD(watchAds, freeAds)
  };
  VideoReward videoReward;
  RewardsConfig config;
  RECORD(videoReward, config)
};

struct FreeRewards {
  FreeRewards_Data data;
  RECORD(data)
};

// Body of POST "/user/claim_video_rewards".
struct CFreeReward {
  std::string type;  // "freeReward" or "watchReward"
  int index = 0;     // the link, from 0; -1 for the free reward
  std::string day;   // of the chain that the player saw
  RECORD(type, index, day)
};

// Answers "/user/free_reward_popup".
struct FreeRewardInfoData {
  std::optional<int> data;  // coins; none when nothing is due
  RECORD(data)
};
