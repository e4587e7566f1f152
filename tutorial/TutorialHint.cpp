/*
 * Puts the show and hide calls behind one shared check of app, tutorial level and scene.
 */
#include "tutorial/TutorialHint.h"

#include "app/AppManager.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/Unbuilt.h"
#include "tutorial/TutorialProgress.h"

namespace {

// Compared with a strict greater-than: level 5 still fails, 6 passes.
constexpr int kFirstTutorialEnds = 5;

// The app check short-circuits, so without a manager neither progress nor scene is read.
bool HasHint() {
  auto app = AppManager::Instance();
  return app && OfPlayer<TutorialProgress>().ftueLevel > kFirstTutorialEnds && IsIn(EScene::Menu);
}

}  // namespace

void HideFTUE2P() {
  if (HasHint()) Unbuilt("FTUE_2P.HideFTUE2P");
}

void ShowLudoFtue2P() {
  if (HasHint()) Unbuilt("FTUE_2P.ShowLudoFtue2P");
}
