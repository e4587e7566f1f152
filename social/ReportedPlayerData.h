#pragma once

#include "base/Record.h"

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
