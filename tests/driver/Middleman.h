#pragma once

#include <gtest/gtest.h>

#include <list>
#include <map>
#include <optional>
#include <set>

#include "base/Files.h"
#include "base/HttpClient.h"
#include "base/HttpServer.h"
#include "base/Text.h"
#include "net/ServerTypes.h"

// Stands between a game and its server and harms the answers that it passes on. FarServer has one.
class Middleman {
 public:
  // Unheard: the request never arrives. Doubled: it arrives twice, and the second answer comes back.
  // FailsOnce: each request does, the first time that it is asked.
  enum class Harm { None, Late, CutOff, Undecipherable, Huge, Fails, FailsOnce, Unheard, Doubled, Refused };

  Middleman(Loop& loop, const std::string& serversFile, const std::string& ownFile)
      : loop(loop), client(loop), http(loop) {
    EXPECT_TRUE(http.Listen("127.0.0.1", 0));
    auto servers = FromJson<ServerList>(*Files::Read(serversFile));
    for (auto& server : servers.m_listOfServer) {
      real = server.m_ApiBaseURL;
      server.m_ApiBaseURL = server.m_SocketBaseURL = "http://127.0.0.1:" + std::to_string(http.Port());
    }
    Files::Write(ownFile, ToJson(servers));
    http.onRequest = [this](auto& request, auto respond) {
      Later([=, this] {
        PassOn(request, [=, this](const HttpServer::Reply& reply) { Later([=] { respond(reply); }); });
      });
    };
    http.onWebSocket = [this](auto& request, auto&) {
      return [this, request](std::shared_ptr<WebSocket> phone) { Connect(request, phone); };
    };
  }
  ~Middleman() {
    for (auto& line : lines)
      for (auto& end : {line.phone, line.server})
        if (end) end->Close();
  }
  Harm harm = Harm::None;
  std::string only;  // harms the answers to this request alone: "/user/claim_kill_chest"
  std::optional<HttpServer::Reply> health;  // instead of the server's own
  bool isMute = false;  // whatever the server says over the live connection gets lost; what it hears counts
  double delay = 0;     // seconds that everything takes each way
  std::map<std::string, int> heard;  // how often each request has come

 private:
  void PassOn(const HttpServer::Request& request, const HttpServer::Respond& respond) {
    ++heard[request.path];
    HttpRequest on{request.method, real + request.path, {}, request.body};
    if (auto token = request.Header("Authorization"); !token.empty())
      on.headers.emplace_back("Authorization", token);
    if (auto number = request.Header("Request"); !number.empty()) on.headers.emplace_back("Request", number);
    bool isHealth = request.path == "/health";
    if (isHealth && health) return respond(*health);
    bool isMeant = !isHealth && (only.empty() || request.path.ends_with(only));
    if (isMeant && harm == Harm::FailsOnce && asked.insert(request.method + request.path).second)
      return respond({500, "", "text/plain", {}});
    if (isMeant && harm == Harm::Unheard) return late.push_back(respond);
    if (isMeant && harm == Harm::Doubled) calls.push_back(client.Send(on, [](const HttpReply&) {}));
    calls.push_back(client.Send(std::move(on), [=, this](const HttpReply& reply) {
      HttpServer::Reply back{reply.status, reply.body, "application/json", {}};
      if (auto token = reply.Header("Authorization"); !token.empty()) back.headers["Authorization"] = token;
      if (isMeant && !Damage(back)) return late.push_back(respond);
      respond(back);
    }));
  }
  // False when it doesn't come at all.
  bool Damage(HttpServer::Reply& reply) const {
    if (harm == Harm::CutOff) reply.body.resize(reply.body.size() / 2);
    if (harm == Harm::Undecipherable) reply.body = R"({"data":"00AAAAAAAAAAAAAAAAAAAAAAAAAA=="})";
    if (harm == Harm::Huge) reply.body = R"({"data":")" + std::string(20 << 20, 'A') + R"("})";
    if (harm == Harm::Fails) reply = {500, "", "text/plain", {}};
    if (harm == Harm::Refused) reply = {400, "", "text/plain", {}};
    return harm != Harm::Late;
  }

  // The live connection's two halves; either one's end is the other's.
  struct Line {
    std::shared_ptr<WebSocket> phone, server;
    std::shared_ptr<void> attempt;
  };
  void Connect(const HttpServer::Request& request, const std::shared_ptr<WebSocket>& phone) {
    std::string address = "ws" + real.substr(real.find(':')) + request.path;
    for (char mark = '?'; auto& [name, value] : request.query) {
      address += mark + name + "=" + UrlEncode(value);
      mark = '&';
    }
    Line& line = lines.emplace_back(Line{phone, nullptr, nullptr});
    line.attempt = WebSocket::Open(loop, address, {}, 5, [this, &line](auto server, auto&) {
      if (!server) return line.phone->Close();
      line.server = server;
      server->onText = [this, &line](auto& text) {
        if (!isMute) Later([phone = line.phone, text] { phone->Send(text); });
      };
      server->onClose = [&line](auto&) { line.phone->Close(); };
    });
    phone->onText = [this, &line](auto& text) {
      if (line.server) Later([server = line.server, text] { server->Send(text); });
    };
    phone->onClose = [&line](auto&) {
      if (line.server) line.server->Close();
    };
  }

  // One thing after the other, also when the delay changes.
  void Later(std::function<void()> call) {
    if (delay == 0 && loop.Now() >= lastDue) return call();
    lastDue = std::max(lastDue, loop.Now() + delay);
    std::erase_if(underWay, [](auto& timer) { return !timer.IsDue(); });
    underWay.push_back(loop.After(lastDue - loop.Now(), std::move(call)));
  }

  Loop& loop;
  double lastDue = 0;
  std::list<Loop::Timer> underWay;
  std::string real;
  HttpClient client;
  HttpServer http;
  std::vector<HttpClient::Call> calls;
  std::vector<HttpServer::Respond> late;
  std::set<std::string> asked;
  std::list<Line> lines;
};
