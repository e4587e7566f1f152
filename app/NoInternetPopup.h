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
  // What the missing connection keeps the player from. The words for it stand in the .cpp.
  enum Cause {
    NoFeature = 1,       // of the menu
    ConnectionLost = 2,  // nothing in particular
    NoMatch = 11,        // online, in a private room, or the city
    NoSignIn = 14,
    NoBuilding = 100,  // from the result of a match
    CityFailed = 106,  // it couldn't be fetched
    CityOffline = 107,
    NoRoomForCity = 108,  // it came, but can't be stored
  };

  // Opens it for somebody who wanted that; `again` is how they try once more.
  static void Show(EConEnums placement, HandlerOf<> again = {});
  // The same by a `Cause`. `givesUp` is told when they go to the menu instead.
  static void Show(int cause, HandlerOf<> again = {}, HandlerOf<> givesUp = {});
  // Speaks of that instead of the connection in general.
  void SetInfo(EConEnums placement);
  void SetInfo(int cause);  // the first one stays
  void ClosePopup();
  // Whichever is open, when it has nothing to say any more.
  static void CloseAny();
  TEMPLATE_FIELDS(title, info, btnRetry, btnMenu, btnOk, panel)

 private:
  void OnCreate() override;
  // One speaks for all who miss the connection: null when it was open already.
  static NoInternetPopup* OpenFor(const HandlerOf<>& again, const HandlerOf<>& givesUp);
  void OnRetry();
  void OnMainMenu();
  bool isShowing = false;  // a cause is told already
  Event<> again, givesUp;
  Ref<::Text> title, info;
  Ref<Button> btnRetry, btnMenu, btnOk;
  Ref<SceneObject> panel;
};
