/*
 * Plays matches through socket calls, at a public table or in a private room with a friend. Both
 * ways end alike: WatchTheMatch waits for word of the result, and SeeResult fetches it, adds it to
 * the resident's own tally and leaves the table. BecomeFriends is the exchange of request and
 * consent between two residents.
 */
#include "app/ChatPayloads.h"
#include "match/MatchPayloads.h"
#include "match/PrivateRoomPayloads.h"
#include "match/TablePayloads.h"
#include "social/FriendRecords.h"
#include "tests/server/month/Resident.h"

// Matches against others. The server rolls and moves for whoever only watches, as a middling player would.

namespace {

using enum ESocketCallType;

constexpr int kShareOfPurse = 10;  // a bet, at most, where there is a choice

// Of those that the menu offers at their bank's level.
const LobbiesModelData& ChooseTable(Resident& who, const PlayerProfileData& own) {
  auto& lobbies = *who.config.classicLobbies;
  int bank = own.bStars + 1;
  // The number of levels reached, less one, is the index of the highest: with levels 1, 3 and 6,
  // bank 4 has reached two and begins at table 1. The lowest level must be 1 or less, or the index
  // would be negative.
  int first =
      int(std::ranges::count_if(lobbies.BANKLEVELS.levels, [&](int level) { return bank >= level; })) - 1;
  auto& tables = *lobbies.PUBLIC.CLASSIC;
  int table = first;
  // The last table whose bet is at most a tenth of the coins wins: with 5000 coins and further
  // bets of 500 and 1000, it is the one for 500. If none fits, the first stays, whatever its bet.
  for (int dearer = 1; dearer < lobbies.PUBLIC.MaxLobbySeen; ++dearer)
    if (tables[size_t(first + dearer)].betCoins * kShareOfPurse <= own.coins) table = first + dearer;
  return tables[size_t(table)];
}

void WatchTheMatch(Resident& who) {
  // A bound on the rounds, so that a match without an end can't hang the test.
  constexpr int kPatience = 20'000;
  std::string told;
  for (int i = 0; i < kPatience && told.find("FetchResult") == told.npos; ++i) {
    who.Wait(2);
    told = who.Told();
  }
}

void SeeResult(Resident& who) {
  auto result = FromJson<OnGameResult>(who.Emit(FetchResult));
  auto own = std::ranges::find(result.players, who.id, &IngamePlayer::_userId);
  if (own == result.players.end()) {
    ADD_FAILURE() << who.habit.name << " has no result";
    return;
  }
  ++who.played;
  // A winIndex of 0 is the winner's, and the comparison adds 1 or 0.
  who.won += own->winIndex == 0;
  who.wonBricks += own->bricks;
  who.Emit(LeaveOnResult);
}

}  // namespace

void PlayMatch(Resident& who) {
  PlayerProfileData own = who.Profile();
  const LobbiesModelData& table = ChooseTable(who, own);
  EXPECT_GE(own.coins, table.betCoins) << who.habit.name << " can't pay the cheapest table";
  ::TableInit wish;
  wish.lobbyId = table.lobbyId;
  wish.maxPlayers = 2;
  // Drops what was told before, so that an earlier FetchResult doesn't end the watching at once.
  who.Told();
  // TableInit is both a type and a socket call here, hence the full names.
  who.Emit(ESocketCallType::TableInit, ToTree(wish));
  EXPECT_EQ(who.status, 200);
  if (who.status != 200) return;
  WatchTheMatch(who);
  SeeResult(who);
}

void PlayWithFriend(Resident& host, Resident& guest) {
  ServerGameInit wish;
  wish.gameType = EGameType::PRIVATE;
  wish.maxPlayers = 2;
  wish.lobbyId = host.config.classicLobbies->PRIVATE.CLASSIC->front().lobbyId;
  auto room = FromJson<RoomData>(host.Emit(CreateRoom, ToTree(wish)));
  ServerJoinRoom join;
  // The guest can only join with the code from the host's room, so the room comes first and the
  // start last.
  join.privateCode = room.privateCode;
  guest.Emit(JoinRoom, ToTree(join));
  EXPECT_EQ(guest.status, 200) << guest.habit.name << " can't come in";
  host.Told();
  host.Emit(StartGame, ToTree(PrivateGameStartEmit{room.tableId, room.privateCode}));
  EXPECT_EQ(host.status, 200) << host.habit.name << " can't begin";
  ChatSendingData gift{.type = EChatMsgType::GIFT, .index = host.config.gift.front().id, .sendAll = 1};
  host.Emit(InGameChat, ToTree(gift));
  EXPECT_EQ(host.status, 200) << host.habit.name << " can't give anything";
  WatchTheMatch(host);
  // The host's word is enough for both, as they share one match, but each fetches and leaves on
  // their own.
  for (Resident* who : {&host, &guest}) SeeResult(*who);
}

void BecomeFriends(Resident& one, Resident& other) {
  // The request names the other by playerId, while the consent names the asker by id.
  one.Emit(AddFriend, ToTree(AddFriendId{.friendId = other.playerId}));
  other.Emit(AddFriendRequestResponce, ToTree(ResponceFriendId{.friendId = one.id, .actionType = 1}));
  EXPECT_EQ(other.status, 200);
}
