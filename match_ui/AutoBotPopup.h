#pragma once

#include "engine/ui/Button.h"

// While the server plays for the local player: says so, and gives the match back to them. That can be asked
// for while others play, since the own turn is being played already.
class AutoBotPopup : public Component {
 public:
  TEMPLATE_FIELDS(objPopup, Obj_Info, btnDisableAutoBot)

 private:
  enum class Info { None = -1, PlaysForYou, CanBeSwitchedOff };
  void OnCreate() override;
  void OnFrame() override;
  static Info InfoNow();
  void Set_AutoBotInfo(Info info);

  Ref<SceneObject> objPopup;
  std::vector<Ref<SceneObject>> Obj_Info;  // by Info
  Ref<Button> btnDisableAutoBot;
  Info shown = Info::None;
};
