#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "app/ChestRewards.h"
#include "base/Record.h"
#include "net/Currencies.h"

// The world of the city game. Cities, businesses and buildings have a sequence, counted from 1: that of a
// business over the whole map, that of a building within its business.

// The paths of its requests.
struct MapPaths {
  static constexpr const char* FETCH_MAP_DATA_API = "/user/meta_game/v2_info";
  static constexpr const char* FETCH_MAP_USER_DATA_API = "/user/meta_game/v2_profile_common_business";
  static constexpr const char* FETCH_SPECIAL_BUSINESS_DATA_API =
      "/user/meta_game/v2_profile_special_business";
  static constexpr const char* UPGRADE_BUILDING_API = "/user/meta_game/v2_asset_build/{0}";
  static constexpr const char* BUILD_SPECIAL_BUSINESS_API = "/user/meta_game/v2_unlock_special_business";
};

// --- The map's definition, the same for every player ---

struct EntityData {
  std::string name;  // the players' word for it stands in the tables of texts
  std::string slug;  // names its pictures
  int sequence = 0;
  std::string info;
  RECORD(name, slug, sequence, info)
};

struct BuildingData : EntityData {};

struct BusinessData : EntityData {
  std::vector<BuildingData> buildings;
  RECORD_BESIDE(EntityData, buildings)

  const BuildingData* FindBuildingData(int buildingSequence) const {
    auto found = std::ranges::find(buildings, buildingSequence, &BuildingData::sequence);
    return found == buildings.end() ? nullptr : &*found;
  }
};

struct LetterRewardData {
  GACHA::CurrencyType type = GACHA::CurrencyType::COIN;
  int value = 0;
  RECORD(type, value)
};

struct LetterData {
  std::string header, footer;
  LetterRewardData reward;
  RECORD(header, footer, reward)
};

struct CityData : EntityData {
  std::vector<BusinessData> businesses;
  LetterData letterData;
  RECORD_BESIDE(EntityData, businesses, letterData)
};

struct MapData {
  int version = -1;
  std::vector<CityData> cities;
  RECORD(version, cities)
};

// As the built-in copy and the server carry it.
struct MapDataParent {
  std::optional<MapData> data;
  RECORD(data)
};

// Body of POST "/user/meta_game/v2_info"; a number as text.
struct MapVersion {
  std::string version;
  RECORD(version)
};

// --- The player's progress in it ---

constexpr int kTopLevel = 4;  // of a building

struct BuildingUserData {
  std::string _id;  // names it when it is upgraded
  int curLevel = 0;
  int sequence = 0;
  int bricksRequired = 0;  // for the next level
  RECORD(_id, curLevel, sequence, bricksRequired)
};

struct BusinessUserData {
  int sequence = 0;
  std::vector<BuildingUserData> allBuildingUserData;
  RECORD(sequence, allBuildingUserData)

  const BuildingUserData* FindBuildingUserData(int buildingSequence) const {
    auto found = std::ranges::find(allBuildingUserData, buildingSequence, &BuildingUserData::sequence);
    return found == allBuildingUserData.end() ? nullptr : &*found;
  }
  bool IsUpgradeStarted() const {
    return std::ranges::any_of(allBuildingUserData, [](auto& b) { return b.curLevel > 0; });
  }
  bool IsAllUpgradeDone() const {
    return std::ranges::all_of(allBuildingUserData, [](auto& b) { return b.curLevel >= kTopLevel; });
  }
  // How far all its buildings have come together.
  int Levels() const {
    int levels = 0;
    for (auto& building : allBuildingUserData) levels += building.curLevel;
    return levels;
  }
  // How many buildings that many bricks could raise, each alone.
  int GetTotalUpgradebleUnit(int64_t bricks) const {
    return int(std::ranges::count_if(allBuildingUserData, [bricks](auto& building) {
      return building.curLevel < kTopLevel && building.bricksRequired <= bricks;
    }));
  }
};

// Body of PUT "/user/meta_game/v2_asset_build/{0}": what the player saw there. Nobody pays for a level that
// their other phone has built meanwhile.
struct BuildingSeen {
  std::optional<int> curLevel;
  RECORD(curLevel)
};

// The answer.
struct UpgradeBuildingResponse {
  OpenChestResponse areaCompRew;  // without cards unless a city was finished
  RECORD(areaCompRew)
};

struct MapUserData {
  int curCitySequence = 0;
  int curBusinessSequence = 0;  // one past the last when every business is finished
  int businessProgressForCurCity = 0;
  std::vector<BusinessUserData> allBusinessUserData;
  UpgradeBuildingResponse lastBuilt;  // what was answered to the last upgrade, in case that it was lost
  RECORD(curCitySequence, curBusinessSequence, businessProgressForCurCity, allBusinessUserData, lastBuilt)

  const BusinessUserData* FindBusinessUserData(int businessSequence) const {
    auto found = std::ranges::find(allBusinessUserData, businessSequence, &BusinessUserData::sequence);
    return found == allBusinessUserData.end() ? nullptr : &*found;
  }
  const BuildingUserData* FindBuilding(const std::string& id) const {
    for (auto& business : allBusinessUserData)
      for (auto& building : business.allBuildingUserData)
        if (building._id == id) return &building;
    return nullptr;
  }
};

struct MapUserDataParent {
  std::optional<MapUserData> data;
  RECORD(data)
};

struct UpgradeBuildingDataResponse {
  UpgradeBuildingResponse data;
  RECORD(data)
};

// --- The bank and the ship ---

enum class SpecialBusinessType { Bank, Ship };

struct BankData {
  std::string _id;
  bool isBuilt = false;
  int capacity = 0, nextCapacity = 0;  // coins when it is full and undamaged; the same at the next level
  int level = 0;                       // also opens dearer lobbies
  int balance = 0;
  int currentShield = 0, maxShield = 0;
  int damagePercentage = 0;  // that much less fits in
  int repairCoin = 0;        // what a repair costs
  int perHrEarn = 0, nextPerHrEarn = 0;
  int64_t nextCollectTime = 0;  // seconds until the next hour's earning
  RECORD(_id, isBuilt, capacity, nextCapacity, level, balance, currentShield, maxShield, damagePercentage,
         repairCoin, perHrEarn, nextPerHrEarn, nextCollectTime)

  // What raids have broken holds nothing.
  int64_t Lost() const { return int64_t(capacity) * damagePercentage / 100; }
  // Nothing is earned in the hour that has begun before its end.
  int64_t SecondsUntilFull() const {
    constexpr int64_t kHour = 3600;
    int64_t missing = capacity - Lost() - balance;
    if (missing <= 0 || perHrEarn <= 0) return 0;
    int64_t hours = (missing + perHrEarn - 1) / perHrEarn;
    return (hours - 1) * kHour + std::max<int64_t>(0, nextCollectTime);
  }
};

struct ShipData {
  std::string _id;
  bool isBuilt = false;
  RECORD(_id, isBuilt)
};

// Answers POST "/user/meta_game/v2_profile_special_business".
struct AllSpecialBusinessData {
  std::optional<BankData> bankData;
  std::optional<ShipData> shipData;
  RECORD(bankData, shipData)
};

struct AllSpecialBusinessDataParent {
  std::optional<AllSpecialBusinessData> data;
  RECORD(data)
};

// Body of POST "/user/meta_game/v2_unlock_special_business".
struct SpecialBusinessSlug {
  std::string slug;  // "bank" or "pirate_ship"
  RECORD(slug)
};

// Body of what is asked of the bank: the shields that the player saw there. If it has others by now, none are
// hired: the price would be another one.
struct BankSeen {
  std::optional<int> currentShield;
  RECORD(currentShield)
};

// Answers PUT "/user/meta_game/bank_coins_claim".
struct CollectedBank {
  int64_t coins = 0;  // what the player got, which can be more than was in it
  RECORD(coins)
};

// Answers PUT "/user/meta_game/bank_repair".
struct RepairResponse {
  int64_t coins = 0;  // what the player has left
  RECORD(coins)
};

struct RepairResponseData {
  RepairResponse data;
  RECORD(data)
};
