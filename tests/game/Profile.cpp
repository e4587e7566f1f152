/*
 * Checks how a profile is put together from the device's own values, the server's reply and saved
 * preferences, and how a country is found from a web lookup, the system language or a table. Each
 * test starts its own Driver and reaches into the game through In, while Play gives requests time
 * to be answered. Two of the country tests also look at the account the server has stored.
 */
#include <gtest/gtest.h>

#include "account/LoginManager.h"
#include "account/PlayerSession.h"
#include "app/ConfigLoader.h"
#include "app/OfPlayer.h"
#include "net/PlayerProfile.h"
#include "social/Countries.h"
#include "tests/driver/NewPlayer.h"

namespace {

TEST(Profile, WhatTheDeviceKnowsWinsOverTheServerAndSurvivesARestart) {
  Driver first;
  first.Play(0.1);
  first.In([] {
    auto& profile = ThePlayer();
    profile.LoginType = ELoginType::FACEBOOK;
    profile.Name = "Amira";
    profile.FacebookID = "111";
    // With this flag set, the streak of 5 in the reply is dropped and 0 stays.
    profile.resetWinStreak = true;
    PlayerProfileData reply;
    reply._userId = "u7";
    reply._fbId = "222";
    reply.coins = 900;
    reply.winStreak = 5;
    reply.pImg = std::string(15, '9');
    reply.fbToken = "secret";
    profile.SetPlayerProfileData(reply);
    EXPECT_EQ(profile.FacebookID.Get(), "111");
    EXPECT_EQ(profile.winStreak, 0);
    EXPECT_EQ(profile.PhotoId(), 1002);
    // The first game still runs when the second opens the same data, so it writes its preferences
    // here.
    Of<Device>().SavePreferences();
  });

  Driver second({.data = first.Data()});
  second.Play(0.1);
  second.In([] {
    PlayerProfile profile;
    EXPECT_EQ(profile.coins, 0);
    profile.LoadConfig();
    EXPECT_EQ(profile.UserId(), "u7");
    EXPECT_EQ(profile.coins, 900);
    EXPECT_EQ(profile.Name.Get(), "Amira");
    EXPECT_EQ(profile.fbToken, "") << "no secret lies in the clear";
  });
}

TEST(Profile, TheDevicesCountryIsAskedForOnceAndTold) {
  Driver game;
  std::string player = NewPlayer(game);
  int asked = 0;
  // Declared after the game and the counter, so it is destroyed before the loop it runs on and the
  // number its handler changes.
  HttpServer world(game.TheLoop());
  world.onRequest = [&](auto&, auto respond) {
    ++asked;
    respond({200, R"({"ip": "127.0.0.1", "countryCode": "DE"})", "application/json", {}});
  };
  ASSERT_TRUE(world.Listen("127.0.0.1", 0));
  game.In([&] {
    ConfigLoader::Instance()->gameConfig.start.ipCountryUrl =
        "http://127.0.0.1:" + std::to_string(world.Port()) + "/?key=k";
  });
  // The second round must manage without a new request: the country is still DE, but asked stays
  // at 1.
  for (int login = 0; login < 2; ++login) {
    game.In([] { LoginManager::Instance()->GetIpCountryData(); });
    game.Play(1);
    EXPECT_EQ(game.In([] { return OfPlayer<PlayerSession>().PlayerOriginContry; }), "DE");
    EXPECT_EQ(game.Server().players.Find(player)->profile.country, "DE");
  }
  EXPECT_EQ(asked, 1);
}

TEST(Profile, WhoeverHasSetUpTheirMachineHasACountry) {
  Driver game({.language = "de_AT.UTF-8"});
  std::string player = NewPlayer(game);
  EXPECT_TRUE(game.Until([&] { return game.Server().players.Find(player)->profile.country == "AT"; }));
  // The region is what follows the underscore, without encoding or modifier; 419 is no two-letter
  // code and gives nothing.
  const std::pair<const char*, const char*> languages[] = {
      {"pt_BR", "BR"}, {"ca_ES@valencia", "ES"}, {"C.UTF-8", ""}, {"en", ""}, {"es_419.UTF-8", ""}, {"", ""}};
  for (auto [language, country] : languages) EXPECT_EQ(CountryOf(language), country) << language;
}

TEST(Profile, ACountryIsFoundByItsPlaceItsNameAndItsCode) {
  Driver game;
  game.Play(0.1);
  game.In([] {
    auto& countries = Of<Countries>();
    // Place 0 means unknown: then the name decides, and an empty name gives "null". An unknown
    // name or a place beyond the table gives an empty string.
    int place = countries.GetCountryIndex("DE");
    EXPECT_GT(place, 0);
    EXPECT_EQ(countries.GetCountryCode(place, ""), "DE");
    EXPECT_EQ(countries.GetCountryCode(0, "Germany"), "DE");
    EXPECT_EQ(countries.GetCountryIndex("null"), 0);
    EXPECT_EQ(countries.GetCountryIndex("??"), 0);
    EXPECT_EQ(countries.GetCountryCode(0, ""), "null");
    EXPECT_EQ(countries.GetCountryCode(0, "Atlantis"), "");
    EXPECT_EQ(countries.GetCountryCode(9999, ""), "");
  });
}

}  // namespace
