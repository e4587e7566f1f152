#pragma once

#include "engine/ui/Button.h"

// The end of a match on this device: who has come in at which place.
class OfflineResultScreen : public Component {
 public:
  void UpdateData();
  TEMPLATE_FIELDS(rows, resultTitle, Menu_Btn, row)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnClickMenu();

  Ref<SceneObject> rows;
  Ref<::Text> resultTitle;
  Ref<Button> Menu_Btn;
  std::string row;  // the template of one seat
};
