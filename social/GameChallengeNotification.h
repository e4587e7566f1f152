#pragma once

#include "engine/ui/Button.h"
#include "social/FriendRecords.h"

// Who invites, to what, and how long they wait for an answer.
class InvitationCard : public Component {
 public:
  void Show(const RequestResponceData& invitation, double seconds);
  const RequestResponceData& Invitation() const { return invitation; }
  Event<> onTimeUp;
  TEMPLATE_FIELDS(profileImage, imgFrame, playerName, LobbyAmount, LobbyText, timer, txtTimmer)

 private:
  void OnFrame() override;

  RequestResponceData invitation;
  Ref<Image> profileImage, imgFrame, timer;
  Ref<::Text> playerName, LobbyAmount, LobbyText, txtTimmer;
  double seconds = 0, until = 0;  // on the clock, which goes on while the phone sleeps
};

// A friend's invitation, at home. Left alone it waits among the requests.
class GameChallengeNotification : public Component {
 public:
  static void Ask(const RequestResponceData& invitation);
  TEMPLATE_FIELDS(card, acceptBtn, waitBtn, declineBtn, closeBtn)

 private:
  void OnCreate() override;
  void Answer(InviteAnswer answer);
  void Close();

  Ref<InvitationCard> card;
  Ref<Button> acceptBtn, waitBtn, declineBtn, closeBtn;
};

// Whether to leave what is being played for the friend's room. Nobody hears of it unless the player does.
class GameSceneInvite : public Component {
 public:
  static void Ask(const RequestResponceData& invitation);
  TEMPLATE_FIELDS(card, Text_Info, acceptBtn, rejectBtn)

 private:
  void OnCreate() override;
  void OnFrame() override;
  void Accept();

  Ref<InvitationCard> card;
  Ref<::Text> Text_Info;
  Ref<Button> acceptBtn, rejectBtn;
  bool wasWaiting = false;  // for others, when the question was put
};
