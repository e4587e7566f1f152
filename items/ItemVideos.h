#pragma once

#include "app/ChestRewards.h"
#include "app/OpenClaims.h"
#include "app/PreferenceKeys.h"

// A video that was watched for an item.
struct ItemVideo {
  static constexpr const char* preference = kOpenItemVideos;
  EquipmentItemType kind = EquipmentItemType::AVATAR;
  int id = 0;
  int watched = 0;     // those before it: the server counts each once
  std::string userId;  // whose it is
  RECORD(kind, id, watched, userId)
};
using ItemVideos = OpenClaims<ItemVideo>;
