#pragma once

#include "engine/core/Component.h"
#include "engine/ui/Visual.h"
#include "net/Purse.h"

// The colour of a price: red when the player can't pay it, and paler on a button than on cream.
Color PriceTint(const Money& price, bool isOnButton = false);

// Belongs to the text on a button that says how much energy it costs, and colours it.
class EnergyPrice : public Component {
 private:
  void OnFrame() override;
};
