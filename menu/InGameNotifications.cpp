/*
 * Keeps at most one standing banner of a kind: a repeat goes to the banner already there, while
 * another kind gets a new copy of the template.
 */
#include "menu/InGameNotifications.h"

#include <algorithm>

#include "app/Settings.h"
#include "engine/template/Templates.h"
#include "menu/InGameNotificationUI.h"

COMPONENT(InGameNotifications);

void InGameNotifications::ShowNotification(Notification_Type type, const BannerContents& contents) {
  if (!Of<Settings>().notifOn || type == Notification_Type::None) return;
  // A banner that is gone leaves an empty reference; unless these go first, the loop below would
  // call Type() through one.
  std::erase_if(banners, [](auto& banner) { return !banner; });
  for (auto& banner : banners)
    if (banner->Type() == type) return banner->Show(type, contents);
  auto banner = Of<Templates>().Copy<InGameNotificationUI>(NotificationPref, Banner::Queue());
  if (!banner) return;
  banner->Get<Banner>()->onGone += {this, [this] { onGone(); }};
  banners.push_back(banner);
  banner->Show(type, contents);
}

bool InGameNotifications::HasAny() const {
  return std::ranges::any_of(banners, [](auto& banner) { return bool(banner); });
}
