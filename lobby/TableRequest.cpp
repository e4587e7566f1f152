#include "lobby/TableRequest.h"

#include "app/AppManager.h"
#include "app/GameUIHandler.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/ToastManager.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "lobby/OnlineGenericEventReceiver.h"
#include "menu/InsufficientPopups.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/Purse.h"

COMPONENT(TableRequest);

namespace {
constexpr double kPatience = 5;
constexpr int kDone = 200, kRefused = 400, kMaintenance = 503, kMaintenanceToo = 1503;
}  // namespace

void TableRequest::Ask(MatchOrder match) {
  if (isAsking || !InternetReachability::Instance()->IsConnectionAvailable(true)) return;
  order = std::move(match);
  auto app = AppManager::Instance();
  // Who hasn't chosen a stake plays for the smallest.
  if (auto& lobbies = app->GameConfigRef().classicLobbies; lobbies && !order.lobby) {
    auto& ofMode = order.mode == EModeType::QUICK ? lobbies->PUBLIC.QUICK : lobbies->PUBLIC.CLASSIC;
    if (ofMode && !ofMode->empty()) order.lobby = ofMode->front();
  }
  if (!order.lobby) return;
  if (!Of<Purse>().CanPay({.coins = order.lobby->betCoins}))
    return InsufficientCurrencyPopup::Show(InsufficientCurrencyType::Coins);
  SetAsking(true);
  SocketController::Emit(ESocketCallType::TableInit, order.Table(),
                         SocketCallback(this, &TableRequest::OnAnswer));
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

Routine TableRequest::AskWhenConnected(MatchOrder match) {
  co_await Until([] { return IsIn(EScene::Menu) && InternetReachability::Instance()->IsGlobalConnect(); });
  Ask(match);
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
  // The server takes the bet when the match begins; the player sees it go now.
  Of<Purse>().Hold("bet", {.coins = order.lobby->betCoins});
  order.seats = reply.data->players;
  order.Begin();
}
