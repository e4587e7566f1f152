#pragma once

#include "engine/ui/Button.h"
#include "social/FriendRecords.h"

// A person in a list of the friends' room: who it is, and what can be done with them there.
class FriendRow : public Component {
 public:
  // A friend, from Facebook too; with `edits` the row can only remove them.
  void ShowFriend(const Request& who, bool edits = false);
  // A friend who can be invited into the room that waits.
  void ShowGuest(const Request& who);
  // Somebody whom the player has met, and who may be asked to be a friend.
  void ShowRecent(const Request& who);
  // Whoever asks to be a friend, or invites into a room.
  void ShowRequest(const RequestResponceData& who);
  void ShowHeading(const char* term);
  TEMPLATE_FIELDS(heading, person, lit, bg, profileImage, imgFrame, isOnline, playerName, status, price,
                  LobbyAmount, LobbyText, chatBtn, unread, unreadCount, inviteBtn, waiting, waitingText,
                  removeBtn, addBtn, sentMark, acceptBtn, rejectBtn)

 private:
  void OnCreate() override;
  void OnFrame() override;
  void Describe(const std::string& id, const std::string& name, const std::string& picture, int frame);
  void DescribeWithPresence(const Request& who);
  // Only these can be used.
  void Offer(std::initializer_list<SceneObject*> wanted);
  void OfferToPlay();
  void AddFriend();
  void Answer(bool isAccepted);

  std::string friendId, friendName;
  bool canWrite = true;            // here
  RequestResponceData invitation;  // without a table for a friend request
  Ref<::Text> heading, playerName, status, LobbyAmount, LobbyText, unreadCount, waitingText;
  Ref<SceneObject> person, lit, price, unread, waiting, sentMark;
  Ref<Image> bg, profileImage, imgFrame, isOnline;
  Ref<Button> chatBtn, inviteBtn, removeBtn, addBtn, acceptBtn, rejectBtn;
};
