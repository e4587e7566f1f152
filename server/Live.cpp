/*
 * Keeps two maps in step, from connection to session and from player to connections, and passes
 * what goes out through Later. That acts at once, or queues while a Hold stands; the last Hold to
 * end runs the queue in order. Receivers are settled when Send is called, not when the queue runs.
 */
#include "server/Live.h"

#include <algorithm>

std::vector<Live::Client> Live::ClientsOf(const std::string& player, const std::string& session) const {
  std::vector<Client> clients;
  auto found = ofPlayers.find(player);
  if (found == ofPlayers.end()) return clients;
  // An empty session stands for all of the player's devices; at() relies on both maps changing
  // together.
  for (auto& client : found->second)
    if (session.empty() || connections.at(client).id == session) clients.push_back(client);
  return clients;
}

void Live::Send(const std::vector<Client>& clients, ESocketCallType event, const std::string& json) {
  for (auto& client : clients)
    Later([this, client, event, json] {
      client->Emit(std::to_string(int(event)), Json::MakeArray({cipher.EncryptStr(json)}));
    });
}

double Live::RoundTrip(const std::string& player) const {
  double longest = 0;
  for (auto& client : ClientsOf(player, {})) longest = std::max(longest, client->roundTrip);
  return longest;
}

void Live::Drop(const Session& session, const Client& butFor) {
  for (auto& client : ClientsOf(session.player, session.id))
    if (client != butFor) Later([client] { client->Disconnect(); });
}

void Live::Add(const Client& client, const Session& session) {
  // A client added again would otherwise be listed twice, or stay under its former player.
  Remove(client);
  connections[client] = session;
  ofPlayers[session.player].push_back(client);
}

std::optional<Session> Live::Remove(const Client& client) {
  auto found = connections.extract(client);
  if (found) {
    auto of = ofPlayers.find(found.mapped().player);
    if (std::erase(of->second, client); of->second.empty()) ofPlayers.erase(of);
  }
  return found ? std::optional(found.mapped()) : std::nullopt;
}

const Session* Live::SessionOf(const Client& client) const {
  auto found = connections.find(client);
  return found == connections.end() ? nullptr : &found->second;
}

void Live::Later(std::function<void()> act) {
  if (holds)
    waiting.push_back(std::move(act));
  else
    act();
}

Live::Hold::~Hold() {
  if (--live.holds) return;
  // The queue is emptied first, so an act that calls Later doesn't change the list being walked.
  for (auto& act : std::exchange(live.waiting, {})) act();
}
