#include "city/business/IslandController.h"

#include <algorithm>

#include "city/MapAPIController.h"
#include "city/MapDownloadController.h"
#include "city/business/IslandBuilding.h"
#include "city/business/QuickBuildScript.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"

COMPONENT(IslandController);

namespace {
constexpr float kHeight = 48,
                kBuildings = 22.4f;  // in units of the world: the island's picture, and what must be seen
}

void IslandController::OnInstance() {
  auto downloads = MapDownloadController::Instance();
  auto map = MapAPIController::Instance();
  if (!downloads || !map->CurBusinessData()) return;
  map->SaveCurrentlyOpenedData();
  upgradeSO = AddressableDownloadController::Instance()->GetDownloadedAsset<UpgradeScriptableObject>(
      downloads->CurBusinessUpgradeSOKey());
  SceneObject* island = Of<Templates>().Copy(downloads->CurBusinessSceneKey(), Object());
  if (!island || !upgradeSO) return;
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
  view->SetSize(std::max(kHeight, kBuildings * screen.y / screen.x) / 2);
}

std::string IslandController::PictureOf(int building, int level) const {
  auto& upgrades = upgradeSO->Images.at(size_t(building - 1)).upgrades;
  if (level > 0) return upgrades.at(size_t(level - 1));
  std::string first = upgrades.at(0);  // "Upgrade_library/1-1.png"
  return first.substr(0, first.rfind('-')) + "-plan.png";
}
