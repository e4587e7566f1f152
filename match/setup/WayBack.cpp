#include "match/setup/WayBack.h"

#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "engine/Device.h"
#include "match/setup/ServerMatch.h"

bool WayBack::IsOpen(const RoomTableId& table) {
  if (table.tableId.empty()) return false;
  if (table.gameStatus == ELUDO_GAME_STATUS::WAITING) return true;
  auto own = OwnSeat(table.players);
  return table.gameStatus == ELUDO_GAME_STATUS::RUNNING && table.players.size() > 1 && own &&
         own->status == EPlayerState::PLAYING;
}

void WayBack::Ask(const RoomTableId& table) {
  asked = table;
  ScreenFlow::Instance()->ShowPopup(EPopup::RESUME_GAME_SCREEN);
}

void WayBack::Offer(const RoomTableId& table) {
  if (IsOpen(table) && asked.tableId != table.tableId) Ask(table);
}

void WayBack::Go() {
  Of<Device>().Protected().Set("PlayerSeenResult", false);
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::RESUME_GAME_LOADING);
}

bool WayBack::IsGoing() {
  auto flow = ScreenFlow::Instance();
  return IsIn(EScene::Menu) && flow && flow->curScreenId == int(EMenuScreens::RESUME_GAME_LOADING);
}
