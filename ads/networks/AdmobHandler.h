#pragma once

#include "ads/mediation/AdHandler.h"

// The first network. It has ads of every kind.
class AdmobHandler : public AdHandler {
 public:
  const char* GetHandlerName() const override { return "Admob"; }

 private:
  std::vector<std::shared_ptr<AdPlacement>> Placements(const CAdsData& ids) const override;
};
