#pragma once

#include "engine/core/Component.h"

// A page of the menu that can be left by the back key, which the menu's arrow presses too. While a popup lies
// over it, the key is the popup's.
class MenuPage : public Component {
 protected:
  void OnFrame() override;
  virtual void OnBack();  // to where the player came from
};
