/*
 * Covers the way from the wish for a public table to the start of the match there. TableRequest
 * sends the wish, and a good answer fills the shared AppManager state before the Ludo scene opens.
 * OnlineSearchingScreen then waits for pushes: a start push becomes the match's data, closes the
 * screen and fires StartGame, while the push that nobody was found leads back to the menu. As a
 * push can be missed, opening the screen or connecting again also asks the server for the running
 * game.
 */
#include "match/online/OnlineSearchingScreen.h"

#include "app/AppManager.h"
#include "app/PreferenceKeys.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "app/ToastManager.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/online/OnlineGenericEventReceiver.h"
#include "match/setup/SeatPlayers.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "net/SocketController.h"

COMPONENT(OnlineSearchingScreen);
COMPONENT(TableRequest);

namespace {
constexpr int kDone = 200, kMaintenance = 503, kMaintenanceToo = 1503;
}

void OnlineSearchingScreen::OnCreate() {
  btnBack->onClick += Handler(this, &OnlineSearchingScreen::OnclickBack);
  SocketController::AddRegisterEvent(ESocketCallType::StartGame,
                                     SocketCallback(this, &OnlineSearchingScreen::StartGameReciever));
  SocketController::AddRegisterEvent(ESocketCallType::NoPlayerFound,
                                     SocketCallback(this, &OnlineSearchingScreen::NoTableFound));
  if (auto socket = CSocketHandler::Instance())
    socket->SocketConnectionActions += Handler(this, &OnlineSearchingScreen::SocketConnected);
}

void OnlineSearchingScreen::OnEnable() {
  // The answer may end in Leave, which uses LudoController unchecked, so nothing is asked before
  // that exists.
  if (!LudoController::Instance()) return;
  // The start may have come while the scene was opening.
  SocketConnected(SOCKET_STATE::Connected);
}

void OnlineSearchingScreen::StartGameReciever(const std::string& push) {
  StartGameData start;
  // The handlers are registered once in OnCreate, not with each showing of the screen, so a push
  // must be ignored while the screen is inactive.
  if (!IsActive() || !ReadJson(push, start)) return;
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX, EGameSfx::PLAYER_FOUND);
  GameSyncData data;
  data.players = start.players;
  data.mode = start.mode;
  data.gameType = AppManager::Instance()->playerTap->MainGameType;
  data.ps = start.ps;
  data.brickCells = start.brickCells;
  data.cnt = 0;
  OnlineGenericEventReceiver::SetUpFrom(data);
  auto app = AppManager::Instance();
  // A count of 0 or less still gives one token: max(0, 1) is 1.
  app->playerTap->NoOfTokens = std::max(start.pawns, 1);
  app->playerTap->UstTimeStamp = start.uts;
  app->playerTap->PowerupDice = start.pd;
  app->roomTableId->tableId = start.tableId;
  Of<Device>().Protected().Set("PlayerSeenResult", false);
  if (app->vibOn) Of<Device>().Vibrate();
  ScreenFlow::Instance()->ShowPrevScreen();
  SeatPlayers();
  // Fired last, because by now the match's data, the table id and the seats are in place for
  // whatever the event sets off.
  LudoController::Instance()->Fire(LudoEvent::StartGame);
}

void OnlineSearchingScreen::NoTableFound(const std::string&) {
  if (!IsActive()) return;
  ToastManager::Instance()->ShowToast("No player found");
  Leave();
}

void OnlineSearchingScreen::SocketConnected(SOCKET_STATE state) {
  if (!IsActive() || state != SOCKET_STATE::Connected) return;
  SocketController::Emit(ESocketCallType::RunningGame,
                         SocketCallback(this, &OnlineSearchingScreen::OnRunningGame));
}

void OnlineSearchingScreen::OnRunningGame(const std::string& answer) {
  if (!IsActive()) return;
  auto table = FromJson<CheckResumeGame>(answer).data;
  if (table.tableId.empty() || table.gameStatus == ELUDO_GAME_STATUS::COMPLETED) {
    ToastManager::Instance()->ShowToast("Socket Issue, Sending you to MAIN MENU");
    return Leave();
  }
  // Any other status leaves the screen as it is, waiting for the start push.
  if (table.gameStatus == ELUDO_GAME_STATUS::RUNNING) OnlineGenericEventReceiver::Instance()->DoGameSync();
}

void OnlineSearchingScreen::OnclickBack() {
  LudoController::Instance()->BackClicked();
}

void OnlineSearchingScreen::Leave() {
  LudoController::Instance()->GoToMainMenu();
}

void TableRequest::Ask(int players, EModeType mode) {
  // One request at a time, until OnAnswer clears the flag. The connection is checked before the
  // flag is set, so an attempt without one doesn't block the next.
  if (isAsking || !InternetReachability::Instance()->IsConnectionAvailable(true)) return;
  isAsking = true;
  auto app = AppManager::Instance();
  // Takes the first lobby of the mode's list; every mode but QUICK uses the CLASSIC list. If the
  // list is missing or empty, an earlier selection stays.
  if (auto& lobbies = app->GameConfigRef().classicLobbies) {
    auto& ofMode = mode == EModeType::QUICK ? lobbies->PUBLIC.QUICK : lobbies->PUBLIC.CLASSIC;
    if (ofMode && !ofMode->empty()) app->selectedLobbyData = ofMode->front();
  }
  TableInit& table = *app->tableInit;
  table = {};
  // Both limits are equal, so a wish for 4 players asks for a table of exactly 4.
  table.maxPlayers = table.minPlayers = players;
  table.mode = mode;
  table.lobbyId = app->selectedLobbyData ? app->selectedLobbyData->lobbyId : 0;
  SocketController::Emit(ESocketCallType::TableInit, table, SocketCallback(this, &TableRequest::OnAnswer));
}

Routine TableRequest::AskWhenConnected(int players, EModeType mode) {
  // Both conditions must hold in the same check; being connected in another scene isn't enough.
  co_await Until([] { return IsIn(EScene::Menu) && InternetReachability::Instance()->IsGlobalConnect(); });
  Ask(players, mode);
}

void TableRequest::OnAnswer(const std::string& answer) {
  // Cleared before the status is looked at, so that a refusal also allows another try.
  isAsking = false;
  auto reply = FromJson<TableInitResponse>(answer);
  if (reply.status == kMaintenance || reply.status == kMaintenanceToo)
    return void(ScreenFlow::Instance()->ShowPopup(EPopup::UNDERMANTAINCE));
  // A good status without data counts as a failure too, since the players are read from the data
  // below.
  if (reply.status != kDone || !reply.data)
    return ToastManager::Instance()->ShowToast("Something Went Wrong");
  auto app = AppManager::Instance();
  PlayerTap& tap = *app->playerTap;
  // The reset has to come before the fields are filled. Mode and player count are taken from the
  // request, not from the answer, and StartGameReciever later copies MainGameType from here.
  tap.ResetAll();
  tap.MainGameType = EGameType::ONLINE;
  tap.SubModeType = app->tableInit->mode;
  tap.NoOfPlayers = app->tableInit->maxPlayers;
  tap.SelfColor = Of<Device>().Protected().GetInt(NameOf(EKey::USER_COLOR));
  app->playerJoined = reply.data->players;
  app->isNewGame = true;
  app->isLoadSaveGame = false;
  SceneTransition::Instance()->ChangeScene(EScene::Ludo, SceneTransitionType::None);
}
