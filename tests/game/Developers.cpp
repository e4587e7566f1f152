/*
 * Uses what the game offers to developers: money, a choice of servers, broken connections, places
 * in leagues, finished buildings, chests and reports of failures. A driver started with the
 * developer option passes the story and reaches the menu, most tests then open the tools with
 * btnTools, and the effect is read from the player's data on the phone, from the screen or from
 * the server. Other tests start without the option, to see that the tools are hidden from ordinary
 * players or that the game finds its way back after a choice made earlier.
 */
#include <gtest/gtest.h>

#include "account/LoginManager.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "base/Files.h"
#include "chests/ChestRequests.h"
#include "chests/ChestSlots.h"
#include "city/PlayersCity.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Scroll.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "rewards/LeagueRecords.h"
#include "start/AppManager.h"
#include "tests/TestFolder.h"
#include "tests/driver/NewPlayer.h"

namespace {

// Developers have two notices to confirm after the story, other players none, so isEarly must fit
// the driver's options. The menu can show before the player's data has come; coins above 0 tell
// that it is there.
void GoToMenu(Driver& game, bool isEarly = true) {
  PassTheStory(game);
  if (isEarly) {
    game.Tap("Btn_Ok");  // this version isn't finished
    game.Tap("btnConfirm");
  }
  game.Until([&] { return game.Shows("MainMenuScreen") && ThePlayer().coins > 0; });
}

TEST(Developers, GetWhatTheyAskForAndChooseTheServer) {
  Driver game({.developer = true});
  GoToMenu(game);
  game.Tap("btnTools");
  game.In([&] { game.Find("page")->FindBelow("gems")->Get<InputField>()->SetValue("1500"); });
  game.Tap("btnUpdate");
  EXPECT_TRUE(game.Until([] { return ThePlayer().gems == 1500; }));

  auto server = [] { return CBestHttpNetworkManager::Instance()->CurrentSelectedServer()->m_ServerType; };
  EXPECT_EQ(game.In(server), ServerType::Local);
  game.Tap("dropdown");
  game.Tap("option1");
  EXPECT_EQ(game.In(server), ServerType::Development);
  EXPECT_EQ(game.Text("dropdown"), "Development");
  EXPECT_TRUE(game.Text("TurnDelayTime").starts_with("Turn Time :20")) << "the pace of that server's matches";
  game.Tap("btnTools");
  EXPECT_FALSE(game.Shows("page"));
  // The choice is also saved, so it holds for the next start and not just for this run.
  EXPECT_EQ(game.In([] { return AppManager::Instance()->SavedServerType(); }), ServerType::Development);
}

TEST(Developers, PlayAtOnceOnTheServerThatTheyChoose) {
  TestFolder data;
  // Both servers and the phone share one loop, so the time that the driver plays passes for all
  // three.
  Loop loop(Loop::Time::Driven);
  GameServer::Options options{.data = data + "/one", .assets = Engine::Folder() + "/assets"};
  options.developer = true;
  options.firstLevel = 21;
  GameServer one(loop, options);
  options.data = data + "/other";
  GameServer other(loop, options);
  auto servers = FromJson<ServerList>(*Files::Read(GameServer::ServersFile(data + "/one")));
  auto others = FromJson<ServerList>(*Files::Read(GameServer::ServersFile(data + "/other")));
  // Puts the second server's entry at place 1 of the first one's list. The phone begins on the
  // first server, and option1 in the dropdown then leads to the second.
  servers.m_listOfServer.at(1) = others.m_listOfServer.at(1);
  Files::Save(data + "/servers.json", servers);

  Driver game({.data = data + "/phone", .servers = data + "/servers.json", .loop = &loop});
  GoToMenu(game);
  game.Tap("btnTools");
  game.Tap("dropdown");
  game.Tap("option1");
  // Being online isn't enough, as the phone was online before. The player must also be known to
  // the other server, and that without a restart.
  EXPECT_TRUE(game.Until([&] {
    return InternetReachability::Instance()->IsOnline() && other.players.Find(ThePlayer().UserId());
  }));
}

TEST(Developers, BringTroublesAboutAndGetAPlaceInTheLeagues) {
  Driver game({.developer = true});
  PassTheStory(game);
  game.Tap("Btn_Close");
  std::string id = WhoIsAtHome(game);
  game.Until([] { return InternetReachability::Instance()->IsOnline(); });
  game.Play(1);
  EXPECT_FALSE(game.Server().database.Ask("SELECT 1 FROM letters WHERE kind = 'connections'").empty())
      << "how long it took is reported";
  game.Tap("btnTools");
  // This switch breaks only the live connection, and at once, while heckInternet takes away the
  // whole network, which the phone notices after a while. Each is tapped a second time to undo it
  // before the test goes on.
  game.Tap("IsSockethack");
  EXPECT_FALSE(game.In([] { return InternetReachability::Instance()->IsOnline(); }));
  game.Tap("IsSockethack");
  game.Tap("heckInternet");
  EXPECT_TRUE(game.Until([] { return !InternetReachability::Instance()->IsReachable(); }));
  game.Tap("heckInternet");
  EXPECT_TRUE(game.Until([] { return InternetReachability::Instance()->IsOnline(); }));

  auto player = *game.Server().players.Find(id);
  // Changes a copy of the account, so it counts only once it is saved. It comes before btnAssign,
  // which is there to give a place in the leagues.
  player.profile.level = kLeagueLevel;
  game.Server().players.Save(player);
  // The button lies outside the visible part of the page and must be scrolled to before the driver
  // can tap it.
  game.In([&] { game.Find("page")->GetBelow<Scroll>()->ShowChild(*game.Find("btnAssign")); });
  game.Tap("btnAssign");
  EXPECT_TRUE(game.Until([&] { return game.Text("standing") == "ELITE, rank 1 with 5123 points"; }));
  game.Tap("btnScore");
  // One tap adds 100 points: 5123 become 5223.
  EXPECT_TRUE(game.Until([&] { return game.Text("standing") == "ELITE, rank 1 with 5223 points"; }));
  game.Tap("btnTools");

  game.Tap("btnAds");
  game.Tap("btnAppOpen");
  // The button's text tells the state: it offers to drop the ad once one is loaded, and to load
  // one after it was dropped.
  EXPECT_TRUE(game.Until([&] { return game.Text("appOpen") == "Drop app-open"; }));
  game.Tap("btnAppOpen");
  EXPECT_EQ(game.Text("appOpen"), "Load app-open");
}

TEST(Developers, BuildSeveralBusinessesAtOnce) {
  Driver game({.developer = true});
  GoToMenu(game);
  auto account = *game.Server().players.Find(game.In([] { return ThePlayer().UserId(); }));
  // Booked at the server, so the profile is fetched in the next step; otherwise the phone would
  // know nothing of the bricks.
  game.Server().players.Book(account, {.bricks = 100000}, "test");
  game.In([] { LoginManager::Instance()->GetUserProfile(); });
  game.Tap("btnTools");
  auto current = [] { return OfPlayer<PlayersCity>().mapUserData->curBusinessSequence; };
  // The first button moves on by one, to 2. The second starts from there and goes through to 17,
  // so it has to do many steps in a row.
  for (auto [button, next] : {std::pair("btnBusiness", 2), {"btn16th", 17}}) {
    game.In([&] { game.Find(button)->Get<Button>()->Click(); });  // it lies further down
    EXPECT_TRUE(game.Until([&] { return current() == next; }));
  }
  game.Play(5);
  // Nothing that is answered late may move the sequence on or back.
  EXPECT_EQ(game.In(current), 17);
}

TEST(Developers, WinChestsAndHurryThem) {
  Driver game({.developer = true});
  GoToMenu(game);
  game.Play(2);
  game.Tap("btnTools");
  auto click = [&](const char* button) {
    game.In([&] { game.Find(button)->Get<Button>()->Click(); });  // it lies further down
    game.Play(1);
  };
  auto chest = [] { return OfPlayer<ChestSlots>().GetChestInSlot(1); };
  // The second chest goes to slot 1, the one looked at here, so two are needed.
  click("btnChest");
  click("btnChest");
  ASSERT_TRUE(game.In(chest));
  game.In([&] { ChestRequests::Instance()->UnlockChest(chest()->_id); });
  game.Play(1);
  // Two hours must be enough to make the chest ready, without the test playing that time.
  for (int hours = 0; hours < 2; ++hours) click("btnHour");
  EXPECT_TRUE(game.In([&] { return OfPlayer<ChestSlots>().StateOf(*chest()) == GACHA::ChestState::READY; }));
}

TEST(Developers, TurnTheWheelAndStillHaveTheirFreeTurn) {
  Driver game({.developer = true});
  GoToMenu(game);
  game.Play(6);
  game.In([] { ScreenFlow::Instance()->ShowScreen(EMenuScreens::SPIN_WHEEL); });
  game.Tap("btnTestSpin");
  game.Play(1);
  // The free turn is away while the wheel turns for the test, and must come back, as a test turn
  // doesn't use it up.
  EXPECT_FALSE(game.Shows("btnFreeSpin"));
  EXPECT_TRUE(game.Until([&] { return game.Shows("btnFreeSpin"); }));
}

TEST(Developers, SeeThatAFailureIsReported) {
  Driver game({.developer = true});
  GoToMenu(game);
  game.Tap("btnTools");
  game.Tap("btnFail");
  game.Play(0.1);
  auto reports = Files::Read(game.Data() + "/crashes.jsonl").value_or("");
  EXPECT_NE(reports.find("test exception please ignore"), reports.npos) << reports;
  EXPECT_NE(game.Text("Text_Log").find("test exception please ignore"), std::string::npos);
}

TEST(Developers, CanLeaveAServerThatIsGone) {
  TestFolder data;
  {
    Driver game({.data = data});
    GoToMenu(game, false);
    // The choice is kept in the data folder, which outlives this driver. The next start finds a
    // server chosen that it can't reach and must still get connected.
    game.In([] { AppManager::Instance()->SetServerType(ServerType::Stagging); });
  }
  Driver again({.data = data});
  EXPECT_TRUE(again.Until([] { return CBestHttpNetworkManager::Instance()->IsConnected(); }));
}

TEST(Developers, BeginAMatchWithTheirTokensOnTheWay) {
  Driver game({.developer = true});
  GoToMenu(game);
  ASSERT_TRUE(game.Until([] { return CBestHttpNetworkManager::Instance()->IsConnected(); }));
  game.Tap("btnOnline2P");
  // The text 1x is no number and gives -1, just as the fourth field does, which is left empty. So
  // 50, 1x and 7 become 50, -1, 7, -1.
  for (auto [field, typed] : {std::pair("token1", "50"), {"token2", "1x"}, {"token3", "7"}}) {
    game.Tap(field);
    game.Type(typed);
  }
  game.Shot(testing::TempDir() + "developers-lobby.png");
  game.Tap("btnPlay");
  ASSERT_TRUE(
      game.Until([] { return LudoController::Instance() && LudoController::Instance()->gameStarted; }));
  game.In([] {
    auto& tokens = TheBoard().position.seats[0].tokens;
    EXPECT_EQ(tokens, (std::array<int8_t, 4>{50, -1, 7, -1}));
  });
  std::string other = game.In([] { return TheBoard().player[1].data.name; });
  EXPECT_NE(game.Text("Text_BotDetails").find(other), std::string::npos) << game.Text("Text_BotDetails");
  game.Shot(testing::TempDir() + "developers-match.png");
}

TEST(Developers, AreNotWhoPlaysTheGame) {
  Driver game;
  GoToMenu(game, false);
  EXPECT_FALSE(game.Shows("btnTools"));
  game.Tap("btnOnline2P");
  // Waits for the lobby first. Without that the missing field would prove nothing, as the lobby
  // might just not be there yet.
  ASSERT_TRUE(game.Until([&] { return game.Shows("btnPlus"); }));
  EXPECT_FALSE(game.Shows("CheatObj_TokenPlacement"));
}

TEST(Developers, DeleteTheirPlayerAndBeginAnew) {
  // Outlives both drivers, so the second one starts on the data of the deleted player and must
  // make a new one.
  Installation phone;
  std::string player;
  {
    Driver game({.data = phone.data, .developer = true});
    GoToMenu(game);
    player = WhoIsAtHome(game);
    game.Tap("btnTools");
    game.In(
        [&] { game.Find("page")->GetBelow<Scroll>()->ShowChild(*game.Find("Btn_DeleteUser")->Parent()); });
    game.Tap("Btn_DeleteUser");
    EXPECT_EQ(game.Server().players.Find(player)->state, ACCOUNT_STATE::NONE) << "it asks first";
    game.Tap("btnReally");
    game.Play(3);
    EXPECT_EQ(game.Server().players.Find(player)->state, ACCOUNT_STATE::DELETED);
  }
  Driver again({.data = phone.data});
  EXPECT_NE(NewPlayer(again), player);
}

}  // namespace
