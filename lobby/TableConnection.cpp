/*
 * Finds out whether the match of a waiting player has begun, and reports a start, the table as the
 * server has it, or a lost line. Coming on screen, a connected socket and a change of the internet
 * lead to Check, which begins the question to the server anew. Starts that the server pushes take
 * another way: OnFrame collects them from PlayerJoinedEventController and passes on those that are
 * fresh and for this table.
 */
#include "lobby/TableConnection.h"

#include <utility>

#include "engine/template/Templates.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "match/online/OnlineGenericEventReceiver.h"
#include "match/setup/PlayerJoinedEventController.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/SocketController.h"

COMPONENT(TableConnection);

namespace {
constexpr double kPatience = 5, kAskAgain = 3;
}

void TableConnection::OnEnable() {
  if (!LudoController::Instance()) return;  // looked at alone
  wasAway = noInternet = false;
  CSocketHandler::Instance()->SocketConnectionActions += Handler(this, &TableConnection::SocketConnected);
  InternetReachability::Instance()->onChange += Handler(this, &TableConnection::CheckForInternet);
  Check();
}

void TableConnection::OnDisable() {
  if (!LudoController::Instance()) return;
  CSocketHandler::Instance()->SocketConnectionActions -= Handler(this, &TableConnection::SocketConnected);
  InternetReachability::Instance()->onChange -= Handler(this, &TableConnection::CheckForInternet);
}

void TableConnection::OnFrame() {
  if (!LudoController::Instance() || LudoController::Instance()->IsLeaving()) return;
  auto pushes = PlayerJoinedEventController::Instance();
  // Taking the start empties the slot, so one push is handled once.
  auto start = std::exchange(pushes->startGameData, std::nullopt);
  if (!start) return;
  // Which table it is, only friends know before the start.
  const std::string& own = TheMatch().roomTableId.tableId;
  // While the own table id is still empty, a start for any table counts as the own one.
  bool isOwn = own.empty() || start->tableId == own;
  if (isOwn && pushes->IsStartFresh()) return onStart(*start);
  // The phone has slept meanwhile, or that was another match.
  Check();
}

void TableConnection::SocketConnected(SOCKET_STATE state) {
  if (state != SOCKET_STATE::Connected) return;
  wasAway = true;
  Check();
}

void TableConnection::CheckForInternet(bool available) {
  // noInternet stays set until the next OnEnable, so onLost fires once per stay; a later loss goes
  // to Check, whose routine waits for the line.
  if (available || noInternet) return Check();
  noInternet = wasAway = true;
  onLost();
}

void TableConnection::Check() {
  // Both a planned repeat and a routine still waiting for the line are dropped, so several events
  // in a row don't pile up questions.
  CancelCalls(&TableConnection::Check);
  asking.Stop();
  asking = AskRunningGame();
}

Routine TableConnection::AskRunningGame() {
  co_await Until([] { return InternetReachability::Instance()->IsOnline(); });
  SocketController::Emit(ESocketCallType::RunningGame, SocketCallback(this, &TableConnection::OnRunningGame),
                         kPatience);
}

void TableConnection::OnRunningGame(const std::string& answer) {
  auto ludo = LudoController::Instance();
  // The answer may come after this was disabled or while the match is being left; it is dropped
  // then.
  if (!IsActive() || ludo->IsLeaving()) return;
  auto reply = FromJson<CheckResumeGame>(answer);
  if (reply.status == SocketStatus::NoAnswer) return CallLater(kAskAgain, &TableConnection::Check);
  if (reply.data.gameStatus != ELUDO_GAME_STATUS::RUNNING) return onTable(reply.data);
  // A start that is just arriving is taken by the next frame.
  if (!PlayerJoinedEventController::Instance()->startGameData)
    OnlineGenericEventReceiver::Instance()->DoGameSync();
}
