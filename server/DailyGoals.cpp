#include "server/DailyGoals.h"

#include <algorithm>
#include <set>

#include "base/Milliseconds.h"
#include "base/Random.h"
#include "menu/InGameNotificationData.h"
#include "server/City.h"
#include "server/GameServer.h"
#include "server/Rewards.h"

// A few goals a day, the next ones in their places, and the chests that their stars open.

namespace {

constexpr int kSwapGems = 5;
using Milliseconds::kDay;

struct GoalPlace {
  Goal goal;
  int claimed = 0;   // today: each time the next goal asks for twice as much
  int videos = 0;    // today, that brought another goal
  GoalReward chest;  // that its claim has opened as well
  RECORD(goal, claimed, videos, chest)
};

struct GoalDay {
  std::string day;
  int64_t createdAt = 0;
  std::vector<GoalPlace> places;
  int stars = 0, chests = 0;
  int lastId = 0;  // of all goals that the player ever had
  RECORD(day, createdAt, places, stars, chests, lastId)
};

bool IsReached(const Goal& goal) {
  return goal.targetAchieved >= goal.target;
}
bool IsDue(const Goal& goal) {
  return IsReached(goal) && !goal.goalClaimed;
}
// Some kinds ask for what another one asks for as well.
GoalType DeedOf(const Goal& goal) {
  switch (GoalType(goal.type)) {
    using enum GoalType;
    case BuildMore:
      return Build;
    case MoreVideos:
      return Video;
    case MoreSpins:
      return Spin;
    case Ship:
      return Raid;
    default:
      return GoalType(goal.type);
  }
}
// What can't be done as often as one likes is asked for once a day.
bool IsLimited(GoalType type) {
  return type == GoalType::Police || type == GoalType::Video || type == GoalType::Spin;
}

// A player's goals of today, which begin with whoever asks first.
class GoalBook {
 public:
  GoalBook(GameServer& server, PlayerAccount& player)
      : server(server), player(player), city(server, player, City::Visitor::Raider) {
    kept = server.players.Load<GoalDay>(player.id, kFeature);
    if (kept.day != Today(server)) BeginDay();
  }
  void Save() { server.players.Store(player.id, kFeature, kept); }

  GoalPlace& At(const std::string& place) {
    size_t index = place.empty() ? kept.places.size() : size_t(std::atoi(place.c_str()));
    if (index >= kept.places.size()) throw Refusal("there is no such goal");
    return kept.places[index];
  }

  DailyGoals Shown() const {
    DailyGoals shown;
    shown.dailyGoals.createdAt = kept.createdAt;
    shown.dailyGoals.remainingTime = UntilTomorrow(server);
    for (auto& place : kept.places) {
      shown.dailyGoals.goals.push_back(place.goal);
      shown.dailyGoals.goals.back().videos = place.videos;
    }
    shown.goalsMilestone = {NextChest(), kept.stars, kept.chests};
    return shown;
  }

  // When there is no more of it to do, a goal that asks for more is reached as well.
  void Count(GoalType done, int times) {
    bool isLast = !CanDo(done);
    for (auto& place : kept.places) {
      Goal& goal = place.goal;
      if (DeedOf(goal) != done || IsReached(goal)) continue;
      goal.targetAchieved = isLast ? goal.target : std::min(goal.target, goal.targetAchieved + times);
      if (IsReached(goal))
        server.live.Push(player.id, ESocketCallType::Notifications,
                         InGameNotificationData{NameOf(Notification_Type::DAILY_GOAL),
                                                {goal.name, goal.target, goal.targetAchieved,
                                                 player.profile.level, goal.difficulty}});
    }
  }

  // The chest's answer still shows the stars that it took. Sent twice, it is answered again: the first answer
  // may have got lost.
  ClaimRewardData Claim(GoalPlace& place, const std::string& id) {
    Goal& goal = place.goal;
    if (goal.goalClaimed && id == std::to_string(goal.id))
      return {{place.chest.value > 0, place.chest}, Shown()};
    if (!IsDue(goal)) throw Refusal("there is nothing to claim");
    goal.goalClaimed = true;
    ++place.claimed;
    kept.stars += goal.stars;
    std::string once = "daily goal " + std::to_string(goal.id);
    Give(server, player, AmountOf(goal.rewards.type, goal.rewards.value), "daily goal", once);
    ClaimRewardData answer{{}, Shown()};
    if (IsChestDue()) answer.dailyGoalsMilestone = {true, place.chest = OpenChest()};
    return answer;
  }

  void PutNext(GoalPlace& place) {
    Goal last = place.goal;
    if (IsLimited(DeedOf(last)) || !CanDo(DeedOf(last))) return PutAnother(place);
    auto& kinds = Prices().kinds;
    auto same = std::ranges::find_if(
        kinds, [&](auto& kind) { return kind.type == last.type && kind.difficulty == last.difficulty; });
    Put(place, same == kinds.end() ? Choose(place) : *same);
  }
  void PutAnother(GoalPlace& place) { Put(place, Choose(place)); }

 private:
  static constexpr const char* kFeature = "goals";
  const Economy::Goals& Prices() const { return server.configuration.Prices().goals; }

  // What was reached yesterday can still be collected.
  void BeginDay() {
    kept.day = Today(server);
    kept.createdAt = server.Now();
    kept.stars = kept.chests = 0;
    kept.places.resize(size_t(Prices().aDay));
    for (auto& place : kept.places) {
      place.claimed = place.videos = 0;
      if (place.goal.id == 0 || !IsDue(place.goal)) PutAnother(place);
    }
    Save();
  }

  bool CanDo(GoalType type) const {
    auto& own = city.kept;
    if (type == GoalType::Build) return city.Progress().FindBusinessUserData(own.business) != nullptr;
    if (type == GoalType::Raid) return own.hasShip;
    if (type == GoalType::Police)
      return own.hasBank && own.shields < server.configuration.Prices().bank.shields;
    return type != GoalType::Bank || own.hasBank;
  }

  // Something that none of today's goals asks for.
  Goal Choose(const GoalPlace& place) {
    std::vector<Goal> possible;
    for (auto& kind : Prices().kinds) {
      bool isThere = std::ranges::any_of(kept.places, [&](auto& p) { return p.goal.type == kind.type; });
      if (isThere || !CanDo(DeedOf(kind)) || (place.claimed > 0 && IsLimited(DeedOf(kind)))) continue;
      possible.push_back(kind);
    }
    return possible.at(size_t(random.Below(int(possible.size()))));
  }

  // The places pay in different currencies, another one each day. Coins are counted in today's bets.
  void Put(GoalPlace& place, Goal goal) {
    goal.id = ++kept.lastId;
    goal.target = std::max(1, goal.target) << place.claimed;
    goal.targetAchieved = 0;
    goal.goalClaimed = false;
    auto& prices = Prices();
    auto worth = server.configuration.Worth(
        {goal.stars * prices.bets, goal.stars * prices.gems, goal.stars * prices.bricks, prices.energies},
        city.BankLevel());
    const int64_t amounts[] = {worth.coins, worth.bricks, worth.gems, worth.energies};
    int64_t currency = (&place - kept.places.data() + server.Now() / kDay) % int64_t(std::size(amounts));
    goal.rewards = {int(currency), int(amounts[currency])};
    place.goal = std::move(goal);
    place.chest = {};
  }

  // --- The chests ---

  // Those of the player's bets. None without a table, so that no stars are spent for nothing.
  const std::vector<CDGMilestoneReward>& Chests() const {
    static const CDGMilestone kNone;
    const CDGMilestone* found = &kNone;
    auto& table = server.configuration.Values().daliyGoalChestData.Milestone;
    int64_t bet = server.configuration.Bet(city.BankLevel());
    if (table)
      for (auto& tier : *table)
        if (tier.entry <= bet && tier.entry > found->entry) found = &tier;
    return found->starmilestone;
  }

  // The stars that open them, one chest after another.
  std::vector<int> ChestStars() const {
    std::set<int> stars;
    for (auto& chest : Chests()) stars.insert(chest.starmilestone.begin(), chest.starmilestone.end());
    return {stars.begin(), stars.end()};
  }
  // After the last one it stays where it is.
  int NextChest() const {
    auto stars = ChestStars();
    return stars.empty() ? 0 : stars[std::min(size_t(kept.chests), stars.size() - 1)];
  }
  bool IsChestDue() const { return size_t(kept.chests) < ChestStars().size() && kept.stars >= NextChest(); }

  GoalReward OpenChest() {
    int stars = NextChest();
    auto& chest = *std::ranges::find_if(
        Chests(), [&](auto& c) { return std::ranges::count(c.starmilestone, stars) > 0; });
    auto between = [&](int least, int most) { return least + random.Below(std::max(0, most - least) + 1); };
    std::vector<GoalReward> possible = {
        {int(DailyGoalRewardType::Coin), between(chest.mincoin, chest.maxcoin)},
        {int(DailyGoalRewardType::Gems), between(chest.mingems, chest.maxgems)}};
    // Energy only where there is room for it.
    int energy = between(chest.minenergy, chest.maxenergy);
    if (energy > 0 && player.profile.energies + energy <= server.configuration.Values().start.maxenergy)
      possible.push_back({int(DailyGoalRewardType::Energy), energy});
    GoalReward won = possible[size_t(random.Below(int(possible.size())))];
    std::string once = "goal chest " + std::to_string(stars) + " " + kept.day;
    Give(server, player, AmountOf(won.type, won.value), "goal chest", once);
    ++kept.chests;
    return won;
  }

  GameServer& server;
  PlayerAccount& player;
  City city;
  GoalDay kept;
  Random random = server.Chance();
};

Json TodaysGoals(Call& call) {
  return ToTree(GoalBook(call.server, call.player).Shown());
}

Json ClaimGoal(Call& call) {
  GoalBook goals(call.server, call.player);
  auto wish = call.Body<CGoalData>();
  ClaimRewardData answer = goals.Claim(goals.At(wish.goalId), wish.claims);
  goals.Save();
  return ToTree(answer);
}

// The next goal after a claimed one, or another instead of one that the player doesn't like.
Json RenewGoal(Call& call) {
  GoalBook goals(call.server, call.player);
  auto wish = call.Body<CUpdateGoal>();
  GoalPlace& place = goals.At(wish.goalId);
  // Sent twice, or by a phone that doesn't know yet what another one did: that goal has gone already.
  if (!wish.replaces.empty() && wish.replaces != std::to_string(place.goal.id)) return ToTree(goals.Shown());
  int gems = std::atoi(wish.deductGems.c_str());
  if (place.goal.goalClaimed) {
    goals.PutNext(place);
  } else {
    if (IsReached(place.goal)) throw Refusal("its reward would be lost");
    if (gems != 0 && gems != kSwapGems) throw Refusal("that isn't the price");
    if (!gems && ++place.videos > CUpdateGoal::videos) throw Refusal("another goal costs gems now");
    if (gems && !call.server.players.Book(call.player, {.gems = -gems}, "another goal"))
      throw Refusal("not enough gems");
    goals.PutAnother(place);
    if (!gems) goals.Count(GoalType::Video, 1);
  }
  goals.Save();
  return ToTree(goals.Shown());
}

}  // namespace

void CountForGoals(GameServer& server, PlayerAccount& player, GoalType done, int times) {
  if (times < 1) return;
  GoalBook goals(server, player);
  goals.Count(done, times);
  goals.Save();
}

Feature GoalFeature(GameServer&) {
  return {{{"GET", NetworkConstant::getCurrentGoals, TodaysGoals},
           {"POST", NetworkConstant::claimGoalRewards, ClaimGoal},
           {"POST", NetworkConstant::updateGoal, RenewGoal}},
          {},
          {}};
}
