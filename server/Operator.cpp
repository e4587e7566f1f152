/*
 * Carries out one order, given as words, directly on the database of a data folder. Operator::Do
 * opens that database for the length of the call and looks the first word up in turn as "status",
 * as a notice to switch for all players, and as an entry of Orders() that acts on one player. Help
 * prints the same lists that Do searches, so a new entry shows up in both. Most orders leave
 * something in the stored account or its notices, for the server to find there later.
 */
#include "server/Operator.h"

#include <fmt/format.h>

#include "net/ESocketCallType.h"
#include "server/Configuration.h"
#include "server/FreeCoins.h"
#include "server/GameServer.h"
#include "server/PlayerNotices.h"
#include "server/Players.h"
#include "server/Treasure.h"

namespace {

constexpr int kGiftedCoins = 500;
constexpr int64_t kRefundedCoins = 1000;
constexpr int kOffers = 3;

struct Order {
  const char* name;
  const char* help;
  // The player comes as a copy of the stored account. Orders that change it take it by value, and
  // the change is lost unless they pass it on to Players, as with Save.
  std::function<void(Database&, Players&, const PlayerAccount&)> act;
};

// The lambda captures by value because it outlives this call: it stays in the list of orders.
Order SetsState(const char* name, const char* help, ACCOUNT_STATE state) {
  return {name, help, [=](Database&, Players& players, const PlayerAccount& player) {
            players.SetState(player.id, state);
          }};
}

// There is no connection to the player here, so the event's number is left in the notices table
// under the player's id.
Order Tells(const char* name, const char* help, ESocketCallType event) {
  return {name, help, [=](Database& database, Players&, const PlayerAccount& player) {
            database.Change("INSERT INTO notices VALUES(?, ?)", {player.id, int(event)});
          }};
}

Order SetsNoAds(const char* name, const char* help, int noAds) {
  return {name, help, [=](Database&, Players& players, PlayerAccount player) {
            player.profile.noAds = noAds;
            players.Save(player);
          }};
}

// Reports, the count of warnings and reportedStatus have to go together: if the count stayed, the
// next Warn would go on from it and could block the player at once. A block by the "block" order
// is an account state, which this doesn't change; "restore" does.
void Forgive(Database& database, Players& players, PlayerAccount player) {
  database.Change("DELETE FROM reports WHERE player = ?", {player.id});
  auto notices = players.Load<PlayerNotices>(player.id, PlayerNotices::kept);
  notices.warnings = 0;
  players.Store(player.id, PlayerNotices::kept, notices);
  player.profile.reportedStatus = 0;
  players.Save(player);
}

// Takes back as much of it as the player still has.
void Refund(Database&, Players& players, PlayerAccount player) {
  // The notices are one record with several fields, so it is loaded, changed and stored whole, to
  // keep the others, such as the warnings.
  auto notices = players.Load<PlayerNotices>(player.id, PlayerNotices::kept);
  notices.refund = true;
  players.Store(player.id, PlayerNotices::kept, notices);
  // The balance can't fall below 0 by this: of 300 coins all 300 go, of 2,500 only 1,000.
  players.Book(player, {.coins = -std::min<int64_t>(kRefundedCoins, player.profile.coins)}, "refund");
}

// What is given once a day is marked with its date; without the marks all of it can be had again.
void BeginNewDay(Database& database, Players&, const PlayerAccount& player) {
  // The row's id behind the date makes the old mark differ from the one that the day's next claim
  // will use, while the booking itself stays in the ledger. The pattern wants the date at the very
  // end, so a mark changed once isn't changed again.
  database.Change(
      "UPDATE ledger SET once = once || ' ' || rowid "
      "WHERE player = ? AND once GLOB '* [0-9][0-9][0-9][0-9]-[0-9][0-9]-[0-9][0-9]'",
      {player.id});
  // These two are kept as features rather than ledger marks, so they need their own reset.
  database.Change("DELETE FROM features WHERE player = ? AND feature IN ('videos', 'spin videos')",
                  {player.id});
}

void TellCityNews(Database&, Players& players, const PlayerAccount& player) {
  auto notices = players.Load<PlayerNotices>(player.id, PlayerNotices::kept);
  notices.cityNews = true;
  players.Store(player.id, PlayerNotices::kept, notices);
}

// Built at the first call and then shared. Do looks through the notices first, so an order with
// the name of a notice would never be reached.
const std::vector<Order>& Orders() {
  static const std::vector<Order> orders = {
      SetsState("block", "shown at the player's next login", ACCOUNT_STATE::BLOCKED),
      SetsState("request-deletion", "as if the player had asked for it", ACCOUNT_STATE::REQUESTED),
      SetsState("revoke-deletion", "as if another device had; revoking it again is refused",
                ACCOUNT_STATE::REVOKED),
      SetsState("restore", "an ordinary account again", ACCOUNT_STATE::NONE),
      {"delete", "the account is gone: revoking that is refused, and the next login starts a new one",
       [](Database&, Players& players, const PlayerAccount& player) { players.Delete(player.id); }},
      SetsNoAds("no-ads", "as if the player had paid to remove ads, from the next login on", 1),
      SetsNoAds("with-ads", "the player sees ads again", 0),
      {"warn", "others have reported the player; the fifth time, the account is blocked",
       [](Database&, Players& players, const PlayerAccount& player) { Warn(players, player); }},
      {"forgive", "clears the warnings, and the block that they led to", Forgive},
      {"refund", "a purchase of 1,000 coins is refunded; shown at the next login", Refund},
      {"city-news", "what has changed in the city; shown at the next login", TellCityNews},
      {"store-offer", "the store's next offer for this player; shown after some online matches",
       [](Database&, Players& players, PlayerAccount player) {
         // Goes round from 1 to 3: 0 becomes 1, 1 becomes 2, 2 becomes 3, and 3 becomes 1 again.
         player.profile.offerPack = player.profile.offerPack % kOffers + 1;
         players.Save(player);
       }},
      {"free-coins", "a gift of 500 coins; offered on the home screen",
       [](Database&, Players& players, const PlayerAccount& player) {
         // Sets the gift to 500 rather than adding to one that is still waiting.
         players.Store(player.id, FreeCoins::kept, FreeCoins{kGiftedCoins});
       }},
      {"treasure", "starts a treasure event: a button on the home screen, and a popup after some matches",
       [](Database&, Players& players, const PlayerAccount& player) {
         auto treasure = players.Load<Treasure>(player.id, Treasure::kept);
         // Only the count of events is carried on; all other fields start from their defaults, so
         // a running treasure begins anew.
         players.Store(player.id, Treasure::kept, Treasure{.events = treasure.events + 1});
       }},
      {"no-energy", "the player has none left",
       [](Database&, Players& players, PlayerAccount player) {
         // Booking the negative of what the player has leaves exactly 0, and nothing changes when
         // there was none.
         players.Book(player, {.energies = -player.profile.energies}, "ordered");
       }},
      {"new-day", "daily rewards can be claimed again, from the next login on", BeginNewDay},
      Tells("other-device", "tells a connected player: logged in on another device",
            ESocketCallType::UserMultipleLogin),
      Tells("log-out", "tells a connected player: logged out automatically",
            ESocketCallType::AutoLogoutResponce),
  };
  return orders;
}

// Without a number, the newest row in sessions decides. There is nobody when no session exists, or
// when its player can't be found any more.
std::optional<PlayerAccount> WhoIsMeant(Database& database, Players& players, const std::string& number) {
  if (!number.empty()) return players.FindByNumber(number);
  auto last = database.Ask("SELECT player FROM sessions ORDER BY rowid DESC LIMIT 1");
  return last.empty() ? std::nullopt : players.Find(last[0][0].Text());
}

std::string Status(Database& database, Configuration& configuration) {
  std::string status;
  for (auto& notice : Configuration::Notices())
    status += fmt::format("{:<18}{}\n", notice.name, configuration.IsOn(notice.popup) ? "on" : "off");
  // The columns are read by position below, so their order here has to match row[0] to row[4].
  for (auto& row : database.Ask("SELECT number, name, state, coins, gems FROM players ORDER BY number"))
    status += fmt::format("{}  {:<20} {:<10} {} coins, {} gems\n", row[0].Int(), row[1].Text(),
                          NameOf(ACCOUNT_STATE(row[2].Int())), row[3].Int(), row[4].Int());
  return status;
}

}  // namespace

std::string Operator::Help() {
  std::string help =
      "  status                 the notices and all players\n\n"
      "NOTICE on|off            for all players, the next time they start the game:\n";
  for (auto& notice : Configuration::Notices())
    help += fmt::format("  {:<22} {}\n", notice.name, notice.help);
  help += "\nCOMMAND [PLAYER]         for the player with that number, or whoever logged in last:\n";
  for (auto& order : Orders()) help += fmt::format("  {:<22} {}\n", order.name, order.help);
  return help;
}

bool Operator::Do(const std::vector<std::string>& words, std::string& answer) {
  Loop loop;
  Database database(GameServer::DatabaseFile(data));
  // Players gets its clock from the loop by reference, so the loop has to be declared before it
  // and be destroyed after it.
  Players players(database, [&] { return loop.UtcMilliseconds(); });
  Configuration configuration(database, assets + "/config");
  // A missing second word stays empty, which means the last login for an order, but is refused for
  // a notice.
  std::string name = words.empty() ? "" : words[0], object = words.size() > 1 ? words[1] : "";
  if (name == "status") {
    answer = Status(database, configuration);
    return true;
  }
  for (auto& notice : Configuration::Notices()) {
    if (name != notice.name) continue;
    // Anything but "on" or "off" switches nothing and is answered with how to write it.
    bool isClear = object == "on" || object == "off";
    if (isClear) configuration.Switch(notice.popup, object == "on");
    answer = isClear ? name + " is " + object + ".\n" : "Add on or off: " + name + " on\n";
    return isClear;
  }
  for (auto& order : Orders()) {
    if (name != order.name) continue;
    auto player = WhoIsMeant(database, players, object);
    if (player) order.act(database, players, *player);
    // The name comes from the copy read before the order ran, so it can still be told after
    // "delete".
    answer = player ? fmt::format("{}: {} ({})\n", name, player->name, player->profile.playerId)
                    : "There is no such player.\n";
    return player.has_value();
  }
  answer = "There is no command \"" + name + "\".\n\n" + Help();
  return false;
}
