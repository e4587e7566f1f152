/*
 * Keeps the player at a table until the match starts or the wait ends another way. The table
 * connection reports the start, the state of the table or a lost link, a push says that nobody was
 * found, and the seats are redrawn when the seat controller reports them. The handlers on the
 * connection are set once at creation, while the push and the seats are listened to only while the
 * screen is enabled, so OnDisable has to mirror OnEnable.
 */
#include "lobby/OnlineSearchingScreen.h"

#include "app/CSocketRegisterEventListener.h"
#include "app/RefuseBackKey.h"
#include "app/ScreenFlow.h"
#include "app/Settings.h"
#include "app/SoundManager.h"
#include "app/ToastManager.h"
#include "engine/Device.h"
#include "engine/input/Input.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "match/online/OnlineGenericEventReceiver.h"
#include "match/setup/PlayerJoinedEventController.h"
#include "match/setup/SeatPlayers.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/Purse.h"

COMPONENT(OnlineSearchingScreen);

void OnlineSearchingScreen::OnCreate() {
  btnBack->onClick += Handler(this, &OnlineSearchingScreen::OnclickBack);
  connection = Get<TableConnection>();
  connection->onStart += Handler(this, &OnlineSearchingScreen::Begin);
  connection->onTable += Handler(this, &OnlineSearchingScreen::OnTable);
  connection->onLost += Handler(this, &OnlineSearchingScreen::OnLost);
}

void OnlineSearchingScreen::OnEnable() {
  if (!LudoController::Instance()) return;  // looked at alone
  CSocketRegisterEventListener::Instance()->Register(
      PushReceiver::OnlineSearchingScreen, ESocketCallType::NoPlayerFound,
      SocketCallback(this, &OnlineSearchingScreen::NoTableFound));
  PlayerJoinedEventController::Instance()->onSeats += Handler(this, &OnlineSearchingScreen::ShowSeats);
  SoundManager::Instance()->PlaySfxLoop(EAudioSource::AUDIO_SOURCE_SFX,
                                        EGameSfx::COINS_ACCUMULATED_FOR_MATCH);
  txtWaiting->SetTerm(TheMatch().playerTap.NoOfPlayers == 2 ? "ui.match.searching-one"
                                                            : "ui.match.searching");
}

void OnlineSearchingScreen::OnDisable() {
  // The same test as in OnEnable: without a controller nothing was registered there and no sound
  // was started.
  if (!LudoController::Instance()) return;
  CSocketRegisterEventListener::Instance()->Unregister(PushReceiver::OnlineSearchingScreen);
  PlayerJoinedEventController::Instance()->onSeats -= Handler(this, &OnlineSearchingScreen::ShowSeats);
  SoundManager::Instance()->StopSfxSound(EAudioSource::AUDIO_SOURCE_SFX, true);
}

void OnlineSearchingScreen::ShowSeats() {
  SeatPlayers();
  // With four seats and three players the ribbon grows to full size; the fourth player makes it
  // shrink to nothing.
  bool isWaiting = int(TheMatch().playerJoined.size()) < TheMatch().playerTap.NoOfPlayers;
  ScaleTo(*ribbon, isWaiting ? 1 : 0, 0.2).With(isWaiting ? Ease::OutBack : Ease::InBack);
}

void OnlineSearchingScreen::Begin(const StartGameData& start) {
  PlaySound(EGameSfx::PLAYER_FOUND);
  if (Of<Settings>().vibOn) Of<Device>().Vibrate();
  LudoController::Instance()->BeginOnline(start);
}

void OnlineSearchingScreen::NoTableFound(const std::string&) {
  // No match came about, so the coins held for it are released before the screen is left.
  GiveBetBack();
  LudoController::Instance()->SendToMainMenu("No player found");
}

void OnlineSearchingScreen::OnLost() {
  // The player is only told; the screen stays. Whether the wait goes on is decided in OnTable,
  // when a table state arrives.
  ToastManager::Instance()->ShowToast("No Internet");
  ScreenFlow::Instance()->ShowPopup(EPopup::NOINTERNET);
}

// The status is tested before the absence, so a table that no longer waits isn't offered again
// through AskLater. If it still waits and the player was not away, nothing happens and the wait
// goes on.
void OnlineSearchingScreen::OnTable(const RoomTableId& table) {
  // Over, or given up by the server: there is nothing left to wait for.
  if (table.gameStatus != ELUDO_GAME_STATUS::WAITING) return LudoController::Instance()->SendToMainMenu();
  // Who was away has missed who came; the menu offers the match again.
  if (connection->WasAway()) LeaveWaitingTable();
}

void OnlineSearchingScreen::LeaveWaitingTable() {
  // The bet is not released here, unlike in NoTableFound and OnclickBack, because the match is to
  // be offered again.
  LudoController::Instance()->SendToMainMenu();
  OnlineGenericEventReceiver::Instance()->AskLater();
}

void OnlineSearchingScreen::GiveBetBack() {
  // The label names what is released, so no amount is needed; SetUpStart takes the coins under the
  // same one.
  Of<Purse>().Release("bet");
}

void OnlineSearchingScreen::OnclickBack() {
  GiveBetBack();
  LudoController::Instance()->BackClicked();
}

void OnlineSearchingScreen::OnFrame() {
  if (!LudoController::Instance()) return;
  // The popup is asked about first: while one is open TakeBack isn't called, and the key press is
  // left to it.
  if (!ScreenFlow::Instance()->IsPopActive() && Of<Input>().TakeBack()) RefuseBackKey();
  if (CBestHttpNetworkManager::Instance()->activeCheat() && Of<Input>().IsLetterPressed('M'))
    LeaveWaitingTable();
}
