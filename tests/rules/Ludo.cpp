/*
 * Checks the board rules, the computer player, the dice and the experience a level takes. A rule
 * test writes a position as text, which Read builds, plays one value with Move1 and looks at the
 * answer and the changed position. Seeded matches then go through LudoGame from start to end, with
 * CheckInvariants after each step. Tokens count from their own colour's start, so one cell has
 * another number for each seat.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "base/Files.h"
#include "match/rules/DiceFSM.h"
#include "match/rules/Experience.h"
#include "match/rules/LudoGame.h"

using testing::ElementsAre;

namespace {

// A position in a line: "red 5 5 -1 -1 | blue 44", the first seat in turn.
Position Read(const std::string& text, EModeType mode = EModeType::CLASSIC) {
  Position p;
  p.mode = mode;
  p.seatCount = 0;
  std::istringstream words(text);
  int token = 0;
  for (std::string word; words >> word;) {
    // The place in this list becomes the EColor, so both must keep one order. A text must open
    // with a colour, since a number goes to the seat opened last.
    static const std::string colors[] = {"red", "green", "yellow", "blue"};
    auto color = std::find(std::begin(colors), std::end(colors), word);
    if (color != std::end(colors)) {
      p.seats[size_t(p.seatCount++)].color = EColor(color - std::begin(colors));
      token = 0;
    } else if (word != "|") {
      p.seats[size_t(p.seatCount - 1)].tokens[size_t(token++)] = int8_t(std::stoi(word));
    }
  }
  return p;
}

Played Move1(Position& p, int token, int value) {
  p.held.Add(int8_t(value));
  return Play(p, {int8_t(token), int8_t(value)});
}

TEST(Ludo, EachRuleMovesAsItSays) {
  struct Case {
    const char *what, *before;
    int token, value, lands;
    std::vector<int> killed;  // tokens of the second seat
    Next next;
    EModeType mode = EModeType::CLASSIC;
  };
  // Green starts 13 cells after red, so green's 5 is red's 18, where a 3 from 15 lands. In quick
  // mode, before any kill, 57 stands between 50 and 0: from 48 a 3 goes 49, 50, 57, and a 6 goes
  // on to 0, 1, 2.
  const Case cases[] = {
      {"a six brings a token out", "red -1 | green -1", 0, 6, 0, {}, Next::Pass},
      {"a single token is killed, and the killer rolls again", "red 15 | green 5", 0, 3, 18, {0}, Next::Roll},
      {"nobody is killed on a safe cell", "red 15 | green 8", 0, 6, 21, {}, Next::Pass},
      {"a single token can't take a double", "red 15 | green 5 5", 0, 3, 18, {}, Next::Pass},
      {"the second token takes it", "red 15 18 | green 5 5", 0, 3, 18, {0, 1}, Next::Roll},
      {"a token home earns a roll", "red 50 | green 5", 0, 6, 56, {}, Next::Roll},
      {"quick: the locked way home goes round",
       "red 48 | green 5",
       0,
       6,
       2,
       {},
       Next::Pass,
       EModeType::QUICK},
      {"quick: the lap's last cell is 57", "red 48 | green 5", 0, 3, 57, {}, Next::Pass, EModeType::QUICK},
  };
  for (auto& c : cases) {
    Position p = Read(c.before, c.mode);
    Played played = Move1(p, c.token, c.value);
    EXPECT_EQ(played.to, c.lands) << c.what;
    std::vector<int> killed;
    for (auto& k : played.killed) killed.push_back(k.token);
    EXPECT_EQ(killed, c.killed) << c.what;
    EXPECT_EQ(played.next, c.next) << c.what;
  }
}

// The token left on 18 is alone with one of green's, and equal numbers can't share that cell. It
// goes back to -1 and green gets the kill, though red moved. With green on 4, red's 17, nobody is
// there to take it.
TEST(Ludo, ABrokenDoubleLosesWhatItLeavesBehind) {
  Position p = Read("red 18 18 | green 5");
  Played played = Move1(p, 0, 2);
  EXPECT_EQ(played.brokenBy, 1);
  EXPECT_EQ(played.broken.count, 1);
  EXPECT_EQ(p.seats[0].tokens[1], -1);
  EXPECT_EQ(p.seats[1].kills, 1);
  EXPECT_EQ(played.next, Next::Pass) << "the mover has killed nobody";
  p = Read("red 18 18 | green 4");
  EXPECT_EQ(Move1(p, 0, 2).broken.count, 0) << "alone, a double may part";
}

TEST(Ludo, WhereMoreThanTwoStandTheirNumberDecides) {
  struct Case {
    const char *what, *before, *after;  // the first token moves by three
    std::vector<int> kills;             // by seat
    Next next;
  };
  // All meet on red's 18: green's 5 is 13 + 5, yellow's 44 is 26 + 44 - 52. Red's third token
  // there takes green's single one; red's first takes yellow's one but not green's two. Those left
  // behind fall only to an equal number.
  const Case cases[] = {
      {"two that are left fall to two",
       "red 18 18 18 | green 5 5",
       "red 21 -1 -1 | green 5 5",
       {0, 2},
       Next::Pass},
      {"but not to one", "red 18 18 18 | green 5", "red 21 18 18 | green 5", {0, 0}, Next::Pass},
      {"a third one drives off who stood beside two",
       "red 15 18 18 | green 5",
       "red 18 18 18",
       {1, 0},
       Next::Roll},
      {"whoever comes to two drives off who came before",
       "red 15 | green 5 5 | yellow 44",
       "red 18 | green 5 5",
       {1, 0, 0},
       Next::Roll},
  };
  for (auto& c : cases) {
    Position p = Read(c.before), after = Read(c.after);
    EXPECT_EQ(Move1(p, 0, 3).next, c.next) << c.what;
    // A seat missing from the text after the move must equal one whose tokens Read never set.
    for (size_t seat = 0; seat < c.kills.size(); ++seat) {
      EXPECT_EQ(p.seats[seat].tokens, after.seats[seat].tokens) << c.what;
      EXPECT_EQ(p.seats[seat].kills, c.kills[seat]) << c.what;
    }
  }
}

TEST(Ludo, HomeNeedsTheExactValueAndAKillOpensTheQuickWay) {
  Position p = Read("red 53 | green 5");
  p.held.Add(4);
  EXPECT_TRUE(p.LegalMoves().IsEmpty());
  p = Read("red 15 57 | green 5", EModeType::QUICK);
  EXPECT_EQ(Move1(p, 0, 3).killed.count, 1);
  EXPECT_FALSE(p.IsHomeLocked(0));
  EXPECT_EQ(Move1(p, 1, 2).to, 1) << "a token past its column has another lap before it";
}

TEST(Ludo, ABrickBelongsToWhoLandsThereFirst) {
  Position p = Read("blue 5 | green 5", EModeType::QUICK);
  // 60 and -1 are dropped, as they are no cells of the lap. Blue sits first, so its own 5 + 3
  // meets the brick on 8.
  p.LayBricks({8, 20, 60, -1});
  EXPECT_THAT(p.BrickCells(), ElementsAre(8, 20)) << "from the first seat's start";
  EXPECT_TRUE(Move1(p, 0, 3).brick);
  EXPECT_EQ(p.seats[0].bricks, 1);
  EXPECT_THAT(p.BrickCells(), ElementsAre(20));
}

TEST(Ludo, SixesRollAgainAndTheThirdVoidsTheTurn) {
  Position p = Read("red 5 | green 5");
  EXPECT_EQ(Roll(p, 6), Next::Roll);
  EXPECT_EQ(Roll(p, 6), Next::Roll);
  // The copy holds two sixes. Putting a 2 in place of the voided third six must give the same
  // position as rolling the 2 at once, so nothing of the void may remain.
  Position undone = p;
  EXPECT_EQ(Roll(p, 6), Next::Void);
  EXPECT_EQ(RollAgainInstead(p, 2), Next::Choose);
  EXPECT_EQ(Roll(undone, 2), Next::Choose);
  EXPECT_EQ(p, undone);
  PassTurn(p);
  EXPECT_EQ(p.turn, 1);
  EXPECT_TRUE(p.held.IsEmpty());
}

TEST(Ludo, TheThirdSixAlsoVoidsTheTurnAfterAKill) {
  Position p = Read("red 15 | green 5");
  // The sixes go into held without Roll, so what is held must be enough to count them. The roll
  // won by a kill doesn't start the count anew.
  p.held.Add(6);
  p.held.Add(6);
  EXPECT_EQ(Move1(p, 0, 3).next, Next::Roll);
  EXPECT_EQ(Roll(p, 6), Next::Void);
}

TEST(Ludo, WhoeverHasFinishedIsPassedOver) {
  // A token home earns a roll, but not the fourth one: seat 0 has finished, and the turn goes
  // between 1 and 2.
  Position p = Read("red 55 56 56 56 | green 5 | yellow 5");
  EXPECT_EQ(Move1(p, 0, 1).next, Next::Pass);
  for (int seat : {1, 2, 1}) {
    PassTurn(p);
    EXPECT_EQ(p.turn, seat);
  }
}

TEST(Ludo, WhoLeavesFirstComesLast) {
  Position p = Position::Start(4, EModeType::CLASSIC);
  // Places count from 0 and are given from the back: seat 2 gets 3, seat 0 gets 2, seat 3 gets 1.
  // Seat 1 stays and gets 0.
  for (int seat : {2, 0, 3}) Leave(p, seat);
  std::vector<int> places;
  for (auto& seat : p.seats) places.push_back(seat.place);
  EXPECT_THAT(places, ElementsAre(2, 0, 3, 1));
}

// What must hold after every step of every match.
void CheckInvariants(const Position& p) {
  for (int seat = 0; seat < p.seatCount; ++seat)
    for (int index : p.seats[size_t(seat)].tokens) ASSERT_TRUE(index >= -1 && index <= 57);
  // Off the safe cells, one may stand beside two, but never one beside one or two beside two.
  for (int cell = 0; cell < Track::kLap; ++cell) {
    if (Track::IsSafe(cell)) continue;
    for (int a = 0; a < p.seatCount; ++a)
      for (int b = 0; b < a; ++b)
        ASSERT_TRUE(p.CountOn(cell, a) == 0 || p.CountOn(cell, a) != p.CountOn(cell, b)) << "cell " << cell;
  }
}

TEST(Ludo, ThousandsOfMatchesKeepTheRulesAndCanBeToldAgain) {
  AICalculator computer;
  for (int i = 0; i < 3000; ++i) {
    Random choice{uint64_t(i)};
    int seats = 2 + i % 3;
    auto mode = EModeType(i / 3 % 2);
    LudoGame game(uint64_t(i) * 77, seats, mode);
    int steps = 0;
    for (; game.Expects() != Next::Over && steps < 20000; ++steps) {
      auto& now = game.Now();
      int8_t turn = now.turn;
      if (choice.Below(3000) == 0)
        game.Do({LudoGame::Input::Leave, int8_t(choice.Below(seats))});
      else if (game.Expects() == Next::Roll) {
        if (choice.Below(20) == 0) game.Do({LudoGame::Input::PowerUp, turn, 0, int8_t(choice.Below(4))});
        game.Do({LudoGame::Input::Roll, turn});
      } else if (game.Expects() == Next::Choose) {
        auto moves = now.LegalMoves();
        Move move = i % 2 ? computer.Choose(now, EAIMode(i % 3), choice) : moves[choice.Below(moves.count)];
        ASSERT_TRUE(game.Do({LudoGame::Input::Move, turn, move.token, move.value}));
      } else {
        ASSERT_TRUE(game.Do({LudoGame::Input::Pass, turn}));
      }
      CheckInvariants(game.Now());
    }
    ASSERT_LT(steps, 20000) << "match " << i << " never ends";
    std::set<int> places;
    for (int s = 0; s < seats; ++s) places.insert(game.Now().seats[size_t(s)].place);
    ASSERT_EQ(int(places.size()), seats) << "match " << i;
    ASSERT_EQ(*places.begin(), 0);
    ASSERT_EQ(*places.rbegin(), seats - 1);
    // A second game given the same seed, seats, mode and inputs must end in the same position, so
    // nothing else may influence a match.
    ASSERT_EQ(LudoGame(uint64_t(i) * 77, seats, mode, game.Inputs()).Now(), game.Now());
  }
}

TEST(Ludo, ACellLiesWhereItsNeighboursDo) {
  for (int cell = 0; cell < Track::kLap; ++cell) {
    auto [x, y] = Track::PlaceOf(cell);
    auto [nx, ny] = Track::PlaceOf((cell + 1) % Track::kLap);
    // A diagonal step at a corner is about 1.41 long, while a gap of 2 fails. A track shifted as a
    // whole would pass too, hence the two fixed places below.
    EXPECT_LE(std::hypot(nx - x, ny - y), 1.5) << cell;
  }
  EXPECT_EQ(Track::PlaceOf(Track::CellOf(EColor::GREEN, 0)), std::make_pair(8.f, 1.f));
  EXPECT_EQ(Track::PlaceOf(Track::CellOf(EColor::BLUE, 51)), std::make_pair(7.f, 13.f));
}

TEST(Computer, TakesTheMoveThatBringsMost) {
  struct Case {
    const char *why, *before;
    std::vector<int> held;
    Move best;
    EAIMode strength = EAIMode::HARD;
  };
  // Add 13 to green's number to get red's: 17 is 30, still ahead of red's 22; 10 is 23, which a 4
  // from 20 would pass; 4 is 17, three behind red's 20.
  const Case cases[] = {
      {"a kill counts most", "red 10 15 | green 5", {3}, {1, 3}},
      {"also with the later of two values", "red 15 | green 5", {2, 3}, {0, 3}},
      {"a double can't be killed", "red 15 1 | green 5 5", {3}, {1, 3}},
      {"it likes to stay behind an opponent", "red 1 20 | green 17", {2}, {1, 2}},
      {"it passes nobody", "red 20 1 | green 10", {4}, {1, 4}},
      {"the weak one doesn't mind", "red 20 1 | green 10", {4}, {0, 4}, EAIMode::EASY},
      {"it doesn't run from who is close", "red 20 1 | green 4", {3}, {1, 3}},
      {"nor double where others are about", "red 20 24 1 | green 9", {4}, {2, 4}, EAIMode::EASY},
      {"it goes home before another comes out", "red -1 50 | green 5", {6}, {1, 6}},
  };
  for (auto& c : cases) {
    Position p = Read(c.before);
    for (int value : c.held) p.held.Add(int8_t(value));
    // Nine seeds must agree, so the best move has to win by its points, not by luck.
    for (uint64_t luck = 0; luck < 9; ++luck) {
      Random random{luck};
      EXPECT_EQ(AICalculator().Choose(p, c.strength, random), c.best) << c.why;
    }
  }
}

TEST(Computer, GoesHomeBeforeAllElseOnline) {
  // Token 0 could kill on 18, but token 1 gets home with 53 + 3 = 56, and that must count more.
  Position p = Read("red 15 53 | green 18 5", EModeType::QUICK);
  p.seats[0].kills = 1;  // the way home is open
  p.held.Add(3);
  Random random{1};
  EXPECT_EQ(AICalculator{kOnlinePoints}.Choose(p, EAIMode::MEDIUM, random), (Move{1, 3}))
      << "it wins the match";
}

DiceFSMConfig BuiltInTables() {
  return FromJson<DiceFSMConfig>(
      Json::Parse(*Files::Read(ASSETS "/config/gameconfig.json")).value()["dicefsm"]);
}

TEST(Dice, WhoPaysForAKindOfFaceGetsIt) {
  DiceFSMConfig tables = BuiltInTables();
  const std::set<int> kinds[] = {{4, 5, 6}, {1, 2, 3}, {1, 3, 5}, {2, 4, 6}};
  Random random{5};
  DiceMemory memory;
  for (int held : {1, 3})
    for (int option = 0; option < 4; ++option) {
      std::set<int> rolled;
      for (int i = 0; i < 2000; ++i) {
        DiceFSM dice;
        dice.Boost(option, held);
        rolled.insert(dice.Roll(tables, memory, 1 + i % 6, random));
        ASSERT_EQ(dice.CurrentState(), DiceFSM::eStateType::IdealArenaState) << "for one roll";
      }
      // Equal sets mean that no other face came and that none of the kind was left out.
      EXPECT_EQ(rolled, kinds[option]) << option << " with " << held << " held";
    }
}

TEST(Dice, EverySituationHasItsTable) {
  DiceFSMConfig tables = BuiltInTables();
  Random random{5};
  DiceMemory memory;
  DiceFSM dice;
  int faces[7] = {}, longest = 0, since = 0;
  for (int i = 0; i < 6000; ++i) {
    int face = dice.Roll(tables, memory, 0, random);
    ++faces[face];
    // Counts rolls since the last six, or since the start. After the first six, up to 3 keep the
    // ideal state, 4 gives Forced6State1, and 7 or more Forced6State4. The sums below need these
    // states to follow one another in the enum.
    since = face == 6 ? 0 : since + 1;
    longest = std::max(longest, since);
    using enum DiceFSM::eStateType;
    // Newcomers have tables of their own; after its first six a seat that rolls no more of them gets help.
    auto next = faces[6] == 0 ? std::min(int(LaunchRollOneState) + since, int(LaunchRollThreeState))
                : since < 4   ? int(IdealArenaState)
                              : std::min(int(Forced6State1) + since - 4, int(Forced6State4));
    ASSERT_EQ(int(dice.CurrentState()), next) << "after roll " << i;
  }
  for (int face = 1; face <= 6; ++face) EXPECT_GT(faces[face], 300) << face;
  EXPECT_LT(longest, 20) << "a drought ends";

  dice.Killed(1);
  for (int i = 0; i < 3; ++i) {
    EXPECT_EQ(dice.CurrentState(), DiceFSM::eStateType::KillOppoState) << "for three rolls";
    dice.Roll(tables, memory, 0, random);
  }
  EXPECT_NE(dice.CurrentState(), DiceFSM::eStateType::KillOppoState);

  // Tables that leave nothing to draw end all the same.
  DiceFSMConfig poor;
  poor.arena = {{ERollMode::High, 100, {{3, 100}}}};
  dice.InitWithState(DiceFSM::eStateType::IdealArenaState);
  // The table offers nothing but a 3, so Roll must repeat it. State and counter are set back each
  // time to keep the dice on that table.
  for (int i = 0; i < 3; ++i) {
    dice.diceRoll6Counter = 0;
    dice.InitWithState(DiceFSM::eStateType::IdealArenaState);
    EXPECT_EQ(dice.Roll(poor, memory, 3, random), 3);
  }
  // However rare the other face is, nobody rolls the same one twice.
  poor.arena = {{ERollMode::High, 100, {{3, 99}, {4, 1}}}};
  for (int i = 0, last = 3; i < 50; ++i) {
    memory = {.lastChildFaceValue = last};
    dice.localLastChildFaceValue = last;
    dice.diceRoll6Counter = 0;
    dice.InitWithState(DiceFSM::eStateType::IdealArenaState);
    int rolled = dice.Roll(poor, memory, 0, random);
    // The exchange yields the old face and keeps the new one. With only 3 and 4 to draw, the rolls
    // must go 4, 3, 4, 3, however seldom the 4 is drawn.
    EXPECT_NE(std::exchange(last, rolled), rolled);
  }
  dice.InitWithState(DiceFSM::eStateType::NearWinState);
  int face = dice.Roll(poor, memory, 0, random);
  EXPECT_TRUE(face >= 1 && face <= 6);
}

TEST(Experience, EachLevelTakesMoreThanTheOneBefore) {
  // The numbers follow (level + 1) * 3100 / 30, rounded: level 4 gives 516.7, so 517.
  for (auto [level, needed] : {std::pair{0, 103}, {1, 207}, {4, 517}, {14, 1550}, {29, 3100}})
    EXPECT_EQ(ExperienceOf(level), needed) << "of level " << level;
}

}  // namespace
