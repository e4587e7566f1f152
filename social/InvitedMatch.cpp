#include "social/InvitedMatch.h"

#include "app/config/LobbiesConfig.h"
#include "base/Text.h"
#include "engine/ui/Text.h"
#include "match/setup/ServerMatch.h"
#include "social/FriendRecords.h"

int BetOf(const RequestResponceData& invitation) {
  auto lobby = LobbyOf(EGameType::PRIVATE, EModeType(invitation.mode), invitation.lobbyId);
  return lobby ? lobby->betCoins : 0;
}

void ShowMatch(const RequestResponceData& invitation, Text& bet, Text& rules) {
  bet.Set(Fill("{0:N0}", BetOf(invitation)));
  rules.SetTerm(EModeType(invitation.mode) == EModeType::QUICK ? "210" : "972");
}
