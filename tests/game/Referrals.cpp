/*
 * Follows a referral from the shared link to the reward on both phones. Each Driver is a phone;
 * the later ones get the first one's servers and clock, so `ann.Server()` knows all the accounts.
 * The link has to be in the device before NewPlayer starts the newcomer's game. CountReferral then
 * stands in for their first match, and the inviter hears of it on coming home from the map.
 */
#include "server/Referrals.h"

#include <set>

#include "account/SocialSignIn.h"
#include "app/OfPlayer.h"
#include "base/GameLink.h"
#include "engine/Device.h"
#include "net/InternetReachability.h"
#include "phone/ShareSheet.h"
#include "social/Invitations.h"
#include "tests/driver/NewPlayer.h"

namespace {

TEST(Referrals, AFriendComesThroughTheLinkAndBothCollect) {
  Driver ann;
  std::string annId = NewPlayer(ann);
  ann.Play(1);
  ann.Tap("Btn_ReferAndEarn");
  ann.Play(0.5);
  ann.Shot(testing::TempDir() + "refer-login.png");
  ann.Tap("BtnFbLogin");
  ann.Tap("Amira");
  ASSERT_TRUE(ann.Until([] { return bool(SocialSignIn::With(ELoginType::FACEBOOK)->isLoggedIn); }));
  // Asked for again, since signing in can put another account on this phone.
  annId = WhoIsAtHome(ann);
  ann.Tap("Btn_Ok");
  ASSERT_TRUE(ann.Until([&] { return ann.Shows("BtnNativeShare"); })) << "what the sign-in was for";
  ann.Play(1);
  ann.Shot(testing::TempDir() + "refer.png");
  ann.Tap("BtnNativeShare");
  std::string words = ann.In([] { return Of<ShareSheet>().copied; });
  std::string link = words.substr(words.find("https://"));

  Driver ben({.servers = ann.ServersFile(), .loop = &ann.TheLoop()});
  ben.In([&] { Of<Device>().launchLink = link; });
  std::string benId = NewPlayer(ben);
  auto newcomer = *ann.Server().players.Find(benId);
  CountReferral(ann.Server(), newcomer);  // as their first match does

  for (auto [phone, id] : {std::pair(&ann, annId), {&ben, benId}}) {
    // Noted before the claim; afterwards the server must have more, and the phone must show just
    // that.
    int64_t coins = MoneyAt(ann.Server(), id).coins;
    if (phone == &ann) {
      ann.Back();
      ann.Tap("btnBrassmoor");
      ann.Tap("btn_Home");  // home tells what is new
    }
    ASSERT_TRUE(phone->Until([&] { return phone->Shows("ReferAndEarnReward(Clone)"); }));
    phone->Play(1);
    phone->Shot(testing::TempDir() + (phone == &ann ? "refer-reward.png" : "refer-welcome.png"));
    phone->Tap("BtnClaim");
    ASSERT_TRUE(phone->Until([&] { return !phone->Shows("ReferAndEarnReward(Clone)"); }));
    phone->Play(3);
    EXPECT_GT(MoneyAt(ann.Server(), id).coins, coins);
    EXPECT_EQ(MoneyShown(*phone), MoneyAt(ann.Server(), id));
  }
  ann.Tap("Btn_ReferAndEarn");
  // The one friend who came counts as 1 of 6.
  EXPECT_TRUE(ann.Until([&] { return ann.Text("targetAchivedText") == "1 / 6"; }));
}

TEST(Referrals, OfSeveralFriendsOneAfterTheOtherIsThankedFor) {
  Driver ann;
  std::string annId = NewPlayer(ann);
  ann.Play(1);
  // Built by hand from the player's id, so this test needs neither a sign-in nor the share sheet.
  std::string link = ann.In([] { return std::string(kGameLink) + "?code=" + ThePlayer().playerId; });
  for (int i = 0; i < 2; ++i) {
    // This phone is gone after each round, but its account stays on the first one's server.
    Driver phone({.servers = ann.ServersFile(), .loop = &ann.TheLoop()});
    phone.In([&] { Of<Device>().launchLink = link; });
    auto newcomer = *ann.Server().players.Find(NewPlayer(phone));
    CountReferral(ann.Server(), newcomer);
  }
  ann.Tap("btnBrassmoor");
  ann.Tap("btn_Home");
  // A set, as the order of the thanks doesn't matter; the same friend thanked twice would leave
  // its size at 1.
  std::set<std::string> thanked;
  for (int i = 0; i < 2; ++i) {
    ASSERT_TRUE(ann.Until([&] { return ann.Shows("ReferAndEarnReward(Clone)"); }));
    ann.Play(1);
    thanked.insert(ann.Text("userIdText"));
    ann.Tap("BtnClaim");
    ann.Play(3);
  }
  EXPECT_EQ(thanked.size(), 2u);
  EXPECT_FALSE(ann.Shows("ReferAndEarnReward(Clone)"));
  EXPECT_EQ(MoneyShown(ann), MoneyAt(ann.Server(), annId));
}

TEST(Referrals, AreThankedForLaterWhenThereIsNoConnection) {
  Driver ann;
  NewPlayer(ann);
  ann.Play(3);
  ann.In([] {
    // Put into the list by hand and shown directly, so the popup doesn't depend on what the server
    // knows.
    OfPlayer<Invitations>().referNEReferalListData.data.emplace_back().SEN.UID = ThePlayer().UserId();
    ScreenFlow::Instance()->ShowPopup(EPopup::REFE_RAND_EARN_REWARD);
  });
  ann.StopServer();
  // The claim must come after the phone has noticed that the line is gone.
  ann.Until([] { return !InternetReachability::Instance()->IsReachable(); });
  ann.Tap("BtnClaim");
  ann.Back();
  EXPECT_TRUE(ann.Until([&] { return !ann.Shows("ReferAndEarnReward(Clone)"); }));
  // The popup has closed but the entry is kept, so the thanks can still be given later.
  EXPECT_EQ(ann.In([] { return OfPlayer<Invitations>().referNEReferalListData.data.size(); }), 1u);
}

}  // namespace
