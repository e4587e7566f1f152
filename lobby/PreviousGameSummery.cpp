/*
 * Fills the popup about a match that ended without the player, from the table kept in
 * RunningMatch. The popup is due while isLastGame is set there. OnCreate marks the result as seen,
 * then shows the player's own place and prizes, and then a copy of the seat template for everyone
 * at the table.
 */
#include "lobby/PreviousGameSummery.h"

#include <algorithm>

#include "app/Amount.h"
#include "app/OfPlayer.h"
#include "app/PlayerNameUtils.h"
#include "app/PlayerPictures.h"
#include "app/ScreenLinker.h"
#include "engine/template/Templates.h"
#include "items/ItemEffect.h"
#include "match/board/SeatArt.h"
#include "match/setup/RunningMatch.h"
#include "match/setup/ServerMatch.h"
#include "menu/LastMatch.h"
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

Seat SeatOf(const PlayerJoinedData& player) {
  return {.status = player.status, .place = int8_t(player.winIndex)};
}

}  // namespace

void PreviousGameSummery::OnCreate() {
  OkBtn->onClick += Handler(Get<PopupLinker>(), &PopupLinker::PopupClose);
  TheLastMatch().hasSeenResult = true;
  // If the player isn't found at the table, an empty PlayerJoinedData stands in for them, so the
  // popup still opens and lists the others.
  auto& table = OfPlayer<RunningMatch>().roomTableId.data;
  auto own = OwnSeat(table.players);
  ShowOwn(own ? *own : PlayerJoinedData(), table.mode);
  ShowSeats(table.players, table.mode);
}

void PreviousGameSummery::ShowOwn(const PlayerJoinedData& own, EModeType mode) {
  auto place = LastGamestatus(own.winIndex);
  bool isFirst = place == LastGamestatus::FIRST, hasWon = own.status == EPlayerState::WON;
  result->SetTerm(TitleOf(place, hasWon));
  SetPlayerProfilePic(*profilePic);
  ShowFrame(*frame, own.Equipped().frameId);
  rays->SetShown(isFirst);
  crown->SetShown(isFirst);
  // The first place has the rays and the crown, so the medal is left to those who won from a later
  // place.
  medal->Object().SetShown(hasWon && !isFirst);
  medal->SetArt(MedalOf(SeatOf(own), mode));
  prizes->SetShown(own.wonBricks > 0 || own.wonEnergies > 0 || own.wonShield > 0);
  // Both kinds of bricks are added into one number: 20 and 5 show as 25.
  BricksWon->Set(std::to_string(own.wonBricks + own.wonSBricks));
  ShowAmount(*energyIcon, *Text_Energy, own.wonEnergies);
  ShowAmount(*shieldIcon, *Text_Shield, own.wonShield);
}

// By their places; whoever has none, below 0, comes last.
void PreviousGameSummery::ShowSeats(std::vector<PlayerJoinedData> players, EModeType mode) {
  // As unsigned, -1 becomes the largest value and sorts behind 0, 1 and 2. The sort is stable, so
  // players with equal places keep their order at the table. The list was passed by value, which
  // leaves the one in RunningMatch as it was.
  std::ranges::stable_sort(players, {}, [](auto& player) { return unsigned(player.winIndex); });
  for (auto& player : players) {
    auto& shown = *Of<Templates>().Copy<PreviousGameSeat>(seat, *seats);
    GetProfileImageByPImg(player.pImg, *shown.profilePic);
    ShowFrame(*shown.frame, player.Equipped().frameId, player.color);
    shown.badge->SetArt(BadgeOf(SeatOf(player), mode));
    shown.playerName->Set(PlayerNameUtils::InResultName(player.name));
  }
}
