/*
 * Decides when a match shows ads and reports those that came up. At the start it checks for the
 * banner and requests the interstitial, which ShowPageBetween shows later on the way out.
 */
#include "match_ui/GameUI.h"

#include "ads/facade/AdsManager.h"
#include "app/FtueFSM.h"
#include "app/GameConfig.h"
#include "engine/template/Templates.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "match/online/MatchReports.h"
#include "net/PlayerProfile.h"

COMPONENT(GameUI);

void GameUI::OnStart() {
  CheckForAds();
  AdsManager::Instance()->Request_InterstitialAd(Placements_InterstitialRequest::InGame);
}

// Newcomers see none before their first raid is due, and nobody's first match ends with one.
void GameUI::ShowPageBetween(const std::string& where) {
  // Either reason is enough: with totalMatches at 1 there is no page, however far the player has
  // come.
  if (FtueFSM::CurrentState() < eFTUEState::RaidFTUEState || ThePlayer().totalMatches < 2) return;
  auto ads = AdsManager::Instance();
  // The outcome is ignored, as nothing here waits for the page to close.
  if (ads->Show_InterstitialAd({ads.get(), [](AdStatus) {}}))
    MatchReports::Ad(ANALYTIC_EVENTS::interstitial_ads, where);
}

void GameUI::CheckForAds() {
  auto ludo = LudoController::Instance();
  // CheckForAds can be called late, when the match is being left or shows its result.
  if (!ludo || ludo->isGameExit || ludo->IsAtResult()) return;
  auto ads = AdsManager::Instance();
  bool isDue = TheMatch().Is(EGameType::PASSNPLAY) && TheConfig().start.InGameBannerAdPNP &&
               ads->IsValidResolutionForBanner();
  if (isDue && ads->ShowBanner(Placements_BannerAd::InGame))
    MatchReports::Ad(ANALYTIC_EVENTS::banner_ads, "ingame");
}
