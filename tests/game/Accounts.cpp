#include <gtest/gtest.h>

#include <filesystem>

#include "app/AppManager.h"
#include "app/ScreenFlow.h"
#include "engine/Device.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/DeepLinkManager.h"
#include "net/InternetReachability.h"
#include "net/LoginManager.h"
#include "net/PlayerProfile.h"
#include "net/accounts/SocialSignIn.h"
#include "server/Operator.h"
#include "tests/driver/Driver.h"

namespace {

PlayerProfile& Profile() {
  return *AppManager::Instance()->playerProfile;
}

// A player who has chosen a language and seen the story.
std::string FreshPlayer(Driver& game) {
  game.Until([] { return bool(ScreenFlow::Instance()->GetLastPopup()); });
  game.Tap("confirmBtn");
  game.Until([&] { return game.Shows("MainMenuScreen") && Profile().UserId() != "Default"; });
  return game.In([] { return Profile().UserId(); });
}

TEST(Accounts, AGuestPlaysAtOnceAndComesBackAsTheSamePlayer) {
  std::string data = testing::TempDir() + "varnel-same-player", first;
  std::filesystem::remove_all(data);
  {
    Driver game({.data = data});
    first = FreshPlayer(game);
    EXPECT_EQ(first.size(), 24u);
    game.In([] {
      EXPECT_GT(Profile().coins, 0);
      EXPECT_TRUE(Profile().Name.Get().starts_with("Guest"));
    });
    EXPECT_TRUE(game.Until([] { return CBestHttpNetworkManager::Instance()->IsConnected(); }));
  }
  Driver again({.data = data});
  EXPECT_TRUE(again.Until([&] { return again.Shows("MainMenuScreen") && Profile().UserId() == first; }));
}

TEST(Accounts, ALostServerHoldsNobody) {
  Driver game;
  FreshPlayer(game);
  game.StopServer();
  EXPECT_TRUE(game.Until([] { return !InternetReachability::Instance()->IsAvailable(); }));
  auto show = [] { ScreenFlow::Instance()->ShowPopup(EPopup::NOINTERNET); };
  game.In(show);
  game.Tap("btnMenu");
  EXPECT_TRUE(game.Until([&] { return !game.Shows("NoInternetPopup(Clone)"); }));
  game.In(show);
  game.Tap("btnRetry");
  game.Play(2);
  EXPECT_TRUE(game.Shows("NoInternetPopup(Clone)"));
  game.StartServer();
  EXPECT_TRUE(game.Until([] { return InternetReachability::Instance()->IsAvailable(); }));
  game.Tap("btnRetry");
  EXPECT_TRUE(game.Until([&] { return !game.Shows("NoInternetPopup(Clone)"); }));
}

TEST(Accounts, WithoutTheServerThePlayerGoesOnAndComesBackOnline) {
  std::string data = testing::TempDir() + "varnel-offline-player", first;
  std::filesystem::remove_all(data);
  {
    Driver game({.data = data});
    first = FreshPlayer(game);
  }
  Driver game({.data = data, .server = false});
  EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
  game.In([&] {
    EXPECT_EQ(Profile().UserId(), first);
    EXPECT_GT(Profile().coins, 0);
    EXPECT_TRUE(AppManager::Instance()->isOfflineLogin);
  });
  game.StartServer();
  EXPECT_TRUE(game.Until([] {
    return !AppManager::Instance()->isOfflineLogin && CBestHttpNetworkManager::Instance()->IsConnected();
  }));
}

TEST(Accounts, AGuestLinksAnAccountAndAnotherDevicePlaysOnWithIt) {
  Driver game;
  std::string guest = FreshPlayer(game);
  game.In([] { SocialSignIn::With(ELoginType::FACEBOOK)->Login(); });
  game.Tap("Amira");
  EXPECT_TRUE(game.Until([] {
    return Profile().LoginType == ELoginType::FACEBOOK && Profile().UserId() != "Default" &&
           !SocialSignIn::With(ELoginType::FACEBOOK)->IsWorking();
  }));
  game.Play(3);
  EXPECT_EQ(game.In([] { return Profile().UserId(); }), guest) << "the guest's account has got a sign-in";

  Driver other({.servers = game.ServersFile(), .loop = &game.TheLoop()});
  FreshPlayer(other);
  other.In([] { SocialSignIn::With(ELoginType::FACEBOOK)->Login(); });
  other.Tap("Amira");
  other.Tap("Btn_Continue");  // the account belongs to somebody: play with it
  EXPECT_TRUE(other.Until([&] { return Profile().UserId() == guest; }));
  // Only one of the two can play.
  EXPECT_TRUE(game.Until([&] { return game.Shows("DisconnectedPopUp(Clone)"); }));
}

TEST(Accounts, ASignInThatComesToNothingLeavesThePlayerAsTheyWere) {
  Driver owner;
  FreshPlayer(owner);
  owner.In([] { SocialSignIn::With(ELoginType::FACEBOOK)->Login(); });
  owner.Tap("Diego");
  owner.Until(
      [] { return Profile().LoginType == ELoginType::FACEBOOK && Profile().Name.Get() == "Diego Ramos"; });
  owner.Play(3);

  Driver game({.servers = owner.ServersFile(), .loop = &owner.TheLoop()});
  std::string guest = FreshPlayer(game);
  auto now = [&] {
    return game.In([] {
      return NameOf(ELoginType(Profile().LoginType)) + " " + Profile().Name.Get() + " " +
             Profile().ProfileImageData() + " " + Profile().FacebookID.Get();
    });
  };
  std::string before = now();
  auto signIn = [&](const char* person) {
    game.In([] { SocialSignIn::With(ELoginType::FACEBOOK)->Login(); });
    game.Tap(person);
  };
  signIn("btnCancel");
  EXPECT_EQ(now(), before);
  signIn("Diego");
  game.Tap("Btn_Cancel");  // the account is another player's
  EXPECT_EQ(now(), before);
  EXPECT_EQ(game.In([] { return Profile().UserId(); }), guest);
}

TEST(Accounts, AppleLeadsStraightIntoTheGameAndAChosenNameSurvivesTheNextStart) {
  std::string data = testing::TempDir() + "varnel-apple-player", player;
  std::filesystem::remove_all(data);
  {
    Driver game({.data = data});
    player = FreshPlayer(game);
    game.In([] { SocialSignIn::With(ELoginType::APPLE)->Login(); });
    game.Tap("Yuki");
    EXPECT_TRUE(game.Until([] { return AppManager::Instance()->appleName == "Yuki Tanaka"; }));
    EXPECT_EQ(game.In([] { return Profile().UserId(); }), player);
    game.In([] {
      Profile().Name = "Queen of Dice";
      AppManager::Instance()->isManualUpdateProfile = true;
      LoginManager::Instance()->UpdateProfileOnServer();
    });
    game.Play(1);
  }
  Driver again({.data = data});
  EXPECT_TRUE(again.Until([&] { return again.Shows("MainMenuScreen") && Profile().UserId() == player; }));
  again.Play(1);
  EXPECT_EQ(again.In([] { return Profile().Name.Get(); }), "Queen of Dice");
  EXPECT_EQ(again.Server().players.Find(player)->name, "Queen of Dice");
  EXPECT_EQ(again.In([] { return AppManager::Instance()->appleName; }), "Yuki Tanaka");
}

TEST(Accounts, ARefusedSessionLeadsBackInTheWayThePlayerCame) {
  for (bool isGuest : {true, false}) {
    Driver game;
    std::string player = FreshPlayer(game);
    if (!isGuest) {
      game.In([] { SocialSignIn::With(ELoginType::GOOGLE)->Login(); });
      game.Tap("Amira");
      game.Until([] { return Profile().LoginType == ELoginType::GOOGLE; });
    }
    game.Play(5);
    std::string token = game.In([] { return CBestHttpNetworkManager::Instance()->m_AuthToken; });
    game.Server().sessions.End(game.Server().sessions.FindByToken(token)->id);
    game.StopServer();  // so that the live connection has to be opened anew
    game.Play(1);
    game.StartServer();
    if (isGuest) {
      EXPECT_TRUE(game.Until([&] { return game.Shows("LoginScreen"); }));
      game.Tap("BtnGuest");
    }
    EXPECT_TRUE(game.Until([&] {
      auto& now = CBestHttpNetworkManager::Instance()->m_AuthToken;
      return now != token && !now.empty() && CBestHttpNetworkManager::Instance()->IsConnected();
    })) << isGuest;
    EXPECT_EQ(game.In([] { return Profile().UserId(); }), player);
  }
}

struct Invitation {
  std::string code;
  RECORD(code)
};

TEST(Accounts, AFriendsLinkCountsOnceInAnInstallation) {
  auto invitedBy = [](Driver& game, const std::string& player) {
    return game.Server().players.Load<Invitation>(player, "invitation").code;
  };
  std::string data = testing::TempDir() + "varnel-invited-player", player;
  std::filesystem::remove_all(data);
  {
    Driver game({.data = data});
    game.In([] { Of<Device>().launchLink = "https://play.varnel.example/?code=AB12&src=fb"; });
    player = FreshPlayer(game);
    EXPECT_EQ(invitedBy(game, player), "AB12");
  }
  Driver again({.data = data});
  again.In([] { Of<Device>().launchLink = "https://play.varnel.example/?code=CD34"; });
  EXPECT_TRUE(again.Until([&] { return again.Shows("MainMenuScreen") && Profile().UserId() == player; }));
  EXPECT_EQ(invitedBy(again, player), "AB12");

  Driver other;
  other.In([] { Of<Device>().launchLink = "https://elsewhere.example/?code=EF56"; });
  EXPECT_EQ(invitedBy(other, FreshPlayer(other)), "");
}

TEST(Accounts, ALinkMayBeWrittenInAnyWay) {
  using Query = DeepLinkManager::Query;
  const std::pair<const char*, Query> cases[] = {
      {"https://a.example/?code=AB12&src=fb", {{"code", "AB12"}, {"src", "fb"}}},
      {"https://a.example/?flag", {{"flag", ""}}},
      {"https://a.example/?a=b=c", {{"a", "b"}}},
      {"https://a.example/?a=1&a=2&&", {{"a", "1"}}},
      {"code=AB12", {{"code", "AB12"}}},
      {"https://a.example/?", {}},
  };
  for (auto& [link, query] : cases) EXPECT_EQ(DeepLinkManager::GetQueryParameters(link), query) << link;
}

}  // namespace
