#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/config/AdConfig.h"
#include "app/config/DailyRewardConfig.h"
#include "app/config/LobbiesConfig.h"
#include "app/config/MatchConfig.h"
#include "app/config/NewPopupOrderConfig.h"
#include "app/config/RewardsConfig.h"
#include "app/config/StarMilestone.h"
#include "app/config/StartConfig.h"
#include "app/config/StoreConfig.h"
#include "base/Record.h"
#include "match/rules/DiceTables.h"

enum class QuestionType { None, FiveOption, ThreeOption, TextField };

struct CFeedbackForm {
  int id = 0;
  std::string question;
  QuestionType qtype = QuestionType::None;
  bool complusory = false;
  RECORD(id, question, qtype, complusory)
};

struct FeedbackFormData {
  std::string formpopuptitle;
  std::string formpopuptext;
  std::string formtitle;
  std::vector<CFeedbackForm> formdata;
  bool m_show = false;
  int m_numberofmatches = 0;
  RECORD(formpopuptitle, formpopuptext, formtitle, formdata, m_show, m_numberofmatches)
};

// The camera over the city map.
struct CameraPanData {
  float dragSpeedAfterRelease = 0.01f;
  float zoomSpeedForTouch = 0.005f;
  float minZoom = 0.5f;
  float maxZoom = 4.5f;
  float zoomElasticitySpeed = 2;
  float zoomElasticityLowerEnd = 0.5f;
  float zoomElasticityUpperEnd = 0.5f;
  float mapWidth = 13.2f;
  float mapHeight = 10.5f;
  float camerLerpTime = 4;
  RECORD(dragSpeedAfterRelease, zoomSpeedForTouch, minZoom, maxZoom, zoomElasticitySpeed,
         zoomElasticityLowerEnd, zoomElasticityUpperEnd, mapWidth, mapHeight, camerLerpTime)
};

struct CLoginConfig {
  int show_login = 0;  // 1: a returning player sees the login screen
  int show_login_confirmation = 0;
  RECORD(show_login, show_login_confirmation)
};

// Where the asset store lies for each kind of server.
struct ABConfig {
  std::string downloadURL;
  std::string downloadURLForStag;
  std::string downloadURLForDev;
  RECORD(downloadURL, downloadURLForStag, downloadURLForDev)
};

// The game's configuration: one document, built in, cached, and sent by the configuration server. What the
// document leaves out keeps the values given here.
struct GameConfig {
  StartConfig start;
  std::optional<ClassicLobbies> classicLobbies;
  DailyKillChestConfig killchest;
  DailyRewardConfig dailyreward;
  SpinWheelConfigNew spinWheelConfigNew;
  QuickChatConfig quickChat;
  IAPConfig iap;
  ForcedDiceConfig forceddice;
  UndoDiceConfig undoDiceConfig;
  std::vector<GiftData> gift;
  EmojiPackConfig emojiPack;
  AdConfig ad;
  NewPopupOrderConfig newPopupOrder;
  std::vector<std::string> abusive_words;
  DiceFSMConfig dicefsm;
  FeedbackFormData feedbackFormData;
  DaliyGoalChestData daliyGoalChestData;
  std::string conf_ver;
  std::string lang_ver;
  OfferIAPConfig iapoffers;
  std::vector<GiftData> emojiconfigpack;
  CLoginConfig login;
  BotInteractionData botInteractionData;
  BannerAdDeviceConfig bannerAdDeviceConfig;
  IapTreasureEventConfig IapTreasure;
  std::optional<ABConfig> abConfig;
  BusinessComplitionConfig businessRewards;

  // The format has these as well, but nothing here reads them.
  LobbiesConfig lobbies;
  QuickLobbies quickLobbies;
  SpinWheelConfigData spinWheelConfig;
  std::string server_timestamp;
  CameraPanData cameraPanData;
  GachaConfig gachaConfig;
  StarMilestone starMilestone;
  RECORD(start, lobbies, classicLobbies, quickLobbies, killchest, dailyreward, spinWheelConfig,
         spinWheelConfigNew, quickChat, iap, forceddice, undoDiceConfig, gift, emojiPack, ad, newPopupOrder,
         abusive_words, dicefsm, feedbackFormData, daliyGoalChestData, server_timestamp, conf_ver, lang_ver,
         iapoffers, emojiconfigpack, cameraPanData, login, botInteractionData, gachaConfig,
         bannerAdDeviceConfig, IapTreasure, abConfig, starMilestone, businessRewards)
};

// The configuration as it is now. ConfigLoader loads it more than once: ask anew, keep no pointer into it.
const GameConfig& TheConfig();
