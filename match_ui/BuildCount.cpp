/*
 * Keeps a mark with the number of possible upgrades in step with the purse.
 */
#include "match_ui/BuildCount.h"

#include "city/MapAPIController.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "net/PlayerProfile.h"

COMPONENT(BuildCount);

void BuildCount::OnCreate() {
  BuildNotification->Hide();
  // UpgradebleUnit uses the controller unchecked, so without one it must not be registered.
  if (!MapAPIController::Instance()) return;  // looked at alone
  Of<Purse>().onChange += Handler(this, &BuildCount::UpgradebleUnit);
  UpgradebleUnit();
}

void BuildCount::UpgradebleUnit() {
  auto business = MapAPIController::Instance()->GetCurOrMaxBusinessUserData();
  int count = business ? business->GetTotalUpgradebleUnit(ThePlayer().bricks) : 0;
  std::string text = std::to_string(count);
  BuildNotification->SetShown(count > 0);
  // The purse can change while the count stays the same, and only a new number gets a punch.
  if (buildNotificationText->Shown() == text) return;
  buildNotificationText->Set(text);
  if (count > 0) PunchScale(*BuildNotification, 0.3f, 0.5, 2);
}
