#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

// The server can't be reached: the player tries again, or goes on without it from the menu.
class NoInternetPopup : public Component {
 public:
  void ClosePopup();
  TEMPLATE_FIELDS(btnRetry, btnMenu, panel)

 private:
  void OnCreate() override;
  void OnRetry();
  void OnMainMenu();
  Ref<Button> btnRetry, btnMenu;
  Ref<SceneObject> panel;
};
