#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "account/LoginRecords.h"
#include "base/Cipher.h"
#include "base/Files.h"
#include "base/HttpClient.h"
#include "net/ProfileRecords.h"
#include "server/GameServer.h"
#include "tests/NextSeed.h"
#include "tests/TestFolder.h"

// A server and the phones that talk to it over real sockets, on a driven clock.
struct ServerTest : testing::Test {
  // Newcomers have no coins yet, and login rewards come only once a test has led them on in the tutorials.
  // Whoever begins behind those has coins, and gets no login rewards here.
  enum class Who { New, Settled };
  explicit ServerTest(Who who = Who::New) {
    options.firstLevel = who == Who::New ? 0 : 21;
    options.loginRewards = who == Who::New;
    Start();
  }
  void Start() {
    options.seed = NextSeed();
    server = std::make_unique<GameServer>(loop, options);
  }
  void Restart() {
    server.reset();
    Play(0.1);
    Start();
  }
  void Play(double seconds) {
    for (double end = loop.Now() + seconds; loop.Now() < end;) loop.Advance(1 / 30.);
  }
  // For a server with another configuration.
  std::string CopyOfAssets() {
    std::string assets = data + "/assets";
    Files::MakeFolder(assets);
    std::filesystem::copy(ASSETS "/config", assets + "/config");
    return assets;
  }

  Loop loop{Loop::Time::Driven};
  TestFolder data;
  GameServer::Options options{.data = data, .assets = ASSETS};  // what Restart begins with
  std::unique_ptr<GameServer> server;
};

// Speaks to the server as the game does, knowing no more than the file of servers and the shared secrets.
class Phone {
  ServerTest& test;

 public:
  explicit Phone(ServerTest& test, std::string device = RandomId(20))
      : test(test), device(std::move(device)) {
    servers = FromJson<ServerList>(*Files::Read(GameServer::ServersFile(test.data)));
    secrets = FromJson<SharedSecrets>(*Files::Read(std::string(ASSETS) + "/config/secrets.json"));
    cipher = {secrets.keys, secrets.ivs};
    socket->onConnect = [this] { told += "connected "; };
    socket->onDisconnect = [this](auto&) { told += "dropped "; };
    socket->onError = [this](auto& e) { told += e.message + " "; };
  }
  const CServerData& Server() const { return servers.m_listOfServer[0]; }

  HttpReply Send(HttpRequest request) {
    std::optional<HttpReply> got;
    auto call = client.Send(std::move(request), [&](const HttpReply& reply) { got = reply; });
    for (int i = 0; i < 1000 && !got; ++i) test.loop.Advance(1 / 30.);
    return got.value_or(HttpReply());
  }
  // What stands under "data"; the status is kept.
  Json Ask(const std::string& method, const std::string& path, const Json& body = {}) {
    HttpRequest request{method, Server().GetBaseURL() + path, {{"Authorization", token}}};
    if (!number.empty()) request.headers.emplace_back("Request", number);
    if (!body.IsNull()) request.body = cipher.Envelope(body.Dump()).Dump();
    HttpReply reply = Send(request);
    status = reply.status;
    if (auto fresh = reply.Header("Authorization"); !fresh.empty()) token = fresh;
    return Open(Json::Parse(reply.body).value_or(Json())["data"]);
  }
  LoginStreakData Login(CPlayerLoginData login = {}) {
    login.deviceId = device;
    if (login.name.empty()) login.name = "Guest12345";
    return FromJson<LoginStreakData>(Ask("POST", NetworkConstant::loginGuest, ToTree(login)));
  }
  PlayerProfileData Profile() { return FromJson<PlayerProfileData>(Ask("GET", NetworkConstant::getUser)); }

  void Connect() {
    for (ESocketCallType event : AllOf<ESocketCallType>())
      socket->On(std::to_string(int(event)), [this, event](const Json& arguments, SocketAck) {
        told += NameOf(event) + " ";
        pushed = Open(arguments[0]);
      });
    socket->Connect({Server().m_SocketBaseURL + Server().m_SocketVer + Server().m_SocketEndPoint + "/",
                     {{"token", token}},
                     {},
                     {},
                     20});
    test.Play(0.2);
  }
  Json Emit(ESocketCallType event, const Json& body = {}) {
    Json answer, arguments = Json::MakeArray();
    if (!body.IsNull()) arguments.Add(cipher.Envelope(body.Dump()));
    socket->Emit(std::to_string(int(event)), arguments, [&](const Json& all) { answer = all[0]; });
    test.Play(0.2);
    status = int(answer["status"].Int());
    return Open(answer["data"]);
  }
  std::string Told() { return std::exchange(told, {}); }

  std::string device, token;
  std::string number;  // of what is asked next
  int status = 0;
  Json pushed;
  ServerList servers;
  SharedSecrets secrets;
  EncryptionDecryptionManager cipher;
  std::shared_ptr<SocketIoClient> socket = std::make_shared<SocketIoClient>(test.loop);

 private:
  Json Open(const Json& token) {
    return token.IsNull() ? Json() : Json::Parse(cipher.DecryptStr(token.Text())).value_or(Json());
  }
  HttpClient client{test.loop};
  std::string told;
};
