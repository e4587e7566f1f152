/*
 * Lists the game's places at AdMob and builds an AdPlacement for each, with its ad unit id taken
 * from the server's data. AdHandler does the rest with them.
 */
#include "ads/networks/AdmobHandler.h"

#include "net/ServerTypes.h"

std::vector<std::shared_ptr<AdPlacement>> AdmobHandler::Placements(const CAdsData& ids) const {
  using enum AdType;
  using enum AdHandlerPlacements;
  struct Unit {
    AdType type;
    AdHandlerPlacements placement;
    std::string id, testId;
  };
  // Within a kind, AdmobHigh must stand before AdmobCatch: AdHandler::LoadAd stops at the first
  // banner that is ready, so with the order reversed a ready AdmobCatch would keep AdmobHigh from
  // being asked.
  const Unit units[] = {
      {BANNER, AdmobHigh, ids.BannerAdUnitId_High, ids.BannerAdUnitTestId},
      {BANNER, AdmobCatch, ids.BannerAdUnitId_Catch, ids.BannerAdUnitTestId},
      {Banner_SPLASH, AdmobHigh, ids.BannerAdUnitId_Splash, ids.BannerAdUnitTestId},
      {RECTANGLE, AdmobHigh, ids.RectBannerAdUnitId_High, ids.BannerAdUnitTestId},
      {RECTANGLE, AdmobCatch, ids.RectBannerAdUnitId_Catch, ids.BannerAdUnitTestId},
      {INTERSTITIAL, AdmobHigh, ids.InterstitialAdUnitId_High, ids.InterstitialAdUnitTestId},
      {INTERSTITIAL, AdmobCatch, ids.InterstitialAdUnitId_Catch, ids.InterstitialAdUnitTestId},
      {VIDEO, AdmobHigh, ids.RewardAdUnitId_High, ids.RewardAdUnitTestId},
      {VIDEO, AdmobCatch, ids.RewardAdUnitId_Catch, ids.RewardAdUnitTestId},
      {APP_OPEN, AdmobCatch, "app-open", "app-open"},
  };
  std::vector<std::shared_ptr<AdPlacement>> placements;
  // One switch in the server's data puts all units on test ids together. Both placements of a kind
  // then share the same id but remain separate places, each with its own ad.
  for (auto& unit : units)
    placements.push_back(std::make_shared<AdPlacement>(Of<AdNetworks>().first, unit.type, unit.placement,
                                                       ids.useTestIds ? unit.testId : unit.id));
  return placements;
}
