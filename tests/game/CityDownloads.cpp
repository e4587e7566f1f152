/*
 * Runs the whole game against the driver's server and checks how cities and pictures get to the
 * device, what those who asked are told when they don't, and where the player ends up. Each test
 * starts with the first city downloaded; a later city, an unknown key or a stopped server then
 * makes the case. The controllers are reached inside functions given to the driver, and Play or
 * Until runs the game between a request and the look at its result.
 */
#include <gtest/gtest.h>

#include "app/OfPlayer.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "city/CityPlans.h"
#include "city/MapDownloadController.h"
#include "city/PlayersCity.h"
#include "tests/driver/NewPlayer.h"

namespace {

AddressableDownloadController& Downloads() {
  return *AddressableDownloadController::Instance();
}
MapDownloadController& Map() {
  return *MapDownloadController::Instance();
}

// A player whose first city has arrived.
class CityDownloads : public testing::Test {
 protected:
  CityDownloads() {
    NewPlayer(game);
    EXPECT_TRUE(game.Until([] { return Map().GetCombinedDownloadStatus() == DownloadStatus::Downloaded; }));
  }
  // Nothing of the second one is on the device.
  void GoToTheSecondCity() {
    game.In([] {
      auto& progress = *OfPlayer<PlayersCity>().mapUserData;
      progress.curCitySequence = 2;
      progress.curBusinessSequence = 4;
    });
  }
  // The askers share one handler and ask within one step, and each answer adds its status and a
  // space. A lost or doubled answer changes the text: two askers of a missing key must give
  // "Failed Failed ". The 30 seconds have to outlast the slowest answer, since the handler writes
  // into this method's own string.
  std::string Ended(const std::string& key, int asked) {
    std::string ended;
    game.In([&] {
      HandlerOf<const DownloadData&> note(
          &Downloads(), [&ended](auto& data) { ended += std::string(NameOf(data.downloadStatus)) + " "; });
      for (int i = 0; i < asked; ++i) Downloads().Download<StoredTemplate>(key, note);
    });
    game.Play(30);
    return ended;
  }
  Driver game;
};

TEST_F(CityDownloads, TheFirstCityComesWithTheLogin) {
  game.In([] {
    EXPECT_EQ(Map().GetDownloadPercentage(), 1);
    EXPECT_TRUE(Downloads().GetDownloadedAsset<StoredTemplate>(Map().CurCityKey()));
    auto art = Downloads().GetDownloadedAsset<UpgradeScriptableObject>(Map().CurBusinessUpgradeSOKey());
    ASSERT_TRUE(art);
    EXPECT_EQ(art->Images.size(), 5u);
    EXPECT_FALSE(Downloads().GetDownloadedAsset<StoredTemplate>("City_nowhere"));
  });
}

TEST_F(CityDownloads, EverybodyWhoAsksHearsHowItEndedAndMayAskAgain) {
  EXPECT_EQ(Ended("City_nowhere", 1), "Failed ");
  game.StopServer();
  GoToTheSecondCity();
  std::string key = game.In([] { return Map().CurCityKey(); });
  EXPECT_EQ(Ended(key, 2), "Failed Failed ");
  game.StartServer();
  EXPECT_EQ(Ended(key, 2), "Downloaded Downloaded ");
}

TEST_F(CityDownloads, APictureThatNobodySentComesOnceThereIsALine) {
  std::string key = "CityBuildImages/CityBuild_7.png";
  bool isHere = false;
  game.StopServer();
  // Asked for only once. The request has to survive its own failure, as nothing here asks again
  // when the server is back.
  game.In([&] { Downloads().Await<Art>(key, {&Downloads(), [&](auto&) { isHere = true; }}); });
  game.Play(40);
  EXPECT_EQ(game.In([&] { return Downloads().GetDownloadStatus(key); }), DownloadStatus::Failed);
  EXPECT_FALSE(isHere);
  game.StartServer();
  EXPECT_TRUE(game.Until([&] { return isHere; }));
}

TEST_F(CityDownloads, WhatIsAskedForBeforeTheCataloguesComesRightAfterThem) {
  game.In([] {
    // Without the reset the catalogues would count as loaded; now the picture is asked for while
    // they are still on their way.
    Downloads().downloadStatusForCatalogs = DownloadStatus::None;  // as at a start
    Downloads().DownloadCatalogs();
    Downloads().Download<Art>("CityBuildImages/CityBuild_7.png");
  });
  game.Play(1);
  EXPECT_TRUE(game.In([] { return Downloads().GetDownloadedAsset<Art>("CityBuildImages/CityBuild_7.png"); }));
}

TEST_F(CityDownloads, WithoutAConnectionThePlayerWaitsOrGoesBack) {
  game.StopServer();
  GoToTheSecondCity();
  game.In([] {
    OfPlayer<CityPlans>().option = Options::BankCollection;
    Map().LoadMapScene(SceneTransitionType::Cloud);
  });
  game.Tap("btnMenu");
  game.Play(5);
  EXPECT_FALSE(game.In([] { return OfPlayer<CityPlans>().option; }))
      << "the bank would open at a later visit";
  EXPECT_TRUE(game.In(
      [] { return IsIn(EScene::Menu) && !SceneTransition::Instance()->IsCloudAnimationIsRunning(); }));
  EXPECT_TRUE(game.Shows("MainMenuScreen"));
  EXPECT_TRUE(game.In([] { return SceneTransition::Instance()->IsSceneReady(); })) << "popups wait for it";

  // The second try waits for the retry button but never presses it: once the server is back, the
  // map has to open by itself.
  game.In([] { Map().LoadMapScene(SceneTransitionType::Cloud); });
  EXPECT_TRUE(game.Until([&] { return game.Shows("btnRetry"); }));
  game.StartServer();
  EXPECT_TRUE(game.Until([] { return IsIn(EScene::Map); }));
}

TEST_F(CityDownloads, ACityThatNobodyKnowsIsTold) {
  game.Play(5);  // until nothing of the login comes any more
  game.In([] {
    // The server is running here, so it is the unknown city that fails and not the connection.
    OfPlayer<PlayersCity>().mapUserData->curCitySequence = 99;
    OfPlayer<PlayersCity>().mapUserData->curBusinessSequence = 0;
    Map().LoadMapScene(SceneTransitionType::Cloud);
  });
  game.Tap("btnMenu");
  game.Play(3);
  EXPECT_TRUE(game.In([] { return IsIn(EScene::Menu); }));
}

}  // namespace
