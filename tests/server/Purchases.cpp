/*
 * Checks what players get for money and from events: shop products, weekly offers and treasures.
 * Buyer makes purchase tokens with the shared secret and books or claims over HTTP; Purchases
 * gives an operator's orders on the data folder of the running server. The tests compare balances
 * before and after, mostly with repeated requests, so that a gift or purchase counts once. Time
 * moves by setting the clock, and a newcomer is made eligible by saving a number of matches
 * straight into the account.
 */
#include "base/Milliseconds.h"
#include "base/PurchaseToken.h"
#include "chests/TreasureData.h"
#include "server/Operator.h"
#include "store/PurchaseRecords.h"
#include "tests/server/Phone.h"

namespace {

struct Purchases : ServerTest {
  bool Order(const std::string& order) {
    std::string answer;
    return Operator(data, ASSETS).Do({order}, answer);
  }
};

struct Buyer : Phone {
  using Phone::Phone;
  // The random part makes each call a new purchase. To repeat one, keep the token and book it
  // again.
  std::string Pay(const std::string& product) {
    return PurchaseToken(product, RandomId(12), secrets.m_ClientSecret);
  }
  Json Claim(int slot) {
    return Ask("POST", NetworkConstant::treasureClaimEvent, ToTree(TreasureClaim{slot}));
  }
  BookedPurchase Book(const std::string& product, const std::string& token) {
    return FromJson<BookedPurchase>(
        Ask("POST", NetworkConstant::bookPurchase, ToTree(ShopPurchase{product, token})));
  }
};

TEST_F(Purchases, EachIsBookedOnceAndWhollyForWhoeverPaid) {
  // The second phone shares the device and so is the same player; the thief has a device of its
  // own.
  Buyer phone(*this), second(*this, phone.device), thief(*this);
  phone.Login();
  struct {
    const char* product;
    BookedPurchase brings;
  } cases[] = {
      {"varnel.coins.1", {.coins = 1000}},
      {"varnel.coins.4", {.coins = 33'000}},  // with a tenth more
      {"varnel.gems.2", {.gems = 110}},
      {"varnel.energy.3", {.energies = 30}},  // however much there is already
      {"varnel.noads", {.noAds = 1}},
  };
  for (auto& [product, brings] : cases) {
    SCOPED_TRACE(product);
    // Taken anew for each product, as the balances add up from round to round.
    auto before = phone.Profile();
    std::string token = phone.Pay(product);
    // Three bookings of one token all answer alike, but 1000 coins paid for raise the balance by
    // 1000, not by 3000.
    for (Buyer* buyer : {&phone, &phone, &second}) {  // the answer got lost, the game was killed
      if (buyer == &second) second.Login();
      auto booked = buyer->Book(product, token);
      EXPECT_EQ(buyer->status, 200);
      EXPECT_EQ(std::tuple(booked.coins, booked.gems, booked.energies, booked.noAds),
                std::tuple(brings.coins, brings.gems, brings.energies, brings.noAds));
      EXPECT_EQ(booked.currency.coins, before.coins + brings.coins);
      auto now = buyer->Profile();
      EXPECT_EQ(std::tuple(now.coins, now.gems, now.energies),
                std::tuple(before.coins + brings.coins, before.gems + brings.gems,
                           before.energies + brings.energies));
    }
    // The second phone was the last to log in for this player, so the first does it again before
    // the next round.
    phone.Login();
    thief.Login();
    thief.Book(product, token);
    EXPECT_EQ(thief.status, 400) << "somebody else has paid";
    thief.Book("varnel.gems.6", token);
    EXPECT_EQ(thief.status, 400) << "and for something else";
  }
  EXPECT_EQ(phone.Profile().noAds, 1);
  // The token is properly made here; it is the product that the server doesn't know.
  phone.Book("varnel.unknown", phone.Pay("varnel.unknown"));
  EXPECT_EQ(phone.status, 400);
}

TEST_F(Purchases, AnOfferBringsAllThatItsCardShowsAndIsGone) {
  Buyer phone(*this);
  phone.Login();
  ASSERT_TRUE(Order("store-offer"));
  EXPECT_EQ(phone.Profile().offerPack, 1);
  auto booked = phone.Book("varnel.offer.1", phone.Pay("varnel.offer.1"));
  EXPECT_EQ(std::tuple(booked.coins, booked.gems, booked.noAds), std::tuple(5000, 50, 1));
  EXPECT_EQ(phone.Profile().offerPack, 0);
  EXPECT_EQ(phone.Profile().noAds, 1);
  // The first offer has already brought noAds, so this one brings only the rest, though it can be
  // booked without being on show.
  EXPECT_EQ(phone.Book("varnel.offer.2", phone.Pay("varnel.offer.2")).noAds, 0) << "its card shows none now";
}

TEST_F(Purchases, WhoeverPlaysHasAnotherOfferEachWeekAndNowAndThenATreasure) {
  Buyer phone(*this);
  phone.Login();
  auto hasTreasure = [&] {
    phone.Ask("GET", NetworkConstant::treasureEvent);
    return phone.status == 200;
  };
  EXPECT_EQ(phone.Profile().offerPack, 0);
  EXPECT_FALSE(hasTreasure()) << "newcomers have enough to learn";
  auto account = *server->players.Find(phone.Profile()._userId);
  // The same account that had neither offer nor treasure gets both with 20 matches, on the same
  // day.
  account.profile.totalMatches = 20;
  server->players.Save(account);
  // Three offers take turns by the week, so day 21 has the first again. Each is there two days
  // after it began and gone after three, while the treasure returns only on day 28.
  constexpr struct {
    int day, offer;
    bool hasTreasure;
  } kDays[] = {{0, 1, true},   {3, 0, false},  {7, 2, false}, {9, 2, false},
               {14, 3, false}, {21, 1, false}, {28, 2, true}};
  int today = 0;
  for (auto& [day, offer, hasOne] : kDays) {
    SCOPED_TRACE(day);
    // Days count from the start, so the clock moves by the difference: from day 3 to day 7 it is 4
    // days.
    loop.SetUtc(loop.UtcMilliseconds() + (day - std::exchange(today, day)) * Milliseconds::kDay);
    EXPECT_EQ(phone.Profile().offerPack, offer);
    EXPECT_EQ(hasTreasure(), hasOne);
  }
  phone.Book("varnel.offer.2", phone.Pay("varnel.offer.2"));
  EXPECT_EQ(phone.Profile().offerPack, 0) << "until the next week";
}

// Both have begun while the server's clock was ahead.
TEST_F(Purchases, AnOfferAndATreasureEndInTimeAlsoOnceAWrongClockIsRight) {
  Buyer phone(*this);
  phone.Login();
  auto account = *server->players.Find(phone.Profile()._userId);
  account.profile.totalMatches = 20;
  server->players.Save(account);
  int64_t then = loop.UtcMilliseconds();
  // Days count from the right time, and the first row is the wrong clock, 30 days ahead. Back on
  // day 0 both go on; on day 4 they are over, although by their noted start they would not even
  // have begun. Day 8 has the next offer as usual.
  constexpr struct {
    int day, offer, treasure;  // the latter as a status
  } kDays[] = {{30, 1, 200}, {0, 1, 200}, {4, 0, 400}, {8, 2, 400}};
  for (auto& [day, offer, treasure] : kDays) {
    SCOPED_TRACE(day);
    loop.SetUtc(then + day * Milliseconds::kDay);
    EXPECT_EQ(phone.Profile().offerPack, offer);
    phone.Ask("GET", NetworkConstant::treasureEvent);
    EXPECT_EQ(phone.status, treasure);
  }
  loop.SetUtc(then + 31 * Milliseconds::kDay);
  auto told = FromJson<TreasureData>(phone.Ask("GET", NetworkConstant::treasureEvent));
  EXPECT_EQ(told.CS.CST, 1) << "no second one, in case the clock was behind meanwhile";
}

struct Treasures : Purchases {};

TEST_F(Treasures, EachGiftOfAnEventIsPaidOnce) {
  Buyer phone(*this);
  phone.Login();
  phone.Ask("GET", NetworkConstant::treasureEvent);
  EXPECT_EQ(phone.status, 400);
  ASSERT_TRUE(Order("treasure"));
  auto told = FromJson<TreasureData>(phone.Ask("GET", NetworkConstant::treasureEvent));
  EXPECT_EQ(told.EET, 72 * Milliseconds::kHour);
  EXPECT_EQ(told.AS.size(), 6u);
  int gifts = 0;
  for (; !told.AS.empty(); ++gifts) {
    EXPECT_FALSE(told.AS[0].L);
    EXPECT_TRUE(told.AS.size() < 2 || told.AS[1].L);
    TreasureValue gift = told.AS[0].V;
    auto before = phone.Profile();
    // Kept as text, because the claims below overwrite what was told.
    std::string next = told.AS.size() > 1 ? ToJson(told.AS[1].V) : "";
    // Both claims carry the same request number, so the second counts as the first one repeated:
    // it gets the same answer and pays nothing more.
    phone.number = RandomId(8);
    for (int times = 0; times < 2; ++times) told = FromJson<TreasureData>(phone.Claim(gifts + 1));
    // Without the number the same claim is a new request, and is refused because that gift is
    // taken.
    phone.number.clear();
    phone.Claim(gifts + 1);
    EXPECT_EQ(phone.status, told.AS.empty() ? 400 : 409) << "another phone sees it still";
    // Three claims were made by now, yet only one gift may have been added.
    auto now = phone.Profile();
    EXPECT_EQ(std::tuple(now.coins, now.gems, now.energies),
              std::tuple(before.coins + gift.C, before.gems + gift.G, before.energies + gift.E));
    if (!told.AS.empty()) {
      EXPECT_EQ(ToJson(told.AS[0].V), next);
    }
  }
  // Six were told at first, so the list was filled up on the way.
  EXPECT_EQ(gifts, 12);
  EXPECT_EQ(told.EET, 0) << "with the last gift the event is over";
  phone.Claim(1);
  EXPECT_EQ(phone.status, 400);
  // A finished event doesn't stand in the way of a new one, whose gifts count from 1 again.
  ASSERT_TRUE(Order("treasure"));
  phone.Ask("GET", NetworkConstant::treasureEvent);
  EXPECT_EQ(phone.status, 200);
  loop.SetUtc(loop.UtcMilliseconds() + 72 * Milliseconds::kHour);
  phone.Claim(1);
  EXPECT_EQ(phone.status, 400) << "it is too late";
}

}  // namespace
