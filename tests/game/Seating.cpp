/*
 * Checks how players, colours and tokens get their places when a match is set up, from the
 * server's start, from an order or from a kept match. The tests write into the state behind
 * TheMatch or hand in start data, run the seating inside game.In, and compare the seats, the token
 * lists or the screen that follows. Most wait first until the board has players, because the
 * seating is done over a match that is already running. Later tests feed damaged or incomplete
 * data and expect a playable board or the way back to the menu.
 */
#include <gtest/gtest.h>

#include "app/PreferenceKeys.h"
#include "engine/Device.h"
#include "match/TheMatch.h"
#include "match/setup/MatchOrder.h"
#include "match/setup/SeatPlayers.h"
#include "match/setup/ServerMatch.h"
#include "net/PlayerProfile.h"
#include "tests/driver/PlayMatch.h"

namespace {

using enum EColor;

struct Table {
  EGameType type;
  int seats, self;  // how many, and which of them is the local player
  EColor chosen;    // what the local player likes best
  std::vector<EColor> colors;
};

// Whoever sits where: the own colour is the nearest, and the server's tokens come to their owners.
TEST(Seating, EverybodyHasAColourAndTheirOwnTokens) {
  // In the online tables the chosen colour is also the one at the own seat. In the others the two
  // differ, as with BLUE chosen and GREEN at seat 1, so a seat has to follow its player's colour
  // and not the wish.
  const Table tables[] = {
      {EGameType::ONLINE, 4, 2, GREEN, {BLUE, RED, GREEN, YELLOW}},
      {EGameType::ONLINE, 2, 1, RED, {YELLOW, RED}},
      {EGameType::ONLINE, 2, 0, BLUE, {BLUE, GREEN}},
      {EGameType::PRIVATE, 4, 1, BLUE, {RED, GREEN, YELLOW, BLUE}},
      {EGameType::PRIVATE, 3, 2, RED, {RED, GREEN, YELLOW}},
      {EGameType::PRIVATE, 2, 1, RED, {RED, YELLOW}},
      {EGameType::PASSNPLAY, 3, 0, RED, {YELLOW, RED, BLUE}},
  };
  Driver game({.match = "pass,4"});
  ASSERT_TRUE(game.Until([] { return !TheBoard().player.empty(); }));
  for (auto& table : tables) {
    SCOPED_TRACE(testing::Message() << "type " << int(table.type) << ", seat " << table.self << " of "
                                    << table.seats);
    game.In([&] {
      PlayerTap& tap = TheMatch().playerTap;
      tap.MainGameType = table.type;
      tap.NoOfPlayers = table.seats;
      tap.SelfColor = int(table.chosen);
      // All four lists are reset whatever the number of seats, or tokens of the table before would
      // remain.
      tap.PawnStacks.assign(4, {{-1, -1, -1, -1}});
      TheMatch().playerJoined.assign(size_t(table.seats), {});
      for (int i = 0; i < table.seats; ++i) {
        auto& player = TheMatch().playerJoined[size_t(i)];
        player._userId = i == table.self ? ThePlayer().UserId() : "other" + std::to_string(i);
        player.color = table.colors[size_t(i)];
        // Two players sit opposite each other and use lists 0 and 2, so seat 1 finds its token,
        // 11, in list 2. With three or four players, list and seat have the same number.
        tap.PawnStacks[size_t(table.seats == 2 ? 2 * i : i)].pos[0] = 10 + i;
      }
      SeatPlayers();

      auto& seats = TheBoard().position.seats;
      for (int i = 0; i < table.seats; ++i) {
        EXPECT_EQ(seats[size_t(i)].color, table.colors[size_t(i)]) << i;
        EXPECT_EQ(seats[size_t(i)].tokens[0], 10 + i);
      }
      Vec2 base = BoardController::Instance()->tokens->PlaceOf({int8_t(table.self), 0}, Track::kBase);
      EXPECT_TRUE(base.x < 0 && base.y < 0) << "the own base lies at the lower left";
    });
  }
}

// Lists of tokens by the places on the board, as the server's start or the rules of the match have them.
TEST(Seating, EveryMatchBeginsWithItsTokensInPlace) {
  Driver game({.match = "pass,4"});
  ASSERT_TRUE(game.Until([] { return !TheBoard().player.empty(); }));
  // Taken once and read after every start below, so the test counts on the match state staying the
  // same object.
  MatchState& match = *game.In([] { return &TheMatch(); });
  auto stacks = [&] {
    std::string all;
    for (auto& place : match.playerTap.PawnStacks) all += ToJson(place.pos);
    return all;
  };
  // For two players the second list moves to place 2 and the places between are filled with -1. A
  // list that is too short is filled up as well: {1} with two pawns becomes [1,-1].
  struct {
    size_t seats;
    PawnStacks sent;
    const char* laid;
    // The last start claims a billion pawns, and the lists must still hold only four.
    int pawns = 2;
  } starts[] = {
      {2, {{1, 2}, {3, 4}, {}, {}}, "[1,2][-1,-1][3,4][-1,-1]"},
      {3, {{1, 2}, {3, 4}, {5, 6}, {}}, "[1,2][3,4][5,6][]"},
      {4, {{1}, {3, 4}, {5, 6}, {7, 8}}, "[1,-1][3,4][5,6][7,8]"},
      {2, {{1}, {2}, {}, {}}, "[1,-1,-1,-1][-1,-1,-1,-1][2,-1,-1,-1][-1,-1,-1,-1]", 1'000'000'000},
  };
  for (auto& start : starts) {
    std::vector<PlayerJoinedData> players(start.seats);
    game.In([&] { TakeOver(StartGameData{.pawns = start.pawns, .ps = start.sent, .players = players}); });
    EXPECT_EQ(stacks(), start.laid);
  }
  // Two tokens per player leave the other two at 56, and a quick match puts the first token at 0.
  // Lists given in the order win over both, and 300 players still give four lists.
  struct {
    MatchOrder order;
    const char* laid;
  } orders[] = {
      {{.players = 3, .tokens = 2}, "[-1,-1,56,56][-1,-1,56,56][-1,-1,56,56][-1,-1,56,56]"},
      {{.mode = EModeType::QUICK, .players = 2}, "[0,-1,-1,-1][-1,-1,-1,-1][0,-1,-1,-1][-1,-1,-1,-1]"},
      {{.mode = EModeType::QUICK, .players = 2, .stacks = {{7, 7}, {8, 8}}},
       "[7,7][-1,-1,-1,-1][8,8][-1,-1,-1,-1]"},
      {{.type = EGameType::PRIVATE, .mode = EModeType::QUICK, .players = 300},
       "[0,-1,-1,-1][0,-1,-1,-1][0,-1,-1,-1][0,-1,-1,-1]"},
  };
  for (auto& [order, laid] : orders) {
    game.In([&] { order.Begin(); });
    EXPECT_EQ(stacks(), laid);
  }
}

// What was kept of a match may be damaged.
TEST(Seating, AMatchBeginsWhateverBecameOfTheSeatsOfTheLastOne) {
  Driver game({.match = "pass,4"});
  // No seats, one, too many, and colours outside the enum: each has to end in a board with more
  // than one player.
  for (std::string seats : {"[]", "[{}]", "[{},{},{},{},{},{}]", R"([{"color":-2000000001},{"color":99}])"}) {
    game.In([&] {
      // Has to be in the preferences before the order "pass,saved" begins, as that is what reads
      // it.
      Of<Device>().Protected().Set(NameOf(EKey::SAVED_GAME),
                                   R"({"savedGameDatas":[{"boardData":{"localPlayers":)" + seats + "}}]}");
      MatchOrder::From("pass,saved")->Begin();
    });
    game.Play(3);
    EXPECT_TRUE(game.In([] { return TheBoard().player.size() > 1; })) << seats;
  }
}

// An answer that leaves somebody out.
TEST(Seating, NobodyWhoIsMissingHasTheTurn) {
  Driver game({.match = "pass,4"});
  ASSERT_TRUE(game.Until([] { return !TheBoard().player.empty(); }));
  game.In([] {
    // Turn 3 belongs to nobody once a single player is left, so the turn falls to seat 0.
    TheMatch().playerTap.TurnNo = 3;
    TheMatch().playerJoined.resize(1);
    SeatPlayers();
    EXPECT_EQ(TheBoard().CurrTurn(), 0);
    EXPECT_TRUE(TheBoard().position.IsOver()) << "or the server wouldn't be asked again";
  });
}

TEST(Seating, NobodyPlaysAtATableWhereTheyDontSit) {
  Driver game({.match = "pass,2"});
  ASSERT_TRUE(game.Until([] { return !TheBoard().player.empty(); }));
  game.In([] {
    TheMatch().playerTap.MainGameType = EGameType::ONLINE;
    // None of the seven empty entries carries the local player's id, so there is no own seat and
    // the game goes back to the menu.
    TheMatch().playerJoined.assign(7, {});
    SeatPlayers();
  });
  EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
}

}  // namespace
