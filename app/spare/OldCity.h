/*
 * Describes the islands of the earlier city game in two forms, along with what upgrades cost and
 * brought. In the first form an island carries its bank and police as fields of its own. In the
 * second, islands and special businesses share the base CBussiness, and the bank, the police and
 * the pirates are records beside the islands. Both forms of an island get the questions about
 * their buildings from Built, and lookups in both go through Find, so each of them can answer with
 * null.
 */
#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

#include "base/Record.h"

// The city game as it was before the map: islands, opened one after the other, with their buildings, their
// bank and their police. Today's city is in city/MapRecords.h.
namespace OldCity {

// A building.
struct Assets {
  // A building that nobody filled in has these placeholder texts, so a test for an empty id
  // doesn't find it.
  std::string _id = "asset_id";
  std::string name = "asset_name";
  int level = 0;
  std::string slug = "slugid";
  int unlockSequence = 0;
  int bricksRequired = 2;
  RECORD(_id, name, level, slug, unlockSequence, bricksRequired)
};

// What both forms of an island know of their buildings.
template <class Island>
struct Built {
  // One building at level 1 is enough; an island without buildings hasn't started.
  bool IsUpgradeStarted() const { return CountAbove(0) > 0; }
  // Needs at least five buildings at level 4 or above. Levels 4, 4, 4, 4, 3 give a count of 4,
  // which isn't enough; a fifth 4 makes it true. An island with fewer than five buildings is never
  // done, and one with six is done while the sixth still lags behind.
  bool AllUpgradesDone() const { return CountAbove(3) > 4; }

 private:
  auto CountAbove(int level) const {
    // The island derives from Built of itself, which makes this cast valid and lets one body serve
    // both forms without virtual calls. A type that uses Built must have a list called `assets`.
    auto& assets = static_cast<const Island*>(this)->assets;
    return std::ranges::count_if(assets, [=](auto& asset) { return asset.level > level; });
  }
};

// The first one with that, or null.
template <class T, class Member, class V>
const T* Find(const std::vector<T>& all, Member member, const V& value) {
  // The member serves as the projection, so `value` is compared with that field of each element,
  // not with the element. Of several matches the first one wins.
  auto found = std::ranges::find(all, value, member);
  // The pointer leads into the vector itself: it is good only while the vector lives and isn't
  // reallocated.
  return found == all.end() ? nullptr : &*found;
}

// --- The first form ---

struct MetaCityProfile : Built<MetaCityProfile> {
  std::string _id = "000";
  std::string name = "default_name";
  std::string slug = "default+slug";
  std::string location = "default_location";
  bool isUnLocked = false, isDefault = false;
  int unlockSequence = 0, hammerRequired = 0;
  std::vector<Assets> assets;
  // Here the bank and the police are part of the island; the second form keeps such values in
  // CSpecialBussiness.
  int bankBalance = 0, bankLevel = 0, currentCapacity = 0, bankStarRequired = 0, bankGemsRequired = 0,
      bankNextCapacity = 0;
  int policeShield = 0, policeGuard = 0, maxShields = 0, policeGemsRequired = 0, policeStarRequired = 0,
      policeNextGuard = 0;
  int pirateStarRequired = 0;
  RECORD(_id, name, slug, location, isUnLocked, isDefault, unlockSequence, hammerRequired, assets,
         bankBalance, bankLevel, currentCapacity, bankStarRequired, bankGemsRequired, bankNextCapacity,
         policeShield, policeGuard, maxShields, policeGemsRequired, policeStarRequired, policeNextGuard,
         pirateStarRequired)
};

struct UserMetaGame {
  std::string _userId = "userID";
  int currentUnlockSequence = 0;
  std::vector<MetaCityProfile> metaProfile;
  RECORD(_userId, currentUnlockSequence, metaProfile)

  auto GetMetaProfileWithUnlockSequence(int sequence) const {
    return Find(metaProfile, &MetaCityProfile::unlockSequence, sequence);
  }
  auto GetMetaProfileWithName(const std::string& name) const {
    return Find(metaProfile, &MetaCityProfile::name, name);
  }
};

struct MainMetaCityProfile {
  UserMetaGame data;
  int TotalBussinessCount = 0;
  RECORD(data, TotalBussinessCount)
};

// --- The second form ---

struct CBussiness {
  std::string _id, name, slug;
  bool isUnLocked = false;
  int unlockSequence = 0;
  std::string abName;  // in the asset store
  int totalBricks = 0;
  // Part of the record, so it is carried along with the rest until ForgetDownloads clears it.
  bool a_assetbundleDownloaded = false;
  RECORD(_id, name, slug, isUnLocked, unlockSequence, abName, totalBricks, a_assetbundleDownloaded)
};

// Takes its common fields from CBussiness and the questions about buildings from Built.
// RECORD_BESIDE names the base, so that its fields belong to the record beside the ones added
// here.
struct CNormalBussiness : CBussiness, Built<CNormalBussiness> {
  std::vector<Assets> assets;
  int hammerRequired = 0;
  std::string abSceneName, abMain, abUpgrade;  // in the asset store
  int yield = 0;
  std::string buildInfo, wildAssetName;
  RECORD_BESIDE(CBussiness, assets, hammerRequired, abSceneName, abMain, abUpgrade, yield, buildInfo,
                wildAssetName)
};

// The bank, the police or the pirates.
struct CSpecialBussiness : CBussiness {
  int starRequired = 0, bStarsRequired = 0, gemsRequired = 0;
  int capacity = 0, nextCapacity = 0, level = 0, balance = 0;
  int damagePercentage = 0, repairCoin = 0, perHrEarn = 0;
  int64_t nextCollectTime = 0;
  RECORD_BESIDE(CBussiness, starRequired, bStarsRequired, gemsRequired, capacity, nextCapacity, level,
                balance, damagePercentage, repairCoin, perHrEarn, nextCollectTime)
};

// Their art has to be fetched anew.
template <class T>
void ForgetDownloads(std::vector<T>& all) {
  // The reference matters: with a copy the flags in the list would stay as they were.
  for (auto& business : all) business.a_assetbundleDownloaded = false;
}

struct CCommonBussiness {
  std::string _userId;
  int currentUnlockSequence = 0;  // of the current island, counted from 1
  int count = 0;
  std::vector<CNormalBussiness> metaProfile;
  RECORD(_userId, currentUnlockSequence, count, metaProfile)
};

struct CUserCommonBussinessData {
  CCommonBussiness data;
  RECORD(data)

  auto GetMetaProfileWithUnlockSequence(int sequence) const {
    // Goes by the island's own number, not by its place in the list: `currentUnlockSequence`
    // counts from 1 and a vector from 0.
    return Find(data.metaProfile, &CNormalBussiness::unlockSequence, sequence);
  }
  void setAssetBundleFlag() { ForgetDownloads(data.metaProfile); }
};

struct CUserSpecialBussinessData {
  // The list itself, whereas `data` in CUserCommonBussinessData is a record with the list inside.
  std::vector<CSpecialBussiness> data;
  RECORD(data)

  auto GetMetaProfileWithName(const std::string& name) const {
    return Find(data, &CSpecialBussiness::name, name);
  }
  void setAssetBundleFlag() { ForgetDownloads(data); }
};

struct CUserNormalBussinessData {
  std::vector<CBussiness> data;
  RECORD(data)

  void setAssetBundleFlag() { ForgetDownloads(data); }
};

// --- What upgrades cost and brought ---

struct UpgradeCost {
  int bricks = 0;
  RECORD(bricks)
};
struct BusinessReward {
  int coins = 0;
  RECORD(coins)
};
struct IslandReward {
  // Without fields there is nothing to describe, so of a list of these only the length says
  // anything.
  RecordTable DescribeRecord() const { return {}; }
};
struct Upgrade {
  std::vector<UpgradeCost> resources;
  BusinessReward businessReward;
  std::vector<IslandReward> rewards;
  RECORD(resources, businessReward, rewards)
};
struct Config {
  int index = 0;
  std::string name;
  int businessUnits = 0, upgrades = 0;
  std::vector<Upgrade> config;
  RECORD(index, name, businessUnits, upgrades, config)
};

struct UserMetaData {
  int currentIsland = 0;
  RECORD(currentIsland)
};
struct MetaAds {
  // -1 is no place in a list, so an unset index can't be mistaken for the first entry, 0.
  int index = -1;
  int64_t startTime = -1;
  RECORD(index, startTime)
};

}  // namespace OldCity
