/*
 * Plays whole matches on one phone through the real screens, and checks that seats, names,
 * colours, bots and kept matches come out as chosen; a few tests do the same against the computer.
 * Each test builds its own Driver, and nearly all begin with a new player in the main menu.
 * OpenPassAndPlay leads from there to the seats, and LeaveAndKeep leads from a match back to the
 * menu, so the two can be called in turn. Game objects are read inside game.In, and the values are
 * compared afterwards or on the spot.
 */
#include <gtest/gtest.h>

#include <set>

#include "app/GameConfig.h"
#include "app/LocalizationManager.h"
#include "engine/core/Stage.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/SavedMatches.h"
#include "match/TheMatch.h"
#include "tests/driver/NewPlayer.h"

namespace {

// The controller is asked for first because there is none before a match. That lets the function
// serve as a condition for Until from any screen.
bool Plays() {
  return LudoController::Instance() && LudoController::Instance()->gameStarted;
}
std::string Screen(Driver& game) {
  return game.In([] { return ScreenFlow::Instance()->CurrentActiveScreen(); });
}
// Has to start in the main menu, where btnPNP is. A failed ASSERT ends only this helper, and the
// calling test goes on.
void OpenPassAndPlay(Driver& game) {
  game.Tap("btnPNP");
  ASSERT_TRUE(game.Until([&] { return game.Shows("PassNPlayScreen"); }));
  game.Play(1);
}
// Empties the field after the tap and before typing, so the new text replaces the old name and
// isn't added to it. With an empty name the field simply stays empty.
void TypeName(Driver& game, const std::string& seat, const std::string& name) {
  game.Tap(seat + "/inpPlayerName");
  game.In([&] { game.Find(seat + "/inpPlayerName")->Get<InputField>()->SetValue(""); });
  game.Type(name);
}
std::string NameAt(Driver& game, const std::string& seat) {
  return game.In([&] { return game.Find(seat + "/inpPlayerName")->Get<InputField>()->Value(); });
}
// Works only from a running match and ends in the main menu. The match is among the saved ones
// afterwards, and the tests of the list count on one entry for each new match left this way.
void LeaveAndKeep(Driver& game) {
  game.Tap("btnExit");
  game.Tap("btnLeave");
  game.Tap("btnYes");
  ASSERT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
  game.Play(1);
}

TEST(PassAndPlay, EverybodyChoosesTheBoardForNothing) {
  Driver game;
  NewPlayer(game);
  OpenPassAndPlay(game);
  // Both numbers count from 0: first the tab, then the card within it. The tap goes to the foot of
  // the card, not to its picture.
  auto choose = [&](size_t tab, size_t card) {
    game.Tap(*game.Find("tabButtons")->Child(tab));
    game.Tap(*game.Find("cells")->Child(card)->Find("foot"));
  };
  game.Tap("btnBoard");
  choose(1, 2);
  choose(0, 3);
  game.Play(0.5);
  game.Shot(testing::TempDir() + "pass-board.png");
  // Leads from the choice of the board back to the seats, where btnPlay is.
  game.Back();
  game.Tap("btnPlay");
  ASSERT_TRUE(game.Until(Plays));
  // Collects the art of every image on the stage in one go, so the three names can be looked up
  // without caring which object draws them.
  std::set<std::string> shown;
  game.In([&] {
    for (auto& image : Of<Stage>().All<Image>()) shown.insert(image->Art());
  });
  for (std::string art : {"tokens/knight-red", "board/cell-jungle", "back/night-jungle"})
    EXPECT_TRUE(shown.contains(art)) << art;
}

TEST(PassAndPlay, WhoeverHasLeftFromTheChoiceOfTheBoardFindsTheSeatsAgain) {
  Driver game;
  NewPlayer(game);
  OpenPassAndPlay(game);
  // Goes away by the shop and its home button, so the choice of the board is not closed with Back
  // first. It must not still be open on the next visit.
  game.Tap("btnBoard");
  game.Tap("btn_CoinsBuy");
  game.Tap("home");
  OpenPassAndPlay(game);
  EXPECT_FALSE(game.Shows("boardInventory"));
}

TEST(PassAndPlay, NamesAndChoicesAreThereAgainNextTime) {
  Driver game;
  NewPlayer(game);
  OpenPassAndPlay(game);
  EXPECT_EQ(NameAt(game, "seat2"), "Player2");
  game.Tap("tgl3p");
  game.Tap("tglQuick");
  // Gives the colours a known start: the seats are expected blue, red and green further down.
  game.Tap("ResetColor");
  // The blanks around the name are there on purpose: the match and the next visit both have to
  // show plain "Ada".
  TypeName(game, "seat1", " Ada ");
  TypeName(game, "seat3", "Bartholomew");
  TypeName(game, "seat2", "");
  game.Tap("seat2/toggleBot");
  // Bots are numbered among themselves and not by seat, so the first bot is BOT 1 although it sits
  // on seat 2.
  EXPECT_EQ(NameAt(game, "seat2"), "BOT 1");
  game.Tap("seat2/BotLevelSelection/hard");
  game.Tap("btnPlay");
  ASSERT_TRUE(game.Until(Plays));
  game.In([] {
    EXPECT_EQ(TheMatch().playerJoined[1].aiMode, EAIMode::HARD);
    auto& match = TheMatch();
    ASSERT_EQ(match.playerJoined.size(), 3u);
    EXPECT_EQ(match.playerTap.SubModeType, EModeType::QUICK);
    struct {
      const char* name;
      EColor color;
      bool isBot;
    } seats[] = {
        {"Ada", EColor::BLUE, false}, {"BOT 1", EColor::RED, true}, {"Bartholomew", EColor::GREEN, false}};
    for (size_t i = 0; i < 3; ++i) {
      EXPECT_EQ(match.playerJoined[i].name, seats[i].name);
      EXPECT_EQ(match.playerJoined[i].color, seats[i].color);
      EXPECT_EQ(match.playerJoined[i].isBot, seats[i].isBot);
    }
  });
  LeaveAndKeep(game);
  OpenPassAndPlay(game);
  // Typed names are kept but the bot is not: seat 2 was emptied and then handed to a bot, and it
  // comes back as a person with the default name.
  EXPECT_EQ(NameAt(game, "seat1"), "Ada");
  EXPECT_EQ(NameAt(game, "seat2"), "Player2");
  EXPECT_EQ(NameAt(game, "seat3"), "Bartholomew");
  game.Tap("btnPlay");
  EXPECT_TRUE(game.Until(Plays)) << "two taps from home";
}

// Two of the four tokens stand at 56 from the beginning and two at -1. The same condition is
// checked again after leaving and playing on, which shows that the saved match carries the shorter
// start with it.
TEST(PassAndPlay, AShortMatchBeginsWithHalfOfTheTokensHomeAndIsKeptSo) {
  Driver game;
  NewPlayer(game);
  OpenPassAndPlay(game);
  game.Tap("btnTokens");
  game.Tap("btnPlay");
  auto hasHalf = [] {
    auto table = BoardController::Instance();
    return table && table->board.position.seats[1].tokens == std::array<int8_t, 4>{-1, -1, 56, 56};
  };
  ASSERT_TRUE(game.Until(hasHalf));
  LeaveAndKeep(game);
  OpenPassAndPlay(game);
  // The seats offer four tokens again: the short match was a choice for one match, while the kept
  // one still has its own.
  EXPECT_EQ(game.Text("tokenCount"), "4");
  game.Tap("btnPlayOn");
  EXPECT_TRUE(game.Until(hasHalf));
}

// One tap takes a new player's level to Medium. Leaving and opening the screen again must not set
// it back, and the opponent at index 1 has to play at that level.
TEST(VsComputer, IsAsStrongAsWasChosenLast) {
  Driver game;
  NewPlayer(game);
  game.Tap("btnComputer");
  game.Tap("btnLevel");
  game.Tap("btnBack");
  game.Tap("btnComputer");
  EXPECT_EQ(game.Text("levelText"), "Medium");
  game.Tap("btnPlay");
  ASSERT_TRUE(game.Until(Plays));
  EXPECT_EQ(game.In([] { return TheMatch().playerJoined[1].aiMode; }), EAIMode::MEDIUM);
}

TEST(VsComputer, TheButtonOfItsLevelKeepsItsSize) {
  Driver game;
  NewPlayer(game);
  game.Tap("btnComputer");
  game.Play(1);
  // Read after a second of rest, here and at the end, so that two settled sizes are compared and
  // not one in the middle of a press.
  float size = game.Find("btnLevel")->Scale().x;
  for (int taps = 0; taps < 2; ++taps) game.Drag("btnLevel", {}, 0.1);  // a finger takes its time
  game.Play(1);
  EXPECT_EQ(game.Text("levelText"), "Hard");
  EXPECT_FLOAT_EQ(game.Find("btnLevel")->Scale().x, size);
}

std::vector<EColor> ColorsAtTable(Driver& game) {
  return game.In([] {
    std::vector<EColor> colors;
    for (auto& seat : TheMatch().playerJoined) colors.push_back(seat.color);
    return colors;
  });
}

// The cases share one Driver, so their order matters: each starts with the colours the one before
// has left. After the first, seats 1 to 3 are green, red and yellow. With three players blue is
// free, seat 3 takes it, and the turn goes green, blue, red, which is Player1, Player3, Player2.
// Turns follow the circle green, yellow, blue, red, starting at Player1 whatever their colour.
TEST(PassAndPlay, EverybodyChoosesAColourAndTheTurnGoesAroundTheBoard) {
  using enum EColor;
  struct {
    const char* players;
    std::vector<const char*> taps;
    std::vector<EColor> colors;  // in the order of turns
    std::vector<std::string> names;
  } cases[] = {
      // Whoever had the colour gets the old one.
      {"tgl4p", {"seat1"}, {GREEN, YELLOW, BLUE, RED}, {"Player1", "Player3", "Player4", "Player2"}},
      // The same colours next time; blue is free.
      {"tgl3p", {"seat3"}, {GREEN, BLUE, RED}, {"Player1", "Player3", "Player2"}},
      // Two sit opposite each other.
      {"tgl2p", {"seat2", "seat1"}, {BLUE, GREEN}, {"Player1", "Player2"}},
  };
  Driver game;
  NewPlayer(game);
  for (auto& [players, taps, colors, names] : cases) {
    SCOPED_TRACE(players);
    OpenPassAndPlay(game);
    game.Tap(players);
    // Taken as std::string because a plain character pointer could not be joined to the path with
    // a plus.
    for (std::string seat : taps) game.Tap(seat + "/ColorSelection");
    game.Tap("btnPlay");
    ASSERT_TRUE(game.Until(Plays));
    EXPECT_EQ(ColorsAtTable(game), colors);
    game.In([&] {
      for (size_t i = 0; i < names.size(); ++i) EXPECT_EQ(TheMatch().playerJoined[i].name, names[i]);
      EXPECT_FALSE(TheMatch().playerJoined[0]._userId.empty()) << "the player begins";
    });
    LeaveAndKeep(game);
  }
}

TEST(PassAndPlay, ANameThatNobodyTypedFollowsTheLanguage) {
  Driver game;
  NewPlayer(game);
  OpenPassAndPlay(game);
  // Seat 2 is only visited, with nothing typed. That must not turn its default into a chosen name,
  // so it becomes "Spieler 2" in German while "Ada" stays.
  game.Tap("seat2/inpPlayerName");
  TypeName(game, "seat1", "Ada");
  game.Back();
  ASSERT_TRUE(game.Until([&] { return Screen(game) == "MainMenuScreen"; }));
  game.In([] { LocalizationManager::Instance()->SetLanguage(LanguageType::DE); });
  game.Play(1);
  OpenPassAndPlay(game);
  EXPECT_EQ(NameAt(game, "seat1"), "Ada");
  EXPECT_EQ(NameAt(game, "seat2"), "Spieler 2");
}

// Each bot beyond the limit brings another seat: with seat 2 a bot, seat 3 appears; with seat 3 a
// bot too, seat 4 does. Going down to three seats then turns seat 3 back into a person, so seats 1
// and 3 are the two people, and BOT 1 stays.
TEST(PassAndPlay, TwoSeatsAreAlwaysForPeople) {
  Driver game;
  NewPlayer(game);
  OpenPassAndPlay(game);
  EXPECT_FALSE(game.Shows("seat3"));
  game.Tap("seat2/toggleBot");
  game.Play(0.5);
  EXPECT_TRUE(game.Shows("seat3"));
  EXPECT_FALSE(game.Shows("seat4"));
  game.Tap("seat3/toggleBot");
  game.Play(0.5);
  EXPECT_TRUE(game.Shows("seat4"));
  EXPECT_EQ(NameAt(game, "seat3"), "BOT 2");
  game.Tap("tgl3p");
  EXPECT_EQ(NameAt(game, "seat2"), "BOT 1");
  EXPECT_EQ(NameAt(game, "seat3"), "Player3");
  game.Tap("seat2/toggleBot");
  EXPECT_EQ(NameAt(game, "seat2"), "Player2");
}

TEST(PassAndPlay, AnAbusiveNameIsNotTaken) {
  Driver game;
  NewPlayer(game);
  OpenPassAndPlay(game);
  // Taken from the configuration's own list, so the test follows whatever is in it. The name is
  // judged on leaving the field, which is why another field is tapped next.
  std::string word = game.In([] { return TheConfig().abusive_words.at(0); });
  TypeName(game, "seat2", word);
  game.Tap("seat1/inpPlayerName");
  EXPECT_EQ(NameAt(game, "seat2"), "Player2");
}

TEST(PassAndPlay, WhatIsDecidedIsNotKept) {
  Driver game({.match = "pass,2,quick"});
  ASSERT_TRUE(game.Until(Plays));
  game.In([] {
    Board& board = TheBoard();
    // Token 0 stands one step before home and the held 1 takes it there, which decides this quick
    // match. Giving up before the move has been shown must still leave nothing saved.
    board.position.seats[0].tokens[0] = Track::kHome - 1;
    board.position.held.Add(1);
    Play(board.position, {0, 1});  // it still has to be shown
    LudoController::Instance()->GiveUp();
    EXPECT_TRUE(SavedMatches::Load().savedGameDatas.empty());
  });
}

TEST(PassAndPlay, KeptMatchesAreListedPlayedOnAndDeleted) {
  Driver game;
  NewPlayer(game);
  OpenPassAndPlay(game);
  game.Tap("btnLoadSaveGame");
  EXPECT_TRUE(game.Until([&] { return game.Shows("TxtNoSavedGame"); }));
  game.Back();
  ASSERT_TRUE(game.Until([&] { return Screen(game) == "PassNPlayScreen"; }));
  game.Play(1);
  game.Back();
  ASSERT_TRUE(game.Until([&] { return Screen(game) == "MainMenuScreen"; }));
  game.Play(1);
  OpenPassAndPlay(game);
  for (int i = 0; i < 2; ++i) {
    // The first round uses the screen that is already open. The second starts from the menu, where
    // LeaveAndKeep has ended.
    if (i > 0) OpenPassAndPlay(game);
    game.Tap("btnPlay");
    ASSERT_TRUE(game.Until(Plays));
    LeaveAndKeep(game);
  }
  OpenPassAndPlay(game);
  game.Tap("btnLoadSaveGame");
  game.Play(1);
  EXPECT_EQ(game.Text("TxtHeader"), "Match 02") << "the latest at the top";

  // Answering no keeps both matches, answering yes takes away the top one, which is the latest. So
  // "Match 01" is left.
  game.Tap("BtnDelete");
  game.Tap("BtnNo");
  game.Play(1);
  EXPECT_EQ(game.In([] { return SavedMatches::Load().savedGameDatas.size(); }), 2u);
  game.Tap("BtnDelete");
  game.Tap("btnYes");
  game.Play(1);
  EXPECT_EQ(game.Text("TxtHeader"), "Match 01");
  EXPECT_EQ(game.In([] { return SavedMatches::Load().savedGameDatas.size(); }), 1u);
  for (auto screen : {"PassNPlayScreen", "MainMenuScreen"}) {
    game.Back();
    EXPECT_TRUE(game.Until([&] { return Screen(game) == screen; })) << screen;
    game.Play(1);
  }
  OpenPassAndPlay(game);
  game.Tap("btnLoadSaveGame");

  game.Tap("BtnPlay");
  // Waits for isLoadSaveGame and not just for a start, which a new match would satisfy as well.
  ASSERT_TRUE(game.Until([] { return LudoController::Instance() && TheMatch().isLoadSaveGame; }));
  game.Play(2);
  LeaveAndKeep(game);
  // The match that was played on goes back under its old title and gets no new number. Only " 01"
  // is stored; the word before it belongs to the display.
  EXPECT_EQ(game.In([] { return SavedMatches::Load().savedGameDatas.at(0).title; }), " 01");

  OpenPassAndPlay(game);
  game.Tap("btnPlayOn");
  ASSERT_TRUE(game.Until([] { return LudoController::Instance() && TheMatch().isLoadSaveGame; }))
      << "two taps from home";
  game.Play(2);
  LeaveAndKeep(game);

  OpenPassAndPlay(game);
  game.Tap("btnLoadSaveGame");
  game.Tap("BtnDelete");
  game.Tap("btnYes");
  EXPECT_TRUE(game.Until([&] { return game.Shows("TxtNoSavedGame"); }));
}

}  // namespace
