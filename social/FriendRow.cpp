/*
 * Fills one reusable row of the friends' lists with a person and decides which buttons stand
 * beside them. Except for a heading, whatever is shown first resets the row through Describe and
 * then names the allowed controls to Offer, which hides the others. The clicks read friendId when
 * they happen, so a row that passes to another person needs no new handlers. While the invite
 * button or the waiting mark stands there, OnFrame offers them again to keep the countdown and the
 * unread count current.
 */
#include "social/FriendRow.h"

#include <algorithm>

#include "app/OfPlayer.h"
#include "app/PlayerNameUtils.h"
#include "app/PlayerPictures.h"
#include "app/TimerUtility.h"
#include "engine/template/Templates.h"
#include "items/ItemEffect.h"
#include "social/FriendRequests.h"
#include "social/GameInviteManager.h"
#include "social/InvitedMatch.h"
#include "social/PersonalChatManager.h"
#include "social/PersonalChatUIScript.h"
#include "social/RemoveFriendConformationScreen.h"

COMPONENT(FriendRow);

void FriendRow::OnCreate() {
  chatBtn->onClick += {this, [this] { PersonalChatUIScript::Open(friendId); }};
  inviteBtn->onClick += {this, [this] { GameInviteManager::Instance()->Challenge(friendId); }};
  removeBtn->onClick += {this, [this] { RemoveFriendConformationScreen::Ask(friendId, friendName); }};
  addBtn->onClick += Handler(this, &FriendRow::AddFriend);
  acceptBtn->onClick += {this, [this] { Answer(true); }};
  rejectBtn->onClick += {this, [this] { Answer(false); }};
}

// A null among the wanted matches none of the eight controls, so a caller can leave one out by
// condition.
void FriendRow::Offer(std::initializer_list<SceneObject*> wanted) {
  for (SceneObject* one : {&chatBtn->Object(), &inviteBtn->Object(), waiting.get(), &removeBtn->Object(),
                           &addBtn->Object(), sentMark.get(), &acceptBtn->Object(), &rejectBtn->Object()})
    one->SetShown(std::ranges::find(wanted, one) != wanted.end());
}

// Undoes what the row's last use left behind, so that callers add only what differs. Clearing the
// invitation matters: with an old tableId in it, Answer would reply to a room instead of a friend
// request. The buttons aren't touched here, so an Offer has to follow.
void FriendRow::Describe(const std::string& id, const std::string& name, const std::string& picture,
                         int frame) {
  heading->Object().Hide();
  person->Show();
  price->Hide();
  status->Object().Hide();
  lit->Hide();
  isOnline->Object().Hide();
  bg->SetArt("ui/tile-cream");
  friendId = id;
  Object().SetName(id);  // a second tap isn't meant for who comes next in this row
  friendName = name;
  invitation = {};
  playerName->Set(PlayerNameUtils::FacebookName(name));
  GetProfileImageByPImg(picture, *profileImage);
  ShowFrame(*imgFrame, frame);
}

void FriendRow::DescribeWithPresence(const Request& who) {
  Describe(who._userId, who.name, who.pImg, who.equippedItem.frameId);
  isOnline->Object().Show();
  isOnline->SetArt(who.isOnline ? "ui/online" : "ui/offline");
  status->Object().Show();
  status->SetTerm(who.isOnline ? "25" : "26");
  bg->SetArt(who.isOnline ? "ui/tile-cream" : "ui/tile-lilac");
}

void FriendRow::ShowHeading(const char* term) {
  person->Hide();
  heading->Object().Show();
  heading->SetTerm(term);
}

void FriendRow::ShowFriend(const Request& who, bool edits) {
  DescribeWithPresence(who);
  // Hiding the invite button and the waiting mark also keeps OnFrame from bringing the play
  // buttons back.
  if (edits) return Offer({&removeBtn->Object()});
  OfferToPlay();
}

void FriendRow::ShowGuest(const Request& who) {
  // Nothing sets this back, so a row once used for a guest offers no chat from then on, also when
  // OnFrame offers anew.
  canWrite = false;
  ShowFriend(who);
}

// Who was invited can be invited again after a minute.
void FriendRow::OfferToPlay() {
  int left = GameInviteManager::Instance()->SecondsUntilNextInvitation(friendId);
  // With 42 seconds left the waiting mark takes the invite button's place; at 0 the button
  // returns.
  Offer({canWrite ? &chatBtn->Object() : nullptr, left > 0 ? waiting.get() : &inviteBtn->Object()});
  int letters = PersonalChatManager::Instance()->UnreadFrom(friendId);
  unread->SetShown(letters > 0);
  unreadCount->Set(std::to_string(letters));
  if (left > 0) waitingText->Set(TimerUtility::GetTimeWithoutIndiacator1(left));
}

void FriendRow::OnFrame() {
  // Only OfferToPlay offers either of these two, so rows for removing, asking or answering are
  // left alone.
  if (waiting->IsShown() || inviteBtn->Object().IsShown()) OfferToPlay();
}

void FriendRow::ShowRecent(const Request& who) {
  DescribeWithPresence(who);
  auto& lists = OfPlayer<FriendLists>();
  if (lists.IsFriend(who._userId)) return OfferToPlay();
  Offer({lists.WasAsked(who._userId) ? sentMark.get() : &addBtn->Object()});
}

void FriendRow::ShowRequest(const RequestResponceData& who) {
  Describe(who._userId, who.name, who.pImg, who.equippedItem.frameId);
  Offer({&acceptBtn->Object(), &rejectBtn->Object()});
  if (who.type != kRoomInvitation) return;
  // Kept for room invitations only; Answer tells the two kinds of request apart by whether a
  // tableId is there.
  invitation = who;
  bg->SetArt("ui/tile-gold");
  lit->Show();
  price->Show();
  ShowMatch(who, *LobbyAmount, *LobbyText);
}

void FriendRow::AddFriend() {
  addBtn->SetUsable(false);
  // The id is captured because the row may show somebody else when the reply comes. The button
  // becomes usable again in any case, but the sent mark appears only if the same person still
  // stands here and the lists say that they were asked.
  FriendRequests::Instance()->AddFriend(friendId,
                                        {this, [this, id = friendId](bool) {
                                           addBtn->SetUsable(true);
                                           if (id == friendId && OfPlayer<FriendLists>().WasAsked(id))
                                             Offer({sentMark.get()});
                                         }});
}

void FriendRow::Answer(bool isAccepted) {
  if (!invitation.tableId.empty())
    return GameInviteManager::Instance()->Answer(invitation,
                                                 isAccepted ? InviteAnswer::Accept : InviteAnswer::Reject);
  // Both buttons are locked until the reply, so that a second tap can't send another answer. They
  // are unlocked whether or not the server has done it.
  acceptBtn->SetUsable(false);
  rejectBtn->SetUsable(false);
  FriendRequests::Instance()->Answer(friendId, isAccepted, {this, [this](bool) {
                                                              acceptBtn->SetUsable(true);
                                                              rejectBtn->SetUsable(true);
                                                            }});
}
