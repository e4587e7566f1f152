#include "match_ui/PlayerResultUi.h"

#include "app/AppManager.h"
#include "app/PlayerNameUtils.h"
#include "engine/template/Templates.h"
#include "match/board/SeatArt.h"

COMPONENT(PlayerResultUi);

void PlayerResultUi::ShowResultData(const Player& player, const Seat& seat) {
  panel->SetArt("ui/seat-" + ArtNameOf(seat.color));
  badge->SetArt(seat.status == EPlayerState::PLAYING ? "icons/clock"
                : seat.status == EPlayerState::LEFT  ? "icons/exit"
                                                     : "icons/medal-" + std::to_string(seat.place + 1));
  AppManager::Instance()->GetProfileImageByPImg(player.data.pImg, *profilePic);
  playerName->Set(PlayerNameUtils::InResultName(player.data.name));
  kills->Set(std::to_string(seat.kills));
  ShowAmount(*brickIcon, *bricks, player.resourceCollected);
  ShowAmount(*energyIcon, *energies, player.wonEnergies);
}

void PlayerResultUi::ShowAmount(Image& icon, Text& text, int amount) {
  icon.Object().SetShown(amount > 0);
  text.Object().SetShown(amount > 0);
  text.Set(std::to_string(amount));
}
