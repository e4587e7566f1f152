#pragma once

#include "engine/core/Singleton.h"

enum class ListType;

// Tells the menu whether friends have done something that the player hasn't seen: asked, invited or written.
class FriendsBadge : public Singleton<FriendsBadge> {
 public:
  // The player has seen all requests that there are.
  void HaveSeenRequests();
  int NewRequests() const;

 private:
  void OnInstance() override;
  void OnEnable() override;
  void OnList(ListType list, bool isKnown);
  void CheckForNotificationBadge();
};
