#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/ChestRewards.h"
#include "app/config/DailyRewardConfig.h"
#include "base/Record.h"

struct DeviceInfo {
  std::string model;
  int ram = 0;
  std::string os;
  std::string gpu;
  RECORD(model, ram, os, gpu)
};

// Body of POST "/user/login".
struct CPlayerLoginData {
  std::string name;
  std::string deviceId;
  std::string appleName;
  std::string buildVersion;
  std::string deviceType;
  std::string userId;
  std::string facebookId;
  std::string fbToken;
  std::string googleId;
  std::string googleToken;
  std::string appleId;
  std::string appleToken;
  std::string fcmToken;
  std::string pImg;
  std::string RC;  // the code of the player who invited this one
  DeviceInfo deviceInfo;
  std::string lastSession;  // the token of it, unless the player has left that account
  bool isSilent = false;    // nobody has just chosen that sign-in: it leads into no other account
  RECORD(name, deviceId, appleName, buildVersion, deviceType, userId, facebookId, fbToken, googleId,
         googleToken, appleId, appleToken, fcmToken, pImg, RC, deviceInfo, lastSession, isSilent)
};

// Dice that are lent.
struct OtherReward {
  int id = 0;
  std::string type;
  int time = 0;  // hours
  RECORD(id, type, time)
};

// One day of the login calendar.
struct LoginReward {
  int Day = 0;
  bool ShowChest = false;
  bool Discard = false;  // energy beyond the player's limit was dropped
  DailyReward Reward;
  std::vector<OtherReward> OtherRewards;
  std::optional<OpenChestResponse> ChestReward;  // all of it: the day's amounts too
  RECORD(Day, ShowChest, Discard, Reward, OtherRewards, ChestReward)

  const OtherReward* LentDice() const { return OtherRewards.empty() ? nullptr : &OtherRewards.front(); }
};

struct FbLoginReward {
  int Coins = 0;
  int Gems = 0;
  int Bricks = 0;
  int Energy = 0;
  bool IsFbReward = false;  // set by the client when there is something to show
  RECORD(Coins, Gems, Bricks, Energy, IsFbReward)
};

struct LoginStreakData {
  int bonusStreak = -1;  // today's place in loginReward; -1 when today was already rewarded
  int ftueLevel = 0;     // an eFTUEState
  bool isNewFtueMig = false;
  std::vector<LoginReward> loginReward;
  std::optional<FbLoginReward> fbLoginReward;
  bool showRefundPopup = false;
  int accDelState = 0;  // an ACCOUNT_STATE
  RECORD(bonusStreak, ftueLevel, isNewFtueMig, loginReward, fbLoginReward, showRefundPopup, accDelState)
};

// Answers the login.
struct LoginStreak {
  LoginStreakData data;
  RECORD(data)
};

// Body of POST "/user/login_validate": asks whether a social account may be used here.
struct CSocialLoginData {
  std::string loginTypeAttempt;  // "1" Facebook, "2" Google
  std::string googleId;
  std::string googleToken;
  std::string appleId;
  std::string appleToken;
  std::string facebookId;
  std::string fbToken;
  std::string pimg;
  RECORD(loginTypeAttempt, googleId, googleToken, appleId, appleToken, facebookId, fbToken, pimg)
};

enum class LoginAction { LogIn = 1, AccountLinked, SwitchAccount };

struct LoginValidateResponceData {
  int actionType = 1;  // a LoginAction
  RECORD(actionType)
};

struct LoginValidateResponce {
  LoginValidateResponceData data;
  RECORD(data)
};
