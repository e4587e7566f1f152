/*
 * Shows a seat's profile at once from what the table knows, then completes it with the server's
 * answer. Two things arrive independently, the profile and the friend list, and `ShowFriendship`
 * is run after each to decide between the add button, a text and nothing. `seat` is a copy taken
 * on enabling, and late answers are compared with its user id. What is registered in `OnEnable` is
 * taken back in `OnDisable`.
 */
#include "social/profile/GamePlayerProfilePopUp.h"

#include "app/BlockedPlayers.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/TheMatch.h"
#include "net/PlayerProfile.h"
#include "net/SocketController.h"
#include "net/SocketReply.h"
#include "social/FriendRequests.h"
#include "social/ReportPlayerScript.h"
#include "social/Reports.h"
#include "social/profile/ProfilePanel.h"

COMPONENT(GamePlayerProfilePopUp);

namespace {

constexpr double kPatience = 8, kPatienceForFriends = 5, kToRead = 3;

// What the table tells of a seat stands in a profile under the same names.
GetUserProfile::Data KnownOf(const PlayerJoinedData& seat) {
  GetUserProfile::Data known;
  ReadJson(ToTree(seat), known);
  return known;
}

}  // namespace

void GamePlayerProfilePopUp::OnCreate() {
  btnClose->onClick += {this, [] { ScreenFlow::Instance()->ShowPrevScreen(); }};
  btnAddFriend->onClick += Handler(this, &GamePlayerProfilePopUp::AddFriend);
  btnBlock->onChange += Handler(this, &GamePlayerProfilePopUp::BlockUser);
  reportPlayerBtn->onClick += Handler(this, &GamePlayerProfilePopUp::ReportPlayer);
  profile->btnEdit->Object().Hide();
  profile->btnBadge->SetUsable(false);
}

void GamePlayerProfilePopUp::OnEnable() {
  auto table = BoardController::Instance();
  if (!table) return;  // drawn alone
  seat = table->board.player[size_t(TheMatch().gameProfileIndex)].data;
  // Forgets the profile of the previous seat. Until a new one arrives, `ShowFriendship` offers
  // nothing.
  profiledata.reset();
  bool isOwn = seat._userId == ThePlayer().UserId();
  profile->ShowOnlyWho(isOwn ? ProfilePanel::OwnProfile() : KnownOf(seat));
  profile->ShowWaiting(true);
  others->SetShown(!isOwn);
  // The toggle is on while the player hears the other one, hence the negation. It is set silently
  // so that opening the popup does not run `BlockUser`.
  btnBlock->SetOnSilently(!BlockedPlayers().IsExists(seat._userId));
  // The id travels with the request, because `seat` may have changed by the time the answer is
  // here.
  SocketController::Emit(
      ESocketCallType::GetUserProfile, ProfileDataToGet{seat._userId, seat.isBot},
      {this, [this, id = seat._userId](const std::string& answer) { GetUserResponce(id, answer); }},
      kPatience);

  auto friends = FriendRequests::Instance();
  friends->onList += Handler(this, &GamePlayerProfilePopUp::OnFriendList);
  EventManager::Instance()->RegisterEvent(EClientEvent::FRIEND_REQUEST,
                                          Handler(this, &GamePlayerProfilePopUp::FriendRequestResponse));
  // No list is fetched for the player's own profile, so there is nothing to wait for.
  isFriendListDownload = isOwn;
  if (!isOwn) friends->Fetch(ListType::GameFriend);
  // If the list has not come after 5 seconds, the add button is no longer held back for it.
  CallLater(kPatienceForFriends, &GamePlayerProfilePopUp::StopWaitingForFriends);
  ShowFriendship();
}

void GamePlayerProfilePopUp::OnDisable() {
  CancelCalls(&GamePlayerProfilePopUp::StopWaitingForFriends);
  // A pending call makes `ShowFriendship` return early, so one left over would keep the next
  // seat's state from being drawn.
  CancelCalls(&GamePlayerProfilePopUp::ShowFriendship);
  if (auto friends = FriendRequests::Instance())
    friends->onList -= Handler(this, &GamePlayerProfilePopUp::OnFriendList);
  if (auto events = EventManager::Instance())
    events->UnRegisterEvent(EClientEvent::FRIEND_REQUEST,
                            Handler(this, &GamePlayerProfilePopUp::FriendRequestResponse));
}

// The report is written over this screen, which stays as it is below.
void GamePlayerProfilePopUp::OnFrame() {
  reportPlayerBtn->SetUsable(!OfPlayer<Reports>().reported.contains(seat._userId));
}

// An answer that comes late may be about somebody else's seat.
void GamePlayerProfilePopUp::GetUserResponce(const std::string& userId, const std::string& answer) {
  if (userId != seat._userId || !IsActive()) return;
  GetUserProfile reply;
  // An unreadable answer and one that is not `Done` end alike: waiting stops, what the table told
  // stays on display, and `profiledata` remains empty.
  if (!ReadJson(answer, reply) || reply.status != SocketStatus::Done) {
    profile->ShowWaiting(false);
    return SayFriendship("profile.unknown");
  }
  profiledata = reply.data;
  profile->Show(reply.data);
  ShowFriendship();
}

// Other lists come through the same event and say nothing about friends in the game.
void GamePlayerProfilePopUp::OnFriendList(ListType list, bool) {
  if (list == ListType::GameFriend) StopWaitingForFriends();
}

void GamePlayerProfilePopUp::StopWaitingForFriends() {
  isFriendListDownload = true;
  ShowFriendship();
}

// Only whoever is neither a friend nor asked already can be asked.
void GamePlayerProfilePopUp::ShowFriendship() {
  // `FriendRequestResponse` puts up a text for 3 seconds and sets this call to follow. Until then
  // a list or profile that arrives must not replace the text.
  if (IsCallDue(&GamePlayerProfilePopUp::ShowFriendship)) return;  // an answer is still being read
  auto& lists = OfPlayer<FriendLists>();
  // Both are hidden first, so each return below leaves just what it has shown itself.
  btnAddFriend->Object().Hide();
  friendText->Hide();
  if (!profiledata || seat._userId == ThePlayer().UserId()) return;
  if (lists.IsFriend(seat._userId)) return SayFriendship("profile.friends");
  // The request may be known from the server's profile or from the player's own lists; either is
  // enough.
  if (profiledata->isFriendReqSent || lists.WasAsked(seat._userId)) return SayFriendship("profile.sent");
  // Without the list, a friend could be taken for a stranger, so the button waits for it or for
  // the time limit.
  btnAddFriend->Object().SetShown(isFriendListDownload);
}

void GamePlayerProfilePopUp::SayFriendship(const char* term) {
  btnAddFriend->Object().Hide();
  friendText->Show();
  waitingText->SetTerm(term);
}

void GamePlayerProfilePopUp::AddFriend() {
  btnAddFriend->SetUsable(false);
  FriendRequests::Instance()->AddFriend(seat._userId, {this, [this, id = seat._userId](bool isSent) {
                                                         // Freed before the check on the seat: the same
                                                         // button serves the next profile and would otherwise
                                                         // stay disabled there.
                                                         btnAddFriend->SetUsable(true);
                                                         if (!IsActive() || id != seat._userId) return;
                                                         // A sent request closes the popup. A failed one
                                                         // decides afresh what to offer.
                                                         isSent ? ScreenFlow::Instance()->ShowPrevScreen()
                                                                : ShowFriendship();
                                                       }});
}

// Whoever was refused can ask again.
void GamePlayerProfilePopUp::FriendRequestResponse(ResponceFriendId answer) {
  if (answer.friendId != seat._userId) return;
  constexpr int kAccepted = 1;
  SayFriendship(answer.actionType == kAccepted ? "profile.friends" : "profile.declined");
  // The request has been answered, so it no longer counts as sent. After a refusal this lets the
  // add button return once the text has been read, unless the lists still hold the request.
  if (profiledata) profiledata->isFriendReqSent = false;
  CallLater(kToRead, &GamePlayerProfilePopUp::ShowFriendship);
}

// Takes the new state of the toggle: switched on lifts the block, switched off sets it.
void GamePlayerProfilePopUp::BlockUser(bool hearsThem) {
  BlockedPlayers blocked;
  hearsThem ? blocked.UnBlockAll(seat._userId) : blocked.BlockAll(seat._userId);
}

void GamePlayerProfilePopUp::ReportPlayer() {
  ReportPlayerScript::Open(
      {.userId = seat._userId, .name = seat.name, .pImg = seat.pImg, .frameId = seat.Equipped().frameId});
}
