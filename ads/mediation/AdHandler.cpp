/*
 * Runs the places of one network: finds them by kind and placement, has them loaded, and boils the
 * events of a full-screen ad down to one outcome. ShowAd gathers the events in a Showing, shared
 * by the network's callback and Report. The first closing event starts Report, which waits a frame
 * and then calls back. The covering count goes up in ShowAd and down in Report, so the two must
 * stay paired.
 */
#include "ads/mediation/AdHandler.h"

#include "net/CBestHttpNetworkManager.h"

// What a network has told of one ad on the screen. Networks tell things twice, and in any order.
struct AdHandler::Showing {
  HandlerOf<AdStatus> callback;
  bool isEarned = false, hasFailed = false, isOver = false;

  AdStatus Outcome() const {
    // The reward outranks the rest: Closed followed by Earned within the frame that Report waits
    // still gives REWARDED.
    return isEarned ? AdStatus::REWARDED : hasFailed ? AdStatus::FAILED_TO_SHOW : AdStatus::CLOSED;
  }
};

void AdHandler::OnCreate() {
  auto server = CBestHttpNetworkManager::Instance()->CurrentSelectedServer();
  // Without a selected server the places are built from an empty set of ids.
  placements = Placements(server ? server->adsData_Android : CAdsData());
}

AdPlacement* AdHandler::Find(AdType type, AdHandlerPlacements placement) const {
  for (auto& place : placements)
    if (place->type == type && place->placement == placement) return place.get();
  return nullptr;
}

bool AdHandler::IsAdAvailable(AdType type, AdHandlerPlacements placement) const {
  auto place = Find(type, placement);
  return place && place->IsAdAvailable();
}

bool AdHandler::LoadAd(AdType type) {
  bool hasAsked = false;
  for (auto& place : placements) {
    if (place->type != type) continue;
    hasAsked |= place->Request();
    // The places come best first. If the best has no banner but the second has, the best is asked
    // and the loop ends at the second; if the best is ready, nothing is asked.
    if (IsBanner(type) && place->IsAdAvailable()) break;  // which can be shown again and again
  }
  return hasAsked;
}

void AdHandler::ShowAd(AdType type, AdHandlerPlacements placement, HandlerOf<AdStatus> callback) {
  auto place = Find(type, placement);
  if (!place || !place->IsAdAvailable()) return callback(AdStatus::FAILED_TO_SHOW);
  // A banner doesn't cover the game, so it isn't counted, and its callback is never called.
  if (IsBanner(type)) return place->Show();
  auto showing = std::make_shared<Showing>(Showing{std::move(callback)});
  ++covering;
  place->Show([self = Ref<AdHandler>(this), showing](AdEvent event) {
    showing->isEarned |= event == AdEvent::Earned;
    showing->hasFailed |= event == AdEvent::FailedToShow;
    bool isOver = event == AdEvent::Closed || event == AdEvent::FailedToShow;
    // The exchange lets only the first closing event through; a second one would lower covering
    // twice and call back twice.
    if (isOver && !std::exchange(showing->isOver, true) && self) self->Report(showing);
  });
}

// A frame later, since some networks tell of the reward only after the end.
Routine AdHandler::Report(std::shared_ptr<Showing> showing) {
  co_await NextFrame();
  // Lowered before the callback, so that the handler no longer finds this ad covering the screen.
  --covering;
  showing->callback(showing->Outcome());
}

bool AdHandler::IsBannerVisible(AdType type, AdHandlerPlacements placement) const {
  auto place = Find(type, placement);
  return place && place->IsVisible();
}

void AdHandler::HideBanner(AdType type) {
  for (auto& place : placements)
    if (place->type == type) place->Hide();
}

void AdHandler::DestroyAds(AdType type) {
  for (auto& place : placements)
    if (place->type == type) place->Destroy();
}
