#pragma once

#include "city/MilestoneMarker.h"
#include "engine/ui/Scroll.h"

// What the city's stars bring: a road with a marker for each milestone, from the first at the bottom to the
// last. It opens where the player is on it. The menu and the map have one.
class StarMilestoneScreen : public Component {
 public:
  TEMPLATE_FIELDS(StarLevelText, StarLevelBar, markers, waiting, marker)

 private:
  void OnEnable() override;
  void OnDisable() override;
  void InitialiseStarMilestone();
  void ShowPlace();
  void AskAgain();

  std::string marker;  // the template of one
  Ref<::Text> StarLevelText;
  Ref<Image> StarLevelBar;
  Ref<Scroll> markers;
  Ref<SceneObject> waiting;
  std::vector<Ref<MilestoneMarker>> markList;  // from the first milestone
};
