#pragma once

#include "engine/ui/Button.h"
#include "match_ui/GiftPrefab.h"

// What can be given to the player whose gift button was tapped, or to everybody else at once.
class GiftScreen : public Component {
 public:
  TEMPLATE_FIELDS(panel, list, item, btnClose, btnSendAll, sendAllRow, title, receiverPic, receiverFrame)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void SendAll(bool on);
  void OnClickClose();
  static int checkPlayersToGift();

  Ref<SceneObject> panel, list, sendAllRow;
  Vec2 size;         // of the panel with all its rows
  std::string item;  // the template of one gift
  Ref<::Text> title;
  Ref<Image> receiverPic, receiverFrame;
  Ref<Button> btnClose;
  Ref<Toggle> btnSendAll;
  std::vector<Ref<GiftPrefab>> giftList;
};
