#pragma once

#include "base/Record.h"

// The numbered preferences; the key in the store is the member's name.
enum class EKey {
  FIRST_LAUNCH_DONE,
  MUSIC,
  SFX,
  VIBRATION,
  NOTIFICATION,
  CHAT,
  TABLE_ID,
  SAVED_GAME,
  ADS_SEEN,
  CUSTOM_CHAT_MESSAGE,
  USER_COLOR,
  COMP_PLAYER_1,
  OFFLINE_PLAYER_1,
  OFFLINE_PLAYER_2,
  OFFLINE_PLAYER_3,
  OFFLINE_PLAYER_4,
  ONLINE_DEFAULT_MODE,
  ONLINE_DEFAULT_NO_PLAYER,
  ONLINE_DEFAULT_LOBBY,
  PWF_DEFAULT_MODE,
  PWF_DEFAULT_LOBBY,
  PNP_DEFAULT_COLOR,
  PNP_DEFAULT_MODE,
  PNP_DEFAULT_NO_PLAYER,
  COMPUTER_DEFAULT_COLOR,
  COMPUTER_DEFAULT_MODE,
  COMPUTER_DEFAULT_NO_PLAYER,
  SEEN_REQUEST_COUNT,
  IS_CHAT_DISABLE,
  PLAYER_ORIGIN_COUNTRY,
  ISCANASK_NOTIFICATION_PERMISSION,
};
ENUM_NAMES(EKey, FIRST_LAUNCH_DONE, MUSIC, SFX, VIBRATION, NOTIFICATION, CHAT, TABLE_ID, SAVED_GAME, ADS_SEEN,
           CUSTOM_CHAT_MESSAGE, USER_COLOR, COMP_PLAYER_1, OFFLINE_PLAYER_1, OFFLINE_PLAYER_2,
           OFFLINE_PLAYER_3, OFFLINE_PLAYER_4, ONLINE_DEFAULT_MODE, ONLINE_DEFAULT_NO_PLAYER,
           ONLINE_DEFAULT_LOBBY, PWF_DEFAULT_MODE, PWF_DEFAULT_LOBBY, PNP_DEFAULT_COLOR, PNP_DEFAULT_MODE,
           PNP_DEFAULT_NO_PLAYER, COMPUTER_DEFAULT_COLOR, COMPUTER_DEFAULT_MODE, COMPUTER_DEFAULT_NO_PLAYER,
           SEEN_REQUEST_COUNT, IS_CHAT_DISABLE, PLAYER_ORIGIN_COUNTRY, ISCANASK_NOTIFICATION_PERMISSION)

// Marks that are stored as the texts "true" and "false".
struct MyGamePrefs {
  static constexpr const char* BetaConsentPopUp = "BetaConsentPopUpSeen";
  static constexpr const char* WelcomePopUp = "WelcomePopUp";
  static constexpr const char* ProfileEditShown = "ProfileEditShown";
  static constexpr const char* ShowLoginAfterThis = "ShowLoginAfterThis";
  static constexpr const char* NewFTUEMig = "NewFTUEMig";
  static constexpr const char* NewBankFtueMig = "NewBankFtueMig";
  static constexpr const char* NewBuildFtueMig = "NewBuildFtueMig";
  static constexpr const char* OnlineLobbyClicked = "OnlineLobbyClicked";
};

// The player's language: its LanguageType, and whether it was ever asked for.
inline constexpr const char* kSelectedLanguageIndex = "SelectedLanguageIndex";
inline constexpr const char* kLanguageSelected = "LanguageSelected";

// At one device: how many colours further than the first seat's those of the others are.
inline constexpr const char* kPassColorSteps = "PassColorSteps";
inline constexpr const char* kOpenChestClaims = "openChestClaims";
inline constexpr const char* kOpenItemVideos = "openItemVideos";
inline constexpr const char* kOpenPurchases = "openPurchases";

// Whether a new chest is still to be greeted at home.
inline constexpr const char* kShowChestAppearVfx = "showChestAppearVfx";
