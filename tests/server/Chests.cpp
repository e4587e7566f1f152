#include "server/Chests.h"

#include "base/Milliseconds.h"
#include "chests/ChestRecords.h"
#include "tests/server/Phone.h"

namespace {

struct Chests : ServerTest {};

TEST_F(Chests, AWonOneIsHatchedAndOpenedOnceHoweverOftenItIsAsked) {
  Phone phone(*this);
  phone.Login();
  auto id = phone.Profile()._userId;
  LobbiesModelData lobby;
  lobby.lobbyId = 3;
  lobby.betCoins = 500;
  for (int won = 0; won < 4; ++won)
    EXPECT_EQ(WinChest(*server, *server->players.Find(id), lobby, 0), won < 3 ? 1 : -1);
  auto slots = FromJson<GACHA::FetchSlotResponse>(phone.Ask("GET", NetworkConstant::FetchSlotData));
  ASSERT_EQ(slots.SS.S.size(), 3u);
  EXPECT_EQ(slots.SS.S[2].I, 2);
  Json chest = ToTree(GACHA::ChestRequest{slots.SS.S[1]._id});
  phone.Ask("POST", NetworkConstant::OpenChest, chest);
  EXPECT_EQ(phone.status, 400);
  auto started = FromJson<GACHA::ChangedSlot>(phone.Ask("POST", NetworkConstant::UnlockChest, chest));
  EXPECT_EQ(started.S.UAT - started.S.CTM, 2 * Milliseconds::kHour);
  loop.SetUtc(loop.UtcMilliseconds() + 2 * Milliseconds::kHour);
  int64_t coins = phone.Profile().coins;
  for (int times = 0; times < 2; ++times) {
    auto won = FromJson<OpenChestResponse>(phone.Ask("POST", NetworkConstant::OpenChest, chest));
    EXPECT_EQ(phone.status, 200);
    EXPECT_EQ(won.CUR.C, 250);
    EXPECT_EQ(phone.Profile().coins, coins + 250);
  }
}

}  // namespace
