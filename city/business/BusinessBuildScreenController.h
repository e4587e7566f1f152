#pragma once

#include <string>
#include <vector>

#include "app/WaitingButton.h"
#include "city/business/BuildingPicture.h"
#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

class IslandBuilding;

// The build screen: how far the business is, and a row for each of its buildings.
class BusinessBuildScreenController : public Component {
 public:
  std::string upgradePrefab;  // the template of a row
  TEMPLATE_FIELDS(upgradePrefab, parent, title, perHour, businessEarnperHourText, Txt_BusinessProgress,
                  Slider_Business, BtnExit)

 private:
  void OnCreate() override;
  void OnEnable() override { ShowProgress(); }
  void ShowProgress();

  Ref<SceneObject> parent;
  Ref<::Text> title, Txt_BusinessProgress;
  Ref<::Text> perHour, businessEarnperHourText;  // what the bank earns now, and once the business is finished
  Ref<Image> Slider_Business;
  Ref<Button> BtnExit;
};

// A building in it: what it looks like now and then, its level, and the price of the next one.
class BusinessUpgradeScript : public Component {
 public:
  void Init(IslandBuilding& building);
  TEMPLATE_FIELDS(currentBuild, nextBuild, currentBuildObj, intoImageObj, completeObj, upgrades, buildBtn,
                  UpgradeCostText)

 private:
  void OnEnable() override { SetInfoData(); }
  void SetInfoData();
  void Show(BuildingPicture& picture, int level);

  Ref<IslandBuilding> building;
  Ref<BuildingPicture> currentBuild, nextBuild;
  Ref<SceneObject> currentBuildObj, intoImageObj, completeObj;
  std::vector<Ref<Image>> upgrades;
  Ref<WaitingButton> buildBtn;
  Ref<::Text> UpgradeCostText;
};
