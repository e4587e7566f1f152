/*
 * Holds what the game is given at its start: opening amounts, links, rewards, switches for
 * features and the pace of matches. StartConfig contains the other records: Gameplaytimers with a
 * set of times for each kind of server, and LatencyInfo with the limits for reports on the
 * connection. Pace is the only method, and chooses the set for the server or falls back on the
 * defaults. Everything else is read straight from the fields.
 */
#pragma once

#include <string>
#include <vector>

#include "app/UrlLink.h"
#include "base/Record.h"

// The pace of a match, in seconds. Matches follow `turnTime`, `tokenMoveOnBoardTimeperCell` and
// `tokenDieReturnTimeperCell`. Of the others, developers are shown two; nothing else reads them.
struct TimerValues {
  int turnTime = 20;
  float tokenMoveTimeperCell = 0.1f;
  float bufferDelayTurnChange = 0.1f;
  float tokenAutoMoveDelay = 0.1f;
  float tokenMoveOnBoardTimeperCell = 0.1f;
  // Half the time of a step on the board: at the defaults, ten cells take 10 * 0.1 = 1 second
  // there and 10 * 0.05 = 0.5 seconds on the way back.
  float tokenDieReturnTimeperCell = 0.05f;
  RECORD(turnTime, tokenMoveTimeperCell, bufferDelayTurnChange, tokenAutoMoveDelay,
         tokenMoveOnBoardTimeperCell, tokenDieReturnTimeperCell)
};

struct Gameplaytimers {
  std::vector<TimerValues> timerValues;  // 0 for every server but Development, 1 for that one
  RECORD(timerValues)

  TimerValues Pace(bool isDevelopment = false) const {
    // The flag serves as the index, 0 or 1, and the size is tested against it first. With a single
    // entry, Development asks whether 1 > 1 and gets the defaults, a `turnTime` of 20, not the
    // entry of the other servers. An empty list gives the defaults to both.
    return timerValues.size() > size_t(isDevelopment) ? timerValues[isDevelopment] : TimerValues();
  }
};

struct LatencyInfo {
  int minLatencyToSendLog = 2500;  // milliseconds; below 1 nothing is reported
  std::vector<bool> enableSocketLogs = {false, false, false, false, false};
  RECORD(minLatencyToSendLog, enableSocketLogs)
};

// Of the bool fields here only `isIAPEnergy` starts on; the others are off until a configuration
// turns them on.
struct StartConfig {
  int gold = 0;
  int gems = 0;
  int rateus = 0;
  int customchat_fb_only = 1;
  std::string downloadStoreURL = UrlLink::AndroidDownloadLink;
  std::string supportEmail = UrlLink::SupportEmail;
  std::string moregames_url;
  std::string facebook_page_url;
  std::string instagram_page_url;
  std::string faq_page_url;
  std::string privacyPolicy;
  int ftueBrickReward = 0;
  int ftueEnergyReward = 2;
  int buildShipBricks = 6;
  int buildBankBricks = 6;
  int fbreward = 0;
  int fbrewardtype = 0;
  int maxenergy = 0;
  int delayForStartGameOnJoinPlayer = 10;
  Gameplaytimers gameplaytimers;
  LatencyInfo latencyInfo;
  bool isSpinWheel = false;
  int totalgamestoPlayforIAPTreasure = 2;
  bool isIAPEnergy = true;
  // Who tells the country that a player's address belongs to: "/..." is the game server, empty nobody.
  std::string ipCountryUrl = "/country";
  bool InviteNativeShare = false;
  bool InviteFBShare = false;
  bool InviteInstaShare = false;
  bool InviteWhatsAppShare = false;
  bool showReferAndEarn = false;
  bool showLeaderBoard = false;
  bool InGameBannerAdPNP = false;
  bool noAdsOfferFlag = false;
  bool ProfileDeleteBtn = false;

  // The format has these as well, but nothing here reads them. The pace of matches stands in
  // `gameplaytimers`.
  bool showftue = false;
  int maxIsland = 0;
  int rematchtimer = 0;
  int customchat_On_Off = 1;
  int background_download = 0;
  std::string downloadStoreURLIOS = UrlLink::iOSDownloadLink;
  std::string facebook_app_url;
  std::string instagram_app_url;
  int ftueCoinReward = 0;
  float maxUndoClickableTime = 0;
  // These six share their names with the fields of TimerValues but start at 0, so a match that
  // took its pace from here could get no time at all for a turn.
  int turnTime = 0;
  float tokenMoveTimeperCell = 0;
  float bufferDelayTurnChange = 0;
  float tokenAutoMoveDelay = 0;
  float tokenMoveOnBoardTimeperCell = 0;
  float tokenDieReturnTimeperCell = 0;
  bool isIAPTreasure = false;
  int dgreset = 0;
  int dgnext = 0;
  int nointernetdelay = 9;
  // Names the fields that nothing reads too, as they belong to the format. A new field has to be
  // added here as well as above to be part of the record.
  RECORD(gold, gems, showftue, maxIsland, rateus, rematchtimer, customchat_On_Off, customchat_fb_only,
         background_download, downloadStoreURL, downloadStoreURLIOS, supportEmail, moregames_url,
         facebook_page_url, instagram_page_url, facebook_app_url, instagram_app_url, faq_page_url,
         privacyPolicy, ftueBrickReward, ftueCoinReward, ftueEnergyReward, buildShipBricks, buildBankBricks,
         fbreward, fbrewardtype, maxenergy, maxUndoClickableTime, turnTime, tokenMoveTimeperCell,
         bufferDelayTurnChange, tokenAutoMoveDelay, tokenMoveOnBoardTimeperCell, tokenDieReturnTimeperCell,
         delayForStartGameOnJoinPlayer, gameplaytimers, latencyInfo, isSpinWheel, isIAPTreasure,
         totalgamestoPlayforIAPTreasure, dgreset, dgnext, isIAPEnergy, ipCountryUrl, InviteNativeShare,
         InviteFBShare, InviteInstaShare, InviteWhatsAppShare, showReferAndEarn, showLeaderBoard,
         InGameBannerAdPNP, noAdsOfferFlag, ProfileDeleteBtn, nointernetdelay)
};
