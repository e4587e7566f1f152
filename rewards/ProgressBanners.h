#pragma once

#include "engine/core/Singleton.h"
#include "menu/InGameNotificationData.h"

// Tells with a banner what the server says that the player has reached: goals before levels before chests,
// one after another.
class ProgressBanners : public WholeRun<ProgressBanners> {
 private:
  void OnInstance() override;
  void OnStart() override;
  void OnPush(const std::string& push);
  void ShowNext();
  void Show(Notification_Type type, const NotificationData& data);
  void ShowGoal(const NotificationData& goal);

  bool isLanding = false;  // a prize, when it was last looked
};
