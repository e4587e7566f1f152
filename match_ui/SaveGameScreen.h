#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"

// A match on this device can be kept, to be played on later. The player has decided to leave already: whoever
// closes this leaves with what was kept before, and "No" throws that away as well.
class SaveGameScreen : public Component {
 public:
  TEMPLATE_FIELDS(gameTitle, date, btnYes, btnNo, btnClose)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnclickSaveGameYes();
  void OnclickNo();
  Ref<InputField> gameTitle;
  Ref<::Text> date;
  Ref<Button> btnYes, btnNo, btnClose;
};
