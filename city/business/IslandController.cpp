/*
 * Sets up the island: it records the opened business, loads the list of pictures, copies the
 * scene, and puts a building and its quick-build button into each numbered place. If something
 * needed for that is absent the lists stay empty, which IslandUiManager takes as the sign to
 * return to the map.
 */
#include "city/business/IslandController.h"

#include <algorithm>

#include "city/MapAPIController.h"
#include "city/MapDownloadController.h"
#include "city/business/IslandBuilding.h"
#include "city/business/QuickBuildScript.h"
#include "engine/core/Stage.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"

COMPONENT(IslandController);

namespace {

// In units of the world: the height of its picture, and the width of the island, which must be seen whole.
constexpr float kHeight = 48, kWidth = 26;

// People and animals, "girl-3", bob on the spot, each in its own time.
void Enliven(SceneObject& island) {
  constexpr double kBob = 0.5, kApart = 0.17;
  constexpr int kBeats = 2;
  // The waits add up: the first mover starts after 0.17 seconds, the second after 0.34, the third
  // after 0.51.
  double delay = 0;
  for (auto& mover : island.Children())
    if (mover->Name().find('-') != std::string::npos)
      ScaleTo(*mover, {1, 0.92f}, kBob).After(delay += kApart).Repeat(-1, true).OnBeat(kBeats);
}

}  // namespace

void IslandController::OnInstance() {
  auto downloads = MapDownloadController::Instance();
  auto map = MapAPIController::Instance();
  if (!downloads || !map->CurBusinessData()) return;
  map->SaveCurrentlyOpenedData(map->CurBusinessData());
  // Loaded before any building is made, because Init shows a picture at once and PictureOf reads
  // this list.
  upgradeSO = AddressableDownloadController::Instance()->GetDownloadedAsset<UpgradeScriptableObject>(
      downloads->CurBusinessUpgradeSOKey());
  SceneObject* island = Of<Templates>().Copy(downloads->CurBusinessSceneKey(), Object());
  if (!island || !upgradeSO) return;
  Enliven(*island);
  // The search ends at the first number without a place, so a gap would leave out the ones behind
  // it.
  for (int sequence = 1; SceneObject* place = island->Find("building" + std::to_string(sequence));
       ++sequence) {
    islands.push_back(Of<Templates>().Copy<IslandBuilding>(building, *place));
    islands.back()->Init(sequence);
    Btns_QuickBuild.push_back(Of<Templates>().Copy<QuickBuildScript>(quickBuild, *place));
    Btns_QuickBuild.back()->Init(*islands.back());
  }
}

void IslandController::OnLateFrame() {
  Vec2 screen = Of<Stage>().ScreenSize();
  // The size is half the visible height. On a 1000 by 2000 screen the width needs 26 * 2 = 52,
  // which gives 26; on 1000 by 1500 it needs 39, so the height of 48 wins and gives 24.
  view->SetSize(std::max(kHeight, kWidth * screen.y / screen.x) / 2);
}

std::string IslandController::PictureOf(int building, int level) const {
  auto& upgrades = upgradeSO->Images.at(size_t(building - 1)).upgrades;
  if (level > 0) return upgrades.at(size_t(level - 1));
  std::string first = upgrades.at(0);  // "Upgrade_library/1-1.png"
  // For level 0, "Upgrade_library/1-1.png" is cut at its last dash and becomes
  // "Upgrade_library/1-plan.png".
  return first.substr(0, first.rfind('-')) + "-plan.png";
}
