/*
 * Checks when a banner about a friend comes, in what order, how it is answered and what makes it
 * go. The fixture brings one player home; ComesOnline then pushes a friend's arrival through the
 * server, and Seen watches the screen and lists whose banners passed. Other tests raise a
 * FriendBanner directly when only its behaviour on the screen matters.
 */
#include <gmock/gmock.h>

#include "account/LoginManager.h"
#include "app/OfPlayer.h"
#include "match/setup/MatchOrder.h"
#include "menu/InGameNotifications.h"
#include "social/FriendBanner.h"
#include "social/FriendLists.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/QuickTaps.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct FriendNewsAtHome : testing::Test {
  FriendNewsAtHome() {
    id = NewPlayer(game);
    game.Play(2);
  }
  // The name serves as the id as well, so the same name means the same friend. A higher importance
  // is told of first.
  void ComesOnline(const std::string& name, int importance = 0) {
    PlayerOnlineResponceData who{.name = name, ._id = name, .pv = importance};
    game.Server().live.Push(id, ESocketCallType::FriendOnline, who);
    game.Play(0.1);
  }
  // Whose banners come within half a minute.
  std::vector<std::string> Seen() {
    std::vector<std::string> seen;
    // 150 looks at 0.2 seconds each make 30 seconds. A name is added only if it differs from the
    // last one, so a banner seen in many looks counts once.
    for (int i = 0; i < 150; ++i, game.Play(0.2))
      if (std::string now = game.Shows("FriendBanner(Clone)") ? game.Text("playerName") : "";
          !now.empty() && (seen.empty() || seen.back() != now))
        seen.push_back(now);
    return seen;
  }
  Driver game;
  std::string id;
};

TEST_F(FriendNewsAtHome, WhoComesIsToldOfOnceTheMostImportantFirst) {
  ComesOnline("Noah");
  EXPECT_THAT(Seen(), ElementsAre("Noah"));
  game.Tap("btnComputer");
  game.Play(1);
  ComesOnline("Noah");
  // Lena and Diego have 9 and go before Yuki with 5; between equals, whoever came first leads.
  // Noah's banner was the first of three in this run, so two places are left and Yuki gets none.
  ComesOnline("Yuki", 5);
  ComesOnline("Lena", 9);
  ComesOnline("Diego", 9);
  EXPECT_THAT(Seen(), IsEmpty()) << "whoever chooses a match isn't disturbed";
  game.Back();
  EXPECT_THAT(Seen(), ElementsAre("Lena", "Diego")) << "three in one run are enough";
}

TEST_F(FriendNewsAtHome, AFriendWhoComesUnderAnotherNameIsKnownByIt) {
  // The list knows the id "Noah" under another name. The arrival brings the current one, which has
  // to replace it.
  game.In([] { OfPlayer<FriendLists>().GameFriendsList = {{.name = "Guest12345", ._userId = "Noah"}}; });
  ComesOnline("Noah");
  EXPECT_EQ(game.In([] { return OfPlayer<FriendLists>().Friend("Noah")->name; }), "Noah");
}

TEST_F(FriendNewsAtHome, WhoComesCanBeInvitedAtOnce) {
  game.Tap("Btn_Leaderboard");
  game.Tap("infoBtn");
  ComesOnline("Noah");
  game.Play(1);
  game.Tap("Btn_Challenge");
  EXPECT_TRUE(game.Until([&] { return game.Shows("createRooBtn"); }));
  game.Play(1);
  EXPECT_FALSE(game.In([] { return ScreenFlow::Instance()->IsPopActive(); })) << "nothing lies over it";
}

TEST_F(FriendNewsAtHome, NobodyIsInvitedOutOfAMatch) {
  ComesOnline("Noah");
  game.Play(1);
  game.In([] { MatchOrder::From("computer,2")->Begin(); });
  ASSERT_TRUE(game.Until([&] { return game.Shows("LudoScreen"); }));
  game.Play(0.5);
  EXPECT_FALSE(game.Shows("Btn_Challenge"));
}

TEST_F(FriendNewsAtHome, BannersWaitForEachOtherAndGoWithASwipe) {
  game.In([] {
    FriendBanner::Show({.who = {"Noah", "11"}, .term = "892"});
    InGameNotifications::Instance()->ShowNotification(Notification_Type::Shield);
  });
  game.Play(1);
  // Banners hang down from the upper edge: below 0 they are in sight, from 0 upwards they aren't.
  auto isSeen = [&](const char* banner) { return game.Find(banner)->Position().y < 0; };
  EXPECT_TRUE(isSeen("FriendBanner(Clone)"));
  EXPECT_FALSE(isSeen("InGameNotification(Clone)"));
  game.Drag("FriendBanner(Clone)", {0, 100});
  game.Play(1);
  EXPECT_TRUE(isSeen("InGameNotification(Clone)"));
}

TEST_F(FriendNewsAtHome, ABannerIsAnsweredOnceByWhoeverHasSeenIt) {
  std::vector<std::string> answers;
  // The word is captured by value, because the handler runs long after this call has returned;
  // answers outlives the banners.
  auto answer = [&](const char* word) {
    return HandlerOf<>(InGameNotifications::Instance().get(), [&answers, word] { answers.push_back(word); });
  };
  auto ask = [&] {
    game.In([&] {
      FriendBanner::Show(
          {.who = {"Noah", "11"}, .term = "invite.wants", .accept = answer("yes"), .reject = answer("no")});
    });
  };
  auto place = [&](const char* button) {
    return *game.In([&] { return Of<Painter>().PlaceToTap(*game.Find(button)); });
  };
  ask();
  game.Play(1);
  // The places are noted while the first banner stands still. The second one is tapped at the same
  // spots, even while it is still moving.
  Vec2 yes = place("acceptBtn"), no = place("rejectBtn");
  TapQuickly(game, yes);
  game.Play(1);
  EXPECT_THAT(answers, ElementsAre("yes"));
  ask();
  game.Play(0.3);
  TapQuickly(game, no, 1);
  EXPECT_THAT(answers, ElementsAre("yes")) << "it has only just come";
  game.Play(1);
  game.In([&] {
    // Two fingers reach both buttons within one step. "no" comes first and is taken; "yes" finds
    // the banner already answered.
    for (auto [finger, at] : {std::pair(0, no), {1, yes}}) {
      Of<Input>().Press(finger, at);
      Of<Input>().Release(finger, at);
    }
  });
  game.Play(1);
  EXPECT_THAT(answers, ElementsAre("yes", "no"));
}

TEST_F(FriendNewsAtHome, ABannerThatGoesDoesntTurnBackWhenAMatchOpens) {
  game.In([] { FriendBanner::Show({.who = {"Noah", "11"}, .term = "892"}); });
  game.Play(1);
  auto height = [&] { return game.Find("FriendBanner(Clone)")->Position().y; };
  float place = height(), last = place;
  // Waits until the banner has begun to rise, so that the match opens in the middle of its way
  // out.
  ASSERT_TRUE(game.Until([&] { return height() > place; }));
  game.In([] { MatchOrder::From("computer,2")->Begin(); });
  // Follows the banner in steps of a thirtieth of a second until it is gone. The last height has
  // to be above 0; a banner that had turned back would end below.
  for (; game.Shows("FriendBanner(Clone)"); game.Play(1 / 30.)) last = height();
  EXPECT_TRUE(game.Shows("LudoScreen"));
  EXPECT_GT(last, 0) << "out of sight";
}

TEST_F(FriendNewsAtHome, BannersGoWithThePlayerWhomTheyAreFor) {
  game.In([] { FriendBanner::Show({.who = {"Noah", "11"}, .term = "892"}); });
  game.Play(1);
  game.In([] { LoginManager::Instance()->ForgetPlayer(); });
  game.Play(0.1);
  EXPECT_FALSE(game.Shows("FriendBanner(Clone)"));
}

}  // namespace
