#pragma once

#include "engine/ui/Button.h"

// What the chest for the goals' stars can hold, and how many it still takes.
class DailyGoalChestInfo : public Component {
 public:
  TEMPLATE_FIELDS(coinValue, gemsValue, eneryValue, DailyMilestoneFillText, FillinfoText,
                  DailyMilestoneFillBar, chest, chestDone, ok)

 private:
  void OnCreate() override;
  void UpdataInfo();

  Ref<::Text> coinValue, gemsValue, eneryValue, DailyMilestoneFillText, FillinfoText;
  Ref<Image> DailyMilestoneFillBar, chest;
  Ref<SceneObject> chestDone;
  Ref<Button> ok;
};
