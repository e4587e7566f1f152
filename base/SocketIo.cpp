/*
 * Carries named events with JSON arguments over a WebSocket, at both its ends. Take on the client
 * and Hear on the server sort texts by their marks and hand events and acknowledgements to the
 * shared TakePacket. The server opens the talk, the client answers with its request to enter, and
 * until the server has agreed both sides pass over events. Timers on both ends end a connection
 * that falls silent, through Lose. Sockets and timers hold weak pointers, so that they don't keep
 * a client alive.
 */
#include "base/SocketIo.h"

#include <charconv>

#include "base/Cipher.h"
#include "base/Log.h"
#include "base/Text.h"

namespace {

// Engine.IO marks, and Socket.IO's behind kMessage.
enum : char { kOpen = '0', kClose = '1', kPing = '2', kPong = '3', kMessage = '4' };
// The same digit means different things by its place: a text "2" is a ping, while "42" begins an
// event.
enum : char { kConnect = '0', kDisconnect = '1', kEvent = '2', kAck = '3', kConnectError = '4' };

}  // namespace

void SocketIoPeer::Emit(const std::string& event, Json arguments, SocketAck acknowledged) {
  if (!socket || !connected) return;
  Json all = Json::MakeArray({Json(event)});
  for (auto& argument : arguments.Items()) all.Add(argument);
  std::string mark{kMessage, kEvent};
  if (acknowledged) {
    mark += std::to_string(nextAck);
    // Numbers go on counting across connections, so a late answer to a forgotten request finds
    // nothing. The first Emit of "move" with [3] and an acknowledgement sends 420["move",3].
    acks[nextAck++] = std::move(acknowledged);
  }
  socket->Send(mark + all.Dump());
}

bool SocketIoPeer::TakePacket(char type, std::string_view rest) {
  if (type != kEvent && type != kAck) return false;
  if (rest.starts_with('/')) return true;  // another namespace
  // Stays -1 when no number stands before the array, that is when no answer is wanted; 12["hi"]
  // gives 12 and leaves ["hi"].
  int64_t id = -1;
  auto [end, error] = std::from_chars(rest.data(), rest.data() + rest.size(), id);
  if (error == std::errc()) rest.remove_prefix(size_t(end - rest.data()));
  auto json = Json::Parse(rest);
  if (!json || !json->IsArray()) {
    Log::Warning("a socket packet can't be read");
    return true;
  }
  if (type == kAck) {
    auto found = acks.find(id);
    if (found == acks.end()) return true;
    // Taken out before the call, since the callback may Emit or Disconnect and so change acks
    // while it runs.
    auto acknowledged = std::move(found->second);
    acks.erase(found);
    acknowledged(*json);
    return true;
  }
  std::string event = (*json)[0].Text();
  Json arguments = Json::MakeArray();
  for (size_t i = 1; i < json->Size(); ++i) arguments.Add((*json)[i]);
  // Stays empty without a number. Otherwise it may be kept and called later: it is bound to this
  // socket, not to the peer, and does nothing once the socket is gone. Answering 12 with the
  // number 5 sends 4312[5].
  SocketAck answer;
  if (id >= 0)
    answer = [weak = std::weak_ptr(socket), id](const Json& with) {
      if (auto s = weak.lock())
        s->Send(std::string{kMessage, kAck} + std::to_string(id) +
                (with.IsArray() ? with : Json::MakeArray({with})).Dump());
    };
  if (auto found = handlers.find(event); found != handlers.end()) {
    auto handler = found->second;
    handler(arguments, answer);
  } else if (anyEvent) {
    anyEvent(event, arguments, answer);
  }
  return true;
}

// The client must already be held by a shared_ptr, or weak_from_this gives an empty pointer and
// the opened socket is never taken.
void SocketIoClient::Connect(Options to) {
  Disconnect();
  options = std::move(to);
  std::string url =
      options.url + (options.url.find('?') == std::string::npos ? "?" : "&") + "EIO=4&transport=websocket";
  for (auto& [name, value] : options.query) url += "&" + UrlEncode(name) + "=" + UrlEncode(value);
  attempt = WebSocket::Open(
      loop, url, options.headers, options.seconds,
      [weak = weak_from_this()](std::shared_ptr<WebSocket> open, const WebSocket::Refusal& refusal) {
        auto me = weak.lock();
        if (!me) return;
        if (!open) {
          Error error{5, refusal.problem, {}};
          // A server that refuses says why in its own words.
          if (auto body = Json::Parse(refusal.body); refusal.status && body && body->Has("message"))
            error = {int((*body)["code"].Int(5)), (*body)["message"].Text(), *body};
          if (me->onConnectError) me->onConnectError(error);
          if (me->onError) me->onError(error);
          return;
        }
        me->socket = std::move(open);
        me->socket->onText = [weak](const std::string& text) {
          if (auto self = weak.lock()) self->Take(text);
        };
        me->socket->onClose = [weak](const std::string& why) {
          if (auto self = weak.lock()) self->Lose(why);
        };
        me->welcome = me->LoseAfter(me->options.seconds, "no answer in time");
      });
}

void SocketIoClient::Disconnect() {
  attempt.reset();
  silence.Cancel();
  welcome.Cancel();
  ForgetAcks();
  // Emptied before Close, so that a call that comes back here meanwhile finds no socket to close
  // again.
  if (auto s = std::exchange(socket, nullptr)) {
    if (connected) s->Send({kMessage, kDisconnect});
    s->Close();
  }
  connected = false;
}

void SocketIoClient::Lose(const std::string& why) {
  // Kept because Disconnect clears it, and it decides the report: onDisconnect for a client that
  // was let in, a connect error otherwise.
  bool was = connected;
  Disconnect();
  if (was) {
    if (onDisconnect) onDisconnect(why);
    return;
  }
  Error error{5, why, {}};
  if (onConnectError) onConnectError(error);
  if (onError) onError(error);
}

Loop::Timer SocketIoClient::LoseAfter(double seconds, const char* why) {
  return loop.After(seconds, [weak = weak_from_this(), why] {
    if (auto me = weak.lock()) me->Lose(why);  // held, since whoever hears of it may let go of the client
  });
}

void SocketIoClient::ExpectPing() {
  silence = LoseAfter(patience, "ping timeout");
}

void SocketIoClient::Take(const std::string& text) {
  if (text.empty()) return;
  std::string_view rest = std::string_view(text).substr(1);
  switch (text[0]) {
    case kOpen: {
      Json open = Json::Parse(rest).value_or(Json());
      // From milliseconds to seconds; without the server's numbers, (25000 + 20000) / 1000 gives
      // 45.
      patience = double(open["pingInterval"].Int(25000) + open["pingTimeout"].Int(20000)) / 1000;
      ExpectPing();
      socket->Send(std::string{kMessage, kConnect} + (options.auth.IsNull() ? "" : options.auth.Dump()));
      return;
    }
    case kPing:
      ExpectPing();
      // Whatever came behind the ping goes back with the pong: "2probe" is answered by "3probe".
      socket->Send(std::string(1, kPong) + std::string(rest));
      return;
    case kClose:
      return Lose("the server closed the connection");
    case kMessage:
      break;
    default:
      return;
  }
  if (rest.empty()) return;
  char type = rest[0];
  rest.remove_prefix(1);
  if (rest.starts_with('/')) return;
  if (type == kConnect && !connected) {
    connected = true;
    welcome.Cancel();
    if (onConnect) onConnect();
  } else if (type == kConnectError) {
    Json why = Json::Parse(rest).value_or(Json());
    Error error{7, why.IsObject() ? why["message"].Text() : why.Text(), why["data"]};
    // Before the callbacks, so that one of them may Connect anew without this closing it again.
    Disconnect();
    if (onConnectError) onConnectError(error);
    if (onError) onError(error);
  } else if (type == kDisconnect) {
    Lose("io server disconnect");
  } else if (connected) {
    TakePacket(type, rest);
  }
}

SocketIoServer::~SocketIoServer() {
  onDisconnect = nullptr;
  // Over a copy, since Disconnect leads to Lose, which erases from clients.
  for (auto& client : std::set(clients)) client->Disconnect();
}

void SocketIoServer::Client::Disconnect() {
  // The goodbye has to go out first, as leave runs Lose, which takes the socket away. A second
  // call finds leave empty and doesn't run it again.
  if (socket && connected) socket->Send({kMessage, kDisconnect});
  if (auto go = std::exchange(leave, nullptr)) go();
}

void SocketIoServer::Take(std::shared_ptr<WebSocket> socket, const HttpServer::Request& request) {
  auto client = std::make_shared<Client>();
  client->socket = socket;
  client->handshake = request;
  client->id = RandomId(20);
  clients.insert(client);
  std::weak_ptr<Client> weak = client;
  // A strong pointer here would make the client own itself, and it would not be freed.
  client->leave = [this, weak] {
    if (auto c = weak.lock()) Lose(c);
  };
  client->anyEvent = [this, weak](const std::string& event, const Json& arguments, SocketAck answer) {
    if (auto c = weak.lock(); c && onEvent) onEvent(c, event, arguments, std::move(answer));
  };
  socket->onText = [this, weak](const std::string& text) {
    if (auto c = weak.lock()) Hear(c, text);
  };
  socket->onClose = [this, weak](const std::string&) {
    if (auto c = weak.lock()) Lose(c);
  };
  Json open = Json::MakeObject({{"sid", client->id},
                                {"upgrades", Json::MakeArray()},
                                {"pingInterval", int64_t(pingInterval * 1000)},
                                {"pingTimeout", int64_t(pingTimeout * 1000)},
                                {"maxPayload", 1000000}});
  // The opening counts as a question too: the time until the request to enter is the first
  // roundTrip.
  client->asked = loop.Now();
  socket->Send(std::string(1, kOpen) + open.Dump());
  client->entry = loop.After(entryTimeout, [this, weak] {
    if (auto c = weak.lock()) Lose(c);
  });
  Ping(client);
}

// Runs from Take and again at each pong, and no other message puts off the timeout: with 25 and 20
// seconds, a client that stops answering is lost 45 seconds after its last pong.
void SocketIoServer::Ping(const std::shared_ptr<Client>& client) {
  std::weak_ptr<Client> weak = client;
  client->silence.Cancel();
  client->ping = loop.After(pingInterval, [this, weak] {
    auto c = weak.lock();
    if (!c || !c->socket) return;
    c->asked = loop.Now();
    c->socket->Send(std::string(1, kPing));
    c->silence = loop.After(pingTimeout, [this, weak] {
      if (auto late = weak.lock()) Lose(late);
    });
  });
}

void SocketIoServer::Lose(const std::shared_ptr<Client>& client) {
  std::shared_ptr<Client> kept = client;
  bool was = std::exchange(kept->connected, false);
  kept->ping = kept->silence = kept->entry = {};
  kept->ForgetAcks();
  if (auto s = std::exchange(kept->socket, nullptr)) s->Close();
  // Only the call that takes the client out of the set reports it, so at most once, and not for
  // one that was never let in.
  if (clients.erase(kept) && was && onDisconnect) onDisconnect(kept);
}

void SocketIoServer::Hear(const std::shared_ptr<Client>& client, const std::string& text) {
  if (text.empty()) return;
  if (text[0] == kPong) {
    client->roundTrip = loop.Now() - client->asked;
    return Ping(client);
  }
  if (text[0] == kClose) return Lose(client);
  if (text[0] != kMessage || text.size() < 2) return;
  std::string_view rest = std::string_view(text).substr(2);
  if (rest.starts_with('/')) {  // another namespace, of which there is none
    std::string space(rest.substr(0, rest.find_first_of(",?")));
    if (text[1] == kConnect)
      client->socket->Send(std::string{kMessage, kConnectError} + space +
                           ",{\"message\":\"Invalid namespace\"}");
    return;
  }
  if (text[1] == kConnect) {
    if (client->connected) return;
    Decision decision =
        onConnecting ? onConnecting(client->handshake, Json::Parse(rest).value_or(Json())) : Decision{};
    // After a refusal the socket stays open and another request may follow, until the entry timer
    // ends it.
    if (!decision.refusal.empty()) {
      Json why = Json::MakeObject({{"message", decision.refusal}});
      if (!decision.data.IsNull()) why.Set("data", decision.data);
      client->socket->Send(std::string{kMessage, kConnectError} + why.Dump());
      return;
    }
    client->identity = decision.identity;
    client->roundTrip = loop.Now() - client->asked;
    client->connected = true;
    client->entry.Cancel();
    // Sent before onConnect, which may Emit at once: SocketIoClient passes over events that come
    // before this answer.
    client->socket->Send(std::string{kMessage, kConnect} + Json::MakeObject({{"sid", client->id}}).Dump());
    if (onConnect) onConnect(client);
  } else if (text[1] == kDisconnect) {
    Lose(client);
  } else if (client->connected) {
    client->TakePacket(text[1], rest);
  }
}
