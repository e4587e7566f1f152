/*
 * Shows the players with the most stars, among friends or in the world, in one list that a toggle
 * switches. GetBoards sends three requests that don't wait for each other; each success stores its
 * part and calls Show, which draws what is there so far. Show counts the rows and Fill decides
 * what stands in each, so the two must agree about the order: players, heading, suggestions. If a
 * board can't be had, the requests are repeated after a pause.
 */
#include "social/LeaderboardPopup.h"

#include <algorithm>

#include "account/LoginManager.h"
#include "account/PlayerSession.h"
#include "account/SignInReward.h"
#include "account/SocialSignIn.h"
#include "app/GameConfig.h"
#include "app/NumberText.h"
#include "app/OfPlayer.h"
#include "app/PlayerPictures.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "base/Text.h"
#include "engine/template/Templates.h"
#include "items/ItemEffect.h"
#include "menu/MenuPlans.h"
#include "net/PlayerProfile.h"
#include "net/RestAPI.h"
#include "phone/SignInService.h"
#include "social/InviteFriends.h"

COMPONENT(LeaderboardRow);
COMPONENT(LeaderboardPopup);

namespace {

constexpr size_t kFewFriends = 5;
constexpr double kAsksAgain = 5;  // seconds

bool IsOwn(const Leaderboard::LeaderboardDataRoot& who) {
  return who._userId == ThePlayer().UserId();
}

}  // namespace

// --- A row ---

void LeaderboardRow::ShowOnly(SceneObject& part) {
  // Compares addresses, so part has to be one of these three objects; anything else would hide
  // them all.
  for (SceneObject* one : {heading.get(), ranked.get(), &suggestion->Object()}) one->SetShown(one == &part);
}

void LeaderboardRow::ShowHeading() {
  ShowOnly(*heading);
}

void LeaderboardRow::ShowSuggestion(const Request& who) {
  ShowOnly(suggestion->Object());
  suggestion->ShowRecent(who);
}

void LeaderboardRow::SetData(const Leaderboard::LeaderboardDataRoot& who) {
  constexpr int kMedals = 3;
  ShowOnly(*ranked);
  // Ranks 1 to 3 get a medal, so rank 2 shows "icons/medal-2". Rank 4 gets the plate, and so does
  // 0, the value of a record without a rank.
  bool hasMedal = who.rank >= 1 && who.rank <= kMedals;
  rankImage->Object().SetShown(hasMedal);
  if (hasMedal) rankImage->SetArt("icons/medal-" + std::to_string(who.rank));
  rankPlate->SetShown(!hasMedal);
  rankText->Set(NumberText(who.rank));
  GetProfileImageByPImg(who.pImg, *playerProfileImage);
  ShowFrame(*playerProfileFrameImage, who.equippedItem.frameId);
  face->SetArt(IsOwn(who) ? "ui/tile-gold" : "ui/tile-cream");
  if (IsOwn(who))
    playerProfileNameText->SetTerm("chat.you");
  else
    playerProfileNameText->Set(who.name);
  starCountText->Set(NumberText(who.stars));
}

// --- The boards ---

void LeaderboardPopup::OnCreate() {
  // Set silently, as a change would draw the board before GetBoards has begun.
  friendsBtn->SetOnSilently(true);
  friendsBtn->onChange += {this, [this](bool) {
                             // The other board is a different list, so the old position means
                             // nothing there.
                             board->Get<Scroll>()->SetPosition(0);
                             Show();
                           }};
  infoBtn->onClick += {this, [] { ScreenFlow::Instance()->ShowPopup(EPopup::LEADERBOARD_INFO_POPUP); }};
  fbLoginBtn->onClick += {this, [] {
                            if (TellIfOffline()) return;
                            OfPlayer<PlayerSession>().IsLoginSettings = true;
                            SocialSignIn::With(ELoginType::FACEBOOK)->Login();
                          }};
  inviteFbBtn->onClick += {this, [this] {
                             Get<PopupLinker>()->PopupClose();
                             InviteFriends();
                           }};
  // A login begins the menu anew.
  if (auto login = LoginManager::Instance())
    login->onLoginSuccessfully += {this, [] { OfPlayer<MenuPlans>().openStarBoard = true; }};
  SignInReward::Show(*fbRewardText, *fbRewardImage, "17");
  fbReward->SetShown(TheConfig().start.fbreward > 0);
  GetBoards();
}

void LeaderboardPopup::GetBoards() {
  GetSuggestions();
  GetList(NetworkConstant::FriendsLeaderboardList, &Leaderboard::Data::friendLBList, &friendListData);
  GetList(NetworkConstant::GlobalLeaderboardList, &Leaderboard::Data::globalLBList, &globalListData);
  Show();
}

// The member pointer picks the list out of the reply, and into names the field that keeps it. That
// field stays empty until a reply has come, which Show tells apart from a board without players.
void LeaderboardPopup::GetList(const char* path, Board Leaderboard::Data::*place,
                               std::optional<Board>* into) {
  auto found = [=, this](const CRestResponse& reply) {
    *into = reply.As<Leaderboard::Data>().*place;
    Show();
  };
  auto failed = [this](const CRestErrorResponse&) {
    // Stays set during the repeats, so the message stands instead of the loader until the list in
    // view arrives.
    isUnreachable = true;
    // Both boards can fail. Cancelling first leaves one repeat waiting instead of two.
    CancelCalls(&LeaderboardPopup::GetBoards);
    CallLater(kAsksAgain, &LeaderboardPopup::GetBoards);
    Show();
  };
  FacebookIdListData known{SignInService::FriendsOf(ThePlayer().FacebookID)};
  RestAPI::Call(path, "POST", known, {this, found}, {this, failed});
}

void LeaderboardPopup::GetSuggestions() {
  auto found = [this](const CRestResponse& reply) {
    friendSuggestionData = reply.As<std::vector<Request>>();
    Show();
  };
  // Has no handler for failure: without suggestions the board just ends after its players.
  RestAPI::Call(NetworkConstant::FriendSuggestionList, "POST", {this, found}, {});
}

void LeaderboardPopup::Show() {
  bool isFriends = friendsBtn->IsOn();
  auto& list = isFriends ? friendListData : globalListData;
  size_t rows = list ? list->size() : 0;
  // The player is on the friends' board too, so six rows mean five friends. With 3 rows and 4
  // suggestions the list has 3 + 1 + 4 = 8, the one being the heading.
  if (isFriends && list && rows <= kFewFriends + 1 && !friendSuggestionData.empty())
    rows += 1 + friendSuggestionData.size();
  board->Object().SetShown(list.has_value());
  board->Show(int(rows), [this](SceneObject& row, int item) { Fill(row, size_t(item)); });
  loaderObj->SetShown(!list && !isUnreachable);
  messageText->Object().SetShown(!list && isUnreachable);

  auto self = list ? std::ranges::find_if(*list, IsOwn) : Board::iterator();
  // The order of the tests matters: without a list, self belongs to none and must not be compared.
  // On the world's board the player's row is shown apart if the list has them.
  bool isInSight = isFriends || !list || self == list->end();
  own->Object().SetShown(!isInSight);
  if (!isInSight) own->SetData(*self);
  ShowWaysToFriends();
}

// The player stands on the friends' board as well.
void LeaderboardPopup::ShowWaysToFriends() {
  // One row is the player alone. They are offered the Facebook login, or, if signed in there, the
  // button to invite. With two rows or more the invitation is offered in either case.
  bool isAlone = friendListData && friendListData->size() <= 1;
  noFriendsAvailableText->SetShown(friendsBtn->IsOn() && isAlone && friendSuggestionData.empty());
  fbLoginBtn->Object().SetShown(friendsBtn->IsOn() && isAlone && !IsOnFacebook());
  inviteFbBtn->Object().SetShown(friendsBtn->IsOn() && friendListData && (!isAlone || IsOnFacebook()));
}

void LeaderboardPopup::Fill(SceneObject& object, size_t item) {
  auto& row = *object.Get<LeaderboardRow>();
  auto& list = friendsBtn->IsOn() ? friendListData : globalListData;
  if (!list) return;
  // For 3 players, items 0 to 2 are theirs, item 3 is the heading and item 4 the first suggestion.
  // The last test leaves a row alone that lies beyond the suggestions.
  if (item < list->size()) return row.SetData((*list)[item]);
  if (item == list->size()) return row.ShowHeading();
  if (size_t place = item - list->size() - 1; place < friendSuggestionData.size())
    row.ShowSuggestion(friendSuggestionData[place]);
}
