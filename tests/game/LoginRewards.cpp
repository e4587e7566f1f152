#include <gtest/gtest.h>

#include "app/OfPlayer.h"
#include "rewards/LoginCalendar.h"
#include "tests/driver/NewPlayer.h"

namespace {

constexpr int64_t kDay = 86'400'000;

// What the server has of each, and what the counters show.
struct Owned {
  int64_t coins, gems, bricks, energies;
  bool operator==(const Owned&) const = default;
};

TEST(LoginRewards, TenDaysBringWhatTheCalendarShowsAlsoToWhoeverLeavesTooEarly) {
  Installation phone;
  Loop loop{Loop::Time::Driven};
  Start start{.data = phone.data, .loop = &loop, .loginRewards = true};
  std::string id;
  for (int day = 1; day <= 10; ++day) {
    SCOPED_TRACE(day);
    bool isKilled = day == 4;  // right after the tap
    auto begin = [&](Driver& game) {
      if (day == 1 && id.empty())
        id = NewPlayer(game);
      else
        game.Until([&] { return game.Shows("MainMenuScreen"); });
    };
    auto agree = [&](Driver& game) {
      return game.Until([&] {
        auto has = game.Server().players.Find(id)->profile;
        auto& shows = ThePlayer();
        return Owned{has.coins, has.gems, has.bricks, has.energies} ==
               Owned{shows.coins, shows.gems, shows.bricks, shows.energies};
      });
    };
    {
      Driver game(start);
      begin(game);
      ASSERT_TRUE(game.Until([&] { return game.Shows("DailyLogin(Clone)"); }));
      int64_t held = game.In([] { return OfPlayer<LoginCalendar>().currentLoginReward->Reward.Coins; });
      EXPECT_EQ(game.In([] { return ThePlayer().coins; }) + held,
                game.Server().players.Find(id)->profile.coins);
      game.Tap("btnCollect");
      if (!isKilled) {
        while (day == 7 && !game.Shows("claimBtn")) {
          game.Tap("ChestReveal(Clone)/panel/touch");
          game.Play(0.5);
        }
        if (day == 7) game.Tap("claimBtn");
        EXPECT_TRUE(game.Until([&] { return !game.Shows("DailyLogin(Clone)"); }));
        EXPECT_TRUE(agree(game));
      }
    }
    Driver again(start);
    begin(again);
    again.Play(3);
    EXPECT_FALSE(again.Shows("DailyLogin(Clone)"));
    EXPECT_TRUE(agree(again));
    loop.SetUtc(loop.UtcMilliseconds() + kDay);
  }
}

}  // namespace
