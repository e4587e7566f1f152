#include <gtest/gtest.h>

#include <filesystem>

#include "app/AppManager.h"
#include "app/ConfigLoader.h"
#include "app/ScreenFlow.h"
#include "base/Files.h"
#include "base/HttpServer.h"
#include "engine/Device.h"
#include "engine/ui/Image.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/PlayerProfile.h"
#include "phone/SignInService.h"
#include "tests/driver/Driver.h"

// What the application does for its features.
namespace {

AppManager& App() {
  return *AppManager::Instance();
}

// Somewhere on the web.
struct Web {
  explicit Web(Loop& loop) : server(loop) {
    server.Listen("127.0.0.1", 0);
    server.onRequest = [this](const HttpServer::Request& request, HttpServer::Respond respond) {
      ++asked;
      respond({.body = answer(request)});
    };
  }
  std::string Address() const { return "http://127.0.0.1:" + std::to_string(server.Port()); }
  HttpServer server;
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
  int energy = 76;
  web.answer = [&](const HttpServer::Request& request) {
    EXPECT_EQ(request.path, "/api/v2/json/get/LB/1.0/2");
    std::string document = R"({"conf_ver":"new","start":{"maxenergy":)" + std::to_string(++energy) + "}}";
    return EncryptionDecryptionManager(secrets.keys, secrets.ivs).EncryptWithoutIndex(document);
  };
  {
    Driver phone({.data = data, .servers = file, .loop = &host.TheLoop()});
    EXPECT_TRUE(phone.Until([] { return ConfigLoader::Instance()->IsDownloaded; }));
    phone.In([] { ConfigLoader::Instance()->startLoadConfigFile(); });
    EXPECT_TRUE(phone.Until([] { return ConfigLoader::Instance()->IsDownloaded; }));
    EXPECT_EQ(web.asked, 2);
    phone.In([] {
      EXPECT_EQ(App().GameConfigRef().start.maxenergy, 77) << "the same version again changes nothing";
      EXPECT_EQ(App().GameConfigRef().start.gold, 0) << "a section comes whole";
      EXPECT_EQ(App().GameConfigRef().dailyreward.Reward.size(), 7u) << "what it leaves out stays";
    });
  }
  Driver offline({.data = data, .server = false});
  offline.Until([] { return App().isAppLoaded; });
  offline.In([] { EXPECT_EQ(App().GameConfigRef().start.maxenergy, 77); });
}

TEST(PlayerPictures, AreFoundByWhatARecordSays) {
  Driver game({.open = "Night"});
  game.In([] {
    Image& image = SceneObject::Make(Of<Stage>().Scene(), "image")->Add<Image>();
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
      App().GetProfileImageByPImg(reference, image);
      EXPECT_EQ(image.Art(), art) << reference;
    }
  });
}

TEST(Rewards, ThatWaitAreFoundByTheirCurrency) {
  Driver game({.open = "Night"});
  game.In([] {
    using enum GACHA::CurrencyType;
    using Missing = InsufficientCurrencyType;
    auto& videos = App().Free_Rewards.data.videoReward;
    videos.freeReward = {false, 0, {int(COIN), 100}, 5000};
    videos.watchReward = {
        {0, true, {int(BRICKS), 1}}, {1, false, {int(GEMS), 5}}, {2, false, {int(ENERGY), 1}}};
    EXPECT_FALSE(App().AnyAdsRewrdAvailable(COIN)) << "not yet";
    EXPECT_FALSE(App().AnyAdsRewrdAvailable(BRICKS)) << "collected";
    EXPECT_TRUE(App().AnyAdsRewrdAvailable(ENERGY));
    EXPECT_TRUE(App().CheckRewardAdsForInsufficientCurrencyPopup(Missing::Gems));
    EXPECT_FALSE(App().CheckRewardAdsForInsufficientCurrencyPopup(Missing::Energy)) << "not the next video";
    videos.freeReward.remainTime = 0;
    EXPECT_TRUE(App().CheckRewardAdsForInsufficientCurrencyPopup(Missing::Coins));

    App().playerProfile->stars = 20;
    App().StarMilestone.data = {{10, {{"", "gems", 5, true}, {"", "energy", 2, false}}},
                                {30, {{"", "coins", 1, false}}}};
    EXPECT_TRUE(App().StarMilestoneRewrdAvailable("energy"));
    EXPECT_FALSE(App().StarMilestoneRewrdAvailable("gems"));
    EXPECT_FALSE(App().StarMilestoneRewrdAvailable("coins")) << "not reached";

    Goal goal;
    goal.target = goal.targetAchieved = 3;
    goal.rewards = {int(DailyGoalRewardType::Gems), 5};
    App().GoalsData.data.dailyGoals.goals = {goal};
    EXPECT_TRUE(App().DailyGoalRewrdAvailable(DailyGoalRewardType::Gems));
    App().GoalsData.data.dailyGoals.goals[0].targetAchieved = 2;
    EXPECT_FALSE(App().DailyGoalRewrdAvailable(DailyGoalRewardType::Gems));
  });
}

TEST(StoreOffer, ItsPictureIsFetchedOnceAndKept) {
  Driver game;
  Web web(game.TheLoop());
  game.Until([] { return App().isAppLoaded; });
  web.answer = [](auto&) { return Texture(4, 2).ToPng(); };
  auto fetch = [&](const std::string& path) {
    game.In([&] {
      App().m_storePopupSprite = nullptr;
      App().m_stroePopupURL = web.Address() + path;
      App().storePopupSpriteData.at(1).imageURL = App().m_stroePopupURL;
      App().GetInventoryIcons();
    });
    return game.Until([] { return bool(App().m_storePopupSprite); });
  };
  EXPECT_TRUE(fetch("/offers/first.png"));
  game.In([] {
    EXPECT_EQ(App().m_storePopupSprite->size, Vec2(4, 2));
    EXPECT_EQ(App().storePopupSpriteData.at(1).bg, App().m_storePopupSprite);
  });
  EXPECT_TRUE(Files::Has(game.Data() + "/offericon/first.png"));
  EXPECT_TRUE(fetch("/offers/first.png"));
  EXPECT_EQ(web.asked, 1);
  EXPECT_TRUE(fetch("/offers/.."));
  EXPECT_EQ(Files::List(game.Data() + "/offericon").size(), 1u) << "no name leads out of the folder";
}

TEST(StoreOffer, IsDueAfterEnoughMatchesOnceInARun) {
  Driver game({.server = false});
  game.Until([] { return App().isAppLoaded; });
  game.In([] {
    int games = App()
                    .GameConfigRef()
                    .newPopupOrder.GetPopupByEnum(POPUPORDER::StoreOfferPopup)
                    ->storePopupInfo->games;
    App().SetOnlineGames(games - 1);
    EXPECT_FALSE(App().showStoreOfferPopup);
    App().SetOnlineGames(games);
    EXPECT_TRUE(App().showStoreOfferPopup);
  });
}

}  // namespace
