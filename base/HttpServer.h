#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "base/Loop.h"
#include "base/WebSocket.h"

// A small HTTP server on the loop. No peer can hold it up: slow, silent and overlong ones are dropped.
class HttpServer {
 public:
  struct Request {
    std::string method, path, body;
    std::string peer;  // the address that it came from
    std::map<std::string, std::string> query;
    std::map<std::string, std::string> headers;  // names in lower case
    std::string Header(const std::string& name) const;
  };
  struct Reply {
    int status = 200;
    std::string body, type = "application/json";
    std::map<std::string, std::string> headers;
  };
  using Respond = std::function<void(Reply)>;  // now or later, once

  explicit HttpServer(Loop& loop);
  ~HttpServer();
  HttpServer(const HttpServer&) = delete;

  // Listens there; port 0 takes a free one. False when it can't.
  bool Listen(const std::string& address, int port);
  int Port() const;
  // Stops listening and drops all peers.
  void Stop();

  std::function<void(const Request&, Respond)> onRequest;
  // Answers whom to hand the socket to, or none to refuse it with that reply.
  std::function<std::function<void(std::shared_ptr<WebSocket>)>(const Request&, Reply& refusal)> onWebSocket;

  size_t largestBody = 4 << 20;
  double patience = 30;  // seconds that a peer may take for a request

 private:
  struct Inside;
  std::shared_ptr<Inside> inside;
};
