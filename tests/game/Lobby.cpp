/*
 * Follows the player from the menu through the lobby to an online table, and back to a table that
 * was left. ComeHome makes a player whose game is connected, and the small conditions below it are
 * evaluated in the running game by Until. Where a game has to be closed during a match, a second
 * driver keeps the server and the clock alive, and the phone's driver ends with its block. The
 * match then goes on at the server, and the next driver on the same data has to find it. Coins are
 * compared on both sides, since the game takes a bet before the server has confirmed it.
 */
#include <gtest/gtest.h>

#include "account/LoginManager.h"
#include "account/SocialSignIn.h"
#include "app/OfPlayer.h"
#include "app/PreferenceKeys.h"
#include "app/Scenes.h"
#include "app/TutorialProgress.h"
#include "app/eFTUEState.h"
#include "city/MapAPIController.h"
#include "engine/Device.h"
#include "engine/ui/Button.h"
#include "lobby/OnlineMultiPlayerUiScript.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "match/setup/MatchOrder.h"
#include "match/setup/WayBack.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/CSocketHandler.h"
#include "net/PlayerProfile.h"
#include "start/AppManager.h"
#include "store/StoreOffer.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"

namespace {

// Returns the id under which the server knows the player. The connection and the city's bank have
// to be there first, as they arrive some time after the menu.
std::string ComeHome(Driver& game) {
  std::string player = NewPlayer(game);
  EXPECT_TRUE(game.Until(
      [] { return CBestHttpNetworkManager::Instance()->IsConnected() && OfPlayer<PlayersCity>().bankData; }));
  game.Play(1);
  return player;
}

bool IsLobby() {
  // There may be no ScreenFlow while scenes change, so it is tested before it is asked.
  return ScreenFlow::Instance() &&
         ScreenFlow::Instance()->CurrentActiveScreen() == "OnlineMultiplayerLobbyScreen";
}
bool Plays() {
  // The controller is missing outside a match, and its existence alone doesn't mean that the game
  // has begun.
  return LudoController::Instance() && LudoController::Instance()->gameStarted;
}
// Has to run inside the game. The callback is called by hand so that the game learns of the break
// at once. Without a socket nothing happens.
void BreakTheLine() {
  auto socket = CSocketHandler::Instance()->socketObj;
  if (!socket) return;
  socket->Disconnect();
  socket->onDisconnect("the line broke");
}
void Give(Driver& game, const std::string& player, int64_t coins) {
  auto account = *game.Server().players.Find(player);
  // Books the difference and not the sum: from 2000 to 1000 it is -1000. The game hears nothing of
  // this by itself, so it is made to fetch the profile.
  game.Server().players.Book(account, {.coins = coins - account.profile.coins}, "test");
  game.In([] { LoginManager::Instance()->GetUserProfile(); });
  EXPECT_TRUE(game.Until([&] { return ThePlayer().coins == coins; }));
}

TEST(Lobby, TwoTapsLeadIntoAMatchAtAPlaceThatThePlayerCanAfford) {
  struct {
    int64_t coins;
    int bet;
  } cases[] = {{2000, 500}, {1000, 250}, {999, 100}, {300, 100}};
  // Every case fits a bet of at most a quarter of the coins, with 100 as the lowest: 1000 allows
  // 250, but 999 falls just short of it. 300 has to come last, because the match is played from
  // there.
  Driver game;
  std::string player = ComeHome(game);
  for (auto [coins, bet] : cases) {
    SCOPED_TRACE(coins);
    Give(game, player, coins);
    game.Tap("btnOnline4P");
    ASSERT_TRUE(game.Until(IsLobby));
    EXPECT_EQ(game.In([] { return OnlineMultiPlayerUiScript::Instance()->CurrentLobby()->betCoins; }), bet);
    game.Play(0.5);
    // Stays in the lobby for the match below, where a bet of 100 leaves 200 of the 300 coins.
    if (coins == 300) break;
    game.Back();
    ASSERT_TRUE(game.Until([&] { return !IsLobby(); }));
    game.Play(0.5);
  }
  game.Shot(testing::TempDir() + "lobby.png");
  game.Tap("btnPlay");
  ASSERT_TRUE(game.Until(Plays));
  game.In([] {
    EXPECT_EQ(TheMatch().playerJoined.size(), 4u);
    EXPECT_EQ(TheMatch().selectedLobbyData->betCoins, 100);
    EXPECT_EQ(ThePlayer().coins, 200);
    EXPECT_EQ(Of<StoreOffer>().numberofgames.Get(), 1) << "offers come after some matches";
  });
}

TEST(Lobby, HomePromisesWhatIsWonAtThePlaceThatOpens) {
  Driver game;
  std::string player = ComeHome(game);
  for (auto& [coins, mode, button, prize, bricks] :
       {std::tuple(2000, EModeType::CLASSIC, "btnOnline2P", "prizes2P/bricks", "8"),
        {2000, EModeType::QUICK, "btnOnline4P", "prizes4P/bricks", "7"},
        {300, EModeType::CLASSIC, "btnOnline4P", "prizes4P/bricks", "6"}}) {
    SCOPED_TRACE(coins);
    Give(game, player, coins);
    // The mode is written where the game remembers the last choice; the open menu has to pick it
    // up without a restart.
    game.In([&] { Of<Device>().Protected().Set(NameOf(EKey::ONLINE_DEFAULT_MODE), int(mode)); });
    EXPECT_TRUE(game.Until([&] { return game.Text(prize) == bricks; }));
    game.Tap(button);
    ASSERT_TRUE(game.Until(IsLobby));
    auto shown = [&] { return game.Find("place")->FindBelow("txtWinningAmount")->Get<::Text>()->Shown(); };
    // The lobby opens at the place that home has chosen, so both must name the same number of
    // bricks.
    EXPECT_EQ(game.In(shown), bricks);
    game.Back();
    ASSERT_TRUE(game.Until([&] { return !IsLobby(); }));
  }
}

TEST(Lobby, RulesPlaceAndColourAreThePlayersOwn) {
  Driver game;
  ComeHome(game);
  game.Tap("btnOnline2P");
  ASSERT_TRUE(game.Until(IsLobby));
  game.Play(0.5);
  game.Tap("QuickBtn");
  game.Tap("btnGameRuleInfo");
  EXPECT_TRUE(game.Until([&] { return game.Shows("quickModeInfo"); })) << "how the chosen rules are played";
  game.Tap("closeBtn");
  game.Play(0.5);
  game.Tap("btnMinus");
  game.Play(0.5);
  game.Tap("tglColor/green");
  // Read after the step down, so the match is compared with the place the player has chosen and
  // not with the one that was offered.
  int bet = game.In([] { return OnlineMultiPlayerUiScript::Instance()->CurrentLobby()->betCoins; });
  game.Tap("btnPlay");
  ASSERT_TRUE(game.Until(Plays));
  game.In([&] {
    EXPECT_EQ(TheMatch().playerTap.SubModeType, EModeType::QUICK);
    // Green is number 1 among the colours.
    EXPECT_EQ(TheMatch().playerTap.SelfColor, 1);
    EXPECT_EQ(TheMatch().selectedLobbyData->betCoins, bet);
    EXPECT_EQ(TheMatch().playerJoined.size(), 2u);
  });
}

TEST(Lobby, NewcomersBeginWithTheRulesThatTheirTutorialHasComeTo) {
  Driver game({.firstLevel = int(eFTUEState::BankCollectState)});
  ComeHome(game);
  // Quick rules are preset at the first of these steps only; from the second match of the tutorial
  // on it is the classic ones.
  for (auto [step, isQuick] : {std::pair(eFTUEState::BankCollectState, true),
                               {eFTUEState::SecondLudoFtue, false},
                               {eFTUEState::allFTUECompleted, false}}) {
    SCOPED_TRACE(NameOf(step));
    game.In([&] { OfPlayer<TutorialProgress>().ftueLevel = int(step); });
    game.In([] { ScreenFlow::Instance()->ShowScreen(EMenuScreens::ONLINE_LOBBY); });
    ASSERT_TRUE(game.Until(IsLobby));
    EXPECT_EQ(game.In([&] { return game.Find("QuickBtn")->Get<Toggle>()->IsOn(); }), isQuick);
    // Leaves the lobby, so that the next step opens it anew and the rules are chosen again.
    game.In([] { ScreenFlow::Instance()->ShowScreen(EMenuScreens::MAINMENU); });
    game.Play(0.5);
  }
}

TEST(Lobby, WhoeverHasTooFewCoinsIsToldAndStays) {
  Driver game;
  std::string player = ComeHome(game);
  // One coin less than the lowest bet.
  Give(game, player, 99);
  game.Tap("btnOnline2P");
  ASSERT_TRUE(game.Until(IsLobby));
  game.Play(0.5);
  game.Tap("btnPlay");
  // Gives a match that should not begin the time to do so.
  game.Play(1);
  EXPECT_TRUE(game.In(IsLobby));
  EXPECT_EQ(game.In([] { return ThePlayer().coins; }), 99);
}

TEST(Lobby, ALostAnswerStillLeadsToTheTable) {
  Driver game;
  ComeHome(game);
  game.Tap("btnOnline4P");
  ASSERT_TRUE(game.Until(IsLobby));
  game.Play(0.5);
  game.Tap("btnPlay");
  // Comes right after the tap, before the game has had time for an answer. It has to connect again
  // and find the table by itself.
  game.In(BreakTheLine);
  EXPECT_TRUE(game.Until(Plays));
}

// The search ends with the connection, and the player goes on without that match.
TEST(Lobby, ABetThatWasNeverTakenIsThePlayersAgain) {
  Driver game;
  std::string player = ComeHome(game);
  // Taken from the server before the bet, as the measure for both sides at the end.
  int64_t coins = game.Server().players.Find(player)->profile.coins;
  game.Tap("btnOnline4P");
  ASSERT_TRUE(game.Until(IsLobby));
  game.Play(0.5);
  game.Tap("btnPlay");
  ASSERT_TRUE(game.Until([&] { return game.Shows("IngameOnlineSearchingScreen"); }));
  // The game has already taken the bet off its own count while it searches. Once the search is
  // given up it has to return to the server's number.
  EXPECT_LT(game.In([] { return ThePlayer().coins; }), coins);
  game.In(BreakTheLine);
  game.Tap("btnNo");
  EXPECT_TRUE(game.Until([&] { return ThePlayer().coins == coins; }));
  EXPECT_EQ(game.Server().players.Find(player)->profile.coins, coins);
}

// Another phone has used up the coins meanwhile.
TEST(Lobby, ARefusalIsSaidAndTakesNothing) {
  Driver game;
  std::string player = ComeHome(game);
  game.Tap("btnOnline2P");
  ASSERT_TRUE(game.Until(IsLobby));
  game.Play(0.5);
  auto account = *game.Server().players.Find(player);
  // Unlike Give, this doesn't make the game fetch the profile. It still believes in the old coins
  // and sends the order, so it is the server that refuses.
  game.Server().players.Book(account, {.coins = 50 - account.profile.coins}, "test");
  game.Tap("btnPlay");
  // The refusal also corrects the game's count to the 50 coins that are left.
  EXPECT_TRUE(game.Until([&] { return game.Shows("txtMessage") && ThePlayer().coins == 50; }));
  EXPECT_TRUE(game.In(IsLobby));
}

TEST(Lobby, AClosedGameIsOfferedAgainAndCanBeGivenUp) {
  Driver host;
  // The phone has a folder of its own but uses the host's server and clock. The host therefore has
  // to outlive each game that is started with it.
  Start phone{.data = host.Data() + "/phone", .servers = host.ServersFile(), .loop = &host.TheLoop()};
  {
    Driver game(phone);
    ComeHome(game);
    game.Tap("btnOnline4P");
    ASSERT_TRUE(game.Until(IsLobby));
    game.Play(0.5);
    game.Tap("btnPlay");
    ASSERT_TRUE(game.Until(Plays));
  }
  {
    Driver game(phone);
    // The same data is opened again, and the offer to return appears without any step by the
    // player.
    game.Tap("btnYes");
    ASSERT_TRUE(game.Until(Plays));
    EXPECT_EQ(game.In([] { return TheMatch().playerJoined.size(); }), 4u);
  }
  Driver game(phone);
  game.Tap("btnNo");
  // The popup must be gone before the menu can take the next tap.
  ASSERT_TRUE(game.Until([&] { return !ScreenFlow::Instance()->IsPopActive(); }));
  game.Play(2);
  game.Tap("btnOnline2P");
  EXPECT_TRUE(game.Until(IsLobby)) << "nothing is left to go back to";
}

TEST(Lobby, TheWayBackStaysOpenWhileTheServerIsAwayAndOnAnotherPhone) {
  Driver host;
  auto phone = [&](const char* name) {
    return Start{.data = host.Data() + name, .servers = host.ServersFile(), .loop = &host.TheLoop()};
  };
  // Both phones sign in to the same account, which is what lets the second one see the match of
  // the first.
  auto signIn = [](Driver& game) {
    ComeHome(game);
    game.In([] { SocialSignIn::With(ELoginType::APPLE)->Login(); });
    game.Tap("Diego");
    game.Play(5);
  };
  {
    Driver game(phone("/first"));
    signIn(game);
    // Orders a match directly, as the lobby isn't what is tested here.
    game.In([] { MatchOrder{.type = EGameType::ONLINE}.Begin(); });
    ASSERT_TRUE(game.Until(Plays));
  }
  Driver first(phone("/first")), second(phone("/second"));
  ASSERT_TRUE(first.Until([&] { return first.Shows("btnYes"); }));
  first.Tap("btnYes");
  // The server goes away just after the player has agreed to return. The way back has to last
  // through these three seconds.
  host.StopServer();
  first.Play(3);
  host.StartServer();
  EXPECT_TRUE(first.Until(Plays));

  signIn(second);
  second.Tap("btnYes");
  EXPECT_TRUE(second.Until(Plays));
  // Only one phone can sit at the table. The first takes the seat back, and the second has to be
  // told that it lost it.
  first.Tap("Btn_Continue");  // playing here after all
  EXPECT_TRUE(second.Until([&] { return second.Shows("DisconnectedPopUp(Clone)"); }));
  // A changing turn shows that the match is really running on the first phone and not just its
  // last picture.
  int turn = first.In([] { return TheBoard().CurrTurn(); });
  EXPECT_TRUE(first.Until([&] { return TheBoard().CurrTurn() != turn; })) << "it goes on there";
}

TEST(Lobby, AClosedGameIsOfferedAgainAlsoOverASlowLine) {
  FarServer far;
  {
    Driver game(far.phone);
    ComeHome(game);
    game.In([] { MatchOrder{.type = EGameType::ONLINE}.Begin(); });
    ASSERT_TRUE(game.Until(Plays));
  }
  Driver game(far.phone);
  ASSERT_TRUE(game.Until(
      [&] { return game.Shows("MainMenuScreen") && CBestHttpNetworkManager::Instance()->IsConnected(); }));
  // Muted only after the connection stands, so what gets lost is the talk about the open match and
  // not the connecting itself.
  far.middleman.isMute = true;
  game.Play(5);
  far.middleman.isMute = false;
  EXPECT_TRUE(game.Until([&] { return game.Shows("btnYes"); }));
}

TEST(Lobby, WhoLosesTheConnectionOnTheWayBackIsToldAndComesThereWithIt) {
  Driver host;
  Start phone{.data = host.Data() + "/phone", .servers = host.ServersFile(), .loop = &host.TheLoop()};
  {
    Driver game(phone);
    ComeHome(game);
    game.In([] { MatchOrder{.type = EGameType::ONLINE}.Begin(); });
    ASSERT_TRUE(game.Until(Plays));
  }
  Driver game(phone);
  ASSERT_TRUE(game.Until([&] { return game.Shows("btnYes"); }));
  host.StopServer();
  // Closing the offer and starting the way back happen in one call while the server is away, so
  // the missing connection is met on the way and not before it.
  game.In([] {
    ScreenFlow::Instance()->closeLastPopup();
    WayBack::Go();
  });
  EXPECT_TRUE(game.Until([&] { return game.Shows("NoInternetPopup(Clone)"); }));
  host.StartServer();
  // The popup has to go by itself, and the match has to open without another tap.
  EXPECT_TRUE(game.Until([&] { return Plays() && !game.Shows("NoInternetPopup(Clone)"); }));
}

constexpr const char* kLastMatch = "PreviousGameSummery(Clone)";

TEST(Lobby, AMatchThatEndedMeanwhileIsToldOnce) {
  Driver host;
  Start phone{.data = host.Data() + "/phone", .servers = host.ServersFile(), .loop = &host.TheLoop()};
  {
    Driver game(phone), other({.servers = host.ServersFile(), .loop = &host.TheLoop()});
    for (Driver* each : {&game, &other}) ComeHome(*each);
    // The orders follow each other directly so that both are seated at one table. The win below
    // depends on the two being opponents.
    for (Driver* each : {&game, &other}) each->In([] { MatchOrder{.type = EGameType::ONLINE}.Begin(); });
    ASSERT_TRUE(game.Until(Plays));
    ASSERT_TRUE(other.Until(Plays));
    // The server plays for both, until there is something to win.
    other.Play(150);
    other.Tap("btnExit");
    // The game is closed before it hears that the other has left.
    game.In([] { CSocketHandler::Instance()->DisconnectSocketConnection(); });
    other.Tap("btnLeave");
    // Time for the server to end the match, while the closed game can't hear of it.
    other.Play(3);
  }
  Driver game(phone);
  EXPECT_TRUE(game.Until([&] { return game.Shows(kLastMatch) && game.Text("result") == "You won!"; }));
  game.Tap("OkBtn");
  // Long enough for the message to come a second time if it were still remembered.
  game.Play(2);
  EXPECT_FALSE(game.Shows(kLastMatch));
}

TEST(Lobby, WhoComesBackTooLateIsToldHowItEnded) {
  Driver other;
  Start phone{.data = other.Data() + "/phone", .servers = other.ServersFile(), .loop = &other.TheLoop()};
  ComeHome(other);
  {
    Driver game(phone);
    ComeHome(game);
    for (Driver* each : {&game, &other}) each->In([] { MatchOrder{.type = EGameType::ONLINE}.Begin(); });
    ASSERT_TRUE(game.Until(Plays));
    ASSERT_TRUE(other.Until(Plays));
  }
  other.Play(150);
  Driver game(phone);
  // The offer has to be on the screen while the match still runs. Only then does the other player
  // leave, so the tap below answers an offer that is out of date.
  ASSERT_TRUE(game.Until([&] { return game.Shows("btnYes"); }));
  other.Tap("btnExit");
  other.Tap("btnLeave");
  other.Play(3);
  game.Tap("btnYes");
  // Instead of an empty table the player gets the result.
  EXPECT_TRUE(game.Until([&] { return game.Shows(kLastMatch); }));
}

}  // namespace
