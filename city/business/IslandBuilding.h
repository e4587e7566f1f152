#pragma once

#include <string>

#include "city/MapRecords.h"
#include "city/business/BuildingPicture.h"
#include "engine/template/Fields.h"

// One of the five buildings on the island, at the level that the player has raised it to. Whoever wants it
// raised asks here: its row of the build screen, or the quick-build button beside it.
class IslandBuilding : public Component {
 public:
  void Init(int sequence);
  // Asks the server for one more level, and shows how it grows. One at a time.
  void Upgrade();
  void Refresh();  // to the level that the server has told last

  const BuildingUserData& Progress() const { return progress; }
  bool IsComplete() const { return progress.curLevel >= kTopLevel; }
  bool CanBePaid() const;
  int shownLevel = 0;       // while it grows still the one before
  bool isBuilding = false;  // from the tap until it stands

  // What it looks like at that level; at 0 the plan of what will stand there.
  std::string PictureOf(int level) const;
  TEMPLATE_FIELDS(picture, particleParent, burst)

 private:
  void OnCreate() override;
  void FetchData();
  void ShowLevel();
  void SetBuilding(bool on);
  void OnRefused();
  void OnUpgradedBuilding();
  Routine PlayBuildingUpgradeAnimation();
  void FlyStar();
  void SendAnalyticEvents(int paid) const;

  int sequence = 0;
  BuildingUserData progress;
  Ref<BuildingPicture> picture;
  Ref<SceneObject> particleParent, burst;  // while it is built, and when it stands
};
