#include "rewards/ProgressBanners.h"

#include <algorithm>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/CSocketRegisterEventListener.h"
#include "app/ConfiguredWords.h"
#include "app/ItemCollectAnimationManager.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "base/Log.h"
#include "engine/template/Templates.h"
#include "menu/InGameNotifications.h"
#include "menu/LastMatch.h"
#include "rewards/RewardRequests.h"

COMPONENT(ProgressBanners);

namespace {

using enum Notification_Type;

// The most important first.
constexpr Notification_Type kPicked[] = {DAILY_GOAL, XP_LEVEL_UP, KILL_CHEST};
constexpr double kGathers = 0.5;  // seconds for what comes together
constexpr double kSeen = 2;       // and for the counters when something has landed

struct WaitingNotices {
  std::vector<InGameNotificationData> notificationList;
};

}  // namespace

void ProgressBanners::OnInstance() {
  auto pushes = CSocketRegisterEventListener::Instance();
  pushes->Register(PushReceiver::InGameNotifications, ESocketCallType::Notifications,
                   SocketCallback(this, &ProgressBanners::OnPush));
}

void ProgressBanners::OnStart() {
  InGameNotifications::Instance()->onGone += {this, [this] { CallLater(0, &ProgressBanners::ShowNext); }};
}

void ProgressBanners::OnPush(const std::string& push) {
  InGameNotificationData notice;
  if (!ReadJson(push, notice)) return Log::Warning("a notification that can't be read");
  auto type = EnumFrom<Notification_Type>(notice.notificationType).value_or(None);
  if (std::ranges::find(kPicked, type) == std::end(kPicked)) return;
  if (type != XP_LEVEL_UP && notice.data.targetAchieved < notice.data.target) return;
  OfPlayer<WaitingNotices>().notificationList.push_back(notice);
  if (!IsCallDue(&ProgressBanners::ShowNext)) CallLater(kGathers, &ProgressBanners::ShowNext);
}

// One at a time: each banner's end calls for the next.
void ProgressBanners::ShowNext() {
  auto banners = InGameNotifications::Instance();
  if (banners->HasAny()) return;
  // What was won is seen to arrive at the counters first, which a banner may cover, and a raid is decided
  // before anybody is praised for it.
  bool wasLanding = isLanding;
  isLanding = TheLastMatch().isPrizeDue || IsIn(EScene::Raid) ||
              ItemCollectAnimationManager::Instance()->itemAnimating();
  if (isLanding || wasLanding) return CallLater(isLanding ? kGathers : kSeen, &ProgressBanners::ShowNext);
  auto& notificationList = OfPlayer<WaitingNotices>().notificationList;
  for (auto type : kPicked) {
    auto found = std::ranges::find(notificationList, NameOf(type), &InGameNotificationData::notificationType);
    if (found == notificationList.end()) continue;
    auto data = found->data;
    notificationList.erase(found);
    Show(type, data);
    // One that has nothing to show holds up nobody.
    if (!banners->HasAny()) CallLater(0, &ProgressBanners::ShowNext);
    return;
  }
}

void ProgressBanners::Show(Notification_Type type, const NotificationData& data) {
  auto banners = InGameNotifications::Instance();
  if (type == DAILY_GOAL) return ShowGoal(data);
  if (type == XP_LEVEL_UP) {
    // The one that a match has brought opens a popup of its own.
    if (!TheLastMatch().isLevelUp) banners->ShowNotification(XP_LEVEL_UP, {.value = data.level});
    return;
  }
  // The chest is full at each multiple of its target.
  if (data.target <= 0 || data.targetAchieved % data.target == 0) banners->ShowNotification(KILL_CHEST);
}

void ProgressBanners::ShowGoal(const NotificationData& goal) {
  InGameNotifications::Instance()->ShowNotification(DAILY_GOAL, {ConfiguredWords(goal.name)});
  RewardRequests::Instance()->GetCurrentGoals();
  using enum DAILYGOAL_PARAMETERS;
  constexpr DAILYGOAL_PARAMETERS kCompleted[] = {daily_goal_easy_completed, daily_goal_medium_completed,
                                                 daily_goal_hard_completed};
  if (goal.dailyGoalDifficulty >= 0 && goal.dailyGoalDifficulty < int(std::size(kCompleted)))
    FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::daily_goal,
                                     NameOf(kCompleted[goal.dailyGoalDifficulty]));
}
