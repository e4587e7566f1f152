/*
 * Leads a table from waiting through the match to its result and perhaps a rematch. At a public
 * table TellSeats plans the next step, a bot or the start; a private room waits for StartGame and
 * is watched for absent guests. Both end up in Begin, which takes the bets and makes the match;
 * Finish rewards the seats and opens the rematch, and PlayAgain may lead back to Begin. The timer
 * next holds the coming step and patience the last deadline. Changes run in InTransaction, which
 * restores the state on failure, and GoOn rebuilds match and timers from it.
 */
#include "server/Table.h"

#include <algorithm>

#include "base/Cipher.h"
#include "base/Log.h"
#include "server/Friends.h"
#include "server/MatchRewards.h"
#include "server/Names.h"
#include "server/Strangers.h"

namespace {

// In seconds. A lone player at a public table for four gets bots after 3, 4 and 5 seconds, and the
// match starts 1.5 later, at 6.5.
constexpr double kFirstGuest = 3, kNextGuest = 1, kStarts = 1.5, kOpening = 3, kReturning = 6;
constexpr double kRoomLives = 1800, kRetry = 1;
// Who is away from a waiting room for that long has left it, which is looked at every few seconds.
constexpr double kSeatIsKept = 60, kLooks = 5;
// The phones count thirty seconds, from when they show the result.
constexpr double kRematchOffer = 40, kBotThinks = 2;
constexpr int kFirstMatches = 3;
// Indexed by a bot's strength, so it needs an entry for each value that InviteBot can draw.
constexpr const char* kStrengths[] = {"easy", "medium", "hard"};  // by EAIMode
constexpr size_t kLongestHistory = 100;

}  // namespace

// The parameter hides the member of the same name. That member starts out empty, so the first
// transaction that keeps the table writes it whole.
Table::Table(GameServer& server, TableState kept) : server(server), state(std::move(kept)) {
  // After a restart of the server the phones come back first.
  GoOn(kReturning);
}

// From where the state stands, with the timers that belong to it.
void Table::GoOn(double pause) {
  if (state.game)
    match.emplace(*this, pause);
  else
    match.reset();
  // A running match keeps its own time, so the table's timers are dropped. In other states a match
  // is there just for its result and must stand still.
  if (state.status == ELUDO_GAME_STATUS::RUNNING)
    next = patience = {};
  else if (match)
    match->Stop();
  if (state.status != ELUDO_GAME_STATUS::WAITING) return;
  // An empty public table waits for its first Sit; with guests, TellSeats plans the next step
  // anew.
  if (!IsPrivate()) return state.chairs.empty() ? void() : TellSeats();
  // A room opened 600 seconds ago has 1200 left. One that is overdue expires at once, and a clock
  // that was set back can't give it more than the full 1800.
  double age = double(server.Now() - state.openedAt) / 1000;
  Later(patience, std::clamp(kRoomLives - age, 0., kRoomLives), [this] { Expire(); });
  After(kLooks, &Table::LookWhoIsAway);
}

void Table::InTransaction(const std::function<void()>& work) {
  // Match and timers can't be copied, so they aren't in here; GoOn makes them again from the
  // state.
  auto before = std::tuple(state, wishes, isRematchOpen);
  std::string now;
  try {
    server.InTransaction([&] {
      work();
      if (state.game || IsPrivate()) Keep(now = state.ToKeep());
    });
  } catch (const Refusal&) {
    // A refusal leaves match, timers and wishes as they are. Work that refuses has to do so before
    // it touches them.
    state = std::move(std::get<0>(before));
    throw;
  } catch (...) {  // it couldn't be stored
    std::tie(state, wishes, isRematchOpen) = std::move(before);
    GoOn(0);
    throw;
  }
  // This waits until the transaction is through, so a failed one doesn't pass for stored. If the
  // table wasn't kept, the text is empty and the next Keep writes it again.
  kept = std::move(now);
  undoneThen = server.database.Undone();
}

// A move changes little more than the inputs.
void Table::Keep(const std::string& now) {
  auto& database = server.database;
  // An unchanged state is skipped, unless the database has undone something since: then what was
  // written last may be gone from the store.
  if (now != kept || undoneThen != database.Undone())
    database.Note("INSERT INTO tables VALUES(?, ?) ON CONFLICT(id) DO UPDATE SET state = excluded.state",
                  {state.id, now});
  if (!state.game) return;
  database.Note("INSERT INTO inputs VALUES(?, ?) ON CONFLICT(id) DO UPDATE SET inputs = excluded.inputs",
                {state.id, state.InputsToKeep()});
}

void Table::Later(Loop::Timer& timer, double seconds, std::function<void()> act) {
  // The callback has its own copy of act, so a failed attempt can be repeated after a second. The
  // timer is held by reference and has to live as long as the callback can run.
  timer = server.loop.After(seconds, [this, &timer, act] {
    try {
      InTransaction(act);
    } catch (const std::exception& error) {
      Log::Error("a table couldn't go on and tries again: {}", error.what());
      Later(timer, kRetry, act);
    }
  });
}

void Table::After(double seconds, void (Table::*act)()) {
  Later(next, seconds, [this, act] { (this->*act)(); });
}

// --- Filling up ---

bool Table::Fits(const TableInit& wish) const {
  return state.status == ELUDO_GAME_STATUS::WAITING && !IsPrivate() &&
         int(state.chairs.size()) < state.maxPlayers && wish.maxPlayers == state.maxPlayers &&
         wish.mode == state.mode && wish.lobbyId == state.lobby.lobbyId;
}

// A player as the others see them, with what they may take back in one match.
PlayerJoinedData Table::Describe(const PlayerAccount& player) const {
  auto& profile = player.profile;
  PlayerJoinedData data;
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
  // The offer to take back a dice is filled in just when both the configuration and this table
  // allow it.
  auto& undo = server.configuration.Values().undoDiceConfig;
  if (undo.enable && state.undoActivated)
    data.undoDice = {0, undo.maxcount, undo.gems.empty() ? 0 : undo.gems[0], false, false, undo.undoTime};
  return data;
}

void Table::Sit(const PlayerAccount& player, const InitTokenPositions& tokens) {
  Chair& chair = state.chairs.emplace_back();
  chair.player = player.id;
  chair.data = Describe(player);
  if (server.LetsCheat()) chair.tokens = tokens;
  // The last argument is the seat that isn't told, here the newcomer's own.
  if (IsPrivate())
    Tell(ESocketCallType::JoinRoom, state.PrivateRoom(), int(state.chairs.size()) - 1);
  else
    TellSeats();
}

// Those at a public table hear who has come, and the server sees to the free seats.
void Table::TellSeats() {
  OnPlayerJoinedOmp joined{state.Players()};
  Tell(ESocketCallType::PlayerJoinedOmp, joined);
  // Setting next replaces the step that was planned, so whoever comes or goes restarts the wait. A
  // second player who arrives after two seconds gives further ones three more before a bot takes a
  // seat.
  int free = state.maxPlayers - int(state.chairs.size());
  if (free == 0) return After(kStarts, &Table::StartPublicGame);
  bool isFirst = std::ranges::none_of(state.chairs, &Chair::IsBot);
  After(isFirst ? kFirstGuest : kNextGuest, &Table::InviteBot);
}

void Table::InviteBot() {
  Chair chair;
  chair.strength = EAIMode(random.Below(int(EAIMode::TOTAL)));
  // Whoever is new here begins with easy ones.
  if (state.chairs[0].data.totalMatch < kFirstMatches) chair.strength = EAIMode::EASY;
  PlayerJoinedData& data = chair.data;
  data._userId = RandomId(24);
  // A stranger counts as taken when somebody here has the same name or the same face, whether that
  // is given as a number or as text.
  const Stranger& stranger = AnyStranger(random, [this](auto& one) {
    return std::ranges::any_of(state.chairs, [&](auto& other) {
      return other.data.name == one.name || other.data.image == one.face ||
             other.data.pImg == std::to_string(one.face);
    });
  });
  data.name = stranger.name;
  data.image = stranger.face;
  data.status = EPlayerState::PLAYING;
  data.isBot = true;
  data.aiMode = chair.strength;
  data.botType = kStrengths[size_t(chair.strength)];
  // Within two levels of the first chair: level 10 gives 8 to 12, level 1 gives 1 to 3.
  data.level = std::max(1, state.chairs[0].data.level + random.Below(5) - 2);
  // From 5 to 104.5 times the bet: 500 to 10450 for a bet of 100. The bet is widened first, so the
  // product doesn't overflow an int.
  data.coins = int64_t(state.lobby.betCoins) * (10 + random.Below(200)) / 2;  // enough for a rematch
  data.pImg = std::to_string(data.image);
  data.equippedItem = AnyOutfit(random, server.configuration, state.lobby.betCoins);
  state.chairs.push_back(std::move(chair));
  TellSeats();
}

void Table::StartPublicGame() {
  // When somebody had to go, the table either closes, if it is abandoned now, or fills the free
  // seats again.
  if (SendAwayWhoCantPlay())
    Begin(false);
  else if (state.IsAbandoned())
    End(ELUDO_GAME_STATUS::EXIT);
  else
    TellSeats();
}

bool Table::StartGame() {
  // Counted before anybody is sent away, since that changes the chairs and can close the room.
  // With fewer than two the room goes on waiting for as long as somebody is left.
  if (std::ranges::count_if(state.chairs, [this](auto& chair) { return CanPlay(chair); }) < 2) {
    SendAwayWhoCantPlay();
    LookWhoIsAway();
    return false;
  }
  SendAwayWhoCantPlay();
  Begin(false);
  return true;
}

bool Table::CanPay(const Chair& chair) const {
  auto player = server.players.Find(chair.player);
  return player && player->profile.coins >= state.lobby.betCoins;
}

bool Table::CanPlay(const Chair& chair) const {
  // A bot is tested first because it has no account to pay from and no connection.
  return chair.IsBot() || (CanPay(chair) && server.live.IsOnline(chair.player));
}

bool Table::SendAwayWhoCantPlay() {
  auto before = state.chairs.size();
  // From the last seat to the first, because SendAway removes the chair and the lower numbers stay
  // valid.
  for (int seat = int(before); seat-- > 0;)
    if (!CanPlay(state.chairs[size_t(seat)])) SendAway(seat);
  return state.chairs.size() == before;
}

void Table::SendAway(int seat) {
  // A copy, since the chair it comes from is erased below.
  std::string who = state.chairs[size_t(seat)].player;
  if (!IsPrivate()) {
    server.live.Push(who, ESocketCallType::NoPlayerFound, NoTableFoundResponce());
    state.chairs.erase(state.chairs.begin() + seat);
    return;
  }
  OnPlayerJoinedOmp closed;
  closed.pwfRoomExpired = true;
  // Asked before Leave takes the chair away. Leave then tells the others and hands the room on if
  // its owner was the one to go.
  closed.hasTooFewCoins = !CanPay(state.chairs[size_t(seat)]);
  server.live.Push(who, ESocketCallType::OmpPlayersJoin, closed);
  Leave(seat);
}

void Table::LookWhoIsAway() {
  double now = server.loop.Now();
  // Whoever sends the code to their friends leaves the game for a while, and nobody waits for them yet.
  bool isAlone = state.chairs.size() == 1;
  for (int seat = int(state.chairs.size()); seat-- > 0;) {
    std::string who = state.chairs[size_t(seat)].player;
    if (isAlone || server.live.IsOnline(who))
      awaySince.erase(who);
    else if (now - awaySince.try_emplace(who, now).first->second >= kSeatIsKept)
      SendAway(seat);
  }
  // Sending the last guest away has ended the room, and then no other look is planned.
  if (state.status == ELUDO_GAME_STATUS::WAITING) After(kLooks, &Table::LookWhoIsAway);
}

void Table::Begin(bool isRematch) {
  // Neither the expiry of a room nor a planned step may reach into the match.
  patience = next = {};
  state.BeginGame(int64_t(random.Next()));
  for (Chair& chair : state.chairs) {
    // The chairs of a rematch still carry the marks of the last match.
    chair.isAutomatic = chair.isRewarded = false;
    chair.betBack = 0;
    chair.chestType = -1;
    if (chair.IsBot()) continue;
    // The account exists: each way into Begin has just passed its chairs through CanPlay.
    auto player = server.players.Find(chair.player);
    server.players.Book(*player, {.coins = -state.lobby.betCoins}, "bet", state.Once("bet"));
    // Described anew after the bet was booked, so the others see the coins that are left.
    chair.data = Describe(*player);
  }
  NoteWhoMeets();
  OnPlayerJoinedOmp all{state.Players()};
  all.isRematchGame = isRematch;
  Tell(ESocketCallType::OmpPlayersJoin, all);
  // The match has to exist before the phones are told to start, since each gets its own view of it
  // from Start.
  match.emplace(*this, kOpening);
  for (int seat = 0; seat < int(state.chairs.size()); ++seat)
    if (const Chair& chair = state.chairs[size_t(seat)]; chair.IsHere())
      server.live.Push(chair.player, ESocketCallType::StartGame, match->Start(seat));
  server.CopySoon();
}

void Table::NoteWhoMeets() {
  for (const Chair& chair : state.chairs) {
    auto player = server.players.Find(chair.player);
    // Each pair is noted from both sides, but just for those with an account. Bots are among the
    // others a player has met.
    for (const Chair& other : state.chairs)
      if (player && &other != &chair) Friends(server, *player).Meet(other.data);
  }
}

void Table::Expire() {
  OnPlayerJoinedOmp all{state.Players()};
  all.pwfRoomExpired = true;
  // Told before the chairs are cleared, because Tell finds its receivers through them.
  Tell(ESocketCallType::OmpPlayersJoin, all);
  next = {};
  state.chairs.clear();  // nobody has a match to leave here
  End(ELUDO_GAME_STATUS::EXIT);
}

// From now on it is remembered for a while, for who asks what became of it.
void Table::End(ELUDO_GAME_STATUS how) {
  state.status = how;
  state.endedAt = server.Now();
}

// --- While it runs, and its end ---

OnGameLeave Table::Leave(int seat) {
  if (state.status == ELUDO_GAME_STATUS::WAITING) {
    // Nothing was played or paid: the seat is free again.
    std::string who = state.chairs[size_t(seat)].player;
    // Before a match the chair itself goes and later seats move up by one. Once a match has begun
    // the chair stays and is marked instead, since the match counts by seat.
    state.chairs.erase(state.chairs.begin() + seat);
    if (state.IsAbandoned()) {
      End(ELUDO_GAME_STATUS::EXIT);
      next = patience = {};
    } else if (IsPrivate()) {
      // The room passes to whoever sits first now.
      if (state.owner == who) state.owner = state.chairs[0].player;
      Tell(ESocketCallType::LeaveRoom, state.PrivateRoom(who));
    } else {
      TellSeats();
    }
    return {};
  }
  // Asked before the match hears of it, which ends the playing of this seat. Finish gets 1 when
  // the leaving of somebody who still played decided the match.
  bool plays = state.Plays(seat);
  if (plays) match->Leave(seat);
  OnGameLeave leave{state.Standings()};
  if (state.IsDecided()) Finish(plays ? 1 : 0);
  RewardSeat(server, state, seat);
  if (isRematchOpen) {
    // This replaces an earlier wish of the one who leaves, so IsRematchWanted no longer counts
    // them, although hasLeft is set further down.
    NoteRematch(seat, RematchNotice::LEFT);
    // Those who have asked may have waited for this one alone.
    if (IsRematchWanted()) After(kBotThinks, &Table::GatherRematch);
  }
  state.chairs[size_t(seat)].hasLeft = true;
  // Nobody is left and nothing was decided: the match is broken off without a result or a rematch.
  // After Finish the status is no longer RUNNING.
  if (state.IsAbandoned() && state.status == ELUDO_GAME_STATUS::RUNNING) {
    End(ELUDO_GAME_STATUS::EXIT);
    match->Stop();
  }
  return leave;
}

void Table::TellWinners() {
  OnPlayerWon won;
  won.ps = state.Stacks();
  for (int i = 0; i < int(state.chairs.size()); ++i) {
    if (state.SeatAt(i).status != EPlayerState::WON) continue;
    // Rewarded before the standing is read, so that it can show what was won.
    RewardSeat(server, state, i);
    IngamePlayer standing = state.Standing(i);
    PlayerWonData data;
    data._userId = standing._userId;
    data.status = int(standing.status);
    data.kills = standing.kills;
    data.died = standing.died;
    data.winIndex = standing.winIndex;
    data.level = standing.level;
    data.levelUp = standing.levelUp;
    data.levelUpReward = standing.levelUpReward;
    data.wonBricks = standing.bricks;
    data.wonEnergies = standing.wonEnergies;
    data.wonShield = standing.wonShield;
    data.wonSBricks = standing.wonSBricks;
    data.winCoins = standing.winCoins;
    data.chestType = standing.chestType;
    won.players.push_back(std::move(data));
  }
  Tell(ESocketCallType::PlayerWon, won);
}

void Table::Finish(int flag) {
  End(ELUDO_GAME_STATUS::COMPLETED);
  match->Stop();
  // Rewards come before the result, which tells of them. Seats that TellWinners has rewarded
  // already pass through here again.
  for (int i = 0; i < int(state.chairs.size()); ++i) RewardSeat(server, state, i);
  Tell(ESocketCallType::FetchResult, state.Result(flag));
  // Wishes belong to one result; those from the match before must not start another.
  wishes.clear();
  isRematchOpen = true;
  Tell(ESocketCallType::RematchTimerStart, ServerTime{server.Now()});
  // After 40 seconds PlayAgain decides with those who have asked by then, even if others haven't
  // answered.
  Later(patience, kRematchOffer, [this] { PlayAgain(); });
}

GameSyncData Table::Sync(int seat) const {
  GameSyncData sync;
  // The match fills the whole answer, so the fields of the table have to be set after it.
  if (state.game) sync = match->Sync(seat);
  sync.players = state.Players();
  sync.mode = state.mode;
  sync.gameType = state.gameType;
  sync.lobbyId = state.lobby.lobbyId;
  sync.undoActivated = state.undoActivated;
  sync.chat = state.chat;
  sync.status = int(state.status);
  return sync;
}

void Table::Say(int seat, const ChatSendingData& message) {
  auto& chair = state.chairs[size_t(seat)];
  InGameChatResponse said;
  said.sender = chair.player;
  said.type = message.type;
  said.index = message.index;
  said.msg = CutMessage(message.msg);
  auto isReceiver = [&](const Chair& other) { return other.data._userId == message.receiverId; };
  // An id that doesn't sit here is dropped and the receiver stays unset.
  if (std::ranges::any_of(state.chairs, isReceiver)) said.receiverId = message.receiverId;
  said.sendAll = message.sendAll;
  said.messageTime = std::to_string(server.Now());
  said.pImg = chair.data.pImg;
  said.coins = chair.data.coins;
  // Sent before the message is moved into the history below. The sender gets it too.
  Tell(ESocketCallType::InGameChat, said);
  if (said.type != EChatMsgType::QUICK && said.type != EChatMsgType::LIVE) return;
  state.chat.push_back(std::move(said));
  // Quick and live messages alone are remembered, at most 100 of them; the oldest makes room.
  if (state.chat.size() > kLongestHistory) state.chat.erase(state.chat.begin());
}

// --- Playing again ---

void Table::NoteRematch(int seat, RematchNotice notice) {
  const std::string& who = state.chairs[size_t(seat)].data._userId;
  wishes[who] = notice;
  Tell(ESocketCallType::RematchNotification, RematchRequestData{who, int(notice), seat});
}

bool Table::HasAsked(const Chair& chair) const {
  auto wish = wishes.find(chair.data._userId);
  return wish != wishes.end() && wish->second == RematchNotice::ASKED;
}

bool Table::IsRematchWanted() const {
  return std::ranges::any_of(state.chairs,
                             [&](const Chair& chair) { return chair.IsHere() && HasAsked(chair); });
}

RematchResponceData Table::AskRematch(int seat, const PlayerAccount& player) {
  // The winner's phone may show the result while the others still see the last move.
  bool isOpen = isRematchOpen || state.IsDecided();
  auto gone = std::ranges::count(state.chairs, true, &Chair::hasLeft);
  // At a table for two, one who left makes 1 + 1 = 2: nobody else is there to play with.
  bool isAlone = gone + 1 == int(state.chairs.size());
  // A public table needs everybody for a rematch, while a private room can do without those who
  // left.
  if (!isOpen || isAlone || (gone > 0 && !IsPrivate())) throw Refusal("this table plays no other match", 404);
  // Finish clears the wishes, so it has to come before this one is noted.
  if (state.IsDecided()) Finish(0);
  bool canPay = player.profile.coins >= state.lobby.betCoins;
  // Who can't pay is noted as well, so that the others learn why no match comes of it.
  NoteRematch(seat, canPay ? RematchNotice::ASKED : RematchNotice::TOO_POOR);
  if (canPay) After(kBotThinks, &Table::GatherRematch);
  return {canPay, server.Now()};
}

void Table::GatherRematch() {
  // The offer may have run out while this step was still planned.
  if (!isRematchOpen) return;
  bool isWanted = true;
  for (size_t i = 0; i < state.chairs.size(); ++i) {
    const Chair& chair = state.chairs[i];
    // Bots agree here, some two seconds after a person has asked or left.
    if (chair.IsBot() && !HasAsked(chair)) NoteRematch(int(i), RematchNotice::ASKED);
    isWanted &= HasAsked(chair) || chair.hasLeft;
  }
  // Otherwise the table goes on waiting: for another answer, for somebody to leave, or for the end
  // of the offer.
  if (isWanted) PlayAgain();
}

// A private room plays with those who want to, a public table with everybody or not at all.
void Table::PlayAgain() {
  std::vector<Chair> company, others;
  for (const Chair& chair : state.chairs) {
    (HasAsked(chair) && CanPlay(chair) ? company : others).push_back(chair);
  }
  isRematchOpen = false;
  bool goesOn = company.size() > 1 && (IsPrivate() || others.empty());
  // This must come before the chairs are replaced, because the answers are gathered seat by seat
  // from the old ones.
  TellNoRematch(goesOn ? others : state.chairs);
  if (!goesOn) return;
  // Those who go on move together, so seat numbers can differ from the last match: of seats 0, 2
  // and 3 the last becomes 2.
  state.chairs = std::move(company);
  Begin(true);
}

// Whoever isn't taken along needn't wait for it.
void Table::TellNoRematch(const std::vector<Chair>& chairs) {
  NoTableFoundResponce nobody;
  nobody.timeStamp_uts = server.Now();
  // The loop keeps the temporary answer alive for as long as it reads its players.
  for (auto& wish : RematchWishes().players) {
    // Here the first answers count from one less than in a notice.
    bool isSame = wish.type >= int(RematchNotice::TOO_POOR);
    nobody.players.push_back({wish.sender, isSame ? wish.type : wish.type - 1});
  }
  for (const Chair& chair : chairs)
    if (chair.IsHere()) server.live.Push(chair.player, ESocketCallType::NoPlayerFound, nobody);
}

RematchPlayerData Table::RematchWishes() const {
  RematchPlayerData answer;
  answer.timeStamp_uts = std::to_string(server.Now());
  for (int i = 0; i < int(state.chairs.size()); ++i) {
    const Chair& chair = state.chairs[size_t(i)];
    auto wish = wishes.find(chair.data._userId);
    // A chair without a wish is listed too, so the answer has one entry for each chair in seat
    // order.
    auto notice = wish == wishes.end() ? RematchNotice::NO_ANSWER : wish->second;
    // With a place of their own, before the match was over for all.
    if (chair.hasLeft && state.SeatAt(i).status != EPlayerState::LEFT) notice = RematchNotice::LEFT;
    answer.players.push_back({chair.data._userId, int(notice)});
  }
  return answer;
}
