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
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/Purse.h"
#include "net/SocketReply.h"

COMPONENT(OnlineSearchingScreen);

namespace {
constexpr double kPatience = 5, kAskAgain = 3;
}

void OnlineSearchingScreen::OnCreate() {
  btnBack->onClick += Handler(this, &OnlineSearchingScreen::OnclickBack);
}

void OnlineSearchingScreen::OnEnable() {
  if (!LudoController::Instance()) return;  // looked at alone
  noInternet = wasAway = false;
  CSocketRegisterEventListener::Instance()->Register(
      PushReceiver::OnlineSearchingScreen, ESocketCallType::NoPlayerFound,
      SocketCallback(this, &OnlineSearchingScreen::NoTableFound));
  CSocketHandler::Instance()->SocketConnectionActions +=
      Handler(this, &OnlineSearchingScreen::SocketConnected);
  InternetReachability::Instance()->onChange += Handler(this, &OnlineSearchingScreen::CheckForInternet);
  PlayerJoinedEventController::Instance()->onSeats += Handler(this, &OnlineSearchingScreen::ShowSeats);
  SoundManager::Instance()->PlaySfxLoop(EAudioSource::AUDIO_SOURCE_SFX,
                                        EGameSfx::COINS_ACCUMULATED_FOR_MATCH);
  txtWaiting->SetTerm(TheMatch().playerTap.NoOfPlayers == 2 ? "ui.match.searching-one"
                                                            : "ui.match.searching");
  RestartCheck();
}

void OnlineSearchingScreen::OnDisable() {
  if (!LudoController::Instance()) return;
  CSocketRegisterEventListener::Instance()->Unregister(PushReceiver::OnlineSearchingScreen);
  CSocketHandler::Instance()->SocketConnectionActions -=
      Handler(this, &OnlineSearchingScreen::SocketConnected);
  InternetReachability::Instance()->onChange -= Handler(this, &OnlineSearchingScreen::CheckForInternet);
  PlayerJoinedEventController::Instance()->onSeats -= Handler(this, &OnlineSearchingScreen::ShowSeats);
  SoundManager::Instance()->StopSfxSound(EAudioSource::AUDIO_SOURCE_SFX, true);
}

void OnlineSearchingScreen::ShowSeats() {
  SeatPlayers();
  bool isWaiting = int(TheMatch().playerJoined.size()) < TheMatch().playerTap.NoOfPlayers;
  ScaleTo(*ribbon, isWaiting ? 1 : 0, 0.2).With(isWaiting ? Ease::OutBack : Ease::InBack);
}

void OnlineSearchingScreen::Begin(const StartGameData& start) {
  PlaySound(EGameSfx::PLAYER_FOUND);
  if (Of<Settings>().vibOn) Of<Device>().Vibrate();
  Of<Device>().Protected().Set("CoinsToDeduct", 0);
  LudoController::Instance()->BeginOnline(start);
}

void OnlineSearchingScreen::NoTableFound(const std::string&) {
  GiveBetBack();
  LudoController::Instance()->SendToMainMenu("No player found");
}

void OnlineSearchingScreen::SocketConnected(SOCKET_STATE state) {
  if (state != SOCKET_STATE::Connected) return;
  wasAway = true;
  RestartCheck();
}

void OnlineSearchingScreen::CheckForInternet(bool available) {
  if (available || noInternet) return RestartCheck();
  noInternet = wasAway = true;
  ToastManager::Instance()->ShowToast("No Internet");
  ScreenFlow::Instance()->ShowPopup(EPopup::NOINTERNET);
}

void OnlineSearchingScreen::RestartCheck() {
  waitforSOcketConnect.Stop();
  waitforSOcketConnect = AskRunningGame();
}

Routine OnlineSearchingScreen::AskRunningGame() {
  co_await Until([] { return InternetReachability::Instance()->IsOnline(); });
  SocketController::Emit(ESocketCallType::RunningGame,
                         SocketCallback(this, &OnlineSearchingScreen::OnRunningGame), kPatience);
}

void OnlineSearchingScreen::OnRunningGame(const std::string& answer) {
  if (!IsActive()) return;
  auto reply = FromJson<CheckResumeGame>(answer);
  if (reply.status == SocketStatus::NoAnswer)
    return CallLater(kAskAgain, &OnlineSearchingScreen::RestartCheck);
  switch (reply.data.gameStatus) {
    case ELUDO_GAME_STATUS::WAITING:
      // Who was away has missed who came; the menu offers the match again.
      if (wasAway) LeaveWaitingTable();
      return;
    case ELUDO_GAME_STATUS::RUNNING:
      Of<Device>().Protected().Set("CoinsToDeduct", 0);
      return OnlineGenericEventReceiver::Instance()->DoGameSync();
    default:
      // Over, or given up by the server: there is nothing left to wait for.
      LudoController::Instance()->SendToMainMenu();
  }
}

void OnlineSearchingScreen::LeaveWaitingTable() {
  auto& lobby = TheMatch().selectedLobbyData;
  Of<Device>().Protected().Set("CoinsToDeduct", lobby ? lobby->betCoins : 0);
  LudoController::Instance()->SendToMainMenu();
  OnlineGenericEventReceiver::Instance()->AskLater();
}

void OnlineSearchingScreen::GiveBetBack() {
  Of<Purse>().Release("bet");
}

void OnlineSearchingScreen::OnclickBack() {
  GiveBetBack();
  LudoController::Instance()->BackClicked();
}

void OnlineSearchingScreen::OnFrame() {
  if (!LudoController::Instance()) return;
  auto table = PlayerJoinedEventController::Instance();
  if (auto start = std::exchange(table->startGameData, std::nullopt)) {
    // The phone may have slept meanwhile: then the match is entered as it stands.
    if (table->IsStartFresh()) return Begin(*start);
    return OnlineGenericEventReceiver::Instance()->DoGameSync();
  }
  if (!ScreenFlow::Instance()->IsPopActive() && Of<Input>().TakeBack()) RefuseBackKey();
  if (CBestHttpNetworkManager::Instance()->activeCheat() && Of<Input>().IsLetterPressed('M'))
    LeaveWaitingTable();
}
