/*
 * Plays matches that need no server, from the first roll to the result, and checks leaving,
 * keeping and resuming them. A test starts a Driver with a match, waits for the LudoController to
 * reach a state, and lets PlayUntil carry the match on until a condition holds. To get somewhere
 * quickly it plants tokens in the board's position or seeds the dice, always inside game.In.
 * Positions planted in a running match are mostly followed by ShowPosition, which brings the
 * tokens on the screen in line with them.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "app/LocalizationManager.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "base/Files.h"
#include "base/Random.h"
#include "engine/core/Scenes.h"
#include "engine/ui/Visual.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/SavedMatches.h"
#include "match/TheMatch.h"
#include "match/XpAndLevelManager.h"
#include "match/setup/MatchOrder.h"
#include "menu/LastMatch.h"
#include "phone/ShareSheet.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/PlayMatch.h"

namespace {

TEST(OfflineMatch, IsPlayedFromTheFirstSixToTheResult) {
  for (const char* match : {"pass,2", "pass,4,hard", "pass,3,easy,quick"}) {
    SCOPED_TRACE(match);
    Driver game({.match = match});
    // With a fixed seed the dice fall the same way in each run, so a failure can be repeated.
    game.In([] { Of<Random>().Seed(7); });
    ASSERT_TRUE(PlayUntil(
        game, [] { return ScreenFlow::Instance()->CurrentActiveScreen() == "OfflineResultScreen"; }));
    game.In([] {
      EXPECT_EQ(int(TheBoard().PlayerResultList().size()), TheBoard().position.seatCount);
      // Compares each token on the stage with its number in the position, so a token that was
      // moved in only one of the two is found.
      for (auto& token : Of<Stage>().All<TokenHolder>(Look::All))
        EXPECT_EQ(token->index,
                  TheBoard().position.seats[size_t(token->token.seat)].tokens[size_t(token->token.token)]);
    });
    game.Play(2);
    game.Shot(testing::TempDir() + "result.png");
    game.Tap("Menu_Btn");
    EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
  }
}

TEST(OfflineMatch, WhoHasFinishedCanWatchTheOthers) {
  Driver game({.match = "computer,4"});
  ASSERT_TRUE(game.Until([] { return LudoController::Instance()->gameStarted; }));
  game.In([] {
    Of<Random>().Seed(2);
    // Three tokens are home at 56 and the last is one step short, so the player finishes with a
    // single one while the others have hardly begun.
    TheBoard().position.seats[0].tokens = {56, 56, 56, 55};
    BoardController::Instance()->tokens->ShowPosition();
  });
  auto isOver = [] { return ScreenFlow::Instance()->CurrentActiveScreen() == "OfflineResultScreen"; };
  ASSERT_TRUE(PlayUntil(
      game, [] { return LudoController::Instance()->Machine().Is(LudoStateType::ShowResultState); }));
  // The settings are open when the result arrives, and further down they must be gone instead of
  // lying over the match being watched.
  game.Tap("btnSetting");  // just before the result comes
  ASSERT_TRUE(PlayUntil(game, isOver));
  EXPECT_EQ(game.In([] { return TheBoard().PlayerResultList().size(); }), 1u);
  game.Tap("WatchGameBtn");
  EXPECT_FALSE(game.Shows("GamePlaySettingScreen"));
  // The result screen has to be left before it can come again. If it stayed, this would be true at
  // once and the list below would still hold 1 player instead of 4.
  ASSERT_TRUE(PlayUntil(game, isOver));
  EXPECT_EQ(game.In([] { return TheBoard().PlayerResultList().size(); }), 4u);
  EXPECT_FALSE(game.Shows("WatchGameBtn"));
}

TEST(OfflineMatch, AgainstTheComputerEndsWithThePlayerAndBringsExperience) {
  for (const char* match : {"computer,2", "computer,4"}) {
    SCOPED_TRACE(match);
    Driver game({.match = match});
    ASSERT_TRUE(
        game.Until([] { return LudoController::Instance() && LudoController::Instance()->gameStarted; }));
    ASSERT_TRUE(PlayUntil(
        game, [] { return ScreenFlow::Instance()->CurrentActiveScreen() == "OfflineResultScreen"; }));
    game.In([] {
      int home = 0;
      // Counts the tokens at home on every seat. The gain is only bounded from below: with 5
      // tokens home it has to be at least 5 times xpOfflineHome.
      for (auto& seat : TheBoard().position.seats) home += int(std::ranges::count(seat.tokens, Track::kHome));
      auto& experience = OfPlayer<XpAndLevelManager>();
      EXPECT_GE(experience.xpGain, home * XpAndLevelManager::xpOfflineHome);
      EXPECT_EQ(experience.NextLevelXpValue(), 207) << "of the second level";
    });
  }
}

TEST(OfflineMatch, AgainstTheComputerOnlyTheFirstHasWon) {
  for (bool isFirst : {true, false}) {
    Driver game({.match = "computer,4"});
    ASSERT_TRUE(game.Until([] { return LudoController::Instance()->gameStarted; }));
    game.In([&] {
      Position& position = TheBoard().position;
      position.seats[0].tokens = {56, 56, 56, 55};
      // Planting tokens skips the moves that would have recorded the win, so status, place and the
      // count of the finished are set by hand. The place takes the count before it is raised: from
      // 0, the seat gets place 0 and the count becomes 1, which leaves the second place to the
      // player.
      if (!isFirst) {
        position.seats[1].tokens = {56, 56, 56, 56};
        position.seats[1].status = EPlayerState::WON;
        position.seats[1].place = position.finished++;
      }
      BoardController::Instance()->tokens->ShowPosition();
    });
    ASSERT_TRUE(PlayUntil(
        game, [] { return ScreenFlow::Instance()->CurrentActiveScreen() == "OfflineResultScreen"; }));
    std::string said = isFirst ? "ui.match.won" : "result.second";
    // Looked up by its key, so the test doesn't depend on the language.
    EXPECT_EQ(game.Text("resultTitle"),
              game.In([&] { return LocalizationManager::Instance()->GetTerm(said); }));
  }
}

TEST(OfflineMatch, ItsResultIsShared) {
  Driver game;
  NewPlayer(game);
  game.In([] { MatchOrder{.type = EGameType::COMPUTER, .computer = EAIMode::EASY}.Begin(); });
  // The match is begun from the menu, so there may be no controller yet; it is checked before
  // gameStarted is read.
  ASSERT_TRUE(
      game.Until([] { return LudoController::Instance() && LudoController::Instance()->gameStarted; }));
  game.In([] {
    TheBoard().position.seats[0].tokens = {56, 56, 56, 55};
    BoardController::Instance()->tokens->ShowPosition();
  });
  ASSERT_TRUE(
      PlayUntil(game, [] { return ScreenFlow::Instance()->CurrentActiveScreen() == "OfflineResultScreen"; }));
  game.Tap("Share_Btn");
  std::string shared = game.In([] { return Of<ShareSheet>().copied; });
  EXPECT_TRUE(shared.starts_with("I have won")) << shared;
  EXPECT_TRUE(Files::Has(game.Data() + "/Varnel.png")) << "with a picture";
  EXPECT_TRUE(game.Until([&] { return game.Text("txtMessage").ends_with("/Varnel.png"); }));
}

TEST(OfflineMatch, WhatWasRolledInVainCanBeRead) {
  Driver game({.match = "pass,2"});
  game.In([] { Of<Random>().Seed(1); });  // one match in a hundred goes by without such a roll
  ASSERT_TRUE(
      game.Until([] { return LudoController::Instance()->Machine().Is(LudoStateType::DiceInputState); }));
  auto rollsInVain = [] {
    return LudoController::Instance()->Machine().Is(LudoStateType::TokenValidMoveState);
  };
  // Stops right after a roll that allows no move. The turn must still be the same after 0.8 and
  // have passed on after 0.8 + 0.4 = 1.2, so the pause in which the roll can be read ends between
  // the two.
  ASSERT_TRUE(PlayUntil(game, rollsInVain));
  int turn = game.In([] { return TheBoard().CurrTurn(); });
  game.Play(0.8);
  EXPECT_EQ(game.In([] { return TheBoard().CurrTurn(); }), turn);
  game.Play(0.4);
  EXPECT_NE(game.In([] { return TheBoard().CurrTurn(); }), turn);
}

TEST(OfflineMatch, TheBoardStaysWhenAScreenOverItCloses) {
  Driver game({.match = "pass,2"});
  ASSERT_TRUE(game.Until([] { return LudoController::Instance()->gameStarted; }));
  game.Tap("btnExit");
  game.Tap("btnStay");
  EXPECT_FALSE(game.Shows("ExitGameScreen"));
  // The board must not stay faded once the screen over it has closed.
  EXPECT_EQ(game.Find("LudoScreen")->Get<Fader>()->Opacity(), 1);
}

// Whose roll it is doesn't show from what a seat holds: after a kill it rolls again with values left.
TEST(OfflineMatch, WhoLeavesAndComesBackGainsAndLosesNoRoll) {
  // Each case gives the values held with their number, what comes next, and the turn and state
  // expected after resuming. Seat 0 was playing: Roll and Choose leave it the turn, while Pass and
  // Void hand it to seat 1, which then waits for its dice. So a held 5 with Pass has to come back
  // as turn 1.
  struct {
    const char* what;
    ShortList<int8_t, 10> held;
    Next next;
    int turn;
    LudoStateType state;
  } cases[] = {
      {"rolls after a kill", {{3}, 1}, Next::Roll, 0, LudoStateType::DiceInputState},
      {"plays a six that was kept", {{2, 6}, 2}, Next::Choose, 0, LudoStateType::TokenInputState},
      {"has rolled in vain", {{5}, 1}, Next::Pass, 1, LudoStateType::DiceInputState},
      {"has lost three sixes", {{6, 6, 6}, 3}, Next::Void, 1, LudoStateType::DiceInputState},
  };
  for (auto& c : cases) {
    SCOPED_TRACE(c.what);
    Driver game({.match = "pass,2,quick"});
    ASSERT_TRUE(game.Until([] { return LudoController::Instance()->gameStarted; }));
    game.In([&] {
      Board& board = TheBoard();
      // At the end of a lap whose way home is locked, and on the way.
      board.position.seats[0].tokens = {Track::kLapEnd, 20, -1, -1};
      board.position.held = c.held;
      board.next = c.next;
      SavedMatches::Save("left");
      // Marks the controller of the match being left. The wait below skips a controller with this
      // mark, or it could take the old match for the resumed one.
      LudoController::Instance()->isGameExit = true;
      SavedMatches::Resume(SavedMatches::Load().savedGameDatas.back());
    });
    ASSERT_TRUE(game.Until([&] {
      auto ludo = LudoController::Instance();
      return ludo && !ludo->isGameExit && !TheBoard().player.empty() && ludo->Machine().Is(c.state);
    }));
    game.In([&] {
      EXPECT_EQ(TheBoard().CurrTurn(), c.turn);
      // Resuming must not play a move by itself, so the token is still where it was planted.
      EXPECT_EQ(TheBoard().position.seats[0].tokens[0], Track::kLapEnd);
    });
  }
}

TEST(OfflineMatch, IsKeptAndGoesOnWhereItWasLeft) {
  Driver game({.match = "pass,3"});
  game.In([] { Of<Random>().Seed(3); });
  // Plays on until the second player has a token well on its way, so that a resumed match can't be
  // mistaken for a new one.
  ASSERT_TRUE(PlayUntil(game, [] { return TheBoard().SeatOf(TheBoard().player[1]).tokens[0] > 5; }));
  // Stops where the next roll is awaited, so the copy taken below isn't from the middle of a turn.
  ASSERT_TRUE(PlayUntil(
      game, [] { return LudoController::Instance()->Machine().Is(LudoStateType::DiceInputState); }));
  Position kept = game.In([] { return TheBoard().position; });
  // Thought better of it while the question was still coming up.
  game.Back();
  game.Back();
  game.Tap("btnExit");
  game.Tap("btnLeave");
  game.Tap("btnYes");
  ASSERT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));

  game.In([] {
    auto all = SavedMatches::Load().savedGameDatas;
    ASSERT_EQ(all.size(), 1u);
    SavedMatches::Resume(all[0]);
  });
  ASSERT_TRUE(
      game.Until([] { return LudoController::Instance()->Machine().Is(LudoStateType::DiceInputState); }));
  game.In([&] {
    // Takes the count of the finished from the resumed board, which leaves it out of the
    // comparison; everything else that Position compares has to match.
    kept.finished = TheBoard().position.finished;
    EXPECT_EQ(TheBoard().position, kept);
    EXPECT_EQ(SavedMatches::DefaultTitle(), " 01");
    TheMatch().isLoadSaveGame = false;
    // The proposed title goes by the last one kept: a number at its end is raised by one, 09 to 10
    // and 03 to 04, and a title without a number counts as the first, so 02 follows. Removing
    // entry 1 first leaves just one title to go by.
    for (auto [last, next] : {std::pair("Sunday 09", "  10"), {"Sunday", " 02"}, {" 03", " 04"}}) {
      SavedMatches::Remove(1);
      SavedMatches::Save(last);
      EXPECT_EQ(SavedMatches::DefaultTitle(), next);
    }
    // Five are kept; the oldest goes first.
    for (int i = 0; i < 5; ++i) SavedMatches::Save("more");
    auto all = SavedMatches::Load().savedGameDatas;
    ASSERT_EQ(all.size(), 5u);
    for (int i = 0; i < 5; ++i) EXPECT_EQ(all[size_t(i)].saveGameId, i + 1);
    EXPECT_EQ(all[0].title, "more");
    // Goes from the highest number down, so the lower ones stay valid whatever a removal does to
    // those above. Entry 1 remains.
    for (int i = 5; i > 1; --i) SavedMatches::Remove(i);
    TheMatch().isLoadSaveGame = true;
  });
  // Once the resumed match is played to its end, the entry that was left has to be gone as well.
  EXPECT_TRUE(
      PlayUntil(game, [] { return ScreenFlow::Instance()->CurrentActiveScreen() == "OfflineResultScreen"; }));
  game.In([] { EXPECT_TRUE(SavedMatches::Load().savedGameDatas.empty()); });
}

TEST(OfflineMatch, ThatWasKeptIsThrownAwayOnlyByNo) {
  Driver game({.match = "pass,2"});
  auto kept = [&] { return game.In([] { return SavedMatches::Load().savedGameDatas.size(); }); };
  // Yes keeps the match, so one is left, and the second round resumes it; No then has to remove
  // that entry too, which leaves 0.
  for (auto [button, left] : {std::pair("btnYes", 1u), {"btnNo", 0u}}) {
    SCOPED_TRACE(button);
    ASSERT_TRUE(
        game.Until([] { return LudoController::Instance()->Machine().Is(LudoStateType::DiceInputState); }));
    // The first pass goes back from the question, and the match must still be there to be left in
    // the second.
    for (bool isSure : {false, true}) {
      game.Tap("btnExit");
      game.Tap("btnLeave");
      game.Play(1);
      if (isSure)
        game.Tap(button);
      else
        game.Back();
    }
    ASSERT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
    ASSERT_EQ(kept(), left);
    if (left > 0) game.In([] { SavedMatches::Resume(SavedMatches::Load().savedGameDatas[0]); });
  }
}

TEST(OfflineMatch, IsKeptWhenTheGameIsClosed) {
  Installation phone;
  // Both rounds use the same phone and end with the Driver being destroyed in the middle of the
  // match. The second goes on with the saved match and must not add another entry, so the count is
  // 1 and not 2.
  for (const char* match : {"pass,2", "saved"}) {
    Driver game({.data = phone.data, .match = match});
    EXPECT_TRUE(game.Until([] { return LudoController::Instance()->gameStarted; }));
  }
  Driver game({.data = phone.data});
  EXPECT_EQ(game.In([] { return SavedMatches::Load().savedGameDatas.size(); }), 1u);
}

TEST(OfflineMatch, ThatHasEndedIsNeitherLeftNorKept) {
  Driver game({.match = "pass,2"});
  ASSERT_TRUE(game.Until([] { return LudoController::Instance()->gameStarted; }));
  game.In([] {
    // As if it had been kept before.
    SavedMatches::Save("");
    TheMatch().selectedSaveGameData = SavedMatches::Load().savedGameDatas.at(0);
    TheMatch().isLoadSaveGame = true;
    // One step from the end, so the match is soon over while its entry is still in the list.
    TheBoard().position.seats[0].tokens = {56, 56, 56, 55};
  });
  ASSERT_TRUE(PlayUntil(
      game, [] { return LudoController::Instance()->Machine().Is(LudoStateType::ShowResultState); }));
  game.Tap("btnExit");
  game.Play(0.2);
  EXPECT_FALSE(game.Shows("btnLeave"));
  game.In([] {
    // Giving up after the end must not keep the match again, and the entry saved above has to be
    // gone. The result screen still comes afterwards.
    LudoController::Instance()->GiveUp();  // a friend's invitation does that
    EXPECT_TRUE(SavedMatches::Load().savedGameDatas.empty());
  });
  EXPECT_TRUE(
      game.Until([] { return ScreenFlow::Instance()->CurrentActiveScreen() == "OfflineResultScreen"; }));
}

TEST(OfflineMatch, WhoLeavesItStillHearsHowOneOnTheServerHasEnded) {
  Driver game({.match = "computer,2"});
  ASSERT_TRUE(game.Until([] { return LudoController::Instance()->gameStarted; }));
  // Stands for a match on the server whose result is still to be shown. Leaving an offline match
  // must not mark it as seen, or the player would never hear of it.
  game.In([] { TheLastMatch().hasSeenResult = false; });
  game.Tap("btnExit");
  game.Tap("btnLeave");
  ASSERT_TRUE(game.Until([&] { return game.In([] { return IsIn(EScene::Menu); }); }));
  EXPECT_FALSE(game.In([] { return bool(TheLastMatch().hasSeenResult); }));
}

// Opens the board's scene directly, with no match ordered, and expects the game to find its way to
// the menu without a tap.
TEST(OfflineMatch, WithoutPlayersTheBoardLeadsBackToTheMenu) {
  Driver game({.open = "Ludo"});
  EXPECT_TRUE(game.Until([&] { return game.In([] { return IsIn(EScene::Menu); }); }));
}

}  // namespace
