#pragma once

#include <string>
#include <vector>

#include "engine/core/Singleton.h"
#include "menu/InGameNotificationData.h"

// What a banner says beside its kind: the name of a goal, the level or star reached, or how far something has
// come.
struct BannerContents {
  std::string name;
  int value = 0, target = 0, reached = 0;
};

class InGameNotificationUI;

// Banners that slide in from above and tell of progress, whatever the player is doing. Those of the server
// come one after another, goals before levels before chests.
class InGameNotifications : public WholeRun<InGameNotifications> {
 public:
  // One of the same kind that stands already shows this instead, and stays as long again.
  void ShowNotification(Notification_Type type, const BannerContents& contents = {});

  // Which milestone comes next; asked anew whenever their list has come.
  void SetNextMilestone();
  // Tells of it once the stars have reached it.
  void CheckFor_StarMileStone();
  // No shields left.
  void CheckFor_Protection(int shields);
  // Tells of the bank when it will be full; asked anew whenever it has changed.
  void CheckFor_BankFull();

  TEMPLATE_FIELDS(NotificationPref)

 private:
  void OnInstance() override;
  void OnStart() override;
  void NotificationCallback(const std::string& push);
  void callShowNotification();
  void Show(Notification_Type type, const NotificationData& data);
  void CheckFor_DailyGoal(const NotificationData& goal);
  void BankFull();

  std::string NotificationPref;  // the template of a banner
  std::vector<Ref<InGameNotificationUI>> banners;
  bool isLanding = false;  // a prize, when it was last looked
};
