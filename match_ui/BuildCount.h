#pragma once

#include "engine/ui/Text.h"

// Counts the buildings of the city that the player's bricks could raise by now, as a mark that shows when
// there are any.
class BuildCount : public Component {
 public:
  TEMPLATE_FIELDS(BuildNotification, buildNotificationText)

 private:
  void OnCreate() override;
  void UpgradebleUnit();

  Ref<SceneObject> BuildNotification;
  Ref<::Text> buildNotificationText;
};
