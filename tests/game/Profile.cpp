#include <gtest/gtest.h>

#include "app/AppManager.h"
#include "net/LoginManager.h"
#include "net/PlayerProfile.h"
#include "tests/driver/Driver.h"

namespace {

TEST(Profile, WhatTheDeviceKnowsWinsOverTheServerAndSurvivesARestart) {
  Driver first;
  first.Play(0.1);
  first.In([] {
    auto& profile = *AppManager::Instance()->playerProfile;
    profile.LoginType = ELoginType::FACEBOOK;
    profile.Name = "Amira";
    profile.FacebookID = "111";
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

TEST(Profile, ACountryIsFoundByItsPlaceItsNameAndItsCode) {
  Driver game;
  game.Play(0.1);
  game.In([] {
    auto login = LoginManager::Instance();
    int place = login->GetCountryIndex("DE");
    EXPECT_GT(place, 0);
    EXPECT_EQ(login->GetCountryCode(place, ""), "DE");
    EXPECT_EQ(login->GetCountryCode(0, "Germany"), "DE");
    EXPECT_EQ(login->GetCountryIndex("null"), 0);
    EXPECT_EQ(login->GetCountryIndex("??"), 0);
    EXPECT_EQ(login->GetCountryCode(0, ""), "null");
    EXPECT_EQ(login->GetCountryCode(0, "Atlantis"), "");
    EXPECT_EQ(login->GetCountryCode(9999, ""), "");
  });
}

}  // namespace
