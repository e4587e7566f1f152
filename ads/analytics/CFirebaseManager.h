#pragma once

#include <deque>
#include <string>

#include "base/Log.h"
#include "engine/core/Singleton.h"

// Starts the analytics service with the game.
class CFirebaseManager : public WholeRun<CFirebaseManager> {
 private:
  void OnInstance() override;
  void OnStarted(bool works);
};

// Every error of this game ends in the service's crash reports: the log's line says what was running. Until
// the service is ready they wait here.
class ErrorCaptureHandler : public Component {
 private:
  void OnCreate() override;
  void OnFrame() override;
  void OnDestroy() override { OnFrame(); }
  void HandleLog(Log::Level level, const std::string& line);

  std::unique_ptr<Log::Listener> listener;
  std::deque<std::string> errorLogs;
  std::string lastLog;
};

// A button that fails, for developers who want to see a failure arrive in the crash reports.
class CrashAnalyticsTester : public Component {
 private:
  void OnStart() override;
  void Fail();
};
