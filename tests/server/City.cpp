/*
 * Checks the building game around a city, mostly through requests from simulated phones. Bricks
 * raise buildings and unlock the bank and the pirate ship, finished businesses raise the level of
 * the bank, and the bank gathers coins by the hour, of which raids take a share. Tests reach
 * special situations by editing the stored city record directly or by advancing the loop's clock.
 * The last test leaves requests aside and calls the server's own classes to play through months,
 * checking that players of different skill keep getting ahead.
 */
#include "server/City.h"

#include "app/eFTUEState.h"
#include "city/StarMilestoneClaim.h"
#include "server/Raids.h"
#include "tests/server/Phone.h"

namespace {

// In seconds, as the loop's Advance expects. Times in the city record are in milliseconds and need
// a factor of 1000.
constexpr double kHour = 3600, kDay = 24 * kHour;

struct Cities : ServerTest {
  void Wait(double seconds) { loop.Advance(seconds); }
  // Outside of any request, as if it had been won.
  void Give(Phone& phone, const Balances& gift) {
    auto player = *server->players.FindBy(Account::device, phone.device);
    // A failed assertion leaves just this helper; the test itself goes on, marked as failed.
    ASSERT_TRUE(server->players.Book(player, gift, "test"));
  }
  // Loads the city as a raider would, not as its owner, lets the caller edit the record and saves
  // it. The phone must have logged in before, as the account is dereferenced unchecked.
  template <class F>
  void Change(Phone& phone, F change) {
    auto player = *server->players.FindBy(Account::device, phone.device);
    City city(*server, player, City::Visitor::Raider);
    change(city.kept);
    city.Save();
  }
};

MapUserData Progress(Phone& phone) {
  return FromJson<MapUserData>(phone.Ask("GET", MapPaths::FETCH_MAP_USER_DATA_API));
}
// Asking for this counts as the owner looking at the bank, which matters for whether neighbours
// may raid it again.
BankData Bank(Phone& phone) {
  return *FromJson<AllSpecialBusinessData>(phone.Ask("POST", MapPaths::FETCH_SPECIAL_BUSINESS_DATA_API))
              .bankData;
}
int Unlock(Phone& phone, const std::string& slug) {
  phone.Ask("POST", MapPaths::BUILD_SPECIAL_BUSINESS_API, ToTree(SpecialBusinessSlug{slug}));
  return phone.status;
}
// The id is the business and the building, both counted from 1, as in "1-2". No level is sent
// along, so a repeated call builds the next level instead of being taken for a stale one.
UpgradeBuildingResponse Build(Phone& phone, const std::string& id) {
  return FromJson<UpgradeBuildingResponse>(phone.Ask("PUT", "/user/meta_game/v2_asset_build/" + id));
}

TEST_F(Cities, ANewerMapIsSentAndNoOther) {
  Phone phone(*this);  // asks while the game starts, before anybody has logged in
  auto ask = [&](const char* version) {
    return FromJson<MapData>(phone.Ask("POST", MapPaths::FETCH_MAP_DATA_API, ToTree(MapVersion{version})));
  };
  MapData map = ask("0");
  EXPECT_EQ(phone.status, 200);
  // Businesses are numbered from 1 straight through all cities, without starting again in the next
  // city. Progress and the level of the bank build on this.
  int sequence = 0;
  for (auto& city : map.cities) {
    EXPECT_LE(city.businesses.size(), 3u) << "there is no room for more in " << city.name;
    for (auto& business : city.businesses) {
      EXPECT_EQ(business.sequence, ++sequence);
      EXPECT_EQ(business.buildings.size(), 5u) << business.name;
    }
  }
  EXPECT_GT(sequence, 0);
  // A phone that already has the current version is told 404, meaning there is nothing newer.
  ask(std::to_string(map.version).c_str());
  EXPECT_EQ(phone.status, 404);
}

TEST_F(Cities, ABuildingCostsItsBricksAndOnlyWhatIsOpenCanBeBuilt) {
  Phone phone(*this);
  phone.Login();
  // Three bricks pay for exactly the first two levels of this building, so the third attempt fails
  // for lack of bricks.
  Give(phone, {.bricks = 3});
  Build(phone, "1-2");
  EXPECT_EQ(phone.status, 200);
  Build(phone, "1-2");
  EXPECT_EQ(phone.status, 200);
  // Building "1-2" is found at indices 0 and 1, because the lists count from zero.
  EXPECT_EQ(Progress(phone).allBusinessUserData[0].allBuildingUserData[1].curLevel, 2);
  EXPECT_EQ(phone.Ask("PUT", "/user/meta_game/v2_asset_build/1-2")["message"].Text(), "not_enough_bricks");
  EXPECT_EQ(phone.status, 400);
  // A business that is not open yet, a sixth building where there are five, and malformed ids. The
  // codes may differ, so the test asks just for anything but success.
  for (const char* other : {"2-1", "1-6", "", "x", "1-2'"}) {
    Build(phone, other);
    EXPECT_NE(phone.status, 200) << other;
  }
  EXPECT_EQ(phone.Profile().bricks, 0);
  EXPECT_EQ(phone.Profile().stars, 2);
}

// The phone sends the level it last saw. When the server has moved on, it answers 409 and takes
// nothing, so a stale screen can't buy a second level by mistake.
TEST_F(Cities, NobodyPaysForWhatTheirOtherPhoneHasDone) {
  Phone phone(*this);
  phone.Login();
  Give(phone, {.bricks = 20});
  Unlock(phone, "bank");
  auto build = [&](int seen) {
    phone.Ask("PUT", "/user/meta_game/v2_asset_build/1-1", ToTree(BuildingSeen{seen}));
    return phone.status;
  };
  auto hire = [&](const char* path, int seen) {
    phone.Ask("PUT", path, ToTree(BankSeen{seen}));
    return phone.status;
  };
  EXPECT_EQ(build(0), 200);
  EXPECT_EQ(hire(NetworkConstant::metaUpgradePoliceShield, 0), 200);
  // Taken after the successful purchases, so the three refused requests that follow must leave
  // bricks and energies exactly here.
  auto before = phone.Profile();
  EXPECT_EQ(build(0), 409);
  EXPECT_EQ(hire(NetworkConstant::metaUpgradePoliceShield, 0), 409);
  EXPECT_EQ(hire(NetworkConstant::metaUpgradeMaxPoliceShield, 0), 409);
  EXPECT_EQ(phone.Profile().bricks, before.bricks);
  EXPECT_EQ(phone.Profile().energies, before.energies);
  EXPECT_EQ(build(1), 200);
  // One shield has been hired by now, so a phone that has seen 1 is up to date and may fill up the
  // rest.
  EXPECT_EQ(hire(NetworkConstant::metaUpgradeMaxPoliceShield, 1), 200);
}

TEST_F(Cities, TheWholeMapCanBeBuilt) {
  Phone phone(*this);
  phone.Login();
  Give(phone, {.bricks = 100000});
  EXPECT_EQ(Unlock(phone, "bank"), 200);
  auto& map = server->configuration.Map();
  int all = int(map.cities.size()), last = map.cities.back().businesses.back().sequence;
  int rewards = 0, cities = 0;
  for (int steps = 0;; ++steps) {
    // Each step builds one level, so five buildings per business bound the number of steps. A
    // build that succeeds without progress ends here instead of looping for ever.
    ASSERT_LE(steps, last * 5 * kTopLevel);
    MapUserData now = Progress(phone);
    cities = now.curCitySequence;
    auto business = now.FindBusinessUserData(now.curBusinessSequence);
    // Past the last business there is no record for the current number, which is how the finished
    // map shows itself.
    if (!business) break;
    auto building =
        std::ranges::find_if(business->allBuildingUserData, [](auto& b) { return b.curLevel < 4; });
    int64_t gems = phone.Profile().gems;
    auto cards = Build(phone, building->_id).areaCompRew.CA;
    ASSERT_EQ(phone.status, 200);
    // A build that completes a city answers with more than two cards, and the count must come out
    // at one such reward for each city.
    rewards += cards.size() > 2;  // money, and items
    // The second card holds the gems. Without cards the balance must stay as it was.
    EXPECT_EQ(phone.Profile().gems, gems + (cards.empty() ? 0 : cards.at(1).A));
  }
  EXPECT_EQ(cities, all + 1) << "one past the end, or its completion never shows";
  EXPECT_EQ(rewards, all) << "each city";
  EXPECT_EQ(phone.Profile().bStars, last);
  // The bank starts at level 1 and gains one with each finished business.
  EXPECT_EQ(Bank(phone).level, last + 1);
}

TEST_F(Cities, TheBankEarnsByTheHourAndIsEmptiedForAnEnergy) {
  Phone phone(*this);
  phone.Login();
  EXPECT_EQ(Bank(phone).level, 1);
  Give(phone, {.bricks = 6});
  EXPECT_EQ(Unlock(phone, "bank"), 200);
  EXPECT_EQ(Unlock(phone, "bank"), 200) << "a second tap costs nothing";
  EXPECT_EQ(phone.Profile().bricks, 0);
  EXPECT_EQ(Unlock(phone, "pirate_ship"), 400);
  phone.Ask("PUT", NetworkConstant::metaBankClaimCoins);
  EXPECT_EQ(phone.status, 400) << "nothing is in it yet";
  // Just full hours count: after two and a half, two hours' earnings are in the bank and the next
  // are due in 1800 seconds.
  Wait(2.5 * kHour);
  BankData bank = Bank(phone);
  EXPECT_EQ(bank.balance, 2 * bank.perHrEarn);
  EXPECT_GT(bank.nextPerHrEarn, bank.perHrEarn);
  EXPECT_NEAR(double(bank.nextCollectTime), 1800, 10);
  PlayerProfileData before = phone.Profile();
  phone.Ask("PUT", NetworkConstant::metaBankClaimCoins);
  // The first request has emptied the bank, so this one must bring no coins and cost no energy or
  // star.
  phone.Ask("PUT", NetworkConstant::metaBankClaimCoins);
  PlayerProfileData after = phone.Profile();
  EXPECT_EQ(after.coins, before.coins + bank.balance) << "once";
  EXPECT_EQ(after.energies, before.energies - 1);
  EXPECT_EQ(after.stars, before.stars + 1);
  Change(phone, [](CityRecord& city) {
    city.business = 4;
    city.damage = 40;
  });
  for (int i = 0; i < 30; ++i) Wait(kHour);
  Change(phone, [](CityRecord& city) { city.seenAt = 0; });
  bank = Bank(phone);
  // Damage shrinks what fits in: at 40 % the bank stops at 60 % of its capacity, however many
  // hours pass.
  EXPECT_NEAR(bank.balance, bank.capacity * 0.6, 1);
  EXPECT_EQ(bank.SecondsUntilFull(), 0) << "phones see that nothing more fits in";
  int64_t coins = phone.Profile().coins;
  phone.Ask("PUT", NetworkConstant::metaRepairBank);
  // Damage of 40 % is two steps of 20 %, hence two hours' earnings.
  EXPECT_EQ(phone.Profile().coins, coins - 2 * bank.perHrEarn) << "an hour's earnings for each 20 %";
  EXPECT_EQ(Bank(phone).damagePercentage, 0);
}

TEST_F(Cities, ShieldsCostAnEnergyEachAndOneIsFreeInItsTutorial) {
  for (bool isFirstAlone : {true, false}) {
    Phone phone(*this);
    phone.Login();
    Give(phone, {.bricks = 6});
    Unlock(phone, "bank");
    // Returns how many energies the request has cost.
    auto hire = [&](const char* path) {
      int64_t before = phone.Profile().energies;
      phone.Ask("PUT", path);
      return before - phone.Profile().energies;
    };
    phone.Ask("POST", NetworkConstant::updateFtueFlag,
              Json::MakeObject({{"level", std::to_string(int(eFTUEState::PoliceHireState))}}));
    if (isFirstAlone) {
      EXPECT_EQ(hire(NetworkConstant::metaUpgradePoliceShield), 0);
    }
    // Both ways add up to two energies for three shields: either one was hired free before and two
    // are paid for now, or all three come at once with one of them free.
    EXPECT_EQ(hire(NetworkConstant::metaUpgradeMaxPoliceShield), 2);
    phone.Ask("PUT", NetworkConstant::metaUpgradeMaxPoliceShield);
    EXPECT_EQ(phone.status, 400);
    EXPECT_EQ(Bank(phone).currentShield, 3);
  }
}

TEST_F(Cities, TheFirstRaidIsWonAndLeadsOnToWhatIsStillToBeDone) {
  using enum eFTUEState;
  struct Case {
    int shields, business, damage;
    std::vector<int> levels;
    eFTUEState next;
  };
  // The cases differ by what is missing first: shields, then a first building, then the repair.
  // The second is damaged by 20 % as well but still leads to building, while the last has finished
  // a business and goes on to the repair.
  for (auto& c : {Case{0, 1, 20, {}, PoliceHireState}, Case{3, 1, 20, {0, 0}, BuildFirstBuilding},
                  Case{3, 1, 0, {0, 1}, BuildFirstBuildingComplete},
                  Case{3, 2, 0, {}, BuildFirstBuildingComplete}, Case{3, 2, 20, {}, BankRepairState}}) {
    SCOPED_TRACE(NameOf(c.next));
    Phone phone(*this);
    phone.Login();
    Change(phone, [&](CityRecord& city) {
      // A raid needs both; they are set directly to spare the bricks for unlocking.
      city.hasBank = city.hasShip = true;
      city.shields = c.shields;
      city.business = c.business;
      city.levels = c.levels;
      city.damage = c.damage;
    });
    phone.Ask("POST", NetworkConstant::updateFtueFlag,
              Json::MakeObject({{"level", std::to_string(int(RaidFTUEState))}}));
    // The opponent must be fetched first, because a launch is accepted just for the one who was
    // offered.
    auto offer = FromJson<RaidOpponentProfile>(phone.Ask("GET", NetworkConstant::raidfetch));
    auto shot = phone.Ask("PUT", NetworkConstant::raidlaunch, ToTree(RaidLaunch{offer._id}));
    EXPECT_TRUE(FromJson<RaidLauchData>(shot).isRaidWin);
    EXPECT_EQ(phone.Profile().ftueLevel, int(c.next));
  }
}

TEST_F(Cities, ARaidTakesFromRealPlayersWhatItBringsUnlessAShieldIsThere) {
  Phone raider(*this), victim(*this);
  for (Phone* phone : {&raider, &victim}) {
    phone->Login();
    Give(*phone, {.bricks = 12});
    EXPECT_EQ(Unlock(*phone, "bank"), 200);
  }
  EXPECT_EQ(Unlock(raider, "pirate_ship"), 200);
  // The open bank comes first and the guarded one second. The damage of 20 % from the first raid
  // is still there in the second round, as a shield keeps it from growing.
  for (bool isGuarded : {false, true}) {
    Change(victim, [&](CityRecord& city) {
      city.balance = 400;
      city.shields = isGuarded;
      // Clears the time of the last raid; otherwise the victim would be left alone in the second
      // round.
      city.raidedAt = 0;
    });
    auto offer = FromJson<RaidOpponentProfile>(raider.Ask("GET", NetworkConstant::raidfetch));
    ASSERT_EQ(offer._id, victim.Profile()._userId) << "real players first";
    EXPECT_EQ(offer.bankBalance, 400);
    PlayerProfileData before = raider.Profile();
    auto launch = [&](const std::string& id) {
      return FromJson<RaidLauchData>(raider.Ask("PUT", NetworkConstant::raidlaunch, ToTree(RaidLaunch{id})));
    };
    launch("somebody else");
    EXPECT_EQ(raider.status, 400) << "only who was offered";
    RaidLauchData result = launch(offer._id);
    // Repeating a launch returns the stored result. The checks below confirm that one energy, one
    // star and one share of coins were booked in all.
    EXPECT_EQ(launch(offer._id).raidCoins, result.raidCoins) << "it is told again, not raided again";
    EXPECT_EQ(result.isRaidWin, !isGuarded);
    // A fifth of 400 is 80. Against a shield the raider still gets a fifth of that, 16, but the
    // victim loses nothing.
    EXPECT_EQ(result.raidCoins, isGuarded ? 16 : 80);
    PlayerProfileData after = raider.Profile();
    EXPECT_EQ(after.coins, before.coins + result.raidCoins);
    EXPECT_EQ(after.energies, before.energies - 1);
    EXPECT_EQ(after.stars, before.stars + 1);
    BankData bank = Bank(victim);
    EXPECT_EQ(bank.balance, isGuarded ? 400 : 320);
    EXPECT_EQ(bank.currentShield, 0);
    EXPECT_EQ(bank.damagePercentage, 20);
  }

  // The victim collects before the shot.
  Change(victim, [](CityRecord& city) { city.balance = 400, city.raidedAt = 0; });
  auto offer = FromJson<RaidOpponentProfile>(raider.Ask("GET", NetworkConstant::raidfetch));
  ASSERT_EQ(offer.bankBalance, 400);
  // The offer still says 400 while the bank is empty now. The raider gets at least the small sum,
  // and the victim's log gains no entry.
  Change(victim, [](CityRecord& city) { city.balance = 0; });
  auto late = raider.Ask("PUT", NetworkConstant::raidlaunch, ToTree(RaidLaunch{offer._id}));
  EXPECT_GE(FromJson<RaidLauchData>(late).raidCoins, 16);

  auto logs = FromJson<UserRaidLogData>(victim.Ask("GET", NetworkConstant::metaRaidLog)).userRaidLogs;
  // Newest first: logs[0] is the raid the shield stopped, logs[1] the one that took 80 coins.
  ASSERT_EQ(logs.size(), 2u) << "who has nothing to lose hears of nothing";
  EXPECT_FALSE(logs[0].isRaidWin);
  EXPECT_EQ(logs[1].raidCoins, 80);
  // Gives the id of the last raid not yet read, or an empty text when the server has none to tell.
  auto summary = [&] {
    auto last = FromJson<CRaidData>(victim.Ask("GET", NetworkConstant::metaLastRaidSummary));
    return victim.status == 200 ? last._id : "";
  };
  EXPECT_EQ(summary(), logs[0]._id);
  victim.Ask("POST", NetworkConstant::metaReadRaidSummary);
  EXPECT_EQ(summary(), logs[0]._id) << "that was about an own raid";
  // Naming the raid marks it as read; without an id, as above, the summary stays.
  victim.Ask("POST", NetworkConstant::metaReadRaidSummary, ToTree(CReadRaidSummaryData{logs[0]._id}));
  EXPECT_EQ(summary(), "");

  Unlock(victim, "pirate_ship");
  auto list = FromJson<std::vector<RaidRevengeData>>(victim.Ask("GET", NetworkConstant::raidrevengelist));
  ASSERT_GE(list.size(), 2u);
  EXPECT_EQ(list[0].isRandom, 0);
  int64_t energies = victim.Profile().energies;
  // The same raid is avenged twice, as after a lost answer. Both requests succeed, but the energy
  // is taken once.
  for (int i = 0; i < 2; ++i) {
    victim.Ask("PUT", NetworkConstant::raidrevenge, ToTree(RaidRevenge{logs[1]._id}));
    EXPECT_EQ(victim.status, 200) << "its answer may get lost";
  }
  EXPECT_EQ(victim.Profile().energies, energies - 1) << "once";

  // Who has gone has no bank any more.
  server->players.Delete(raider.Profile()._userId);
  // The raider's account is gone, so revenge is refused before an energy is spent. What the list
  // offers from now on are random opponents.
  victim.Ask("PUT", NetworkConstant::raidrevenge, ToTree(RaidRevenge{logs[0]._id}));
  EXPECT_EQ(victim.status, 400);
  EXPECT_EQ(victim.Profile().energies, energies - 1);
  for (auto& other :
       FromJson<std::vector<RaidRevengeData>>(victim.Ask("GET", NetworkConstant::raidrevengelist)))
    EXPECT_EQ(other.isRandom, 1);
}

TEST_F(Cities, NeighboursLeaveABankAloneUntilItsOwnerHasSeenTheLastRaid) {
  Phone raider(*this), victim(*this);
  for (Phone* phone : {&raider, &victim}) {
    phone->Login();
    Give(*phone, {.bricks = 12});
    Unlock(*phone, "bank");
  }
  Unlock(raider, "pirate_ship");
  std::string id = victim.Profile()._userId;
  // Opponents are drawn at random, so a single draw proves little. Up to forty draws are made, and
  // the victim counts as left alone if none of them hits.
  auto isOffered = [&] {  // sooner or later
    for (int times = 0; times < 40; ++times)
      if (raider.Ask("GET", NetworkConstant::raidfetch)["_id"].Text() == id) return true;
    return false;
  };
  Wait(6 * kHour);
  ASSERT_TRUE(isOffered());
  raider.Ask("PUT", NetworkConstant::raidlaunch, ToTree(RaidLaunch{id}));
  // Time alone does not lift the protection: three days later the owner still hasn't looked at the
  // bank.
  Wait(3 * kDay);
  EXPECT_FALSE(isOffered());
  Bank(victim);
  // Others may have come by meanwhile.
  for (int hours : {17, 19}) {
    // The record holds milliseconds, so 17 hours become 17 * 3600 * 1000 = 61,200,000.
    Change(victim, [&](CityRecord& city) { city.raidedAt = server->Now() - hours * int64_t(kHour) * 1000; });
    EXPECT_EQ(isOffered(), hours > 18) << hours;
  }
}

TEST_F(Cities, AmongManyWhoHaveLeftARaiderFindsWhoStillPlays) {
  Phone raider(*this), victim(*this);
  raider.Login();
  for (int i = 0; i < 100; ++i) {  // they were raided once, and never saw it
    // These accounts are built directly on the server, with a session and a stored bank of 400
    // coins, so that they look like tempting targets although nobody plays them.
    std::string left = server->players.Create("Left").id;
    server->sessions.Begin(left, "phone of " + left, "");
    server->players.Store(left, "city",
                          CityRecord{.hasBank = true, .balance = 400, .raidedAt = server->Now()});
  }
  Wait(30 * kDay);
  for (Phone* phone : {&raider, &victim}) {
    phone->Login();
    Give(*phone, {.bricks = 12});
    Unlock(*phone, "bank");
  }
  Unlock(raider, "pirate_ship");
  Wait(6 * kHour);
  std::string id = victim.Profile()._userId;
  // All ten draws must hit the one active player. A single offer from the hundred who have left
  // would fail.
  for (int times = 0; times < 10; ++times)
    EXPECT_EQ(raider.Ask("GET", NetworkConstant::raidfetch)["_id"].Text(), id);
}

TEST_F(Cities, WhoeverStaysAwayIsRaidedNowAndThenAndTheBankNeverDies) {
  Phone phone(*this);
  phone.Login();
  Give(phone, {.bricks = 12});
  Unlock(phone, "bank");
  size_t raids = 0;
  for (int day = 0; day < 40; ++day) {
    // A whole day passes between two looks, which leaves time for raids while the owner is away.
    Wait(kDay);
    BankData bank = Bank(phone);
    // However often the bank is raided, damage stops at 60 % and at least a fifth of the capacity
    // is there at each visit.
    EXPECT_LE(bank.damagePercentage, 60);
    EXPECT_GE(bank.balance, bank.capacity / 5);
    // Keeps the longest log seen, so the count holds even if older entries drop out.
    raids = std::max(
        raids, FromJson<UserRaidLogData>(phone.Ask("GET", NetworkConstant::metaRaidLog)).userRaidLogs.size());
  }
  EXPECT_GT(raids, 10u);
}

TEST_F(Cities, MilestonesPayOnceAndOnlyWhatWasReached) {
  Phone phone(*this);
  phone.Login();
  auto milestones = [&](const char* path) {
    return FromJson<std::vector<StarMilestoneData>>(phone.Ask("GET", path));
  };
  // Sends one claim and returns its status. Numbers travel as text, and the last field tells stars
  // for whole businesses from those for single levels.
  auto claim = [&](int stars, const char* index, bool isBusiness) {
    phone.Ask("POST", NetworkConstant::ClaimStarRewards,
              ToTree(CCliamStarData{std::to_string(stars), index, isBusiness ? "1" : ""}));
    return phone.status;
  };
  int first = milestones(NetworkConstant::StarMilestone).at(0).starLevel;
  // Nothing has been built yet, so even the first milestone is out of reach.
  EXPECT_EQ(claim(first, "0", false), 400);
  // Taking two energies away makes room for those among the rewards. With a full stock they would
  // be lost and the sum below would not come out.
  Give(phone, {.bricks = 200, .energies = -2});  // what is over the most is lost
  Unlock(phone, "bank");
  // Four levels of five buildings finish the first business and bring the one star of the second
  // kind that the claims below need.
  for (int level = 0; level < 4; ++level)
    for (int building = 1; building <= 5; ++building) Build(phone, "1-" + std::to_string(building));
  ASSERT_EQ(phone.Profile().bStars, 1);

  PlayerProfileData before = phone.Profile();
  EXPECT_EQ(claim(first, "0", false), 200);
  EXPECT_EQ(claim(first, "0", false), 400);
  EXPECT_EQ(phone.Profile().coins, before.coins + 200) << "two bets";
  auto after = milestones(NetworkConstant::StarMilestone).at(0).rewards;
  EXPECT_TRUE(after.at(0).claimed);

  before = phone.Profile();
  auto business = milestones(NetworkConstant::businessstarmilestonedata).at(0);
  EXPECT_EQ(claim(2, "-1", true), 400);
  EXPECT_EQ(claim(1, "-1", true), 200);
  // Another index for the same milestone must not get it paid a second time.
  EXPECT_EQ(claim(1, "", true), 400);
  PlayerProfileData paid = phone.Profile();
  // Starts with what the claim has changed in the balances. Each listed reward is then subtracted,
  // so anything missing or paid in excess leaves a remainder other than zero.
  Balances sum{paid.coins - before.coins,
               paid.gems - before.gems,
               paid.bricks - before.bricks,
               paid.energies - before.energies,
               0,
               0};
  for (auto& reward : business.rewards) {
    // Whatever is not coins, gems or bricks counts as energies here.
    int64_t& part = reward.type == "coins"    ? sum.coins
                    : reward.type == "gems"   ? sum.gems
                    : reward.type == "bricks" ? sum.bricks
                                              : sum.energies;
    part -= reward.count;
  }
  EXPECT_TRUE(Same(sum, Balances())) << "all of it at once";
}

// How the game goes for somebody who plays that often and wins that many of ten matches for two.
struct Habit {
  const char* name;
  // Matches are per day and longestBusiness is in days. With 10 days and three businesses in a
  // city, that city may take 30 days. The last number says how many cities must be finished in the
  // time allowed.
  int winsOfTen, matches, longestBusiness, cities;
};

// One look into the game: the bank, a raid, and every brick goes into the cheapest building.
void LookAfter(City& city) {
  BankData bank = *city.Special().bankData;
  // Repairing comes before collecting and is skipped when the coins don't suffice, so damage may
  // stay until a later look.
  if (bank.damagePercentage && bank.repairCoin <= city.player.profile.coins) city.Repair();
  if (bank.balance * 2 > bank.capacity && city.player.profile.energies > 0) city.Collect();
  // Raids need more than one energy, so at least one is left over for emptying the bank next time.
  if (city.player.profile.energies > 1) Raids::Launch(city, Raids::Offer(city)._id);
  while (true) {
    // Read afresh in each round, because every build changes levels and prices and may open the
    // next business. The loop ends when the map is finished or the bricks buy nothing more.
    MapUserData now = city.Progress();
    auto business = now.FindBusinessUserData(now.curBusinessSequence);
    if (!business || business->GetTotalUpgradebleUnit(city.player.profile.bricks) == 0) return;
    // A finished building gets the highest possible price, so the search for the cheapest passes
    // it over.
    auto price = [](auto& building) {
      return building.curLevel < kTopLevel ? building.bricksRequired : INT_MAX;
    };
    city.Build(std::ranges::min_element(business->allBuildingUserData, {}, price)->_id);
  }
}

TEST_F(Cities, NobodyIsStuckOnTheWayThroughTheMap) {
  constexpr int kMostDays = 150, kLooksADay = 2;
  constexpr int kBesides = 12;  // bricks a day from goals, wheel and login, times the factor of the city
  constexpr int kBets = 4;      // as many coins come from there and from the gifts
  auto& configuration = server->configuration;
  auto& cities = configuration.Map().cities;
  // The two who play six matches a day must finish the whole map; whoever plays two has to get
  // through four cities.
  const Habit habits[] = {{"good, 6 a day", 7, 6, 10, int(cities.size())},
                          {"poor, 6 a day", 3, 6, 12, int(cities.size())},
                          {"poor, 2 a day", 3, 2, 20, 4}};
  auto& lobbies = *configuration.Values().classicLobbies->PUBLIC.CLASSIC;
  for (auto& habit : habits) {
    Phone phone(*this);
    // The seed comes from the habit, for example 7 * 100 + 6 = 706, so each run repeats the same
    // wins and losses.
    Random random{uint64_t(habit.winsOfTen * 100 + habit.matches)};
    phone.Login();
    Give(phone, {.bricks = 12});
    Unlock(phone, "bank");
    Unlock(phone, "pirate_ship");
    std::string days;
    // begunOn is the day on which the current city was begun, finished also serves as its index,
    // and refused counts matches whose bet could not be paid.
    int begunOn = 0, refused = 0, finished = 0;
    for (int day = 1; day <= kMostDays && finished < habit.cities; ++day) {
      // Taken before the day's looks, from the city in which the day begins.
      int longest = habit.longestBusiness * int(cities[size_t(finished)].businesses.size());
      for (int look = 0; look < kLooksADay; ++look) {
        Wait(kDay / kLooksADay);
        server->InTransaction([&] {
          auto player = *server->players.FindBy(Account::device, phone.device);
          City city(*server, player);
          // The bet follows the level of the bank and must exist among the lobbies, as the one
          // found is used unchecked.
          int64_t bet = configuration.Bet(city.BankLevel());
          auto& prices = std::ranges::find(lobbies, bet, &LobbiesModelData::betCoins)->rewards.twoPlayers;
          // Each look gets its share of the daily amounts: with two looks, two bets in coins and
          // six bricks times the factor.
          Balances besides{
              .coins = kBets * bet / kLooksADay,
              .bricks = kBesides * configuration.Prices().BrickFactor(city.BankLevel()) / kLooksADay};
          server->players.Book(player, besides, "goals, wheel and login");
          for (int i = 0; i < habit.matches / kLooksADay; ++i) {
            // Below(10) gives 0 to 9, so 7 wins of ten means the draws 0 to 6.
            bool won = random.Below(10) < habit.winsOfTen;
            int kills = won ? 3 : 2, homes = won ? 4 : 2;
            int bricks = prices.bricks.at(won ? 0 : 1) + kills * prices.bricks_per_kill +
                         homes * prices.bricks_per_home;
            // The bet is taken whether the match is won or not, so the coins must come from the
            // extras, the bank and raids. Booking fails when they don't suffice, and each failure
            // is counted.
            refused +=
                !server->players.Book(player, {.coins = -bet, .bricks = bricks, .energies = won}, "match");
          }
          LookAfter(city);
          // Still in the same city. This leaves just the function for this look, not the loop
          // around it.
          if (city.Progress().curCitySequence == finished + 1) return;
          ++finished;
          // Notes how long the city took and starts the next one's count today: cities finished on
          // days 9 and 21 give "9 12".
          days += " " + std::to_string(day - std::exchange(begunOn, day));
        });
      }
      // Checked daily, so a habit that stops getting ahead fails in the city where it is stuck and
      // not at the end of the 150 days.
      ASSERT_LE(day - begunOn, longest) << habit.name << " is stuck in city " << finished + 1;
    }
    std::printf("%s: the cities take%s days\n", habit.name, days.c_str());
    EXPECT_GE(finished, habit.cities) << habit.name;
    EXPECT_EQ(refused, 0) << habit.name << " can't pay the cheapest bet";
  }
}

}  // namespace
