/*
 * Shows the token fields only while activeCheat is set, and turns four of them into start
 * positions, with -1 for no number.
 */
#include "lobby/TokenPlacement.h"

#include "engine/template/Templates.h"
#include "net/CBestHttpNetworkManager.h"

COMPONENT(TokenPlacement);

void TokenPlacement::OnCreate() {
  Object().SetShown(CBestHttpNetworkManager::Instance()->activeCheat());
}

InitTokenPositions TokenPlacement::Positions() const {
  auto typed = [this](size_t token) { return CheatObj_TokenIF[token]->Number().value_or(-1); };
  return {typed(0), typed(1), typed(2), typed(3)};
}
