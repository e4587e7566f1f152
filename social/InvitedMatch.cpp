/*
 * Finds the private lobby that an invitation names, for its bet and rules.
 */
#include "social/InvitedMatch.h"

#include "app/NumberText.h"
#include "app/config/LobbiesConfig.h"
#include "engine/ui/Text.h"
#include "match/setup/ServerMatch.h"
#include "social/FriendRecords.h"

int BetOf(const RequestResponceData& invitation) {
  auto lobby = LobbyOf(EGameType::PRIVATE, EModeType(invitation.mode), invitation.lobbyId);
  // A lobby that isn't found counts as 0 coins, both on the card and when the bet is checked.
  return lobby ? lobby->betCoins : 0;
}

void ShowMatch(const RequestResponceData& invitation, Text& bet, Text& rules) {
  bet.Set(NumberText(BetOf(invitation)));
  rules.SetTerm(EModeType(invitation.mode) == EModeType::QUICK ? "210" : "972");
}
