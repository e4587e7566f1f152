#include "match/TheMatch.h"

#include "match/rules/Earnings.h"

RewardPrices MatchState::SelectedLobbyReward() const {
  if (!selectedLobbyData || playerTap.NoOfPlayers == 0) return {};
  return PricesFor(selectedLobbyData->rewards, playerTap.NoOfPlayers);
}
