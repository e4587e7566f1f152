#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>

#include "base/HttpServer.h"
#include "base/Json.h"
#include "base/WebSocket.h"

// Socket.IO, protocol 5 on Engine.IO 4, over WebSocket alone and in the root namespace: named events with
// JSON arguments, each of which may be acknowledged.

using SocketAck = std::function<void(const Json& arguments)>;

// What the two ends have in common: events both ways over one open WebSocket.
class SocketIoPeer {
 public:
  // Arguments are an array; `answer` is empty when the other end asks for none.
  using Handler = std::function<void(const Json& arguments, SocketAck answer)>;

  void On(const std::string& event, Handler handler) { handlers[event] = std::move(handler); }
  // Nothing is sent, and no acknowledgement comes, while there is no connection.
  void Emit(const std::string& event, Json arguments, SocketAck acknowledged = nullptr);

 protected:
  ~SocketIoPeer() = default;
  // Takes a packet behind its Engine.IO mark; false when it is none of events and acknowledgements.
  bool TakePacket(char type, std::string_view rest);
  void ForgetAcks() { acks.clear(); }

  std::map<std::string, Handler> handlers;
  std::function<void(const std::string& event, const Json&, SocketAck)> anyEvent;
  std::shared_ptr<WebSocket> socket;
  bool connected = false;

 private:
  std::map<int64_t, SocketAck> acks;
  int64_t nextAck = 0;
};

class SocketIoClient : public SocketIoPeer, public std::enable_shared_from_this<SocketIoClient> {
 public:
  // Codes of a failure: those that the server names, 5 for what failed on the way, 7 for a refusal of its
  // own.
  struct Error {
    int code = 5;
    std::string message;
    Json data;
  };
  struct Options {
    std::string url;  // http(s):// or ws(s)://, with the path
    std::map<std::string, std::string> query;
    std::vector<std::pair<std::string, std::string>> headers;
    Json auth;
    double seconds = 20;
  };

  explicit SocketIoClient(Loop& loop) : loop(loop) {}
  ~SocketIoClient() { Disconnect(); }

  std::function<void()> onConnect;
  std::function<void(const std::string& why)> onDisconnect;  // not for one that was asked for
  std::function<void(const Error&)> onConnectError, onError;

  // It never connects again by itself.
  void Connect(Options options);
  void Disconnect();
  bool IsConnected() const { return connected; }

 private:
  void Take(const std::string& text);
  void Lose(const std::string& why);
  Loop::Timer LoseAfter(double seconds, const char* why);
  void ExpectPing();

  Loop& loop;
  Options options;
  std::shared_ptr<void> attempt;
  Loop::Timer silence, welcome;
  double patience = 45;
};

class SocketIoServer {
 public:
  // One client that was let in.
  class Client : public SocketIoPeer {
   public:
    std::string identity;  // who it is, as the server found out
    HttpServer::Request handshake;
    double roundTrip = 0;  // seconds that a word to it and its answer took last
    void Disconnect();

   private:
    friend class SocketIoServer;
    std::function<void()> leave;  // the server's part of it
    Loop::Timer ping, silence, entry;
    std::string id;
    double asked = 0;  // when it was told something that it answers at once
  };
  struct Decision {
    std::string identity, refusal;  // a refusal's message, or empty
    Json data;
  };

  explicit SocketIoServer(Loop& loop) : loop(loop) {}
  ~SocketIoServer();

  // Whether a client may come in, by its handshake and what it sent to be let in.
  std::function<Decision(const HttpServer::Request&, const Json& auth)> onConnecting;
  std::function<void(std::shared_ptr<Client>)> onConnect;
  std::function<void(std::shared_ptr<Client>)> onDisconnect;
  std::function<void(std::shared_ptr<Client>, const std::string& event, const Json& arguments, SocketAck)>
      onEvent;

  // Takes over a WebSocket of the HTTP server.
  void Take(std::shared_ptr<WebSocket> socket, const HttpServer::Request& request);
  const std::set<std::shared_ptr<Client>>& Clients() const { return clients; }

  double pingInterval = 25, pingTimeout = 20;
  double entryTimeout = 45;  // seconds until whoever isn't let in has to go

 private:
  void Hear(const std::shared_ptr<Client>& client, const std::string& text);
  void Lose(const std::shared_ptr<Client>& client);
  void Ping(const std::shared_ptr<Client>& client);

  Loop& loop;
  std::set<std::shared_ptr<Client>> clients;  // also those not let in yet
};
