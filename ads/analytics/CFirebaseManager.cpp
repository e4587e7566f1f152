/*
 * Starts the analytics service and passes the game's errors on to its crash reports. The log's
 * listener fills a queue, and each frame empties it once the service is ready; destruction makes
 * one last attempt.
 */
#include "ads/analytics/CFirebaseManager.h"

#include "engine/template/Templates.h"
#include "engine/ui/Button.h"
#include "phone/AnalyticsService.h"

COMPONENT(CFirebaseManager);
COMPONENT(ErrorCaptureHandler);
COMPONENT(CrashAnalyticsTester);

namespace {

constexpr size_t kMostWaiting = 100;

}  // namespace

void CFirebaseManager::OnInstance() {
  Of<AnalyticsService>().Start(Handler(this, &CFirebaseManager::OnStarted));
}

void CFirebaseManager::OnStarted(bool works) {
  if (!works) Log::Error("The analytics can't start");
}

void ErrorCaptureHandler::OnCreate() {
  // Several games can share one log.
  auto hear = [this, run = &Run::Current()](Log::Level level, const std::string& line) {
    // Errors logged by another game, or while none is running, are not this one's to report.
    if (Run::IsAny() && &Run::Current() == run) HandleLog(level, line);
  };
  listener = std::make_unique<Log::Listener>(hear);
}

void ErrorCaptureHandler::HandleLog(Log::Level level, const std::string& line) {
  if (level != Log::Level::Error) return;
  // What fails in every frame tells nothing new.
  if (std::exchange(lastLog, line) == line) return;
  errorLogs.push_back(line);
  // The oldest goes first: the 101st waiting line pushes out the first.
  if (errorLogs.size() > kMostWaiting) errorLogs.pop_front();
}

void ErrorCaptureHandler::OnFrame() {
  auto& service = Of<AnalyticsService>();
  if (!service.IsReady()) return;
  // The queue is emptied before sending, so an error logged meanwhile waits for the next frame
  // instead of changing the list being walked.
  for (auto& line : std::exchange(errorLogs, {})) service.LogCrash(line);
}

void CrashAnalyticsTester::OnStart() {
  Get<Button>()->onClick += Handler(this, &CrashAnalyticsTester::Fail);
}

void CrashAnalyticsTester::Fail() {
  throw std::runtime_error("test exception please ignore");
}
