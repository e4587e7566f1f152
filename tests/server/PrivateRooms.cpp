/*
 * Plays private rooms with three phones on one server: who may start, who keeps a seat, when a
 * room closes and who pays the bet. The fixture logs in and connects all three, then lets the
 * owner create a room, so a test begins with one player seated. Joining and starting go by the
 * code and table in the shared room, while answers leave their status in the phone that asked.
 * Coins are compared with the balance the owner had before anything was bet.
 */
#include "base/Milliseconds.h"
#include "match/PrivateRoomPayloads.h"
#include "match/TablePayloads.h"
#include "tests/server/Phone.h"

namespace {

using enum ESocketCallType;
using testing::HasSubstr;

struct PrivateRooms : ServerTest {
  PrivateRooms() : ServerTest(Who::Settled) {
    // Login comes first, as Connect hands over the token that it brought.
    for (Phone* phone : {&owner, &guest, &other}) {
      phone->Login();
      phone->Connect();
    }
    coins = owner.Profile().coins;
    room = Create(owner);
  }
  const LobbiesModelData& Lobby() {
    return server->configuration.Values().classicLobbies->PRIVATE.CLASSIC->at(0);
  }
  // An empty table asks for a new room, a given one for that very room. The result reaches Join
  // and Begin only if the caller stores it in room.
  RoomData Create(Phone& phone, const std::string& tableId = {}) {
    ServerGameInit wish;
    wish.lobbyId = Lobby().lobbyId;
    wish.tableId = tableId;
    return FromJson<RoomData>(phone.Emit(CreateRoom, ToTree(wish)));
  }
  Json Join(Phone& phone) {
    ServerJoinRoom wish;
    wish.privateCode = room.privateCode;
    return phone.Emit(JoinRoom, ToTree(wish));
  }
  JoinRefusal WhyNot(const Json& answer) {
    return JoinRefusal(FromJson<ResponseErrorData>(answer).gameStatus);
  }
  Json Begin(Phone& phone) {
    return phone.Emit(StartGame, ToTree(PrivateGameStartEmit{room.tableId, room.privateCode}));
  }
  // Without a table the answer is still a good one, with an empty tableId.
  RoomTableId TableOf(Phone& phone) { return FromJson<RoomTableId>(phone.Emit(RunningGame)); }

  Phone owner{*this}, guest{*this}, other{*this};
  int64_t coins = 0;
  RoomData room;
};

TEST_F(PrivateRooms, WhenTheOwnerLeavesTheNextOneMayStart) {
  Join(guest);
  Join(other);
  owner.Emit(PlayerLeft);
  // Only the latest event is kept in pushed, so it is read before anything else is sent to the
  // guest.
  auto left = FromJson<JoinLobbyPmpData>(guest.pushed);
  EXPECT_EQ(left._owner, guest.Profile()._userId);
  EXPECT_EQ(left._leftUserId, owner.Profile()._userId);
  Begin(other);
  EXPECT_EQ(other.status, 404);
  Begin(guest);
  EXPECT_EQ(guest.status, 200);
  EXPECT_EQ(owner.Profile().coins, coins);
  EXPECT_EQ(other.Profile().coins, coins - Lobby().betCoins);
}

TEST_F(PrivateRooms, ItWaitsOnWhenTheServerComesBack) {
  Join(guest);
  Restart();
  // The logins outlast the restart, so the phones only connect anew, with the tokens they had.
  for (Phone* phone : {&owner, &guest}) phone->Connect();
  EXPECT_EQ(TableOf(guest).tableId, room.tableId);
  Begin(owner);
  EXPECT_EQ(owner.status, 200);
  EXPECT_EQ(guest.Profile().coins, coins - Lobby().betCoins);
}

TEST_F(PrivateRooms, ItClosesInTimeAlsoWhenTheServerWasAwayOrItsClockIsSetBack) {
  // Times are in seconds, the clock in milliseconds. First the 1800 seconds pass with no server
  // there; then the server is back at once and runs them itself, with its date a day earlier.
  constexpr struct {
    double away, back;
    int64_t clock;
  } kCases[] = {{1800, 0.1, 0}, {0, 1800, -Milliseconds::kDay}};
  for (auto& [away, back, clock] : kCases) {
    SCOPED_TRACE(clock);
    room = Create(owner);
    server.reset();
    Play(away);
    loop.SetUtc(loop.UtcMilliseconds() + clock);
    Start();
    Play(back);
    owner.Connect();
    EXPECT_EQ(TableOf(owner).tableId, "");
    EXPECT_EQ(owner.status, 200);
  }
}

TEST_F(PrivateRooms, AGuestWhoIsAwayLosesTheSeatAndTheOwnerHearsWhyNothingBegins) {
  Join(guest);
  guest.socket->Disconnect();
  Play(1);
  // It is the attempt to start that costs the absent guest the seat: mere absence is borne for
  // longer, as WhoStaysAwayHasLeftTheRoom shows with 50 seconds.
  EXPECT_EQ(WhyNot(Begin(owner)), JoinRefusal::NotYetStarted);
  Play(0.1);
  EXPECT_EQ(FromJson<JoinLobbyPmpData>(owner.pushed)._leftUserId, guest.Profile()._userId);
  EXPECT_EQ(TableOf(owner).players.size(), 1u);
  // The owner sits alone now, and it takes a second player to start.
  Join(other);
  Begin(owner);
  EXPECT_EQ(owner.status, 200);
  EXPECT_EQ(guest.Profile().coins, coins);
}

TEST_F(PrivateRooms, AMatchThatTheStoreCantKeepHasntBegun) {
  Join(guest);
  guest.Told();
  // From now on nothing that is paid can be stored.
  for (auto sql :
       {"PRAGMA foreign_keys = ON",
        "CREATE TABLE full(player REFERENCES players(id) DEFERRABLE INITIALLY DEFERRED)",
        "CREATE TRIGGER isFull AFTER INSERT ON ledger BEGIN INSERT INTO full VALUES('nobody'); END"})
    server->database.Ask(sql);
  // The trigger's own insert succeeds, because its foreign key is deferred; the missing player is
  // noticed only when the transaction commits. So the failure comes after the bets were booked,
  // and they must all be undone.
  Begin(owner);
  EXPECT_NE(owner.status, 200);
  server->database.Ask("DROP TRIGGER isFull");
  EXPECT_EQ(owner.Profile().coins, coins);
  Begin(owner);
  EXPECT_EQ(owner.status, 200);
  EXPECT_THAT(guest.Told(), HasSubstr("StartGame"));
  EXPECT_EQ(guest.Profile().coins, coins - Lobby().betCoins);
}

TEST_F(PrivateRooms, WhoStaysAwayHasLeftTheRoom) {
  Join(guest);
  owner.socket->Disconnect();
  // A seat is kept for 50 seconds of absence but not for 70.
  Play(50);
  EXPECT_EQ(TableOf(guest).players.size(), 2u) << "a short way through a tunnel costs nothing";
  Play(20);
  EXPECT_EQ(TableOf(guest)._owner, guest.Profile()._userId);
  guest.socket->Disconnect();
  // With nobody connected the room stands for ten minutes; only once another has joined does the
  // absent guest's time run out.
  Play(600);
  Join(other);
  EXPECT_EQ(other.status, 200) << "who has shared the code is still away, and nobody waited";
  Play(70);
  EXPECT_EQ(TableOf(other)._owner, other.Profile()._userId);
}

TEST_F(PrivateRooms, AnOwnerWithoutTheCoinsStaysAndIsToldSo) {
  Join(guest);
  auto account = server->players.Find(owner.Profile()._userId);
  // Booking adds a difference: with 2000 coins it is -1999, which leaves exactly 1.
  server->players.Book(*account, {.coins = 1 - coins}, "spent");
  EXPECT_EQ(WhyNot(Begin(owner)), JoinRefusal::TooFewCoins);
  EXPECT_EQ(TableOf(owner).players.size(), 2u);
}

TEST_F(PrivateRooms, WhoLeavesAMomentTooLatePaysNothing) {
  Join(guest);
  Begin(owner);
  // Begin has played just 0.2 seconds by now, so leaving still calls the match off for both.
  guest.Emit(PlayerLeft);
  EXPECT_EQ(guest.Profile().coins, coins);
  EXPECT_EQ(owner.Profile().coins, coins);
  EXPECT_EQ(guest.Profile().totalMatches, 0);
}

TEST_F(PrivateRooms, WhoLeavesOneThatHasClosedGetsNothingBackForIt) {
  Join(guest);
  Play(1801);
  EXPECT_EQ(WhyNot(Join(other)), JoinRefusal::Expired);
  // Nothing was paid for a room that never started, so leaving it, or going on to another, must
  // not pay a bet back.
  owner.Emit(PlayerLeft);
  Create(guest);
  EXPECT_EQ(guest.status, 200);
  for (Phone* phone : {&owner, &guest}) EXPECT_EQ(phone->Profile().coins, coins);
}

TEST_F(PrivateRooms, WhoComesAfterAllHaveLeftHearsThatItIsOver) {
  owner.Emit(LeaveRoom);
  // The new room isn't stored, so Join below still uses the code of the first one.
  Create(guest);
  EXPECT_EQ(WhyNot(Join(other)), JoinRefusal::Expired) << "the code was right";
}

TEST_F(PrivateRooms, AMatchThatHasBegunIsNotBegunAgain) {
  Join(guest);
  auto account = server->players.Find(guest.Profile()._userId);
  // Leaves the guest exactly the bet. After the first start the purse is empty, and the second
  // must neither charge again nor unseat the guest for it.
  server->players.Book(*account, {.coins = Lobby().betCoins - coins}, "spent");
  Begin(owner);
  Begin(owner);
  EXPECT_EQ(owner.status, 200);
  EXPECT_EQ(owner.Profile().coins, coins - Lobby().betCoins);
  EXPECT_EQ(TableOf(guest).players.at(1).status, EPlayerState::PLAYING) << "who has paid all, plays";
}

TEST_F(PrivateRooms, AnOpenMatchIsLeftOnlyForARoomThatCanBeEntered) {
  // The word struct is needed, since using enum brings in an enumerator of the same name that
  // hides the type.
  struct TableInit wish;
  wish.lobbyId = 1;
  guest.Emit(ESocketCallType::TableInit, ToTree(wish));
  Play(10);
  std::string match = TableOf(guest).tableId;
  Join(other);
  Begin(owner);
  // The refusal has to come before the guest is taken out of the open match, or the guest would
  // end up with neither.
  EXPECT_EQ(WhyNot(Join(guest)), JoinRefusal::AlreadyStarted);
  EXPECT_EQ(TableOf(guest).tableId, match);
  EXPECT_EQ(TableOf(guest).gameStatus, ELUDO_GAME_STATUS::RUNNING);
  owner.Emit(PlayerLeft);
  room = Create(owner);
  Join(guest);
  EXPECT_EQ(guest.status, 200);
  EXPECT_EQ(TableOf(guest).tableId, room.tableId);
}

TEST_F(PrivateRooms, ARoomThatNoLongerWaitsIsNotReplacedByAnother) {
  EXPECT_EQ(Create(owner, room.tableId).privateCode, room.privateCode);
  owner.Emit(PlayerLeft);
  // The owner was the only one in it, so the table no longer waits; asking for it gives 404 rather
  // than a new room.
  Create(owner, room.tableId);
  EXPECT_EQ(owner.status, 404);
}

}  // namespace
