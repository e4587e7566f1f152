#pragma once

#include "app/config/RewardsConfig.h"

// What a turn of the wheel costs: nothing every few hours, else a video.
enum class TypeOfSpins { NONE, FREE, RV };
ENUM_NAMES(TypeOfSpins, NONE, FREE, RV)

// Body of POST "/user/spin_wheel".
struct CSpinWheelData {
  int spinType = 0;   // a TypeOfSpins
  std::string video;  // a number of its own: asked for twice, it turns the wheel once
  RECORD(spinType, video)
};

struct SpinData {
  int index = 0;         // where the wheel stops, in the prizes of the player's bank level
  int64_t lastSpin = 0;  // the last free one, in the server's milliseconds
  int swCapAds = 0;      // turns for videos that are left today
  RValues reward;
  int64_t remSpinTime = 0;     // milliseconds until the next free one
  bool discardEnergy = false;  // the player's energy was full
  RECORD(index, lastSpin, swCapAds, reward, remSpinTime, discardEnergy)
};
