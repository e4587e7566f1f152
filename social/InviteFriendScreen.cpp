/*
 * Shows the friends who can be invited into the waiting room, in one tab for Facebook and one for
 * the game. Open draws what is known already and fetches; OnList draws again when an answer comes.
 * While the page is enabled it fetches at a steady pace and follows the room, so whoever sits down
 * leaves the list.
 */
#include "social/InviteFriendScreen.h"

#include "account/SocialSignIn.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "engine/template/Templates.h"
#include "lobby/PrivateRoomSearchingScreen.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "menu/MenuPlans.h"
#include "net/PlayerProfile.h"
#include "social/FriendRequests.h"
#include "social/FriendRow.h"
#include "social/FriendScreenUIScript.h"

COMPONENT(InviteFriendScreen);

namespace {

bool IsHere(const std::string& userId) {
  auto& seated = TheMatch().playerJoined;
  return std::ranges::find(seated, userId, &PlayerJoinedData::_userId) != seated.end();
}

}  // namespace

void InviteFriendScreen::OnCreate() {
  BtnFbFriend->Object().FindBelow("icon")->Get<Image>()->SetArt("icons/sign-facebook");
  BtnFbFriend->onClick += {this, [this] { Open(ListType::FbFriend); }};
  BtnGameFriend->onClick += {this, [this] { Open(ListType::GameFriend); }};
  BtnFbLogin->onClick += Handler(this, &InviteFriendScreen::SignIn);
  closeBtn->onClick += {this, [] { ScreenFlow::Instance()->ShowPrevScreen(); }};
  shareBtn->onClick += {this, [] { PrivateRoomSearchingScreen::Share(); }};
}

// Without a match there is no room to invite to, so nothing is registered or fetched.
void InviteFriendScreen::OnEnable() {
  if (!LudoController::Instance()) return;  // looked at alone
  FriendRequests::Instance()->onList += Handler(this, &InviteFriendScreen::OnList);
  EventManager::Instance()->RegisterEvent(EMenuUI::UPDATECHALLENGEDATA,
                                          Handler(this, &InviteFriendScreen::OnRoom));
  Open(IsOnFacebook() ? ListType::FbFriend : ListType::GameFriend);
  CallEvery(FriendRequests::kFresh, FriendRequests::kFresh, &InviteFriendScreen::Fetch);
}

void InviteFriendScreen::OnDisable() {
  CancelCalls(&InviteFriendScreen::Fetch);
  // The singletons may be gone already when the game closes, hence the tests.
  if (auto requests = FriendRequests::Instance())
    requests->onList -= Handler(this, &InviteFriendScreen::OnList);
  if (auto events = EventManager::Instance())
    events->UnRegisterEvent(EMenuUI::UPDATECHALLENGEDATA, Handler(this, &InviteFriendScreen::OnRoom));
}

void InviteFriendScreen::Open(ListType tab) {
  open = tab;
  // Show goes first, because it fills friends, which decides below whether the loader is needed.
  Show();
  bool mustSignIn = tab == ListType::FbFriend && !IsOnFacebook();
  // Set before Fetch, which asks for nothing while this is shown.
  fbInfo->SetShown(mustSignIn);
  loading->SetShown(!mustSignIn && friends.empty());
  noFriends->Hide();
  Fetch();
}

void InviteFriendScreen::Fetch() {
  if (!fbInfo->IsShown()) FriendRequests::Instance()->Fetch(open);
}

void InviteFriendScreen::OnList(ListType tab, bool isKnown) {
  // An answer for the other tab is of no use to this one; switching tabs fetches anew.
  if (tab != open || fbInfo->IsShown()) return;
  Show();
  // Without an answer it is asked for again in a while.
  loading->SetShown(friends.empty() && !isKnown);
  noFriends->SetShown(friends.empty() && isKnown);
}

// Somebody has come or gone.
void InviteFriendScreen::OnRoom() {
  auto& match = TheMatch();
  // With four seats and four players joined there is nobody left to invite, so the page closes.
  if (int(match.playerJoined.size()) >= match.playerTap.NoOfPlayers)
    return ScreenFlow::Instance()->ShowPrevScreen();
  OnList(open, true);
}

void InviteFriendScreen::Show() {
  for (auto [tab, of] : {std::pair(BtnFbFriend, ListType::FbFriend), {BtnGameFriend, ListType::GameFriend}})
    tab->Object().FindBelow("chosen")->SetShown(of == open);
  auto& lists = OfPlayer<FriendLists>();
  friends.clear();
  if (open == ListType::GameFriend) friends = lists.GameFriendsList;
  if (open == ListType::FbFriend)
    for (auto& one : lists.fbFriendList) friends.push_back(*lists.Friend(one._userId));
  // Friends at the table are taken out here, which is why OnRoom needs a redraw.
  std::erase_if(friends, [](auto& one) { return IsHere(one._userId); });
  list->Show(int(friends.size()), [this](SceneObject& row, int item) {
    if (item < int(friends.size())) row.Get<FriendRow>()->ShowGuest(friends[size_t(item)]);
  });
}

// The page for it is in the menu: a room can't wait for that.
void InviteFriendScreen::SignIn() {
  // Both notes are left before the room is, so that they are there when the menu opens.
  FriendScreenUIScript::Remember(ListType::FbFriend);
  OfPlayer<MenuPlans>().openFriends = true;
  LudoController::Instance()->BackClicked();
}
