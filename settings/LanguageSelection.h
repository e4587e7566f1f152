#pragma once

#include "app/ScreenLinker.h"
#include "engine/template/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

// The popup in which players choose their language. At its first showing they can't pass it by.
class LanguageSelection : public Component {
 public:
  void ClosePopup();

  Ref<SceneObject> toggleParent, FTUEHand;
  Ref<Button> closeBtn, confirmBtn;
  Ref<Text> title;
  std::string option;  // the template of one language
  TEMPLATE_FIELDS(toggleParent, FTUEHand, closeBtn, confirmBtn, title, option)

 private:
  void OnCreate() override;
  void AddOption(int index);
  void SelectIndex(int index);
  void ConfirmLanguage();
  void Back();
  void GoOnInMenu();

  int selectedIndex = 0;
  bool showFTUEHand = false;  // it is the first choice
};
