/*
 * Answers what players ask about tables: it seats them, opens and fills private rooms, carries
 * invitations, and hands rolls, moves and chat on to the table or its match. TableFeature builds
 * one Tables, which first takes up the tables kept in the database, and then maps messages to its
 * methods. Sitting down at a new place goes through PrepareToSit, which leaves older places and
 * sweeps out ended tables before Sit is called. A player who sits already is found by Find, and
 * AtTable and InMatch wrap such calls in the table's transaction. The methods share the list of
 * tables and a cache of who sits where.
 */
#include <fmt/format.h>

#include <algorithm>

#include "base/Cipher.h"
#include "base/Log.h"
#include "base/Milliseconds.h"
#include "match/EmojiConfig.h"
#include "match/GiftPrice.h"
#include "match/rules/Earnings.h"
#include "server/City.h"
#include "server/Friends.h"
#include "server/Patience.h"
#include "server/Table.h"
#include "social/FriendRecords.h"

// The tables: who sits where, private rooms, and every roll and move.

namespace {

// How long a table can be asked about after its end, and as long as somebody hasn't left its result.
constexpr int64_t kRemembered = 10 * Milliseconds::kMinute, kAwaited = Milliseconds::kDay;
constexpr int kIdLength = 16, kCodeLength = 6, kMostSeats = 4;

// Owns the tables on the heap, oldest first. References to a Table therefore stay good while the
// vector grows or is reordered, but iterators into it don't.
class Tables {
 public:
  explicit Tables(GameServer& server) : server(server) {
    // Restore may delete rows and give bets back, so all of that is one transaction.
    server.InTransaction([&] { Restore(); });
  }

  // --- Finding a table ---

  Json Init(Call& call) {
    auto wish = call.Body<TableInit>();
    // Public tables have two or four seats; a private room may also have three.
    if (wish.maxPlayers != 2 && wish.maxPlayers != 4) throw Refusal("no such table");
    // This has to come before the search, since it may erase tables and so spoil an iterator found
    // earlier.
    const LobbiesModelData& lobby = PrepareToSit(call, EGameType::ONLINE, wish.mode, wish.lobbyId);
    auto table = std::ranges::find_if(tables, [&](auto& t) { return t->Fits(wish); });
    Table& found =
        table != tables.end() ? **table : Open(EGameType::ONLINE, wish.mode, lobby, wish.maxPlayers);
    found.InTransaction([&] { found.Sit(call.player, wish); });
    return ToTree(OmpPlayerData{found.state.Players()});
  }

  Json Create(Call& call) {
    auto wish = call.Body<ServerGameInit>();
    // The owner who asks again with the id of a room that still waits gets that same room instead
    // of a second one.
    auto own = std::ranges::find_if(tables, [&](auto& t) {
      return t->state.id == wish.tableId && t->state.owner == call.player.id && IsOpen(*t);
    });
    if (own == tables.end()) {
      // Another room might cost something else than the one that the player means.
      if (!wish.tableId.empty()) throw Refusal("that room no longer waits", 404);
      if (wish.maxPlayers < 2 || wish.maxPlayers > kMostSeats) throw Refusal("no such room");
      const LobbiesModelData& lobby = PrepareToSit(call, EGameType::PRIVATE, wish.mode, wish.lobbyId);
      Table& room = Open(EGameType::PRIVATE, wish.mode, lobby, wish.maxPlayers);
      room.state.owner = call.player.id;
      room.state.privateCode = NewCode();
      // The owner's wish replaces the configured default that Open has set.
      room.state.undoActivated = wish.undoActivated;
      room.InTransaction([&] { room.Sit(call.player, wish); });
      // The earlier iterator is stale after PrepareToSit and Open have changed the vector. Open
      // appends, so the new room is the last one.
      own = tables.end() - 1;
    }
    const TableState& state = (*own)->state;
    return ToTree(
        RoomData{state.id, state.privateCode, state.lobby.betCoins, state.lobby.lobbyId, state.Players()});
  }

  Json Join(Call& call) {
    auto wish = call.Body<ServerJoinRoom>();
    double now = server.loop.Now();
    // This is asked before the code is looked at, so while either limit is over, a right code is
    // refused as well.
    if (withPlayers.IsOver(call.player.id, now) || withAddresses.IsOver(call.peer, now))
      throw Refused(JoinRefusal::TooManyTries);
    // Whoever was inside may come back without the code.
    auto found = std::ranges::find_if(tables, [&](auto& t) {
      return t->IsPrivate() &&
             (wish.privateCode.empty() ? t->state.id == wish.tableId && t->state.HasSeen(call.player.id)
                                       : t->state.privateCode == wish.privateCode);
    });
    if (found == tables.end()) {
      // A table id without a code counts as a wrong try too, when the player was never inside that
      // room.
      NoteWrongCode(call);
      throw Refused(JoinRefusal::NoSuchRoom);
    }
    // Taken now, because PrepareToSit below may reorder the vector under the iterator, while the
    // table itself stays where it is.
    Table& room = **found;
    // Whoever still sits here just gets the room's description again, without the entry checks and
    // without a second chair.
    if (room.state.SeatOf(call.player.id) < 0) {
      // The room's own reasons to refuse come first: PrepareToSit gives up the player's other
      // tables, even a running match, and nobody should lose one for a room that is full or has
      // started.
      CheckEntry(room, call.player);
      PrepareToSit(call, EGameType::PRIVATE, room.state.mode, room.state.lobby.lobbyId, OpenMatch::IsLeft);
      room.InTransaction([&] { room.Sit(call.player, wish); });
    }
    return ToTree(room.state.PrivateRoom());
  }

  Json Start(Call& call) {
    auto wish = call.Body<PrivateGameStartEmit>();
    Table* room = ById(wish.tableId);
    if (!room || room->state.owner != call.player.id) throw Refusal("there is no such room", 404);
    // Run only once the match is running or StartGame has said yes, since it needs the match.
    auto answer = [&] { return ToTree(room->match->Start(room->state.SeatOf(call.player.id))); };
    // The first answer was lost, or the owner tapped twice: nobody may lose a seat in the match by that.
    if (room->state.status == ELUDO_GAME_STATUS::RUNNING) return answer();
    if (!IsOpen(*room)) throw Refusal("there is no such room", 404);
    if (call.player.profile.coins < room->state.lobby.betCoins)
      throw Refused(JoinRefusal::TooFewCoins, room->state.lobby.betCoins);
    bool begins = false;
    room->InTransaction([&] { begins = room->StartGame(); });
    // Thrown after the transaction has ended, not inside it, so the refusal doesn't interrupt what
    // StartGame did.
    if (!begins) throw Refused(JoinRefusal::NotYetStarted);
    return answer();
  }

  // --- Friends are asked to join a room ---

  Json Invite(Call& call) {
    auto wish = call.Body<GameInviteData>();
    Table* room = Find(call.player.id);
    // Any player seated in the room may invite, not just its owner.
    if (!room || !HasRoom(*room)) throw Refusal("there is no room with a free seat");
    constexpr int kByFacebook = 2;
    auto& players = server.players;
    auto friends = Friends(server, call.player);
    auto invited = wish.type == kByFacebook ? players.FindBy(Account::facebook, wish.receiverId)
                                            : players.Find(wish.receiverId);
    // An unknown id and a stranger get the same answer.
    if (!invited || !friends.Has(*invited)) throw Refusal("only friends can be invited");
    if (room->state.SeatOf(invited->id) >= 0) throw Refusal("that friend is here already");
    room->InTransaction([&] {
      // Removing an older entry first keeps one invitation per friend in this room; asked by two
      // players, the friend has the later one as the asker.
      std::erase_if(room->state.invited, [&](auto& one) { return one.player == invited->id; });
      room->state.invited.push_back({invited->id, call.player.id});
    });
    server.live.Push(invited->id, ESocketCallType::GameInvite,
                     DescribeInvitation<GameInviteNotifyData>(*room, call.player));
    // The one who asks is told about the friend, while the friend was told about the one who asks.
    auto answer = SeenByOthers<gameInviteSentData>(*invited);
    answer.timeStamp_uts = server.Now();
    return ToTree(answer);
  }

  // The room is entered by its code afterwards: until then nothing is promised.
  Json AnswerInvitation(Call& call) {
    auto wish = call.Body<GameInviteResponceData>();
    Table* room = ById(wish.tableId);
    // This is a copy, so the asker's id can still be used for the push below, after the entry has
    // been erased from the room. A missing room gives no invitation, so past the next line the
    // room is there.
    auto invitation = InvitationOf(room, call.player.id);
    if (!invitation) throw Refusal("that room no longer waits", 404);
    // The cast takes whatever number the client sent, so the value is compared with the three
    // known answers before it is used.
    auto answer = InviteAnswer(wish.status);
    if (answer != InviteAnswer::Wait && answer != InviteAnswer::Accept && answer != InviteAnswer::Reject)
      throw Refusal("neither yes nor no");
    // Wait leaves the invitation standing, so it shows up in Waiting again. Accept and Reject both
    // remove it, and the asker hears of all three.
    if (answer != InviteAnswer::Wait)
      room->InTransaction([&] {
        std::erase_if(room->state.invited, [&](auto& one) { return one.player == call.player.id; });
      });
    auto told = SeenByOthers<GameInviteAckData>(call.player);
    told.status = wish.status;
    told.tableId = room->state.id;
    server.live.Push(invitation->by, ESocketCallType::ResponseGameInvite, told);
    return Json();
  }

  // All that waits for the player's answer: friends' rooms, and who wants to be a friend.
  Json Waiting(Call& call) {
    std::vector<RequestResponceData> waiting;
    // A room is listed while it waits with a free seat. An invitation whose asker has no account
    // any more is passed over.
    for (auto& table : tables)
      if (auto invitation = InvitationOf(table.get(), call.player.id))
        if (auto by = server.players.Find(invitation->by))
          waiting.push_back(DescribeInvitation<RequestResponceData>(*table, *by));
    constexpr int kFriend = 1;
    for (auto& player : Friends(server, call.player).Asking()) {
      waiting.push_back(SeenByOthers<RequestResponceData>(player));
      waiting.back().type = kFriend;
    }
    return ToTree(waiting);
  }

  // --- At a table ---

  Json Running(Call& call) {
    Table* table = Find(call.player.id);
    // A default RoomTableId is the answer for nobody's table. Refresh must not be reached without
    // a seat, as it indexes the chairs by it.
    if (!table || table->state.status == ELUDO_GAME_STATUS::EXIT) return ToTree(RoomTableId());
    Refresh(*table, call.player);
    return ToTree(table->state.Room());
  }

  // Also for who has left the table meanwhile.
  Json Result(Call& call) {
    std::string id = call.Body<TableIdOnly>().tableId;
    // Without an id, Find knows only tables where the player still sits; whoever has left must
    // name the table, and HasSeen then lets them in.
    Table* table = id.empty() ? Find(call.player.id) : ById(id);
    if (!table || !table->state.game || !table->state.HasSeen(call.player.id))
      throw Refusal("there was no such match");
    return ToTree(table->state.Result(1));
  }

  // Going on from the result isn't giving up a match.
  Json LeaveResult(Call& call) {
    Table* table = ById(call.Body<TableIdOnly>().tableId);
    // A missing table gives -1 as well, so the first test below also guards the two that follow
    // it. Plays refuses those whose match still runs for them: they have to leave in the ordinary
    // way.
    int seat = table ? table->state.SeatOf(call.player.id) : -1;
    if (seat < 0 || !table->state.game || table->state.Plays(seat))
      throw Refusal("there is no result to leave");
    table->InTransaction([&] { table->Leave(seat); });
    return Json();
  }

  Json Sync(Call& call) {
    // Of has refreshed the player's coins and made sure of a seat, so the seat passed on isn't -1.
    Table& table = Of(call);
    return ToTree(table.Sync(table.state.SeatOf(call.player.id)));
  }
  Json RematchWishes(Call& call) { return ToTree(Of(call).RematchWishes()); }

  // The others may have gone on to their next match without this player.
  Json AskRematch(Call& call) {
    // Of would refuse without the 404 that this call gives when the table is gone.
    Table* table = Find(call.player.id);
    if (!table) throw Refusal("this table plays no other match", 404);
    RematchResponceData answer;
    table->InTransaction(
        [&] { answer = table->AskRematch(table->state.SeatOf(call.player.id), call.player); });
    // The others have heard of it, so that isn't taken back.
    if (!answer.isEnoughCoins) throw Refusal(400, ToTree(answer));
    return ToTree(answer);
  }

  // For what a player does where they sit.
  template <class F>
  CallHandler AtTable(F act) {
    // The handler holds a plain pointer to this object. In TableFeature the handlers made by "to"
    // share its ownership, so they have to be kept as long as this one.
    return [this, act](Call& call) {
      Table& table = Of(call);
      Json answer;
      // The answer is turned into JSON inside the transaction, while the table is as act left it.
      // What act throws passes through the transaction to the caller.
      table.InTransaction([&] { answer = ToTree(act(table, table.state.SeatOf(call.player.id), call)); });
      return answer;
    };
  }
  // The same while the match runs.
  template <class F>
  CallHandler InMatch(F act) {
    // The match is touched only after the status check; a table that waits or has ended refuses
    // here.
    return AtTable([act](Table& table, int seat, Call& call) {
      if (table.state.status != ELUDO_GAME_STATUS::RUNNING) throw Refusal("no match runs");
      return act(*table.match, seat, call);
    });
  }

  // For a match that the player's device plays by itself there is only the price to take.
  Json BuyPowerUp(Call& call) {
    auto wish = call.Body<EmitDicePowerUp>();
    auto buy = [&](Match& match, int seat, Call&) { return match.BuyPowerUp(seat, wish, call.player); };
    // The id only chooses this way. InMatch finds the table by where the player sits.
    if (!wish.tableId.empty()) return InMatch(buy)(call);
    auto price = server.configuration.Values().forceddice.PriceAfter(wish.use);
    if (!price) throw Refusal("there is no such power-up");
    // The key makes a repeated request free: use 2 of match "m1" is booked as "power-up 2 of m1",
    // and asking for it again finds that booking. The match name is cut to 20 characters, so names
    // that differ only after that count as one match. Without a name there is no key, and each
    // request is paid.
    std::string once = wish.match.empty() ? "" : fmt::format("power-up {} of {:.20}", wish.use, wish.match);
    server.InTransaction([&] {
      // Looking for the earlier booking and making the new one share a transaction. A repeated
      // request is answered like a paid one.
      bool isPaid = !once.empty() && server.players.WasBooked(call.player, once);
      if (!isPaid && !server.players.Book(call.player, {.gems = -*price}, "a power-up of the dice", once))
        throw Refusal("not enough gems");
    });
    return ToTree(DicePowerUpData());
  }

  // Gifts and emojis have their price; what is written is free.
  void Pay(PlayerAccount& player, Table& table, const ChatSendingData& message) {
    auto& values = server.configuration.Values();
    if (message.type == EChatMsgType::GIFT) {
      auto gift = std::ranges::find(values.gift, message.index, &GiftData::id);
      int receivers = ReceiversOf(message, table, player.id);
      // Zero receivers are refused, as the price would be multiplied by nothing and the gift would
      // cost nothing.
      if (gift == values.gift.end() || receivers < 1) throw Refusal("no such gift, or nobody to get it");
      // The price is per receiver: at 50 coins, a gift to all at a table of four costs 150 when
      // nobody has left. The product is made in 64 bits.
      Take(player, *gift, GetGiftCostAsperLobby(*gift, BankLevelOf(player)) * int64_t(receivers));
    }
    if (message.type == EChatMsgType::EMOJI) {
      auto all = EmojiConfig::Of(values.emojiPack).allEmojiList;
      // Here the index is a position in the list, so both bounds are tested before the lock is
      // read. Below, the same number is looked up as an id.
      if (message.index < 0 || message.index >= int(all.size()) || all[size_t(message.index)].isLock)
        throw Refusal("no such emoji, or it is locked");
      auto price = std::ranges::find(values.emojiconfigpack, message.index, &GiftData::id);
      // An emoji without an entry in the price list is free.
      if (price != values.emojiconfigpack.end())
        Take(player, *price, GetEmojiCostAsperLobby(*price, BankLevelOf(player)));
    }
    // The chair keeps its own copy of the coins, which is out of date after a payment.
    Refresh(table, player);
  }

 private:
  // Counts who gets the gift: everyone else who hasn't left, or the one named. Seats that the
  // server plays count too, since nothing here asks for bots.
  static int ReceiversOf(const ChatSendingData& gift, const Table& table, const std::string& giver) {
    auto players = table.state.Players();
    return int(std::ranges::count_if(players, [&](auto& other) {
      return other.status != EPlayerState::LEFT && other._userId != giver &&
             (gift.sendAll || other._userId == gift.receiverId);
    }));
  }
  int BankLevelOf(PlayerAccount& player) { return City(server, player, City::Visitor::Raider).BankLevel(); }
  void Take(PlayerAccount& player, const GiftData& item, int64_t cost) {
    // Balances are changed by adding, so a cost of 150 is booked as -150. Any currency other than
    // "coins" is paid in gems.
    Balances price;
    (item.currencyType == "coins" ? price.coins : price.gems) = -cost;
    if (!server.players.Book(player, price, "gift")) throw Refusal("not enough for this");
  }

  static bool IsOpen(const Table& table) { return table.state.status == ELUDO_GAME_STATUS::WAITING; }
  static bool HasRoom(const Table& table) {
    return table.IsPrivate() && IsOpen(table) && int(table.state.chairs.size()) < table.state.maxPlayers;
  }
  // As long as the room waits and has a free seat.
  static std::optional<Invited> InvitationOf(const Table* table, const std::string& player) {
    // The null check serves callers that pass on what ById returned.
    if (!table || !HasRoom(*table)) return std::nullopt;
    auto found = std::ranges::find(table->state.invited, player, &Invited::player);
    return found == table->state.invited.end() ? std::nullopt : std::optional(*found);
  }
  // Used for the push and for the list of waiting requests, so both carry the same details. The
  // code is among them, as the friend needs it for Join.
  template <class T>
  static T DescribeInvitation(const Table& room, const PlayerAccount& by) {
    T told = SeenByOthers<T>(by);
    told.tableId = room.state.id;
    told.privateCode = room.state.privateCode;
    told.lobbyId = room.state.lobby.lobbyId;
    told.mode = int(room.state.mode);
    return told;
  }

  Table& Open(EGameType type, EModeType mode, const LobbiesModelData& lobby, int seats) {
    TableState state;
    state.id = RandomId(kIdLength);
    state.openedAt = server.Now();
    state.gameType = type;
    state.mode = mode;
    state.lobby = lobby;
    state.maxPlayers = seats;
    state.undoActivated = server.configuration.Values().undoDiceConfig.enable;
    // Appending matters: Search goes from the back and so meets the newest table first, and Create
    // takes the last one as its own.
    return *tables.emplace_back(std::make_unique<Table>(server, std::move(state)));
  }

  // Nobody plays at two tables. A place where nothing was played yet is given up for the new one; an open
  // match only by who accepts to play with friends.
  enum class OpenMatch { Forbids, IsLeft };
  // Makes the player free for a new table and returns its lobby. The refusals about upkeep, lobby,
  // coins and bank come before any table is left, so they cost the player nothing.
  const LobbiesModelData& PrepareToSit(Call& call, EGameType type, EModeType mode, int lobbyId,
                                       OpenMatch open = OpenMatch::Forbids) {
    if (server.configuration.IsOn(POPUPORDER::UnderMaintenance))
      throw Refusal("the servers are being worked on", 503);
    auto& all = server.configuration.Values().classicLobbies;
    auto lobby = LobbyOf(all, type, mode, lobbyId);
    if (!lobby) throw Refusal("no such lobby");
    if (call.player.profile.coins < lobby->betCoins) throw Refusal("not enough coins");
    // Private rooms skip the limit on bets that goes with the bank level; for them having the
    // coins is enough.
    bool isOffered =
        type == EGameType::PRIVATE ||
        lobby->betCoins <= server.configuration.Bet(BankLevelOf(call.player), all->PUBLIC.MaxLobbySeen - 1);
    if (!isOffered) throw Refusal("the bank is too small for such bets");
    // Find gives one table at a time, so this repeats until none is left. It ends because a player
    // who has left no longer has a seat by SeatOf; if Leave didn't see to that, the same table
    // would come back forever.
    while (Table* old = Find(call.player.id)) {
      int seat = old->state.SeatOf(call.player.id);
      if (old->state.Plays(seat) && open == OpenMatch::Forbids) throw Refusal("a match is still open");
      old->InTransaction([&] { old->Leave(seat); });
    }
    // This is the one place that sweeps out old tables, so they go when somebody sits down, not at
    // a set time.
    Forget();
    return *lobby;
  }

  // Builds the refusal without throwing it. The coins are the bet for TooFewCoins and 0 otherwise.
  Refusal Refused(JoinRefusal why, int coins = 0) {
    return Refusal(400, ToTree(ResponseErrorData{int(why), coins, server.Now()}));
  }
  // The status is asked before the seats, so a full room whose match runs says that it has started
  // and not that it is full.
  void CheckEntry(const Table& room, const PlayerAccount& player) {
    const TableState& state = room.state;
    if (state.status == ELUDO_GAME_STATUS::RUNNING) throw Refused(JoinRefusal::AlreadyStarted);
    if (state.status == ELUDO_GAME_STATUS::COMPLETED) throw Refused(JoinRefusal::Completed);
    if (state.status == ELUDO_GAME_STATUS::EXIT) throw Refused(JoinRefusal::Expired);
    if (int(state.chairs.size()) >= state.maxPlayers) throw Refused(JoinRefusal::Full);
    if (player.profile.coins < state.lobby.betCoins)
      throw Refused(JoinRefusal::TooFewCoins, state.lobby.betCoins);
  }

  // Digits, so that it can be read out and typed.
  std::string NewCode() const {
    std::string code;
    do {
      code.clear();
      // The byte must be unsigned, or its remainder could be negative and give no digit. A byte of
      // 137 becomes '7'.
      for (unsigned char byte : RandomBytes(kCodeLength)) code += char('0' + byte % 10);
    } while (std::ranges::any_of(tables, [&](auto& t) { return t->state.privateCode == code; }));
    return code;
  }

  // Remembers the last table of each player, and trusts it only while the player still has a seat
  // there; otherwise it searches anew. A null is kept as well but searched again next time.
  Table* Find(const std::string& player) const {
    Table*& last = seatedAt[player];
    if (!last || last->state.SeatOf(player) < 0) last = Search(player);
    return last;
  }
  Table* Search(const std::string& player) const {
    for (auto table = tables.rbegin(); table != tables.rend(); ++table)
      if ((*table)->state.SeatOf(player) >= 0) return table->get();
    return nullptr;
  }
  // Doesn't ask who wants to know. Each caller checks the owner, a seat, an invitation or HasSeen
  // itself.
  Table* ById(const std::string& id) const {
    auto found = std::ranges::find_if(tables, [&](auto& table) { return table->state.id == id; });
    return found == tables.end() ? nullptr : found->get();
  }

  Table& Of(const Call& call) const {
    Table* table = Find(call.player.id);
    if (!table) throw Refusal("there is no match");
    Refresh(*table, call.player);
    return *table;
  }

  // A player's coins change while they play.
  static void Refresh(Table& table, const PlayerAccount& player) {
    // The player must have a seat here: -1 would become a huge index.
    table.state.chairs[size_t(table.state.SeatOf(player.id))].data.coins = player.profile.coins;
  }

  // A table that ended 11 minutes ago is forgotten if everybody has left it, and kept up to a day
  // if somebody hasn't. The comparison relies on the ended states coming after RUNNING in the
  // enum.
  bool IsForgotten(const TableState& state) const {
    return state.status > ELUDO_GAME_STATUS::RUNNING &&
           server.Now() - state.endedAt > (state.IsAbandoned() ? kRemembered : kAwaited);
  }
  void Forget() {
    // The partition is stable, so the tables that stay keep their order from oldest to newest, on
    // which Search relies. What it returns is the tail to be dropped.
    auto forgotten =
        std::ranges::stable_partition(tables, [&](auto& table) { return !IsForgotten(table->state); });
    if (forgotten.empty()) return;
    server.InTransaction([&] {
      for (auto& table : forgotten) Delete(table->state.id);
    });
    // The cache holds bare pointers, so it is emptied before the tables are destroyed; otherwise
    // Find would read a dead one.
    seatedAt.clear();
    tables.erase(forgotten.begin(), forgotten.end());
  }

  // Matches go on where they stood when the server stopped, and friends' rooms wait on.
  void Restore() {
    // The left join also returns a table that has no row of inputs, such as a room where nothing
    // was played.
    for (auto& row : server.database.Ask("SELECT id, state, inputs FROM tables LEFT JOIN inputs USING(id)")) {
      TableState state;
      bool canGoOn = state.Restore(row[1].Text(), row[2].Text());
      if (canGoOn && !IsForgotten(state)) {
        tables.push_back(std::make_unique<Table>(server, std::move(state)));
        continue;
      }
      // A table that is merely too old goes without this. Only one that can't be replayed gives
      // bets back, before its rows are deleted.
      if (!canGoOn) GiveBetsBack(state);
      Delete(row[0].Text());
    }
  }
  void Delete(const std::string& id) {
    // A table's name can't be a bound parameter in SQL, so it comes from this fixed list, while
    // the id is bound.
    for (const char* table : {"tables", "inputs"})
      server.database.Change(std::string("DELETE FROM ") + table + " WHERE id = ?", {id});
  }

  void GiveBetsBack(const TableState& state) {
    Log::Warning("a match can't go on, so its bets are given back");
    // Bots, players who left and those already rewarded get nothing, and neither does anyone if
    // the match wasn't running. The key from Once names the table and the match.
    for (const Chair& chair : state.chairs)
      if (auto player = server.players.Find(chair.player);
          player && chair.IsHere() && !chair.isRewarded && state.status == ELUDO_GAME_STATUS::RUNNING)
        server.players.Book(*player, {.coins = state.lobby.betCoins}, "bet given back",
                            state.Once("bet given back"));
  }

  // Nobody finds a room by trying all codes, nor with many accounts.
  void NoteWrongCode(const Call& call) {
    withPlayers.TryWith(call.player.id, server.loop.Now());
    withAddresses.TryWith(call.peer, server.loop.Now());
  }

  GameServer& server;
  Patience withPlayers{5, 20}, withAddresses{20, 5};
  std::vector<std::unique_ptr<Table>> tables;
  mutable std::unordered_map<std::string, Table*> seatedAt;
};

}  // namespace

// Building the feature already reads the kept tables. The handler for AutoDisable holds the server
// by reference, so the server must outlive the handlers.
Feature TableFeature(GameServer& server) {
  using enum ESocketCallType;
  auto tables = std::make_shared<Tables>(server);
  auto to = [tables](Json (Tables::*answer)(Call&)) -> CallHandler {
    return [tables, answer](Call& call) { return (*tables.*answer)(call); };
  };
  auto at = [&](auto act) { return tables->AtTable(act); };
  auto in = [&](auto act) { return tables->InMatch(act); };
  return {{{"GET", NetworkConstant::friendRequest, to(&Tables::Waiting)}},
          {
              {TableInit, to(&Tables::Init)},
              {CreateRoom, to(&Tables::Create)},
              {JoinRoom, to(&Tables::Join)},
              {StartGame, to(&Tables::Start)},
              {GameInvite, to(&Tables::Invite)},
              {ResponseGameInvite, to(&Tables::AnswerInvitation)},
              {RunningGame, to(&Tables::Running)},
              {GameSync, to(&Tables::Sync)},
              {FetchResult, to(&Tables::Result)},
              {LeaveOnResult, to(&Tables::LeaveResult)},
              {RematchPlayStatus, to(&Tables::RematchWishes)},
              {PlayerLeft, at([](Table& table, int seat, Call&) { return table.Leave(seat); })},
              {LeaveRoom, at([](Table& table, int seat, Call&) { return table.Leave(seat); })},
              {InGameChat, at([tables](Table& table, int seat, Call& call) {
                 auto message = call.Body<ChatSendingData>();
                 // Paying comes first: if it throws, nothing is said at the table.
                 tables->Pay(call.player, table, message);
                 table.Say(seat, message);
                 return Json();
               })},
              {Rematch, to(&Tables::AskRematch)},

              {RollDice, in([](Match& match, int seat, Call& call) {
                 return match.AskRoll(seat, call.Body<EmitRollDice>());
               })},
              {UserAction, in([](Match& match, int seat, Call& call) {
                 return match.AskPlay(seat, call.Body<EmitUserActionClassic>());
               })},
              {Undo, in([](Match& match, int seat, Call& call) { return match.Undo(seat, call.player); })},
              {DicePowerUp, to(&Tables::BuyPowerUp)},
              {AutoDisable, in([&server](Match& match, int seat, Call&) {
                 match.PlayMyself(seat);
                 return ServerTime{server.Now()};
               })},
          },
          {},
          true};
}
