#pragma once

#include "engine/core/Singleton.h"
#include "social/FriendBanner.h"

// Where the player is, as far as news of friends are welcome there: at home, or in a match against the
// computer.
enum class CurrentPages { None, Menu, PWCInGame };

// Tells of friends who come online: one after another, each of them once, and not too many. Whoever comes
// while the player is busy is told of later.
class FriendOnlineNotificationManager : public WholeRun<FriendOnlineNotificationManager> {
 public:
  void CheckForCurrentPage(CurrentPages page);
  int iMaxNotifications = 3;  // in one run
  OPTIONAL_FIELDS(iMaxNotifications)

 private:
  void OnInstance() override;
  void OnFriendOnline(const std::string& push);
  void checkForNotification();

  CurrentPages CurrentPage = CurrentPages::None;
  Ref<Banner> banner;
};
