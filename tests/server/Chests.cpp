/*
 * Takes chests through their whole life with a simulated phone: won at a bet, laid in slots,
 * hatched, hurried by videos or gems, opened, or bought. What the player does goes out as a
 * request whose answer is parsed, and the test then reads the status from the phone. Winning a
 * chest and topping up gems call the server directly, so no match has to be played. Time passes
 * when a test moves the clock by hand, which lets hatching and rent be checked against exact
 * durations.
 */
#include "server/Chests.h"

#include <limits>
#include <numeric>
#include <set>

#include "base/Milliseconds.h"
#include "server/GameServer.h"
#include "server/Items.h"
#include "tests/server/Phone.h"

namespace {

using namespace GACHA;
using Milliseconds::kDay, Milliseconds::kHour, Milliseconds::kMinute, Milliseconds::kSecond;
using testing::ElementsAre;

struct ChestTest : ServerTest {
  void Wait(int64_t milliseconds) { loop.SetUtc(loop.UtcMilliseconds() + milliseconds); }
  // The result is dereferenced unchecked, so the phone must have logged in before. The account is
  // returned by value: fetch it again after requests that change gems, or its profile may be out
  // of date.
  PlayerAccount PlayerOf(Phone& phone) { return *server->players.FindBy(Account::device, phone.device); }
  void GiveGems(Phone& phone, int gems) {
    auto player = PlayerOf(phone);
    server->players.Book(player, {.gems = gems}, "test");
  }
  // Awards a chest as a match at this bet would and returns its type as a number, or -1 when no
  // slot is free. The bet has to be one of the lobbies' betCoins, since the search result is
  // dereferenced unchecked.
  int Win(Phone& phone, int bet) {
    auto& lobbies = *server->configuration.Values().classicLobbies->PUBLIC.CLASSIC;
    auto player = PlayerOf(phone);
    return Chests(*server, player).Win(*std::ranges::find(lobbies, bet, &LobbiesModelData::betCoins), 0);
  }
  static SlotState Slots(Phone& phone) {
    return FromJson<FetchSlotResponse>(phone.Ask("GET", NetworkConstant::FetchSlotData)).SS;
  }
  // A refusal is not reported here: the answer is parsed whatever the status was, so a test that
  // cares must look at phone.status afterwards.
  template <IsRecord Answer, IsRecord Body>
  static Answer Post(Phone& phone, const char* path, const Body& body) {
    return FromJson<Answer>(phone.Ask("POST", path, ToTree(body)));
  }
  static Slot Start(Phone& phone, const std::string& id) {
    return Post<ChangedSlot>(phone, NetworkConstant::UnlockChest, ChestRequest{id}).S;
  }
  // The count is the number of videos seen before this one. Sending the same count again is taken
  // as a repeat and not as another video.
  static Slot Watch(Phone& phone, const std::string& id, int watched) {
    return Post<ChangedSlot>(phone, NetworkConstant::ReduceTimeByWatchingAd,
                             ChestVideo{id, std::to_string(watched)})
        .S;
  }
  static OpenChestResponse Open(Phone& phone, const std::string& id) {
    return Post<OpenChestResponse>(phone, NetworkConstant::OpenChest, ChestRequest{id});
  }
};

TEST_F(ChestTest, LieInThreeSlotsAndTwoHatchAtOnceTheVeryFirstInNoTime) {
  Phone phone(*this);
  phone.Login();
  // Braces evaluate from left to right, so the wins happen in this order and the fourth finds all
  // three slots taken.
  EXPECT_EQ(std::vector({Win(phone, 100), Win(phone, 500), Win(phone, 25000), Win(phone, 100)}),
            std::vector({int(ChestType::Bronze), int(ChestType::Silver), int(ChestType::Crystal), -1}));
  auto slots = Slots(phone);
  ASSERT_EQ(slots.S.size(), 3u);
  EXPECT_EQ(slots.MS, 3);
  // The names are references into slots.S, not copies, so slots has to outlive them.
  auto [first, second, third] = std::tie(slots.S[0], slots.S[1], slots.S[2]);
  EXPECT_EQ(std::vector({first.IF, second.IF, third.I}), std::vector({1, 0, 2}));
  Slot started = Start(phone, first._id);
  EXPECT_EQ(started.UAT - started.CTM, 30 * kSecond);
  Start(phone, second._id);
  // Two are hatching already, so the third is refused until the first one's 30 seconds are over.
  Start(phone, third._id);
  EXPECT_EQ(phone.status, 400);
  Wait(30 * kSecond);
  started = Start(phone, third._id);
  EXPECT_EQ(started.UAT - started.CTM, 8 * kHour);
  Start(phone, second._id);
  EXPECT_EQ(phone.status, 200) << "a second tap does nothing";

  int64_t gems = phone.Profile().gems;
  auto won = Open(phone, first._id);
  EXPECT_EQ(phone.Profile().gems, gems + won.CUR.G) << "it was ready";
  EXPECT_EQ(phone.Profile().gachaFTUECompletionState, "true");
  EXPECT_EQ(Win(phone, 100), int(ChestType::Bronze)) << "there is room again";
  // The new chest is listed last but takes index 0, which the opened one has freed.
  EXPECT_EQ(Slots(phone).S.back().I, 0);
}

TEST_F(ChestTest, VideosAndGemsHurryOne) {
  Phone phone(*this);
  phone.Login();
  for (int bet : {100, 2500}) Win(phone, bet);
  auto slots = Slots(phone).S;
  std::string first = slots[0]._id, id = slots[1]._id;
  Start(phone, first);
  Watch(phone, first, 0);
  EXPECT_EQ(phone.status, 400) << "so fast that no video is needed";
  Watch(phone, id, 0);
  EXPECT_EQ(phone.status, 400) << "it sleeps";
  Slot slot = Start(phone, id);
  // Four hours at five gems an hour make 20. After three videos of 30 minutes each, 2.5 hours
  // remain, which is 12.5 gems, rounded up to the 13 asked for below.
  EXPECT_EQ(slot.PriceNow(slot.UAT - slot.CTM), 4 * 5);
  int64_t ready = slot.UAT;
  // Four requests but three videos: the second 0 repeats the first and must not shorten the time
  // again.
  for (int watched : {0, 0, 1, 2}) slot = Watch(phone, id, watched);
  EXPECT_EQ(slot.WAC, 3) << "one was told twice";
  EXPECT_EQ(slot.UAT, ready - 3 * 30 * kMinute);
  Watch(phone, id, 3);
  EXPECT_EQ(phone.status, 400);

  auto player = PlayerOf(phone);
  // Books the difference to reach exactly 12 gems, one too few, whatever the player owned before.
  server->players.Book(player, {.gems = 12 - player.profile.gems}, "test");
  Open(phone, id);
  EXPECT_EQ(phone.status, 400) << "two and a half hours cost thirteen";
  EXPECT_EQ(Slots(phone).S.size(), 2u);
  GiveGems(phone, 1);
  auto won = Open(phone, id);
  EXPECT_EQ(won.paid, 13);
  // All 13 gems went into the price, so what is left can only have come out of the chest.
  EXPECT_EQ(phone.Profile().gems, won.CUR.G);
}

// What the popup says before is what comes out.
TEST_F(ChestTest, HoldWhatTheyPromise) {
  Phone phone(*this);
  phone.Login();
  auto player = PlayerOf(phone);
  Chests chests(*server, player);
  auto& lobbies = *server->configuration.Values().classicLobbies->PUBLIC.CLASSIC;
  for (auto& lobby : lobbies)
    for (int times = 0; times < 20; ++times) {
      chests.Win(lobby, 0);
      Slot slot = chests.Slots().SS.S.at(0);
      // Pays exactly the promised price for opening at once. Opening empties the slot again, so
      // at(0) is the newly won chest in each round.
      GiveGems(phone, slot.SPS.QU.A);
      auto won = chests.Open({slot._id});
      std::map<CardTier, int> tiers;
      // Coins attached to cards in CU are summed up as spare and taken off below, because the
      // promised range of coins does not include them.
      int cards = 0, spare = 0;
      for (auto& card : won.CA)
        if (card.RC == CardRewardCategory::Card) {
          tiers[card.CT] += card.CR;
          cards += card.CR;
          spare += card.CU ? card.CU->A : 0;
        }
      EXPECT_GE(cards, slot.SPS.CCR[0]);
      EXPECT_LE(cards, slot.SPS.CCR[1]);
      // A tier that did not come out reads as zero here and fails the check.
      for (auto& sure : slot.SPS.GC) EXPECT_GE(tiers[sure.CT], sure.CO);
      // The order must match the numeric values of CUT, which serves as the index below: coins,
      // bricks, gems, energies.
      int money[] = {won.CUR.C - spare, won.CUR.B, won.CUR.G, won.CUR.E};
      EXPECT_EQ(slot.SPS.CR.size(), 3u) << "coins, bricks and now and then a gem";
      for (auto& currency : slot.SPS.CR) {
        EXPECT_GE(money[int(currency.CUT)], currency.AR[0]);
        EXPECT_LE(money[int(currency.CUT)], currency.AR[1]);
      }
      EXPECT_LE(won.CUR.C - spare, 150) << "in the player's own bets, however dear the table was";
    }
}

TEST_F(ChestTest, HoldCardsOfWhatIsCompleteOnlyWhenNothingElseNeedsThem) {
  Phone phone(*this);
  phone.Login();
  auto player = PlayerOf(phone);
  std::set<CardTier> tiers;
  // The first prize of a tier is inserted and skipped; those after it find their tier taken and
  // get 1000 cards. So one item in each tier can still use cards.
  for (auto& prize : Items::InChests(server->configuration, 100))
    if (!tiers.insert(prize.tier).second)
      Items(*server, player).GiveCards(prize.kind, prize.id, 1000, 100);  // all but one of each tier
  for (int times = 0; times < 5; ++times) {
    Win(phone, 100);
    GiveGems(phone, 12);
    for (auto& card : Open(phone, Slots(phone).S.at(0)._id).CA) EXPECT_FALSE(card.CU);
  }
}

// They are offered beside every item that comes in cards.
TEST_F(ChestTest, OfTheStoreHoldCardsOfAnyItemAlsoForNewcomers) {
  Phone phone(*this);
  phone.Login();
  auto player = PlayerOf(phone);
  Chests chests(*server, player);
  // The largest possible limit leaves no prize out of the full set. The test passes when a hundred
  // chests have yielded each of these and nothing else.
  std::set<std::pair<EquipmentItemType, int>> found, all;
  for (auto& prize : Items::InChests(server->configuration, std::numeric_limits<int64_t>::max()))
    all.emplace(prize.kind, prize.id);
  for (int times = 0; times < 100; ++times) {
    GiveGems(phone, 180);
    for (auto& card : chests.Buy({"supreme", ""}).CA)
      if (card.RC == CardRewardCategory::Card) found.emplace(card.INT, card.IID);
  }
  EXPECT_EQ(found, all);
}

// Each deed is asked twice under the same number. The second answer must be identical to the
// first, and neither profile nor inventory may change.
TEST_F(ChestTest, NothingIsPaidOrGivenTwiceWhenAnAnswerGetsLost) {
  Phone phone(*this);
  phone.Login();
  GiveGems(phone, 1000);
  for (int bet : {100, 500}) Win(phone, bet);
  // Copied before the chest is opened, because likeThat still needs its type, lobby and RA when
  // the chest is gone.
  Slot slot = Slots(phone).S.at(1);
  std::string bought;
  auto text = [](int number) { return std::to_string(number); };
  auto likeThat = [&] { return ToTree(OneMoreChest{text(slot.CHT), text(slot.LID), text(slot.RA)}); };
  // The body is a function because it may depend on an earlier deed: bought is still empty when
  // the list is built and gets filled by the first purchase. The order of the list therefore
  // matters.
  struct Deed {
    const char* path;
    std::function<Json()> body;
    int price;
    bool isOnceForAll;  // or could somebody want it again?
  };
  for (auto& [path, body, price, isOnceForAll] : std::vector<Deed>{
           {NetworkConstant::OpenChest, [&] { return ToTree(ChestRequest{slot._id}); }, 12, true},
           {NetworkConstant::GachaMysteryCard, [&] { return ToTree(ChestRequest{slot._id}); }, 0, true},
           {NetworkConstant::OpenOneMoreChestFromLobby, likeThat, 15, false},
           {NetworkConstant::PurchaseChest,
            [&] {
              return ToTree(BoughtChest{"master", ""});
            },
            90, false},
           {NetworkConstant::PurchaseChest,
            [&] {
              return ToTree(BoughtChest{"master", bought});
            },
            60, false},
           {NetworkConstant::PurchaseSlot, [&] { return ToTree(SlotRequest{"1"}); }, 50, false}}) {
    SCOPED_TRACE(path);
    Json wish = body();
    // The number is cleared right after the request, so that the profile and inventory requests in
    // between don't carry it.
    auto ask = [&](const std::string& number) {
      phone.number = number;
      Json answer = phone.Ask("POST", path, wish);
      phone.number.clear();
      EXPECT_EQ(phone.status, 200);
      return answer;
    };
    int64_t gems = phone.Profile().gems;
    std::string number = RandomId(8);
    Json answer = ask(number);
    auto won = FromJson<OpenChestResponse>(answer);
    if (won.oneMore) bought = won.CID;
    auto owned = [&] {
      return ToJson(phone.Profile()) + phone.Ask("GET", NetworkConstant::GetUserInventory).Dump();
    };
    std::string after = owned();
    // Gems from the chest are counted in: with a price of 12 and 3 gems inside, the balance falls
    // by 9.
    EXPECT_EQ(phone.Profile().gems, gems - price + won.CUR.G);
    EXPECT_EQ(ask(number).Dump(), answer.Dump());
    if (isOnceForAll) {
      EXPECT_EQ(ask("").Dump(), answer.Dump()) << "from another phone, or after a crash";
    }
    EXPECT_EQ(owned(), after);
  }
  // Sent without a number this counts as a new wish and not as a repeat, so the used-up offer is
  // refused.
  phone.Ask("POST", NetworkConstant::OpenOneMoreChestFromLobby, likeThat());
  EXPECT_EQ(phone.status, 400) << "one more, not two";
  phone.Ask("POST", NetworkConstant::PurchaseChest, ToTree(BoughtChest{"master", bought}));
  EXPECT_EQ(phone.status, 400) << "cheaper only once";
}

TEST_F(ChestTest, TheFourthSlotIsRentedAndKeepsWhatLiesInIt) {
  Phone phone(*this);
  phone.Login();
  GiveGems(phone, 1000);
  auto rent = [&](const char* pack) {
    auto rented = Post<RentedSlot>(phone, NetworkConstant::PurchaseSlot, SlotRequest{pack});
    return rented.PCSET - rented.CTM;
  };
  EXPECT_EQ(rent("0"), 3 * kDay);
  Wait(kDay);
  // One of the three days is gone, so two remain, and the second pack adds seven: renting again
  // extends the time instead of restarting it.
  EXPECT_NEAR(double(rent("1")), 9 * kDay, kSecond);
  rent("7");
  EXPECT_EQ(phone.status, 400);
  for (int won = 0; won < 4; ++won) EXPECT_GE(Win(phone, 100), 0);
  EXPECT_EQ(Slots(phone).MS, 4);
  Wait(9 * kDay);
  auto slots = Slots(phone);
  EXPECT_EQ(slots.MS, 3);
  EXPECT_EQ(slots.PCSET, 0);
  // The rent is over and three slots count, but the fourth chest is still there and can be opened.
  // The other three then fill the remaining slots, so the next win finds no room.
  Open(phone, slots.S.at(3)._id);
  EXPECT_EQ(phone.status, 200);
  EXPECT_EQ(Win(phone, 100), -1);
}

TEST_F(ChestTest, DevelopersHelpThemselvesAndNobodyElse) {
  Phone stranger(*this);
  stranger.Login();
  std::string other = stranger.Profile()._userId;
  Post<Slot>(stranger, NetworkConstant::AssignChestForDebug, ChestForDebug{other, "0", "0"});
  EXPECT_EQ(stranger.status, 404);
  // The option is set before the restart so that the new server starts with it. Without it the
  // debug path answers 404, as if it did not exist.
  options.developer = true;
  Restart();
  Phone phone(*this);
  phone.Login();
  std::string own = phone.Profile()._userId;
  // Even a developer may name no account but the own one: the stranger's id gives 400, and the
  // chest at(0) below comes from the second request.
  for (auto& [id, status] : {std::pair(other, 400), {own, 200}}) {
    Post<Slot>(phone, NetworkConstant::AssignChestForDebug, ChestForDebug{id, "6", "0"});
    EXPECT_EQ(phone.status, status);
  }
  Slot slot = Slots(phone).S.at(0);
  EXPECT_EQ(slot.CHT, int(ChestType::Gold));
  slot = Start(phone, slot._id);
  auto sooner =
      Post<ChangedSlot>(phone, NetworkConstant::ReduceTimeForDebug, TimeForDebug{own, slot._id, "10", "s"});
  EXPECT_EQ(sooner.S.UAT, slot.UAT - 10 * kSecond);
}

}  // namespace
