/*
 * Leads from the splash screen towards login: it waits until the app has loaded, handles the
 * first-run steps, then starts loading the configuration. The stored check point decides whether
 * the first-run steps come at all.
 */
#include "net/SplashScreenController.h"

#include "app/AppManager.h"
#include "app/ConfigLoader.h"
#include "app/PreferenceKeys.h"
#include "app/ScreenFlow.h"
#include "app/Unbuilt.h"
#include "base/Log.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "net/InternetReachability.h"

COMPONENT(SplashScreenController);

void SplashScreenController::OnCreate() {
  AppManager::Instance()->m_SplashScreenController = this;
}

void SplashScreenController::startSplash() {
  WaitForApp();
}

Routine SplashScreenController::WaitForApp() {
  // The profile exists only when the app has loaded, whatever the server.
  co_await Until([] { return AppManager::Instance()->isAppLoaded; });
  GotoFtueCutscene();
}

void SplashScreenController::GotoFtueCutscene() {
  auto& store = Of<Device>().Protected();
  if (store.GetInt("FtueCheckPont") < 1) {
    if (!store.GetBool("LanguageSelected")) {
      loaderScreen->Hide();
      // When the popup opens, the flow stops here with the check point unset and GoToLogin not
      // called. If it can't open, the start goes on without a language choice.
      if (ScreenFlow::Instance()->ShowPopup(EPopup::CHANGE_LANGUAGE_POPUP)) return;
    }
    Unbuilt("FTUECutScenes");
    // From now on, later starts skip the whole block and go straight to GoToLogin.
    store.Set("FtueCheckPont", 1);
  }
  GoToLogin();
}

void SplashScreenController::GoToLogin() {
  Log::Info("GoToLogin Called");
  ConfigLoader::Instance()->startLoadConfigFile();
  auto& store = Of<Device>().Protected();
  store.Set(MyGamePrefs::BetaConsentPopUp, "true");
  Unbuilt("LoginManager.LoginClicked");
}
