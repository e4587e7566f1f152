/*
 * Takes two players through the friends screen: finding, asking, accepting, refusing and removing,
 * and the friends that a Facebook sign-in brings. What one phone does reaches the other through
 * the server, so most checks wait on the second phone instead of looking at once. Where the way to
 * a friendship isn't the point, the tests write it into the server's records, and an Ask from each
 * side makes one. The last two use a FarServer, whose middleman loses or delays answers for one
 * phone.
 */
#include "server/Friends.h"

#include <gmock/gmock.h>

#include "account/SocialSignIn.h"
#include "app/OfPlayer.h"
#include "app/Settings.h"
#include "engine/ui/InputField.h"
#include "phone/ShareSheet.h"
#include "social/FriendRequests.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/QuickTaps.h"
#include "tests/driver/TwoPhones.h"

namespace {

struct FriendsRoom : TwoPhones {
  std::string Number(Driver& phone) {
    return phone.In([] { return ThePlayer().playerId; });
  }
  // Leaves both phones on the Facebook page of the friends screen. Ann goes first, so she is
  // already there to be found when Ben signs in.
  void SignInAtFacebook() {
    for (auto [phone, name] : {std::pair(&ann, "Amira"), {&ben, "Diego"}}) {
      phone->Tap("friends");
      phone->Tap("BtnFbFriend");
      phone->Tap("BtnFbLogin");
      phone->Tap(name);
      phone->Tap("Btn_Ok");
      ASSERT_TRUE(phone->Until([&] { return phone->Shows("BtnFbInvite"); }));
    }
  }
};

TEST_F(FriendsRoom, SomebodyIsFoundByTheirNumberAndBecomesAFriend) {
  ann.Tap("friends");
  ann.Shot(testing::TempDir() + "friends-none.png");
  ann.Tap("emptyBtn");
  ann.Tap("searchField");
  // Looking for one's own number sends no request; the player is told that it is theirs.
  ann.Type(Number(ann));
  ann.Tap("searchBtn");
  EXPECT_TRUE(ann.Until([&] { return ann.Text("txtMessage") == "Your number: " + Number(ann); }));
  // The field keeps what was looked for last, so it is emptied before the next number is typed.
  auto empty = [&] { ann.Find("searchField")->Get<InputField>()->SetValue(""); };
  ann.In(empty);
  ann.Tap("searchField");
  ann.Type("1");
  ann.Tap("searchBtn");
  EXPECT_TRUE(ann.Until([&] { return ann.Shows("NoPlayerFoundPopUp(Clone)"); }));
  ann.Tap("btnOk");
  ann.In(empty);
  ann.Tap("searchField");
  // Puts an Arabic one in place of the first digit and a blank at the end. Both must still lead to
  // Ben, which needs his number to begin with 1.
  ann.Type("١" + Number(ben).substr(1) + " ");  // as an Arabic keyboard has it
  ann.Shot(testing::TempDir() + "friends-search.png");
  ann.Tap("shareBtn");
  EXPECT_THAT(ann.In([] { return Of<ShareSheet>().copied; }), testing::HasSubstr(Number(ann)));
  ann.Tap("searchBtn");
  ann.Play(1);

  ben.Tap("friends");
  ben.Tap("BtnRequest");
  ASSERT_TRUE(ben.Until([&] { return ben.Shows("acceptBtn"); }));
  ben.Play(1);
  ben.Shot(testing::TempDir() + "friends-requests.png");
  ben.Tap("acceptBtn");
  ASSERT_TRUE(ben.Until([&] { return !ben.Shows("acceptBtn"); }));
  ben.Tap("BtnGameFriend");
  ASSERT_TRUE(ben.Until([&] { return ben.Shows("inviteBtn"); }));
  ben.Play(1);
  ben.Shot(testing::TempDir() + "friends-one.png");

  ann.In([&] { FriendRequests::Instance()->AddFriend(Number(ben)); });
  EXPECT_TRUE(ann.Until([&] { return ann.Text("txtMessage") == "You both are friends"; }));
  ben.Tap("BtnEdit");
  ben.Tap("removeBtn");
  // Closing the question removes nobody, so the same button is there to be tapped again. Only
  // btnYes goes through with it.
  ben.Tap("Btnclose");
  ben.Tap("removeBtn");
  ben.Play(1);
  ben.Shot(testing::TempDir() + "friends-remove.png");
  ben.Tap("btnYes");
  ASSERT_TRUE(ben.Until([&] { return ben.Shows("emptyInfo"); }));
  // Ann opens the screen anew to see her list as it is now. Ben alone ended the friendship, and it
  // has to be gone on her side too.
  ann.Back();
  ann.Tap("friends");
  EXPECT_TRUE(ann.Until([&] { return ann.Shows("emptyInfo"); }));
}

TEST_F(FriendsRoom, WhoeverIsAskedCanAnswerAtOnceOrLater) {
  auto asks = [&] { ann.In([&] { FriendRequests::Instance()->AddFriend(benId); }); };
  auto hears = [&](Driver& phone, const std::string& news) {
    // Gives what was just asked or answered a moment to get to the server before a phone is
    // watched for the news.
    ann.Play(0.2);
    return phone.Until([&] { return phone.Shows("FriendBanner(Clone)") && phone.Text("line") == news; });
  };
  asks();
  ASSERT_TRUE(hears(ben, "wants to be your friend"));
  ben.Play(1);  // it slides in
  EXPECT_TRUE(ben.Shows("friendNotificationBadge"));
  ben.Tap("rejectBtn");
  EXPECT_TRUE(hears(ann, "says no this time"));
  // Answering on the banner settles the request, so the badge goes without a visit to the friends
  // screen.
  EXPECT_TRUE(ben.Until([&] { return !ben.Shows("friendNotificationBadge"); }));

  asks();
  ann.Play(0.2);
  // Long enough for the banner to go unanswered. The request remains, and the badges are what
  // still tells of it.
  ben.Play(10);
  EXPECT_TRUE(ben.Shows("friendNotificationBadge"));
  ben.Tap("friends");
  EXPECT_TRUE(ben.Shows("requestNotificationBadge"));
  ben.Tap("BtnRequest");
  ASSERT_TRUE(ben.Until([&] { return ben.Shows("acceptBtn"); }));
  // Leaving the page is enough: the request counts as seen although it was neither accepted nor
  // refused.
  ben.Tap("BtnGameFriend");
  EXPECT_FALSE(ben.Shows("requestNotificationBadge")) << "seen";
  ben.Tap("home");
  EXPECT_FALSE(ben.Shows("friendNotificationBadge")) << "seen";
}

TEST_F(FriendsRoom, ADoubleTapAnswersOneRequestAndNotTheNextOne) {
  auto& players = ann.Server().players;
  for (const char* name : {"Amira", "Diego", "Lena"}) Friends(ann.Server(), players.Create(name)).Ask(annId);
  // Counted at the server, so only an answer that has arrived there lowers the number.
  auto asking = [&] { return Friends(ann.Server(), *players.Find(annId)).Asking().size(); };
  ann.Tap("friends");
  ann.Tap("BtnRequest");
  ann.Until([&] { return ann.Shows("acceptBtn"); });
  ann.Play(1);
  // The next request moves up into the place of the answered one, where a second tap would hit it.
  // Of three, two have to be left, and after the next double tap one.
  TapQuickly(ann, "acceptBtn");
  EXPECT_EQ(asking(), 2u);
  ann.Play(1);
  TapQuickly(ann, "rejectBtn");
  EXPECT_EQ(asking(), 1u);
}

TEST_F(FriendsRoom, TwoWhoAskEachOtherAtTheSameMomentBothReadThatTheyAreFriends) {
  std::string bens = Number(ben), anns = Number(ann);
  // Both requests go out before either phone has played on, so neither player knows of the
  // other's. Both then read that they are friends, and neither is left with a request to accept.
  ann.In([&] { FriendRequests::Instance()->AddFriend(bens); });
  ben.In([&] { FriendRequests::Instance()->AddFriend(anns); });
  ann.Play(1);
  for (Driver* phone : {&ann, &ben}) {
    EXPECT_TRUE(
        phone->Until([&] { return phone->Shows("mark") && phone->Text("line") == "is your friend now"; }));
    EXPECT_FALSE(phone->Shows("acceptBtn"));
  }

  // Ends the friendship so that it can be made again in a fixed order: Ben asks first, and Ann's
  // request completes it. She has to be told although her notices are off, because the news
  // answers her own tap.
  ann.In([&] { FriendRequests::Instance()->Remove(benId); });
  ann.Play(1);
  ben.In([&] { FriendRequests::Instance()->AddFriend(annId); });
  ben.Play(1);
  ann.In([&] {
    Of<Settings>().notifOn = false;
    FriendRequests::Instance()->AddFriend(benId);
  });
  EXPECT_TRUE(ann.Until([&] { return ann.Text("txtMessage") == "You both are friends"; }))
      << "also whoever wants no notices";
}

TEST_F(FriendsRoom, WhoeverSignsInThereFindsTheirFriendsAndInvitesMore) {
  SignInAtFacebook();
  EXPECT_TRUE(ben.Until([&] { return ben.Shows("inviteBtn"); }));
  ben.Play(3);
  ben.Shot(testing::TempDir() + "friends-facebook.png");

  auto& server = ann.Server();
  // The two already know each other from Facebook. Now they are friends in the game as well, so
  // GameFriendsList fills, but its page leaves out whoever stands on the Facebook page.
  Friends(server, *server.players.Find(annId)).Ask(benId);
  Friends(server, *server.players.Find(benId)).Ask(annId);
  ben.Tap("BtnGameFriend");
  EXPECT_TRUE(ben.Until([] { return !OfPlayer<FriendLists>().GameFriendsList.empty(); }));
  EXPECT_FALSE(ben.Shows("inviteBtn")) << "nobody is listed twice";
  ben.Tap("BtnFbFriend");
  ben.Tap("BtnFbInvite");
  EXPECT_TRUE(ben.Until([&] { return ben.Shows("BtnNativeShare"); }));
}

TEST_F(FriendsRoom, WhoeverLeavesFacebookHasNoFriendsThereAnyMore) {
  SignInAtFacebook();
  ASSERT_TRUE(ben.Until([] { return !OfPlayer<FriendLists>().fbFriendList.empty(); }));
  // Google is added before Facebook is given up, so the account still has a sign-in afterwards.
  ben.In([] { SocialSignIn::With(ELoginType::GOOGLE)->Login(); });
  ben.Tap("Diego");
  ben.Tap("Btn_Continue");
  ASSERT_TRUE(ben.Until([] { return ThePlayer().LoginType == ELoginType::FACEBOOK_AND_GOOGLE; }));
  ASSERT_TRUE(ben.Until([&] { return ben.Shows("BtnFbInvite"); }));
  ben.Play(1);
  ben.In([] { SocialSignIn::With(ELoginType::FACEBOOK)->BindAccountLogout(); });
  ben.Play(1);
  EXPECT_TRUE(ben.In([] { return OfPlayer<FriendLists>().fbFriendList.empty(); }));
  auto& players = ann.Server().players;
  // The friendship came with Facebook, so it has to end at the server too and not only in the
  // phone's list.
  EXPECT_FALSE(Friends(ann.Server(), *players.Find(annId)).Has(*players.Find(benId)));
}

TEST_F(FriendsRoom, AFriendFromFacebookIsInvitedLikeTheOthers) {
  SignInAtFacebook();
  ben.Tap("inviteBtn");
  ben.Tap("createRooBtn");
  EXPECT_TRUE(ben.Until([&] { return ben.Shows("FriendBanner(Clone)"); }));
  EXPECT_TRUE(ann.Until([&] { return ann.Shows("GameChallengeNotification(Clone)"); }));
}

TEST_F(FriendsRoom, WithoutAConnectionItSaysSoUntilThereIsOne) {
  ann.Tap("friends");
  ann.StopServer();
  ann.Play(3);
  // Turning to another page asks for a list while the server is gone, which brings up the message.
  ann.Tap("BtnRecent");
  EXPECT_TRUE(ann.Until([&] { return ann.Text("emptyText") == "No connection to the server"; }));
  ann.StartServer();
  // Nobody taps anything here: the page has to ask again by itself once the server is back.
  EXPECT_TRUE(ann.Until([&] { return ann.Text("emptyText") != "No connection to the server"; }));
}

TEST(FriendsFromAfar, WhoeverWasAcceptedIsAFriendAlthoughTheAnswerIsLost) {
  FarServer far;
  Driver ben(far.phone), ann({.servers = GameServer::ServersFile(far.data + "/server"), .loop = &far.loop});
  std::string benId = NewPlayer(ben), annId = NewPlayer(ann);
  Friends(far.server, *far.server.players.Find(annId)).Ask(benId);
  ben.Tap("friends");
  ben.Tap("BtnRequest");
  ASSERT_TRUE(ben.Until([&] { return ben.Shows("acceptBtn"); }));
  // The acceptance gets to the server, but its answer is swallowed. Ben's phone has to find out
  // later that Ann is a friend, and also has to drop her request, or he would be asked again.
  far.middleman.isMute = true;
  ben.Tap("acceptBtn");
  ben.Tap("home");
  far.middleman.isMute = false;
  EXPECT_TRUE(ben.Until([&] { return OfPlayer<FriendLists>().IsGameFriend(annId); }));
  EXPECT_FALSE(ben.In([&] { return OfPlayer<FriendLists>().IsAskedBy(annId); }));
}

TEST(FriendsFromAfar, ARequestThatWasSeenIsNoNewsWhenTheProfileComesLate) {
  FarServer far;
  Driver ben({.servers = GameServer::ServersFile(far.data + "/server"), .loop = &far.loop});
  std::string benId = NewPlayer(ben);
  {
    // This Driver ends with the block. The second one uses the same far.phone, so that what was
    // seen here can be remembered there.
    Driver ann(far.phone);
    std::string annId = NewPlayer(ann);
    Friends(far.server, *far.server.players.Find(benId)).Ask(annId);
    ann.Tap("friends");
    ann.Tap("BtnRequest");
    ASSERT_TRUE(ann.Until([&] { return ann.Shows("acceptBtn"); }));
    ann.Play(1);
  }
  // Delays the profile alone, so the list of requests can arrive while the player is still
  // unknown. Once both are there, the request seen earlier mustn't raise the badge again.
  far.middleman.only = NetworkConstant::getUser;
  far.middleman.harm = Middleman::Harm::Late;
  Driver ann(far.phone);
  ann.Play(8);
  far.middleman.harm = Middleman::Harm::None;
  // Waits for the request as well as for the profile, since without any request the missing badge
  // would prove nothing.
  ASSERT_TRUE(ann.Until([] { return ThePlayer().IsKnown() && !OfPlayer<FriendLists>().requests.empty(); }));
  ann.Play(1);
  EXPECT_FALSE(ann.Shows("friendNotificationBadge"));
}

}  // namespace
