/*
 * Plays whole online matches with one or two simulated phones against a server in the same
 * process, and checks the board, the screens and the money. A test usually brings a phone to the
 * menu, orders a match by a text such as "online,2,quick", waits for gameStarted, and then plays
 * on, breaks the connection or pushes server messages by hand. Game state belongs to one phone, so
 * it is read inside that phone's In, Until or PlayUntil. Phones at one server share its loop:
 * while one of them plays, time passes for the server too, but the other phone stands still until
 * it gets its own share.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "engine/Device.h"
#include "engine/ui/Painter.h"
#include "match/LudoController.h"
#include "match/RematchPayloads.h"
#include "match/TheMatch.h"
#include "match/UndoState.h"
#include "match/online/BotInteraction.h"
#include "match/online/MatchRequests.h"
#include "match/online/OnlineEventReceiver.h"
#include "match/online/OnlineGenericEventReceiver.h"
#include "match/online/UndoHolder.h"
#include "match/setup/MatchOrder.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/NetworkConstant.h"
#include "net/PlayerProfile.h"
#include "net/SocketController.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/PlayMatch.h"
#include "tests/driver/QuickTaps.h"
#include "tests/driver/WinMatch.h"

namespace {

// Goes by the active screen, not by the state of the board, so a match counts as over only when
// the player can see the result.
bool IsOver() {
  return ScreenFlow::Instance()->CurrentActiveScreen() == "OnlineResultScreen";
}

// Waits for the connection as well as for the screen, since the menu can be there before the phone
// is connected. The last second lets things settle before a test acts.
void ComeToTheMenu(Driver& game) {
  PassTheStory(game);
  game.Until(
      [&] { return game.Shows("MainMenuScreen") && CBestHttpNetworkManager::Instance()->IsConnected(); });
  game.Play(1);
}

// Into a match, until its board lies open.
bool Begin(Driver& game, const char* match) {
  // The controller is checked for null before gameStarted because this is asked again and again
  // while the board is still being opened. A false answer means that the wait ran out, so callers
  // put it into ASSERT_TRUE.
  ComeToTheMenu(game);
  game.In([&] { MatchOrder::From(match)->Begin(); });
  return game.Until([] { return LudoController::Instance() && LudoController::Instance()->gameStarted; });
}

// What both sides believe about the tokens.
void ExpectSamePosition(Driver& one, Driver& other) {
  // Both positions are copied out of their phones first and compared outside. Seats are compared
  // by number, so both phones must number them alike; that is why tests with two phones ask for
  // SelfId instead of taking seat 0 as their own.
  Position a = one.In([] { return TheBoard().position; }), b = other.In([] { return TheBoard().position; });
  for (int seat = 0; seat < a.seatCount; ++seat)
    EXPECT_EQ(a.seats[size_t(seat)].tokens, b.seats[size_t(seat)].tokens) << seat;
}

// A phone that had fallen behind may show the result without the last move.
void ExpectSameResult(Driver& one, Driver& other) {
  Position a = one.In([] { return TheBoard().position; }), b = other.In([] { return TheBoard().position; });
  for (int seat = 0; seat < a.seatCount; ++seat)
    EXPECT_EQ(a.seats[size_t(seat)].place, b.seats[size_t(seat)].place) << seat;
}

// Plays a match for two and a quick one for four to the end. The log listener is declared outside
// the loop, so it turns a reported difference between phone and server into a failure in either
// match.
TEST(OnlineMatch, AgainstTheServersOwnPlayers) {
  constexpr int kBet = 100, kGift = 20;  // of the first lobby, and the cheapest
  // Phone and server judge by the same rules.
  Log::Listener log([](Log::Level, const std::string& line) {
    if (line.starts_with("the board differed")) ADD_FAILURE() << line;
  });
  for (const char* match : {"online,2", "online,4,quick"}) {
    SCOPED_TRACE(match);
    Driver game;
    ComeToTheMenu(game);
    int64_t coins = game.In([] { return ThePlayer().coins; });
    game.In([&] { MatchOrder::From(match)->Begin(); });
    ASSERT_TRUE(game.Until([] { return LudoController::Instance()->gameStarted; }));
    game.Tap("btnGift");
    game.Tap("list/GiftItem(Clone)/btnGift");
    EXPECT_TRUE(game.Until([&] { return !game.Shows("GiftScreen"); }));
    // Bet and gift are each taken once: whoever had 1000 coins at the menu must have 880 now.
    EXPECT_EQ(game.In([] { return ThePlayer().coins; }), coins - kBet - kGift);
    ASSERT_TRUE(PlayUntil(game, IsOver));
    game.Play(2);
    game.Shot(testing::TempDir() + "online-result.png");
    LeaveResult(game);
    ASSERT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
    game.Play(5);
    EXPECT_LT(game.In([] { return ThePlayer().coins; }), coins) << "the bet";
  }
}

// Takes three rolls back in one match. Each time the button and a token are tapped in the same
// step, and the token must not move.
TEST(OnlineMatch, ARollIsTakenBackBeforeItIsPlayed) {
  Driver game;
  ASSERT_TRUE(Begin(game, "online,2,quick"));
  EXPECT_EQ(game.In([] { return TheBoard().position.BrickCells().size(); }), 4u);
  auto undo = [] { return UndoHolder::Instance(); };
  // All three must hold for the test: it is the own turn, the ring for taking back still runs, and
  // the roll is there but no token has been chosen.
  auto ownRoll = [&] {
    return TheBoard().IsOwnTurn() && undo()->IsUndoTimerRunning() &&
           LudoController::Instance()->Machine().Is(LudoStateType::TokenInputState);
  };
  // A quick match begins with one token on its way, so there is one move, which waits for the ring.
  for (int taken = 0; taken < 3; ++taken) {
    ASSERT_TRUE(PlayUntil(game, ownRoll));
    Position before = game.In([] { return TheBoard().position; });
    int left = game.In([] { return OfPlayer<UndoState>().undoInitData.undoRemaining; });
    // Both taps happen within one step, so no answer from the server can come between them. The
    // undo is asked for first; the tap on the token must then be ignored.
    game.In([&] {
      undo()->Object().FindBelow("btUndo")->Get<Button>()->onClick();
      BoardController::Instance()->tokens->onTap({0, 0});
    });
    EXPECT_TRUE(game.In(ownRoll)) << "a tap too late to count";
    // The count falls only with the server's answer: with 3 left before, this waits for 2.
    ASSERT_TRUE(game.Until([&] { return OfPlayer<UndoState>().undoInitData.undoRemaining == left - 1; }));
    game.In([&] {
      EXPECT_EQ(TheBoard().position.seats[0].tokens, before.seats[0].tokens)
          << "nothing was played meanwhile";
      // The new roll takes the place of the old one instead of being added to it, so as many
      // values are held as before, and the die shows the value from the answer.
      EXPECT_EQ(TheBoard().position.held.count, before.held.count);
      EXPECT_EQ(TheBoard().rolled, OfPlayer<UndoState>().undoResponce.dv);
    });
  }
  ASSERT_TRUE(PlayUntil(game, IsOver));
}

// The request to take a roll back arrives, but its answer is swallowed. The phone has to find out
// by itself that the undo was used.
TEST(OnlineMatch, ARollWasTakenBackAlthoughTheAnswerGotLost) {
  FarServer far;
  Driver game(far.phone);
  ComeToTheMenu(game);
  game.In([] { MatchOrder::From("online,2")->Begin(); });
  // Nothing can be played with it, or the player waits: else what is played afterwards would find it out.
  ASSERT_TRUE(PlayUntil(game, [] {
    auto& match = LudoController::Instance()->Machine();
    bool isInVain =
        match.Is(LudoStateType::TokenValidMoveState) && TheBoard().position.LegalMoves().IsEmpty();
    return TheBoard().IsOwnTurn() && UndoHolder::Instance()->IsUndoTimerRunning() &&
           (isInVain || match.Is(LudoStateType::TokenInputState));
  }));
  auto left = [] { return OfPlayer<UndoState>().undoInitData.undoRemaining; };
  int before = game.In(left);
  // Mute only around the tap, for 0.3 seconds, so that the answer is lost while the connection
  // stays. In the 8 seconds after that the phone can learn the truth.
  far.middleman.isMute = true;
  game.Tap("btUndo");
  game.Play(0.3);
  far.middleman.isMute = false;
  game.Play(8);
  // With 3 left before, 2 is right. 3 would mean that the loss went unnoticed, and 1 that a
  // repeated request was counted again.
  EXPECT_EQ(game.In(left), before - 1);
}

TEST(OnlineMatch, WhatBecomesOfTheOthersIsSeenInTheResultFromTheOwnVictoryOn) {
  Driver game;
  ASSERT_TRUE(Begin(game, "online,4"));
  OnPlayerWon won;
  // The server's message is made by hand: seat 0 gets place 0 and no kills, seat 1 gets place 1
  // and 3 * 1 = 3 kills. The different numbers show whether each seat got its own.
  won.players.resize(2);
  std::string id = game.In([&] {
    Board& board = TheBoard();
    for (int place : {0, 1}) {
      auto& data = won.players[size_t(place)];
      data._userId = board.player[size_t(place)].data._userId;
      data.status = int(EPlayerState::WON);
      data.winIndex = place;
      data.kills = 3 * place;
    }
    // The own victory is entered and the end announced before the message about the winners is
    // pushed, so what is known of seat 1 has to come from that message.
    board.OwnSeat().status = EPlayerState::WON;
    board.OwnSeat().place = 0;
    LudoController::Instance()->Fire(LudoEvent::GameOverFromServer);
    return ThePlayer().UserId();
  });
  game.Server().live.Push(id, ESocketCallType::PlayerWon, won);
  ASSERT_TRUE(game.Until(IsOver));
  game.In([] {
    EXPECT_EQ(TheBoard().position.seats[1].place, 1);
    EXPECT_EQ(TheBoard().position.seats[1].kills, 3);
  });
  // Counts the exit pictures shown on the result screen, one for each player who is seen to have
  // left.
  auto gone = [&] {
    return game.In([&] {
      auto images = game.Find("OnlineResultScreen")->AllBelow<Image>(Look::Shown);
      return std::ranges::count(images, "icons/exit", [](auto& image) { return image->Art(); });
    });
  };
  EXPECT_EQ(gone(), 0);
  OnGameLeave leave;
  // The list goes by seat and has room for all four, but only seat 2 is marked as gone, so exactly
  // one picture must appear.
  leave.players.resize(4);
  leave.players[2].status = EPlayerState::LEFT;
  game.Server().live.Push(id, ESocketCallType::PlayerLeft, leave);
  game.Play(0.5);
  EXPECT_EQ(gone(), 1);
}

// A winner goes back to watch the others, the server is away for a while, and the match then ends
// a second time on this phone. The money must be the same after both ends.
TEST(OnlineMatch, WhoeverHasWonWatchesTheOthersAlsoThroughALostConnection) {
  Driver game({.developer = true});
  std::string id = NewDeveloper(game);
  game.Tap("btnOnline4P");
  BeginNearHome(game);
  game.Tap("btnPlay");
  ASSERT_TRUE(PlayUntil(game, IsOver));
  // Leaves time for the prize to arrive and be shown. The sum read now is the one that must still
  // stand after the second end.
  game.Play(6);
  Money won = MoneyAt(game.Server(), id);
  EXPECT_EQ(MoneyShown(game), won);
  // Clears away popups first, as they could lie over the button that is tapped next.
  game.In([] { ScreenFlow::Instance()->RemoveAllActivePopups(); });
  game.Tap("WatchGameBtn");
  game.Play(4);
  // The server is away for 15 seconds while the phone is watching. Afterwards the phone must be
  // back at the board without a tap.
  game.StopServer();
  game.Play(15);
  game.StartServer();
  EXPECT_TRUE(game.Until([&] { return game.Shows("LudoScreen"); }));
  ASSERT_TRUE(PlayUntil(game, IsOver));
  game.Play(6);
  // This time the match is over for everybody, so there is nobody left to watch.
  EXPECT_FALSE(game.Shows("WatchGameBtn"));
  EXPECT_EQ(MoneyAt(game.Server(), id), won);
  EXPECT_EQ(MoneyShown(game), won) << "prizes come once";
}

// The server's result gives everybody 3 kills. Then the board counts another one by itself, as a
// move does that is still being shown.
TEST(OnlineMatch, ALastMoveThatIsStillShownCountsNothingTwiceInTheResult) {
  Driver game;
  ASSERT_TRUE(Begin(game, "online,2"));
  OnGameResult result;
  std::string id = game.In([&] {
    for (auto& player : TheBoard().player) {
      auto& data = result.players.emplace_back();
      data._userId = player.data._userId;
      data.status = player.id == 0 ? EPlayerState::WON : EPlayerState::LOST;
      data.winIndex = player.id;
      data.kills = 3;
    }
    return ThePlayer().UserId();
  });
  game.Server().live.Push(id, ESocketCallType::FetchResult, result);
  game.Play(0.1);
  game.In([] {
    ++TheBoard().OwnSeat().kills;
    LudoController::Instance()->Fire(LudoEvent::GameOverFromServer);
  });
  ASSERT_TRUE(game.Until(IsOver));
  // The server's number has the last word: the kill added on the phone must not turn 3 into 4.
  EXPECT_EQ(game.In([] { return int(TheBoard().OwnSeat().kills); }), 3);
}

// Uses a power-up, closes the game before the roll and opens it again. The roll must have the
// promised value, and the price must be paid once.
TEST(OnlineMatch, APowerUpIsTheRollThatItShowedAlsoAfterTheGameWasClosed) {
  Driver host;
  // The phone has its own data folder but uses the servers and the loop of the host. Both drivers
  // below start from this same description, so the second finds what the first has saved, while
  // the host keeps the match alive in between.
  Start phone{.data = host.Data() + "/phone", .servers = host.ServersFile(), .loop = &host.TheLoop()};
  auto rolls = [] {
    auto ludo = LudoController::Instance();
    return ludo && ludo->Machine().Is(LudoStateType::DiceInputState) && TheBoard().IsOwnTurn();
  };
  // The place in powerupDice that belongs to the button "odd".
  constexpr int kOdd = 2;
  int promised = 0;
  Money before;
  {
    Driver game(phone);
    ComeToTheMenu(game);
    before = MoneyShown(game);
    game.In([] { MatchOrder::From("online,2")->Begin(); });
    ASSERT_TRUE(game.Until(rolls));
    game.Tap("btnPowerUp");
    game.Play(0.5);
    // Read before the tap, because the roll after the restart is compared with what was on show
    // here.
    promised = game.In([] { return TheBoard().powerupDice.at(kOdd); });
    game.Tap("odd");
    EXPECT_EQ(game.Text("txtPowerUpCount"), "2");
  }
  Driver game(phone);
  // Agrees to go on with the match that was left open when the first driver ended.
  game.Tap("btnYes");
  ASSERT_TRUE(game.Until(rolls));
  EXPECT_EQ(game.Text("txtPowerUpCount"), "2");
  // The gems are compared with those from before the match, so a second payment after the restart
  // would show here.
  EXPECT_EQ(MoneyShown(game).gems, before.gems - game.In([] { return TheConfig().forceddice.gems[0]; }));
  game.In([] { BoardController::Instance()->HolderInTurn().dice->onClick(); });
  ASSERT_TRUE(game.Until([] { return TheBoard().rolled > 0; }));
  EXPECT_EQ(game.In([] { return TheBoard().rolled; }), promised);
}

// Opens the choice between two values for one token and then does nothing until the turn runs out.
// The server plays instead, and the choice must close.
TEST(OnlineMatch, WhoeverWaitsTooLongWithAChoiceOpenIsPlayedFor) {
  auto isOpen = [] { return BoardController::Instance()->picker->IsOpen(); };
  // Does more than ask: it also taps. Two neighbouring moves with the same token mean that this
  // token can go by different values, so choosing it opens the picker. With moves of the tokens 0,
  // 1, 1 the pair is found at i = 2 and token 1 is chosen. With fewer than two moves the loop
  // doesn't run.
  auto choosesAValue = [&] {
    auto ludo = LudoController::Instance();
    bool chooses =
        ludo->Machine().Is(LudoStateType::TokenInputState) && ludo->IsRealPlayer(TheBoard().CurrTurn());
    auto moves = TheBoard().position.LegalMoves();
    for (int i = 1; chooses && i < moves.count && !isOpen(); ++i)
      if (moves[i].token == moves[i - 1].token) ludo->ChooseToken(moves[i].token);
    return isOpen();
  };
  // Now and then a whole match goes by without such a choice.
  std::optional<Driver> phone;
  // Tries up to five matches. Each emplace closes the phone before and starts a new one, so that
  // no earlier match is offered for going on.
  for (int match = 0; match < 5 && !(phone && phone->In(isOpen)); ++match) {
    phone.emplace();
    ComeToTheMenu(*phone);
    phone->In([] { MatchOrder::From("online,2")->Begin(); });
    PlayUntil(*phone, choosesAValue);
  }
  Driver& game = *phone;
  ASSERT_TRUE(game.In(isOpen));
  EXPECT_FALSE(game.In([] { return UndoHolder::Instance()->IsUndoTimerRunning(); })) << "the roll stands";
  // Set only now, for the time that counts: if the phone has to catch up with the server's counter
  // from here on, the test fails, because the move made for the player should simply follow.
  game.In(
      [] { LudoController::Instance()->Machine().onSyncCounter = [] { ADD_FAILURE() << "out of step"; }; });
  Position before = game.In([] { return TheBoard().position; });
  // Long enough for the turn to run out and for the server to play. Then isBot tells that the
  // player is played for, and the position must have changed.
  game.Play(28);
  game.In([&] {
    EXPECT_FALSE(isOpen());
    EXPECT_TRUE(TheBoard().player[0].data.isBot);
    EXPECT_NE(TheBoard().position, before);
  });
}

// The part of the turn that is left.
float OwnClock() {
  // Read from the picture on the own seat, so the tests see what the player sees and not what the
  // server reckons.
  auto& seat = BoardController::Instance()->HolderOf(TheBoard().SelfId).Object();
  return seat.FindBelow("timerFill")->Get<Image>()->FillAmount();
}

// Nobody touches the phone until the server plays for it. The button to end that is offered while
// others play but not in the own turn.
TEST(OnlineMatch, AutoPlayIsSwitchedOffWhileOthersPlayAndGivesTheOwnTurnItsWholeTime) {
  Driver game;
  ComeToTheMenu(game);
  game.In([] { MatchOrder::From("online,2")->Begin(); });
  auto isPlayedFor = [] { return TheBoard().player[0].data.isBot; };
  auto isOwnTurn = [] {
    auto ludo = LudoController::Instance();
    return ludo->Machine().Is(LudoStateType::DiceInputState) && TheBoard().IsOwnTurn();
  };
  ASSERT_TRUE(
      game.Until([] { return LudoController::Instance() && LudoController::Instance()->gameStarted; }));
  ASSERT_TRUE(game.Until(isPlayedFor));
  ASSERT_TRUE(game.Until([] { return !TheBoard().IsOwnTurn(); }));
  game.Play(0.1);
  EXPECT_TRUE(game.Shows("btnDisableAutoBot"));
  ASSERT_TRUE(game.Until(isOwnTurn));
  game.Play(0.3);
  EXPECT_FALSE(game.Shows("btnDisableAutoBot"));
  // The answer to a tap can come when the turn has changed.
  float before = game.In(OwnClock);
  // Asked for directly, since the button is hidden in the own turn, as was just checked.
  game.In([] { MatchRequests::Instance()->AutoDisable(); });
  ASSERT_TRUE(game.Until([&] { return !isPlayedFor(); }));
  EXPECT_TRUE(game.In(isOwnTurn));
  // The turn starts afresh for the player: if the clock stood at 0.6, it must be above 0.6 now,
  // although time has passed.
  EXPECT_GT(game.In(OwnClock), before);
}

// As with a lost answer to an undo, the phone must learn of the change in another way.
TEST(OnlineMatch, AutoPlayIsOffAlthoughTheAnswerGotLost) {
  FarServer far;
  Driver game(far.phone);
  ASSERT_TRUE(Begin(game, "online,2"));
  auto isPlayedFor = [] { return TheBoard().player[0].data.isBot; };
  ASSERT_TRUE(game.Until(isPlayedFor));
  // The button is tapped while others play because it isn't shown in the own turn.
  ASSERT_TRUE(game.Until([] { return !TheBoard().IsOwnTurn(); }));
  far.middleman.isMute = true;
  game.Tap("btnDisableAutoBot");
  game.Play(0.1);
  far.middleman.isMute = false;
  game.Play(8);
  EXPECT_FALSE(game.In(isPlayedFor));
}

// The player leaves while the phone is offline. Once the connection is back, the old match must
// not be offered again, and a new one must begin.
TEST(OnlineMatch, WhoeverLeavesOneWithoutAConnectionIsFreeForTheNextWhenThatIsBack) {
  Driver game;
  ASSERT_TRUE(Begin(game, "online,2"));
  game.In([] { InternetReachability::Instance()->TurnOffNet = true; });
  game.Tap("btnExit");
  game.Tap("btnLeave");
  ASSERT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
  game.In([] { InternetReachability::Instance()->TurnOffNet = false; });
  // Gives the question whether to go on enough time to appear, if it were still asked.
  game.Play(5);
  EXPECT_FALSE(game.Shows("ResumeGameScreen(Clone)"));
  game.In([] { MatchOrder::From("online,2")->Begin(); });
  EXPECT_TRUE(
      game.Until([] { return LudoController::Instance() && LudoController::Instance()->gameStarted; }));
}

TEST(OnlineMatch, BotsTalkAtTheirMoments) {
  Driver game;
  ComeToTheMenu(game);
  std::vector<InGameChatResponse> said;
  game.In([&] {
    // The configuration is const for the game. Here every probability is raised to 100, so that
    // chance doesn't decide whether a message comes.
    auto& data = const_cast<GameConfig&>(TheConfig()).botInteractionData;
    for (auto& bundle : data.allMessageBundles) bundle.probability = 100;
    // Listens before the match is ordered, or the greeting could be missed.
    OnlineEventReceiver::Instance()->onChat += HandlerOf<const InGameChatResponse&>(
        OnlineEventReceiver::Instance().get(), [&](const InGameChatResponse& chat) { said.push_back(chat); });
    MatchOrder::From("online,2")->Begin();
  });
  ASSERT_TRUE(game.Until([&] { return said.size() == 1; }));
  EXPECT_TRUE(said[0].sendAll) << "it greets everybody";
  game.In([] {
    Player &own = TheBoard().player[0], &bot = TheBoard().player[1];
    auto talk = BotInteraction::Instance();
    // The first of these two is in the name of the player and must not be sent. Only the second
    // may arrive; otherwise said[1] would have the player as its sender.
    talk->SendMessageType(own, EBotInteractionMessageType::Die, bot.data._userId);
    talk->SendMessageType(bot, EBotInteractionMessageType::Die, own.data._userId);
  });
  ASSERT_TRUE(game.Until([&] { return said.size() == 2; }));
  game.In([&] {
    EXPECT_EQ(said[1].sender, TheBoard().player[1].data._userId) << "people speak for themselves";
    EXPECT_EQ(said[1].receiverId, TheBoard().player[0].data._userId);
  });
}

// Two phones share one server and one table. Their boards are compared now and then on the way,
// and their results at the end.
TEST(OnlineMatch, TwoPhonesPlayEachOtherAndSeeTheSameBoard) {
  Driver one, other({.servers = one.ServersFile(), .loop = &one.TheLoop()});
  ComeToTheMenu(one);
  ComeToTheMenu(other);
  for (Driver* game : {&one, &other}) game->In([] { MatchOrder::From("online,2")->Begin(); });
  auto started = [] { return LudoController::Instance() && LudoController::Instance()->gameStarted; };
  // Asks the condition on each phone in turn, since each has its own board and controller. The
  // second phone isn't asked if the first says no.
  auto both = [&](const std::function<bool()>& condition) {
    return one.In([&] { return condition(); }) && other.In([&] { return condition(); });
  };
  // The phones take turns in slices of 0.2 seconds, because neither moves on while the other
  // plays. The limit ends the test should the match never end.
  for (int i = 0; i < 20000 && !both(IsOver); ++i) {
    PlayUntil(one, IsOver, 0.2);
    PlayUntil(other, IsOver, 0.2);
    // Compared only when both phones wait for a roll. In the middle of a move one of them may
    // rightly be ahead of the other.
    if (i % 500 == 0 && both(started) &&
        both([] { return LudoController::Instance()->Machine().Is(LudoStateType::DiceInputState); }))
      ExpectSamePosition(one, other);
  }
  ASSERT_TRUE(both(IsOver));
  ExpectSameResult(one, other);
  // Of two players exactly one has won, so the two answers must differ.
  EXPECT_NE(one.In([] { return TheBoard().HasWon(TheBoard().SelfId); }),
            other.In([] { return TheBoard().HasWon(TheBoard().SelfId); }));
}

// The connection is off long enough for the button to try again to appear. When it returns, the
// screen must go away without a tap, and the match must still be playable to its end.
TEST(OnlineMatch, ALostConnectionIsShownUntilItReturns) {
  Driver game;
  ASSERT_TRUE(Begin(game, "online,2"));
  game.In([] { InternetReachability::Instance()->TurnOffNet = true; });
  EXPECT_TRUE(game.Until([&] { return game.Shows("tryBtn"); })) << "after a while the player may choose";
  game.In([] { InternetReachability::Instance()->TurnOffNet = false; });
  EXPECT_TRUE(game.Until([&] { return !game.Shows("NoInternetUiScreen"); }));
  EXPECT_TRUE(PlayUntil(game, IsOver));
}

// Closes the socket and then reports the loss by hand, so the game learns of it at once and not at
// some later check. Does nothing where there is no socket.
void BreakTheLine() {
  auto socket = CSocketHandler::Instance()->socketObj;
  if (!socket) return;
  socket->Disconnect();
  socket->onDisconnect("the line broke");
}

// The player leaves in the short time between the break and the moment when the game notices it.
TEST(OnlineMatch, WhoeverLeavesJustAsTheLineBreaksComesHome) {
  Driver game;
  ASSERT_TRUE(Begin(game, "online,2"));
  game.In([] {
    // The order matters: the socket is closed first so that the leaving can't be sent, and the
    // game is told about the break only after the player has left.
    CSocketHandler::Instance()->socketObj->Disconnect();
    LudoController::Instance()->BackClicked();  // the server never hears of it
    BreakTheLine();
  });
  EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
}

bool CanRoll() {
  return BoardController::Instance()->HolderInTurn().dice->IsTouchable();
}

// The server waits no longer for whoever had a bad connection.
TEST(OnlineMatch, TheTurnsClockRunsOnWhenTheConnectionIsBack) {
  Driver game;
  ComeToTheMenu(game);
  game.In([] { MatchOrder::From("online,2")->Begin(); });
  ASSERT_TRUE(game.Until([] { return LudoController::Instance()->gameStarted && CanRoll(); }));
  // Uses up part of the turn, so that a clock which started anew after the break would stand
  // higher than before and be noticed.
  game.Play(10);
  float before = game.In(OwnClock);
  game.In(BreakTheLine);
  game.Play(4);
  EXPECT_TRUE(game.In(CanRoll));
  EXPECT_LT(game.In(OwnClock), before);
}

// The game is closed in the player's own turn and opened again. The clock shown must agree with
// the server's, which has run on meanwhile.
TEST(OnlineMatch, WhoComesBackInTheirOwnTurnSeesHowLongItStillLasts) {
  Driver host;
  Start phone{.data = host.Data() + "/phone", .servers = host.ServersFile(), .loop = &host.TheLoop()};
  {
    Driver game(phone);
    ASSERT_TRUE(Begin(game, "online,2"));
    ASSERT_TRUE(game.Until(CanRoll));
    game.Play(5);
  }
  Driver game(phone);
  game.Tap("btnYes");
  auto isPlayedFor = [] { return TheBoard().player[0].data.isBot; };
  // Waits until the phone shows that the time is up. At this moment the server must not yet have
  // taken over, but one second later it must have, so the two clocks are less than about a second
  // apart.
  ASSERT_TRUE(game.Until([] { return CanRoll() && OwnClock() < 0.01f; }));
  EXPECT_FALSE(game.In(isPlayedFor));
  game.Play(1);
  EXPECT_TRUE(game.In(isPlayedFor));
}

// What is tapped just before the time is up reaches the server late, because the line holds it
// back for 0.9 seconds. Both the roll and the undo must count all the same.
TEST(OnlineMatch, ATapAtTheLastMomentCountsAlsoOverASlowLine) {
  FarServer far;
  far.middleman.delay = 0.9;
  Driver game(far.phone);
  ASSERT_TRUE(Begin(game, "online,2"));
  ASSERT_TRUE(game.Until([] { return CanRoll() && OwnClock() < 0.01f; }));
  game.In([] { BoardController::Instance()->HolderInTurn().dice->onClick(); });
  auto undoLeft = [] { return OfPlayer<UndoState>().undoInitData.undoRemaining; };
  int before = game.In(undoLeft);
  ASSERT_TRUE(game.Until([&] {
    // The same once more for the undo: less than a twentieth of its ring is left when it is
    // tapped.
    return UndoHolder::Instance()->IsUndoTimerRunning() &&
           game.Find("imgTimmer")->Get<Image>()->FillAmount() < 0.05f;
  }));
  game.Tap("btUndo");
  game.Play(3);
  EXPECT_EQ(game.In(undoLeft), before - 1);
  // The late roll must not have led the server to play for the player.
  EXPECT_FALSE(game.In([] { return TheBoard().player[0].data.isBot; }));
}

TEST(OnlineMatch, TheDieLiesStillOnceASixWasTakenBackAndTheTurnHasPassed) {
  Driver game;
  ASSERT_TRUE(Begin(game, "online,2"));
  // Both at once happens after a six: the player may roll again while the six can still be taken
  // back.
  ASSERT_TRUE(PlayUntil(game, [] { return CanRoll() && UndoHolder::Instance()->IsUndoTimerRunning(); }));
  game.Tap("btUndo");
  game.Play(2);
  ASSERT_TRUE(PlayUntil(game, [] { return !TheBoard().IsOwnTurn(); }));
  game.Play(0.7);
  auto& die = *game.In([] { return BoardController::Instance()->HolderOf(TheBoard().SelfId).dice; });
  // At rest the face has its plain size. Any other scale would mean that the die still calls for a
  // tap although the turn has passed.
  EXPECT_EQ(die.Object().FindBelow("face")->Scale().x, 1);
}

TEST(OnlineMatch, TheTurnsClockCountsWhatPassesWhileThePhoneSleeps) {
  Driver host, game({.servers = host.ServersFile(), .loop = &host.TheLoop()});
  ComeToTheMenu(game);
  game.In([] { MatchOrder::From("online,2")->Begin(); });
  ASSERT_TRUE(game.Until([] { return LudoController::Instance()->gameStarted && CanRoll(); }));
  float before = game.In(OwnClock);
  // Only the host plays, so 8 seconds pass for the server and the shared loop while the phone does
  // nothing, as if it slept. The short Play after it lets the phone wake and draw its clock.
  host.Play(8);
  game.Play(0.2);
  EXPECT_TRUE(game.In(CanRoll));
  // The clock must take in the time slept: from 0.95 it has to fall below 0.65, which the 0.2
  // seconds awake could not explain.
  EXPECT_LT(game.In(OwnClock), before - 0.3f);
}

bool CanChoose() {
  auto ludo = LudoController::Instance();
  return ludo->Machine().Is(LudoStateType::TokenInputState) && ludo->IsRealPlayer(TheBoard().CurrTurn());
}

// Those at one table play until the match is over for all of them.
bool PlayTogether(const std::vector<Driver*>& phones) {
  auto isOver = [](Driver* phone) {
    return phone->In([] { return LudoController::Instance() && IsOver(); });
  };
  // Each phone gets 0.2 seconds in turn, and those that are done are left alone. The answer is
  // false if the match isn't over after 20000 rounds, so callers assert it.
  for (int i = 0; i < 20000; ++i) {
    if (std::ranges::all_of(phones, isOver)) return true;
    for (Driver* phone : phones)
      if (!isOver(phone)) PlayUntil(*phone, IsOver, 0.2);
  }
  return false;
}

// Asks the server's own record, since the coins shown on a phone can differ from it for a while.
// The first driver must be the one that runs the server, and the player must already be known
// there.
int64_t CoinsAtServer(Driver& server, Driver& phone) {
  std::string id = phone.In([] { return ThePlayer().UserId(); });
  return server.Server().players.Find(id)->profile.coins;
}

// Breaks the line twelve times, six times right after a roll and six times right after a move, on
// whichever phone is in turn. The match must still end alike for both.
TEST(OnlineMatch, SurvivesLostConnectionsInTheMiddleOfARollAndOfAMove) {
  Driver one, other({.servers = one.ServersFile(), .loop = &one.TheLoop()});
  for (Driver* game : {&one, &other}) ComeToTheMenu(*game);
  int64_t coins = CoinsAtServer(one, one);
  for (Driver* game : {&one, &other}) game->In([] { MatchOrder::From("online,2")->Begin(); });
  // Both phones have their share of the time; true once one of them comes to that.
  auto comesTo = [&](const std::function<bool()>& condition) -> Driver* {
    // Goes back and forth between the phones in slices of 0.1 seconds and gives up with nullptr
    // after 3000 rounds.
    for (int i = 0; i < 3000; ++i)
      for (Driver* game : {&one, &other})
        if (PlayUntil(*game, condition, 0.1)) return game;
    return nullptr;
  };
  for (int i = 0; i < 6; ++i) {
    // The roll arrives at the server; its answer doesn't come back.
    Driver* game = comesTo(CanRoll);
    ASSERT_TRUE(game);
    // Tap and break are in one step, so the answer has no time to come in before the line is gone.
    // The same goes for the move below.
    game->In([] {
      BoardController::Instance()->HolderInTurn().dice->onClick();
      BreakTheLine();
    });
    game = comesTo(CanChoose);
    ASSERT_TRUE(game);
    game->In([] {
      LudoController::Instance()->ChooseToken(TheBoard().position.LegalMoves()[0].token);
      BreakTheLine();
    });
  }
  ASSERT_TRUE(PlayTogether({&one, &other}));
  ExpectSameResult(one, other);
  // Exactly one bet is gone from the server's record, for the winner as well: 1000 coins become
  // 900. The start was read from one phone only, as both players are new and begin with the same.
  for (Driver* game : {&one, &other}) EXPECT_EQ(CoinsAtServer(one, *game), coins - 100);
}

// Plays until the player has the choice between two tokens, and answers which.
std::pair<int, int> ComeToAChoice(Driver& game) {
  int first = 0, other = 0;
  EXPECT_TRUE(PlayUntil(game, [&] {
    auto moves = TheBoard().position.LegalMoves();
    // More than one value held is refused, because then a token might first ask which value it
    // should go by, and choosing it would not be a move yet.
    if (!CanChoose() || moves.IsEmpty() || TheBoard().position.held.count > 1) return false;
    // The first and the last move are enough to tell: moves of the tokens 0, 1 and 3 give 0 and 3,
    // while moves of a single token give the same one twice and the search goes on.
    first = moves[0].token;
    other = moves[moves.count - 1].token;
    return first != other;
  }));
  return {first, other};
}

// The player chooses one token, is set back by an older account of the match, and chooses another.
// The answer to the first choice must not pass for one to the second.
TEST(OnlineMatch, AnAnswerToAMoveIsNotTakenForThatToAnother) {
  constexpr double kDelay = 0.5;
  FarServer far;
  Driver game(far.phone);
  ComeToTheMenu(game);
  game.In([] { MatchOrder::From("online,4")->Begin(); });
  auto [first, other] = ComeToAChoice(game);
  auto tokens = [] { return TheBoard().OwnSeat().tokens; };
  auto before = game.In(tokens);
  // How the match stands is told as it was before the first of them.
  far.middleman.delay = kDelay;
  game.In([] { OnlineGenericEventReceiver::Instance()->DoGameSync(); });
  game.Play(3 * kDelay);
  game.In([&] { LudoController::Instance()->ChooseToken(first); });
  // The first choice is on its way, so no other may be made until the older account arrives and
  // opens the choice again.
  ASSERT_FALSE(game.In(CanChoose));
  ASSERT_TRUE(game.Until(CanChoose));
  game.In([&] { LudoController::Instance()->ChooseToken(other); });
  // Time enough for an answer to the first choice to come in. Taken for the answer to the second,
  // it would move a token, so the own tokens must still stand as before.
  game.Play(kDelay + 0.1);
  EXPECT_EQ(game.In(tokens), before);
}

// The phone has sent its choice over a slow line, but the server has already played another token
// in its place. The server's move is the one that must be shown.
TEST(OnlineMatch, WhatTheServerHasPlayedForAPlayerIsSeenAlthoughTheyHaveChosenSomethingElse) {
  FarServer far;
  Driver game(far.phone);
  ASSERT_TRUE(Begin(game, "online,4"));
  auto [first, other] = ComeToAChoice(game);
  far.middleman.delay = 0.5;
  OnUserAction action;
  // The move is made up as the server would tell it: seat 0 moves the other token, by the value
  // that the phone has just chosen.
  action.u1 = action.u2 = 0;
  action.t = other;
  std::string id = game.In([&, chosen = first] {
    LudoController::Instance()->ChooseToken(chosen);
    action.dv = TheBoard().chosen.value;
    // One more than the last counter, so that the phone takes this message for the next one in
    // order.
    action.tc = LudoController::Instance()->Machine().LastCounter() + 1;
    return ThePlayer().UserId();
  });
  // The phone first hears that the server plays for it and then what was played. Both arrive while
  // its own choice is still held up by the delay.
  far.server.live.Push(id, ESocketCallType::AutoEnable, OnServerAutoTurn{0});
  far.server.live.Push(id, ESocketCallType::UserAction, action);
  game.Play(0.7);
  EXPECT_EQ(game.In([] { return TheBoard().played.moved.token; }), other);
}

TEST(OnlineMatch, GoesOnWhenTheServerComesBack) {
  Driver game;
  ComeToTheMenu(game);
  int64_t coins = CoinsAtServer(game, game);
  game.In([] { MatchOrder::From("online,4")->Begin(); });
  ASSERT_TRUE(game.Until([] { return LudoController::Instance()->gameStarted; }));
  // The server is away for 0, 4 and 8 seconds, each time after up to 25 seconds of play.
  for (int i = 0; i < 3; ++i) {
    PlayUntil(game, IsOver, 25);
    game.StopServer();
    game.Play(4 * i);
    game.StartServer();
  }
  ASSERT_TRUE(PlayTogether({&game}));
  // A server that started again must neither take the bet anew nor give it back while the match
  // can go on.
  EXPECT_EQ(CoinsAtServer(game, game), coins - 100);
}

TEST(OnlineMatch, GivesTheBetBackWhereItCantGoOn) {
  Driver game;
  ComeToTheMenu(game);
  std::string id = game.In([] { return ThePlayer().UserId(); });
  Money before = MoneyAt(game.Server(), id);
  game.In([] { MatchOrder::From("online,2")->Begin(); });
  ASSERT_TRUE(
      game.Until([] { return LudoController::Instance() && LudoController::Instance()->gameStarted; }));
  // Makes sure that the bet was really taken, or the same sum at the end would prove nothing.
  EXPECT_LT(MoneyAt(game.Server(), id).coins, before.coins);
  // As after an update that has changed the rules: what was played is no longer allowed.
  game.Server().database.Change("UPDATE inputs SET inputs = inputs || ' 1 1 1 1'", {});
  // The restarted server goes by what the database holds. The stored inputs no longer make up a
  // match that can be played, so it has to be given up and the players sent home.
  game.StopServer();
  game.StartServer();
  EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
  game.Play(3);
  // Server and phone must both be back at the sum from before the match.
  EXPECT_EQ(MoneyAt(game.Server(), id), before);
  EXPECT_EQ(MoneyShown(game), before);
}

// Two matches between the same phones. In the first, one player leaves and the other wins by
// waiting; in the second, one plays while the other never touches the phone.
TEST(OnlineMatch, WhoLeavesLosesAndWhoNeverAnswersDoesntHoldUpTheOthers) {
  Driver one, other({.servers = one.ServersFile(), .loop = &one.TheLoop()});
  for (Driver* game : {&one, &other}) ComeToTheMenu(*game);
  // Both orders go out before either phone is waited for, so that the two can meet at one table.
  auto begin = [&] {
    for (Driver* game : {&one, &other}) game->In([] { MatchOrder::From("online,2,quick")->Begin(); });
    auto started = [] { return LudoController::Instance() && LudoController::Instance()->gameStarted; };
    ASSERT_TRUE(one.Until(started));
    ASSERT_TRUE(other.Until(started));
  };
  begin();
  one.Tap("btnExit");
  one.Tap("btnLeave");
  ASSERT_TRUE(one.Until([&] { return one.Shows("MainMenuScreen"); }));
  EXPECT_TRUE(one.In([] { return Of<Device>().Protected().GetBool("PlayerSeenResult"); }))
      << "or the game asks for the result of a match that was left";
  ASSERT_TRUE(other.Until(IsOver));
  EXPECT_TRUE(other.In([] { return TheBoard().HasWon(TheBoard().SelfId); }));
  // Lets the result settle before going on. The lobby is the place from which this phone orders
  // the second match.
  other.Play(3);
  other.Tap("btnNextGame");
  ASSERT_TRUE(other.Until([&] { return other.Shows("OnlineMultiplayerLobbyScreen"); }));
  one.Play(1);

  // The other phone only gets time and no taps, so its turns have to run out or be played by the
  // server. The match must still reach its end on both.
  begin();
  // Nobody touches the other phone.
  while (!PlayUntil(one, IsOver, 0.2)) other.Play(0.2);
  ASSERT_TRUE(other.Until(IsOver));
  ExpectSameResult(one, other);
}

TEST(OnlineMatch, TheNextOneRollsAlthoughSomebodyMovesAndLeavesAtOnce) {
  Driver one, other({.servers = one.ServersFile(), .loop = &one.TheLoop()});
  for (Driver* game : {&one, &other}) ComeToTheMenu(*game);
  for (Driver* game : {&one, &other}) game->In([] { MatchOrder::From("online,4,quick")->Begin(); });
  // From the orders until the last line only the first phone is given time. The roll, the move and
  // the leaving therefore wait for the other phone together.
  ASSERT_TRUE(one.Until([] { return LudoController::Instance()->gameStarted && CanRoll(); }));
  // After a short way the turn has passed before the others have seen the roll.
  one.Tap("btnPowerUp");
  one.Play(0.5);
  one.Tap("low");
  ASSERT_TRUE(one.Until(CanRoll));
  one.In([] { BoardController::Instance()->HolderInTurn().dice->onClick(); });
  ASSERT_TRUE(one.Until(CanChoose));
  one.In([] {
    // Move and leaving go out in one step, with nothing in between that would give the others time
    // to catch up.
    LudoController::Instance()->ChooseToken(0);
    LudoController::Instance()->BackClicked();
  });
  EXPECT_TRUE(other.Until(CanRoll));
}

// Sets the board by hand so that seat 1 kills a token of seat 2, whose player leaves at the same
// moment. The right to roll again must not get lost with them.
TEST(OnlineMatch, WhoeverKillsATokenRollsAgainAlthoughItsPlayerLeavesAtOnce) {
  using namespace Track;
  constexpr int kFrom = 15, kValue = 3;
  Driver game;
  ComeToTheMenu(game);
  game.In([] { MatchOrder::From("online,4")->Begin(); });
  ASSERT_TRUE(game.Until([] { return LudoController::Instance()->gameStarted && CanRoll(); }));
  // The server waits for the player meanwhile.
  std::string id = game.In([] {
    Position& position = TheBoard().position;
    auto cellOf = [&](size_t seat, int index) { return CellOf(position.seats[seat].color, index); };
    // Each seat counts its steps from its own start, so one cell has different numbers for
    // different seats. This looks for the number by which seat 2 calls the cell that seat 1
    // reaches with 15 + 3 = 18.
    int8_t victim = 0;
    while (cellOf(2, victim) != cellOf(1, kFrom + kValue)) ++victim;
    position.turn = 1;
    position.seats[1].tokens[0] = kFrom;
    position.seats[2].tokens[0] = victim;
    return ThePlayer().UserId();
  });
  OnRollDice roll;
  // The counters 1 for the roll and 2 for the move follow each other, so that the phone takes both
  // as the next messages in order.
  roll.u1 = roll.tc = 1;
  roll.dv = kValue;
  OnUserAction move;
  move.u1 = move.u2 = 1;
  move.dv = kValue;
  move.tc = 2;
  OnGameLeave leave;
  leave.players.resize(4);
  leave.players[2].status = EPlayerState::LEFT;
  auto& live = game.Server().live;
  // All three are pushed without any time in between, so the leaving is already known while the
  // kill is still being shown.
  live.Push(id, ESocketCallType::RollDice, roll);
  live.Push(id, ESocketCallType::UserAction, move);
  live.Push(id, ESocketCallType::PlayerLeft, leave);
  game.Play(6);
  game.In([] {
    EXPECT_EQ(TheBoard().position.seats[1].kills, 1);
    EXPECT_EQ(TheBoard().position.seats[2].status, EPlayerState::LEFT);
    EXPECT_TRUE(LudoController::Instance()->Machine().Is(LudoStateType::DiceInputState));
  });
}

// One player leaves while the other can't hear of it, and the answer to the first question about
// it is swallowed as well. The phone must ask again by itself.
TEST(OnlineMatch, AMissedEndIsSeenAlthoughTheFirstAnswerAboutItGetsLost) {
  FarServer far;
  // Only the first phone goes through the middleman. The other has the server's own addresses, so
  // its leaving arrives even while the middleman is mute.
  Driver one(far.phone), other({.servers = GameServer::ServersFile(far.data + "/server"), .loop = &far.loop});
  for (Driver* game : {&one, &other}) ComeToTheMenu(*game);
  for (Driver* game : {&one, &other}) game->In([] { MatchOrder::From("online,2,quick")->Begin(); });
  for (Driver* game : {&one, &other})
    ASSERT_TRUE(game->Until([] { return LudoController::Instance()->gameStarted; }));
  far.middleman.isMute = true;
  other.Tap("btnExit");
  other.Tap("btnLeave");
  one.In([] { OnlineGenericEventReceiver::Instance()->DoGameSync(); });
  one.Play(1);
  far.middleman.isMute = false;
  EXPECT_TRUE(one.Until(IsOver));
}

TEST(OnlineMatch, TheSearchShowsWhoComesAndCanBeGivenUp) {
  Driver game;
  ComeToTheMenu(game);
  auto coins = [&] { return game.In([] { return ThePlayer().coins; }); };
  int64_t before = coins(), atServer = CoinsAtServer(game, game);
  game.In([] { MatchOrder::From("online,4")->Begin(); });
  ASSERT_TRUE(game.Until([&] { return game.Shows("IngameOnlineSearchingScreen"); }));
  // The phone takes the bet off as soon as the search begins, before the table is full.
  EXPECT_EQ(coins(), before - 100);
  // The player isn't counted among those who joined, so a table for four is full at 3.
  ASSERT_TRUE(game.Until([] { return TheMatch().playerJoined.size() == 3; }));
  game.Back();
  EXPECT_TRUE(game.Shows("IngameOnlineSearchingScreen")) << "the back key doesn't leave it";
  game.Tap("btnBack");
  ASSERT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
  // Waits long enough that a match which began all the same, or a bet taken late, would show in
  // the coins.
  game.Play(10);
  EXPECT_EQ(coins(), before);
  EXPECT_EQ(CoinsAtServer(game, game), atServer);
}

// The phone's question about its table stays without an answer for 9 seconds. In the next 9 it
// must ask again and get into the match.
TEST(OnlineMatch, WhoseQuestionDuringTheSearchIsntAnsweredAsksAgainAndPlays) {
  FarServer far;
  Driver game(far.phone);
  ComeToTheMenu(game);
  game.In([] { MatchOrder::From("online,2")->Begin(); });
  ASSERT_TRUE(game.Until([&] { return game.Shows("IngameOnlineSearchingScreen"); }));
  far.middleman.isMute = true;
  // Reports a returned connection although none was lost, only to make the phone ask.
  game.In([] { InternetReachability::Instance()->onChange(true); });  // how does the table stand?
  game.Play(9);
  far.middleman.isMute = false;
  game.Play(9);
  EXPECT_TRUE(game.In([] { return LudoController::Instance() && LudoController::Instance()->gameStarted; }));
}

TEST(OnlineMatch, NothingCoversTheBoardOfAMatchThatBeginsDuringABadConnection) {
  Driver game;
  ComeToTheMenu(game);
  game.In([] { MatchOrder::From("online,4")->Begin(); });
  ASSERT_TRUE(game.Until([&] { return game.Shows("IngameOnlineSearchingScreen"); }));
  game.In([] { InternetReachability::Instance()->TurnOffNet = true; });
  auto isTold = [&] { return game.Shows("NoInternetPopup(Clone)"); };
  // The popup must have been there first, or its absence at the end would prove nothing. The
  // connection stays off until then, so it is the opening board that has to remove it.
  ASSERT_TRUE(game.Until(isTold));
  ASSERT_TRUE(game.Until([] { return LudoController::Instance()->gameStarted; }));
  EXPECT_FALSE(isTold());
}

// Loses the connection twice: right after the order, and a second into the search. Both times the
// match must come although the player does nothing for it.
TEST(OnlineMatch, WhoLosesTheConnectionDuringTheSearchStillGetsTheMatch) {
  auto started = [] { return LudoController::Instance() && LudoController::Instance()->gameStarted; };
  Driver game;
  ComeToTheMenu(game);
  // The answer to the wish for a table gets lost.
  game.In([] {
    MatchOrder::From("online,4")->Begin();
    BreakTheLine();
  });
  ASSERT_TRUE(game.Until(started));
  game.Tap("btnExit");
  game.Tap("btnLeave");
  ASSERT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));

  game.Play(2);
  game.In([] { MatchOrder::From("online,4")->Begin(); });
  ASSERT_TRUE(game.Until([&] { return game.Shows("IngameOnlineSearchingScreen"); }));
  game.Play(1);
  game.In([] { BreakTheLine(); });
  // Here the phone first falls back to the menu. The match must then open from there by itself.
  ASSERT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
  ASSERT_TRUE(game.Until(started));
  EXPECT_TRUE(PlayUntil(game, IsOver));
}

TEST(OnlineMatch, WhosePhoneSleptWhileItBeganCanGiveSomethingAllTheSame) {
  Driver host, game({.servers = host.ServersFile(), .loop = &host.TheLoop()});
  ComeToTheMenu(game);
  game.In([] { MatchOrder::From("online,2")->Begin(); });
  // The server alone goes on for 15 seconds, so the match begins while the phone sleeps and has to
  // be caught up with afterwards.
  host.Play(15);
  ASSERT_TRUE(
      game.Until([] { return LudoController::Instance() && LudoController::Instance()->gameStarted; }));
  game.Tap("btnGift");
}

// Any error in the log fails the test, which brings the window to the front over and over while
// the match opens.
TEST(OnlineMatch, OpensAlsoWhileThePlayerComesBackFromAnotherWindow) {
  Log::Listener faults([](Log::Level level, const std::string& line) {
    if (level == Log::Level::Error) ADD_FAILURE() << line;
  });
  Driver game;
  ComeToTheMenu(game);
  game.In([] { MatchOrder::From("online,2")->Begin(); });
  // A condition with an effect: each time it is asked, it reports the focus again, so that this
  // falls into every stage of the opening.
  auto comesBack = [] {
    Of<Stage>().Focus(true);
    return LudoController::Instance() && LudoController::Instance()->gameStarted;
  };
  EXPECT_TRUE(game.Until(comesBack));
}

TEST(OnlineMatch, OrderedWithTheVeryFirstStartItBeginsWithoutTheStory) {
  Driver game;
  // A single frame at 30 in a second. The order therefore comes long before the menu, and with
  // BeginOnline instead of Begin.
  game.Play(1 / 30.);  // the services wake
  game.In([] { MatchOrder::From("online,2")->BeginOnline(); });
  EXPECT_TRUE(
      game.Until([] { return LudoController::Instance() && LudoController::Instance()->gameStarted; }));
}

TEST(OnlineMatch, OrderedWithTheStartItWaitsUntilThePlayersCoinsAreKnown) {
  FarServer far;
  // Only the answer about the player is held up and everything else passes, so the order is there
  // for 4 seconds while the coins are still unknown.
  far.middleman.only = NetworkConstant::getUser;
  far.middleman.harm = Middleman::Harm::Late;
  Driver game(far.phone);
  game.Play(1 / 30.);  // the services wake
  game.In([] { MatchOrder::From("online,2")->BeginOnline(); });
  game.Play(4);
  far.middleman.harm = Middleman::Harm::None;
  EXPECT_TRUE(
      game.Until([] { return LudoController::Instance() && LudoController::Instance()->gameStarted; }));
}

TEST(OnlineMatch, GoesOnAfterTheGameWasClosed) {
  Driver host;
  Start phone{.data = host.Data() + "/phone", .servers = host.ServersFile(), .loop = &host.TheLoop()};
  int64_t coins = 0;
  auto started = [] { return LudoController::Instance() && LudoController::Instance()->gameStarted; };
  // The same phone is started three times: it plays two stretches of up to 30 seconds, each cut
  // off by closing the game, and then the rest.
  for (int time = 0; time < 3; ++time) {
    Driver game(phone);
    if (time == 0) {
      ComeToTheMenu(game);
      coins = CoinsAtServer(host, game);
      game.In([] { MatchOrder::From("online,4")->Begin(); });
    } else {
      game.Tap("btnYes");
    }
    ASSERT_TRUE(game.Until(started)) << time;
    EXPECT_EQ(game.In([] { return TheBoard().player.size(); }), 4u);
    // The match must still be running after the first two stretches and be over after the third,
    // so the answer is compared with time == 2.
    EXPECT_EQ(PlayUntil(game, IsOver, time < 2 ? 30 : 3600), time == 2);
    // Checked after each start, as coming back must not cost another bet.
    EXPECT_EQ(CoinsAtServer(host, game), coins - 100);
  }
  Driver game(phone);
  game.Play(5);
  EXPECT_TRUE(game.Shows("MainMenuScreen")) << "that match is over";
}

// A match is begun at the server without this phone opening it, and is joined later. A roll that
// is already part of how the match stands must not count again.
TEST(OnlineMatch, WhoComesToOneThatBeganElsewhereSeesNothingTwice) {
  FarServer far;
  Driver game(far.phone);
  ComeToTheMenu(game);
  std::string id = game.In([] {
    auto order = *MatchOrder::From("online,2");
    // The request is sent by hand here, so the lobby has to be filled in first, as Table() is
    // built from the order.
    order.lobby = TheConfig().classicLobbies->PUBLIC.CLASSIC->at(0);
    SocketController::Emit(ESocketCallType::TableInit, order.Table(), {});
    // A match against the computer keeps the phone busy while the online one goes on without it.
    MatchOrder::From("computer,2")->Begin();
    return ThePlayer().UserId();
  });
  game.Play(12);
  game.In([] { LudoController::Instance()->BackClicked(); });
  // Holds back the answer how the match stands, so that the roll pushed below can overtake it.
  far.middleman.delay = 0.5;
  game.Tap("btnYes");
  ASSERT_TRUE(game.Until([] { return LudoController::Instance()->IsWaiting(); }));
  // Comes before the answer how the match stands, which knows of it.
  OnRollDice roll;
  roll.u1 = roll.tc = 1;
  roll.dv = 3;
  far.server.live.Push(id, ESocketCallType::RollDice, roll);
  ASSERT_TRUE(game.Until([] { return LudoController::Instance()->gameStarted; }));
  game.Play(0.2);
  // Waiting for a roll is right. Had the old roll been played on top of the position that includes
  // it, the phone would be out of step with the server.
  EXPECT_TRUE(
      game.In([] { return LudoController::Instance()->Machine().Is(LudoStateType::DiceInputState); }));
}

TEST(OnlineMatch, WhatWasStillMeantForTheBoardNeitherAsksForARematchNorLeavesTheResult) {
  Driver game;
  ASSERT_TRUE(Begin(game, "online,2,quick"));
  // The place of the die is noted while the board is open, because the taps after the end go to
  // this spot on the result screen.
  Vec2 dice = game.In([] {
    auto& own = BoardController::Instance()->HolderOf(TheBoard().SelfId);
    return Of<Painter>().Reach(own.dice->Object()).Center();
  });
  ASSERT_TRUE(PlayUntil(game, IsOver));
  // Both the back key and the quick taps were meant for the board. The result must stay open and
  // its menu button usable, which it would not be while a rematch was being asked for.
  game.Back();
  TapQuickly(game, dice);
  game.Play(1);
  ASSERT_TRUE(game.In(IsOver));
  EXPECT_TRUE(game.Find("Menu_Btn")->Get<Button>()->IsUsable()) << "nothing is waited for";
}

TEST(OnlineMatch, TheSameTablePlaysAgain) {
  Driver game;
  ComeToTheMenu(game);
  int64_t coins = CoinsAtServer(game, game);
  game.In([] { MatchOrder::From("online,2,quick")->Begin(); });
  ASSERT_TRUE(game.Until([] { return LudoController::Instance()->gameStarted; }));
  for (int match = 1; match <= 2; ++match) {
    ASSERT_TRUE(PlayUntil(game, IsOver));
    game.In([] {
      // Asks for the rematch directly and ignores the answer, since only the new match counts
      // here.
      SocketController::Emit(ESocketCallType::Rematch, RematchData(),
                             SocketCallback(LudoController::Instance().get(), [](const std::string&) {}));
    });
    // gameStarted alone could still be that of the match just played, so the result screen must be
    // gone as well.
    ASSERT_TRUE(game.Until([] { return LudoController::Instance()->gameStarted && !IsOver(); }));
    // One bet for the first match and one for each rematch: 200 coins less after the first round,
    // 300 after the second.
    EXPECT_EQ(CoinsAtServer(game, game), coins - 100 * (match + 1));
  }
}

}  // namespace
