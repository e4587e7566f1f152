/*
 * Decides whether the menu's badge is lit: when there are more friend requests than the count
 * stored on the device, or an unread personal chat. Enabling fetches the requests, their arrival
 * leads through OnList to the check, and the result goes out as BADGE_NOTIFICATION, which
 * MainMenuUI listens for.
 */
#include "menu/MenuController.h"

#include <algorithm>

#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/OfPlayer.h"
#include "app/PreferenceKeys.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "net/PlayerProfile.h"
#include "social/FriendRequests.h"
#include "social/PersonalChatManager.h"

COMPONENT(MenuController);

namespace {

// The user id is part of the key, so accounts on one device keep separate counts.
std::string SeenKey() {
  return NameOf(EKey::SEEN_REQUEST_COUNT) + "_" + ThePlayer().UserId();
}

int SeenRequestCount() {
  return Of<Device>().Protected().GetInt(SeenKey());
}

int RequestCount() {
  return int(OfPlayer<FriendLists>().requests.size());
}

}  // namespace

void MenuController::OnInstance() {
  FriendRequests::Instance()->onList += Handler(this, &MenuController::OnList);
  EventManager::Instance()->RegisterEvent(EClientEvent::PERSONAL_CHAT,
                                          Handler(this, &MenuController::CheckForNotificationBadge));
}

void MenuController::OnEnable() {
  FriendRequests::Instance()->Fetch(ListType::Request);
}

// An answered one makes room for the next that is new.
void MenuController::OnList(ListType list, bool isKnown) {
  if (list != ListType::Request || !isKnown) return;
  // With 3 seen and one answered, 2 remain and 2 is stored. Left at 3, the next new request would
  // make 3 < 3, and no badge.
  if (RequestCount() < SeenRequestCount()) HaveSeenRequests();
  CheckForNotificationBadge();
}

void MenuController::HaveSeenRequests() {
  Of<Device>().Protected().Set(SeenKey(), RequestCount());
  CheckForNotificationBadge();
}

void MenuController::CheckForNotificationBadge() {
  bool isNews = SeenRequestCount() < RequestCount() || PersonalChatManager::Instance()->HasUnread();
  EventManager::Instance()->ExecuteEvent(EClientEvent::BADGE_NOTIFICATION, isNews);
}
