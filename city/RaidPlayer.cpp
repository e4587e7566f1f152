/*
 * Fills in how a player is shown, with the name passed through InGameName and the picture fetched
 * straight into its image.
 */
#include "city/RaidPlayer.h"

#include "app/AppManager.h"
#include "app/PlayerNameUtils.h"
#include "engine/template/Templates.h"
#include "match/board/ItemEffect.h"

COMPONENT(RaidPlayer);

void RaidPlayer::Show(const std::string& name, const std::string& pImg, int frameId) {
  playerName->Set(PlayerNameUtils::InGameName(name));
  AppManager::Instance()->GetProfileImageByPImg(pImg, *playerProfileImage);
  ShowFrame(*imgFrame, frameId);
}
