/*
 * Leads one new player through ten rewarded logins, checking each payment against the configured
 * week. A round sets the clock on, compares the profile before and after the login, then repeats
 * the login across a restart until the reward is marked as collected. Rounds build on each other,
 * since the place counts on from one to the next.
 */
#include "base/Milliseconds.h"
#include "server/Items.h"
#include "tests/server/Phone.h"
#include "tutorial/FTUEReward.h"

namespace {

using Milliseconds::kDay;

struct LoginRewards : ServerTest {
  void Wait(int days) { loop.SetUtc(loop.UtcMilliseconds() + days * kDay); }
};

TEST_F(LoginRewards, TheWeeksGoOnWhereTheyStoodHoweverLongThePlayerWasAway) {
  Phone phone(*this);
  EXPECT_EQ(phone.Login().bonusStreak, -1) << "the first match comes first";
  // The reply to this step already carries the reward of place 0, so the logins below begin at
  // place 1.
  auto passed = FromJson<FTUERewardData>(
      phone.Ask("POST", NetworkConstant::updateFtueFlag, ToTree(CFtueData{"21", "false"})));
  ASSERT_TRUE(passed.loginReward);
  EXPECT_EQ(passed.loginReward->bonusStreak, 0);

  int place = 0;
  // Gaps of 3 and 9 days still move the place on by just one.
  for (int away : {1, 1, 3, 1, 1, 9, 1, 1, 1, 2}) {
    Wait(away);
    auto before = phone.Profile();
    auto login = phone.Login();
    ASSERT_EQ(login.bonusStreak, ++place);
    // Place 9 gives 2, so it has a chest again as place 2 had.
    int ofWeek = place % 7;  // which all go alike
    auto& today = login.loginReward[size_t(login.bonusStreak)];
    EXPECT_EQ(today.Reward.Coins, server->configuration.Values().dailyreward.Reward[size_t(ofWeek)].Coins);
    auto after = phone.Profile();
    EXPECT_EQ(after.coins, before.coins + today.Reward.Coins);
    EXPECT_EQ(after.gems, before.gems + today.Reward.Gems);
    EXPECT_EQ(after.bricks, before.bricks + today.Reward.Bricks);
    bool hasChest = ofWeek == 2 || ofWeek == 6;
    EXPECT_EQ(today.ShowChest, hasChest);
    EXPECT_EQ(today.ChestReward.has_value(), hasChest);
    ASSERT_EQ(today.OtherRewards.size(), ofWeek == 1 ? 1u : 0u);
    for (auto& dice : today.OtherRewards) {
      auto player = *server->players.Find(after._userId);
      EXPECT_GT(Items(*server, player).Find(EquipmentItemType::DICE, dice.id).exp, 0) << "for a time";
    }
    // Told until it was collected, also with the answer lost and after a crash, but given once.
    EXPECT_EQ(phone.Login().bonusStreak, place);
    Restart();
    // The phone read this file when it was made, so until now it holds what the former server
    // wrote.
    phone.servers = FromJson<ServerList>(*Files::Read(GameServer::ServersFile(data)));
    EXPECT_EQ(phone.Login().bonusStreak, place);
    phone.Ask("POST", NetworkConstant::updateProfile, ToTree(CPlayerProfileData{.logRewPopUp = true}));
    EXPECT_EQ(phone.Login().bonusStreak, -1);
    EXPECT_EQ(phone.Profile().coins, after.coins);
  }
}

}  // namespace
