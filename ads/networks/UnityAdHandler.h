#pragma once

#include "ads/mediation/AdHandler.h"

// The second network, which stands in where the first one has nothing: no rectangles, and one strip.
class UnityAdHandler : public AdHandler {
 public:
  const char* GetHandlerName() const override { return "Unity"; }

 private:
  std::vector<std::shared_ptr<AdPlacement>> Placements(const CAdsData& ids) const override;
};
