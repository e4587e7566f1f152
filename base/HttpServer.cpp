#include "base/HttpServer.h"

#include <boost/beast/http.hpp>
#include <set>

#include "base/Io.h"
#include "base/Log.h"
#include "base/Text.h"
#include "base/WebSocketStream.h"

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::ip::tcp;

std::string HttpServer::Request::Header(const std::string& name) const {
  auto found = headers.find(ToLower(name));
  return found == headers.end() ? std::string() : found->second;
}

struct HttpServer::Inside : std::enable_shared_from_this<Inside> {
  struct Session;
  Inside(Loop& loop, HttpServer& server) : loop(loop), acceptor(loop.SocketIo().context), server(&server) {}
  void Accept();

  Loop& loop;
  tcp::acceptor acceptor;
  Loop::Timer pause;
  HttpServer* server;  // null once it has gone
  std::set<std::shared_ptr<Session>> sessions;
  std::vector<std::weak_ptr<WebSocket>> sockets;
};

struct HttpServer::Inside::Session : std::enable_shared_from_this<Session> {
  Session(std::shared_ptr<Inside> owner, tcp::socket socket)
      : owner(std::move(owner)), socket(std::move(socket)) {}

  void Read() {
    if (!owner->server) return Drop();
    parser.emplace();
    parser->body_limit(owner->server->largestBody);
    parser->header_limit(64 << 10);
    Wait();
    http::async_read(socket, buffer, *parser, [me = shared_from_this()](auto error, size_t) {
      me->patience.Cancel();
      if (error) return me->Drop();
      me->Handle();
    });
  }
  void Wait() {
    patience = owner->loop.After(owner->server->patience, [me = weak_from_this()] {
      if (auto s = me.lock()) s->Drop();
    });
  }
  void Drop() {
    boost::system::error_code ignored;
    socket.close(ignored);
    patience.Cancel();
    owner->sessions.erase(shared_from_this());
  }

  void Handle() {
    if (!owner->server) return Drop();
    auto& message = parser->get();
    Request request;
    boost::system::error_code hasGone;
    request.method = std::string(message.method_string());
    request.peer = socket.remote_endpoint(hasGone).address().to_string();
    std::string target(message.target());
    size_t question = target.find('?');
    request.path = UrlDecode(target.substr(0, question));
    if (question != target.npos)
      for (auto& pair : Split(target.substr(question + 1), '&'))
        if (size_t equals = pair.find('='); equals != pair.npos)
          request.query[UrlDecode(pair.substr(0, equals))] = UrlDecode(pair.substr(equals + 1));
    for (auto& field : message)
      request.headers[ToLower(std::string(field.name_string()))] = std::string(field.value());
    if (beast::websocket::is_upgrade(message)) return Upgrade(request);
    request.body = std::move(message.body());

    bool keep = message.keep_alive();
    // A peer whose request everybody has let go of isn't left waiting.
    std::shared_ptr<bool> answered(new bool(false), [me = shared_from_this()](bool* was) {
      if (!*was) me->Drop();
      delete was;
    });
    auto respond = [me = shared_from_this(), keep, answered](Reply reply) {
      if (!std::exchange(*answered, true)) me->Write(std::move(reply), keep);
    };
    if (!owner->server->onRequest) return respond({404, "", {}, {}});
    try {
      owner->server->onRequest(request, respond);
    } catch (const std::exception& e) {
      Log::Error("{} {} failed: {}", request.method, request.path, e.what());
      respond({500, "", {}, {}});
    }
  }

  void Write(Reply reply, bool keep) {
    if (!socket.is_open()) return;
    auto message = std::make_shared<http::response<http::string_body>>(http::status(reply.status), 11);
    message->keep_alive(keep);
    if (!reply.body.empty()) message->set(http::field::content_type, reply.type);
    for (auto& [name, value] : reply.headers) message->set(name, value);
    message->body() = std::move(reply.body);
    message->prepare_payload();
    if (parser->get().method() == http::verb::head) message->body().clear();  // only its length is told
    if (owner->server) Wait();
    http::async_write(socket, *message, [me = shared_from_this(), message, keep](auto error, size_t) {
      me->patience.Cancel();
      if (error || !keep)
        me->Drop();
      else
        me->Read();
    });
  }

  void Upgrade(const Request& request) {
    Reply refusal{403, "", "application/json", {}};
    auto take = owner->server->onWebSocket ? owner->server->onWebSocket(request, refusal) : nullptr;
    if (!take) return Write(refusal, false);
    using Stream = beast::websocket::stream<tcp::socket>;
    auto stream = std::make_shared<Stream>(std::move(socket));
    auto message = std::make_shared<http::request<http::string_body>>(parser->release());
    auto ends = owner->loop.After(10, [stream] {
      boost::system::error_code ignored;
      beast::get_lowest_layer(*stream).close(ignored);
    });
    auto limit = std::make_shared<Loop::Timer>(std::move(ends));
    stream->async_accept(*message, [me = shared_from_this(), stream, message, take, limit](auto error) {
      limit->Cancel();
      me->owner->sessions.erase(me);
      if (error || !me->owner->server) return;
      auto open = std::make_shared<OpenWebSocket<Stream>>(std::move(*stream), me->owner->server->largestBody);
      std::erase_if(me->owner->sockets, [](auto& s) { return s.expired(); });
      me->owner->sockets.push_back(open);
      take(open);
      open->Read();
    });
  }

  std::shared_ptr<Inside> owner;
  tcp::socket socket;
  beast::flat_buffer buffer;
  std::optional<http::request_parser<http::string_body>> parser;
  Loop::Timer patience;
};

void HttpServer::Inside::Accept() {
  acceptor.async_accept([me = shared_from_this()](auto error, tcp::socket socket) {
    if (!me->server || !me->acceptor.is_open()) return;
    if (!error) {
      boost::system::error_code ignored;
      socket.set_option(tcp::no_delay(true), ignored);
      auto session = std::make_shared<Session>(me, std::move(socket));
      me->sessions.insert(session);
      session->Read();
      return me->Accept();
    }
    // No more sockets can be opened for now; asking again at once would keep the loop from all else.
    me->pause = me->loop.After(0.1, [weak = std::weak_ptr(me)] {
      if (auto self = weak.lock()) self->Accept();
    });
  });
}

HttpServer::HttpServer(Loop& loop) : inside(std::make_shared<Inside>(loop, *this)) {}

HttpServer::~HttpServer() {
  Stop();
  inside->server = nullptr;
}

bool HttpServer::Listen(const std::string& address, int port) {
  boost::system::error_code error;
  tcp::endpoint place(asio::ip::make_address(address, error), uint16_t(port));
  auto& acceptor = inside->acceptor;
  if (!error) acceptor.open(place.protocol(), error);
  if (!error) acceptor.set_option(asio::socket_base::reuse_address(true), error);
  if (!error) acceptor.bind(place, error);
  if (!error) acceptor.listen(asio::socket_base::max_listen_connections, error);
  if (error) {
    Log::Warning("the server can't listen on {}:{}: {}", address, port, error.message());
    acceptor.close(error);
    return false;
  }
  inside->Accept();
  return true;
}

int HttpServer::Port() const {
  boost::system::error_code error;
  auto place = inside->acceptor.local_endpoint(error);
  return error ? 0 : place.port();
}

void HttpServer::Stop() {
  boost::system::error_code ignored;
  inside->acceptor.close(ignored);
  for (auto& session : std::set(inside->sessions)) session->Drop();
  for (auto& weak : std::exchange(inside->sockets, {}))
    if (auto socket = weak.lock()) socket->Close();
}
