#include "match/setup/TableRequest.h"

#include "account/LoginManager.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "engine/template/Templates.h"
#include "match/setup/AskingForSeat.h"
#include "match/setup/Bet.h"
#include "match/setup/WayBack.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "net/Purse.h"
#include "net/SocketController.h"
#include "net/SocketReply.h"

COMPONENT(TableRequest);

namespace {
constexpr double kPatience = 5;
}  // namespace

void TableRequest::Ask(MatchOrder match) {
  if (OfPlayer<AskingForSeat>().IsOn() || TellIfOffline()) return;
  order = std::move(match);
  // Who hasn't chosen a stake plays for the smallest.
  if (auto& lobbies = TheConfig().classicLobbies; lobbies && !order.lobby) {
    auto& ofMode = order.mode == EModeType::QUICK ? lobbies->PUBLIC.QUICK : lobbies->PUBLIC.CLASSIC;
    if (ofMode && !ofMode->empty()) order.lobby = ofMode->front();
  }
  if (!order.lobby || !CanBet(order.lobby->betCoins)) return;
  OfPlayer<AskingForSeat>().Begin();
  SocketController::Emit(ESocketCallType::TableInit, order.Table(),
                         SocketCallback(this, &TableRequest::OnAnswer), kPatience);
}

Routine TableRequest::AskWhenConnected(MatchOrder match) {
  // Before the profile has come nobody has any coins.
  co_await Until([] {
    return IsIn(EScene::Menu) && InternetReachability::Instance()->IsOnline() && ThePlayer().IsKnown();
  });
  Ask(match);
}

void TableRequest::OnAnswer(const std::string& answer) {
  OfPlayer<AskingForSeat>().End();
  if (!IsIn(EScene::Menu)) return;  // too late; the next question leads to that table
  auto reply = FromJson<TableInitResponse>(answer);
  if (SocketStatus::IsMaintenance(reply.status))
    return void(ScreenFlow::Instance()->ShowPopup(EPopup::UNDERMANTAINCE));
  // The player may sit at a table without knowing.
  if (reply.status == SocketStatus::NoAnswer) return WayBack::Go();
  if (reply.status == SocketStatus::Refused) return FindOutWhy();
  if (reply.status != SocketStatus::Done || !reply.data)
    return ToastManager::Instance()->ShowToast("Something Went Wrong");
  FirebaseAnalyticEvents::GameEconomyTrackingEvent(
      ANALYTIC_EVENTS::coins_spend, GameEconomyKeyEvents::online_game_entry, order.lobby->betCoins);
  order.seats = reply.data->players;
  Enter(order);
}

void TableRequest::FindOutWhy() {
  SocketController::Emit(ESocketCallType::RunningGame, SocketCallback(this, &TableRequest::OnRefused),
                         kPatience);
}

// Mostly another match is still open. Otherwise the player has less than this phone thought.
void TableRequest::OnRefused(const std::string& running) {
  auto table = FromJson<CheckResumeGame>(running).data;
  if (WayBack::IsOpen(table)) return OfPlayer<WayBack>().Ask(table);
  LoginManager::Instance()->GetUserProfile();
  ToastManager::Instance()->ShowToast("Something went wrong, Try again later!");
}

// The server takes the bet when the match begins; the player sees it go now.
void TableRequest::Enter(const MatchOrder& seated) {
  if (seated.lobby) Of<Purse>().Hold("bet", {.coins = seated.lobby->betCoins});
  seated.Begin();
}
