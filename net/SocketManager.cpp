/*
 * Hands opening, connection checks and reconnecting on to CBestHttpNetworkManager and keeps no
 * state of its own.
 */
#include "net/SocketManager.h"

#include "base/Log.h"
#include "engine/template/Templates.h"
#include "net/CBestHttpNetworkManager.h"

COMPONENT(SocketManager);

void SocketManager::Init() {
  CBestHttpNetworkManager::Instance()->ConnectToSocket();
}

bool SocketManager::IsConnected() const {
  auto network = CBestHttpNetworkManager::Instance();
  return network && network->IsConnected();
}

void SocketManager::ManualReconnect() {
  Log::Info("ManualReconnect Called");
  // A connection that stands is left alone, so repeated calls don't interrupt it.
  if (!IsConnected()) CBestHttpNetworkManager::Instance()->ManualReconnect();
}

void SocketManager::CloseSocket() {
  Log::Info("Close Socket Called");
}
