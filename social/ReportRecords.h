#pragma once

#include <string>

#include "base/Record.h"

// Body of POST "/user/report_player"; 1 for each reason that is given.
struct ReportData {
  std::string culpritId;
  int offensiveName = 0, offensiveChat = 0, offensiveImage = 0;
  RECORD(culpritId, offensiveName, offensiveChat, offensiveImage)
};

// What a refusal says.
struct ReportResponceData {
  static constexpr const char* limitReached = "report_limit_reached";
  std::string message = "message";
  RECORD(message)
};

struct MyReportedPlayerData {
  int popUpSeen = 0;  // how many warnings the player has seen
  int maxPopUpSeen = 0;
  RECORD(popUpSeen, maxPopUpSeen)
};

// Answers GET "/user/report_popup".
struct ReportedPlayerData {
  MyReportedPlayerData data;
  RECORD(data)
};
