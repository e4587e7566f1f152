#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/EncryptionDecryptionManager.h"
#include "base/Record.h"
#include "base/SocketIo.h"
#include "net/ESocketCallType.h"
#include "server/Sessions.h"

// The live connections: who is there, and telling them what happens.
class Live {
 public:
  using Client = std::shared_ptr<SocketIoServer::Client>;
  explicit Live(const EncryptionDecryptionManager& cipher) : cipher(cipher) {}

  // To all devices of a player; nothing happens for one who isn't there.
  template <class T>
  void Push(const std::string& player, ESocketCallType event, const T& data) {
    Send(ClientsOf(player, {}), event, ToJson(data));
  }
  template <class T>
  void PushTo(const Session& session, ESocketCallType event, const T& data) {
    Send(ClientsOf(session.player, session.id), event, ToJson(data));
  }
  bool IsOnline(const std::string& player) const { return !ClientsOf(player, {}).empty(); }
  // Seconds that it takes until a player has heard something and their answer is here; 0 for one who isn't.
  double RoundTrip(const std::string& player) const;
  // Closes the session's connections, but for one.
  void Drop(const Session& session, const Client& butFor = nullptr);

  void Add(const Client& client, const Session& session);
  std::optional<Session> Remove(const Client& client);
  const Session* SessionOf(const Client& client) const;

  // As long as one stands, players hear nothing; then all at once and in order.
  class Hold {
   public:
    explicit Hold(Live& live) : live(live), before(live.waiting.size()) { ++live.holds; }
    ~Hold();
    Hold(const Hold&) = delete;
    void Forget() { live.waiting.resize(before); }  // what was said since

   private:
    Live& live;
    size_t before;
  };

 private:
  std::vector<Client> ClientsOf(const std::string& player, const std::string& session) const;
  void Send(const std::vector<Client>& clients, ESocketCallType event, const std::string& json);
  void Later(std::function<void()> act);

  const EncryptionDecryptionManager& cipher;
  std::map<Client, Session> connections;
  std::map<std::string, std::vector<Client>, std::less<>> ofPlayers;
  std::vector<std::function<void()>> waiting;
  int holds = 0;
};
