#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

// What the player wanted when the connection was missing.
enum class EConEnums {
  None,
  OnClickSplashFbLogin,
  OnClickSplashGoogleLogin,
  OnClickSplashAppleLogin,
  OnClickRaidFire,
  OnClickRevengeList,
  OnClickRevengeBtn
};

// The server can't be reached: the player tries again, or goes on without it from the menu.
class NoInternetPopup : public Component {
 public:
  // Opens it for somebody who wanted that.
  static void Show(EConEnums placement);
  // Speaks of that instead of the connection in general.
  void SetInfo(EConEnums placement);
  void ClosePopup();
  TEMPLATE_FIELDS(info, btnRetry, btnMenu, panel)

 private:
  void OnCreate() override;
  void OnRetry();
  void OnMainMenu();
  Ref<::Text> info;
  Ref<Button> btnRetry, btnMenu;
  Ref<SceneObject> panel;
};
