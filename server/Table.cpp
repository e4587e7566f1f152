#include "server/Table.h"

#include <algorithm>

#include "base/Cipher.h"
#include "base/Log.h"
#include "base/Text.h"
#include "match/rules/Experience.h"
#include "server/Rewards.h"

namespace {

constexpr double kFirstGuest = 3, kNextGuest = 1, kStarts = 1.5, kOpening = 3;
constexpr double kTumble = 0.9, kCell = 0.1, kKill = 1.5, kCellBack = 0.05, kUndoExtra = 3;
constexpr double kRetry = 1;
constexpr size_t kLongestMessage = 200;
constexpr int kIdLength = 16, kPictures = 24;
constexpr const char* kNames[] = {"Layla", "Mateo", "Sofia", "Omar",  "Chloe", "Hugo",  "Aisha", "Luca",
                                  "Maya",  "Felix", "Priya", "Jonas", "Zara",  "Emil",  "Nadia", "Bruno",
                                  "Leila", "Theo",  "Farah", "Marco", "Ines",  "Yusuf", "Elena", "Kenji"};

}  // namespace

Table::Table(GameServer& server, const TableInit& wish, LobbiesModelData lobby)
    : id(RandomId(kIdLength)), server(server), wish(wish), lobby(std::move(lobby)) {}

bool Table::Fits(const TableInit& other) const {
  return status == ELUDO_GAME_STATUS::WAITING && int(chairs.size()) < wish.maxPlayers &&
         other.maxPlayers == wish.maxPlayers && other.mode == wish.mode && other.lobbyId == wish.lobbyId;
}

void Table::Sit(const PlayerAccount& player) {
  auto& undo = server.configuration.Values().undoDiceConfig;
  Chair chair;
  chair.player = player.id;
  auto& profile = player.profile;
  PlayerJoinedData& data = chair.data;
  data._userId = player.id;
  data.name = player.name;
  data.status = EPlayerState::PLAYING;
  data.coins = profile.coins;
  data.level = profile.level;
  data.image = profile.image;
  data.pImg = profile.pImg;
  data.totalMatch = profile.totalMatches;
  data.won2p = profile.won2p;
  data.won4p = profile.won4p;
  data.winStreak = profile.winStreak;
  data.t_kills = profile.kills;
  data.equippedItem = profile.equippedItem;
  if (undo.enable)
    data.undoDice = {0, undo.maxcount, undo.gems.empty() ? 0 : undo.gems[0], false, false, undo.undoTime};
  chairs.push_back(std::move(chair));
  Tell(ESocketCallType::PlayerJoinedOmp, OnPlayerJoinedOmp{Seats().players}, int(chairs.size()) - 1);
  if (int(chairs.size()) == wish.maxPlayers)
    After(kStarts, &Table::StartMatch);
  else
    After(kFirstGuest, &Table::InviteBot);
}

void Table::InviteBot() {
  Chair chair;
  chair.strength = EAIMode(random.Below(int(EAIMode::TOTAL)));
  PlayerJoinedData& data = chair.data;
  data._userId = RandomId(24);
  do data.name = kNames[random.Below(std::size(kNames))];
  while (std::ranges::any_of(chairs, [&](auto& other) { return other.data.name == data.name; }));
  data.status = EPlayerState::PLAYING;
  data.isBot = true;
  data.aiMode = chair.strength;
  data.level = std::max(1, chairs[0].data.level + random.Below(5) - 2);
  data.coins = 500 + random.Below(200) * 50;
  data.image = random.Below(kPictures);
  data.pImg = std::to_string(data.image);
  // Half of them have something to show off.
  EquippedItem& equipped = data.equippedItem.emplace();
  equipped.diceId = random.Below(2 * equipped.kDice) - equipped.kDice;
  equipped.tokensId = random.Below(2 * equipped.kTokenSets) - equipped.kTokenSets;
  chairs.push_back(std::move(chair));
  Tell(ESocketCallType::PlayerJoinedOmp, OnPlayerJoinedOmp{Seats().players});
  if (int(chairs.size()) == wish.maxPlayers)
    After(kStarts, &Table::StartMatch);
  else
    After(kNextGuest, &Table::InviteBot);
}

void Table::StartMatch() {
  status = ELUDO_GAME_STATUS::RUNNING;
  game.emplace(random.Next(), int(chairs.size()), wish.mode);
  StartGameData start;
  start.tableId = id;
  start.pawns = Track::kTokens;
  start.uts = server.Now();
  start.ps = Stacks();
  start.mode = wish.mode;
  start.brickCells = game->Now().BrickCells();
  start.players = Seats().players;
  Tell(ESocketCallType::StartGame, start);
  Show(kOpening);
  Await();
}

int Table::SeatOf(const std::string& player) const {
  for (size_t i = 0; i < chairs.size(); ++i)
    if (!player.empty() && chairs[i].player == player && !chairs[i].hasLeft) return int(i);
  return -1;
}

bool Table::IsAbandoned() const {
  return std::ranges::none_of(chairs, [](auto& chair) { return !chair.player.empty() && !chair.hasLeft; });
}

template <class T>
void Table::Tell(ESocketCallType event, const T& data, int butFor) {
  for (size_t i = 0; i < chairs.size(); ++i)
    if (int(i) != butFor && !chairs[i].player.empty() && !chairs[i].hasLeft)
      server.live.Push(chairs[i].player, event, data);
}

void Table::Show(double seconds) {
  shownUntil = std::max(shownUntil, server.loop.Now()) + seconds;
}

void Table::Later(Loop::Timer& timer, double seconds, void (Table::*act)()) {
  timer = server.loop.After(seconds, [this, &timer, act] {
    try {
      server.Whole([&] { (this->*act)(); });
    } catch (const std::exception& error) {
      Log::Error("a table couldn't go on and tries again: {}", error.what());
      Later(timer, kRetry, act);
    }
  });
}

bool Table::CanUndo(int seat) const {
  auto& chair = chairs[size_t(seat)];
  return rolledBy == seat && !IsBot(seat) && !chair.isAutomatic && chair.data.undoDice.undoRemaining > 0;
}

void Table::Await() {
  if (status != ELUDO_GAME_STATUS::RUNNING) return;
  double shown = std::max(0., shownUntil - server.loop.Now());
  int seat = Turn();
  auto& chair = chairs[size_t(seat)];
  bool canUndo = CanUndo(seat);
  switch (game->Expects()) {
    case Next::Over:
      return After(shown, &Table::AfterMove);
    case Next::Pass:
    case Next::Void:
      return After(shown + (canUndo ? chair.data.undoDice.undoTime : 0), &Table::PassTurn);
    default:
      break;
  }
  if (IsBot(seat) || chair.isAutomatic) return After(shown + random.Between(0.4, 1.1), &Table::PassTurn);
  After(shown + server.configuration.Values().start.turnTime + (canUndo ? kUndoExtra : 0), &Table::PassTurn);
}

// The time of the seat in turn is over, or nothing can be done there.
void Table::PassTurn() {
  if (IsAbandoned()) {
    status = ELUDO_GAME_STATUS::EXIT;
    endedAt = server.loop.Now();
    return;
  }
  Next expected = game->Expects();
  if (expected == Next::Roll || expected == Next::Choose) return ActFor(Turn());
  RevealRoll();
  OnTurnSkip skip;
  skip.u1 = Turn();
  Do({LudoGame::Input::Pass, int8_t(Turn())});
  skip.u2 = Turn();
  skip.tc = ++counter;
  skip.uts = server.Now();
  skip.ps = Stacks();
  rolledBy = -1;
  Tell(ESocketCallType::TurnSkip, skip);
  Await();
}

void Table::ActFor(int seat) {
  auto& chair = chairs[size_t(seat)];
  if (!IsBot(seat) && !chair.isAutomatic) {
    chair.isAutomatic = true;
    Tell(ESocketCallType::AutoEnable, OnServerAutoTurn{seat});
  }
  if (game->Expects() == Next::Roll) {
    Roll(seat);
  } else {
    Move move = AICalculator().Choose(game->Now(), chair.strength, random);
    Play(seat, {move.value, move.token});
  }
}

void Table::Do(LudoGame::Input input) {
  if (status != ELUDO_GAME_STATUS::RUNNING || !game->Do(input)) throw Refusal("that isn't possible now");
}

void Table::RevealRoll() {
  reveal = {};
  if (auto roll = std::exchange(hidden, std::nullopt)) Tell(ESocketCallType::RollDice, *roll, roll->u1);
}

void Table::TellRoll(const OnRollDice& roll) {
  rolledBy = roll.u1;
  Show(kTumble);
  if (CanUndo(roll.u1)) {
    hidden = roll;
    reveal = server.loop.After(kTumble + chairs[size_t(roll.u1)].data.undoDice.undoTime,
                               [this] { server.Whole([this] { RevealRoll(); }); });
  } else {
    // Whoever plays for themselves gets the answer instead.
    Tell(ESocketCallType::RollDice, roll, roll.isAuto ? -1 : roll.u1);
  }
}

DiceCallBackData Table::Roll(int seat) {
  Do({LudoGame::Input::Roll, int8_t(seat)});
  RevealRoll();
  ++counter;
  OnRollDice roll;
  roll.u1 = seat;
  roll.dv = game->LastRoll();
  roll.isAuto = chairs[size_t(seat)].isAutomatic;
  roll.uts = server.Now();
  roll.tc = counter;
  TellRoll(roll);
  Await();
  DiceCallBackData answer;
  answer.dv = roll.dv;
  answer.tc = counter;
  return answer;
}

UndoResData Table::Undo(int seat, PlayerAccount& player) {
  auto& prices = server.configuration.Values().undoDiceConfig.gems;
  auto& undo = chairs[size_t(seat)].data.undoDice;
  if (!hidden || !CanUndo(seat)) throw Refusal("there is no roll to take back");
  if (undo.gemsRequired > 0 &&
      !server.players.Book(player, {.gems = -undo.gemsRequired}, "a roll taken back"))
    throw Refusal("not enough gems");
  Do({LudoGame::Input::Undo, int8_t(seat)});
  ++undo.count;
  --undo.undoRemaining;
  if (!prices.empty()) undo.gemsRequired = prices[std::min(size_t(undo.count), prices.size() - 1)];
  OnRollDice roll = *std::exchange(hidden, std::nullopt);
  reveal = {};
  roll.dv = game->LastRoll();
  TellRoll(roll);
  Await();
  UndoResData answer;
  answer.undoSuccess = true;
  answer.dv = game->LastRoll();
  answer.u1 = answer.u2 = seat;
  answer.undoRemaining = undo.undoRemaining;
  answer.gemsRequired = undo.gemsRequired;
  answer.isSufficientGems = player.profile.gems >= undo.gemsRequired;
  answer.timeStamp_uts = server.Now();
  return answer;
}

EmitUserActionResponse::Data Table::Play(int seat, const EmitUserActionClassic& move) {
  if (move.t < 0 || move.t >= Track::kTokens || move.dv < 1 || move.dv > 6)
    throw Refusal("there is no such move");
  Do({LudoGame::Input::Move, int8_t(seat), int8_t(move.t), int8_t(move.dv)});
  RevealRoll();
  rolledBy = -1;
  const Played& played = game->LastMove();
  int back = 0;
  for (auto& killed : {played.killed.count, int(played.broken.count)}) back += killed * Track::kLap;
  Show((played.from < 0 ? 2 : move.dv) * kCell + 0.3 + (back ? kKill + back * kCellBack : 0));

  OnUserAction action;
  action.u1 = seat;
  action.u2 = Turn();
  action.t = move.t;
  action.dv = move.dv;
  action.isAuto = chairs[size_t(seat)].isAutomatic;
  action.tc = ++counter;
  action.uts = server.Now();
  action.ps = Stacks();
  Tell(ESocketCallType::UserAction, action, action.isAuto ? -1 : seat);
  if (played.won) Later(winners, 0, &Table::TellWinners);
  Await();
  EmitUserActionResponse::Data answer;
  answer.u1 = seat;
  answer.u2 = action.u2;
  answer.tc = counter;
  answer.uts = action.uts;
  return answer;
}

void Table::TellWinners() {
  OnPlayerWon won;
  won.ps = Stacks();
  for (size_t i = 0; i < chairs.size(); ++i) {
    if (game->Now().seats[i].status != EPlayerState::WON) continue;
    Reward(int(i));
    IngamePlayer standing = Standing(int(i));
    PlayerWonData data;
    data._userId = standing._userId;
    data.status = int(standing.status);
    data.kills = standing.kills;
    data.died = standing.died;
    data.winIndex = standing.winIndex;
    data.wonBricks = standing.bricks;
    data.wonEnergies = standing.wonEnergies;
    won.players.push_back(std::move(data));
  }
  Tell(ESocketCallType::PlayerWon, won);
}

void Table::AfterMove() {
  Finish(0);
}

void Table::Finish(int flag) {
  status = ELUDO_GAME_STATUS::COMPLETED;
  endedAt = server.loop.Now();
  next = reveal = winners = {};
  for (size_t i = 0; i < chairs.size(); ++i) Reward(int(i));
  Tell(ESocketCallType::FetchResult, Result(flag));
}

void Table::Reward(int seat) {
  Chair& chair = chairs[size_t(seat)];
  const Seat& standing = game->Now().seats[size_t(seat)];
  bool left = standing.status == EPlayerState::LEFT;
  if ((standing.place < 0 && !left) || chair.isRewarded || chair.player.empty()) return;
  auto player = server.players.Find(chair.player);
  if (!player) return;
  auto& all = lobby.rewards;
  auto& prices = chairs.size() == 2   ? all.twoPlayers
                 : chairs.size() == 3 ? all.threePlayers
                                      : all.fourPlayers;
  auto at = [&](const std::vector<int>& list) {
    return size_t(standing.place) < list.size() ? list[size_t(standing.place)] : 0;
  };
  int homes = int(std::ranges::count(standing.tokens, Track::kHome));
  int earned = left ? 0
                    : at(prices.bricks) + standing.kills * prices.bricks_per_kill +
                          homes * prices.bricks_per_home + standing.bricks;
  chair.data.wonBricks = earned;
  chair.data.wonEnergies = left ? 0 : at(prices.energies);
  Give(server, *player, {.bricks = earned, .energies = chair.data.wonEnergies}, "match", "match " + id);
  server.players.Store(chair.player, "bet", OpenBet());

  auto& profile = player->profile;
  bool won = standing.place == 0 && !left;
  ++profile.totalMatches;
  (chairs.size() == 2 ? profile.won2p : profile.won4p) += won;
  profile.winStreak = won ? profile.winStreak + 1 : 0;
  profile.kills += standing.kills;
  profile.dailyKills += standing.kills;
  profile.xp += left ? 0 : prices.lobby_xp * (won ? 2 : 1);
  while (profile.xp >= ExperienceOf(profile.level)) profile.xp -= ExperienceOf(profile.level++);
  profile.xpData = {profile.level, profile.xp, ExperienceOf(profile.level)};
  server.players.Save(*player);
  chair.isRewarded = true;
  chair.data.levelUp = profile.level > chair.data.level;
  chair.data.level = profile.level;
}

ServerTime Table::PlayMyself(int seat) {
  // Asking again doesn't buy more time.
  if (std::exchange(chairs[size_t(seat)].isAutomatic, false) && Turn() == seat) Await();
  return {server.Now()};
}

OnGameLeave Table::Leave(int seat) {
  Chair& chair = chairs[size_t(seat)];
  if (status == ELUDO_GAME_STATUS::WAITING) {
    // Nothing was played: the seat is free again.
    chairs.erase(chairs.begin() + seat);
    if (IsAbandoned()) {
      status = ELUDO_GAME_STATUS::EXIT;
      next = {};
    } else {
      After(kNextGuest, &Table::InviteBot);
    }
    Tell(ESocketCallType::PlayerJoinedOmp, OnPlayerJoinedOmp{Seats().players});
    return {};
  }
  bool plays =
      status == ELUDO_GAME_STATUS::RUNNING && game->Now().seats[size_t(seat)].status == EPlayerState::PLAYING;
  if (plays) Do({LudoGame::Input::Leave, int8_t(seat)});
  OnGameLeave leave;
  for (size_t i = 0; i < chairs.size(); ++i) leave.players.push_back(Standing(int(i)));
  if (plays) {
    RevealRoll();
    Tell(ESocketCallType::PlayerLeft, leave, seat);
    if (game->Expects() == Next::Over)
      Finish(1);
    else
      Await();
  }
  Reward(seat);
  chair.hasLeft = true;
  return leave;
}

void Table::Say(int seat, const ChatSendingData& message) {
  auto& chair = chairs[size_t(seat)];
  InGameChatResponse said;
  said.sender = chair.player;
  said.type = message.type;
  said.index = message.index;
  said.msg = FromCodePoints(ToCodePoints(message.msg).substr(0, kLongestMessage));
  said.receiverId = message.receiverId;
  said.sendAll = message.sendAll;
  said.messageTime = std::to_string(server.Now());
  said.pImg = chair.data.pImg;
  Tell(ESocketCallType::InGameChat, said);
}

PawnStacks Table::Stacks() const {
  PawnStacks stacks;
  for (size_t i = 0; i < chairs.size(); ++i)
    if (game)
      stacks[int(i)].assign(game->Now().seats[i].tokens.begin(), game->Now().seats[i].tokens.end());
    else
      stacks[int(i)].assign(Track::kTokens, Track::kBase);
  return stacks;
}

IngamePlayer Table::Standing(int seat) const {
  auto& chair = chairs[size_t(seat)];
  const Seat& standing = game->Now().seats[size_t(seat)];
  IngamePlayer player;
  player.status = standing.status;
  player._userId = chair.data._userId;
  player.winIndex = standing.place;
  player.kills = standing.kills;
  player.died = standing.died;
  player.isBot = chair.player.empty();
  player.bricks = chair.data.wonBricks;
  player.wonEnergies = chair.data.wonEnergies;
  player.levelUp = chair.data.levelUp;
  player.level = chair.data.level;
  return player;
}

OmpPlayerData Table::Seats() const {
  OmpPlayerData seats;
  for (size_t i = 0; i < chairs.size(); ++i) {
    PlayerJoinedData data = chairs[i].data;
    data.color = EColor(wish.maxPlayers == 2 ? i * 2 : i);
    if (game) {
      const Seat& standing = game->Now().seats[i];
      data.status = standing.status;
      data.kills = standing.kills;
      data.died = standing.died;
      data.winIndex = standing.place;
    }
    seats.players.push_back(std::move(data));
  }
  return seats;
}

RoomTableId Table::Room() const {
  RoomTableId room;
  room.tableId = id;
  room.gameStatus = status;
  room.undoActivated = server.configuration.Values().undoDiceConfig.enable;
  room.mode = wish.mode;
  room.gameType = EGameType::ONLINE;
  room.players = Seats().players;
  return room;
}

GameSyncData Table::State(int seat) const {
  GameSyncData state;
  state.players = Seats().players;
  state.mode = wish.mode;
  state.lobbyId = wish.lobbyId;
  state.cnt = counter;
  state.status = int(status);
  state.isAuto = chairs[size_t(seat)].isAutomatic;
  if (!game) return state;
  auto& now = game->Now();
  state.u1 = now.turn;
  state.ps = Stacks();
  state.brickCells = now.BrickCells();
  state.d = {now.held.begin(), now.held.end()};
  state.dv = game->LastRoll();
  // Somebody else's roll that may still be taken back hasn't happened yet.
  bool isSecret = hidden && hidden->u1 != seat;
  if (isSecret) {
    state.d.pop_back();
    state.dv = 0;
    --state.cnt;
  }
  state.isRollDice = game->Expects() != Next::Roll && !isSecret;
  state.inSkipTurn = game->Expects() == Next::Pass || game->Expects() == Next::Void;
  return state;
}

OnGameResult Table::Result(int flag) const {
  OnGameResult result;
  result.tableId = id;
  result.flag = flag;
  if (!game) throw Refusal("the match hasn't begun");
  for (size_t i = 0; i < chairs.size(); ++i) result.players.push_back(Standing(int(i)));
  return result;
}
