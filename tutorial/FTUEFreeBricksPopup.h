#pragma once

#include <optional>

#include "engine/ui/Button.h"

// What newcomers begin to build with, for them to collect.
class FTUEFreeBricksPopup : public Component {
 public:
  // There are more bricks for each thing that they did well in their first match.
  void setRewardData(int extraBricks);
  Event<bool> onEnd;  // true: collected; false: kept for later, for want of a connection
  TEMPLATE_FIELDS(freerewardValue, EnergyValue, collectRewardBtn)

 private:
  void OnCreate() override;
  void OnFrame() override;
  void CollectReward();
  void OnCollected(std::optional<int> bricks);

  int extraBricks = 0;
  bool waitsForConnection = false;
  Ref<::Text> freerewardValue, EnergyValue;
  Ref<Button> collectRewardBtn;
};
