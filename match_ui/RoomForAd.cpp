#include "match_ui/RoomForAd.h"

#include "ads/facade/AdsManager.h"
#include "ads/mediation/AdController.h"
#include "app/GameConfig.h"
#include "app/ScreenFlow.h"
#include "engine/template/Templates.h"
#include "match/TheMatch.h"
#include "match_ui/GameUI.h"

COMPONENT(RoomForAd);

// A popup that opens over the question would lie under the ad, and one that closes would leave it behind.
void RoomForAd::OnFrame() {
  auto flow = ScreenFlow::Instance();
  auto top = flow ? flow->GetLastPopup() : nullptr;
  bool wasCovered = std::exchange(isCovered, top && (top->IsClosing() || !panel->IsBelow(top->Object())));
  if (isCovered && !wasCovered) AdsManager::Instance()->Hidebanner(Placements_BannerAd::QuitGame);
  if (wasCovered && !isCovered) MakeRoom();
}

void RoomForAd::MakeRoom() {
  auto ads = AdsManager::Instance();
  ads->Hidebanner(Placements_BannerAd::InGame);
  bool hasAd = TheConfig().ad.rect.exitrectangle && !TheMatch().ISFtueMode && ads->Is_OnAds() &&
               AdController::Instance()->IsAdAvailable(AdType::RECTANGLE);
  panel->SetSize(hasAd ? sizeWithAd : size);
  if (hasAd) ShowAd();
}

// The phone lays it over the game, so it comes when the panel stands.
Routine RoomForAd::ShowAd() {
  constexpr double kPanelSprings = 0.25;
  co_await Seconds(kPanelSprings);
  if (isCovered) co_return;
  AdsManager::Instance()->ShowBannerRect(Placements_BannerAd::QuitGame);
  onAd();
}

void RoomForAd::OnDisable() {
  if (auto ads = AdsManager::Instance()) ads->Hidebanner(Placements_BannerAd::QuitGame);
  GameUI::CheckForAds();
}
