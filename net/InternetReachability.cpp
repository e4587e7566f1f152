/*
 * Asks the chosen server's health address in a loop and combines its answer with the state of the
 * socket. GetInteretResponce sends the request and starts Watch, which looks at the result a frame
 * later, tells listeners of onChange, pauses and calls GetInteretResponce again. Socket and
 * network events enter the same loop early. _isConnected holds the latest verdict on the server,
 * _prevInternetStatus the combined state at the last look that found a difference.
 */
#include "net/InternetReachability.h"

#include "base/Log.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/CSocketHandler.h"
#include "phone/InternetCheck.h"

COMPONENT(InternetReachability);

namespace {

// It can be reached without any network.
bool IsServerOnThisDevice() {
  auto server = CBestHttpNetworkManager::Instance()->CurrentSelectedServer();
  return server && server->m_ApiBaseURL.starts_with("http://127.");
}

}  // namespace

void InternetReachability::OnInstance() {
  _isConnected = false;
}

void InternetReachability::OnStart() {
  CSocketHandler::Instance()->SocketConnectionActions += Handler(this, &InternetReachability::OnSocket);
  Get<InternetCheck>()->onConnectionUpdate += Handler(this, &InternetReachability::OnNetwork);
  _prevInternetStatus = _isConnected;
  GetInteretResponce();
}

bool InternetReachability::IsLive() const {
  auto network = CBestHttpNetworkManager::Instance();
  return network && network->IsConnected() && !IsSockethack;
}

Wait InternetReachability::UntilLive() const {
  constexpr double kPatience = 10;
  double end = Of<Stage>().Time() + kPatience;
  // Ends on either condition: begun at second 100, it is over at 110 even if nothing came back, so
  // the caller has to ask IsLive again afterwards.
  return Until([this, end] { return IsLive() || Of<Stage>().Time() >= end; });
}

void InternetReachability::GetInteretResponce() {
  // Asked before a server is chosen, it simply asks again later.
  if (auto server = CBestHttpNetworkManager::Instance()->CurrentSelectedServer())
    RestAPI::CallWithFinalPath(server->m_ApiBaseURL + NetworkConstant::health, "GET", {}, EAuthType::None,
                               Handler(this, &InternetReachability::OnHealthy),
                               Handler(this, &InternetReachability::OnUnhealthy), false);
  // An event may come during the pause of a running Watch. Stopping that one first keeps a single
  // loop instead of adding another with each event.
  healthcheck.Stop();
  healthcheck = Watch();
}

void InternetReachability::OnHealthy(const CRestResponse& reply) {
  if (reply.IsResponseNull) return Log::Error(" ::: Internet reachability Error ::: ");
  // Any status but 200 counts as unreachable. A null reply has returned above and leaves the last
  // verdict standing.
  _isConnected = reply.Status == 200 && !heckInternet;
  CSocketHandler::Instance()->InternetConnected = _isConnected;
}

void InternetReachability::OnUnhealthy(const CRestErrorResponse&) {
  _isConnected = false;
}

Routine InternetReachability::Watch() {
  // The first look comes after the answer has had a moment to arrive.
  co_await NextFrame();
  bool combined = IsOnline();
  // Worked out before _prevInternetStatus is overwritten below. Without a token, a change in the
  // socket alone is noted but not told.
  bool mayTell =
      _isConnected != _prevInternetStatus || !CBestHttpNetworkManager::Instance()->m_AuthToken.empty();
  // Listeners may hear the same value again: while the server answers but the socket is down,
  // _isConnected is true and the previous state false, so each look tells false.
  if (_isConnected != _prevInternetStatus || combined != _prevInternetStatus) {
    _prevInternetStatus = combined;
    if (mayTell) onChange(combined);
  }
  co_await Seconds(pingTime);
  GetInteretResponce();
}

void InternetReachability::OnNetwork(bool available) {
  if (available || IsServerOnThisDevice()) return GetInteretResponce();
  Log::Info("Internet is Not Available");
  // Takes effect for IsReachable at once; listeners hear of it at the loop's next look.
  _isConnected = false;
}

void InternetReachability::OnSocket(SOCKET_STATE state) {
  if (state == SOCKET_STATE::Connected || state == SOCKET_STATE::Disconnected) GetInteretResponce();
}
