/*
 * Lists the second network's placements: one banner, and interstitials and videos with a high and
 * a catch id each. The ids are fixed here, so the CAdsData argument goes unused.
 */
#include "ads/networks/UnityAdHandler.h"

std::vector<std::shared_ptr<AdPlacement>> UnityAdHandler::Placements(const CAdsData&) const {
  using enum AdType;
  using enum AdHandlerPlacements;
  auto place = [](AdType type, AdHandlerPlacements placement, const char* id) {
    return std::make_shared<AdPlacement>(Of<AdNetworks>().second, type, placement, id);
  };
  return {
      place(BANNER, UnityHigh, "banner"),
      place(INTERSTITIAL, UnityHigh, "interstitial-high"),
      place(INTERSTITIAL, UnityCatch, "interstitial-catch"),
      place(VIDEO, UnityHigh, "rewarded-high"),
      place(VIDEO, UnityCatch, "rewarded-catch"),
  };
}
