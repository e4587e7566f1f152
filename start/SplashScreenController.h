#pragma once

#include "engine/core/Singleton.h"
#include "engine/template/Fields.h"

// Decides where the player goes once the app has started: to the choice of a language, to the story, into a
// guest account, back into the stored one, or to the login screen.
class SplashScreenController : public Singleton<SplashScreenController> {
 public:
  Routine startSplash();
  void GotoFtueCutscene();
  void GoToLogin();

  Ref<SceneObject> loaderScreen;
  TEMPLATE_FIELDS(loaderScreen)

 private:
  void OnStart() override;
  void CheckForInternetAfterOneSecond();
  void Resume();  // goes on with the account of the last time, or as a guest
  bool checkforint = false;
};
