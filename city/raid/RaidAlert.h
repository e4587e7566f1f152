#pragma once

#include "city/raid/RaidPlayer.h"
#include "engine/ui/Button.h"

// Tells on the map, in two steps, who has robbed a bank that nobody guards, and leads to the police.
class RaidAlert : public Component {
 public:
  // The player hasn't heard of that raid yet, and has had no police since.
  static bool IsDue();
  TEMPLATE_FIELDS(alertOne, alertTwo, raider, raidCoins, alertOneAccept, AlertTwoAccept)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void ShowStep(bool isSecond);
  void LeadToPolice();

  Ref<SceneObject> alertOne, alertTwo;
  Ref<RaidPlayer> raider;
  Ref<::Text> raidCoins;
  Ref<Button> alertOneAccept, AlertTwoAccept;
};
