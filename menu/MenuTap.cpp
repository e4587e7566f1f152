/*
 * Stands between a tap in the menu and what it opens. MayOpen goes through its conditions in a
 * fixed order and stops at the first that fails, so at most one notice appears for a tap.
 */
#include "menu/MenuTap.h"

#include <fmt/format.h>

#include <algorithm>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/AppNotices.h"
#include "app/ConfigLoader.h"
#include "app/FtueFSM.h"
#include "app/NoInternetPopup.h"
#include "app/ScreenFlow.h"
#include "app/SmallBehaviours.h"
#include "app/ToastManager.h"
#include "engine/Device.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"

void CountTap(const char* tap) {
  constexpr int kCounted = 5;
  constexpr const char* kSoFar = "First5ClicksCount";
  auto& store = Of<Device>().Protected();
  int count = store.GetInt(kSoFar) + 1;
  // The first five taps are logged with their number, the third as "3_tap_store" for instance. A
  // sixth gives 6 > 5 and returns before storing, so the count rests at 5. Taps before
  // SecondLudoFtue leave it untouched.
  if (FtueFSM::CurrentState() < eFTUEState::SecondLudoFtue || count > kCounted) return;
  store.Set(kSoFar, count);
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::tap, fmt::format("{}_tap_{}", count, tap));
}

bool MayOpen(Needs needs, const char* tap) {
  if (!TouchCountCheck::checkTouchCount()) return false;
  auto flow = ScreenFlow::Instance();
  auto internet = InternetReachability::Instance();
  if (needs != Needs::Account && !internet->IsReachable()) {
    NoInternetPopup::Show(needs == Needs::Server ? NoInternetPopup::NoMatch : NoInternetPopup::NoFeature);
    return false;
  }
  // Counted once the server is reachable but before the remaining checks: a tap that then fails
  // for the live connection, maintenance or a block still counts.
  if (tap) CountTap(tap);
  if (needs == Needs::Connection && !internet->IsLive()) {
    ToastManager::Instance()->ShowConnectionToast();
    return false;
  }
  if (AppNotices::Is_UnderMaintainance()) {
    flow->ShowPopup(EPopup::UNDERMANTAINCE);
    ConfigLoader::Instance()->LoadOnlineConfig();  // it may be over by the next tap
    return false;
  }
  return !CheckForReportedPlayer();
}

bool CheckForReportedPlayer() {
  if (!ThePlayer().IsBlocked()) return false;
  ScreenFlow::Instance()->ShowPopup(EPopup::BLOCK_PLAYER);
  return true;
}
