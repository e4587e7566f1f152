#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/Record.h"
#include "net/EquippedItem.h"

struct XpData {
  int level = 0;
  int xp = 0;
  int cumulative_xp = 0;
  RECORD(level, xp, cumulative_xp)
};

// The accounts that the server knows as bound to this one.
struct BindAccountData {
  std::string facebookId;
  std::string googleId;
  RECORD(facebookId, googleId)
};

// A player's profile as the server sends it: values only. What the device itself keeps of the player lies
// with the live profile.
struct PlayerProfileData {
  struct Analytics {
    int police_saved = 0;
    int raid_done = 0;
    int got_raided = 0;
    int revengeCount = 0;
    RECORD(police_saved, raid_done, got_raided, revengeCount)
  };

  static constexpr const char* kNobody = "Default";
  // Whether the server has told whose it is, now or in an earlier run. Until then there is no player yet, and
  // all else is as it is set here.
  bool IsKnown() const { return _userId != kNobody; }

  std::string _userId = kNobody;
  std::string playerId;
  std::string name;  // that others see, whichever phone it was chosen on
  std::string appleName;
  std::string country = "null";
  std::string _fbId;
  std::string fbToken;
  std::string _gId;
  std::string gToken;
  std::string gurl;
  std::string profileImageUrl;
  BindAccountData bindAccount;

  int image = 0;
  std::string pImg = "2";
  int currentFrame = 0;
  EquippedItem equippedItem;

  int64_t coins = 0;
  int64_t gems = 0;
  int64_t bricks = 0;
  int64_t energies = 0;
  int stars = -1;
  int bStars = -1;
  int totalWinCoins = 0;

  int xp = 0;
  XpData xpData;
  int level = 1;
  int ftueLevel = 0;
  int badges = 0;
  int kills = 0;
  int dailyKills = 0;
  double killBet = 0;  // that they were made at, on average: their chest pays in it
  int killChestClaimed = 0;
  int totalMatches = 0;
  int won2p = 0;
  int won4p = 0;
  int winStreak = 0, bestWinStreak = 0;
  int totalWonBricks = 0;  // in matches
  std::string gachaFTUECompletionState = "false";
  Analytics analytics;
  bool raidPopup = false;
  int reportedStatus = 0;

  double lastSpin = 0;  // the server's milliseconds
  int64_t remSpinTime = 0;
  int swCapIap = 0;
  int swCapAds = 0;
  int swCapFree = 1;

  int offerPack = 0;
  int noAds = 0;
  bool claimFreeEnergy = false;

  RECORD(_userId, playerId, name, appleName, country, _fbId, fbToken, _gId, gToken, gurl, profileImageUrl,
         bindAccount, image, pImg, currentFrame, equippedItem, coins, gems, bricks, energies, stars, bStars,
         totalWinCoins, xp, xpData, level, ftueLevel, badges, kills, dailyKills, killBet, killChestClaimed,
         totalMatches, won2p, won4p, winStreak, bestWinStreak, totalWonBricks, gachaFTUECompletionState,
         analytics, raidPopup, reportedStatus, lastSpin, remSpinTime, swCapIap, swCapAds, swCapFree,
         offerPack, noAds, claimFreeEnergy)
};

// Answers GET "/user/profile".
struct SetPlayerProfileData {
  PlayerProfileData data;
  RECORD(data)
};

// Body of POST "/user/update_profile".
struct CPlayerProfileData {
  std::string name;
  std::string image;
  std::string country;
  std::string pImg;
  int currentFrame = 0;
  bool logRewPopUp = false;  // the daily login reward was claimed; nothing else is set then
  bool customName = false;
  RECORD(name, image, country, pImg, currentFrame, logRewPopUp, customName)
};

// Body of POST "/user/update_country".
struct CPlayerCountryData {
  std::string country;
  RECORD(country)
};

struct IPCountryData {
  std::string countryCode;
  RECORD(countryCode)
};

// The file "userdata.txt".
struct SetUserIds {
  std::string _userId;
  RECORD(_userId)
};

// Body of GetUserProfile: asks for another player.
struct ProfileDataToGet {
  std::string _userId = "NA";
  bool isBot = false;
  RECORD(_userId, isBot)
};

// As EquippedItem, with the ids as texts.
struct EquippedItems {
  std::string diceId = "0";
  std::string tokensId = "0";
  std::string frameId = "0";
  std::string themeId = "0";
  std::string avatarId = "0";
  DiceItemConfig diceItemConfig;
  RECORD(diceId, tokensId, frameId, themeId, avatarId, diceItemConfig)
};

struct GetUserProfile {
  struct Data {
    int kills = 0;
    std::string name = "NA";
    std::string _userId = "NA";
    std::string playerId = "NA";
    int64_t coins = 0;
    int totalWonBricks = 0;
    int64_t gems = 0;
    int xp = 0;
    int image = 0;
    std::string pImg = "2";
    int totalMatches = 0;
    int won2p = 0;
    int won4p = 0;
    int winStreak = 0;
    int bestWinStreak = 0;
    int currentWinStreak = 0;
    int level = 0;
    int badges = 0;
    int loginType = 0;  // an ELoginType
    int dailyKills = 0;
    int killChestClaimed = 0;
    std::string country = "null";
    int spinWheelCap = 0;
    int64_t lastSpin = 0;
    int64_t remSpinTime = 0;
    int playerFrameIndex = 0;
    XpData xpData;
    bool isFriendReqSent = false;
    int stars = 0;
    int currentFrame = 0;
    EquippedItems equippedItem;
    RECORD(kills, name, _userId, playerId, coins, totalWonBricks, gems, xp, image, pImg, totalMatches, won2p,
           won4p, winStreak, bestWinStreak, currentWinStreak, level, badges, loginType, dailyKills,
           killChestClaimed, country, spinWheelCap, lastSpin, remSpinTime, playerFrameIndex, xpData,
           isFriendReqSent, stars, currentFrame, equippedItem)
  };
  int status = 0;
  Data data;
  RECORD(status, data)
};
