/*
 * Tells when an offline match is being chosen or played, and works out the selected lobby's
 * rewards for the number of players.
 */
#include "match/TheMatch.h"

#include "account/LoginManager.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "match/rules/Earnings.h"

// Also whoever only chooses such a match.
static const GoesOnOffline match{[] {
  using enum EMenuScreens;
  // Without a ScreenFlow only the second test can hold.
  auto flow = ScreenFlow::Instance();
  return (flow && flow->IsOn(VS_COMPUTER, PASS_N_PLAY, LOAD_SAVED_GAME)) ||
         (IsIn(EScene::Ludo) && TheMatch().IsOffline());
}};

RewardPrices MatchState::SelectedLobbyReward() const {
  if (!selectedLobbyData || playerTap.NoOfPlayers == 0) return {};
  return PricesFor(selectedLobbyData->rewards, playerTap.NoOfPlayers);
}
