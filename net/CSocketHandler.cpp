/*
 * Keeps one socket connected with the session's token. CallSocketConnection remembers key and
 * value and calls Attempt, which puts a new socket in the place of the old one and wires its
 * notices to Connected, Failed and the handler of a drop. The last two start the Reconnect
 * routine, which calls Attempt again after each interval until the state is Connected. OnFrame
 * gives up an attempt that takes too long; serverConnectionCalled, true while an attempt is
 * pending, keeps the two from getting in each other's way.
 */
#include "net/CSocketHandler.h"

#include "base/Log.h"
#include "engine/Engine.h"
#include "engine/input/Input.h"
#include "engine/template/Templates.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/NetworkConstant.h"
#include "net/SocketController.h"

COMPONENT(CSocketHandler);

void CSocketHandler::CallSocketConnection(const std::string& key, const std::string& value) {
  Log::Info("SocketHandler : Called CallSocketConnection");
  bool same = key == m_lastKey && value == m_lastData;
  // Only a standing connection is left alone. The same token during an attempt starts the attempt
  // afresh.
  if (same && m_currentState == SOCKET_STATE::Connected) return;
  m_lastKey = key;
  m_lastData = value;
  SetState(SOCKET_STATE::Disconnected);  // an earlier session's connection goes before this one's stands
  Attempt();
}

void CSocketHandler::Attempt() {
  auto server = CBestHttpNetworkManager::Instance()->CurrentSelectedServer();
  // With no server chosen nothing changes: the pending flag stays off, so a running Reconnect asks
  // again after its interval.
  if (!server) return;
  connectionCalledTime = 0;
  serverConnectionCalled = true;
  onStartConnectingToSocket();
  reconnectInterval = server->m_SocketReconnectionTime;

  if (socketObj) socketObj->Disconnect();
  socketObj = std::make_shared<SocketIoClient>(TheLoop());
  // What comes back enters the game through its run, and only as long as this is the socket in use.
  auto enter = [this, run = &::Run::Current(), own = Ref<CSocketHandler>(this),
                socket = std::weak_ptr(socketObj)](auto call) {
    // The callbacks are stored in the socket itself, so they hold it weakly; a shared pointer
    // there would keep it alive by its own callbacks. A notice from a socket that has since been
    // replaced differs from socketObj and is dropped.
    return [=, this](auto&&... arguments) {
      if (own && socket.lock() == socketObj)
        run->Guard("a socket's notice", this, [&] { call(arguments...); });
    };
  };
  socketObj->onConnect = enter([this] { Connected(); });
  socketObj->onError = enter([this](const SocketIoClient::Error& why) { Failed(why); });
  socketObj->onDisconnect = enter([this](const std::string& why) {
    std::string text = "SocketHandler : OnDisconnect Packet = " + why;
    Log::Info("{}", text);
    OnSocketDisconnect(lastPingTime, text);
    StartReconnecting();
  });
  // Each attempt has a new socket, so the events are registered each time, and before Connect.
  SocketController::RegisterAllEvents();

  SocketIoClient::Options options;
  // The parts are joined as they are and only the last slash is added, so any other separator must
  // come from the server's data.
  options.url = server->m_SocketBaseURL + server->m_SocketVer + server->m_SocketEndPoint + "/";
  if (!m_lastKey.empty() && !m_lastData.empty()) options.query[m_lastKey] = m_lastData;
  options.headers.emplace_back(CBestHttpNetworkManager::Instance()->originKey, server->m_SocketBaseURL);
  options.seconds = connectionTime;
  Log::Info("SocketHandler : url :{}", options.url);
  socketObj->Connect(std::move(options));
}

void CSocketHandler::Connected() {
  Log::Info("SocketHandler : Socket Connected");
  serverConnectionCalled = false;
  reconnecting.Stop();
  SetState(SOCKET_STATE::Connected);
  // Cleared before the announcement, so that a listener who asks for the current error finds none.
  error.reset();
  SocketConnectionActions(SOCKET_STATE::Connected);
}

void CSocketHandler::Failed(const SocketIoClient::Error& why) {
  error = why;
  serverConnectionCalled = false;
  SetState(SOCKET_STATE::Error);
  std::string text = "SocketHandler : Error: " + std::to_string(why.code) + " : " + why.message;
  Log::Info("{}", text);
  OnSocketError(lastPingTime, text);
  SocketConnectionActions(SOCKET_STATE::Error);
  // With code 7 only "authentication_failed" counts as a refusal, with code 4 nothing does, and
  // with the other codes only "custom_origin_forbidden". Code 7 with the origin's message
  // therefore still starts a new round of attempts.
  bool refused = why.code == 7
                     ? why.message.find("authentication_failed") != std::string::npos
                     : why.code != 4 && why.message.find("custom_origin_forbidden") != std::string::npos;
  if (!refused) StartReconnecting();
}

void CSocketHandler::StartReconnecting() {
  // The round under way ends first, so that two loops never make attempts side by side.
  StopReconnection();
  reconnecting = Reconnect();
}

void CSocketHandler::StopReconnection() {
  // Without a round under way the state stays as it is, so calling this on a standing connection
  // doesn't mark it as disconnected.
  if (!reconnecting.IsRunning()) return;
  SetState(SOCKET_STATE::Disconnected);
  reconnecting.Stop();
}

Routine CSocketHandler::Reconnect() {
  Log::Info("SocketHandler : Socket Reconnecting...");
  SetState(SOCKET_STATE::Reconnecting);
  while (m_currentState != SOCKET_STATE::Connected) {
    // The wait comes before the attempt. With an interval of 2 and a connectionTime of 10, an
    // attempt made at second 2 is left alone at 4, 6, 8 and 10, until OnFrame clears the flag at
    // about 12.
    co_await Seconds(reconnectInterval);
    // An attempt under way has its own time before another takes its place.
    if (serverConnectionCalled || m_currentState == SOCKET_STATE::Connected) continue;
    // The token may have changed since the last attempt, so the manager's present one is taken.
    // While it is empty the loop goes on waiting.
    m_lastData = CBestHttpNetworkManager::Instance()->m_AuthToken;
    if (m_lastData.empty())
      Log::Info("AuthTOken is NULL");
    else
      Attempt();
  }
}

void CSocketHandler::OnFrame() {
  if (CBestHttpNetworkManager::Instance()->activeCheat() && Of<Input>().IsLetterPressed('Z'))
    DisconnectSocketConnection();
  // The clock runs only during an attempt and while there is internet; time spent offline doesn't
  // count against the server.
  if (!serverConnectionCalled || !InternetConnected) return;
  connectionCalledTime += Of<Stage>().Delta();
  if (connectionCalledTime < connectionTime) return;
  serverConnectionCalled = false;
  // A running round sees the cleared flag by itself; starting it again would only begin its wait
  // anew.
  if (!reconnecting.IsRunning()) StartReconnecting();
}

void CSocketHandler::DisconnectSocketConnection() {
  Log::Info("SocketHandler : Disconnecting Socket");
  serverConnectionCalled = false;
  // The member is emptied before the socket is closed: a notice that closing brings no longer
  // matches socketObj, so it can't start a reconnection.
  if (auto socket = std::exchange(socketObj, nullptr)) socket->Disconnect();
  SetState(SOCKET_STATE::Disconnected);
  SocketConnectionActions(SOCKET_STATE::Disconnected);
}

void CSocketHandler::OnDestroy() {
  if (socketObj) socketObj->Disconnect();
}

void CSocketHandler::UpdateLastPingTime(int milliseconds, const std::string& label) {
  lastPingTime = milliseconds;
  // A limit below 1 turns the warnings off. With 2500, a ping of 2500 is still plain information
  // and 2501 is a warning.
  if (minLatencyToSendLog < 1 || milliseconds <= minLatencyToSendLog)
    return Log::Info("Ping Time : {} for path : {}", milliseconds, label);
  Log::Warning("High Ping Time : {} for path : {}", milliseconds, label);
  // On a slow link the report of it is slow too, and no news.
  if (!label.ends_with(NetworkConstant::LOG_DETAIL)) SendLatencyHighEvent(milliseconds);
}
