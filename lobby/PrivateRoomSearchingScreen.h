#pragma once

#include "engine/ui/Button.h"
#include "lobby/TableConnection.h"

// A friends' room before its match: shows the code, who has come and who may start. Its owner does, a while
// after the last one has come in.
class PrivateRoomSearchingScreen : public Component {
 public:
  TEMPLATE_FIELDS(btnClose, SettingBtn, freeSeats, digit, BtnCopy, BtnWhatssup, BtnShare, BtnAddFriend,
                  BtnStart, crown, Text_OwnerDetails, Txt_Amount, terms, rules, stake, prize)

  // Tells the room's code outside the game.
  static void Share(const std::string& picture = {});

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;

  void OnRoom(const std::string& push);
  void OnTable(const RoomTableId& table);
  void OnBack(const std::string& answer);
  void Take(const std::vector<PlayerJoinedData>& players, const std::string& owner);
  void ShowOwner();
  void ShowPrize();
  bool IsOwner() const;
  bool IsHeld() const;

  void OnClickStart();
  void OnStarted(const std::string& answer);
  void Begin(const StartGameData& start);

  void Invite();

  Ref<Button> btnClose, SettingBtn, BtnCopy, BtnWhatssup, BtnShare, BtnAddFriend, BtnStart;
  std::vector<Ref<Button>> freeSeats;  // a tap there invites as well
  std::vector<Ref<::Text>> digit;
  Ref<SceneObject> crown;
  Ref<SceneObject> terms;  // what is played here and for how much, for whoever doesn't start the match
  Ref<::Text> Text_OwnerDetails, Txt_Amount, rules, stake, prize;
  double heldUntil = 0;  // whoever came last has a moment to look around
  bool isPlay = false;   // the server was asked to begin
  Ref<TableConnection> connection;
};

// Asks before a room is left.
class LeavePrivateRoomScript : public Component {
 public:
  TEMPLATE_FIELDS(btnYes, BtnNo)

 private:
  void OnCreate() override;
  void OnYes();
  Ref<Button> btnYes, BtnNo;
};
