#include "lobby/TokenPlacement.h"

#include "app/AppManager.h"
#include "engine/template/Templates.h"

COMPONENT(TokenPlacement);

void TokenPlacement::OnCreate() {
  Object().SetShown(AppManager::Instance()->activeCheat);
}

InitTokenPositions TokenPlacement::Positions() const {
  auto typed = [this](size_t token) { return CheatObj_TokenIF[token]->Number().value_or(-1); };
  return {typed(0), typed(1), typed(2), typed(3)};
}
