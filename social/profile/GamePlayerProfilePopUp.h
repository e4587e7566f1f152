#pragma once

#include "engine/ui/Button.h"
#include "match/PlayerJoinedData.h"
#include "net/ProfileRecords.h"

struct ResponceFriendId;
class ProfilePanel;
enum class ListType;

// The profile of the player whose picture was tapped at the table: to become friends, to hear nothing more of
// them, or to report them.
class GamePlayerProfilePopUp : public Component {
 public:
  TEMPLATE_FIELDS(profile, btnClose, btnAddFriend, friendText, waitingText, others, btnBlock, reportPlayerBtn)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;
  void GetUserResponce(const std::string& userId, const std::string& answer);
  void OnFriendList(ListType list, bool isKnown);
  void StopWaitingForFriends();
  void ShowFriendship();
  void SayFriendship(const char* term);
  void AddFriend();
  void FriendRequestResponse(ResponceFriendId answer);
  void BlockUser(bool hearsThem);
  void ReportPlayer();

  PlayerJoinedData seat;  // whose profile it is
  std::optional<GetUserProfile::Data> profiledata;
  bool isFriendListDownload = false;  // or it takes too long
  Ref<ProfilePanel> profile;
  Ref<Button> btnClose, btnAddFriend, reportPlayerBtn;
  Ref<Toggle> btnBlock;
  Ref<SceneObject> friendText, others;
  Ref<::Text> waitingText;
};
