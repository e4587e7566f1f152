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
  OnClickRevengeBtn,
  OnLostRaidFire,   // the answer to a shot never came
  OnBusinessReward  // what a finished business brings
};

// The server can't be reached: the player tries again, or goes on without it from the menu.
class NoInternetPopup : public Component {
 public:
  // Opens it for somebody who wanted that; `again` is how they try once more.
  static void Show(EConEnums placement, HandlerOf<> again = {});
  // By one of the codes that stand in the .cpp with their words. `givesUp` is told who goes to the menu
  // instead.
  static void Show(int cause, HandlerOf<> again = {}, HandlerOf<> givesUp = {});
  // Speaks of that instead of the connection in general.
  void SetInfo(EConEnums placement);
  // The same by one of the codes that stand in the .cpp with their words. The first one stays.
  void SetInfo(int cause);
  void ClosePopup();
  TEMPLATE_FIELDS(title, info, btnRetry, btnMenu, btnOk, panel)

 private:
  void OnCreate() override;
  void OnRetry();
  void OnMainMenu();
  bool isShowing = false;  // a cause is told already
  HandlerOf<> again, givesUp;
  Ref<::Text> title, info;
  Ref<Button> btnRetry, btnMenu, btnOk;
  Ref<SceneObject> panel;
};
