#pragma once

#include <memory>
#include <string>
#include <vector>

#include "ads/AdTypes.h"
#include "ads/networks/AdPlacement.h"
#include "engine/core/Component.h"

struct CAdsData;

// One ad network as the mediation sees it. Whoever derives from it says which places the game has there.
class AdHandler : public Component {
 public:
  virtual const char* GetHandlerName() const = 0;

  // Whether it holds an ad there that can be shown now.
  bool IsAdAvailable(AdType type, AdHandlerPlacements placement) const;
  // Asks for an ad for each place of that kind that lacks one. False when none does.
  bool LoadAd(AdType type);
  // The callback hears the one outcome of an ad that covers the screen, once that is gone again: REWARDED,
  // CLOSED or FAILED_TO_SHOW.
  void ShowAd(AdType type, AdHandlerPlacements placement, HandlerOf<AdStatus> callback = {});
  // A page or a video of this network lies over the whole game.
  bool CoversScreen() const { return covering > 0; }
  bool IsBannerVisible(AdType type, AdHandlerPlacements placement) const;
  void HideBanner(AdType type);
  void DestroyAds(AdType type);

 protected:
  // Its places, the best first; the ids are those of the selected server.
  virtual std::vector<std::shared_ptr<AdPlacement>> Placements(const CAdsData& ids) const = 0;

 private:
  struct Showing;
  void OnCreate() override;
  AdPlacement* Find(AdType type, AdHandlerPlacements placement) const;
  Routine Report(std::shared_ptr<Showing> showing);

  std::vector<std::shared_ptr<AdPlacement>> placements;
  int covering = 0;
};
