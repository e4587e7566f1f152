#pragma once

#include <string>

// The popup that promotes a feature: `OfPlayer<Promotion>()`.
struct Promotion {
  bool isPromotionPopupShowOnceForSession = false;  // the queue shows one in a run of the game
  bool cityVisited = false;                         // since the last one
  bool isFromPromotionPopup = false;                // the player has just left it

  // What the player tapped first after it.
  void SendOnTapFollowUpEvent(const std::string& key);
};
