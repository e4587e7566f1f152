#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Scroll.h"
#include "social/FriendLists.h"

// Behind a free seat of a room that waits: friends who aren't here yet, each with a button that invites them.
// Whoever is none can still be given the room's code.
class InviteFriendScreen : public Component {
 public:
  TEMPLATE_FIELDS(BtnFbFriend, BtnGameFriend, list, loading, noFriends, fbInfo, BtnFbLogin, shareBtn,
                  closeBtn)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void Open(ListType tab);
  void Fetch();
  void OnList(ListType tab, bool isKnown);
  void OnRoom();
  void Show();
  void SignIn();

  ListType open = ListType::GameFriend;
  std::vector<Request> friends;
  Ref<Button> BtnFbFriend, BtnGameFriend, BtnFbLogin, shareBtn, closeBtn;
  Ref<LongList> list;
  Ref<SceneObject> loading, noFriends, fbInfo;
};
