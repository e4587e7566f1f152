#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/Json.h"
#include "engine/core/Operation.h"

// The phone's service for analytics and crash reports. Here nothing leaves the device: both are files in the
// data folder, a JSON line for each report, and what grows too long begins anew beside its predecessor.
class AnalyticsService {
 public:
  struct Parameter {
    std::string name;
    Json value;
  };

  // Looks whether it can work here, and says so a moment later.
  void Start(HandlerOf<bool> done);
  bool IsReady() const { return isReady; }

  void LogEvent(const std::string& name, const std::vector<Parameter>& parameters);
  void LogCrash(const std::string& what);

  // Every report as it is written, for those who build the game.
  Event<std::string> onReport;

  // What could tell who somebody is or open their account is taken out of every report: mail addresses and
  // whatever looks like a token or an id.
  static std::string WithoutSecrets(std::string_view text);

 private:
  void Write(const char* file, Json report);

  bool isReady = false;
};
