/*
 * Sends a request with a limit of 3 seconds over a working, a breaking and a closed connection,
 * and collects the status of each answer. A status of 0 means that no reply came from the server.
 */
#include <gtest/gtest.h>

#include "net/CSocketHandler.h"
#include "net/SocketController.h"
#include "net/SocketReply.h"
#include "tests/driver/NewPlayer.h"

namespace {

// Whoever asks with a time limit hears exactly once, whatever the connection does.
TEST(SocketRequests, AreAnsweredWithinTheirTimeLimit) {
  Driver game;
  NewPlayer(game);
  auto isConnected = [] {
    return CSocketHandler::Instance()->SocketCurrentState() == SOCKET_STATE::Connected;
  };
  ASSERT_TRUE(game.Until(isConnected));
  std::vector<int> answers;
  auto ask = [&] {
    answers.clear();
    SocketController::Emit(
        ESocketCallType::RunningGame,
        SocketCallback(CSocketHandler::Instance().get(),
                       [&](const std::string& text) {
                         answers.push_back(FromJson<SocketReply<std::optional<int>>>(text).status);
                       }),
        3);
    EXPECT_TRUE(answers.empty()) << "never within the call";
  };
  game.In(ask);
  game.Play(1);
  EXPECT_NE(answers.at(0), 0);
  // Goes past the 3 seconds, when a limit still running would add a second answer.
  game.Play(5);
  EXPECT_EQ(answers.size(), 1u) << "the limit has no more to say";

  game.In([&] {
    ask();
    auto socket = CSocketHandler::Instance()->socketObj;
    // Breaks the line in the same step as the request, before a reply can arrive. Nothing is heard
    // after 2 seconds, and the 0 has come by 4.
    socket->Disconnect();
    socket->onDisconnect("the line broke");
  });
  game.Play(2);
  EXPECT_TRUE(answers.empty());
  game.Play(2);
  EXPECT_EQ(answers, std::vector{0});

  ASSERT_TRUE(game.Until(isConnected));
  game.In([&] {
    // Closed before asking, so the 0 comes within 0.2 seconds.
    CSocketHandler::Instance()->DisconnectSocketConnection();
    ask();
  });
  game.Play(0.2);
  EXPECT_EQ(answers, std::vector{0}) << "without a connection nobody waits";
}

}  // namespace
