#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/AddressableDownloadController.h"
#include "app/Scenes.h"
#include "base/Record.h"
#include "engine/core/Singleton.h"

class StoredPictures;

// The pictures of a business's buildings, by building and level.
struct BuildingUpgrades {
  std::vector<std::string> upgrades;
  RECORD(upgrades)
};
struct UpgradeScriptableObject {
  std::string BusinessIncon;
  std::vector<BuildingUpgrades> Images;
  RECORD(BusinessIncon, Images)
  std::shared_ptr<StoredPictures> pictures;  // so that they can be drawn
};

// Fetches what the player's city looks like, and leads into it behind the clouds.
class MapDownloadController : public WholeRun<MapDownloadController> {
 public:
  // Everything of the current city. What is there already costs nothing, what failed is tried again.
  void DownloadAllMapAssets();
  DownloadStatus GetCombinedDownloadStatus() const;
  double GetDownloadPercentage() const;  // from 0 to 1

  void LoadMapScene(SceneTransitionType sceneTransitionType);
  // Where the player builds now.
  void LoadBusinessScene();
  // Takes that back while it waits for its pictures.
  void CancelLoading();
  // Quietly: nobody is told of failures.
  void WaitTillNoPendingDownload(std::function<void()> onCompleteDownload);

  // The keys of what the player builds now, and of what was open when they came to the map last.
  std::string CurCityKey() const;
  std::string CurBankKey() const;
  std::string CurBusinessSceneKey() const;
  std::string CurBusinessUpgradeSOKey() const;
  std::string CurOpenedCityKey() const;
  std::string CurOpenedBankKey() const;

  static constexpr const char* CITY_ADDRESSABLE_ID = "City_{0}";
  static constexpr const char* BANK_ADDRESSABLE_ID = "Bank_{0}";
  static constexpr const char* BUSINESS_ADDRESSABLE_ID = "Business_{0}";
  static constexpr const char* SCENE_ADDRESSABLE_ID = "Scene_{0}";
  static constexpr const char* UPGRADE_SCRIPTABLE_ADDRESSABLE_ID = "Upgrade_{0}";
  static constexpr const char* SHIP_ADDRESSABLE_ID = "Ship";
  static constexpr const char* CITY_LIFE_ADDRESSABLE_ID = "CityLife";  // what moves in every city
  static constexpr const char* BOOK_MAP_SCREEN_ADDRESSABLE_ID = "BookMapScreen";

 private:
  void OnStart() override;
  void Load(EScene scene, SceneTransitionType sceneTransitionType);
  std::vector<std::string> TemplateKeys() const;
  std::vector<DownloadStatus> StatusOfKeys() const;  // none while the city isn't known
  Routine Wait(std::function<void()> onCompleteDownload, bool showErrorPopup);
  bool IsProblemShown() const;
  void ShowProblem(bool hasFailed);

  bool isOfflineShown = false;
};
