/*
 * Tells whether a table still keeps a seat for the player, and leads back to it. Check puts the
 * question to the server and answers its caller through isFree; Ask opens the popup and notes the
 * table in asked, which keeps Offer from raising the same one again. Go opens the loading screen,
 * and IsGoing reads that screen instead of a flag of its own.
 */
#include "match/setup/WayBack.h"

#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/ToastManager.h"
#include "match/setup/ServerMatch.h"
#include "menu/LastMatch.h"
#include "net/Purse.h"
#include "net/SocketController.h"

bool WayBack::IsOpen(const RoomTableId& table) {
  if (table.tableId.empty() || OfPlayer<WayBack>().HasLeft(table)) return false;
  // A waiting table is open whatever its seats say; a running one also needs a second player and
  // the own seat still PLAYING.
  if (table.gameStatus == ELUDO_GAME_STATUS::WAITING) return true;
  auto own = OwnSeat(table.players);
  return table.gameStatus == ELUDO_GAME_STATUS::RUNNING && table.players.size() > 1 && own &&
         own->status == EPlayerState::PLAYING;
}

void WayBack::Check(HandlerOf<bool> isFree) {
  constexpr double kPatience = 5;
  auto onAnswer = [isFree](const std::string& answer) {
    if (!isFree.IsAlive()) return;  // home itself has closed meanwhile
    if (!ScreenFlow::Instance()->IsOn(EMenuScreens::MAINMENU)) return isFree(false);
    auto reply = FromJson<CheckResumeGame>(answer);
    const RoomTableId& table = reply.data;
    if (auto own = OwnSeat(table.players)) Of<Purse>().Take({.coins = own->coins});
    bool isAnswered = reply.status != SocketStatus::NoAnswer;
    // No answer counts as not free, since an old table may still be open.
    isFree(isAnswered && !IsOpen(table));
    if (!isAnswered) return ToastManager::Instance()->ShowToast("Something Went Wrong");
    if (IsOpen(table)) OfPlayer<WayBack>().Ask(table);
  };
  SocketController::Emit(ESocketCallType::RunningGame, {ToastManager::Instance().get(), onAnswer}, kPatience);
}

void WayBack::Ask(const RoomTableId& table) {
  asked = table;
  ScreenFlow::Instance()->ShowPopup(EPopup::RESUME_GAME_SCREEN);
}

void WayBack::Offer(const RoomTableId& table) {
  if (IsOpen(table) && asked.tableId != table.tableId) Ask(table);
}

void WayBack::Go() {
  TheLastMatch().hasSeenResult = false;
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::RESUME_GAME_LOADING);
}

bool WayBack::IsGoing() {
  auto flow = ScreenFlow::Instance();
  return flow && flow->IsOn(EMenuScreens::RESUME_GAME_LOADING);
}
