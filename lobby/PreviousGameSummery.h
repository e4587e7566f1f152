#pragma once

#include "engine/ui/Button.h"

// Tells the player, back in the menu, how a match ended that went on without them.
class PreviousGameSummery : public Component {
 public:
  TEMPLATE_FIELDS(YouwonPanel, Rank2ndPanel, Rank3rdPanel, YouLossPanel, prizes, BricksWon, energyIcon,
                  Text_Energy, OkBtn)

 private:
  void OnCreate() override;
  Ref<SceneObject> YouwonPanel, Rank2ndPanel, Rank3rdPanel, YouLossPanel, prizes, energyIcon;
  Ref<::Text> BricksWon, Text_Energy;
  Ref<Button> OkBtn;
};
