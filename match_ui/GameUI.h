#pragma once

#include <string>

#include "engine/core/Component.h"

// The ads of a match: the page to come after it is fetched at its start, and under a board that several
// people share there may be a strip.
class GameUI : public Component {
 public:
  // At the start, and when something is gone that had an ad of its own.
  static void CheckForAds();
  // On the way out of a match. `where` is for the analytics.
  static void ShowPageBetween(const std::string& where);

 private:
  void OnStart() override;
};
