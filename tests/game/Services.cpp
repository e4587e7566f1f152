/*
 * Runs the application in a Driver and checks what its services do for the features:
 * configuration, player pictures, waiting rewards and the store offer. Code that touches the
 * game's objects goes through In, while Until and Play let time pass between such steps. Web
 * answers HTTP requests on the loop of a Driver, so game and server move on together, and its
 * counter shows whether something was fetched or taken from what was kept.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "app/ConfigLoader.h"
#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "app/PlayerPictures.h"
#include "app/ScreenFlow.h"
#include "base/Files.h"
#include "base/HttpServer.h"
#include "city/StarMilestones.h"
#include "engine/ui/Image.h"
#include "net/PlayerProfile.h"
#include "phone/SignInService.h"
#include "rewards/Goals.h"
#include "rewards/RewardVideos.h"
#include "start/AppManager.h"
#include "store/StoreOffer.h"
#include "tests/driver/Driver.h"

// What the application does for its features.
namespace {

AppManager& App() {
  return *AppManager::Instance();
}

// Somewhere on the web.
struct Web {
  // Port 0 lets the system pick a free port, which Address reads back. The handler holds this, so
  // a Web must stay where it was built while it serves.
  explicit Web(Loop& loop) : server(loop) {
    server.Listen("127.0.0.1", 0);
    server.onRequest = [this](const HttpServer::Request& request, HttpServer::Respond respond) {
      ++asked;
      respond({.body = answer(request)});
    };
  }
  std::string Address() const { return "http://127.0.0.1:" + std::to_string(server.Port()); }
  HttpServer server;
  // Has to be set before the first request, since calling an empty std::function throws.
  std::function<std::string(const HttpServer::Request&)> answer;
  int asked = 0;
};

TEST(Configuration, AServersSectionsReplaceOursAndStayForTheNextStart) {
  Driver host;
  Web web(host.TheLoop());
  auto servers = FromJson<ServerList>(*Files::Read(host.ServersFile()));
  auto secrets = FromJson<SharedSecrets>(*Files::Read(std::string(ASSETS) + "/config/secrets.json"));
  servers.configServer = web.Address();
  std::string data = host.Data() + "/phone", file = host.Data() + "/others.json";
  Files::Save(file, servers);
  // Each answer raises this first, so the first download carries 77 and the second 78, both under
  // the version "new". Finding 77 after two downloads shows that the second was dropped for its
  // unchanged version.
  int energy = 76;
  web.answer = [&](const HttpServer::Request& request) {
    EXPECT_EQ(request.path, "/api/v2/json/get/LB/1.0/2");
    std::string document = R"({"conf_ver":"new","start":{"maxenergy":)" + std::to_string(++energy) + "}}";
    return EncryptionDecryptionManager(secrets.keys, secrets.ivs).EncryptWithoutIndex(document);
  };
  {
    // Shares the host's loop, on which Web listens. The block ends this Driver before the next one
    // opens the same data folder.
    Driver phone({.data = data, .servers = file, .loop = &host.TheLoop()});
    EXPECT_TRUE(phone.Until([] { return ConfigLoader::Instance()->IsDownloaded; }));
    phone.In([] { ConfigLoader::Instance()->startLoadConfigFile(); });
    EXPECT_TRUE(phone.Until([] { return ConfigLoader::Instance()->IsDownloaded; }));
    // Without this count, 77 could also mean that the second download never took place.
    EXPECT_EQ(web.asked, 2);
    phone.In([] {
      EXPECT_EQ(TheConfig().start.maxenergy, 77) << "the same version again changes nothing";
      EXPECT_EQ(TheConfig().start.gold, 0) << "a section comes whole";
      EXPECT_EQ(TheConfig().dailyreward.Reward.size(), 7u) << "what it leaves out stays";
    });
  }
  // With no server to ask, 77 can come only from what the first run left in the data folder.
  Driver offline({.data = data, .server = false});
  offline.Until([] { return App().isAppLoaded; });
  offline.In([] { EXPECT_EQ(TheConfig().start.maxenergy, 77); });
}

TEST(Configuration, IsAskedForUntilItComesSinceTheCityWaitsForIt) {
  Driver game;
  game.Until([] { return App().isAppLoaded; });
  game.StopServer();
  game.In([] {
    ConfigLoader::Instance()->isServerConfigFetched = false;
    ConfigLoader::Instance()->LoadOnlineConfig();
  });
  // Gives the request time to fail. The test doesn't ask again after the server is back, so the
  // flag can be set only if the loader keeps trying by itself.
  game.Play(1);
  game.StartServer();
  EXPECT_TRUE(game.Until([] { return ConfigLoader::Instance()->isServerConfigFetched; }));
}

TEST(PlayerPictures, AreFoundByWhatARecordSays) {
  Driver game({.open = "Night"});
  game.In([] {
    Image& image = SceneObject::Make(Of<Stage>().Scene(), "image")->Add<Image>();
    // Small numbers are padded to two digits, so "7" gives people/07. An empty, negative or
    // unknown number falls back to people/00. Twenty fives exceed 64 bits, so a long reference
    // must not be forced into an integer.
    const std::pair<std::string, std::string> cases[] = {
        {"", "people/00"},
        {"7", "people/07"},
        {"-1", "people/00"},
        {"999", "people/00"},
        {"100200300402", "people/08"},  // at Facebook
        {std::string(20, '5'), "people/08"},
        {SignInService().AccountOf(SignInService::People()[2], "google").picture, "people/13"},
    };
    for (auto& [reference, art] : cases) {
      GetProfileImageByPImg(reference, image);
      EXPECT_EQ(image.Art(), art) << reference;
    }
  });
}

TEST(Rewards, ThatWaitAreFoundByTheirCurrency) {
  Driver game({.open = "Night"});
  game.In([] {
    using enum GACHA::CurrencyType;
    using Missing = InsufficientCurrencyType;
    auto& rewards = OfPlayer<RewardVideos>();
    auto& videos = rewards.Free_Rewards.data.videoReward;
    videos.freeReward = {false, 0, {int(COIN), 100}, 5000};
    // Bricks are collected, gems come next and energy waits behind them. AnyAdsRewrdAvailable
    // accepts any video still to be collected, the popup check just the next one, so energy passes
    // the first and fails the second.
    videos.watchReward = {
        {0, true, {int(BRICKS), 1}}, {1, false, {int(GEMS), 5}}, {2, false, {int(ENERGY), 1}}};
    EXPECT_FALSE(rewards.AnyAdsRewrdAvailable(COIN)) << "not yet";
    EXPECT_FALSE(rewards.AnyAdsRewrdAvailable(BRICKS)) << "collected";
    EXPECT_TRUE(rewards.AnyAdsRewrdAvailable(ENERGY));
    EXPECT_TRUE(rewards.CheckRewardAdsForInsufficientCurrencyPopup(Missing::Gems));
    EXPECT_FALSE(rewards.CheckRewardAdsForInsufficientCurrencyPopup(Missing::Energy)) << "not the next video";
    videos.freeReward.remainTime = 0;
    EXPECT_TRUE(rewards.CheckRewardAdsForInsufficientCurrencyPopup(Missing::Coins));

    // With 20 stars the milestone at 10 is reached and the one at 30 is not. Of the reached one,
    // gems are already collected and energy is left.
    ThePlayer().stars = 20;
    auto& stars = OfPlayer<StarMilestones>();
    stars.StarMilestone.data = {{10, {{"", "gems", 5, true}, {"", "energy", 2, false}}},
                                {30, {{"", "coins", 1, false}}}};
    EXPECT_TRUE(stars.StarMilestoneRewrdAvailable("energy"));
    EXPECT_FALSE(stars.StarMilestoneRewrdAvailable("gems"));
    EXPECT_FALSE(stars.StarMilestoneRewrdAvailable("coins")) << "not reached";

    Goal goal;
    goal.target = goal.targetAchieved = 3;
    goal.rewards = {int(DailyGoalRewardType::Gems), 5};
    auto& goals = OfPlayer<Goals>();
    goals.GoalsData.data.dailyGoals.goals = {goal};
    EXPECT_TRUE(goals.DailyGoalRewrdAvailable(DailyGoalRewardType::Gems));
    goals.GoalsData.data.dailyGoals.goals[0].targetAchieved = 2;
    EXPECT_FALSE(goals.DailyGoalRewrdAvailable(DailyGoalRewardType::Gems));
  });
}

TEST(StoreOffer, ItsPictureIsFetchedOnceAndKept) {
  Driver game;
  Web web(game.TheLoop());
  game.Until([] { return App().isAppLoaded; });
  web.answer = [](auto&) { return Texture(4, 2).ToPng(); };
  // Clears the sprite first, so that Until can't succeed with the picture of an earlier fetch.
  // Entry 1 gets the same address, which is how its bg comes to be the same sprite.
  auto fetch = [&](const std::string& path) {
    game.In([&] {
      Of<StoreOffer>().m_storePopupSprite = nullptr;
      Of<StoreOffer>().m_stroePopupURL = web.Address() + path;
      Of<StoreOffer>().storePopupSpriteData.at(1).imageURL = Of<StoreOffer>().m_stroePopupURL;
      Of<StoreOffer>().GetInventoryIcons();
    });
    return game.Until([] { return bool(Of<StoreOffer>().m_storePopupSprite); });
  };
  EXPECT_TRUE(fetch("/offers/first.png"));
  game.In([] {
    EXPECT_EQ(Of<StoreOffer>().m_storePopupSprite->size, Vec2(4, 2));
    EXPECT_EQ(Of<StoreOffer>().storePopupSpriteData.at(1).bg, Of<StoreOffer>().m_storePopupSprite);
  });
  EXPECT_TRUE(Files::Has(game.Data() + "/offericon/first.png"));
  EXPECT_TRUE(fetch("/offers/first.png"));
  EXPECT_EQ(web.asked, 1);
  // The last part of this address would name the parent folder. The picture must still appear,
  // while the folder keeps first.png as its one file.
  EXPECT_TRUE(fetch("/offers/.."));
  EXPECT_EQ(Files::List(game.Data() + "/offericon").size(), 1u) << "no name leads out of the folder";
}

TEST(StoreOffer, IsDueAfterEnoughMatchesOnceInARun) {
  Driver game({.server = false});
  game.Until([] { return App().isAppLoaded; });
  game.In([] {
    // Read from the configuration, so the test follows a changed threshold: one match fewer shows
    // nothing, the exact number does.
    int games = TheConfig().newPopupOrder.GetPopupByEnum(POPUPORDER::StoreOfferPopup)->storePopupInfo->games;
    Of<StoreOffer>().SetOnlineGames(games - 1);
    EXPECT_FALSE(Of<StoreOffer>().showStoreOfferPopup);
    Of<StoreOffer>().SetOnlineGames(games);
    EXPECT_TRUE(Of<StoreOffer>().showStoreOfferPopup);
  });
}

}  // namespace
