/*
 * Covers what players own and wear: buying, unlocking by cards, upgrading, videos, loans and the
 * bonuses of worn dice. The tests grant cards or currency on the server, act through a phone, and
 * then read the inventory or profile back. Two mechanisms protect a purchase or upgrade from being
 * done twice: the number a request carries, and the level or count that the phone says it has
 * seen.
 */
#include "server/Items.h"

#include <filesystem>

#include "base/Milliseconds.h"
#include "base/Text.h"
#include "city/MapRecords.h"
#include "city/raid/RaidRecords.h"
#include "tests/server/Phone.h"

namespace {

using enum EquipmentItemType;
using enum EuipmentItemStatus;
using Milliseconds::kHour;

// Asks as the game does, each time with a number of its own.
struct Collector : Phone {
  using Phone::Phone;
  // The number is cleared again so that ordinary requests don't carry it. Setting asked back by
  // one before the next call sends the last number once more, which makes that call a repeat.
  Json Post(const char* path, EquipmentItemType kind, int id, const SeenItem& seen = {}) {
    number = me + std::to_string(++asked);
    Json answer = Ask("POST", Fill(path, int(kind), id), ToTree(seen));
    number.clear();
    return answer;
  }
  ChangedItem Buy(EquipmentItemType kind, int id) {
    return FromJson<ChangedItem>(Post(NetworkConstant::PurchaseItem, kind, id));
  }
  EquippedResponse Wear(EquipmentItemType kind, int id) {
    return FromJson<EquippedResponse>(Post(NetworkConstant::EquipItem, kind, id));
  }
  // An item that isn't in the inventory comes back as a default one, so callers can check its
  // state without a test for absence.
  EquipmentItemData Own(EquipmentItemType kind, int id) {
    auto own = FromJson<EquipmentData>(Ask("GET", NetworkConstant::GetUserInventory));
    auto& all = own.GetEquipmentData(kind);
    auto found = std::ranges::find(all, id, &EquipmentItemData::id);
    return found == all.end() ? EquipmentItemData() : *found;
  }
  // Random for each phone, so that the counts of two phones of one player don't yield the same
  // number.
  std::string me = RandomId(8);
  int asked = 0;
};

struct ItemsTest : ServerTest {
  // A copy from the moment of the call. After further requests it is out of date and has to be
  // fetched again.
  PlayerAccount Account(Phone& phone) { return *server->players.Find(phone.Profile()._userId); }
  void Enrich(Phone& phone) {
    PlayerAccount player = Account(phone);
    server->players.Book(player, {.coins = 100'000, .gems = 1000, .bricks = 1000}, "test");
  }
  CardData Give(Phone& phone, EquipmentItemType kind, int id, int count) {
    PlayerAccount player = Account(phone);
    return Items(*server, player).GiveCards(kind, id, count, 100);
  }
};

TEST_F(ItemsTest, WhatIsForSaleIsPaidForOnceAndThenWorn) {
  Collector phone(*this), second(*this, phone.device);
  phone.Login();
  Enrich(phone);
  int64_t gems = phone.Profile().gems;
  phone.Wear(THEME, 2);
  EXPECT_EQ(phone.status, 400) << "it isn't theirs yet";
  auto bought = phone.Buy(THEME, 2);
  EXPECT_EQ(bought.item.state, int(PURCHASED));
  EXPECT_EQ(bought.currency.gems, gems - 40);
  --phone.asked;
  EXPECT_TRUE(Same(phone.Buy(THEME, 2), bought)) << "the answer got lost";
  second.Login();
  // This request has its own number, so it isn't taken for a repeat: it is refused, and the gems
  // stay.
  second.Buy(THEME, 2);
  EXPECT_EQ(second.status, 409) << "it has been bought on the other phone";
  EXPECT_EQ(second.Profile().gems, gems - 40);
  auto worn = second.Wear(THEME, 2);
  EXPECT_EQ(worn.themeId, 2);
  EXPECT_EQ(worn.diceId, -1) << "the dice stay";
  EXPECT_EQ(second.Profile().equippedItem.themeId, 2);
}

TEST_F(ItemsTest, CardsUnlockDiceAndMakeThemStronger) {
  Collector phone(*this);
  phone.Login();
  Enrich(phone);
  CardData card = Give(phone, DICE, 1, 3);
  EXPECT_EQ(std::tuple(card.CC, card.MCC, card.ST), std::tuple(3, 5, int(LOCKED)));
  phone.Wear(DICE, 1);
  EXPECT_EQ(phone.status, 400);
  // 3 + 8 makes 11 cards. Unlocking uses up 5 and leaves 6, and the next level asks for 5 again.
  card = Give(phone, DICE, 1, 8);
  EXPECT_EQ(std::tuple(card.CC, card.MCC, card.ST), std::tuple(6, 5, int(UNLOCKED)));
  phone.Wear(DICE, 1);
  EXPECT_EQ(phone.Profile().equippedItem.diceItemConfig.xpBoost, "8");

  int64_t coins = phone.Profile().coins;
  for (int times = 0; times < 2; ++times) {  // the second time with another phone's old view
    // The first upgrade takes 5 of the 6 cards and 2000 coins. The second still speaks of level 0
    // and must change nothing, though it has a new number.
    auto now = FromJson<ChangedItem>(phone.Post(NetworkConstant::UpgradeDice, DICE, 1, {.level = 0}));
    EXPECT_EQ(std::tuple(now.item.level, now.item.count), std::tuple(1, 1));
    EXPECT_EQ(phone.Profile().coins, coins - 2000);
  }
  EXPECT_EQ(phone.Profile().equippedItem.diceItemConfig.xpBoost, "12") << "worn dice grow too";
  phone.Post(NetworkConstant::UpgradeDice, DICE, 1, {.level = 1});
  EXPECT_EQ(phone.status, 400) << "there aren't enough cards";

  card = Give(phone, DICE, 1, 100);
  // The remaining levels can use 8 + 10 + 14 = 32 cards. One is there already, so 31 of the 100
  // fit and 69 turn into 69 * 20 = 1380 coins.
  EXPECT_EQ(card.CC, 8 + 10 + 14);
  EXPECT_EQ(card.CU->A, (100 - 31) * 20) << "the others become coins";
  EXPECT_EQ(phone.Profile().coins, coins - 2000 + card.CU->A);
}

TEST_F(ItemsTest, AVideoCountsOnceHoweverLateItIsTold) {
  Collector phone(*this);
  phone.Login();
  for (int video = 0; video < 3; ++video)
    for (int times = 0; times < 2; ++times) {
      // Both calls have different numbers, so only the count of videos seen before tells the
      // server that the second is a repeat.
      auto now =
          FromJson<ChangedItem>(phone.Post(NetworkConstant::WatchAdItem, AVATAR, 24, {.count = video}));
      EXPECT_EQ(std::tuple(now.item.count, now.item.amount), std::tuple(video + 1, 2 - video));
      EXPECT_EQ(now.item.state, int(video == 2 ? PURCHASED : LOCKED));
    }
  phone.Wear(AVATAR, 24);
  EXPECT_EQ(phone.Profile().pImg, "24");
}

TEST_F(ItemsTest, WhatIsLentIsTakenOffInTime) {
  Collector phone(*this);
  phone.Login();
  PlayerAccount player = Account(phone);
  Items(*server, player).Lend(DICE, 8, 24 * kHour);
  EXPECT_EQ(phone.Own(DICE, 8).exp, 24 * kHour);
  phone.Wear(DICE, 8);
  EXPECT_EQ(phone.status, 200);
  // At the very end of the loan the dice are locked again, and the player is back to dice 0
  // without having done anything.
  loop.SetUtc(loop.UtcMilliseconds() + 24 * kHour);
  EXPECT_EQ(phone.Own(DICE, 8).state, LOCKED);
  EXPECT_EQ(phone.Profile().equippedItem.diceId, 0);
}

TEST_F(ItemsTest, WornDiceAddToTheBankToRaidsAndToExperience) {
  Collector phone(*this);
  phone.Login();
  PlayerAccount player = Account(phone);
  server->players.Book(player, {.bricks = 12}, "test");
  phone.Ask("POST", MapPaths::BUILD_SPECIAL_BUSINESS_API, ToTree(SpecialBusinessSlug{"bank"}));
  phone.Ask("POST", MapPaths::BUILD_SPECIAL_BUSINESS_API, ToTree(SpecialBusinessSlug{"pirate_ship"}));
  Give(phone, DICE, 6, 5);
  phone.Wear(DICE, 6);  // 14 % for the bank, 8 % for the others
  loop.SetUtc(loop.UtcMilliseconds() + 12 * kHour);
  auto city = FromJson<AllSpecialBusinessData>(phone.Ask("POST", MapPaths::FETCH_SPECIAL_BUSINESS_DATA_API));
  int64_t coins = phone.Profile().coins;
  auto collected = FromJson<CollectedBank>(phone.Ask("PUT", NetworkConstant::metaBankClaimCoins));
  // The bonus goes on the balance read before the claim, and the division rounds down: 55 * 114 /
  // 100 gives 62.
  EXPECT_EQ(collected.coins, city.bankData->balance * 114 / 100);
  EXPECT_EQ(phone.Profile().coins, coins + collected.coins);

  auto opponent = FromJson<RaidOpponentProfile>(phone.Ask("GET", NetworkConstant::raidfetch));
  auto raid = FromJson<RaidLauchData>(
      phone.Ask("PUT", NetworkConstant::raidlaunch, ToTree(RaidLaunch{opponent._id})));
  // The share is rounded down before the 8 % are added, so the order matters: a won raid on 1234
  // gives 246 and then 265, not 266.
  EXPECT_EQ(raid.raidCoins, opponent.bankBalance * (raid.isRaidWin ? 20 : 4) / 100 * 108 / 100);
  // The account is loaded again because the earlier copy dates from before the dice were put on.
  EXPECT_EQ(Items(*server, player = Account(phone)).With(Power::Experience, 100), 108);
}

TEST_F(ItemsTest, ACatalogueMayHoldWhatNobodyCanWear) {
  // The catalogue is changed in a copy, so other tests keep theirs, and the server reads it on
  // Restart.
  options.assets = CopyOfAssets();
  std::string file = options.assets + "/config/items.json";
  Json catalogue = *Json::Parse(*Files::Read(file));
  Json emojis = catalogue["EMOJIS"];
  emojis.Set("items", Json::MakeArray({ToTree(EquipmentItemData{.id = 3, .state = FREE})}));
  catalogue.Set("EMOJIS", emojis);
  Files::Write(file, catalogue.Dump());
  Restart();
  Collector phone(*this);
  phone.Login();
  // The emoji is free, so the refusal comes from its kind and not from a missing purchase.
  phone.Wear(EMOJI, 3);
  EXPECT_EQ(phone.status, 400);
}

TEST_F(ItemsTest, NobodyShowsWhatIsNotTheirs) {
  Collector phone(*this);
  phone.Login();
  auto show = [&](int avatar, int frame) {
    std::string picture = std::to_string(avatar);
    phone.Ask("POST", NetworkConstant::updateProfile,
              ToTree(CPlayerProfileData{.image = picture, .pImg = picture, .currentFrame = frame}));
    auto profile = phone.Profile();
    return std::tuple(profile.image, profile.pImg, profile.currentFrame);
  };
  EXPECT_EQ(show(7, 0), std::tuple(7, "7", 0));
  // Neither avatar 24 nor frame 1 belongs to the player, so the earlier picture and frame stay.
  EXPECT_EQ(show(24, 1), std::tuple(7, "7", 0));
  Give(phone, FRAME, 1, 5);
  EXPECT_EQ(show(3, 1), std::tuple(3, "3", 1));
}

}  // namespace
