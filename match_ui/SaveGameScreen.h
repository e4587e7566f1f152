#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"

// A match on this device can be kept, to be played on later. Whoever closes this goes on playing; "No" leaves
// and throws away what was kept before as well.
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
