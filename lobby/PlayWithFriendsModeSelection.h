#pragma once

#include "engine/core/Component.h"

// The way from the home screen to friends' rooms. Whoever still has a table comes back to it instead.
class PlayWithFriendsModeSelection : public Component {
 private:
  void OnEnable() override;
  void OnDisable() override;
  void OnSelect();
  void OnChecked(bool isFree);
};
