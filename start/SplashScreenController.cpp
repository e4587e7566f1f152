/*
 * Chooses the first screen once the app has loaded, by asking stored marks in a fixed order.
 * startSplash waits and calls GotoFtueCutscene, which brings the language choice and the story if
 * they are still due, and otherwise calls GoToLogin. That ends in a popup, the login screen or
 * Resume, for some players after a delayed look at the connection. The steps can be entered again,
 * so they read the store afresh.
 */
#include "start/SplashScreenController.h"

#include "account/LoginManager.h"
#include "account/SocialSignIn.h"
#include "app/ConfigLoader.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/GameConfig.h"
#include "app/PreferenceKeys.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TutorialProgress.h"
#include "base/Log.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "start/AppManager.h"

COMPONENT(SplashScreenController);

namespace {
constexpr double kLooksForServer = 1;
}

// Where the player has something to read or to choose, nothing is loading.
void SplashScreenController::OnStart() {
  // The event runs the decision again from its top, and the story comes next if kLanguageSelected
  // is set by then.
  EventManager::Instance()->RegisterEvent(EMenuUI::LANGUAGEASKED,
                                          Handler(this, &SplashScreenController::GotoFtueCutscene));
  ScreenFlow::Instance()->onChangeScreenEvent +=
      {this, [this](int screen) { loaderScreen->SetShown(screen == int(ESplashScreens::SPLASH)); }};
}

Routine SplashScreenController::startSplash() {
  // The profile exists only when the app has loaded, whatever the server.
  co_await Until([] { return AppManager::Instance()->isAppLoaded; });
  GotoFtueCutscene();
}

void SplashScreenController::GotoFtueCutscene() {
  auto& store = Of<Device>().Protected();
  if (store.GetInt(kStoryCheckpoint) < 1) {
    if (!store.GetBool(kLanguageSelected)) {
      loaderScreen->Hide();
      // If the popup doesn't open, the story is shown all the same, so the player isn't left
      // waiting without a screen.
      if (ScreenFlow::Instance()->ShowPopup(EPopup::CHANGE_LANGUAGE_POPUP)) return;
    }
    return ScreenFlow::Instance()->ShowScreen(ESplashScreens::FTUECUTSCENES);
  }
  GoToLogin();
}

void SplashScreenController::GoToLogin() {
  loaderScreen->Show();
  Log::Info("GoToLogin Called");
  ConfigLoader::Instance()->startLoadConfigFile();
  auto& store = Of<Device>().Protected();
  PlayerProfile& profile = ThePlayer();
  // Read before WelcomePopUp is stored below; after that a first run couldn't be told from a later
  // one.
  bool isFirstRun = !store.Has(MyGamePrefs::WelcomePopUp);
  // Its two answers lead on.
  if (isFirstRun && CBestHttpNetworkManager::Instance()->activeCheat() &&
      !store.Has(MyGamePrefs::BetaConsentPopUp))
    return void(ScreenFlow::Instance()->ShowPopup(EPopup::CONSENT_BETA));
  store.Set(MyGamePrefs::BetaConsentPopUp, "true");
  store.Set(MyGamePrefs::WelcomePopUp, "true");
  // Nobody is asked for an account before the tutorial offers one, or after a logout.
  if (isFirstRun || !store.Has(MyGamePrefs::ShowLoginAfterThis)) return Resume();
  if (profile.AuthToken.Get().empty() || profile.LoginType == ELoginType::NONE)
    return ScreenFlow::Instance()->ShowScreen(ESplashScreens::LOGIN);
  // While a check is pending, further calls do nothing: two calls within the second lead to one
  // check.
  if (std::exchange(checkforint, true)) return;
  CallLater(kLooksForServer, &SplashScreenController::CheckForInternetAfterOneSecond);
}

void SplashScreenController::CheckForInternetAfterOneSecond() {
  // Cleared first, so a later GoToLogin can plan a new check whichever way this one ends.
  checkforint = false;
  if (!InternetReachability::Instance()->IsReachable()) return LoginManager::Instance()->StartOfflineMode();
  bool isGuest = ThePlayer().LoginType == ELoginType::GUEST;
  if (isGuest && TheConfig().login.show_login == 1)
    return ScreenFlow::Instance()->ShowScreen(ESplashScreens::LOGIN);
  Resume();
}

void SplashScreenController::Resume() {
  PlayerProfile& profile = ThePlayer();
  // Without a provider to sign in with, the player goes on as a guest, whatever LoginType said
  // before.
  if (auto signIn = SocialSignIn::With(LoginProviderOf(profile))) return signIn->LoginSilently();
  profile.LoginType = ELoginType::GUEST;
  LoginManager::Instance()->LoginClicked();
}
