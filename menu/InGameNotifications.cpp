#include "menu/InGameNotifications.h"

#include <algorithm>

#include "account/LoginManager.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/CSocketRegisterEventListener.h"
#include "app/ConfiguredWords.h"
#include "app/ItemCollectAnimationManager.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/Settings.h"
#include "app/StarSystem.h"
#include "base/Log.h"
#include "city/MapAPIController.h"
#include "city/StarMilestones.h"
#include "engine/template/Templates.h"
#include "home/LocalNotificationManager.h"
#include "match/LastMatch.h"
#include "menu/InGameNotificationUI.h"
#include "net/PlayerProfile.h"
#include "rewards/RewardRequests.h"

COMPONENT(InGameNotifications);

namespace {

using enum Notification_Type;

// Those that the server tells of, the most important first.
constexpr Notification_Type kPicked[] = {DAILY_GOAL, XP_LEVEL_UP, KILL_CHEST};
constexpr double kGathers = 0.5;  // seconds for what comes together
constexpr double kSeen = 2;       // and for the counters when something has landed

// The stars that the player needs for the next milestone: 0 while that isn't known, and after the last one.
struct NextMilestone {
  int stars = 0;
};

struct WaitingNotices {
  std::vector<InGameNotificationData> notificationList;
};

}  // namespace

void InGameNotifications::OnInstance() {
  auto pushes = CSocketRegisterEventListener::Instance();
  pushes->Register(PushReceiver::InGameNotifications, ESocketCallType::Notifications,
                   SocketCallback(this, &InGameNotifications::NotificationCallback));
}

void InGameNotifications::OnStart() {
  MapAPIController::Instance()->onUpdateBankData += Handler(this, &InGameNotifications::CheckFor_BankFull);
  LoginManager::Instance()->onProfile += Handler(this, &InGameNotifications::CheckFor_StarMileStone);
  Of<StarSystem>().onStars += {this, [this](int) { CheckFor_StarMileStone(); }};
}

void InGameNotifications::NotificationCallback(const std::string& push) {
  InGameNotificationData notice;
  if (!ReadJson(push, notice)) return Log::Warning("a notification that can't be read");
  auto type = EnumFrom<Notification_Type>(notice.notificationType).value_or(None);
  if (std::ranges::find(kPicked, type) == std::end(kPicked)) return;
  if (type != XP_LEVEL_UP && notice.data.targetAchieved < notice.data.target) return;
  OfPlayer<WaitingNotices>().notificationList.push_back(notice);
  if (!IsCallDue(&InGameNotifications::callShowNotification))
    CallLater(kGathers, &InGameNotifications::callShowNotification);
}

// One at a time: each banner's end calls for the next.
void InGameNotifications::callShowNotification() {
  std::erase_if(banners, [](auto& banner) { return !banner; });
  if (!banners.empty()) return;
  // What was won is seen to arrive at the counters first, which a banner may cover, and a raid is decided
  // before anybody is praised for it.
  bool wasLanding = isLanding;
  isLanding = TheLastMatch().isPrizeDue || IsIn(EScene::Raid) ||
              ItemCollectAnimationManager::Instance()->itemAnimating();
  if (isLanding || wasLanding)
    return CallLater(isLanding ? kGathers : kSeen, &InGameNotifications::callShowNotification);
  auto& notificationList = OfPlayer<WaitingNotices>().notificationList;
  for (auto type : kPicked) {
    auto found = std::ranges::find(notificationList, NameOf(type), &InGameNotificationData::notificationType);
    if (found == notificationList.end()) continue;
    auto data = found->data;
    notificationList.erase(found);
    Show(type, data);
    // One that has nothing to show holds up nobody.
    if (banners.empty()) CallLater(0, &InGameNotifications::callShowNotification);
    return;
  }
}

void InGameNotifications::Show(Notification_Type type, const NotificationData& data) {
  if (type == DAILY_GOAL) return CheckFor_DailyGoal(data);
  if (type == XP_LEVEL_UP) {
    // The one that a match has brought opens a popup of its own.
    if (!TheLastMatch().isLevelUp) ShowNotification(XP_LEVEL_UP, {.value = data.level});
    return;
  }
  // The chest is full at each multiple of its target.
  if (data.target <= 0 || data.targetAchieved % data.target == 0) ShowNotification(KILL_CHEST);
}

void InGameNotifications::CheckFor_DailyGoal(const NotificationData& goal) {
  ShowNotification(DAILY_GOAL, {ConfiguredWords(goal.name)});
  RewardRequests::Instance()->GetCurrentGoals();
  using enum DAILYGOAL_PARAMETERS;
  constexpr DAILYGOAL_PARAMETERS kCompleted[] = {daily_goal_easy_completed, daily_goal_medium_completed,
                                                 daily_goal_hard_completed};
  if (goal.dailyGoalDifficulty >= 0 && goal.dailyGoalDifficulty < int(std::size(kCompleted)))
    FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::daily_goal,
                                     NameOf(kCompleted[goal.dailyGoalDifficulty]));
}

void InGameNotifications::ShowNotification(Notification_Type type, const BannerContents& contents) {
  if (!Of<Settings>().notifOn || type == None) return;
  for (auto& banner : banners)
    if (banner && banner->Type() == type) return banner->Show(type, contents);
  auto banner = Of<Templates>().Copy<InGameNotificationUI>(NotificationPref, Banner::Queue());
  if (!banner) return;
  banner->Get<Banner>()->onGone +=
      HandlerOf<>(this, [this] { CallLater(0, &InGameNotifications::callShowNotification); });
  banners.push_back(banner);
  banner->Show(type, contents);
}

void InGameNotifications::SetNextMilestone() {
  int stars = ThePlayer().stars;
  auto& all = OfPlayer<StarMilestones>().StarMilestone.data;
  auto next = std::ranges::find_if(all, [&](auto& milestone) { return milestone.starLevel > stars; });
  OfPlayer<NextMilestone>().stars = stars < 0 || next == all.end() ? 0 : next->starLevel;
}

void InGameNotifications::CheckFor_StarMileStone() {
  // The way to it is on the map, and what was just built may be about to be celebrated.
  if (IsIn(EScene::Business)) {
    if (!IsCallDue(&InGameNotifications::CheckFor_StarMileStone))
      CallLater(kGathers, &InGameNotifications::CheckFor_StarMileStone);
    return;
  }
  int stars = ThePlayer().stars;
  int next = OfPlayer<NextMilestone>().stars;
  if (next == 0 || stars < next) return;
  SetNextMilestone();
  ShowNotification(Notification_Type::StarMilestone, {.value = stars});
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::star_milestone,
                                   fmt::format("{}_{}", NameOf(START_MILESTONE::milestone_unlocked), stars));
}

void InGameNotifications::CheckFor_Protection(int shields) {
  if (shields > 0 || !IsIn(EScene::Menu)) return;
  // Over a popup it would cover the title.
  if (ScreenFlow::Instance()->IsPopActive())
    return CallLater(kGathers, &InGameNotifications::CheckFor_Protection, shields);
  ShowNotification(Shield);
}

void InGameNotifications::CheckFor_BankFull() {
  CancelCalls(&InGameNotifications::BankFull);
  auto& bank = OfPlayer<PlayersCity>().bankData;
  int minutes = bank && bank->isBuilt ? LocalNotificationManager::GetRemainingForBankFull(*bank) : 0;
  if (minutes > 0) CallLater(minutes * 60, &InGameNotifications::BankFull);
}

void InGameNotifications::BankFull() {
  // Whoever has logged out meanwhile has none.
  if (OfPlayer<PlayersCity>().bankData) ShowNotification(Bank);
}
