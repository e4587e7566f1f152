/*
 * Lives an account's life as a loop of random deeds, each run inside a server transaction. Next
 * chooses the deed: now and then an absence, else the tutorial step that the account stands at,
 * else one from a weighted list of habits. Amounts are drawn by UpTo, which leans towards small
 * numbers. A refusal merely ends its deed, and the loop goes on with the next.
 */
#include "tests/driver/Past.h"

#include <cmath>

#include "app/eFTUEState.h"
#include "base/Milliseconds.h"
#include "match/rules/ComputerPlayer.h"
#include "server/Chests.h"
#include "server/City.h"
#include "server/GameServer.h"
#include "server/Items.h"
#include "server/Leagues.h"
#include "server/MatchRewards.h"
#include "server/Raids.h"
#include "server/Rewards.h"
#include "tutorial/FTUEReward.h"

namespace {

// The hours bound a single absence, not the whole past: several of them add up to more.
constexpr double kMostDeeds = 4000, kMostHoursAway = 500;
constexpr double kMostCoins = 1e8, kMostGems = 1e4, kMostBricks = 3e4;  // at once

// Plays every seat with the same computer player. The input starts as a pass for whoever's turn it
// is, and becomes a roll or a move when the game expects one.
void PlayToTheEnd(LudoGame& game, Random& random) {
  while (game.Expects() != Next::Over) {
    LudoGame::Input input{LudoGame::Input::Pass, game.Now().turn};
    if (game.Expects() == Next::Roll) input.kind = LudoGame::Input::Roll;
    if (game.Expects() == Next::Choose) {
      Move move = AICalculator().Choose(game.Now(), EAIMode::MEDIUM, random);
      input = {LudoGame::Input::Move, input.seat, move.token, move.value};
    }
    // This isn't a Refusal, so Live doesn't catch it: a disagreement between the rules and the
    // computer player stops the run instead of passing for something the player couldn't do.
    if (!game.Do(input)) throw std::logic_error("the rules don't allow what they ask for");
  }
}

class Past {
 public:
  Past(GameServer& server, const std::string& player, Random& random)
      : server(server), id(player), random(random) {}

  // A deed's weight is its number of copies in the habits: a draw of 0.5 puts in int(sqrt(12)) - 1
  // = 2 of them, and one near 0 puts in none.
  void Live() {
    // Everybody likes other things.
    for (Deed deed : kDeeds) habits.insert(habits.end(), size_t(UpTo(10)), deed);
    // A draw of 0.5 gives int(sqrt(4002)) - 1 = 62 deeds; one near 0 gives none, and the account
    // stays new.
    for (auto deeds = UpTo(kMostDeeds); deeds > 0; --deeds) {
      // A copy, so it must be fetched again for each deed: Next goes by its tutorial level, and
      // SpendAll by its balances.
      player = *server.players.Find(id);
      try {
        server.InTransaction([this] { (this->*Next())(); });
      } catch (const Refusal&) {
        // They can't do that now.
      }
    }
  }

 private:
  // Mostly little, and sometimes very much.
  int64_t UpTo(double most) { return int64_t(std::pow(most + 2, random.Between(0, 1))) - 1; }
  // Answers a reference into the list, which must outlive its use and mustn't be empty; StartChest
  // and OpenChest check that first.
  template <class List>
  auto& AnyOf(const List& list) {
    return list[size_t(random.Below(int(std::size(list))))];
  }

  using Deed = void (Past::*)();
  struct Step {
    eFTUEState at;
    Deed deed;
  };
  // An absence can also fall between two steps of the tutorial. A step comes again as long as
  // ftueLevel stays at it, for instance after a refusal. Levels that kTutorial doesn't name go on
  // to the habits.
  Deed Next() {
    if (random.Below(10) == 0) return &Past::StayAway;
    for (auto& step : kTutorial)
      if (int(step.at) == player.profile.ftueLevel) return step.deed;
    return AnyOf(habits);
  }

  // Moves the clock forward only: a draw of 0.5 makes int(sqrt(502)) - 1 = 21 hours.
  void StayAway() {
    server.loop.SetUtc(server.loop.UtcMilliseconds() + UpTo(kMostHoursAway) * Milliseconds::kHour);
  }
  // Presents, purchases and videos.
  void GetRicher() {
    Give(server, player,
         {.coins = UpTo(kMostCoins), .gems = UpTo(kMostGems), .bricks = UpTo(kMostBricks), .energies = 5},
         "test", {});
  }
  void SpendAll() {
    auto& own = player.profile;
    server.players.Book(player, {-own.coins, -own.gems, -own.bricks, -own.energies}, "test");
  }

  // As a phone would.
  template <IsRecord Body>
  void Ask(const Feature& feature, const std::string& path, const Body& body) {
    // Calls the handler directly, without a connection. The path must be one that the feature
    // lists, since the result of the search is used as it is.
    auto request = std::ranges::find(feature.requests, path, &Feature::Request::path);
    Call call{server, ToTree(body), {}, player, {}, {}, {}, {}};
    request->handler(call);
  }

  // No game is played here: it only reports BuildBankState, the step that follows in kTutorial.
  void PlayFirstMatch() {
    Ask(RewardFeature(server), NetworkConstant::updateFtueFlag,
        CFtueData{std::to_string(int(eFTUEState::BuildBankState)), "true", 0, "bricks"});
  }
  // Leaves out the tables whose bet is above the dearest that the bank's level allows, and sits
  // down at one of the others with two or four chairs. Only chair 0 gets the player, and only that
  // seat is rewarded.
  void PlayMatch() {
    auto& all = server.configuration.Values().classicLobbies->PUBLIC;
    int64_t dearest = server.configuration.Bet(City(server, player).BankLevel(), all.MaxLobbySeen - 1);
    auto tables = *all.CLASSIC;
    std::erase_if(tables, [&](auto& table) { return table.betCoins > dearest; });
    TableState table;
    table.id = std::to_string(random.Next());
    table.lobby = AnyOf(tables);
    table.chairs.resize(random.Below(2) ? 2 : 4);
    table.chairs[0].player = id;
    // The bet is paid before the game begins, so whoever can't afford it leaves without a match or
    // a reward.
    if (!server.players.Book(player, {.coins = -table.lobby.betCoins}, "bet")) throw Refusal("too dear");
    table.BeginGame(int64_t(random.Next()));
    PlayToTheEnd(*table.game, random);
    RewardSeat(server, table, 0);
  }
  // As much as the league hears of a week.
  void PlayAllWeek() { Leagues(server, player).Count(int(UpTo(300))); }

  void BuildBank() { City(server, player).Unlock("bank"); }
  void EmptyBank() { City(server, player).Collect(); }
  void HirePolice() { City(server, player).HireShields(1); }
  void RepairBank() { City(server, player).Repair(); }
  // Here and there, as long as there are bricks.
  void Build() try {
    // The refusal is caught within this method and doesn't reach the transaction around the deed.
    City city(server, player);
    for (auto levels = 1 + UpTo(20); levels > 0; --levels) {
      // Read again for each level, because the last Build has changed what is left to do.
      auto map = city.Progress();
      auto business = map.FindBusinessUserData(map.curBusinessSequence);
      if (!business) return;
      auto buildings = business->allBuildingUserData;
      std::erase_if(buildings, [](auto& building) { return building.curLevel == kTopLevel; });
      city.Build(AnyOf(buildings)._id);
    }
  } catch (const Refusal&) {
    // What was built before stays.
  }
  // Launches the very raid that has just been offered to this city.
  void GoRaiding() {
    City city(server, player);
    Raids::Launch(city, Raids::Offer(city)._id);
  }

  void StartChest() {
    auto slots = Chests(server, player).Slots().SS.S;
    if (!slots.empty()) Chests(server, player).Start({AnyOf(slots)._id, {}});
  }
  void OpenChest() {
    auto slots = Chests(server, player).Slots().SS.S;
    if (!slots.empty()) Chests(server, player).Open({AnyOf(slots)._id});
  }
  void BuyChest() { Chests(server, player).Buy({AnyOf(server.configuration.Prices().chests.sold).id, {}}); }
  void RentSlot() {
    Chests(server, player)
        .RentSlot({std::to_string(AnyOf(server.configuration.Values().iap.chestSlotUnlockPacks).id)});
  }

  void ClaimGoal() { Ask(GoalFeature(server), NetworkConstant::claimGoalRewards, CGoalData{AnyGoal(), {}}); }
  void RenewGoal() {
    Ask(GoalFeature(server), NetworkConstant::updateGoal, CUpdateGoal{AnyGoal(), "1", "0", {}});
  }
  // One of "0" to "3", whether or not that goal can be claimed or renewed now.
  std::string AnyGoal() { return std::to_string(random.Below(4)); }

  void UseItem() {
    // Draws only from the kinds that come before EMOJI in the enum.
    auto kind = EquipmentItemType(random.Below(int(EquipmentItemType::EMOJI)));
    auto& item = AnyOf(server.configuration.Items().GetEquipmentData(kind));
    Items items(server, player);
    if (items.Has(kind, item.id))
      random.Below(2) ? void(items.Upgrade(kind, item.id, -1)) : items.Wear(kind, item.id);
    else if (item.currencyType == UpgradeCurrencyType::VIDEO)
      items.WatchVideo(kind, item.id, -1);
    else
      items.Buy(kind, item.id);
  }

  // As long as the lion leads them, they do what it asks for.
  static constexpr Step kTutorial[] = {{eFTUEState::TwoPlayerFTUEState, &Past::PlayFirstMatch},
                                       {eFTUEState::BuildBankState, &Past::BuildBank},
                                       {eFTUEState::BankCollectState, &Past::EmptyBank},
                                       {eFTUEState::SecondLudoFtue, &Past::PlayMatch},
                                       {eFTUEState::RaidFTUEState, &Past::GoRaiding},
                                       {eFTUEState::PoliceHireState, &Past::HirePolice},
                                       {eFTUEState::BuildFirstBuilding, &Past::Build},
                                       {eFTUEState::BankRepairState, &Past::RepairBank}};
  // And then whatever they like.
  static constexpr Deed kDeeds[] = {
      &Past::GetRicher, &Past::SpendAll,   &Past::PlayMatch,  &Past::PlayAllWeek,
      &Past::EmptyBank, &Past::HirePolice, &Past::RepairBank, &Past::Build,
      &Past::GoRaiding, &Past::StartChest, &Past::OpenChest,  &Past::BuyChest,
      &Past::RentSlot,  &Past::ClaimGoal,  &Past::RenewGoal,  &Past::UseItem};

  GameServer& server;
  std::string id;
  PlayerAccount player;
  // Starts with one match, so that there is something to choose even if all the draws in Live give
  // zero copies.
  std::vector<Deed> habits = {&Past::PlayMatch};
  Random& random;
};

}  // namespace

void GiveAPast(GameServer& server, const std::string& player, Random& random) {
  Past(server, player, random).Live();
}
