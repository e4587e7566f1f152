/*
 * Puts the spin wheel, the free rewards and the daily goals on the home screen, and offers the
 * latter two as ways to get more of a missing currency. Each button opens its screen once MayOpen
 * agrees, and draws its badge, and for two of them a label, from state kept elsewhere. The fetches
 * started here don't draw anything themselves.
 */
#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TimerUtility.h"
#include "base/Milliseconds.h"
#include "engine/template/Templates.h"
#include "menu/CurrencyWays.h"
#include "menu/FeatureButton.h"
#include "menu/MenuTap.h"
#include "net/PlayerProfile.h"
#include "rewards/Goals.h"
#include "rewards/RewardRequests.h"
#include "rewards/RewardVideos.h"
#include "rewards/SpinWheelManager.h"

// The rewards' buttons on the home screen, and what leads there for more of a currency.

namespace {

const InCurrencyWays goals{{.way = Options::DailyGoal,
                            .go = [](auto) { CurrencyWays::GoToMenu({.openDailyGoals = true}); },
                            .isOpen =
                                [](auto missing) {
                                  // The number of the currency is reused as the kind of reward, so
                                  // both enums have to agree. The goal's own reward type is
                                  // compared with that same number.
                                  auto type = DailyGoalRewardType(int(CurrencyOf(missing)));
                                  return OfPlayer<Goals>().DailyGoalRewrdAvailable(type);
                                }}};
const InCurrencyWays videos{{.way = Options::RewardedVideo,
                             .go = [](auto) { CurrencyWays::GoToMenu({.openFreerewards = true}); },
                             .isOpen =
                                 [](auto missing) {
                                   auto& rewards = OfPlayer<RewardVideos>();
                                   // Before the server has told of any rewards this way stays
                                   // closed, rather than being judged by the empty defaults.
                                   return rewards.AreKnown() &&
                                          rewards.CheckRewardAdsForInsufficientCurrencyPopup(missing);
                                 }}};

}  // namespace

class SpinWheelButton : public HomeFeature {
 public:
  void Open() override {
    if (MayOpen(Needs::Connection, "spinwheel")) ScreenFlow::Instance()->ShowScreen(EMenuScreens::SPIN_WHEEL);
  }

 private:
  void ShowNews() override {
    constexpr int kFromMatch = 2;
    // Decided before the return below, so the button appears or hides even while there is no news
    // to show. It needs the setting and at least 2 matches played.
    Own().Object().SetShown(TheConfig().start.isSpinWheel && ThePlayer().totalMatches >= kFromMatch);
    if (IsInTheDark()) return;
    int64_t left = SpinWheelManager::UntilFreeSpin();
    // Below one second the spin counts as ready: the badge appears and the label goes back to its
    // usual text. Otherwise the label counts down.
    Own().SetBadge(left < 1);
    if (left >= 1)
      return Own().SetLabel(TimerUtility::GetTimeWithoutIndiacator(Milliseconds::InSeconds(left)));
    Own().ResetLabel();
  }
};
COMPONENT(SpinWheelButton);

// The gift, or the time until the first of what comes next.
class FreeRewardsButton : public HomeFeature {
 public:
  void Open() override {
    if (!MayOpen(Needs::Connection, "rewardedvideo")) return;
    // The screen doesn't wait for this answer and opens with what is known so far.
    RewardRequests::Instance()->GetFreeRewards();
    ScreenFlow::Instance()->ShowScreen(EMenuScreens::FREEREWARDS);
  }
  void AskForNews() override {
    RewardRequests::Instance()->GetFreeRewards();
    RewardRequests::Instance()->FetchFreeRewardAvailability();
  }

 private:
  void ShowNews() override {
    auto& rewards = OfPlayer<RewardVideos>();
    if (IsInTheDark(rewards.AreKnown())) return;
    int64_t gift = rewards.UntilGift(), video = rewards.UntilVideo();
    // It calls as long as there is a video left to watch.
    auto& videos = rewards.Free_Rewards.data.videoReward.watchReward;
    Own().SetBadge(gift == 0, rewards.NextVideo() < int(videos.size()));
    if (gift == 0 && rewards.IsVideoReady()) return Own().ResetLabel();
    // A ready gift leaves the video as the one thing to wait for. With the gift 3 hours away and
    // the video 10 minutes, the 10 minutes are shown. A video time of 0 is no wait, so then the
    // gift's time is shown.
    bool isVideoFirst = gift == 0 || (video > 0 && video <= gift);
    Own().SetLabel(TimerUtility::GetFormattedTime(Milliseconds::InSeconds(isVideoFirst ? video : gift)));
  }
};
COMPONENT(FreeRewardsButton);

class HomeGoalsButton : public HomeFeature {
 public:
  void Open() override {
    if (MayOpen(Needs::Connection, "dailygoals"))
      ScreenFlow::Instance()->ShowScreen(EMenuScreens::DAILYGOALS);
  }
  void AskForNews() override { RewardRequests::Instance()->GetCurrentGoals(); }

 private:
  // Counts the goals that are reached but not yet claimed, so a claim lowers the badge once the
  // new list has come.
  void ShowNews() override { Own().SetBadge(OfPlayer<Goals>().CompletedDailyGoals()); }
};
COMPONENT(HomeGoalsButton);
