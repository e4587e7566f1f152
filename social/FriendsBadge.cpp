/*
 * Works out whether friends have caused any news and sends the result as a BADGE_NOTIFICATION
 * event. News means more requests than the count stored as seen, or an unread chat. It is worked
 * out again when a list arrives, a profile is known, a chat event comes or the requests have been
 * seen.
 */
#include "social/FriendsBadge.h"

#include <algorithm>

#include "account/LoginManager.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/OfPlayer.h"
#include "app/PreferenceKeys.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "net/PlayerProfile.h"
#include "social/FriendRequests.h"
#include "social/PersonalChatManager.h"

COMPONENT(FriendsBadge);

namespace {

// With the user's id in the key, accounts that share a device keep separate counts.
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

void FriendsBadge::OnInstance() {
  FriendRequests::Instance()->onList += Handler(this, &FriendsBadge::OnList);
  // What was seen before is known only once it is known who plays.
  LoginManager::Instance()->onProfile += Handler(this, &FriendsBadge::CheckForNotificationBadge);
  EventManager::Instance()->RegisterEvent(EClientEvent::PERSONAL_CHAT,
                                          Handler(this, &FriendsBadge::CheckForNotificationBadge));
}

void FriendsBadge::OnEnable() {
  FriendRequests::Instance()->Fetch(ListType::Request);
}

// An answered one makes room for the next that is new.
void FriendsBadge::OnList(ListType list, bool isKnown) {
  if (!isKnown) return;
  // With 5 seen and two of them answered, 3 remain. If the stored count stayed at 5, the next two
  // requests would go unnoticed.
  if (list == ListType::Request && RequestCount() < SeenRequestCount()) HaveSeenRequests();
  CheckForNotificationBadge();
}

void FriendsBadge::HaveSeenRequests() {
  Of<Device>().Protected().Set(SeenKey(), RequestCount());
  CheckForNotificationBadge();
}

int FriendsBadge::NewRequests() const {
  // Before the first fetch the list can be shorter than the stored count, which must not give a
  // negative number.
  return std::max(0, RequestCount() - SeenRequestCount());
}

void FriendsBadge::CheckForNotificationBadge() {
  bool isNews = NewRequests() > 0 || PersonalChatManager::Instance()->HasUnread();
  EventManager::Instance()->ExecuteEvent(EClientEvent::BADGE_NOTIFICATION, isNews);
}
