#pragma once

#include <string>
#include <vector>

#include "engine/core/Operation.h"
#include "engine/core/Singleton.h"
#include "menu/InGameNotificationData.h"

// What a banner says beside its kind: the name of a goal, the level or star reached, or how far something has
// come.
struct BannerContents {
  std::string name;
  int value = 0, target = 0, reached = 0;
};

class InGameNotificationUI;

// Banners that slide in from above and tell of progress, whatever the player is doing. Each room tells of its
// own:
//
//   InGameNotifications::Instance()->ShowNotification(Notification_Type::Bank);
class InGameNotifications : public WholeRun<InGameNotifications> {
 public:
  // One of the same kind that stands already shows this instead, and stays as long again.
  void ShowNotification(Notification_Type type, const BannerContents& contents = {});
  // Whether one is seen or waits for its turn, and when one has gone.
  bool HasAny() const;
  Event<> onGone;

  TEMPLATE_FIELDS(NotificationPref)

 private:
  std::string NotificationPref;  // the template of a banner
  std::vector<Ref<InGameNotificationUI>> banners;
};
