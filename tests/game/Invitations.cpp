/*
 * Plays invitations between two friends and judges them by what their screens show and, in places,
 * by the state inside the games. Invitations runs the phones of ann and ben by turns: Invite opens
 * ann's room, Together lets time pass until something is seen, and IsAsked and News tell the two
 * ways in which an invitation appears, as a question or as a banner over a room, a match or a
 * result. InvitationFromAfar puts a middleman before ben's game, so that messages can be muted,
 * delayed or made to fail. The friendship has to exist before an invitation is sent, so both
 * fixtures make it in SetUp.
 */
#include "account/PlayerSession.h"
#include "app/OfPlayer.h"
#include "app/Settings.h"
#include "match/LudoController.h"
#include "match/SavedMatches.h"
#include "match/TheMatch.h"
#include "match/setup/MatchOrder.h"
#include "match/setup/PrivateRoomRequest.h"
#include "menu/PopupOrderManager.h"
#include "net/CSocketHandler.h"
#include "server/Friends.h"
#include "social/FriendRequests.h"
#include "social/GameChallengeNotification.h"
#include "social/GameInviteManager.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/PlayMatch.h"
#include "tests/driver/QuickTaps.h"
#include "tests/driver/TwoPhones.h"
#include "tests/driver/WatchVideo.h"

namespace {

// The two are friends.
struct Invitations : TwoPhones {
  // The base comes first, since the server and both ids are used right after it. Each of the two
  // asks for the other, because a request from one side alone stays an open request, as Carl's
  // does further down.
  void SetUp() override {
    TwoPhones::SetUp();
    auto& players = ann.Server().players;
    Friends(ann.Server(), *players.Find(annId)).Ask(benId);
    Friends(ann.Server(), *players.Find(benId)).Ask(annId);
  }
  // Everybody's time runs until then.
  bool Together(const std::function<bool()>& condition, double seconds = 60) {
    // The condition is looked at before each step, so one that holds already costs no time. Both
    // games then advance by 0.1 seconds in turn. After the last step it isn't looked at again, so
    // leave some room in the number of seconds.
    for (double end = ann.TheLoop().Now() + seconds; ann.TheLoop().Now() < end;) {
      if (condition()) return true;
      for (Driver* phone : {&ann, &ben}) phone->Play(0.1);
    }
    return false;
  }
  void Pass(double seconds) {
    // The condition never holds, so the whole time runs for both phones.
    Together([] { return false; }, seconds);
  }
  static bool Waits(Driver& phone) { return phone.Shows("PlayWithFriendInviteNShareScreen"); }
  static bool IsAsked(Driver& phone) { return phone.Shows("GameChallengeNotification(Clone)"); }
  // What the banner says that is to be seen.
  static std::string News(Driver& phone) {
    // An empty text means that no banner is up, and tests use that to show that a player has heard
    // nothing.
    return phone.Shows("FriendBanner(Clone)") ? phone.Text("line") : "";
  }
  bool Hears(Driver& phone, const std::string& news) {
    // The whole line has to match, and a banner that comes and goes within the 60 seconds is still
    // noticed, as it is looked for at each step.
    return Together([&] { return News(phone) == news; });
  }
  void BenPlays() {
    ben.In([] { MatchOrder::From("online,2")->Begin(); });
    // A failed ASSERT leaves just this helper, not the test that called it, so the test runs on
    // and reports further failures.
    ASSERT_TRUE(ben.Until([] { return LudoController::Instance()->gameStarted; }));
  }
  // Ann opens a room for Ben.
  void Invite() {
    ann.Tap("friends");
    ann.Tap("inviteBtn");
    ann.Tap("createRooBtn");
    // This waits for Ann's side alone. Whether Ben has been asked yet is left open, so tests wait
    // for that themselves.
    ASSERT_TRUE(Together([&] { return Waits(ann); }));
  }
};

TEST_F(Invitations, AFriendAcceptsAndBothSitInTheRoom) {
  Invite();
  EXPECT_TRUE(Hears(ann, "has your invitation"));
  // The banner gets half a second after its words appear before its size is read. A scale below 1
  // means that it has shrunk.
  ann.Play(0.5);
  EXPECT_LT(ann.Find("FriendBanner(Clone)")->Scale().x, 1) << "it leaves the seats free";
  ASSERT_TRUE(Together([&] { return IsAsked(ben); }));
  ben.Play(5);
  ben.Shot(testing::TempDir() + "invitation.png");
  ben.Tap("acceptBtn");
  EXPECT_TRUE(Hears(ann, "is coming!"));
  ann.Shot(testing::TempDir() + "invitation-room.png");
  EXPECT_TRUE(Together([&] { return Waits(ben); }));
  // Two are Ann and Ben: the count is read in Ann's game, so it shows that the host has learned of
  // the guest.
  EXPECT_EQ(ann.In([] { return TheMatch().playerJoined.size(); }), 2u);
}

TEST_F(Invitations, TwoWhoAcceptEachOthersMeetAndReadOfNoClosedRoom) {
  // Each opens a room of their own, so both are hosts and guests at once. Somebody who sits in a
  // room gets the invitation as a banner, which is why the next step uses Hears and not IsAsked.
  for (Driver* phone : {&ann, &ben}) {
    phone->Tap("friends");
    phone->Tap("inviteBtn");
    phone->Tap("createRooBtn");
  }
  for (Driver* phone : {&ann, &ben}) ASSERT_TRUE(Hears(*phone, "wants to play with you"));
  for (Driver* phone : {&ann, &ben}) phone->Tap("acceptBtn");
  Pass(2);
  // The first tap answered the banner. After two seconds there has to be an acceptBtn again, now
  // on the question whether to leave the own room, and both agree to it.
  for (Driver* phone : {&ann, &ben}) EXPECT_TRUE(phone->Press(*phone->Find("acceptBtn")));
  // Here it is good that the time runs out: for four seconds neither of them may see a message,
  // although both have left the room that they had opened.
  EXPECT_FALSE(Together([&] { return ann.Shows("txtMessage") || ben.Shows("txtMessage"); }, 4));
  for (Driver* phone : {&ann, &ben}) EXPECT_EQ(phone->In([] { return TheMatch().playerJoined.size(); }), 2u);
}

TEST_F(Invitations, ATapThatWasMeantForTheMenuAnswersNothing) {
  Invite();
  ASSERT_TRUE(Together([&] { return IsAsked(ben); }));
  // The place of the button is worked out inside Ben's game, because the Painter that knows it is
  // the one of that game.
  Vec2 accept = ben.In([&] { return Of<Painter>().Reach(*ben.Find("acceptBtn")).Center(); });
  ben.Play(0.2);
  // Two quick taps land on the button 0.2 seconds after the question was seen, as from a finger
  // that was already on its way. The question has to outlast them, and the later tap on the same
  // button has to count.
  TapQuickly(ben, accept, 2);
  EXPECT_TRUE(IsAsked(ben));
  ben.Tap("acceptBtn");
  EXPECT_TRUE(Together([&] { return Waits(ben); }));
}

TEST_F(Invitations, WhoWatchesAnAdIsAskedWhenItIsOver) {
  ShowPage(ben);
  Invite();
  // Twenty seconds are more than the fifteen that the question stays once it is seen. So its time
  // may not run out behind the ad, or nothing would be left to show after btnClose.
  Pass(20);
  EXPECT_FALSE(IsAsked(ben));
  ben.Tap("btnClose");
  EXPECT_TRUE(Together([&] { return IsAsked(ben); }));
}

TEST_F(Invitations, OtherNewsWaitUntilTheFriendIsAnswered) {
  Invite();
  ASSERT_TRUE(Together([&] { return IsAsked(ben); }));
  ben.In([] {
    // The popup needs both: the flag that gives it a reason, and its place in the list of popups
    // that wait their turn.
    OfPlayer<PlayerSession>().loginStreak.data.showRefundPopup = true;
    PopupOrderManager::Instance()->AddPopUpToList(POPUPORDER::refundPopup);
  });
  // Three seconds give the popup time to come up wrongly. It has to follow only after waitBtn has
  // closed the question.
  Pass(3);
  EXPECT_FALSE(ben.Shows("RefundPopup(Clone)"));
  ben.Tap("waitBtn");
  EXPECT_TRUE(Together([&] { return ben.Shows("RefundPopup(Clone)"); }));
}

TEST_F(Invitations, WhoLetsItWaitFindsItAmongTheRequests) {
  Invite();
  ASSERT_TRUE(Together([&] { return IsAsked(ben); }));
  ben.Tap("waitBtn");
  EXPECT_TRUE(Hears(ann, "asks you to wait a bit"));
  ben.Tap("friends");
  ben.Tap("BtnRequest");
  // This acceptBtn belongs to the entry in the list of requests, as the question went away with
  // waitBtn. So asking for time must not use up the invitation.
  ben.Tap("acceptBtn");
  EXPECT_TRUE(Together([&] { return Waits(ben); }));
}

// Ben's line is another one than Ann's, who has just invited him.
struct InvitationFromAfar : testing::Test {
  FarServer far;
  // The order of the members matters: far is built before the two games that use its phone, folder
  // and loop, and is destroyed after them. Ann finds the same server by its file in far.data and
  // doesn't use far.phone, so what the middleman does is aimed at Ben's line.
  Driver ben{far.phone}, ann{{.servers = GameServer::ServersFile(far.data + "/server"), .loop = &far.loop}};

  std::string benId;

  void SetUp() override {
    benId = NewPlayer(ben);
    std::string annId = NewPlayer(ann);
    Friends(far.server, *far.server.players.Find(annId)).Ask(benId);
    Friends(far.server, *far.server.players.Find(benId)).Ask(annId);
    ann.Play(1);
  }
  void Invite() {
    // Challenge is called directly with Ben's id, which is why the fixture keeps that id and not
    // Ann's.
    ann.In([&] { GameInviteManager::Instance()->Challenge(benId); });
    ann.Tap("createRooBtn");
    ann.Play(2);
  }
};

TEST_F(InvitationFromAfar, WhoHasAcceptedComesAlthoughTheAnswerIsLost) {
  Invite();
  ASSERT_TRUE(ben.Until([&] { return ben.Shows("GameChallengeNotification(Clone)"); }));
  ben.Play(1);
  // The line goes mute before the tap, so Ben's game has accepted but gets no answer. Once the
  // line is back he has to reach the room without another tap.
  far.middleman.isMute = true;
  ben.Tap("acceptBtn");
  ben.Play(1);
  EXPECT_FALSE(ben.Press(*ben.Find("btnOnline2P"))) << "they would be taken out of that match";
  far.middleman.isMute = false;
  EXPECT_TRUE(ben.Until([&] { return ben.Shows("PlayWithFriendInviteNShareScreen"); }));
}

TEST_F(InvitationFromAfar, WhoHearsOfItAfterTheRoomHasClosedIsntAsked) {
  // With two seconds of delay the invitation is still under way while Ann closes the room, so
  // Ben's game learns of it too late.
  far.middleman.delay = 2;
  Invite();
  ann.Tap("btnClose");
  ann.Tap("btnYes");
  // The look is repeated after each second, so a question that came up and went away again within
  // the forty seconds would still be caught.
  for (int seconds = 0; seconds < 40; ++seconds) {
    if (seconds == 20) {
      // Halfway the middleman starts to fail and the list of requests is fetched at that moment. A
      // fetch that goes wrong may not bring the old invitation up as a question either.
      far.middleman.harm = Middleman::Harm::Fails;
      ben.In([] { FriendRequests::Instance()->Fetch(ListType::Request); });
    }
    ben.Play(1);
    EXPECT_FALSE(ben.Shows("GameChallengeNotification(Clone)"));
  }
}

TEST_F(InvitationFromAfar, IsSeenAlsoByWhoAnswersSomebodyElseJustThen) {
  Driver carl({.servers = GameServer::ServersFile(far.data + "/server"), .loop = &far.loop});
  // Carl asks and Ben doesn't ask back, so an open request stands in Ben's list and gives him an
  // acceptBtn to tap.
  Friends(far.server, *far.server.players.Find(NewPlayer(carl))).Ask(benId);
  ben.Tap("friends");
  ben.Tap("BtnRequest");
  ASSERT_TRUE(ben.Until([&] { return ben.Shows("acceptBtn"); }));
  // The steps of Invite are done singly here, because the delay has to be set between the
  // challenge and the opening of the room.
  ann.In([&] { GameInviteManager::Instance()->Challenge(benId); });
  ann.Play(1);
  far.middleman.delay = 0.3;
  ann.Tap("createRooBtn");
  ann.Until([&] { return ann.Shows("PlayWithFriendInviteNShareScreen"); });
  ben.Tap("acceptBtn");  // the invitation is on its way
  EXPECT_TRUE(ben.Until([&] { return ben.Shows("GameChallengeNotification(Clone)"); }));
}

TEST_F(Invitations, WhoWantsNoNoticesFindsItThereAsWell) {
  ben.In([] { Of<Settings>().notifOn = false; });
  Invite();
  // Six seconds without a question show that the setting is obeyed. The invitation still has to
  // stand among the requests, and a refusal there reaches Ann like one given at once.
  Pass(6);
  EXPECT_FALSE(IsAsked(ben));
  ben.Tap("friends");
  ben.Tap("BtnRequest");
  ben.Tap("rejectBtn");
  EXPECT_TRUE(Hears(ann, "can’t play now"));
}

TEST_F(Invitations, TheQuestionGoesAfterFifteenSecondsAlsoWhileThePhoneSleeps) {
  Invite();
  ASSERT_TRUE(Together([&] { return IsAsked(ben); }));
  EXPECT_EQ(ben.Text("txtTimmer"), "00:15");
  // Only Ann's game is played for these 16 seconds. Ben's then runs for a single second, so a
  // countdown by his own frames would still stand near 00:14. It has to go by the clock.
  ann.Play(16);
  ben.Play(1);
  EXPECT_FALSE(IsAsked(ben));
}

TEST_F(Invitations, ARoomThatHasClosedLeavesNoBadge) {
  Invite();
  ASSERT_TRUE(Together([&] { return IsAsked(ben); }));
  ann.Tap("btnClose");
  ann.Tap("btnYes");
  // Sixteen seconds outlast the question's fifteen, so what is left afterwards could only be the
  // badge.
  ben.Play(16);
  EXPECT_FALSE(ben.Shows("friendNotificationBadge"));
}

TEST_F(Invitations, NobodyIsAskedOutOfARoomWhoseMatchBegins) {
  Invite();
  ASSERT_TRUE(Together([&] { return IsAsked(ben); }));
  ben.Play(1);
  ben.Tap("acceptBtn");
  ASSERT_TRUE(Together([&] { return Waits(ben) && ann.Shows("BtnStart"); }));
  // The question is raised directly, with an empty invitation, as no third player is there to send
  // one. It has to vanish within two seconds after Ann starts, without an answer from Ben.
  ben.In([] { GameSceneInvite::Ask({}); });
  ASSERT_TRUE(ben.Until([&] { return ben.Shows("GameSceneInvite(Clone)"); }));
  ann.Tap("BtnStart");
  EXPECT_TRUE(Together([&] { return !ben.Shows("GameSceneInvite(Clone)"); }, 2));
}

TEST_F(Invitations, NobodyIsAskedOutOfAMatchThatTheyHaveJustPaidFor) {
  ben.In([] { MatchOrder::From("online,2")->Begin(); });
  ASSERT_TRUE(ben.Until([&] { return ben.Shows("IngameOnlineSearchingScreen"); }));
  ben.In([] { GameSceneInvite::Ask({}); });
  ASSERT_TRUE(ben.Until([&] { return ben.Shows("GameSceneInvite(Clone)"); }));
  // Until stops at the first moment without the question, so the next line reads the state right
  // then: the question has to go before the match counts as started.
  EXPECT_TRUE(ben.Until([&] { return !ben.Shows("GameSceneInvite(Clone)"); }));
  EXPECT_FALSE(ben.In([] { return LudoController::Instance()->gameStarted; })) << "the board is just opening";
}

TEST_F(Invitations, AMatchIsLeftOnlyAfterAQuestionOfWhichNobodyHears) {
  BenPlays();
  Invite();
  ASSERT_TRUE(Hears(ben, "wants to play with you"));
  ben.Play(1);
  ben.Shot(testing::TempDir() + "invitation-match.png");
  ben.Tap("btnExit");  // the banner leaves it free
  ben.Tap("btnStay");
  // On the banner, acceptBtn doesn't leave the match yet but brings a question with its own accept
  // and reject buttons.
  ben.Tap("acceptBtn");
  ben.Play(2);
  ben.Shot(testing::TempDir() + "invitation-leave.png");
  EXPECT_TRUE(ben.Shows("AdRectangle(Clone)"));  // and leaves the buttons free
  ben.Tap("rejectBtn");
  EXPECT_FALSE(ben.Shows("AdRectangle(Clone)")) << "it would lie over the board while the question fades";
  // Ann's banner has to stay empty: Ben drew back at the second question, so his first tap may not
  // have been sent to her as an answer.
  Pass(14);
  EXPECT_EQ(News(ann), "");
  ASSERT_TRUE(ben.In([] { return LudoController::Instance()->gameStarted; }));

  ann.Play(60);
  // Ann invites again from a free seat in the room that is still open. The second invitation has
  // to work like the first, although Ben turned away from that one.
  ann.Tap("freeTopLeft");
  ann.Play(1);
  ann.Shot(testing::TempDir() + "invite-friends.png");
  ann.Tap("inviteBtn");
  ASSERT_TRUE(Hears(ben, "wants to play with you"));
  ben.Tap("acceptBtn");
  ben.Play(2);
  // The tap before this one answered the banner, and this one agrees to leave the match.
  ben.Tap("acceptBtn");
  EXPECT_TRUE(Hears(ann, "is coming!"));
  EXPECT_TRUE(Together([&] { return Waits(ben); }));

  // Nothing leads back to the match that was left.
  ben.Tap("btnClose");
  ben.Tap("btnYes");
  ben.Until([&] { return ben.Shows("MainMenuScreen"); });
  // Five seconds in the menu give an offer to resume the match time to appear. No popup may be
  // open after them.
  ben.Play(5);
  EXPECT_FALSE(ben.In([] { return ScreenFlow::Instance()->IsPopActive(); }));
}

TEST_F(Invitations, WhoPlaysOnCanAskTheFriendToWait) {
  BenPlays();
  Invite();
  ASSERT_TRUE(Hears(ben, "wants to play with you"));
  ben.Tap("waitBtn");
  EXPECT_TRUE(Hears(ann, "asks you to wait a bit"));
}

TEST_F(Invitations, ARoomThatHasClosedLeavesTheMatchAsItWas) {
  BenPlays();
  Invite();
  ASSERT_TRUE(Hears(ben, "wants to play with you"));
  ben.Tap("acceptBtn");
  ben.Play(2);
  // Ann closes the room while Ben still has the question about leaving before him, so his second
  // tap accepts a room that is gone. He may lose his match only for a room that lets him in.
  ann.Tap("btnClose");
  ann.Tap("btnYes");
  ann.Play(1);
  ben.Tap("acceptBtn");
  ASSERT_TRUE(ben.Until([&] { return ben.Shows("txtMessage"); }));
  EXPECT_EQ(ben.Text("txtMessage"), "Room expired!");
  EXPECT_TRUE(ben.In(
      [] { return LudoController::Instance()->gameStarted && !LudoController::Instance()->isGameExit; }));
}

TEST_F(Invitations, WhoHearsNothingIsOfferedTheSeatAtHome) {
  Invite();
  BenPlays();
  std::string code = ann.In([] { return TheMatch().roomTableId.privateCode; });
  // The request to join and the break of the line happen in one go, with no time played between
  // them, so no answer can arrive first. onDisconnect is called by hand so that the game hears of
  // the break at once.
  ben.In([&] {
    PrivateRoomRequest::Instance()->JoinRoomCall(code);
    auto socket = CSocketHandler::Instance()->socketObj;
    socket->Disconnect();
    socket->onDisconnect("the line broke");
  });
  // The offer has to stand over the main menu, not over the board of the match that Ben was in.
  ASSERT_TRUE(ben.Until([&] { return ben.Shows("ResumeGameScreen(Clone)"); }));
  ben.Play(1);
  ben.Shot(testing::TempDir() + "invitation-lost.png");
  EXPECT_TRUE(ben.Shows("MainMenuScreen"));
}

TEST_F(Invitations, WhatSeveralPlayOnOnePhoneIsKept) {
  ben.Tap("btnPNP");
  ben.Tap("btnPlay");
  ASSERT_TRUE(ben.Until([] { return LudoController::Instance()->gameStarted; }));
  Invite();
  ASSERT_TRUE(Hears(ben, "wants to play with you"));
  ben.Tap("acceptBtn");
  ben.Play(2);
  ben.Tap("acceptBtn");
  EXPECT_TRUE(Together([&] { return Waits(ben); }));
  // One saved match means that the game on this phone was neither thrown away nor saved twice when
  // Ben left it.
  EXPECT_EQ(ben.In([] { return SavedMatches::Load().savedGameDatas.size(); }), 1u);
}

TEST_F(Invitations, FromAResultNothingIsLeftBehind) {
  ben.Tap("btnComputer");
  ben.Tap("btnPlay");
  ASSERT_TRUE(
      PlayUntil(ben, [] { return ScreenFlow::Instance()->CurrentActiveScreen() == "OfflineResultScreen"; }));
  Invite();
  ASSERT_TRUE(Hears(ben, "wants to play with you"));
  // One tap is enough here. After a result no match is left to lose, so the second question of the
  // tests above must not come.
  ben.Tap("acceptBtn");
  EXPECT_TRUE(Together([&] { return Waits(ben); }));
}

TEST_F(Invitations, WhoCantComeHearsWhy) {
  Invite();
  ASSERT_TRUE(Together([&] { return IsAsked(ben); }));
  // The purse is handed what is shown less the given number, so a negative number gives back: with
  // 3000 shown, spend(-2000) hands over 5000.
  auto spend = [&](int coins) {
    ben.In([&] { Of<Purse>().Take({.coins = MoneyShown(ben).coins - coins}, "spent"); });
  };
  spend(2000);
  ben.Tap("acceptBtn");
  EXPECT_TRUE(ben.Until([&] { return ben.Shows("InsufficientCurrencyPopup(Clone)"); }));
  spend(-2000);
  ben.Back();
  ben.Tap("friends");
  ben.Tap("BtnRequest");
  ben.Until([&] { return ben.Shows("acceptBtn"); });
  // Ben's list was filled while the room was open and still offers the invitation when Ann closes
  // it.
  ann.Tap("btnClose");
  ann.Tap("btnYes");
  ann.Play(2);
  ben.Tap("acceptBtn");
  EXPECT_TRUE(ben.Until([&] { return ben.Shows("txtMessage"); }));
  EXPECT_EQ(ben.Text("txtMessage"), "Room expired!");
  // The refusal also has to clear the entry away, so that it can't be accepted again.
  EXPECT_FALSE(ben.Shows("acceptBtn"));
}

}  // namespace
