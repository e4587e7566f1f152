/*
 * Describes the popups that may open on the way to the menu. A NewPopupOrderConfig holds a list of
 * PopupData, each with its kind, a switch, a place in the order and optional details for some
 * kinds. GetPopupByEnum finds the entry of a kind; sorting and checking the switch are left to its
 * caller.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"

// What may open by itself when the player comes to the menu.
enum class POPUPORDER {
  // The values count up from 0, so DailyReward is 4. A new kind put in the middle would shift the
  // numbers of those after it, up to ChangeLanguage at 27.
  NONE,
  PlayerEditProfile,
  ForceUpdate,
  SoftUpdate,
  DailyReward,
  WhatsNew,
  AccountBlock,
  ReportPlayer,
  UnderMaintenance,
  ResumeGameOnAppKill,
  LeagueResult,
  KillChest,
  LevelUp,
  RateUs,
  PreviousGameInfo,
  RaidLog,
  FBLoginReward,
  feedBackPopup,
  refundPopup,
  rewardedvideoPopup,
  StoreOfferPopup,
  PreviousRaidSummery,
  FTUELoginWithFbPopUp,
  IAPTreasurePopup,
  FreeRewardPopup,
  ReferAndEarnRewardPopup,
  BuildButtonPopupFTUE,
  ChangeLanguage,
  // Its number is fixed, so kinds can be added after ChangeLanguage without shifting it.
  GenericFeaturePopup = 100,
};
// Repeats the enumerators by name; a renamed kind has to change here too.
ENUM_NAMES(POPUPORDER, NONE, PlayerEditProfile, ForceUpdate, SoftUpdate, DailyReward, WhatsNew, AccountBlock,
           ReportPlayer, UnderMaintenance, ResumeGameOnAppKill, LeagueResult, KillChest, LevelUp, RateUs,
           PreviousGameInfo, RaidLog, FBLoginReward, feedBackPopup, refundPopup, rewardedvideoPopup,
           StoreOfferPopup, PreviousRaidSummery, FTUELoginWithFbPopUp, IAPTreasurePopup, FreeRewardPopup,
           ReferAndEarnRewardPopup, BuildButtonPopupFTUE, ChangeLanguage, GenericFeaturePopup)

struct UpdateInfo {
  std::string version;
  int gems = 0;
  int ctype = 0;
  int amount = 0;
  std::vector<std::string> info;
  std::string imageURL;
  std::string storeURL;
  RECORD(version, gems, ctype, amount, info, imageURL, storeURL)
};

struct UnderMaintenanceInfo {
  std::string info;
  RECORD(info)
};

struct COfferPopupData {
  std::string pid;
  std::string imageURL;
  RECORD(pid, imageURL)
};

struct COfferPopup {
  std::vector<COfferPopupData> offerImageData;
  RECORD(offerImageData)
};

struct StorePopupInfo {
  int games = 0;  // online matches before the offer may show
  std::string imageURL;
  std::optional<COfferPopup> offerImgData;
  RECORD(games, imageURL, offerImgData)
};

struct PopupData {
  std::string name;
  // This is the kind of popup, not its rank; the rank is orderId.
  POPUPORDER priority = POPUPORDER::NONE;
  int active = 0;  // 1: on
  std::optional<UpdateInfo> updateInfo;
  std::optional<UnderMaintenanceInfo> underMaintenanceInfo;
  std::optional<StorePopupInfo> storePopupInfo;
  int orderId = 0;  // the lowest opens first
  RECORD(name, priority, active, updateInfo, underMaintenanceInfo, storePopupInfo, orderId)
};

struct NewPopupOrderConfig {
  std::optional<std::vector<PopupData>> popupOrder;
  RECORD(popupOrder)

  // The last entry of that kind, or none.
  const PopupData* GetPopupByEnum(POPUPORDER kind) const {
    // The search doesn't stop at a match, so a later entry replaces an earlier one. Entries with
    // active at 0 are found too. The pointer leads into popupOrder and is valid only while that
    // list stays unchanged.
    const PopupData* found = nullptr;
    if (popupOrder)
      for (const PopupData& popup : *popupOrder)
        if (popup.priority == kind) found = &popup;
    return found;
  }
};
