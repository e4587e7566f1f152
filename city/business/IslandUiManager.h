#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/Scenes.h"
#include "city/MapRecords.h"
#include "engine/core/Singleton.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"

// The screens of a business, by their places in its scene's list.
enum class EBusinessScreens {
  Menu = 0,
  Business = 1,
  Congratulation = 3,
  BankUpgradeScreen = 6,
  AllBusinessCompleted = 7
};
constexpr EScene SceneOf(EBusinessScreens) {
  return EScene::Business;
}

// The business that the player builds: its island with five buildings, and around it what they have, the way
// to the build screen, to the map and to the menu. Once the last building stands it is celebrated, the bank
// grows, a chest is opened, and the map shows what comes next.
class IslandUiManager : public Singleton<IslandUiManager> {
 public:
  // Everything that follows from the player's bricks and the buildings' levels.
  void UpdateUI();
  Event<> onUpdate;
  // As the server has told last: an answer may have been lost, or the player has built on another phone.
  void ShowBuildings();
  // The server has raised a building, and it begins to grow.
  void OnUpgradedBuilding();
  void CheckIfAllBuildingUpgradeCompleted();

  void OnClickBusinessButton();
  void OnClickNextButton();
  // The step after the bank's: what a finished business brings.
  void ShowReward();

  // Quick build: prices beside the buildings instead of the build screen. The first business has none.
  bool hasQuickBuild() const;
  void ActiveQuickBuildMode(bool active);
  bool isQuickBuildMode = false;

  // The strip at the top.
  void ShowHUD() { SlideHUD(true); }
  void HideHUD() { SlideHUD(false); }

  const std::optional<BankData>& CurOpenedBankData() const { return curOpenedBankData; }
  bool IsAllUpgradeDoneForCurOpenedBusiness() const;
  bool IsUpgradingAnyBuilding() const;

  TEMPLATE_FIELDS(Res, StartObj, End, quickBuildIntroductionOverlay, emptyArea, BussinessNameText,
                  islandIndex, completeText, BuildNotificationText, finishedText, BuildNotification,
                  BtnBusinessHammer, BtnBusiness, BtnHome, BtnMainMenu, BtnShare, BtnNext,
                  tapToContinueButton)

 private:
  void OnInstance() override;
  void OnStart() override;
  void OnFrame() override;
  void UpdateBuildButton();
  void SlideHUD(bool isIn);
  void OnCompletedAllBuildingUpgrade();
  void ShowCongratulationScreen();
  void OnFinishedUiAnimation();
  void OnClickHomeButton();
  void OnClickMainMenuButton();
  void OnClickShareButton();
  void OnClickEmptyArea() { ActiveQuickBuildMode(false); }
  void IntroduceQuickBuild();
  void HideIntroduction() { quickBuildIntroductionOverlay->Hide(); }
  void LeaveForMap();

  std::optional<BankData> curOpenedBankData;  // as it was before the business was finished
  bool isAllBusinessUpgradeCompleted = false, CongratulationScreenShown = false;

  Ref<SceneObject> Res, StartObj, End, quickBuildIntroductionOverlay, BuildNotification;
  Ref<::Text> BussinessNameText, islandIndex, completeText, BuildNotificationText, finishedText;
  Ref<Animator> BtnBusinessHammer;
  Ref<Button> emptyArea, BtnBusiness, BtnHome, BtnMainMenu, BtnShare, BtnNext, tapToContinueButton;
};
