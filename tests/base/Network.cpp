/*
 * Runs the HTTP and Socket.IO clients and servers against each other over loopback, within one
 * process. They share one driven Loop, so time passes only while a test advances it: Ask does so
 * until the reply is there, Play for a given span. The Sockets fixture hangs SocketIoServer on the
 * HTTP server's WebSocket hook and collects what the client reports in `told`, whose order the
 * tests compare too. Some tests put a full server or a peer that breaks the protocol in place of
 * the usual one.
 */
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <random>

#include "base/HttpClient.h"
#include "base/HttpServer.h"
#include "base/Log.h"
#include "base/SocketIo.h"

namespace {

class Network : public testing::Test {
 protected:
  // Port 0 lets the system choose a free port, so tests can run side by side; Url asks which one
  // it was.
  Network() { EXPECT_TRUE(server.Listen("127.0.0.1", 0)); }
  std::string Url(const std::string& path) {
    return "http://127.0.0.1:" + std::to_string(server.Port()) + path;
  }
  HttpReply Ask(HttpRequest request) {
    HttpReply got;
    bool done = false;
    auto call = client.Send(std::move(request), [&](const HttpReply& r) {
      got = r;
      done = true;
    });
    // At most 1000 steps of 1/30 s, about 33 s of the loop's time. That is well beyond the
    // client's 5 s limit, so a request that never ends fails the test and doesn't hang it.
    for (int i = 0; i < 1000 && !done; ++i) loop.Advance(1 / 30.);
    EXPECT_TRUE(done);
    return got;
  }
  // Declared before the server and the client because both are built with it, and so it is also
  // destroyed after them.
  Loop loop{Loop::Time::Driven};
  HttpServer server{loop};
  HttpClient client{loop};
};

TEST_F(Network, RequestsCarryMethodHeadersAndBodyBothWays) {
  server.onRequest = [&](const HttpServer::Request& r, HttpServer::Respond respond) {
    // Strings all parts of the request together, so that one comparison of the reply's body shows
    // whether each arrived, with the query decoded.
    respond({r.path == "/no" ? 404 : 200,
             r.method + r.path + r.query.at("q") + r.Header("X-One") + r.body,
             "text/plain",
             {{"Authorization", "token"}}});
  };
  HttpReply reply = Ask({"POST", Url("/a?q=b%20c"), {{"X-One", "1"}}, std::string(5000, 'x')});
  EXPECT_EQ(reply.status, 200);
  EXPECT_EQ(reply.body, "POST/ab c1" + std::string(5000, 'x'));
  EXPECT_EQ(reply.Header("authorization"), "token");
  // The empty q has to be there: the handler reads it with at(), which throws when the key is
  // missing.
  EXPECT_EQ(Ask({"DELETE", Url("/no?q=")}).status, 404);
}

TEST_F(Network, EveryRequestEnds) {
  HttpServer::Respond kept;
  server.onRequest = [&](const HttpServer::Request& r, HttpServer::Respond respond) {
    // Kept without an answer, so that the client runs into its time limit.
    if (r.path == "/late") kept = respond;
    if (r.path == "/large") respond({200, std::string(100000, 'x'), {}, {}});
    if (r.path == "/wrong") throw std::runtime_error("on purpose");
  };
  double before = loop.Now();
  EXPECT_EQ(Ask({"GET", Url("/late")}).problem, "no answer in time");
  EXPECT_NEAR(loop.Now() - before, 5, 0.1);
  // The client has given up by now, and an answer this late must do no harm.
  kept({200, "too late", {}, {}});
  HttpRequest large{"GET", Url("/large")};
  large.largest = 1000;
  EXPECT_EQ(Ask(large).problem, "the reply is too large");
  EXPECT_EQ(Ask({"GET", Url("/wrong")}).status, 500);
  EXPECT_FALSE(Ask({"GET", "file:///etc/passwd"}).IsAnswered());
  server.Stop();
  EXPECT_FALSE(Ask({"GET", Url("/")}).IsAnswered());
}

// A server whose queue is full: whoever connects waits.
struct FullServer {
  FullServer() {
    sockaddr_in place{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof place;
    auto any = reinterpret_cast<sockaddr*>(&place);
    for (int& one : sockets) one = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
    EXPECT_EQ(bind(sockets[0], any, size) + listen(sockets[0], 0) + getsockname(sockets[0], any, &size), 0);
    // Nobody accepts, so these connections stay in the short queue and fill it. They don't block,
    // or the constructor might never return.
    for (int i = 1; i < 4; ++i) connect(sockets[i], any, size);
    // The system chose the port, and getsockname has written it into `place`.
    port = ntohs(place.sin_port);
  }
  ~FullServer() {
    for (int one : sockets) close(one);
  }
  int sockets[4], port = 0;
};

// A number that is closed once too often may belong to the players' store by then.
TEST_F(Network, GivenUpConnectionsCloseNoFilesOfOthers) {
  FullServer full;
  auto gone = std::make_unique<HttpClient>(loop);
  std::vector<std::unique_ptr<std::FILE, int (*)(std::FILE*)>> files;
  for (int i = 0; i < 10; ++i) {
    std::string problem;
    auto call = gone->Send({"GET", "http://127.0.0.1:" + std::to_string(full.port)},
                           [&](const HttpReply& reply) { problem = reply.problem; });
    // 200 steps of 1/30 s are about 6.7 s, enough to pass the limit of 5 s.
    for (int step = 0; step < 200; ++step) loop.Advance(1 / 30.);
    EXPECT_EQ(problem, "no answer in time");
    // A new file gets the lowest free number, which is likely the one the lost connection has just
    // given back. A second close of that number would then hit this file.
    files.emplace_back(std::fopen("/dev/zero", "rb"), std::fclose);
  }
  // The client goes before the files are read, so that whatever it closes at its end is tested
  // too. /dev/zero gives 0, while a file whose number was closed gives EOF.
  gone.reset();
  for (auto& file : files) EXPECT_EQ(std::fgetc(file.get()), 0);
}

class Sockets : public Network {
 protected:
  Sockets() {
    server.onWebSocket = [this](
                             const HttpServer::Request& r,
                             HttpServer::Reply& refusal) -> std::function<void(std::shared_ptr<WebSocket>)> {
      // Returning no function turns the WebSocket down with the reply in `refusal`; otherwise the
      // function gets the opened socket.
      if (r.query.count("refuse")) {
        refusal = {400, R"({"code":4,"message":"Forbidden"})", "application/json", {}};
        return nullptr;
      }
      return [this, r](std::shared_ptr<WebSocket> s) { io.Take(s, r); };
    };
    // The first field is the identity that the client carries from then on, the second the reason
    // for a refusal.
    io.onConnecting = [](const HttpServer::Request& r, const Json&) -> SocketIoServer::Decision {
      auto token = r.query.find("token");
      if (token == r.query.end() || token->second != "good") return {"", "authentication_failed", {}};
      return {"player", "", {}};
    };
    io.onEvent = [](auto client, const std::string& event, const Json& arguments, SocketAck answer) {
      if (answer) answer(Json::MakeArray({Json::MakeObject({{"status", 200}, {"echo", arguments[0]}})}));
      // The event goes out besides the acknowledgement, so one "push" tests both ways back.
      if (event == "push") client->Emit("6", Json::MakeArray({client->identity}));
    };
    socket->onConnect = [this] { told += "connect "; };
    socket->onDisconnect = [this](const std::string&) { told += "disconnect "; };
    socket->onConnectError = [this](auto&) { told += "connect_error "; };
    socket->onError = [this](auto& e) { told += std::to_string(e.code) + e.message + " "; };
  }
  void Connect(const std::string& query) {
    socket->Connect({Url("/socket.io/" + query), {{"token", "good"}}, {}, {}, 20});
    Play();
  }
  void Play(double seconds = 0.2) {
    for (double t = 0; t < seconds; t += 1 / 30.) loop.Advance(1 / 30.);
  }
  SocketIoServer io{loop};
  std::shared_ptr<SocketIoClient> socket = std::make_shared<SocketIoClient>(loop);
  std::string told;
};

TEST_F(Sockets, EventsAndAcknowledgementsGoBothWays) {
  Connect("");
  std::string heard;
  socket->On("6", [&](const Json& arguments, SocketAck) { heard = arguments[0].Text(); });
  Json answer;
  socket->Emit("push", Json::MakeArray({"é\n\"😀"}), [&](const Json& a) { answer = a; });
  Play();
  EXPECT_EQ(answer[0]["echo"].Text(), "é\n\"😀");
  EXPECT_EQ(heard, "player");
  Play(120);
  EXPECT_TRUE(socket->IsConnected()) << "pings keep it open";
  (*io.Clients().begin())->Disconnect();
  Play();
  EXPECT_EQ(told, "connect disconnect ");
}

TEST_F(Sockets, RefusalsSayWhy) {
  Connect("?refuse=1");
  // Code and message come from the JSON body of the refusal, not from its HTTP status.
  EXPECT_EQ(told, "connect_error 4Forbidden ");
  told.clear();
  socket->Connect({Url("/socket.io/"), {{"token", "bad"}}, {}, {}, 20});
  Play();
  EXPECT_EQ(told, "connect_error 7authentication_failed ");
  told.clear();
  server.Stop();
  Connect("");
  // The first 15 characters end with the code; the wording after it is left open.
  EXPECT_EQ(told.substr(0, 15), "connect_error 5");
}

// A peer that speaks the protocol by hand, and badly.
TEST_F(Sockets, AClientHoldsAgainstAnyServer) {
  std::shared_ptr<WebSocket> peer;
  std::string heard;
  // Takes the place of the fixture's hook, so SocketIoServer sees nothing of this connection and
  // the test writes each packet itself.
  server.onWebSocket = [&](auto&, auto&) {
    return [&](std::shared_ptr<WebSocket> s) {
      peer = s;
      s->onText = [&](const std::string& text) { heard += text + "|"; };
    };
  };
  Connect("");
  std::string event;
  socket->On("48", [&](const Json& arguments, SocketAck answer) {
    event += arguments.Dump();
    if (answer) answer(Json::MakeArray({1}));
  });
  peer->Send("42[\"48\",\"before the connection\"]");
  // 300 ms between pings and 200 ms of patience: the client gives up after half a second without a
  // ping. The 0.2 s of the first Play stay below that, the full second at the end doesn't.
  peer->Send(R"(0{"sid":"a","upgrades":[],"pingInterval":300,"pingTimeout":200,"maxPayload":1000000})");
  peer->Send("40{\"sid\":\"b\"}");
  for (const char* strange : {"", "9", "4", "49", "42", "42{", "42[", "427", "43x[1]", "4399[1]",
                              "451-[\"48\",{\"_placeholder\":true,\"num\":0}]", "42/other,[\"48\"]"})
    peer->Send(strange);
  // 4 is a message, 2 an event and 17 the number to acknowledge, so the answer has to be 4317[1].
  peer->Send(R"(4217["48",{"a":"\u00e9"}])");
  peer->Send("2");
  Play();
  EXPECT_EQ(event, "[{\"a\":\"é\"}]");
  // The client asked to connect, acknowledged the one good event and answered the ping 2 with 3;
  // the strange packets got no reply.
  EXPECT_EQ(heard, "40|4317[1]|3|");
  EXPECT_TRUE(socket->IsConnected());
  Play(1);
  EXPECT_EQ(told, "connect disconnect ") << "no ping came in time";
}

TEST_F(Sockets, DamagedPacketsHarmNobody) {
  Log::SetLevel(Log::Level::None);
  // A fixed seed makes the same damage each time, so a failure can be repeated.
  std::mt19937 random(3);
  const std::string good[] = {R"(4217["48",{"a":[1,2]}])", "40{}", "431[5]", "2", R"(0{"sid":"x"})"};
  for (int i = 0; i < 60; ++i) {
    Connect("");
    for (int k = 0; k < 20; ++k) {
      std::string text = good[random() % 5];
      text[random() % text.size()] = char(random() % 127 + 1);
      // The damage may have cost the server its only client, so there may be none to send from.
      auto client = io.Clients().empty() ? nullptr : *io.Clients().begin();
      if (client) client->Emit(text, Json::MakeArray({text}));
      socket->Emit(text, Json::MakeArray({text}), [](const Json&) {});
    }
    Play(0.1);
  }
  Log::SetLevel(Log::Level::Info);
}

}  // namespace
