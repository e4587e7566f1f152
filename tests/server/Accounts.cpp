#include "app/GameConfig.h"
#include "tests/server/Phone.h"

namespace {

struct Accounts : ServerTest {};

TEST_F(Accounts, AGuestPlaysAndIsTheSameAfterARestart) {
  Phone phone(*this);
  EXPECT_EQ(phone.Send({"GET", phone.Server().m_ApiBaseURL + "/health"}).status, 200);
  LoginStreakData streak = phone.Login();
  ASSERT_EQ(phone.status, 200);
  EXPECT_EQ(streak.bonusStreak, 0);
  EXPECT_EQ(streak.loginReward.size(), 7u);
  PlayerProfileData first = phone.Profile();
  EXPECT_EQ(first._userId.size(), 24u);
  EXPECT_EQ(first.coins, 5250) << "the configured 5000 and the day's reward";
  phone.Connect();
  EXPECT_EQ(phone.Told(), "connected ");

  std::string token = phone.token, address = phone.Server().m_ApiBaseURL;
  Restart();
  EXPECT_EQ(phone.Told(), "dropped ");
  EXPECT_EQ(Phone(*this).Server().m_ApiBaseURL, address);
  EXPECT_TRUE(Same(phone.Profile(), first)) << "the session goes on";
  phone.Connect();
  EXPECT_EQ(phone.Told(), "connected ");
  EXPECT_EQ(phone.Login().bonusStreak, -1) << "one reward a day";
  EXPECT_NE(phone.token, token);
  EXPECT_TRUE(Same(phone.Profile(), first));
}

}  // namespace
