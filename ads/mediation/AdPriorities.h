#pragma once

#include <vector>

#include "ads/AdTypes.h"

class AdHandler;
struct AdConfig;

// An ad that a network holds.
struct FoundAd {
  Ref<AdHandler> handler;
  AdHandlerPlacements placement = AdHandlerPlacements::NONE;
  explicit operator bool() const { return bool(handler); }
};

// In which order the sources are tried for each kind of ad: as the configuration has it, or in the game's own
// where that says nothing.
class AdPriorities {
 public:
  static std::vector<AdHandlerPlacements> Sequence(AdType type, const AdConfig& config);
  // The first source that holds an ad wins.
  static FoundAd GetAdHandler(AdType type, const AdConfig& config,
                              const std::vector<Ref<AdHandler>>& handlers);
};
