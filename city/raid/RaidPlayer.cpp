/*
 * Fills in a player's name in its in-game form, the picture that belongs to pImg, and the frame.
 */
#include "city/raid/RaidPlayer.h"

#include "app/PlayerNameUtils.h"
#include "app/PlayerPictures.h"
#include "engine/template/Templates.h"
#include "items/ItemEffect.h"

COMPONENT(RaidPlayer);

void RaidPlayer::Show(const std::string& name, const std::string& pImg, int frameId) {
  playerName->Set(PlayerNameUtils::InGameName(name));
  GetProfileImageByPImg(pImg, *playerProfileImage);
  ShowFrame(*imgFrame, frameId);
}
