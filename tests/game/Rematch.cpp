/*
 * Lets two or three phones play matches to the end and then ask for another. They share the first
 * one's server and clock, and `ids` holds those taking part: All asks each of them, and Together
 * plays them in turn until something holds. Begin opens a match and PlayToTheResult brings it to
 * the result screen. From there the tests ask again, leave, stay silent or lose the line, and
 * check who plays next and what it has cost them.
 */
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "match/setup/MatchOrder.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/CSocketHandler.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/PlayMatch.h"

namespace {

constexpr int kBet = 100;  // of the first lobby

// True once the result screen is up, which is later than the moment when the match is decided.
bool IsOver() {
  return ScreenFlow::Instance()->CurrentActiveScreen() == "OnlineResultScreen";
}
// There may be no controller at all, so that is checked first. A match whose result is showing no
// longer counts as being played.
bool Plays() {
  return LudoController::Instance() && LudoController::Instance()->gameStarted && !IsOver();
}

// Phones on one clock, against the first one's server.
struct Rematches : testing::Test {
  // The first phone must be declared before the second, which takes its servers and clock while
  // being built.
  Driver one, other{{.servers = one.ServersFile(), .loop = &one.TheLoop()}};
  std::map<Driver*, std::string> ids;

  void SetUp() override {
    for (Driver* phone : {&one, &other}) SignIn(*phone);
  }
  void SignIn(Driver& phone) {
    ids[&phone] = NewPlayer(phone);
    ASSERT_TRUE(phone.Until([] { return CBestHttpNetworkManager::Instance()->IsConnected(); }));
    phone.Play(1);
  }
  // The server's count, whatever the phone itself shows.
  int64_t CoinsOf(Driver& phone) { return one.Server().players.Find(ids[&phone])->profile.coins; }

  // Patience is measured on the shared clock, not in passes. Each pass plays every phone for a
  // tenth of a second, so that none stands still while another waits for it.
  bool Together(const std::function<bool()>& condition, double patience = 60) {
    for (double end = one.TheLoop().Now() + patience; one.TheLoop().Now() < end;) {
      if (condition()) return true;
      for (auto& [phone, id] : ids) phone->Play(0.1);
    }
    return false;
  }
  bool All(bool (*is)()) {
    return std::ranges::all_of(ids, [&](auto& phone) { return phone.first->In(is); });
  }
  void Begin(const char* match) {
    // Each phone places its order before any is played on, so that they look for a table at the
    // same time.
    for (auto& [phone, id] : ids) phone->In([&] { MatchOrder::From(match)->Begin(); });
    ASSERT_TRUE(Together([&] { return All(Plays); }));
  }
  void PlayToTheResult() {
    // The phones take short turns, as each waits for the others' moves; one that already shows the
    // result is passed over. The limit makes an endless match fail below instead of hanging.
    for (int i = 0; i < 20000 && !All(IsOver); ++i)
      for (auto& [phone, id] : ids)
        if (!phone->In(IsOver)) PlayUntil(*phone, IsOver, 0.2);
    ASSERT_TRUE(All(IsOver));
    for (auto& [phone, id] : ids) phone->Play(0.5);
  }
  // False also when the button isn't there at all, not only when it is disabled.
  static bool IsUsable(Driver& phone, const char* button) {
    auto found = phone.Find(button);
    return found && found->Get<Button>()->IsUsable();
  }
};

// Three phones at a private table: the first opens the room, the guests type its code, and the
// match runs when SetUp ends. `coins` is what the first one had before the first bet.
struct RematchesOfFriends : Rematches {
  Driver third{{.servers = one.ServersFile(), .loop = &one.TheLoop()}};
  int64_t coins = 0, bet = 0;

  void SetUp() override {
    Rematches::SetUp();
    SignIn(third);
    coins = CoinsOf(one);
    one.Tap("btnPrivate");
    one.Tap("QuickBtn");
    one.Tap("createRooBtn");
    ASSERT_TRUE(one.Until([&] { return one.Shows("PlayWithFriendInviteNShareScreen"); }));
    for (Driver* guest : {&other, &third}) {
      guest->Tap("btnPrivate");
      guest->Tap("joinScreenBtn");
      guest->Type(one.In([] { return TheMatch().roomTableId.privateCode; }));
      guest->Tap("joinRoomBtn");
      guest->Play(2);
    }
    one.Tap("BtnStart");
    ASSERT_TRUE(Together([&] { return All(Plays); }));
    bet = one.In([] { return TheMatch().selectedLobbyData->betCoins; });
  }
  static size_t Seats(Driver& phone) {
    return phone.In([] { return TheBoard().player.size(); });
  }
};

TEST_F(RematchesOfFriends, TakeAlongWhoeverAsksInTime) {
  PlayToTheResult();
  one.Tap("btnRematch");
  other.Tap("btnRematch");
  // Two of three have asked; for 24 seconds the match must not start without the third.
  EXPECT_FALSE(Together([&] { return one.In(Plays); }, 24)) << "the third one may still make up their mind";
  third.Tap("btnRematch");
  ASSERT_TRUE(Together([&] { return All(Plays); }, 10));
  EXPECT_EQ(Seats(one), 3u);

  PlayToTheResult();
  one.Tap("btnRematch");
  // Leaving is an answer too: the last request then starts a table for two within 10 seconds, not
  // after the long wait.
  third.Tap("Menu_Btn");
  other.Tap("btnRematch");
  ASSERT_TRUE(Together([&] { return one.In(Plays) && other.In(Plays); }, 10)) << "nobody else is waited for";
  EXPECT_EQ(Seats(one), 2u);
  // The first has paid for three matches and the third for two, as leaving the result costs no
  // bet.
  EXPECT_EQ(CoinsOf(one), coins - 3 * bet);
  EXPECT_EQ(CoinsOf(third), coins - 2 * bet);
}

TEST_F(RematchesOfFriends, DontWaitForWhoSaysNothing) {
  PlayToTheResult();
  one.Tap("btnRematch");
  other.Tap("btnRematch");
  // The silent one is given up within 50 seconds, though not within the 24 of the test above.
  ASSERT_TRUE(Together([&] { return one.In(Plays) && other.In(Plays); }, 50));
  EXPECT_TRUE(third.In(IsOver));
  // Asking after the others have begun neither locks this phone in nor takes a second bet.
  third.Tap("btnRematch");
  third.Play(1);
  EXPECT_TRUE(IsUsable(third, "Menu_Btn"));
  EXPECT_EQ(CoinsOf(third), coins - bet);
}

TEST_F(RematchesOfFriends, DontExpectAnAnswerOfWhoLeftDuringTheMatch) {
  third.Tap("btnExit");
  third.Tap("btnLeave");
  third.Play(5);
  // Taken out of `ids`, or All would go on waiting for the result on a phone that has left.
  ids.erase(&third);
  PlayToTheResult();
  one.Tap("btnRematch");
  ASSERT_TRUE(Together([&] { return IsUsable(one, "Menu_Btn"); }, 50));
  one.Play(15);
  auto unanswered = [] {
    return std::ranges::count_if(Of<Stage>().All<::Text>(),
                                 [](auto& text) { return text->Shown() == "No answer"; });
  };
  // Just one "No answer", for the one who stayed silent; the one who left during the match doesn't
  // get any.
  EXPECT_EQ(one.In(unanswered), 1);
  EXPECT_EQ(other.In(unanswered), 0) << "who hasn't asked isn't told";
  EXPECT_EQ(one.Text("txtCounter"), "Time is up");
}

TEST_F(Rematches, ATableForTwoPlaysAgainUntilOneOfThemGoes) {
  int64_t coins = CoinsOf(one);
  Begin("online,2,quick");
  PlayToTheResult();
  one.Tap("btnRematch");
  ASSERT_TRUE(Together([&] { return !IsUsable(one, "Menu_Btn"); })) << "who has asked stays";
  other.Tap("btnRematch");
  ASSERT_TRUE(Together([&] { return All(Plays); }));
  // Both began with the same coins, so one count serves for both: two matches at 100 make 200
  // less.
  for (auto& [phone, id] : ids) EXPECT_EQ(CoinsOf(*phone), coins - 2 * kBet);

  PlayToTheResult();
  one.Tap("btnRematch");
  other.Tap("Menu_Btn");
  // Five seconds are enough, as the other has left and there is no answer to wait for.
  ASSERT_TRUE(Together([&] { return IsUsable(one, "Menu_Btn"); }, 5)) << "or they wait for nobody";
  EXPECT_FALSE(IsUsable(one, "btnRematch"));
  EXPECT_TRUE(Together([&] { return other.Shows("MainMenuScreen"); }));
  one.Tap("btnNextGame");
  EXPECT_TRUE(one.Until([&] { return one.Shows("OnlineMultiplayerLobbyScreen"); }));
  for (auto& [phone, id] : ids) EXPECT_EQ(CoinsOf(*phone), coins - 2 * kBet);
}

TEST_F(Rematches, WhoLeavesWhileTheOthersBoardStillOpensIsntWaitedFor) {
  Begin("online,2,quick");
  PlayToTheResult();
  one.Tap("btnRematch");
  other.Tap("btnRematch");
  // Waits only until the board opens, not until the match has started, so that the first leaves
  // while the second still sees the result.
  ASSERT_TRUE(one.Until([] { return LudoController::Instance() && !IsOver(); }));
  one.In([] { LudoController::Instance()->BackClicked(); });
  one.Play(0.1);
  ASSERT_TRUE(other.Until([] { return !IsOver(); }));
  // The second one's board opens all the same, and then ends with a win for whoever stayed.
  EXPECT_TRUE(other.Until(IsOver));
  EXPECT_EQ(other.Text("resultTitle"), "You won!");
}

TEST_F(Rematches, WhatIsSaidAtTheResultIsSeenByAll) {
  Begin("online,2,quick");
  PlayToTheResult();
  one.Tap("OnlineResultScreen/btnChat");
  one.Play(1);
  one.Tap("ResultEmoji(Clone)");
  EXPECT_TRUE(Together([&] { return one.Shows("bubble") && other.Shows("bubble"); }, 5));
}

TEST_F(Rematches, ATableForFourWaitsForAllAndNotForEver) {
  int64_t coins = CoinsOf(one);
  Begin("online,4,quick");
  PlayToTheResult();
  one.Tap("btnRematch");
  // After 20 seconds the one who asked is still held at the result; within 25 more they are let
  // go.
  one.Play(20);
  EXPECT_TRUE(one.In(IsOver));
  EXPECT_FALSE(IsUsable(one, "Menu_Btn"));
  ASSERT_TRUE(Together([&] { return IsUsable(one, "Menu_Btn"); }, 25)) << "the other never answered";
  one.Play(20);
  EXPECT_TRUE(All(IsOver));
  // Only the match that was played has been paid for; waiting in vain costs nothing.
  EXPECT_EQ(CoinsOf(one), coins - kBet);
}

// The server believes that the phone is there, and nothing of the start arrives.
TEST_F(Rematches, OneThatBeginsWithoutAPhoneIsEnteredLater) {
  int64_t coins = CoinsOf(one);
  Begin("online,2,quick");
  PlayToTheResult();
  one.Tap("btnRematch");
  one.Play(0.5);
  one.In([] {
    // Swallows the two events that would open the new match on this phone, while its connection
    // stays up.
    for (auto event : {ESocketCallType::OmpPlayersJoin, ESocketCallType::StartGame})
      CSocketHandler::Instance()->socketObj->On(std::to_string(int(event)), [](auto&&...) {});
  });
  other.Tap("btnRematch");
  ASSERT_TRUE(Together([&] { return other.In(Plays); }));
  // The bet is already taken, though this phone has seen nothing of the match.
  EXPECT_EQ(CoinsOf(one), coins - 2 * kBet);
  one.In([] {
    auto socket = CSocketHandler::Instance()->socketObj;
    // The line is cut and the game told of it by hand, so that it connects anew and finds the
    // running match.
    socket->Disconnect();
    socket->onDisconnect("the line broke");
  });
  ASSERT_TRUE(Together([&] { return All(Plays); }));
  PlayToTheResult();
  // Entering late is not another start: there are still only two bets.
  EXPECT_EQ(CoinsOf(one), coins - 2 * kBet);
}

TEST_F(Rematches, WhoseLineIsDownAsTheResultComesCanPlayAgainWhenItIsBack) {
  Begin("online,2,quick");
  // Asks the board and not the screen, to catch the moment between the last move and the result.
  // It needs an open board, since the controller isn't checked.
  auto isDecided = [] { return LudoController::Instance()->IsOver(); };
  for (int i = 0; i < 20000 && !one.In(isDecided); ++i)
    for (auto& [phone, id] : ids) PlayUntil(*phone, isDecided, 0.1);
  // Cut before the result is up, which both phones must reach all the same. The game is told of
  // the break only afterwards, and then connects again.
  one.In([] { CSocketHandler::Instance()->socketObj->Disconnect(); });
  ASSERT_TRUE(Together([&] { return All(IsOver); }));
  one.Play(0.5);
  one.In([] { CSocketHandler::Instance()->socketObj->onDisconnect("the line broke"); });
  ASSERT_TRUE(one.Until([] { return CBestHttpNetworkManager::Instance()->IsConnected(); }));
  one.Tap("btnRematch");
  other.Tap("btnRematch");
  EXPECT_TRUE(Together([&] { return All(Plays); }));
}

TEST_F(Rematches, TheBackKeyClosesTheTalkBeforeTheResult) {
  // Not through Begin, which would wait until the match runs; the seats have to be looked at while
  // the search is still on.
  for (auto& [phone, id] : ids) phone->In([] { MatchOrder::From("online,2,quick")->Begin(); });
  ASSERT_TRUE(one.Until([&] { return one.Shows("IngameOnlineSearchingScreen"); }));
  EXPECT_EQ(one.In([] {
    auto& seat = BoardController::Instance()->HolderOf(TheBoard().SelfId);
    return seat.Object().FindBelow("coins")->Get<Text>()->Shown();
  }),
            std::to_string(MoneyShown(one).coins))
      << "the bet is seen to go from both";
  ASSERT_TRUE(Together([&] { return All(Plays); }));
  PlayToTheResult();
  one.Tap("OnlineResultScreen/btnChat");
  one.Play(0.5);
  ASSERT_TRUE(one.Shows("chatPanel"));
  // The first press closes only the chat, and the second leaves the result.
  one.Back();
  EXPECT_FALSE(one.Shows("chatPanel"));
  EXPECT_TRUE(one.In(IsOver));
  one.Back();
  EXPECT_TRUE(one.Until([&] { return one.Shows("MainMenuScreen"); }));
}

TEST_F(Rematches, WhoCantPayIsToldSoAndCanGoOn) {
  Begin("online,2,quick");
  PlayToTheResult();
  auto account = *one.Server().players.Find(ids[&one]);
  // Books the difference that leaves one coin: of 900 it would take 899. That is too little for
  // the bet of 100.
  ASSERT_TRUE(one.Server().players.Book(account, {.coins = 1 - account.profile.coins}, "all lost"));
  one.Tap("btnRematch");
  // Both buttons work again, so the player may leave or, once they have coins, ask anew.
  ASSERT_TRUE(one.Until([&] { return IsUsable(one, "Menu_Btn") && IsUsable(one, "btnRematch"); }));
  EXPECT_TRUE(one.Until([] { return ScreenFlow::Instance()->IsCurrentActivePop(EPopup::INGAME_IAP); }));
  EXPECT_TRUE(other.Until([&] { return other.Text("bubbleText") == "Out of coins"; }));
  EXPECT_EQ(CoinsOf(one), 1);
}

}  // namespace
