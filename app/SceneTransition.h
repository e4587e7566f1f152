#pragma once

#include "app/Scenes.h"
#include "engine/core/Singleton.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

// Changes scenes: at once, behind clouds, or behind a wallpaper that stays for at least two seconds.
class SceneTransition : public WholeRun<SceneTransition> {
 public:
  enum class CloudAnimationState { Idle, In, Out };

  void ChangeScene(EScene scene, SceneTransitionType type);
  void LoadScene();
  // From wherever the player is. Anyone in a match leaves it first, through `leaveMatch`.
  void GoToMenu(SceneTransitionType type = SceneTransitionType::None);
  HandlerOf<> leaveMatch;
  // Cancels a change that is waiting for its assets.
  void CancelChangeScene();

  bool IsSceneReady() const { return isSceneLoaded && areAssetsLoaded; }
  // Nothing of the scene can be seen.
  bool IsCovering() const {
    return CloudAnimState == 1 || raidWallpaper->IsShown() || citySwitchWallpaper->IsShown();
  }
  bool IsCloudAnimationIsRunning() const { return currState == CloudAnimationState::In; }
  EScene PrevScene = EScene::Splash, CurrentScene = EScene::Splash;
  // Set by whoever brings a city's assets.
  bool areAssetsLoaded = true;
  double loadedPart = 0;
  int CloudAnimState = 0;  // 1 while the clouds cover the screen

  Ref<Animator> animatorRef;
  Ref<SceneObject> raidWallpaper, citySwitchWallpaper, downloadingUI;
  Ref<Image> loadingFillBg, downloadingFillBg;
  Ref<::Text> loadingPercantageLabel, downloadingPercantageLabel;
  TEMPLATE_FIELDS(animatorRef, raidWallpaper, citySwitchWallpaper, downloadingUI, loadingFillBg,
                  downloadingFillBg, loadingPercantageLabel, downloadingPercantageLabel)

 private:
  void OnInstance() override;
  void OnFrame() override;
  void SetState(CloudAnimationState state);
  Routine CloudChange();
  Routine WallpaperChange();
  void OnLoaded(std::string name);
  void OnAnimation(std::string event, float value);

  CloudAnimationState currState = CloudAnimationState::Idle;
  EScene sceneToLoad = EScene::Splash;
  bool isSceneLoaded = true, isCloudInTransitionFinished = false;
  double sceneTransitionStartTime = 0;
  Routine LoadingAnim;
};
ENUM_NAMES(SceneTransition::CloudAnimationState, Idle, In, Out)
