/*
 * Keeps the player's FriendLists in step with the server and tells the listeners of onList whether
 * each fetch worked. Two of the lists come over REST and two over the socket, but both ways end in
 * Take, which stores the rows. Sign-in, unlinking and each new connection start fetches.
 * AddFriend, Answer and Remove send a wish and change the local lists only after the reply, then
 * report through their callback.
 */
#include "social/FriendRequests.h"

#include <set>

#include "account/LoginManager.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/LocalizationManager.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/Settings.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "engine/template/Templates.h"
#include "match/TheMatch.h"
#include "net/CSocketHandler.h"
#include "net/PlayerProfile.h"
#include "net/RestAPI.h"
#include "net/SocketController.h"
#include "net/SocketReply.h"
#include "phone/SignInService.h"
#include "social/FriendBanner.h"
#include "social/PersonalChatManager.h"

COMPONENT(FriendRequests);

namespace {

constexpr double kPatience = 8;
// Reply statuses beside those of SocketStatus: nobody has this number, and the two are friends
// already.
constexpr int kNobody = 404, kFriends = 409;

void Say(const char* message) {
  ToastManager::Instance()->ShowToast(message);
}

// With a face where the player knows it.
void SaySent(const std::string& userId) {
  // Generic because the two lists hold different records. True only if a banner really appeared,
  // so an unknown player or switched-off notices lead to the plain toast.
  auto tells = [&](const auto& people) {
    for (auto& one : people)
      if (one._userId == userId)
        return bool(FriendBanner::Show({.who = Person::Of(one), .term = "890", .mark = "icons/check-badge"}));
    return false;
  };
  if (!tells(OfPlayer<FriendLists>().RecentPlayerList) && !tells(TheMatch().playerJoined))
    Say("Friend request send");
}

// The term comes from the server's message. With notices off no banner appears, and the same text
// is shown as a toast.
void SayFull(const std::string& term) {
  auto texts = LocalizationManager::Instance();
  bool isSeen = bool(FriendBanner::Show(
      {.who = {.name = texts->GetTerm("home.friends")}, .term = term, .icon = "icons/friends"}));
  if (!isSeen) ToastManager::Instance()->ShowToast(texts->GetTerm(term));
}

// Whoever has typed a number reads how to mend it; over a board that is played on a word must do.
void SayNobody() {
  if (IsIn(EScene::Menu))
    ScreenFlow::Instance()->ShowPopup(EPopup::NOPLAYERFOUND);
  else
    Say("No player found");
}

}  // namespace

void FriendRequests::OnStart() {
  // Both of these go over REST. The lists that go over the socket are asked for in OnSocket.
  LoginManager::Instance()->onPlayer += {this, [this] {
                                           Fetch(ListType::GameFriend);
                                           Fetch(ListType::Request);
                                         }};
  LoginManager::Instance()->onUnlinked += {this, [this] { Fetch(ListType::FbFriend); }};
  CSocketHandler::Instance()->SocketConnectionActions += Handler(this, &FriendRequests::OnSocket);
}

void FriendRequests::OnSocket(SOCKET_STATE state) {
  if (state != SOCKET_STATE::Connected) return;
  FetchNews();
  // Friends from Facebook can write and invite once the server has heard of them.
  if (!ThePlayer().FacebookID.Get().empty()) Fetch(ListType::FbFriend);
}

// The server doesn't repeat who has asked or answered while this player had no connection.
void FriendRequests::FetchNews() {
  for (ListType list : {ListType::GameFriend, ListType::Request, ListType::Recent}) Fetch(list);
}

// Stores the rows in the list that place points to. If the answer can't be read, the old rows stay
// and the listeners are told false.
template <class Row>
void FriendRequests::Take(ListType list, std::vector<Row> FriendLists::*place, int number,
                          const std::string& answer) {
  // Only the latest fetch of a list counts. If fetch 5 starts while 4 is still out, the answer to
  // 4 is dropped even when it arrives first, so old rows can't replace newer ones.
  if (number != asked[list]) return;
  SocketReply<std::vector<Row>> reply;
  bool isKnown = ReadJson(answer, reply);
  auto& lists = OfPlayer<FriendLists>();
  if (isKnown) lists.*place = std::move(reply.data);
  if (list == ListType::Recent) {
    std::set<std::string> known;
    // Keeps the first row of each player, then moves those online to the front without changing
    // the order otherwise. A offline, B online, A again and C online become B, C, A.
    std::erase_if(lists.RecentPlayerList, [&](auto& one) { return !known.insert(one._userId).second; });
    std::ranges::stable_partition(lists.RecentPlayerList, &Request::isOnline);
  }
  // A newer server may have more to ask than this game can show.
  if (list == ListType::Request)
    std::erase_if(lists.requests,
                  [](auto& one) { return one.type != kRoomInvitation && one.type != kFriendRequest; });
  onList(list, isKnown);
}

void FriendRequests::Fetch(ListType list) {
  // Each list has its own count, and the callbacks hold a copy of the number to compare with it
  // later.
  int number = ++asked[list];
  auto ask = [&](const char* path, auto place) {
    RestAPI::Call(path, "GET",
                  {this, [=, this](const CRestResponse& reply) { Take(list, place, number, reply.Data); }},
                  {this, [=, this](const CRestErrorResponse& reply) {
                     // The failure of an outdated fetch isn't reported, since a newer one decides
                     // what the listeners hear.
                     if (number == asked[list]) onList(list, false);
                     // Passes on FetchNews, which asks for three lists and not just the one that
                     // failed.
                     LoginManager::Instance()->AskAgain(reply, Handler(this, &FriendRequests::FetchNews));
                   }});
  };
  auto emit = [&](ESocketCallType event, const auto& body, auto place) {
    SocketController::Emit(event, body,
                           {this,
                            [=, this](const std::string& answer) {
                              // Reads the status first, with the data left as plain Json, so a
                              // refusal needn't contain a list of rows. The stored list is left
                              // alone then.
                              if (FromJson<SocketReply<Json>>(answer).status != SocketStatus::Done) {
                                if (number == asked[list]) onList(list, false);
                                return;
                              }
                              Take(list, place, number, answer);
                            }},
                           kPatience);
  };
  if (list == ListType::GameFriend) ask(NetworkConstant::gameFriendList, &FriendLists::GameFriendsList);
  if (list == ListType::Request) ask(NetworkConstant::friendRequest, &FriendLists::requests);
  if (list == ListType::Recent)
    emit(ESocketCallType::GetRecentFriendList, GetUserId{ThePlayer().UserId()},
         &FriendLists::RecentPlayerList);
  // Sends the ids of the Facebook friends; the answer holds those who have a player here.
  if (list == ListType::FbFriend)
    emit(ESocketCallType::GetFacebookFriendUserid,
         FacebookIdListData{SignInService::FriendsOf(ThePlayer().FacebookID)}, &FriendLists::fbFriendList);
}

// Offline, done runs with false before this returns; otherwise it runs after the reply has been
// dealt with.
void FriendRequests::AddFriend(const std::string& userId, Done done) {
  if (TellIfOffline()) return done(false);
  auto answered = [=, this](const std::string& answer) {
    auto reply = FromJson<FriedRequestData>(answer);
    // The status alone isn't enough: the server also answers Done when the friend limit kept it
    // from asking.
    bool isSent = reply.status == SocketStatus::Done && !reply.data.friendLimitReached;
    auto& lists = OfPlayer<FriendLists>();
    // Perhaps by another phone, or before the game was started anew.
    bool isAsked = (isSent && !reply.data.areFriends) || reply.status == SocketStatus::Refused;
    // A refused request counts as asked, because one is already standing. One that made both
    // friends at once doesn't, since nothing is left to wait for. The check keeps an id from being
    // entered twice.
    if (isAsked && !lists.WasAsked(userId)) lists.friendRequestSendList.push_back(userId);
    if (isSent) {
      if (!reply.data.areFriends)
        SaySent(userId);
      else if (!Of<Settings>().notifOn)  // then the push tells nothing
        Say("You both are friends");
      // If the other had asked as well, there is now a new friend and one request less.
      Fetch(ListType::GameFriend);
      Fetch(ListType::Request);
    } else if (reply.status == SocketStatus::Done) {
      SayFull(reply.data.message);
    } else if (reply.status == kNobody) {
      SayNobody();
    } else {
      Say(reply.status == SocketStatus::Refused ? "Friend request has been send already"
          : reply.status == kFriends            ? "You both are friends"
                                                : "Something Went Wrong");
    }
    // Comes last, so the callback already finds the player among those asked.
    done(isSent);
  };
  SocketController::Emit(ESocketCallType::AddFriend, AddFriendId{.friendId = userId}, {this, answered},
                         kPatience);
}

// An answered request leaves the list only once the server has heard of it; one that it no longer knows, too.
void FriendRequests::Answer(const std::string& userId, bool isAccepted, Done done) {
  if (TellIfOffline()) return done(false);
  ResponceFriendId given{.friendId = userId, .actionType = isAccepted ? 1 : 0};
  auto answered = [=, this](const std::string& answer) {
    auto reply = FromJson<FriedRequestData>(answer);
    bool isDone = reply.status == SocketStatus::Done && !reply.data.friendLimitReached;
    if (isDone || reply.status == kNobody) {
      // Compares the type too, so an invitation to a room from the same player stays.
      std::erase_if(OfPlayer<FriendLists>().requests,
                    [&](auto& one) { return one.type == kFriendRequest && one._userId == userId; });
      onList(ListType::Request, true);
    }
    if (isDone && isAccepted) Fetch(ListType::GameFriend);
    // Sent for a rejection as well; listeners tell the two apart by actionType. The request has
    // left the list by then.
    if (isDone) EventManager::Instance()->ExecuteEvent(EClientEvent::FRIEND_REQUEST, given);
    // At the friend limit the request stays in the list and can be answered later.
    if (reply.status == SocketStatus::Done && !isDone) SayFull(reply.data.message);
    // A request that the server no longer knows disappears without a message, though done still
    // gets false.
    if (reply.status != SocketStatus::Done && reply.status != kNobody) {
      Say("Something Went Wrong");
      for (ListType list : {ListType::GameFriend, ListType::Request}) Fetch(list);  // it may have arrived
    }
    done(isDone);
  };
  SocketController::Emit(ESocketCallType::AddFriendRequestResponce, given, {this, answered}, kPatience);
}

void FriendRequests::Remove(const std::string& userId, Done done) {
  if (TellIfOffline()) return done(false);
  auto removed = [=, this] {
    auto& lists = OfPlayer<FriendLists>();
    // Leaves fbFriendList alone, so IsFriend stays true for somebody who is also a friend on
    // Facebook.
    std::erase_if(lists.GameFriendsList, [&](auto& one) { return one._userId == userId; });
    // Otherwise WasAsked would still report the old request after the friendship has ended.
    std::erase(lists.friendRequestSendList, userId);
    PersonalChatManager::Instance()->DeleteLocalPersonalChatData(userId);
    onList(ListType::GameFriend, true);
    done(true);
  };
  auto failed = [=, this] {
    Say("Something Went Wrong");
    Fetch(ListType::GameFriend);  // it may have arrived
    done(false);
  };
  constexpr const char* kRemove = "0";
  // Any successful response counts as removed; its content isn't read.
  RestAPI::Call(NetworkConstant::acknowledgeRequest, "POST", CAckData{userId, kRemove},
                {this, [removed](const CRestResponse&) { removed(); }},
                {this, [failed](const CRestErrorResponse&) { failed(); }});
}
