#include <gtest/gtest.h>

#include "app/AppManager.h"
#include "app/ScreenFlow.h"
#include "net/LoginManager.h"
#include "net/PlayerProfile.h"
#include "tests/driver/Driver.h"

namespace {

TEST(CityRequests, ARefusedRaidCostsNoEnergyHoweverOftenItIsTapped) {
  Driver game;
  game.Until([] { return bool(ScreenFlow::Instance()->GetLastPopup()); });
  game.Tap("confirmBtn");
  game.Until([&] { return game.Shows("MainMenuScreen"); });
  game.Play(5);
  auto energy = [&] { return game.In([] { return AppManager::Instance()->playerProfile->energies; }); };
  for (int had : {1, 2, 9}) {
    game.In([&] {
      AppManager::Instance()->playerProfile->SetEnergy(had);
      LoginManager::Instance()->RaidNow();
      LoginManager::Instance()->RaidNow();
    });
    EXPECT_EQ(energy(), had == 1 ? 1 : had - 1);
    game.Play(1);
    EXPECT_EQ(energy(), had);
  }
}

TEST(CityRequests, AClaimSaysWhetherItWasGranted) {
  Driver game;
  game.Until([] { return bool(ScreenFlow::Instance()->GetLastPopup()); });
  game.Tap("confirmBtn");
  game.Until([&] { return game.Shows("MainMenuScreen"); });
  std::optional<bool> granted;
  game.In([&] {
    LoginManager::Instance()->ClaimStarMilestoneData(1, 0, false, {}, [&](bool well) { granted = well; });
  });
  game.Play(1);
  EXPECT_EQ(granted, false) << "the player's city has no stars yet";
}

}  // namespace
