/*
 * Checks the reports on how long connections took, which the game sends to the server as letters
 * of the kind "connections". The test causes a reconnect, lets time pass, then reads and removes
 * the letters, so each check sees just the reports since the one before.
 */
#include <gtest/gtest.h>

#include "app/ScreenFlow.h"
#include "engine/Engine.h"
#include "net/CSocketHandler.h"
#include "net/PlayerProfile.h"
#include "net/SocketHistorySessionManager.h"
#include "tests/driver/NewPlayer.h"

namespace {

// What the server has been told of connections since the last time it was asked.
std::vector<Json> Told(Driver& game) {
  std::vector<Json> told;
  for (auto& row :
       game.Server().database.Ask("SELECT text FROM letters WHERE kind = 'connections' ORDER BY id"))
    told.push_back(Json::Parse(row[0].Text()).value_or(Json()));
  // Removes letters of every kind, so a test that needs others must read them first.
  game.Server().database.Change("DELETE FROM letters");
  return told;
}

// The 8 seconds leave time both for the new connection and for its report to arrive.
void Reconnect(Driver& game) {
  game.In([] { CSocketHandler::Instance()->StartReconnecting(); });
  game.Play(8);
}

TEST(SocketHistory, TellsTheServerHowLongAConnectionTook) {
  Driver game;
  game.Until([] { return bool(ScreenFlow::Instance()->GetLastPopup()); });
  game.In([] { SocketHistorySessionManager::Instance()->enableSocketLogs.assign(5, true); });
  PassTheStory(game);
  game.Until([&] { return game.Shows("MainMenuScreen"); });
  game.Play(5);
  // Drops the reports of the start, so that the count of 1 below belongs to the reconnect.
  Told(game);

  Reconnect(game);
  auto told = Told(game);
  ASSERT_EQ(told.size(), 1u);
  EXPECT_EQ(told[0]["type"].Text(), "Reconnect");
  EXPECT_EQ(told[0]["count"].Text(), "0");
  EXPECT_EQ(told[0]["_userId"].Text(), game.In([] { return ThePlayer().UserId(); }));

  game.In([] {
    Of<Stage>().Pause(true);
    Of<Stage>().Pause(false);
  });
  Reconnect(game);
  told = Told(game);
  ASSERT_EQ(told.size(), 1u);
  EXPECT_EQ(told[0]["type"].Text(), "ReconnectAfterPause");

  // A login that spans a pause: only one of its two measurements counts the time away.
  game.In([] {
    auto history = SocketHistorySessionManager::Instance();
    history->StartSocketHistorySession(SocketHistoryType::Login);
    history->StartSocketHistorySession(SocketHistoryType::LoginWithoutMinimize);
    Of<Stage>().Pause(true);
  });
  game.TheLoop().Advance(30);
  game.In([] { Of<Stage>().Pause(false); });
  Reconnect(game);
  told = Told(game);
  ASSERT_EQ(told.size(), 3u);
  EXPECT_EQ(told[2]["type"].Text(), "ConnectAfterLogin");
  auto start = [](const Json& history) { return std::stoll(history["startTime"].Text()); };
  // Start times are in milliseconds. Leaving out the 30 seconds away moves one start later by
  // 30'000, with 100 allowed for inaccuracy.
  EXPECT_NEAR(double(start(told[1]) - start(told[0])), 30'000, 100);

  game.In([] { SocketHistorySessionManager::Instance()->enableSocketLogs = {}; });
  Reconnect(game);
  EXPECT_TRUE(Told(game).empty());
}

}  // namespace
