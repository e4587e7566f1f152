/*
 * Checks that balances change once and as a whole, that rewards are set by the server whatever the
 * request says, and that odd input, a taken port, a killed server or a damaged store doesn't stop
 * play. Most tests speak to the server as a phone does, and the one about bookings uses the player
 * store directly. Tests that touch the port or the files take the server down with reset and bring
 * it up again with Start, in that order, as the port and the files belong to it while it runs.
 */
#include <random>

#include "account/UpdateReward.h"
#include "base/Log.h"
#include "rewards/SpinRecords.h"
#include "tests/server/Phone.h"
#include "tutorial/FTUEReward.h"

namespace {

struct Trust : ServerTest {};

TEST_F(Trust, BalancesChangeWhollyOrNotAtAll) {
  auto& players = server->players;
  PlayerAccount player = players.Create("Ann");
  EXPECT_TRUE(players.Book(player, {.coins = 100, .gems = 5}, "gift"));
  // The 50 coins could be paid, but 6 gems are more than the 5 there are, so neither is taken.
  EXPECT_FALSE(players.Book(player, {.coins = -50, .gems = -6}, "price"));
  // The fourth argument marks a booking as one that may happen once. The same reason with the same
  // mark is refused the second time, so the gems end at 5 + 1 = 6.
  EXPECT_TRUE(players.Book(player, {.gems = 1}, "gift", "first"));
  EXPECT_FALSE(players.Book(player, {.gems = 1}, "gift", "first"));
  // The booking itself succeeds, but the exception that leaves the transaction undoes it, and the
  // 100 coins are still there afterwards.
  EXPECT_THROW(server->InTransaction([&] {
    players.Book(player, {.coins = -100}, "seat");
    throw Refusal("no seat");
  }),
               Refusal);
  // Read afresh, because the stored account counts here and not the copy that was handed to Book.
  PlayerAccount stored = *players.Find(player.id);
  EXPECT_EQ(stored.profile.coins, 100);
  EXPECT_EQ(stored.profile.gems, 6);
  // The ledger must add up to the balance, so refused and undone bookings may leave no entry in
  // it.
  EXPECT_EQ(server->database.Ask("SELECT sum(coins), sum(gems) FROM ledger")[0][1].Int(), 6);
}

TEST_F(Trust, RewardsAreTheServersAndComeOnce) {
  Phone phone(*this);
  phone.Login();
  int64_t gems = phone.Profile().gems;
  // The request names a million, and the server gives its own five gems and then nothing more. The
  // tutorial's reward below follows the same rule with 14 bricks.
  Json greedy = ToTree(CUpdateGems{{1000000, 1000000, 0, 0}});
  EXPECT_EQ(phone.Ask("POST", NetworkConstant::claim_app_update_rewards, greedy)["reward"]["gems"].Int(), 5);
  EXPECT_EQ(phone.Ask("POST", NetworkConstant::claim_app_update_rewards, greedy)["reward"]["gems"].Int(), 0);
  EXPECT_EQ(phone.Profile().gems, gems + 5);

  Json tutorial = ToTree(CFtueData{"3", "true", 1000000, "bricks"});
  EXPECT_EQ(phone.Ask("POST", NetworkConstant::updateFtueFlag, tutorial)["rewardBricks"].Int(), 14);
  EXPECT_EQ(phone.Ask("POST", NetworkConstant::updateFtueFlag, tutorial)["rewardBricks"].Int(), 0);
  EXPECT_EQ(phone.Profile().ftueLevel, 3);
}

TEST_F(Trust, AnotherProgramOnTheServersPortIsNoObstacle) {
  // This phone exists only to learn the address. The port follows the last colon; the first one
  // belongs to the scheme.
  std::string address = Phone(*this).Server().m_ApiBaseURL;
  // The port has to be given up before the other program can take it.
  server.reset();
  HttpServer other(loop);
  ASSERT_TRUE(other.Listen("127.0.0.1", std::stoi(address.substr(address.rfind(':') + 1))));
  // An error in the log fails the test, so the server has to find another port without treating
  // this as a fault.
  Log::Listener faults([](Log::Level level, const std::string& line) {
    if (level == Log::Level::Error) ADD_FAILURE() << line;
  });
  Start();
  // Made after Start, so that it learns the address the server has now.
  Phone phone(*this);
  phone.Login();
  EXPECT_EQ(phone.status, 200);
}

TEST_F(Trust, WhatIsAskedOnceMoreIsDoneOnceAndAnsweredAlike) {
  Phone phone(*this);
  phone.Login();
  // The number marks a request. With the same number it counts as the same request sent again,
  // with a new one as a new request.
  auto spin = [&](const char* number) {
    phone.number = number;
    return phone.Ask("POST", NetworkConstant::spinWheel, Json::MakeObject({{"spinType", 1}})).Dump();
  };
  std::string answer = spin("first");
  ASSERT_EQ(phone.status, 200);
  auto won = phone.Profile();
  // Another request comes in between, so it isn't enough for the server to remember the last
  // answer alone.
  phone.number = "between";
  phone.Ask("POST", NetworkConstant::updateProfile, ToTree(CPlayerProfileData()));
  EXPECT_EQ(spin("first"), answer);
  EXPECT_TRUE(Same(phone.Profile(), won));
  spin("second");
  EXPECT_EQ(phone.status, 400) << "there is one free turn";
  Phone other(*this);
  other.Login();
  other.number = "first";
  other.Ask("POST", NetworkConstant::spinWheel, Json::MakeObject({{"spinType", 2}}));
  EXPECT_EQ(other.status, 200) << "a number counts for its own player only";
}

TEST_F(Trust, EachVideoTurnsTheWheelOnceWhateverOtherPhonesDo) {
  Phone phone(*this);
  phone.Login();
  auto turn = [&](const char* video) {
    auto spin = CSpinWheelData{int(TypeOfSpins::RV), video};
    return FromJson<SpinData>(phone.Ask("POST", NetworkConstant::spinWheel, ToTree(spin)));
  };
  // Stands for an answer that got lost on the way. The request is repeated further down under the
  // video's name, after another video has been used.
  auto lost = turn("one");
  EXPECT_EQ(turn("two").swCapAds, lost.swCapAds - 1);
  auto before = phone.Profile();
  auto again = turn("one");
  EXPECT_EQ(again.index, lost.index);
  // The prize is the old one, but the turns left are those of now: two videos have been used, one
  // fewer is left than after the first, and the repetition takes none.
  EXPECT_EQ(again.swCapAds, lost.swCapAds - 1);
  EXPECT_TRUE(Same(phone.Profile(), before));
}

TEST_F(Trust, LettersTakeLittleRoom) {
  Phone phone(*this);
  phone.Login();
  for (int i = 0; i < 15; ++i)
    phone.Ask("POST", NetworkConstant::submitfeedback, Json::MakeObject({{"a", std::string(100'000, 'x')}}));
  EXPECT_EQ(phone.status, 200);
  // Of 15 letters with 100,000 characters each, ten are kept, cut to 4,000. The phone is still
  // answered with 200 when its letter isn't kept.
  auto kept = server->database.Ask("SELECT count(*), max(length(text)) FROM letters")[0];
  EXPECT_EQ(kept[0].Int(), 10);
  EXPECT_EQ(kept[1].Int(), 4000);
}

TEST_F(Trust, HostileRequestsHarmNobody) {
  // The requests below would fill the log with complaints. The level holds for the whole program,
  // so it is set back at the end.
  Log::SetLevel(Log::Level::None);
  Phone phone(*this), stranger(*this);
  phone.Login();
  phone.Connect();
  PlayerProfileData before = phone.Profile();
  std::string base = phone.Server().GetBaseURL();

  struct Case {
    HttpRequest request;
    int status;
  } cases[] = {
      {{"GET", base + "/user/profile"}, 401},
      {{"GET", base + "/user/profile", {{"Authorization", "' OR 1=1 --"}}}, 401},
      {{"GET", base + "/user/unknown"}, 404},
      {{"GET", base + "/../../players.db"}, 404},
      {{"GET", phone.servers.configServer + "/players.db"}, 404},
      {{"POST", base + "/admin/delete_user"}, 404},
      {{"POST", base + "/user/login", {}, "{\"data\":\"12not a cipher\"}"}, 400},
      {{"POST", base + "/user/login", {}, "not JSON"}, 400},
      {{"POST", base + "/user/login", {}, "{}"}, 400},
      {{"POST", base + "/user/login", {}, phone.cipher.Envelope("[1,[2,{}]]").Dump()}, 400},
  };
  // The stranger hasn't logged in yet, so nothing here is asked in the name of a player.
  for (auto& [request, status] : cases) EXPECT_EQ(stranger.Send(request).status, status) << request.url;
  // The body has 3 << 20 = 3,145,728 characters. The test leaves open how it is refused and asks
  // only that it isn't accepted.
  EXPECT_NE(stranger.Send({"POST", base + "/user/login", {}, std::string(3 << 20, 'x')}).status, 200);

  // Whoever it is, the body can't say so; and texts stay texts.
  Json update =
      Json::MakeObject({{"_userId", before._userId}, {"coins", 999999999}, {"country", "XXX'; DROP"}});
  // The quotes and the SQL words have to come back unchanged as part of the name. The sign that
  // reverses the direction of writing and the line break are dropped.
  update.Set("name", "x'; DROP TABLE players; --\u202E\n");
  update.Set("pImg", "https://elsewhere.example/who-looks-at-me.png");
  stranger.Login();
  stranger.Ask("POST", NetworkConstant::updateProfile, update);
  // The request named 999,999,999 coins and the other player's id. The coins are ignored here, and
  // the comparison at the end shows that the other player is untouched.
  EXPECT_EQ(stranger.Profile().coins, 0);
  EXPECT_EQ(stranger.Profile().country, "null");
  EXPECT_LE(stranger.Profile().pImg.size(), 2u) << "an avatar";
  Json seen = phone.Emit(ESocketCallType::GetUserProfile,
                         Json::MakeObject({{"_userId", stranger.Profile()._userId}}));
  EXPECT_EQ(seen["name"].Text(), "x'; DROP TABLE players; --");

  phone.Told();
  // The fixed seed gives the same noise in every run, so a failure can be repeated.
  std::mt19937 random(5);
  for (int i = 0; i < 300; ++i) {
    std::string noise(random() % 40, ' ');
    // Yields the printable characters from 32 to 126.
    for (char& c : noise) c = char(random() % 95 + 32);
    Json argument =
        i % 3 ? Json::MakeObject({{"data", i % 2 ? noise : phone.cipher.EncryptStr(noise)}}) : Json(noise);
    // The argument takes three shapes: a bare text when i is divisible by 3, otherwise an object
    // whose data is plain for odd i and encrypted for even i. The encrypted ones get past the
    // cipher and test what reads the contents.
    phone.socket->Emit(std::to_string(random() % 60), Json::MakeArray({argument}), [](const Json&) {});
  }
  Play(0.5);
  EXPECT_TRUE(phone.socket->IsConnected());
  EXPECT_TRUE(Same(phone.Profile(), before));
  stranger.token = "made up";
  stranger.Connect();
  EXPECT_EQ(stranger.Told(), "authentication_failed ");
  Log::SetLevel(Log::Level::Info);
}

// What lies on the disk at any moment is what a killed server finds.
TEST_F(Trust, WhatWasAnsweredSurvivesAKilledServer) {
  Phone phone(*this);
  phone.Login();
  PlayerProfileData before = phone.Profile();
  // The copy is made while the server still runs, so nothing that it writes on closing can help.
  // It takes the place of the real directory once the server is gone.
  std::string found = data + "-found";
  std::filesystem::copy(data.c_str(), found);
  server.reset();
  std::filesystem::remove_all(data.c_str());
  std::filesystem::rename(found, data.c_str());
  Start();
  // The phone goes on with its old token, so the login must have been on the disk as well.
  EXPECT_TRUE(Same(phone.Profile(), before));
}

TEST_F(Trust, ADamagedStoreIsPutAsideAndPlayGoesOn) {
  Log::SetLevel(Log::Level::None);
  server.reset();
  // The server is down, so the file can be replaced. These 5,000 letters are no database, and
  // Start has to cope with them.
  Files::Write(GameServer::DatabaseFile(data), std::string(5000, 'x'));
  Start();
  Phone phone(*this);
  phone.Login();
  EXPECT_EQ(phone.status, 200);
  EXPECT_GE(Files::List(data).size(), 3u) << "the damaged file is kept";
  Log::SetLevel(Log::Level::Info);
}

}  // namespace
