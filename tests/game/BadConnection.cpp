/*
 * Plays a game against a server over a line that can be spoiled, and checks what the player keeps,
 * sees and can still tap. The usual path is to create a player, set the middleman's harm, start or
 * prod the game through In, let time run with Play or Until, then lift the harm and compare the
 * game with the server. Harm and only are plain fields that stay until they are set again, so
 * recovery can be expected only after a test has lifted them. Tests without a FarServer stop and
 * start the game's own server instead.
 */
#include <gtest/gtest.h>

#include <random>
#include <set>

#include "account/LoginManager.h"
#include "account/PlayerSession.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "chests/ChestRequests.h"
#include "chests/TreasureOffer.h"
#include "city/CityRequests.h"
#include "city/StarMilestones.h"
#include "city/raid/RaidRequests.h"
#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/Painter.h"
#include "items/EquipmentDataRoot.h"
#include "items/ItemRequests.h"
#include "items/OfferLabel.h"
#include "menu/InsufficientPopups.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "rewards/Goals.h"
#include "rewards/LeagueRecords.h"
#include "rewards/RewardRequests.h"
#include "server/Friends.h"
#include "server/Items.h"
#include "server/Leagues.h"
#include "server/Operator.h"
#include "social/FriendRequests.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"

namespace {

// Installation brings the data folder. Two drivers started on it one after the other are the same
// phone, which the tests about a restart rely on.
struct BadConnection : testing::Test, Installation {};

// Being connected isn't enough: after an offline login the session counts as offline even while
// the network manager has its connection.
bool IsOnline() {
  return !OfPlayer<PlayerSession>().isOfflineLogin && CBestHttpNetworkManager::Instance()->IsConnected();
}

// Whatever comes back instead of an answer, the player has what they had and plays on.
TEST_F(BadConnection, DamagedAnswersTakeNothingFromThePlayer) {
  FarServer far(/*loginRewards=*/true);
  std::string player;
  {
    Driver game(far.phone);
    player = NewPlayer(game);
    game.Tap("btnCollect");
    game.Play(5);
  }
  // Read after the reward has been collected and the first game is closed, so this is the amount
  // that each later round must still find.
  int64_t coins = far.server.players.Find(player)->profile.coins;
  using enum Middleman::Harm;
  // Each round spoils the line twice: first while the game starts, then while it already runs and
  // asks for more. The phone is the same throughout, so a round also starts with whatever the one
  // before has left on it.
  for (auto harm : {Late, CutOff, Undecipherable, Huge, Fails}) {
    SCOPED_TRACE(int(harm));
    auto isSame = [&] { return ThePlayer().UserId() == player && ThePlayer().coins == coins; };
    far.middleman.harm = harm;
    Driver game(far.phone);
    EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
    // Keeps hold of this very screen, not of its name. A menu that was torn down and built again
    // in the next twenty seconds would show the same name and still fail the check.
    auto menu = game.In([&] { return Ref(game.Find("MainMenuScreen")); });
    game.Play(20);
    EXPECT_TRUE(game.In([&] { return menu && isSame(); })) << "nothing moves under the player's finger";
    far.middleman.harm = None;
    EXPECT_TRUE(game.Until([&] { return IsOnline() && isSame(); }));

    far.middleman.harm = harm;
    // The three requests go out while the line is bad, so their damaged answers meet a profile
    // that is already loaded. Neither the id nor the coins may change by them.
    game.In([] {
      LoginManager::Instance()->GetUserProfile();
      LoginManager::Instance()->UpdateProfileOnServer();
      RaidRequests::Instance()->GetRaidLog();
    });
    game.Play(10);
    EXPECT_TRUE(game.In(isSame));
    far.middleman.harm = None;
  }
}

// Somebody on the way says no in the server's place, such as the login page of a hotel.
TEST_F(BadConnection, ThePlayersMoneyIsSeenAlsoWhenTheirProfileWasRefusedAtFirst) {
  FarServer far;
  // The temporary driver lives until the end of this statement, so the first game is closed before
  // the next one starts on the same phone.
  std::string player = NewPlayer(*std::make_unique<Driver>(far.phone));
  // Only the profile request is refused, so the login itself can succeed. Both fields must be set
  // before the driver starts, as the game asks for the profile early.
  far.middleman.only = NetworkConstant::getUser;
  far.middleman.harm = Middleman::Harm::Refused;
  Driver game(far.phone);
  game.Until([&] { return game.Shows("MainMenuScreen"); });
  game.Play(20);
  far.middleman.harm = Middleman::Harm::None;
  EXPECT_EQ(WhoIsAtHome(game), player);
  EXPECT_EQ(MoneyShown(game), MoneyAt(far.server, player));
}

// The answers stay away, and those to what is asked after them.
TEST_F(BadConnection, WhatWasDoneMeanwhileIsSeenAsSoonAsTheServerAnswersAgain) {
  using enum EquipmentItemType;
  FarServer far;
  // The friend gets the same server and the same loop but not the phone's other settings, so they
  // are a second player on the same clock and not the first one again.
  std::string friendId =
      NewPlayer(*std::make_unique<Driver>(Start{.servers = far.phone.servers, .loop = &far.loop}));
  Driver game(far.phone);
  // This is a copy of the account. A change to it, such as the matches below, reaches the server
  // only through Save.
  auto player = *far.server.players.Find(NewPlayer(game));
  auto other = *far.server.players.Find(friendId);
  player.profile.totalMatches = 99;  // which brings the treasure
  far.server.players.Save(player);
  far.server.players.Book(player, {.coins = 20000, .gems = 300, .stars = 5}, "test");
  ::Items(far.server, player).GiveCards(DICE, 1, 5 + 5, 100);
  Friends(far.server, other).Ask(player.id);
  Friends(far.server, player).Answer(other.id, true);
  // All that was changed above happened at the server alone. The game has to fetch it first,
  // because the lambdas below read the first goal and the first star from these lists.
  game.In([] {
    LoginManager::Instance()->GetUserProfile();
    FriendRequests::Instance()->Fetch(ListType::GameFriend);
    ItemRequests::Instance()->GetUserInventory();
    ChestRequests::Instance()->GetTreasureIAPData();
    RewardRequests::Instance()->GetCurrentGoals();
    CityRequests::Instance()->GetStarMilestoneData();
  });
  game.Play(5);

  auto item = [](auto kind, int id) { return *OfPlayer<EquipmentDataRoot>().GetEquipmentOnId(kind, id); };
  auto goal = [] { return OfPlayer<Goals>().GoalsData.data.dailyGoals.goals.at(0).id; };
  auto star = [] { return OfPlayer<StarMilestones>().StarMilestone.data.at(0); };
  // Remembered before the line goes bad, since a replaced goal can only be recognised by its id
  // being another one.
  int firstGoal = game.In(goal);
  far.middleman.harm = Middleman::Harm::Late;
  game.In([&] {
    ItemRequests::Instance()->TakeOffer(ItemOffer::Upgrade, DICE, 1);
    ItemRequests::Instance()->TakeOffer(ItemOffer::Price, THEME, 2);
    RewardRequests::Instance()->ResetGoalWithID(0, 1, 5);
    ChestRequests::Instance()->ClaimTreasure({});
    CityRequests::Instance()->ClaimStarMilestoneData(star().starLevel, 0, false, [](auto) {});
    FriendRequests::Instance()->Remove(friendId);
  });
  // The orders run into 27 seconds of late answers, then get ten good seconds. Nothing is asked
  // again by the test in between, so the game has to find out by itself what became of all six.
  game.Play(27);
  far.middleman.harm = Middleman::Harm::None;
  game.Play(10);
  game.In([&] {
    EXPECT_EQ(item(DICE, 1).level, 1);
    EXPECT_EQ(item(THEME, 2).state, EuipmentItemStatus::PURCHASED);
    EXPECT_NE(goal(), firstGoal);
    EXPECT_EQ(OfPlayer<TreasureOffer>().treasureIAPData.data.CS.CSL, 2);
    EXPECT_TRUE(star().rewards.at(0).claimed);
    EXPECT_TRUE(OfPlayer<FriendLists>().GameFriendsList.empty());
  });
  // Compares the sums as well, because an order that was carried out but whose price was missed
  // would pass the checks above.
  EXPECT_EQ(MoneyShown(game), MoneyAt(far.server, player.id));
}

// However long it lasts.
TEST_F(BadConnection, AServerInTroubleIsntAskedAllTheTime) {
  FarServer far;
  { NewPlayer(*std::make_unique<Driver>(far.phone)); }
  // Sets both fields together, so that the harm of one stage can't stay behind with the request of
  // another.
  auto begin = [&](const char* only, Middleman::Harm harm) {
    far.middleman.only = only;
    far.middleman.harm = harm;
  };
  begin(NetworkConstant::loginGuest, Middleman::Harm::Fails);
  Driver game(far.phone);
  game.Until([&] { return game.Shows("MainMenuScreen"); });
  auto expectFew = [&](const char* what) {
    game.In([] { ItemRequests::Instance()->GetUserInventory(); });
    // The first 200 seconds are not counted. They give the repeated attempts time to settle into
    // the pace that they keep when trouble lasts.
    game.Play(200);
    far.middleman.heard.clear();
    game.Play(60);
    // The request heard most often in the counted minute must come 3 to 19 times: fewer would mean
    // that the game has given up, more that it presses a server in trouble. The health check has a
    // pace of its own and is left out.
    int most = 0;
    for (auto& [request, times] : far.middleman.heard)
      if (request != "/health") most = std::max(most, times);
    EXPECT_GT(most, 2) << what;
    EXPECT_LT(most, 20) << what;
  };
  expectFew("no login");
  begin("", Middleman::Harm::None);
  // The next stage is about an answer to a player who is logged in, so the failed login has to be
  // made up for first.
  game.Until(IsOnline);
  begin(NetworkConstant::GetUserInventory, Middleman::Harm::Undecipherable);
  expectFew("one answer can't be read");
  begin("", Middleman::Harm::Late);
  expectFew("no answers");
}

// All that can be tapped at home and on the pages to which it leads.
std::set<std::string> LookAround(Driver& game) {
  std::set<std::string> seen;
  // Three seconds let a page open and its answers arrive. Names are kept rather than objects, so
  // that the sets of two separate games can be compared, and a name seen on several pages counts
  // once.
  auto look = [&] {
    game.Play(3);
    for (auto& one : game.Tappable()) seen.insert(one->Name());
  };
  look();
  for (auto page : {"friends", "ranking", "inventory", "store"}) {
    game.Tap(page);
    look();
  }
  game.Tap("home");
  for (auto page : {"btnDailyGoals", "Btn_FreeRewards", "Btn_Leaderboard", "Btn_ReferAndEarn"}) {
    game.Tap(page);
    look();
    // The pages above replace each other, but these are left through Back, so that the next button
    // is tapped from home again.
    game.Back();
  }
  return seen;
}

TEST_F(BadConnection, OneLostAnswerToEachRequestIsntNoticed) {
  std::set<std::string> seen[2];
  // The flag is also the index: seen[0] comes from the good line and seen[1] from the one that
  // loses answers. Each run has a server of its own, so nothing from the first can help the
  // second.
  for (bool isLost : {false, true}) {
    FarServer far;
    {
      std::string id = NewPlayer(*std::make_unique<Driver>(far.phone));
      auto player = *far.server.players.Find(id);
      player.profile.level = kLeagueLevel;
      far.server.players.Save(player);
      Leagues(far.server, player).Count(12);
    }
    // Set only after the player has been made and prepared, so the two runs differ in nothing but
    // the second start.
    if (isLost) far.middleman.harm = Middleman::Harm::FailsOnce;
    Driver game(far.phone);
    WhoIsAtHome(game);
    seen[isLost] = LookAround(game);
  }
  EXPECT_EQ(seen[0], seen[1]);
}

TEST_F(BadConnection, IsToldFromAGoodOneByAnEmptyAnswer) {
  FarServer far(/*loginRewards=*/true);
  Driver game(far.phone);
  // The order of the cases matters, as one game goes through all of them. The login page in the
  // third can be seen to change nothing only because the 503 before it has left the server
  // unreachable; straight after the first case, true would be expected.
  struct {
    HttpServer::Reply health;
    bool isAvailable;
  } cases[] = {
      {{200, "", {}, {}}, true},
      {{503, "", {}, {}}, false},
      {{200, "please log in to this network", {}, {}}, false},  // says nothing: it stays as it was
      {{200, " ", {}, {}}, true},
      {{200, "OK", {}, {}}, true},
  };
  for (auto& [health, isAvailable] : cases) {
    far.middleman.health = health;
    // Nobody prompts the game here: within six seconds it has to ask for the health by itself and
    // take in the reply.
    game.Play(6);
    EXPECT_EQ(game.In([] { return InternetReachability::Instance()->IsReachable(); }), isAvailable)
        << health.status << health.body;
  }
}

TEST_F(BadConnection, AServerThatIsKilledAndComesBackWhileThePlayerTapsHarmsNothing) {
  Driver game({.data = data});
  std::string player = NewPlayer(game);
  int64_t coins = game.Server().players.Find(player)->profile.coins;
  // The server is down for ten taps of 0.3 seconds, then up for 0 to 3.5 seconds, growing by 0.7
  // each round. So the next stop meets the game at another stage of coming back.
  for (int round = 0; round < 6; ++round) {
    game.StopServer();
    for (int tap = 0; tap < 10; ++tap) {
      game.In([] {
        LoginManager::Instance()->GetUserProfile();
        RaidRequests::Instance()->RaidNow();
        LoginManager::Instance()->LoginClicked();
        CSocketHandler::Instance()->StartReconnecting();
      });
      game.Play(0.3);
    }
    game.StartServer();
    game.Play(round * 0.7);
  }
  EXPECT_TRUE(game.Until([&] { return IsOnline() && ThePlayer().UserId() == player; }));
  game.Play(5);
  EXPECT_EQ(game.In([] { return ThePlayer().coins; }), coins);
  EXPECT_EQ(game.Server().players.Find(player)->profile.coins, coins);
  // LoginClicked was called sixty times. None of these may have made a second guest beside the
  // player.
  EXPECT_EQ(game.Server().database.Ask("SELECT count(*) FROM players")[0][0].Int(), 1);
}

TEST_F(BadConnection, DoesntStopAGameWhateverThePlayerTaps) {
  Driver game({.data = data});
  NewPlayer(game);
  // The fixed seed gives the same numbers in each run, so a failure can be repeated. An added or
  // removed draw changes all taps after it.
  std::mt19937 random(2);
  bool isUp = true;
  for (int tap = 0; tap < 1500; ++tap) {
    game.In([&] {
      std::vector<SceneObject*> buttons;
      for (auto& button : Of<Stage>().All<Button>())
        if (button->IsActive()) buttons.push_back(&button->Object());
      if (buttons.empty()) return;
      SceneObject& chosen = *buttons[random() % buttons.size()];
      // The press goes to a place on the screen by way of Input, not to the button itself, so it
      // takes the same path as a finger.
      Vec2 place = Painter::ToScreen(chosen) * chosen.Bounds().Center();
      Of<Input>().Press(0, place);
      Of<Input>().Release(0, place);
    });
    game.Play(double(random() % 10) / 10);
    if (random() % 25 == 0) game.Back();
    // One tap in sixty flips the server, which makes about 25 flips in 1500 taps. The flag is
    // turned first and then decides between start and stop.
    if (random() % 60 == 0) (isUp = !isUp) ? game.StartServer() : game.StopServer();
  }
  // After an odd number of flips the server is down. It has to be up for the last twenty seconds,
  // in which open requests are settled before the sums are compared.
  if (!isUp) game.StartServer();
  game.Play(20);
  EXPECT_FALSE(game.In([] { return Of<Input>().IsTouchBlocked(); }));
  auto& database = game.Server().database;
  // What the players hold must equal the sum of all that was booked, so a coin or gem that changed
  // hands without an entry shows up here.
  EXPECT_EQ(database.Ask("SELECT sum(coins), sum(gems) FROM players"),
            database.Ask("SELECT sum(coins), sum(gems) FROM ledger"))
      << "nothing is lost, nothing is granted twice";
}

TEST_F(BadConnection, ALiveConnectionThatDropsEveryFewSecondsComesBackEachTime) {
  Driver game({.data = data});
  NewPlayer(game);
  int connected = 0;
  game.In([&] {
    CSocketHandler::Instance()->SocketConnectionActions +=
        {&*CSocketHandler::Instance(),
         [&](SOCKET_STATE state) { connected += state == SOCKET_STATE::Connected; }};
  });
  for (int drop = 0; drop < 40; ++drop) {
    game.Until(IsOnline);
    // The connection lives for 0.5 to 4.5 seconds before it is cut, so that drops hit it young as
    // well as settled.
    game.Play(0.5 + drop % 5);
    auto session = game.Server().sessions.Of(game.In([] { return ThePlayer().UserId(); }));
    ASSERT_FALSE(session.empty());
    game.Server().live.Drop(session[0]);
    // Gives the game time to notice the drop. Otherwise the wait at the head of the loop could end
    // at once on the state from before it.
    game.Play(0.2);
  }
  EXPECT_TRUE(game.Until(IsOnline));
  // One connection for each drop. The one that was there before the handler was added isn't
  // counted, and coming back twice after a single drop would give more than 40.
  EXPECT_EQ(connected, 40);
  EXPECT_TRUE(game.Shows("MainMenuScreen"));
}

TEST_F(BadConnection, IsKnownAlsoToWhoeverHadAnotherBeforeTheyLoggedInAgain) {
  FarServer far;
  Driver game(far.phone);
  NewPlayer(game);
  game.Until(IsOnline);
  far.middleman.isMute = true;
  game.In([] { LoginManager::Instance()->LoginClicked(); });
  game.Play(3);
  // The first login had succeeded, so a state carried over from it would still say online here,
  // although the new login has had no answer.
  EXPECT_FALSE(game.In(IsOnline));
  far.middleman.isMute = false;
  EXPECT_TRUE(game.Until(IsOnline));
}

// On a good one nobody notices that the menu waits for the player's profile.
TEST_F(BadConnection, KeepsNobodyFromTheMenuForGood) {
  FarServer far;
  Driver game(far.phone);
  NewPlayer(game);
  game.Play(3);
  auto wake = [&] { game.In([] { Of<Stage>().Pause(false); }); };
  wake();
  EXPECT_TRUE(game.Shows("menuUiMask"));
  game.Play(0.2);
  EXPECT_FALSE(game.Shows("menuUiMask"));
  far.middleman.only = NetworkConstant::getUser;
  far.middleman.harm = Middleman::Harm::Late;
  // With the profile late, the mask is up at once, at 0.5 seconds still without a loader, at 1.5
  // seconds with one, and by 5.5 seconds it gives up and frees the menu, though the answer is
  // still missing.
  wake();
  game.Play(0.5);
  EXPECT_TRUE(game.Shows("menuUiMask"));
  EXPECT_FALSE(game.Shows("maskLoader"));
  game.Play(1);
  EXPECT_TRUE(game.Shows("maskLoader"));
  game.Shot(testing::TempDir() + "menu-waits.png");
  game.Play(4);
  EXPECT_FALSE(game.Shows("menuUiMask"));
}

TEST_F(BadConnection, DoesntStopAMatchThatNeedsNone) {
  // The first round stays in the menu after choosing the computer, the second goes on into the
  // match. In both, a failed profile request and a failing health check must neither change the
  // scene nor open a popup.
  for (auto scene : {EScene::Menu, EScene::Ludo}) {
    FarServer far;
    Driver game(far.phone);
    NewPlayer(game);
    game.Tap("btnComputer");
    far.middleman.harm = Middleman::Harm::Unheard;
    far.middleman.health = HttpServer::Reply{503, "", {}, {}};
    game.In([] { LoginManager::Instance()->GetUserProfile(); });
    if (scene == EScene::Ludo) game.Tap("btnPlay");
    game.Play(20);
    EXPECT_TRUE(game.In([&] { return IsIn(scene) && !ScreenFlow::Instance()->IsPopActive(); }));
  }
}

// Asks for the free energy, whose answer gets lost.
struct OutOfEnergy : testing::Test, FarServer {
  void SetUp() override {
    NewPlayer(game);
    std::string answer;
    ASSERT_TRUE(Operator(data + "/server", Engine::Folder() + "/assets").Do({"no-energy"}, answer));
    // The energy was taken at the server, so the game must fetch the profile before the popup is
    // opened.
    game.In([] { LoginManager::Instance()->GetUserProfile(); });
    game.Play(2);
    game.In(
        [] { InsufficientPopup::Show(InsufficientCurrencyType::Energy, popuplistForInsufficient::shield); });
    // Set only now, so that everything before was answered normally and just the claim from the
    // tap below is held up.
    middleman.only = NetworkConstant::claim_free_energy_rewards;
    middleman.harm = Middleman::Harm::Late;
    game.Tap("btnGo");
  }
  bool IsAnswered() { return !game.Shows("InsufficientPopup(Clone)"); }
  // Takes its settings from phone, which is ready because the base FarServer is built before this
  // member. For the same reason the game is closed before the server goes.
  Driver game{phone};
};

TEST_F(OutOfEnergy, WhatCameUnheardIsUsedWithTheNextTap) {
  // The claim's own answer is lost, yet the energy becomes known to the game. The second tap must
  // then use it instead of waiting for another claim.
  ASSERT_TRUE(game.Until([] { return ThePlayer().energies == 1; }));
  game.Play(1);
  game.Tap("btnGo");
  EXPECT_TRUE(game.Until([&] { return IsAnswered(); }));
}

TEST_F(OutOfEnergy, NobodyReadsThatThereIsNoneWhileItIsOnItsWay) {
  game.Play(1);
  middleman.harm = Middleman::Harm::None;
  game.Tap("btnGo");
  // Ends on whichever comes first, the popup closing or a toast; the next line then tells which
  // one it was.
  EXPECT_TRUE(game.Until([&] { return IsAnswered() || game.Shows("messageToast"); }));
  EXPECT_FALSE(game.Shows("messageToast"));
}

// It tells its server so, at once or after the next start.
TEST_F(BadConnection, IsReportedToTheServer) {
  auto told = [](Driver& game) {
    return game.Server().database.Ask("SELECT text FROM letters WHERE kind = 'log'");
  };
  // Shared by both games, so it has to outlive the block, and the clock runs on from the first
  // game into the second.
  Loop loop(Loop::Time::Driven);
  {
    Driver game({.data = data, .loop = &loop});
    NewPlayer(game);
    game.Until(IsOnline);
    game.Play(1);
    // 2500 is not worth a report and 3000 is, so the limit lies between them.
    game.In([] { CSocketHandler::Instance()->UpdateLastPingTime(2500, "normal"); });
    game.Play(1);
    EXPECT_TRUE(told(game).empty());
    game.In([] { CSocketHandler::Instance()->UpdateLastPingTime(3000, "slow"); });
    game.Play(1);
    ASSERT_EQ(told(game).size(), 1u);
    EXPECT_EQ(Json::Parse(told(game)[0][0].Text())->operator[]("data")[0]["Latency"].Int(), 3000);
    game.StopServer();
    // With the server gone the report can't be delivered. Even after ten minutes it must wait in a
    // single file.
    game.Play(600);
    EXPECT_EQ(Files::List(data + "/logs").size(), 1u);
  }
  Driver game({.data = data, .loop = &loop});
  // The second letter is the one that waited on the phone. Its file may go only once it has been
  // delivered, so both are checked together.
  ASSERT_TRUE(game.Until([&] { return told(game).size() == 2 && Files::List(data + "/logs").empty(); }));
  EXPECT_TRUE(Json::Parse(told(game)[1][0].Text())) << "none of it is cut off";
}

TEST_F(BadConnection, AtTheStartEveryRequestIsAnsweredAlsoOverALineThatTakesThreeSeconds) {
  FarServer far;
  std::string unanswered;
  // Made before the driver, so that it hears the game from its first request. The words must stay
  // the same as in the line that the network code logs.
  Log::Listener listener([&](Log::Level, const std::string& line) {
    if (line.find("no answer in time") != line.npos) unanswered += line + "\n";
  });
  Driver game(far.phone);
  far.middleman.delay = 1.5;
  PassTheStory(game);
  game.Play(30);
  EXPECT_EQ(unanswered, "");
}

TEST_F(BadConnection, ADamagedProfileFileIsFetchedAnew) {
  std::string player;
  { player = NewPlayer(*std::make_unique<Driver>(Start{.data = data})); }
  Files::Write(data + "/playerProfileOffline.dat", "damaged");
  {
    // Without a server and with an unreadable profile the menu must still open. Once the server is
    // up, the same player has to be found again without help from that file.
    Driver game({.data = data, .server = false});
    EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
    game.StartServer();
    EXPECT_TRUE(game.Until([&] { return IsOnline() && ThePlayer().UserId() == player; }));
  }
}

}  // namespace
