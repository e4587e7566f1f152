#include "social/FriendOnlineNotificationManager.h"

#include <algorithm>

#include "app/CSocketRegisterEventListener.h"
#include "app/OfPlayer.h"
#include "app/Settings.h"
#include "engine/template/Templates.h"
#include "match/TheMatch.h"
#include "social/FriendRequests.h"
#include "social/GameInviteManager.h"

COMPONENT(FriendOnlineNotificationManager);

// On the screen of a match. Whoever plays alone has time for news of friends.
class FriendNewsInMatch : public Component {
  void OnStart() override {
    if (auto friends = FriendOnlineNotificationManager::Instance())
      friends->CheckForCurrentPage(TheMatch().Is(EGameType::COMPUTER) ? CurrentPages::PWCInGame
                                                                      : CurrentPages::None);
  }
};
COMPONENT(FriendNewsInMatch);

namespace {

constexpr double kPause = 1;  // between two banners, and before the first one on a page

struct OnlineFriends {
  std::vector<PlayerOnlineResponceData> OnlineFriendsList, OnlineShownFriendsList;  // to tell of, and told of
};

bool Has(const std::vector<PlayerOnlineResponceData>& list, const std::string& id) {
  return std::ranges::find(list, id, &PlayerOnlineResponceData::_id) != list.end();
}

// The lists of the friends' room needn't be asked for again. Whoever has just signed in has another name.
void ShowOnline(const PlayerOnlineResponceData& who) {
  auto& lists = OfPlayer<FriendLists>();
  auto mark = [&](auto& people, ListType list) {
    for (auto& one : people) {
      if (one._userId != who._id) continue;
      one.name = who.name;
      one.pImg = who.pImg;
      one.equippedItem = who.equippedItem;
      one.isOnline = true;
      FriendRequests::Instance()->onList(list, true);
    }
  };
  mark(lists.GameFriendsList, ListType::GameFriend);
  mark(lists.fbFriendList, ListType::FbFriend);
}

}  // namespace

void FriendOnlineNotificationManager::OnInstance() {
  CSocketRegisterEventListener::Instance()->Register(
      PushReceiver::FriendOnlineNotificationManager, ESocketCallType::FriendOnline,
      SocketCallback(this, &FriendOnlineNotificationManager::OnFriendOnline));
}

void FriendOnlineNotificationManager::CheckForCurrentPage(CurrentPages page) {
  CurrentPage = page;
  // Its button would lead out of whatever the player has begun.
  if (banner && page != CurrentPages::Menu) banner->Close();
  CancelCalls(&FriendOnlineNotificationManager::checkForNotification);
  if (page != CurrentPages::None) CallLater(kPause, &FriendOnlineNotificationManager::checkForNotification);
}

void FriendOnlineNotificationManager::OnFriendOnline(const std::string& push) {
  auto who = FromJson<PlayerOnlineResponceData>(push);
  ShowOnline(who);
  auto& [waiting, told] = OfPlayer<OnlineFriends>();
  bool isFull = int(std::max(waiting.size(), told.size())) >= iMaxNotifications;
  if (!Of<Settings>().notifOn || isFull || Has(waiting, who._id) || Has(told, who._id)) return;
  waiting.push_back(who);
  if (!IsCallDue(&FriendOnlineNotificationManager::checkForNotification)) checkForNotification();
}

void FriendOnlineNotificationManager::checkForNotification() {
  auto& [waiting, told] = OfPlayer<OnlineFriends>();
  if (CurrentPage == CurrentPages::None || banner || waiting.empty() || int(told.size()) >= iMaxNotifications)
    return;
  auto next = std::ranges::max_element(waiting, {}, &PlayerOnlineResponceData::pv);
  FriendNews news{.who = Person::Of(*next), .term = "invite.online"};
  news.who.isOnline = true;
  news.who.level = next->level;
  // From a match there is no way to the rooms.
  if (CurrentPage == CurrentPages::Menu)
    news.play = {this, [id = next->_id] { GameInviteManager::Instance()->Challenge(id); }};
  told.push_back(*next);
  waiting.erase(next);
  banner = FriendBanner::Show(news);
  if (banner)
    banner->onGone +=
        {this, [this] { CallLater(kPause, &FriendOnlineNotificationManager::checkForNotification); }};
}
