#pragma once

#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Scroll.h"
#include "social/FriendLists.h"

// The friends' room: friends from Facebook and from the game, who wants to be one, and whom the player has
// met lately. The tab that was open last opens again.
class FriendScreenUIScript : public Component {
 public:
  void Open(ListType list);
  // It opens with this tab the next time.
  static void Remember(ListType list);
  TEMPLATE_FIELDS(title, BtnFbFriend, BtnGameFriend, BtnRequest, BtnRecent, requestNotificationBadge,
                  requestCount, headerpanel, searchField, BtnEdit, BtnAddFriends, ParentList, loading,
                  emptyInfo, emptyText, emptyBtn, fbInfo, BtnFbLogin, fbReward, fbRewardImage, fbRewardText,
                  BtnFbInvite)

 private:
  struct Row {
    ListType list;
    int place;  // in its list; below 0 for the heading above it
  };
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void Fetch();
  void OnList(ListType list, bool isKnown);
  void Show();
  void FindRows();
  void Fill(SceneObject& row, int item);
  void ShowEmpty();
  void FindMore();
  void SignIn();
  void ComeBack();

  ListType open = ListType::GameFriend;
  std::map<ListType, bool> isKnown;  // false as well when the server doesn't answer
  std::vector<Row> rows;
  bool edits = false;
  Ref<::Text> title, requestCount, emptyText, fbRewardText;
  Ref<Button> BtnFbFriend, BtnGameFriend, BtnRequest, BtnRecent, BtnEdit, BtnAddFriends, emptyBtn, BtnFbLogin,
      BtnFbInvite;
  Ref<SceneObject> requestNotificationBadge, headerpanel, loading, emptyInfo, fbInfo, fbReward;
  Ref<Image> fbRewardImage;
  Ref<InputField> searchField;
  Ref<LongList> ParentList;
};
