/*
 * Takes players through league seasons by moving the loop's clock: joining a group, scoring
 * bricks, the end of a season with its zones and prizes, the pause, and the next season. Win adds
 * a score on the server, while league details and prizes are asked for from the phone. Seasons
 * follow the calendar week, so the tests start shortly after a Monday begins, and a jump of kWeek
 * lands in the following season.
 */
#include "server/Leagues.h"

#include "base/Milliseconds.h"
#include "rewards/LeagueRecords.h"
#include "server/City.h"
#include "tests/server/Phone.h"

namespace {

using enum ESocketCallType;

using Milliseconds::kHour, Milliseconds::kWeek;
constexpr int64_t kMonday = 1704067200'000;  // 2024-01-01

struct LeagueSeasons : ServerTest {
  LeagueSeasons() { loop.SetUtc(kMonday + kHour); }
  // A player whom the first tutorials are behind, with so many bricks won.
  void Win(Phone& phone, int bricks, int level = kLeagueLevel) {
    if (phone.token.empty()) {
      phone.Login();
      phone.Connect();
    }
    std::string id = phone.Profile()._userId;
    server->InTransaction([&] {
      auto player = *server->players.Find(id);
      player.profile.level = level;
      server->players.Save(player);
      Leagues(*server, player).Count(bricks);
    });
  }
  // Here data[0] is the player's own row, whereas Group returns the rows of the whole group in
  // order of rank.
  static League Own(Phone& phone) {
    return FromJson<League>(phone.Ask("GET", LeagueConstants::GetPlayerLeagueDetail));
  }
  static League Group(Phone& phone) {
    return FromJson<League>(phone.Ask("GET", LeagueConstants::playerList));
  }
  static PlayerLeagueReward Unclaimed(Phone& phone) {
    return FromJson<PlayerLeagueReward>(phone.Emit(LeagueRewards));
  }
  // Builds the claim for a set of prizes. It also reduces two answers to their ids, so that they
  // can be compared.
  static Json Ids(const PlayerLeagueReward& rewards) {
    LeagueClaim claim;
    for (auto& reward : rewards.leagueRewards) claim.leagueRewardsArray.push_back(reward.id);
    return ToTree(claim);
  }
};

TEST_F(LeagueSeasons, AGroupOfRealPlayersIsFilledUpWithOthersWhoGetOnWithTheWeek) {
  Phone first(*this), second(*this), beginner(*this);
  Win(first, 12);
  Win(second, 20);
  Win(beginner, 20, kLeagueLevel - 1);
  EXPECT_TRUE(Own(beginner).currentLeaguegroup.empty());
  beginner.Ask("POST", LeagueConstants::assignLeague);
  EXPECT_EQ(beginner.status, 400);

  std::map<std::string, int> before;
  // Seven steps of 23 hours make 161, so even the last look falls into the same season.
  for (int day = 0; day < 7; ++day, loop.SetUtc(loop.UtcMilliseconds() + 23 * kHour)) {
    auto league = Group(first);
    ASSERT_EQ(league.data.size(), 100u);
    std::map<std::string, int> now;
    for (size_t i = 0; i < league.data.size(); ++i) {
      auto& player = league.data[i];
      EXPECT_EQ(player.rank, int(i) + 1);
      // The first row is compared with itself, as there is nobody above it.
      EXPECT_LE(player.score, league.data[i ? i - 1 : 0].score);
      now[player.pname] = player.score;
    }
    // Equal names fall together in the map, so 99 allows for one pair among 100 rows: the two real
    // players.
    EXPECT_GE(now.size(), 99u) << "of those who are made up nobody is there twice";
    for (auto& [name, score] : before) EXPECT_GE(now[name], score);
    before = now;
    if (day == 0) {
      EXPECT_EQ(league.data[0].pid, second.Profile()._userId);
      // On the first day 20 and 12 bricks still hold the top two places; the made-up players
      // overtake later.
      EXPECT_EQ(league.data[1].score, 12);
    }
  }
  EXPECT_GT(Own(first).data[0].rank, kPromoted) << "one match isn't enough for the top";
}

TEST_F(LeagueSeasons, ASeasonEndsWithItsPrizesAndTheNextOneBeginsInAnotherLeague) {
  struct {
    int bricks;
    LeagueZones zone;
    std::string next;
    std::vector<int> prizes;
  } cases[] = {{5000, LeagueZones::Promote, "MASTER", {1000, 10}},
               {40, LeagueZones::Safe, "ELITE", {200}},
               {1, LeagueZones::Demote, "ELITE", {}}};
  for (auto& [bricks, zone, next, prizes] : cases) {
    // Weeks counted from the epoch begin on a Thursday, and kMonday % kWeek is the 4 days to
    // Monday. From 1 January this leads to 8 January, one hour after midnight, so each case starts
    // in a fresh week.
    loop.SetUtc(loop.UtcMilliseconds() / kWeek * kWeek + kMonday % kWeek + kWeek + kHour);
    Phone phone(*this);
    Win(phone, bricks);
    auto league = Own(phone);
    EXPECT_NE(league.leagueStatus.find("on"), std::string::npos);
    // One of the week's 168 hours has gone and the season ends before the week does, which leaves
    // 165 full hours.
    EXPECT_EQ(league.remainingTime / kHour, 165);
    EXPECT_TRUE(Unclaimed(phone).leagueRewards.empty());

    // One second beyond the end, so that the pause has surely begun.
    loop.SetUtc(loop.UtcMilliseconds() + league.remainingTime + 1000);
    league = Own(phone);
    EXPECT_EQ(league.leagueStatus.find("on"), std::string::npos);
    EXPECT_EQ(ZoneOf(league.previousLeagueData.previousLeagueRank), zone);
    EXPECT_EQ(league.previousLeagueData.previousPlayerLeagueGroup, "ELITE");
    EXPECT_EQ(league.currentLeaguegroup, next);
    EXPECT_EQ(league.data[0].score, bricks) << "the group stands as it has ended";
    Win(phone, 7);
    EXPECT_EQ(Own(phone).data[0].score, bricks) << "nothing counts between seasons";
    std::vector<int> won;
    for (auto& reward : Unclaimed(phone).leagueRewards) won.push_back(reward.value);
    EXPECT_EQ(won, prizes);

    loop.SetUtc(loop.UtcMilliseconds() + league.timeLeftForNewLeague);
    league = Own(phone);
    EXPECT_EQ(league.timeLeftForNewLeague, 0);
    EXPECT_EQ(league.data[0].score, 0);
    EXPECT_EQ(league.currentLeaguegroup, next);
    // Prizes that nobody has claimed outlive the pause and the start of the next season.
    EXPECT_EQ(Unclaimed(phone).leagueRewards.size(), prizes.size()) << "they wait";
  }
}

// The player has looked at the league then.
TEST_F(LeagueSeasons, ASeasonThatAClockEndedTooEarlyGoesOnOnceItIsRight) {
  Phone phone(*this);
  Win(phone, 1);
  int64_t now = loop.UtcMilliseconds();
  loop.SetUtc(now + kWeek);
  EXPECT_EQ(ZoneOf(Own(phone).previousLeagueData.previousLeagueRank), LeagueZones::Demote);
  // These 2 bricks are won while the clock is a week ahead. Once it is set back they join the 1
  // from before, which makes 3.
  Win(phone, 2);
  loop.SetUtc(now);
  EXPECT_EQ(Own(phone).data[0].score, 3) << "what was won too early counts now";
  Win(phone, 5000);
  loop.SetUtc(now + kWeek);
  // The season ends a second time, now with 5003 bricks, and this result replaces the earlier
  // demotion.
  EXPECT_EQ(ZoneOf(Own(phone).previousLeagueData.previousLeagueRank), LeagueZones::Promote);
  EXPECT_EQ(Own(phone).currentLeaguegroup, "MASTER");
}

TEST_F(LeagueSeasons, EachLeaguePaysMoreThanTheOneBelow) {
  Phone phone(*this);
  phone.Login();
  auto table = FromJson<RewardData>(phone.Ask("GET", LeagueConstants::leagueRewards));
  int last = 0;
  for (auto badge : {&RewardData::ELITE, &RewardData::MASTER, &RewardData::GRAND_MASTER, &RewardData::EPIC,
                     &RewardData::MYTHICAL, &RewardData::LEGEND}) {
    int coins = (table.*badge).RANK_1.at(0).value;
    // exchange returns the previous league's coins and stores the present ones, so the leagues
    // have to be listed from the lowest to the highest.
    EXPECT_GT(coins, std::exchange(last, coins));
  }
}

TEST_F(LeagueSeasons, WhatThePrizesShowIsPaidAlsoToWhoHasBuiltSinceTheLastMatch) {
  Phone phone(*this);
  Win(phone, 5000);
  auto player = *server->players.Find(phone.Profile()._userId);
  // The city grows after the last match, and no further Count tells the league about it. The prize
  // paid must still equal the one shown.
  City city(*server, player);
  city.kept.business = 5;
  city.Save();
  auto shown = FromJson<RewardData>(phone.Ask("GET", LeagueConstants::leagueRewards)).ELITE.RANK_1;
  loop.SetUtc(loop.UtcMilliseconds() + kWeek);
  EXPECT_EQ(Unclaimed(phone).leagueRewards.at(0).value, shown.at(0).value);
}

TEST_F(LeagueSeasons, EachPrizeIsGivenOnceHoweverOftenItIsClaimed) {
  // The second phone has the same device and therefore the same account, so a prize claimed on one
  // is gone for the other.
  Phone phone(*this), other(*this, phone.device), stranger(*this);
  Win(phone, 5000);
  Win(stranger, 4000);
  loop.SetUtc(loop.UtcMilliseconds() + kWeek);
  auto before = phone.Profile();
  auto prizes = Unclaimed(phone);
  Json ids = Ids(prizes);
  ASSERT_EQ(prizes.leagueRewards.size(), 2u);

  Json answer = phone.Emit(ClaimLeagueRewards, ids);
  EXPECT_EQ(Ids(FromJson<PlayerLeagueReward>(answer)), ids);
  // A claim has to be remembered beyond the server's lifetime, so the repeats go to a restarted
  // one.
  Restart();
  for (auto* again : {&phone, &other}) {
    // After the restart the phones take the server list from the file again before they log in.
    again->servers = FromJson<ServerList>(*Files::Read(GameServer::ServersFile(data)));
    again->Login();
    again->Connect();
    EXPECT_EQ(Ids(FromJson<PlayerLeagueReward>(again->Emit(ClaimLeagueRewards, ids))), ids);
    EXPECT_TRUE(Unclaimed(*again).leagueRewards.empty());
  }
  // Three claims were answered with the same ids, but 1000 coins and 10 gems came once.
  EXPECT_EQ(other.Profile().coins, before.coins + 1000);
  EXPECT_EQ(other.Profile().gems, before.gems + 10);
  other.Emit(ClaimLeagueRewards, ToTree(LeagueClaim{{"league 1 coins"}}));
  EXPECT_EQ(other.status, 400);
}

}  // namespace
