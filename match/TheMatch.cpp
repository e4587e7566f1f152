#include "match/TheMatch.h"

#include "account/LoginManager.h"
#include "app/Scenes.h"
#include "match/rules/Earnings.h"

static const GoesOnOffline match{[] { return IsIn(EScene::Ludo) && TheMatch().IsOffline(); }};

RewardPrices MatchState::SelectedLobbyReward() const {
  if (!selectedLobbyData || playerTap.NoOfPlayers == 0) return {};
  return PricesFor(selectedLobbyData->rewards, playerTap.NoOfPlayers);
}
