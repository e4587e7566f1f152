#pragma once

#include <string>

#include "engine/core/Component.h"

// On an image of something that players collect (plain dice, a plain token, a frame, a board's frame or its
// cells): it shows the one that the player wears.
class OwnItem : public Component {
 private:
  void OnEnable() override { OnFrame(); }
  void OnFrame() override;
  void Show(int worn, int before);

  std::string plain;  // what the template shows
  int shown = 0;
};
