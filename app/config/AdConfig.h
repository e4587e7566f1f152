#pragma once

#include <optional>
#include <vector>

#include "base/Record.h"

struct AdConfigBanner {
  RecordTable DescribeRecord() const { return {}; }
};

struct AdConfigRectangle {
  bool exitrectangle = false;
  RECORD(exitrectangle)
};

// Nothing reads these two.
struct AdConfigInterstertial {
  bool exitinter = false;
  bool offlinepreinter = false;
  bool resultinter = false;
  RECORD(exitinter, offlinepreinter, resultinter)
};

struct AdConfigRewardedVideo {
  bool spinrewardvideo = false;
  RECORD(spinrewardvideo)
};

// Which networks are asked for each kind of ad, in what order, and how often.
struct AdConfig {
  std::vector<int> adPriority;
  std::vector<int> adPriority_Bannertype;   // not read
  std::vector<int> adPriority_intertype;    // not read
  std::vector<int> adPriority_rewardVtype;  // not read
  int requestExpiretime = 0;  // of an ad: minutes between two screens, but seconds while the player is away
  int admobcmp = 0;           // not read: consent is asked for in any case
  AdConfigBanner banner;
  AdConfigRectangle rect;
  AdConfigInterstertial inter;
  AdConfigRewardedVideo rewVid;
  std::optional<std::vector<int>> banner_seq;
  std::optional<std::vector<int>> interstitial_seq;
  std::optional<std::vector<int>> rv_seq;
  std::optional<std::vector<int>> rectBanner_seq;
  float banner_switch_interval = 0;
  int show_splash_banner = 0;
  int int_adtoad_delay = 0;
  float adLoadingTimeOut = 0;
  float adLoadingcheckRate = 0;
  RECORD(adPriority, adPriority_Bannertype, adPriority_intertype, adPriority_rewardVtype, requestExpiretime,
         admobcmp, banner, rect, inter, rewVid, banner_seq, interstitial_seq, rv_seq, rectBanner_seq,
         banner_switch_interval, show_splash_banner, int_adtoad_delay, adLoadingTimeOut, adLoadingcheckRate)
};

struct DeviceResolution {
  int width = 0;
  int height = 0;
  RECORD(width, height)
};

// The screens without room for a banner in a match.
struct BannerAdDeviceConfig {
  std::vector<DeviceResolution> Resolutions;
  RECORD(Resolutions)
};
