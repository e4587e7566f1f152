#pragma once

#include "engine/core/Component.h"

// On the image of a frame round the player's own picture: it is the one that the player wears.
class OwnFrame : public Component {
 private:
  void OnEnable() override { OnFrame(); }
  void OnFrame() override;

  int shown = -1;
};
