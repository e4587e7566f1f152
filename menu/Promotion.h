#pragma once

#include <string>

// The popup that promotes a feature: `OfPlayer<Promotion>()`.
struct Promotion {
  bool isFromPromotionPopup = false;  // the player has just left it

  // What the player tapped first after it.
  void SendOnTapFollowUpEvent(const std::string& key);
};
