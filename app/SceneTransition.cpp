/*
 * Carries the game from one scene to the next, either directly or through a routine that hides the
 * switch. ChangeScene resets the shared flags and starts that routine, which requests the load and
 * waits until OnLoaded has marked the scene and outside code has marked the assets. The clouds
 * report back through animation events, which OnAnimation turns into flags and states. At most one
 * routine is kept, so a new change first stops the old one.
 */
#include "app/SceneTransition.h"

#include <algorithm>

#include "app/RefuseBackKey.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "app/ToastManager.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/input/Input.h"
#include "engine/template/Templates.h"

COMPONENT(SceneTransition);

namespace {
constexpr double MINIMUM_SCENE_TRANSITION_TIME_FOR_WALLPAPER = 2;
constexpr double kNearlyThere = 0.95;
constexpr double kWallpaperFades = 0.25;  // seconds
constexpr const char* DOWNLOAD_PERCENTAGE_FORMAT = "{0}%";

// In the menu itself. Whoever has to log in first stays where they do.
void GoHome() {
  auto flow = ScreenFlow::Instance();
  if (!flow->IsOn(EMenuScreens::LOGIN, EMenuScreens::AUTOLOGOUT, EMenuScreens::MAINMENU))
    flow->ShowScreen(EMenuScreens::MAINMENU);
}

}  // namespace

void SceneTransition::OnInstance() {
  Of<Scenes>().onLoaded += Handler(this, &SceneTransition::OnLoaded);
  animatorRef->onEvent += Handler(this, &SceneTransition::OnAnimation);
  for (auto& panel : {raidWallpaper, citySwitchWallpaper, downloadingUI}) panel->Hide();
}

void SceneTransition::SetState(CloudAnimationState state) {
  currState = state;
  // The trigger is the state's name in lower case, so renaming a state also changes what the
  // animator must know.
  animatorRef->SetTrigger(ToLower(NameOf(state)));
}

void SceneTransition::ChangeScene(EScene scene, SceneTransitionType type) {
  // Stopped before the flags are reset, or the old routine could wake on them and load as well.
  LoadingAnim.Stop();
  Log::Info("Changing Scene : {} from {}", NameOf(scene), NameOf(PrevScene));
  // The stopped routine can no longer open its clouds, so it is done here.
  if (currState == CloudAnimationState::In) SetState(CloudAnimationState::Out);
  if (auto toasts = ToastManager::Instance()) toasts->ClearPool();
  int now = Of<Scenes>().CurrentNumber();
  // Taken from the scene that is really open, since CurrentScene may name a change that never
  // finished. A negative number keeps the earlier value.
  if (now >= 0) PrevScene = EScene(now);
  sceneToLoad = CurrentScene = scene;
  isSceneLoaded = isCloudInTransitionFinished = false;
  // Business and Map wait until someone outside sets this; for the other scenes it holds from the
  // start.
  areAssetsLoaded = scene != EScene::Business && scene != EScene::Map;
  // What a change before this one was still showing.
  for (auto& panel : {raidWallpaper, citySwitchWallpaper, downloadingUI}) panel->Hide();
  sceneTransitionStartTime = TheLoop().Now();
  if (type == SceneTransitionType::None) LoadScene();
  if (type == SceneTransitionType::Cloud) LoadingAnim = CloudChange();
  if (type == SceneTransitionType::Wallpaper) LoadingAnim = WallpaperChange();
}

void SceneTransition::GoToMenu(SceneTransitionType type) {
  if (IsIn(EScene::Splash)) return;
  if (IsIn(EScene::Menu)) return GoHome();
  // A set handler takes over entirely, and the requested type is not passed on.
  if (leaveMatch.IsAlive()) return leaveMatch();
  ChangeScene(EScene::Menu, type);
}

void SceneTransition::LoadScene() {
  Of<Scenes>().Load(int(sceneToLoad));
}

void SceneTransition::CancelChangeScene() {
  LoadingAnim.Stop();
  downloadingUI->Hide();
  SetState(CloudAnimationState::Out);
  // ChangeScene had already put the new scene here, so it is taken back.
  CurrentScene = PrevScene;
  isSceneLoaded = areAssetsLoaded = true;  // it is still there
}

Routine SceneTransition::CloudChange() {
  SetState(CloudAnimationState::In);
  // OnAnimStartDone ends this wait, so the load begins only after the clouds have closed.
  co_await Until([this] { return isCloudInTransitionFinished; });
  if (!areAssetsLoaded) {
    downloadingUI->Show();
    while (!areAssetsLoaded) {
      downloadingFillBg->SetFill(float(loadedPart));
      // The part is cut, not rounded: 0.999 shows 99%.
      downloadingPercantageLabel->Set(Fill(DOWNLOAD_PERCENTAGE_FORMAT, int(loadedPart * 100)));
      co_await NextFrame();
    }
    downloadingUI->Hide();
  }
  LoadScene();
  co_await Until([this] { return isSceneLoaded && areAssetsLoaded; });
  SetState(CloudAnimationState::Out);
}

Routine SceneTransition::WallpaperChange() {
  Ref<SceneObject> wallpaper = sceneToLoad == EScene::Raid ? raidWallpaper : citySwitchWallpaper;
  Ref<Fader> fader = wallpaper->Get<Fader>();
  auto tell = [this](double part) {
    loadingFillBg->SetFill(float(part));
    loadingPercantageLabel->Set(Fill(DOWNLOAD_PERCENTAGE_FORMAT, int(part * 100)));
  };
  tell(0);  // not what the last change has left there
  fader->SetOpacity(0);
  fader->touchable = true;
  wallpaper->Show();
  // Taken before the fade, so its quarter of a second counts towards the two seconds.
  double begin = Of<Stage>().Time();
  co_await FadeTo(*fader, 1, kWallpaperFades);
  LoadScene();
  for (double part = 0; part < 1;) {
    // After one second the bar stands at 50%. If the scene still isn't there after three, it holds
    // at 95%, and being below 1 that also keeps the loop running.
    part = std::min(1., (Of<Stage>().Time() - begin) / MINIMUM_SCENE_TRANSITION_TIME_FOR_WALLPAPER);
    // It never says that all is here before it is.
    if (!isSceneLoaded || !areAssetsLoaded) part = std::min(part, kNearlyThere);
    tell(part);
    co_await NextFrame();
  }
  fader->touchable = false;  // what it uncovers can be used at once
  co_await FadeTo(*fader, 0, kWallpaperFades);
  wallpaper->Hide();
}

void SceneTransition::OnLoaded(std::string name) {
  isSceneLoaded = true;
  Log::Info("SceneLoad : Loaded Scene {} with load time : {:.2f}", name,
            TheLoop().Now() - sceneTransitionStartTime);
  if (name == NameOf(EScene::Menu) && currState == CloudAnimationState::In)
    SetState(CloudAnimationState::Out);
}

void SceneTransition::OnAnimation(std::string event, float value) {
  if (event == "OnAnimStartDone") isCloudInTransitionFinished = true;
  if (event == "OnAnimEndDone") SetState(CloudAnimationState::Idle);
  if (event != "CloudsAnimationEvent") return;
  // A value of 1 makes IsCovering true until a later event brings another one.
  CloudAnimState = int(value);
  PlaySound(EGameSfx::CLOUD_TRANSITION);
}

void SceneTransition::OnFrame() {
  // The state is tested first, so a back press is taken from the input only while the clouds cover
  // the screen.
  if (CloudAnimState == 1 && Of<Input>().TakeBack()) RefuseBackKey();
}
