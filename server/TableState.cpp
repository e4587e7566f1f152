/*
 * Keeps a table's state, rebuilds a running match from it, and turns it into what players are
 * sent. The match itself isn't stored: BeginGame and Restore both lay it out from the seed and the
 * chairs, and Restore then repeats the kept inputs in order. The remaining methods read the
 * chairs, which hold people and rewards, and the game, which holds the standing of each seat. Many
 * of them need a game, so they must not be called before the first match has begun.
 */
#include "server/TableState.h"

#include <algorithm>

#include "base/Text.h"

namespace {

// An input as one number.
constexpr int kSeats = 4, kValues = 7;

// A number with mixed digits. If a seat has four tokens, kind 1, seat 2, token 3 and value 5 give
// ((1*4+2)*4+3)*7+5 = 194. The value must stay within 0 to 6 and the seat within 0 to 3, or one
// digit spills into the next. Changing a base makes inputs already kept unreadable.
int CodeOf(const LudoGame::Input& input) {
  return ((input.kind * kSeats + input.seat) * Track::kTokens + input.token) * kValues + input.value;
}

// Takes the digits off from the last: 194 leaves value 5, then 27 gives token 3, and 6 gives seat
// 2 and kind 1. The kind is the top digit and has no limit, so a kind added at the end leaves old
// codes as they are.
LudoGame::Input InputOf(int code) {
  LudoGame::Input input;
  input.value = int8_t(code % kValues);
  input.token = int8_t(code / kValues % Track::kTokens);
  input.seat = int8_t(code / kValues / Track::kTokens % kSeats);
  input.kind = LudoGame::Input::Kind(code / kValues / Track::kTokens / kSeats);
  return input;
}

}  // namespace

// The chairs must be filled before. Raising the number of matches gives Once new names, so what
// was booked for the last match can happen again.
void TableState::BeginGame(int64_t newSeed) {
  seed = newSeed;
  chat.clear();
  invited.clear();
  counter = 0;
  ++matches;
  status = ELUDO_GAME_STATUS::RUNNING;
  LayOut();
}

// Replaces any earlier game. Both a new match and a restored one start here, so the same seed,
// chairs and mode give the same beginning.
void TableState::LayOut() {
  game.emplace(uint64_t(seed), int(chairs.size()), mode);
  for (int i = 0; i < int(chairs.size()); ++i) game->StartFrom(i, chairs[size_t(i)].tokens.ByToken());
}

// Leaves out the counter and the game, which Restore works out again from the inputs.
std::string TableState::ToKeep() const {
  return ToJson(*this);
}

std::string TableState::InputsToKeep() const {
  std::string text;
  for (auto& input : game->Inputs()) text += std::to_string(CodeOf(input)) + ' ';
  return text;
}

// On false the object is partly filled; its caller still reads chairs and status from it to give
// bets back.
bool TableState::Restore(const std::string& kept, const std::string& keptInputs) {
  // More than four chairs wouldn't fit into the code of an input.
  if (!ReadJson(kept, *this) || chairs.size() > kSeats) return false;
  bool wasPlayed = status != ELUDO_GAME_STATUS::WAITING && !chairs.empty();
  if (!wasPlayed) return true;
  if (chairs.size() < 2) return false;
  LayOut();
  for (auto& code : Split(keptInputs, ' ')) {
    // The kept text ends with a space, which can leave an empty piece.
    if (code.empty()) continue;
    LudoGame::Input input = InputOf(std::atoi(code.c_str()));
    if (!game->Do(input)) return false;
    using enum LudoGame::Input::Kind;
    // Adds one for a roll, move or pass and nothing for other kinds: roll, move, power-up, roll
    // makes 3.
    counter += input.kind == Roll || input.kind == Move || input.kind == Pass;
  }
  return true;
}

bool TableState::Plays(int seat) const {
  // The status is tested first, because without a match there may be no game for SeatAt to read.
  return status == ELUDO_GAME_STATUS::RUNNING && SeatAt(seat).status == EPlayerState::PLAYING;
}

// Counts how often the seat begins a run of inputs: seats 0 0 1 0 make two turns for seat 0.
// Leaving is skipped, or it would split a turn in two.
int TableState::Turns(int seat) const {
  int turns = 0, before = -1;
  for (auto& input : game->Inputs()) {
    if (input.kind == LudoGame::Input::Leave) continue;
    turns += input.seat == seat && before != seat;
    before = input.seat;
  }
  return turns;
}

int TableState::PowerUps(int seat) const {
  return int(std::ranges::count_if(game->Inputs(), [&](auto& input) {
    return input.kind == LudoGame::Input::PowerUp && input.seat == seat;
  }));
}

int TableState::SeatOf(const std::string& player) const {
  auto chair = std::ranges::find_if(chairs, [&](auto& c) { return c.IsHere() && c.player == player; });
  return chair == chairs.end() ? -1 : int(chair - chairs.begin());
}

// Unlike SeatOf, this still counts those who left, so they can see a result or come back to a
// room.
bool TableState::HasSeen(const std::string& player) const {
  return std::ranges::any_of(chairs, [&](auto& chair) { return !chair.IsBot() && chair.player == player; });
}

// Also true of a table without chairs; bots don't keep one alive.
bool TableState::IsAbandoned() const {
  return std::ranges::none_of(chairs, &Chair::IsHere);
}

std::string TableState::Once(const std::string& what) const {
  return what + " " + id + " " + std::to_string(matches);
}

PawnStacks TableState::Stacks() const {
  PawnStacks stacks;
  for (int i = 0; i < int(chairs.size()); ++i)
    stacks[i].assign(SeatAt(i).tokens.begin(), SeatAt(i).tokens.end());
  return stacks;
}

std::vector<PlayerJoinedData> TableState::Players() const {
  std::vector<PlayerJoinedData> players;
  for (int i = 0; i < int(chairs.size()); ++i) {
    PlayerJoinedData& data = players.emplace_back(chairs[size_t(i)].data);
    // The colour follows from the size of the table, not from how many sit there, so it stays when
    // others join.
    data.color = EColor(SeatPlace(i, maxPlayers));
    if (!game) continue;
    const Seat& seat = SeatAt(i);
    data.status = seat.status;
    data.kills = seat.kills;
    data.died = seat.died;
    data.winIndex = seat.place;
    // Bricks come from the game only while the seat plays; afterwards those in the chair's data
    // stand.
    if (seat.status == EPlayerState::PLAYING) data.wonBricks = seat.bricks;
  }
  return players;
}

IngamePlayer TableState::Standing(int seat) const {
  auto& chair = chairs[size_t(seat)];
  const Seat& standing = SeatAt(seat);
  IngamePlayer player;
  player.status = standing.status;
  player._userId = chair.data._userId;
  player.winIndex = standing.place;
  player.kills = standing.kills;
  player.died = standing.died;
  player.isBot = chair.IsBot();
  player.bricks = chair.data.wonBricks;
  player.wonEnergies = chair.data.wonEnergies;
  player.wonShield = chair.data.wonShield;
  player.wonSBricks = chair.data.wonSBricks;
  player.winCoins = chair.betBack;
  player.chestType = chair.chestType;
  player.levelUp = chair.data.levelUp;
  player.levelUpReward = chair.data.levelUpReward;
  player.level = chair.data.level;
  return player;
}

std::vector<IngamePlayer> TableState::Standings() const {
  std::vector<IngamePlayer> standings;
  for (int i = 0; i < int(chairs.size()); ++i) standings.push_back(Standing(i));
  return standings;
}

RoomTableId TableState::Room() const {
  RoomTableId room;
  room.tableId = id;
  // A room that still waits is entered again without its code; one that shows it counts as gone.
  if (status != ELUDO_GAME_STATUS::WAITING) room.privateCode = privateCode;
  room._owner = owner;
  room.gameStatus = status;
  room.undoActivated = undoActivated;
  room.mode = mode;
  room.gameType = gameType;
  room.players = Players();
  return room;
}

// Works without a game, and shows the code even while the room waits, unlike Room.
JoinLobbyPmpData TableState::PrivateRoom(const std::string& whoLeft) const {
  JoinLobbyPmpData room;
  room._tableId = id;
  room._owner = owner;
  room.gameStatus = status;
  room.lobbyId = lobby.lobbyId;
  room.mode = mode;
  room.privateCode = privateCode;
  room.players = Players();
  room._leftUserId = whoLeft;
  return room;
}

StartGameData TableState::Start(int64_t now) const {
  StartGameData start;
  start.tableId = id;
  start.pawns = Track::kTokens;
  start.uts = now;
  start.ps = Stacks();
  start.mode = mode;
  start.brickCells = game->Now().BrickCells();
  start.undoActivated = undoActivated;
  start.players = Players();
  return start;
}

OnGameResult TableState::Result(int flag) const {
  OnGameResult result;
  result.tableId = id;
  result.privateCode = privateCode;
  result.flag = flag;
  result.players = Standings();
  return result;
}
