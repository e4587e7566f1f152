/*
 * Times how long connecting takes and posts one report for each measurement. Measurements are
 * opened by StartSocketHistorySession, called from outside or when the socket starts connecting,
 * and the list holds at most one for each type. When the socket reports Connected, all open ones
 * end together and are sent. Pausing and resuming shifts the start of one type and helps to choose
 * the type of a reconnection.
 */
#include "net/SocketHistorySessionManager.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/Engine.h"
#include "engine/template/Templates.h"
#include "net/CSocketHandler.h"
#include "net/PlayerProfile.h"

COMPONENT(SocketHistorySessionManager);

namespace {

constexpr double kSoonAfterResume = 3;

struct SocketHistory {
  std::string _userId, type, startTime, endTime, count;
  RECORD(_userId, type, startTime, endTime, count)
};

}  // namespace

void SocketHistorySessionManager::OnStart() {
  auto socket = CSocketHandler::Instance();
  socket->SocketConnectionActions += Handler(this, &SocketHistorySessionManager::OnSocket);
  socket->onStartConnectingToSocket += Handler(this, &SocketHistorySessionManager::OnStartConnectingToSocket);
}

SocketHistorySession* SocketHistorySessionManager::Find(SocketHistoryType type) {
  auto found = std::ranges::find(curSocketHistorySessionList, type, &SocketHistorySession::type);
  return found == curSocketHistorySessionList.end() ? nullptr : &*found;
}

void SocketHistorySessionManager::StartSocketHistorySession(SocketHistoryType type) {
  // The switches start at Login, so Login (1) reads index 0 and Reconnect (5) index 4. None wraps
  // round to a huge index and is turned away by the size test.
  size_t place = size_t(type) - 1;
  if (place >= enableSocketLogs.size() || !enableSocketLogs[place]) return;
  int64_t now = TheLoop().UtcMilliseconds();
  if (auto open = Find(type)) {
    // A type that is already open starts again from now, so the reported time covers the last try
    // only, while retryCount tells how many restarts came before.
    open->startTime = now;
    ++open->retryCount;
  } else {
    curSocketHistorySessionList.push_back({type, now});
  }
}

void SocketHistorySessionManager::OnStartConnectingToSocket() {
  double now = Of<Stage>().Time();
  // An open Login measurement takes precedence over the time since the app resumed.
  if (Find(SocketHistoryType::Login)) return StartSocketHistorySession(SocketHistoryType::ConnectAfterLogin);
  if (now - applicationResumedTime >= kSoonAfterResume)
    return StartSocketHistorySession(SocketHistoryType::Reconnect);
  StartSocketHistorySession(SocketHistoryType::ReconnectAfterPause);
  // Moving the mark keeps a series of quick retries in the same type. Resumed at 100 s, an attempt
  // at 102 s counts as after the pause, and so does one at 104.5 s, being 2.5 s after the last.
  applicationResumedTime = now;
}

void SocketHistorySessionManager::OnSocket(SOCKET_STATE state) {
  if (state != SOCKET_STATE::Connected) return;
  // The list is emptied before any report goes out, so a measurement begun meanwhile lands in the
  // fresh list and stays open.
  auto ended = std::exchange(curSocketHistorySessionList, {});
  std::ranges::sort(ended, {}, &SocketHistorySession::type);
  for (auto& session : ended) End(session);
}

void SocketHistorySessionManager::End(const SocketHistorySession& session) {
  int64_t now = TheLoop().UtcMilliseconds();
  SocketHistory history{ThePlayer().UserId(), std::string(NameOf(session.type)),
                        std::to_string(session.startTime), std::to_string(now),
                        std::to_string(session.retryCount)};
  Log::Info(
      "Ended Current Socket History Session with type : {} with end time : {}, Total Time: {}, retryCount : "
      "{}",
      history.type, now, now - session.startTime, session.retryCount);
  RestAPI::Call(NetworkConstant::SOCKET_HISTORY, "POST", history,
                Handler(this, &SocketHistorySessionManager::OnSuccessfullySentSocketHistory),
                Handler(this, &SocketHistorySessionManager::OnFailedToSendSocketHistory));
}

void SocketHistorySessionManager::OnSuccessfullySentSocketHistory(const CRestResponse& reply) {
  Log::Info("Socket History Session : OnSuccessfullySentSocketHistory, Status : {}, Data : {}", reply.Status,
            reply.Data);
}

// The measurement has already left the list, so a failed report is not sent again.
void SocketHistorySessionManager::OnFailedToSendSocketHistory(const CRestErrorResponse& reply) {
  Log::Info("Socket History Session : OnFailedToSendSocketHistory, Status : {}, Data : {}", reply.Status,
            reply.Data);
}

// The time that the app spends paused doesn't count for a login without minimising.
void SocketHistorySessionManager::OnPause(bool paused) {
  int64_t now = TheLoop().UtcMilliseconds();
  if (paused) {
    pausedAt = now;
    return;
  }
  applicationResumedTime = Of<Stage>().Time();
  int64_t began = std::exchange(pausedAt, 0);
  auto login = Find(SocketHistoryType::LoginWithoutMinimize);
  // Started at 1000, paused at 5000 and resumed at 9000, the start moves to 5000; connecting at
  // 11000 then gives 6000 ms. The lower bound of 0 keeps a clock that was set back from moving the
  // start earlier.
  if (login && began) login->startTime += std::max<int64_t>(0, now - began);
}
