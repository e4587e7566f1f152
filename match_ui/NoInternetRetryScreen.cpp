/*
 * Counts down from 20 while the connection is checked once a second, then closes its popup, and
 * opens NOINTERNET if there is still none.
 */
#include "match_ui/NoInternetRetryScreen.h"

#include "app/ScreenFlow.h"
#include "engine/template/Templates.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"

COMPONENT(NoInternetRetryScreen);

void NoInternetRetryScreen::OnEnable() {
  if (InternetReachability::Instance()) WaitForConnection();
}

Routine NoInternetRetryScreen::WaitForConnection() {
  constexpr int kPatience = 20;
  auto connection = InternetReachability::Instance();
  // Shows 20 down to 1. A connection that is there already skips the loop.
  for (int left = kPatience; left > 0 && !connection->IsOnline(); --left) {
    counter->Set(std::to_string(left));
    co_await Seconds(1);
  }
  bool isKnown = ThePlayer().LoginType != ELoginType::NONE;
  Get<PopupLinker>()->CurrentPopupClose(Object());
  // A player without any login type gets no second popup.
  if (isKnown && !connection->IsOnline()) ScreenFlow::Instance()->ShowPopup(EPopup::NOINTERNET);
}
