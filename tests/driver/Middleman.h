#pragma once

#include <gtest/gtest.h>

#include <optional>

#include "base/Files.h"
#include "base/HttpClient.h"
#include "base/HttpServer.h"
#include "net/ServerTypes.h"

// Stands between a game and its server and harms the answers that it passes on. FarServer has one.
class Middleman {
 public:
  enum class Harm { None, Late, CutOff, Undecipherable, Huge, Fails, Unheard };

  Middleman(Loop& loop, const std::string& serversFile, const std::string& ownFile)
      : client(loop), http(loop) {
    EXPECT_TRUE(http.Listen("127.0.0.1", 0));
    auto servers = FromJson<ServerList>(*Files::Read(serversFile));
    for (auto& server : servers.m_listOfServer) {
      real = server.m_ApiBaseURL;
      server.m_ApiBaseURL = "http://127.0.0.1:" + std::to_string(http.Port());
    }
    Files::Write(ownFile, ToJson(servers));
    http.onRequest = [this](auto& request, auto respond) { PassOn(request, respond); };
  }
  Harm harm = Harm::None;
  std::string only;  // harms the answers to this request alone: "/user/claim_kill_chest"
  std::optional<HttpServer::Reply> health;  // instead of the server's own

 private:
  void PassOn(const HttpServer::Request& request, const HttpServer::Respond& respond) {
    HttpRequest on{request.method, real + request.path, {}, request.body};
    if (auto token = request.Header("Authorization"); !token.empty())
      on.headers.emplace_back("Authorization", token);
    if (auto number = request.Header("Request"); !number.empty()) on.headers.emplace_back("Request", number);
    bool isHealth = request.path == "/health";
    if (isHealth && health) return respond(*health);
    bool isMeant = !isHealth && (only.empty() || request.path.ends_with(only));
    if (isMeant && harm == Harm::Unheard) return late.push_back(respond);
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
    return harm != Harm::Late;
  }

  std::string real;
  HttpClient client;
  HttpServer http;
  std::vector<HttpClient::Call> calls;
  std::vector<HttpServer::Respond> late;
};
