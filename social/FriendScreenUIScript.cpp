/*
 * Runs the four tabs of the friends' room: it fetches the open tab's list, turns it into rows and
 * shows whether that list is loading, empty, filled or in need of a sign-in. Open chooses the tab
 * and starts the fetch; the reply reaches OnList, which notes in isKnown whether the server
 * answered and calls Show. Show has FindRows build the rows anew and hands Fill to the long list
 * as its callback. A row holds only a list and a place in it, while the people stay in the
 * player's FriendLists, so rows must be found again after those lists change.
 */
#include "social/FriendScreenUIScript.h"

#include "account/LoginManager.h"
#include "account/SignInReward.h"
#include "account/SocialSignIn.h"
#include "app/GameConfig.h"
#include "app/NoInternetPopup.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "base/Text.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "menu/MenuPlans.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "social/FriendRequests.h"
#include "social/FriendRow.h"
#include "social/FriendsBadge.h"
#include "social/InviteFriends.h"

COMPONENT(FriendScreenUIScript);

namespace {

// What differs from tab to tab. The stored text names the tab on the device: if it is changed, a
// tab remembered under the old text is no longer found and OnEnable falls back to its default.
struct Tab {
  ListType list;
  const char *stored, *title, *icon, *empty;
};
constexpr Tab kTabs[] = {
    {ListType::FbFriend, "FB_FRIEND", "friends.facebook", "icons/sign-facebook", "727"},
    {ListType::GameFriend, "GAME_FRIEND", "home.friends", "icons/friends", "726"},
    {ListType::Recent, "RECENT", "friends.recent", "icons/clock", "friends.no-recent"},
    {ListType::Request, "REQUEST", "friends.requests", "icons/bell", "friends.no-requests"},
};
constexpr const char* kOpenTab = "CurrentScreen";

// Each list passed here needs its line in kTabs, since the search result is used without a test
// for the end.
const Tab& TabOf(ListType list) {
  return *std::ranges::find(kTabs, list, &Tab::list);
}

}  // namespace

void FriendScreenUIScript::OnCreate() {
  auto opens = [this](Button& tab, ListType list) {
    tab.Object().FindBelow("icon")->Get<Image>()->SetArt(TabOf(list).icon);
    tab.onClick += {this, [this, list] { Open(list); }};
  };
  opens(*BtnFbFriend, ListType::FbFriend);
  opens(*BtnGameFriend, ListType::GameFriend);
  opens(*BtnRequest, ListType::Request);
  opens(*BtnRecent, ListType::Recent);
  BtnEdit->onClick += {this, [this] {
                         edits = !edits;
                         Show();
                       }};
  BtnAddFriends->onClick += Handler(this, &FriendScreenUIScript::FindMore);
  emptyBtn->onClick += Handler(this, &FriendScreenUIScript::FindMore);
  BtnFbLogin->onClick += Handler(this, &FriendScreenUIScript::SignIn);
  BtnFbInvite->onClick += {this, [] { InviteFriends(); }};
  // Typing only filters what has been loaded already; nothing is fetched for it.
  searchField->onChange += {this, [this](std::string) { Show(); }};
}

void FriendScreenUIScript::OnEnable() {
  if (!FriendRequests::Instance()) return;
  // Listening begins before Open asks the server, so that no answer can come too early to be
  // heard.
  FriendRequests::Instance()->onList += Handler(this, &FriendScreenUIScript::OnList);
  LoginManager::Instance()->onLoginSuccessfully += Handler(this, &FriendScreenUIScript::ComeBack);
  SignInReward::Show(*fbRewardText, *fbRewardImage, "17");
  fbReward->SetShown(TheConfig().start.fbreward > 0);
  std::string last = Of<Device>().Protected().GetText(kOpenTab);
  auto tab = std::ranges::find(kTabs, last, &Tab::stored);
  // A stored text that fits no tab opens the Facebook friends for those who are signed in there,
  // and the game's friends for others.
  Open(tab == std::end(kTabs) ? (IsOnFacebook() ? ListType::FbFriend : ListType::GameFriend) : tab->list);
  // The requests are needed on the other tabs too, for the number on their tab button.
  if (open != ListType::Request) FriendRequests::Instance()->Fetch(ListType::Request);
  // Fetch reads the open tab at each call, so changing tabs needs no new timer.
  CallEvery(FriendRequests::kFresh, FriendRequests::kFresh, &FriendScreenUIScript::Fetch);
}

void FriendScreenUIScript::Fetch() {
  FriendRequests::Instance()->Fetch(open);
  // Below the requests stand people to ask.
  if (open == ListType::Request) FriendRequests::Instance()->Fetch(ListType::Recent);
}

// Either singleton may be gone by now, so each is tested before its handler is taken off.
void FriendScreenUIScript::OnDisable() {
  CancelCalls(&FriendScreenUIScript::Fetch);
  if (auto requests = FriendRequests::Instance())
    requests->onList -= Handler(this, &FriendScreenUIScript::OnList);
  if (auto login = LoginManager::Instance())
    login->onLoginSuccessfully -= Handler(this, &FriendScreenUIScript::ComeBack);
}

void FriendScreenUIScript::Remember(ListType list) {
  Of<Device>().Protected().Set(kOpenTab, TabOf(list).stored);
}

// isKnown has three states for a list: no entry while the first answer is awaited, false when none
// could be had, true once the list has come. Offline the false stays, and ShowEmpty tells of it;
// online the entry is removed, so that the loading sign can show.
void FriendScreenUIScript::Open(ListType list) {
  open = list;
  edits = false;
  Remember(list);
  searchField->SetValue("");
  isKnown[list] = false;  // until somebody can be asked
  if (!TellIfOffline()) {
    // This has to come before Fetch, or it could wipe out an answer that is already noted.
    isKnown.erase(list);
    Fetch();
  }
  ParentList->Get<Scroll>()->SetPosition(0);
  ParentList->Arrive();
  Show();
}

// Answers for lists other than the open one arrive here as well, and each is noted under its own
// list. Whichever it is, the requests count as seen if their tab is open.
void FriendScreenUIScript::OnList(ListType list, bool known) {
  isKnown[list] = known;
  Show();
  if (open == ListType::Request) FriendsBadge::Instance()->HaveSeenRequests();
}

void FriendScreenUIScript::Show() {
  auto& lists = OfPlayer<FriendLists>();
  title->SetTerm(TabOf(open).title);
  for (auto [tab, list] : {std::pair(BtnFbFriend, ListType::FbFriend),
                           {BtnGameFriend, ListType::GameFriend},
                           {BtnRequest, ListType::Request},
                           {BtnRecent, ListType::Recent}})
    tab->Object().FindBelow("chosen")->SetShown(list == open);
  int news = FriendsBadge::Instance()->NewRequests();
  requestNotificationBadge->SetShown(news > 0 && open != ListType::Request);
  requestCount->Set(std::to_string(news));

  // The rows come first, because the edit button, the loading sign and the empty notice depend on
  // whether there are any.
  FindRows();
  // For Facebook the whole list is tested and not the rows: otherwise a search without a hit would
  // hide its own field.
  bool canSearch = open == ListType::GameFriend ||
                   (open == ListType::FbFriend && IsOnFacebook() && !lists.fbFriendList.empty());
  bool mustSignIn = open == ListType::FbFriend && !IsOnFacebook();
  headerpanel->SetShown(canSearch);
  BtnEdit->Object().SetShown(open == ListType::GameFriend);
  BtnEdit->SetUsable(!rows.empty());
  BtnAddFriends->Object().SetShown(open == ListType::GameFriend);
  fbInfo->SetShown(mustSignIn);
  BtnFbInvite->Object().SetShown(open == ListType::FbFriend && !mustSignIn);
  // A repeated fetch doesn't bring the loading sign back, as the list keeps its entry in isKnown.
  loading->SetShown(!mustSignIn && rows.empty() && !isKnown.contains(open));
  ParentList->Object().SetShown(!mustSignIn);
  ParentList->Show(int(rows.size()), [this](SceneObject& row, int item) { Fill(row, item); });
  ShowEmpty();
}

void FriendScreenUIScript::FindRows() {
  auto& lists = OfPlayer<FriendLists>();
  rows.clear();
  // Case and outer spaces don't count: " Ann " becomes "ann" and finds "Joanna". An empty search
  // lets everybody through.
  std::string wanted = ToLower(Trim(searchField->Value()));
  // The place is the one in the full list, not among the hits: if only the third of five names
  // fits, its row has place 2, and there Fill finds the person.
  auto add = [&](ListType list, const auto& people) {
    for (size_t i = 0; i < people.size(); ++i)
      if (wanted.empty() || ToLower(people[i].name).find(wanted) != std::string::npos)
        rows.push_back({list, int(i)});
  };
  if (open == ListType::FbFriend) add(open, lists.fbFriendList);
  if (open == ListType::GameFriend) add(open, lists.GameFriendsList);
  // Who is a friend on Facebook too stands only there.
  if (open == ListType::GameFriend && IsOnFacebook())
    std::erase_if(rows, [&](const Row& row) {
      return lists.IsFacebookFriend(lists.GameFriendsList[size_t(row.place)]._userId);
    });
  if (open == ListType::Recent) add(open, lists.RecentPlayerList);
  if (open == ListType::Request) {
    add(open, lists.requests);
    // The heading goes in before it is known whether anybody follows. If nobody does, it is still
    // the last row, and its place of -1 has it taken out again below.
    rows.push_back({ListType::Recent, -1});
    // Friends need no suggestion, nor does anybody whose request already stands above.
    auto isThere = [&](const std::string& userId) {
      return lists.IsFriend(userId) ||
             std::ranges::find(lists.requests, userId, &RequestResponceData::_userId) != lists.requests.end();
    };
    for (size_t i = 0; i < lists.RecentPlayerList.size(); ++i)
      if (!isThere(lists.RecentPlayerList[i]._userId)) rows.push_back({ListType::Recent, int(i)});
    if (rows.back().place < 0) rows.pop_back();
  }
}

void FriendScreenUIScript::ShowEmpty() {
  // Relies on Show having set fbInfo and found the rows before.
  bool isEmpty = rows.empty() && isKnown.contains(open) && !fbInfo->IsShown();
  emptyInfo->SetShown(isEmpty);
  if (!isEmpty) return;
  bool isSearch = !searchField->Value().empty();
  // A search without a hit is named first, then a list that came but is empty, and last a server
  // that gave no answer.
  emptyText->SetTerm(isSearch ? "725" : isKnown[open] ? TabOf(open).empty : "629");
  bool hasOwnButton = open == ListType::FbFriend;
  // Looking for more people is offered only when the list is known to be empty, not after a failed
  // fetch. The Facebook tab has its invite button instead.
  emptyBtn->Object().SetShown(!isSearch && !hasOwnButton && isKnown[open]);
}

void FriendScreenUIScript::Fill(SceneObject& row, int item) {
  // The lists may have shrunk since the rows were found, so item and place are both checked
  // against the present sizes. A row that no longer fits is left as it was.
  if (item >= int(rows.size())) return;
  auto& lists = OfPlayer<FriendLists>();
  auto [list, place] = rows[size_t(item)];
  auto& shown = *row.Get<FriendRow>();
  auto in = [place = size_t(place)](const auto& people) { return place < people.size(); };
  if (place < 0) return shown.ShowHeading("friends.know-them");
  if (list == ListType::FbFriend && in(lists.fbFriendList))
    shown.ShowFriend(*lists.Friend(lists.fbFriendList[size_t(place)]._userId));
  if (list == ListType::GameFriend && in(lists.GameFriendsList))
    shown.ShowFriend(lists.GameFriendsList[size_t(place)], edits);
  if (list == ListType::Recent && in(lists.RecentPlayerList))
    shown.ShowRecent(lists.RecentPlayerList[size_t(place)]);
  if (list == ListType::Request && in(lists.requests)) shown.ShowRequest(lists.requests[size_t(place)]);
}

void FriendScreenUIScript::FindMore() {
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::SEARCHPLAYERSCREEN);
}

void FriendScreenUIScript::SignIn() {
  if (!InternetReachability::Instance()->IsReachable())
    return NoInternetPopup::Show(NoInternetPopup::NoSignIn);
  if (TellIfOffline()) return;
  SocialSignIn::With(ELoginType::FACEBOOK)->Login();
}

// A login begins the menu anew.
void FriendScreenUIScript::ComeBack() {
  OfPlayer<MenuPlans>().openFriends = true;
}
