#pragma once

#include "engine/ui/Button.h"

// Over the board of an online match while the connection is lost. When it takes long the player can try
// again, wait on, or leave.
class NoInternetUIScreen : public Component {
 public:
  TEMPLATE_FIELDS(Rconnecting, PopUp, menuBtn, tryBtn, closePopupBtn)

 private:
  void OnCreate() override;
  void OnEnable() override;
  Routine StartLoading();
  void TryAgain();
  void OnClickMenu();

  Ref<SceneObject> Rconnecting, PopUp;
  Ref<Button> menuBtn, tryBtn, closePopupBtn;
};
