#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

struct UserRaidLog;

// The raids that others made on the player's bank, the latest first. Both popups below show it.
class RaidLogList : public Component {
 public:
  Event<> onRaids;                 // they are shown anew
  std::string RaidLogElementPref;  // the template of a row
  TEMPLATE_FIELDS(RaidLogElementPref, Content, Text_NotRided)

 private:
  void OnEnable() override;
  void OnDisable() override;
  void OnPause(bool paused) override;
  void ShowRaids();
  Ref<SceneObject> Content, Text_NotRided;
};

// One of them.
class RaidLogElement : public Component {
 public:
  void Show(const UserRaidLog& raid);
  TEMPLATE_FIELDS(whenRaided, raidText, WarningText, raidTextParent, RaidIcon)

 private:
  Ref<::Text> whenRaided, raidText, WarningText;
  Ref<SceneObject> raidTextParent;
  Ref<Image> RaidIcon;
};

// City news: asks the player to raid back, and on its other page tells who has raided them.
class RaidLogPanel : public Component {
 public:
  enum Tab { RaidAwaits, RaidLog };
  // Opens it on that page.
  static void Show(Tab tab);
  void Check_Tab(Tab tab);
  TEMPLATE_FIELDS(Btn_RaidAwait, Btn_RaidLog, Obj_RaidAwait, Obj_RaidLog, ship, RaidButton, Txt_raid,
                  Text_RaidAwait)

 private:
  void OnCreate() override;
  void ShowShip();
  void OnClosed();
  void BtnAct_Tab(Tab tab);
  void BtnAct_Raid();

  int defaultTab = -1;  // the page that it was opened on
  Ref<Toggle> Btn_RaidAwait, Btn_RaidLog;
  Ref<SceneObject> Obj_RaidAwait, Obj_RaidLog, ship;  // it lies below a short log
  Ref<Button> RaidButton;
  Ref<::Text> Txt_raid, Text_RaidAwait;
};

// Tells in the menu of the last raid on the player, once.
class PreviousRaidSummery : public Component {
 public:
  TEMPLATE_FIELDS(raidSuccessPanel, raidFailedPanel, CoinsWon1, okBtn, revengeBtn)

 private:
  void OnCreate() override;
  Ref<SceneObject> raidSuccessPanel, raidFailedPanel;  // the raider's success
  Ref<::Text> CoinsWon1;
  Ref<Button> okBtn, revengeBtn;
};
