/*
 * Gives the stored local look while TheMatch() is PASSNPLAY and the profile's equipped items
 * otherwise, so the type must be set first.
 */
#include "match/setup/LocalLook.h"

#include "match/TheMatch.h"
#include "net/PlayerProfile.h"

EquippedItem LookOfMatch() {
  if (!TheMatch().Is(EGameType::PASSNPLAY)) return ThePlayer().equippedItem;
  auto& chosen = Of<LocalLook>();
  return {.diceId = chosen.DiceTypeIndex,
          .tokensId = chosen.tokenTypeIndex,
          .frameId = chosen.playerFrameIndex,
          .themeId = chosen.themeIndex};
}
