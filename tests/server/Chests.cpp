#include "server/Chests.h"

#include "base/Milliseconds.h"
#include "chests/ChestRecords.h"
#include "tests/server/Phone.h"

namespace {

using Milliseconds::kHour;

struct Chests : ServerTest {
  void Wait(int64_t milliseconds) { loop.SetUtc(loop.UtcMilliseconds() + milliseconds); }
  int Win(Phone& phone, int bet, int lobby) {
    LobbiesModelData won;
    won.lobbyId = lobby;
    won.betCoins = bet;
    return WinChest(*server, *server->players.Find(phone.Profile()._userId), won, 0);
  }
  static std::vector<GACHA::Slot> Slots(Phone& phone) {
    return FromJson<GACHA::FetchSlotResponse>(phone.Ask("GET", NetworkConstant::FetchSlotData)).SS.S;
  }
};

TEST_F(Chests, AWonOneIsHatchedAndOpenedOnceHoweverOftenItIsAsked) {
  Phone phone(*this);
  phone.Login();
  for (int won = 0; won < 4; ++won) EXPECT_EQ(Win(phone, 500, 3), won < 3 ? 1 : -1);
  auto slots = Slots(phone);
  ASSERT_EQ(slots.size(), 3u);
  EXPECT_EQ(slots[2].I, 2);
  Json chest = ToTree(GACHA::ChestRequest{slots[1]._id});
  auto started = FromJson<GACHA::ChangedSlot>(phone.Ask("POST", NetworkConstant::UnlockChest, chest));
  EXPECT_EQ(started.S.UAT - started.S.CTM, 2 * kHour);
  Wait(2 * kHour);
  auto before = phone.Profile();
  for (int times = 0; times < 2; ++times) {
    auto won = FromJson<OpenChestResponse>(phone.Ask("POST", NetworkConstant::OpenChest, chest));
    EXPECT_EQ(phone.status, 200);
    EXPECT_GE(won.CUR.C, 250);
    EXPECT_LE(won.CUR.C, 500);
    EXPECT_EQ(phone.Profile().coins, before.coins + won.CUR.C);
    EXPECT_EQ(phone.Profile().gems, before.gems + won.CUR.G);
  }
}

}  // namespace
