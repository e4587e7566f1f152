#include "lobby/TableRequest.h"

#include "app/AppManager.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/GameUIHandler.h"
#include "app/LocalizationManager.h"
#include "app/PreferenceKeys.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/ToastManager.h"
#include "app/Unbuilt.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "lobby/OnlineGenericEventReceiver.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"

COMPONENT(TableRequest);

namespace {
constexpr double kPatience = 5;
constexpr int kDone = 200, kRefused = 400, kMaintenance = 503, kMaintenanceToo = 1503;
}  // namespace

void TableRequest::Ask(int players, EModeType mode) {
  if (isAsking || !InternetReachability::Instance()->IsConnectionAvailable(true)) return;
  auto app = AppManager::Instance();
  if (auto& lobbies = app->GameConfigRef().classicLobbies) {
    auto& ofMode = mode == EModeType::QUICK ? lobbies->PUBLIC.QUICK : lobbies->PUBLIC.CLASSIC;
    if (ofMode && !ofMode->empty()) app->selectedLobbyData = ofMode->front();
  }
  if (!app->selectedLobbyData) return;
  if (!Of<Purse>().CanPay({.coins = app->selectedLobbyData->betCoins})) {
    Unbuilt("EPopup.INSUFFICIENT_CURRENCY_POPUP");
    return ToastManager::Instance()->ShowToast(LocalizationManager::Instance()->GetTerm("ui.match.no-coins"));
  }
  SetAsking(true);
  PlayerTap& tap = *app->playerTap;
  tap.ResetAll();
  tap.MainGameType = EGameType::ONLINE;
  tap.SubModeType = mode;
  tap.NoOfPlayers = players;
  tap.SelfColor = Of<Device>().Protected().GetInt(NameOf(EKey::USER_COLOR));
  TableInit& table = *app->tableInit;
  table = {};
  table.maxPlayers = players;
  table.mode = mode;
  table.lobbyId = app->selectedLobbyData->lobbyId;
  SocketController::Emit(ESocketCallType::TableInit, table, SocketCallback(this, &TableRequest::OnAnswer));
  CallLater(kPatience, &TableRequest::OnNoAnswer);
}

// Nothing else can be chosen meanwhile, or the answer would end another match.
void TableRequest::SetAsking(bool to) {
  isAsking = to;
  if (to)
    GameUIHandler::Instance()->ShowSimpleLoading("a table");
  else
    GameUIHandler::Instance()->HideSimpleLoading("a table");
}

// It may have been lost, and the player sits at a table without knowing.
void TableRequest::OnNoAnswer() {
  SetAsking(false);
  OnlineGenericEventReceiver::Instance()->DoGameSync();
}

Routine TableRequest::AskWhenConnected(int players, EModeType mode) {
  co_await Until([] { return IsIn(EScene::Menu) && InternetReachability::Instance()->IsGlobalConnect(); });
  Ask(players, mode);
}

void TableRequest::OnAnswer(const std::string& answer) {
  SetAsking(false);
  CancelCalls(&TableRequest::OnNoAnswer);
  if (!IsIn(EScene::Menu)) return;  // too late; the next question leads to that table
  auto reply = FromJson<TableInitResponse>(answer);
  if (reply.status == kMaintenance || reply.status == kMaintenanceToo)
    return void(ScreenFlow::Instance()->ShowPopup(EPopup::UNDERMANTAINCE));
  if (reply.status == kRefused) return OnlineGenericEventReceiver::Instance()->DoGameSync();
  if (reply.status != kDone || !reply.data)
    return ToastManager::Instance()->ShowToast("Something Went Wrong");
  auto app = AppManager::Instance();
  // The server takes the bet when the match begins; the player sees it go now.
  Of<Purse>().Hold("bet", {.coins = app->selectedLobbyData->betCoins});
  app->playerJoined = reply.data->players;
  app->isNewGame = true;
  app->isLoadSaveGame = false;
  SceneTransition::Instance()->ChangeScene(EScene::Ludo, SceneTransitionType::None);
}
