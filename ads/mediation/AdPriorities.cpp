/*
 * Settles which source serves a kind of ad. Sequence turns the configuration into a list of
 * placements, and GetAdHandler walks it until a handler holds an ad.
 */
#include "ads/mediation/AdPriorities.h"

#include "ads/mediation/AdHandler.h"
#include "app/config/AdConfig.h"

namespace {

const std::optional<std::vector<int>>& SequenceOf(AdType type, const AdConfig& config) {
  static const std::optional<std::vector<int>> none;
  switch (type) {
    case AdType::BANNER:
      return config.banner_seq;
    case AdType::RECTANGLE:
      return config.rectBanner_seq;
    case AdType::INTERSTITIAL:
      return config.interstitial_seq;
    case AdType::VIDEO:
      return config.rv_seq;
    default:
      return none;
  }
}

}  // namespace

std::vector<AdHandlerPlacements> AdPriorities::Sequence(AdType type, const AdConfig& config) {
  using enum AdHandlerPlacements;
  // These two kinds have one fixed source each, which the configuration can't change.
  if (type == AdType::Banner_SPLASH) return {AdmobHigh};
  if (type == AdType::APP_OPEN) return {AdmobCatch};
  auto& sequence = SequenceOf(type, config);
  // Unset and empty differ: unset gives the default order, while an empty list leaves no source,
  // so that kind is never found.
  if (!sequence) return {AdmobHigh, AdmobCatch};
  std::vector<AdHandlerPlacements> placements;
  // A number for which no handler has a place simply finds no ad.
  for (int number : *sequence) placements.push_back(AdHandlerPlacements(number));
  return placements;
}

FoundAd AdPriorities::GetAdHandler(AdType type, const AdConfig& config,
                                   const std::vector<Ref<AdHandler>>& handlers) {
  // The placement counts before the network: the first placement is tried with both handlers
  // before the second is tried with either.
  for (auto placement : Sequence(type, config))
    for (auto& handler : handlers)
      if (handler->IsAdAvailable(type, placement)) return {handler, placement};
  return {};
}
