/*
 * Runs a player's treasure event: it decides whether one is due, begins it, shows the next gifts
 * and pays them out in order. For each request a TreasureEvent is built, which loads the kept
 * record, brings it up to date and refuses if nothing runs. Claim and Told then work on that
 * record, so a claim is answered with the row as it stands afterwards.
 */
#include "base/Milliseconds.h"
#include "chests/TreasureData.h"
#include "server/City.h"
#include "server/GameServer.h"
#include "server/SetRight.h"
#include "server/Treasure.h"

// The treasure event: a row of gifts, of which the first can be taken, and then the next moves up.

namespace {

constexpr size_t kSlots = 6;

class TreasureEvent {
 public:
  explicit TreasureEvent(Call& call)
      : server(call.server),
        player(call.player),
        treasure(server.players.Load<Treasure>(player.id, Treasure::kept)) {
    if (SetRight(server.Now(), treasure.later, treasure.begun)) Keep();
    // A begun of 0 marks the event as not yet started, so the next step starts it, as it does one
    // that was ordered.
    if (IsDue()) treasure = {treasure.events + 1, 0, 0, 0, treasure.later};
    if (treasure.events && !treasure.begun) {
      treasure.begun = server.Now();
      // The bet is fixed at the start, so gifts don't change in worth when the bank grows
      // meanwhile.
      treasure.bet = server.configuration.Bet(City(server, player).BankLevel());
      Keep();
    }
    if (!IsRunning()) throw Refusal("there is no treasure now");
  }

  // Another phone may have taken the gift that the player sees here.
  void Claim(int slot) {
    // Slots count from 1: with two gifts claimed, only slot 3 is accepted, and a repeated claim of
    // slot 2 is refused.
    if (slot != treasure.claimed + 1) throw Refusal("this has changed", Refusal::kOutdated);
    // The index is the count before it is raised: with two claimed this pays reward 2, the third,
    // and leaves 3.
    Balances gift = Worth(size_t(treasure.claimed++));
    server.players.Book(player, gift, "treasure");  // all of it, also with full energy
    Keep();
  }

  Json Told() const {
    TreasureData told;
    told.N = "pirate_treasure";
    told.EET = IsRunning() ? Left() : 0;
    told.CS = {treasure.events, treasure.claimed + 1, int(Prices().rewards.size())};
    // Shows at most six gifts from the next one on: of eight with five claimed, the last three.
    for (size_t i = size_t(treasure.claimed); i < Prices().rewards.size() && told.AS.size() < kSlots; ++i) {
      ActiveSlot& slot = told.AS.emplace_back();
      Balances worth = Worth(i);
      slot.V = {int(worth.coins), int(worth.gems), int(worth.energies)};
      // The entry is already in the list, so the first one has size 1 and is open, and those
      // behind it are locked.
      slot.L = told.AS.size() > 1;
    }
    return ToTree(told);
  }

 private:
  const Economy::Treasure& Prices() const { return server.configuration.Prices().treasure; }
  // For a player without an earlier event begun is 0, so the waiting time has long passed and only
  // the matches count.
  bool IsDue() const {
    bool isOrdered = treasure.events && !treasure.begun;
    return !isOrdered && player.profile.totalMatches >= Prices().fromMatches &&
           server.Now() - treasure.begun >= Prices().everyDays * Milliseconds::kDay;
  }
  int64_t Left() const { return treasure.begun + Prices().hours * Milliseconds::kHour - server.Now(); }
  // Taking the last gift ends the event before its time; Told then gives 0 as the time left and no
  // slots.
  bool IsRunning() const {
    return treasure.begun && Left() > 0 && size_t(treasure.claimed) < Prices().rewards.size();
  }
  Balances Worth(size_t reward) const {
    return Configuration::Worth(Prices().rewards[reward], treasure.bet, 1);
  }
  void Keep() { server.players.Store(player.id, Treasure::kept, treasure); }

  GameServer& server;
  PlayerAccount& player;
  Treasure treasure;
};

}  // namespace

Feature TreasureFeature(GameServer&) {
  return {{{"GET", NetworkConstant::treasureEvent, [](Call& call) { return TreasureEvent(call).Told(); }},
           {"POST", NetworkConstant::treasureClaimEvent,
            [](Call& call) {
              TreasureEvent event(call);
              event.Claim(call.Body<TreasureClaim>().slot);
              return event.Told();
            }}},
          {},
          {}};
}
