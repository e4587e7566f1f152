#include "tutorial/TutorialHint.h"

#include "app/AppManager.h"
#include "app/Scenes.h"
#include "app/Unbuilt.h"

namespace {

constexpr int kFirstTutorialEnds = 5;

bool HasHint() {
  auto app = AppManager::Instance();
  return app && app->ftueLevel > kFirstTutorialEnds && IsIn(EScene::Menu);
}

}  // namespace

void HideFTUE2P() {
  if (HasHint()) Unbuilt("FTUE_2P.HideFTUE2P");
}

void ShowLudoFtue2P() {
  if (HasHint()) Unbuilt("FTUE_2P.ShowLudoFtue2P");
}
