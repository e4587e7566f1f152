#include <algorithm>

#include "server/Rewards.h"
#include "server/Table.h"

// The match tables: who sits where, and every roll and move.

namespace {

constexpr double kRemembered = 600;  // seconds that a finished match can be asked about

class Tables {
 public:
  explicit Tables(GameServer& server) : server(server) {
    server.Whole([&] { GiveBetsBack(); });
  }

  Json Init(Call& call) {
    if (server.configuration.IsOn(POPUPORDER::UnderMaintenance))
      throw Refusal("the servers are being worked on", 503);
    auto wish = call.Body<TableInit>();
    if (wish.maxPlayers != 2 && wish.maxPlayers != 4) throw Refusal("no such table");
    if (wish.mode != EModeType::CLASSIC && wish.mode != EModeType::QUICK) throw Refusal("no such rules");
    while (auto old = Find(call.player.id)) {
      int seat = old->SeatOf(call.player.id);
      bool plays = old->Seats().players[size_t(seat)].status == EPlayerState::PLAYING;
      if (plays && old->Status() <= ELUDO_GAME_STATUS::RUNNING) throw Refusal("a match is still open");
      old->Leave(seat);
    }
    const LobbiesModelData* lobby = LobbyOf(wish);
    if (!lobby) throw Refusal("no such lobby");
    if (!server.players.Book(call.player, {.coins = -lobby->betCoins}, "bet"))
      throw Refusal("not enough coins");
    server.players.Store(call.player.id, "bet", OpenBet{lobby->betCoins});
    Forget();
    auto table = std::ranges::find_if(tables, [&](auto& t) { return t->Fits(wish); });
    if (table == tables.end()) table = tables.insert(table, std::make_unique<Table>(server, wish, *lobby));
    (*table)->Sit(call.player);
    return ToTree((*table)->Seats());
  }

  Json Running(Call& call) {
    auto table = Find(call.player.id);
    return table && table->Status() != ELUDO_GAME_STATUS::EXIT ? ToTree(table->Room())
                                                               : ToTree(RoomTableId());
  }

  Json Leave(Call& call) {
    auto [table, seat] = At(call);
    bool isWaiting = table->Status() == ELUDO_GAME_STATUS::WAITING;
    auto leave = table->Leave(seat);
    if (isWaiting) GiveBack(call.player);
    return ToTree(leave);
  }

  // For what a player does at their table.
  template <class F>
  CallHandler AtTable(F act) {
    return [this, act](Call& call) {
      auto [table, seat] = At(call);
      return ToTree(act(*table, seat, call));
    };
  }

  Json Chat(Call& call) {
    auto [table, seat] = At(call);
    auto message = call.Body<ChatSendingData>();
    if (message.type == EChatMsgType::GIFT) {
      auto players = table->Seats().players;
      Pay(call.player, message.index, int(std::ranges::count_if(players, [&](auto& player) {
            return player.status != EPlayerState::LEFT && player._userId != call.player.id &&
                   (message.sendAll || player._userId == message.receiverId);
          })));
    }
    table->Say(seat, message);
    return Json();
  }

 private:
  const LobbiesModelData* LobbyOf(const TableInit& wish) const {
    auto& all = server.configuration.Values().classicLobbies;
    if (!all) return nullptr;
    return wish.mode == EModeType::QUICK ? all->PUBLIC.GetQuickLobbyDataByID(wish.lobbyId)
                                         : all->PUBLIC.GetClassicLobbyDataByID(wish.lobbyId);
  }

  Table* Find(const std::string& player) const {
    for (auto table = tables.rbegin(); table != tables.rend(); ++table)
      if ((*table)->SeatOf(player) >= 0) return table->get();
    return nullptr;
  }
  std::pair<Table*, int> At(const Call& call) const {
    Table* table = Find(call.player.id);
    if (!table) throw Refusal("there is no match");
    return {table, table->SeatOf(call.player.id)};
  }

  void Forget() {
    double now = server.loop.Now();
    std::erase_if(tables, [&](auto& t) {
      return t->Status() > ELUDO_GAME_STATUS::RUNNING &&
             (t->IsAbandoned() || now - t->EndedAt() > kRemembered);
    });
  }

  void Pay(PlayerAccount& player, int gift, int receivers) {
    auto& gifts = server.configuration.Values().gift;
    auto found = std::ranges::find(gifts, gift, &GiftData::id);
    if (found == gifts.end() || receivers < 1) throw Refusal("no such gift, or nobody to get it");
    Balances price;
    (found->currencyType == "coins" ? price.coins : price.gems) = -int64_t(found->cost) * receivers;
    if (!server.players.Book(player, price, "gift")) throw Refusal("not enough for this gift");
  }

  void GiveBack(PlayerAccount& player) {
    auto bet = server.players.Load<OpenBet>(player.id, "bet");
    if (bet.coins > 0) server.players.Book(player, {.coins = bet.coins}, "bet given back");
    server.players.Store(player.id, "bet", OpenBet());
  }

  // Matches don't outlive the server; what was paid for them does.
  void GiveBetsBack() {
    for (auto& row : server.database.Ask("SELECT player FROM features WHERE feature = 'bet'"))
      if (auto player = server.players.Find(row[0].Text())) GiveBack(*player);
  }

  GameServer& server;
  std::vector<std::unique_ptr<Table>> tables;
};

}  // namespace

Feature TableFeature(GameServer& server) {
  using enum ESocketCallType;
  auto tables = std::make_shared<Tables>(server);
  auto to = [tables](Json (Tables::*answer)(Call&)) -> CallHandler {
    return [tables, answer](Call& call) { return (*tables.*answer)(call); };
  };
  auto refuse = [](Call&) -> Json { throw Refusal("no room can be opened yet"); };
  return {{},
          {
              {TableInit, to(&Tables::Init)},
              {RunningGame, to(&Tables::Running)},
              {PlayerLeft, to(&Tables::Leave)},
              {InGameChat, to(&Tables::Chat)},
              {GameSync, tables->AtTable([](Table& table, int seat, Call&) { return table.State(seat); })},
              {RollDice, tables->AtTable([](Table& table, int seat, Call&) { return table.Roll(seat); })},
              {UserAction, tables->AtTable([](Table& table, int seat, Call& call) {
                 return table.Play(seat, call.Body<EmitUserActionClassic>());
               })},
              {Undo, tables->AtTable(
                         [](Table& table, int seat, Call& call) { return table.Undo(seat, call.player); })},
              {AutoDisable,
               tables->AtTable([](Table& table, int seat, Call&) { return table.PlayMyself(seat); })},
              {FetchResult, tables->AtTable([](Table& table, int, Call&) { return table.Result(1); })},
              {CreateRoom, refuse},
              {JoinRoom, refuse},
              {Rematch, refuse},
          },
          {}};
}
