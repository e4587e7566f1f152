#pragma once

#include "engine/ui/Button.h"
#include "match/rules/GameTypes.h"

// Tells how the classic and the quick rules are played.
class GameModeInfoScreenScript : public Component {
 public:
  // In the menu, on the page of these rules.
  static void Open(EModeType mode);

  TEMPLATE_FIELDS(ClassicBtn, QuickBtn, closeBtn, classicModeInfo, quickModeInfo)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void Choose(EModeType mode);
  void Show(EModeType mode);
  Ref<Button> ClassicBtn, QuickBtn, closeBtn;
  Ref<SceneObject> classicModeInfo, quickModeInfo;
};
