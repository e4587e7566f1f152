#include "lobby/PreviousGameSummery.h"

#include <algorithm>

#include "app/Amount.h"
#include "app/OfPlayer.h"
#include "app/PlayerNameUtils.h"
#include "app/PlayerPictures.h"
#include "app/ScreenLinker.h"
#include "engine/template/Templates.h"
#include "items/ItemEffect.h"
#include "match/LastMatch.h"
#include "match/board/SeatArt.h"
#include "match/setup/RunningMatch.h"
#include "match/setup/ServerMatch.h"
#include "menu/PopupOrderManager.h"

COMPONENT(PreviousGameSummery);
COMPONENT(PreviousGameSeat);

namespace {

const InPopupOrder previous{{.kind = POPUPORDER::PreviousGameInfo,
                             .popup = EPopup::PREVIOUSGAMEINFO,
                             .isDue = [](const PopupData&) { return OfPlayer<RunningMatch>().isLastGame; },
                             .room = PopupKind::Room::Always}};

// Whoever came in before the last has won something, too.
const char* TitleOf(LastGamestatus place, bool hasWon) {
  if (place == LastGamestatus::FIRST) return "ui.match.won";
  if (place == LastGamestatus::SECOND && hasWon) return "lobby.last-second";
  if (place == LastGamestatus::THIRD && hasWon) return "lobby.last-third";
  return "ui.match.lost";
}

}  // namespace

void PreviousGameSummery::OnCreate() {
  OkBtn->onClick += Handler(Get<PopupLinker>(), &PopupLinker::PopupClose);
  TheLastMatch().hasSeenResult = true;
  auto& table = OfPlayer<RunningMatch>().roomTableId.data;
  auto found = OwnSeat(table.players);
  PlayerJoinedData own = found ? *found : PlayerJoinedData();
  auto place = LastGamestatus(own.winIndex);
  bool isFirst = place == LastGamestatus::FIRST, hasWon = own.status == EPlayerState::WON;
  result->SetTerm(TitleOf(place, hasWon));
  SetPlayerProfilePic(*profilePic);
  ShowFrame(*frame, own.equippedItem.value_or(EquippedItem()).frameId);
  rays->SetShown(isFirst);
  crown->SetShown(isFirst);
  auto seatOf = [](const PlayerJoinedData& player) {
    return Seat{.status = player.status, .place = int8_t(player.winIndex)};
  };
  medal->Object().SetShown(hasWon && !isFirst);
  medal->SetArt(MedalOf(seatOf(own), table.mode));
  prizes->SetShown(own.wonBricks > 0 || own.wonEnergies > 0 || own.wonShield > 0);
  BricksWon->Set(std::to_string(own.wonBricks + own.wonSBricks));
  ShowAmount(*energyIcon, *Text_Energy, own.wonEnergies);
  ShowAmount(*shieldIcon, *Text_Shield, own.wonShield);

  auto players = table.players;  // whoever has no place, below 0, comes last
  std::ranges::stable_sort(players, {}, [](auto& player) { return unsigned(player.winIndex); });
  for (auto& player : players) {
    auto& shown = *Of<Templates>().Copy<PreviousGameSeat>(seat, *seats);
    GetProfileImageByPImg(player.pImg, *shown.profilePic);
    ShowFrame(*shown.frame, player.equippedItem.value_or(EquippedItem()).frameId, player.color);
    shown.badge->SetArt(BadgeOf(seatOf(player), table.mode));
    shown.playerName->Set(PlayerNameUtils::InResultName(player.name));
  }
}
