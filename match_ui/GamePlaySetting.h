#pragma once

#include "engine/ui/Button.h"

// The settings during a match, over the lower part of the board while it goes on. On this device nobody
// chats or sends notices, so those switches are missing there.
class GamePlaySetting : public Component {
 public:
  TEMPLATE_FIELDS(btnNotification, btnChat, btnExit, btnClose)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void HideGamePlaySetting();
  void OnClickExit();
  Ref<Button> btnNotification, btnChat, btnExit, btnClose;
};
