#pragma once

#include "app/Singleton.h"

struct CRestResponse;

// Tells the menu whether there are friend requests that the player hasn't seen.
class MenuController : public Singleton<MenuController> {
 public:
  void CheckForNotificationBadge();
  // How many the player has seen.
  int SeenRequestCount() const;
  void SetSeenRequestCount(int count);
  void UpdateSeenRequestCount();  // one was answered

 private:
  void OnEnable() override { CheckForNotificationBadge(); }
  void OnPendingRequests(const CRestResponse& reply);
};
