/*
 * Answers the world's star board, the one among friends, and suggestions of whom to befriend.
 * World mixes invented rows with stored players, AmongFriends gathers friends and Facebook
 * contacts; both fill a Board with rows and let Rank order it. Rank also writes each row's rank
 * and score, so it must run before a board is cut or answered. Suggest ranks nothing: it filters
 * the players met.
 */
#include <algorithm>

#include "server/Friends.h"
#include "server/GameServer.h"
#include "server/Strangers.h"
#include "social/Leaderboard.h"

// Who has the most stars: in the world and among friends.

namespace {

using Leaderboard::LeaderboardDataRoot;
using Board = std::vector<LeaderboardDataRoot>;

constexpr int kShown = 50, kSuggested = 10;

LeaderboardDataRoot RowOf(const PlayerAccount& player) {
  auto row = SeenByOthers<LeaderboardDataRoot>(player);
  // The id tells rows apart when AmongFriends skips duplicates and World looks for the caller;
  // invented rows get none.
  row.userId = player.id;
  return row;
}

// Whoever has as many stars shares the place, so that friends who compare their boards read the same.
void Rank(Board& board) {
  std::ranges::stable_sort(board, std::greater(), &LeaderboardDataRoot::stars);
  for (size_t i = 0; i < board.size(); ++i) {
    bool isShared = i > 0 && board[i].stars == board[i - 1].stars;
    // Stars of 90, 70, 70 and 40 give the ranks 1, 2, 2 and 4: after a shared place the count goes
    // on from the position.
    board[i].rank = isShared ? board[i - 1].rank : int(i) + 1;
    board[i].score = std::to_string(board[i].stars);
  }
}

// Always the same ones; the best has all the stars that a milestone asks for.
Board MadeUp(const GameServer& server) {
  constexpr int kStep = 131;
  auto& milestones = server.configuration.Prices().stars;
  int most = milestones.empty() ? kShown : milestones.back().starLevel;
  Board board;
  for (int i = 0; i < kShown; ++i) {
    LetteredStranger who(i * kStep);
    LeaderboardDataRoot row;
    row.name = who.name;
    row.image = who.face;
    row.pImg = std::to_string(who.face);
    // Falls with the square of the distance from the end: when `most` is 5000, row 0 has 5000
    // stars, row 25 has 1250 and row 49 has 2. Nobody gets less than 1.
    row.stars = std::max(1, most * (kShown - i) * (kShown - i) / (kShown * kShown));
    board.push_back(row);
  }
  return board;
}

// The caller stands below it when they aren't in it.
Json World(Call& call) {
  auto& server = call.server;
  Board board = MadeUp(server);
  auto own = RowOf(call.player);
  auto others = [&](const std::string& what, int stars) {
    // The limit cuts the list of ids but not the count, since count(*) answers a single row
    // however many players it covers.
    return server.database.Ask(
        "SELECT " + what +
            " FROM players WHERE stars > ? AND state NOT IN (?, ?) AND id != ? "
            "ORDER BY stars DESC LIMIT ?",
        {stars, int(ACCOUNT_STATE::DELETED), int(ACCOUNT_STATE::BLOCKED), call.player.id, kShown});
  };
  // Counted while the board holds only invented rows; after the stored players are added, they
  // would count twice.
  auto above = std::ranges::count_if(board, [&](auto& row) { return row.stars > own.stars; }) +
               others("count(*)", own.stars)[0][0].Int();
  for (auto& row : others("id", 0)) board.push_back(RowOf(*server.players.Find(row[0].Text())));
  board.push_back(own);
  Rank(board);
  // Fifty invented rows and the caller's are always there, so this only cuts and never adds blank
  // rows.
  board.resize(kShown);
  if (std::ranges::find(board, own.userId, &LeaderboardDataRoot::userId) == board.end()) {
    // With 200 above, the rank is 201. The maximum is for ties: with 45 above and ten others
    // level, the caller, added last, is sorted behind them and cut off, and gets 51.
    own.rank = std::max(int(above), kShown) + 1;
    own.score = std::to_string(own.stars);
    board.push_back(own);
  }
  return ToTree(Leaderboard::Data{board, {}});
}

Json AmongFriends(Call& call) {
  Friends friends(call.server, call.player);
  if (auto named = call.Body<FacebookIdListData>().fbIdArray; !named.empty()) friends.NameOnFacebook(named);
  // The caller's row comes first, so `add` also skips the caller, as it does anyone who is both a
  // friend and a Facebook contact.
  Board board{RowOf(call.player)};
  auto add = [&](const PlayerAccount& other) {
    if (std::ranges::find(board, other.id, &LeaderboardDataRoot::userId) == board.end())
      board.push_back(RowOf(other));
  };
  std::ranges::for_each(friends.All(), add);
  std::ranges::for_each(friends.OnFacebook(), add);
  Rank(board);
  return ToTree(Leaderboard::Data{{}, board});
}

// Whom the player has met and hasn't asked yet.
Json Suggest(Call& call) {
  Friends friends(call.server, call.player);
  std::vector<Request> suggested;
  for (auto& other : friends.Met()) {
    // After ten suggestions the rest are passed over, so whoever Met lists first is preferred.
    if (friends.Has(other) || friends.HasAsked(other.id) || suggested.size() >= kSuggested) continue;
    suggested.push_back(SeenByOthers<Request>(other));
    suggested.back().isOnline = call.server.live.IsOnline(other.id);
  }
  return ToTree(suggested);
}

}  // namespace

Feature StarBoardFeature(GameServer&) {
  return {{
              {"POST", NetworkConstant::GlobalLeaderboardList, World},
              {"POST", NetworkConstant::FriendsLeaderboardList, AmongFriends},
              {"POST", NetworkConstant::FriendSuggestionList, Suggest},
          },
          {},
          {}};
}
