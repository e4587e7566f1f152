/*
 * Lets Ann and Ben chat on two phones and checks what each of them sees: the lines of the chat,
 * banners, badges, unread counts and the files that chats are kept in. FriendChat makes the two
 * friends before each test; its helpers open the chat, write into it and read it back as plain
 * strings. What one phone does reaches the other through the server, so the other needs time to
 * play before it is looked at. The two free tests at the end use a FarServer instead, whose
 * middleman delays or swallows answers on Ann's line while Ben's stays undisturbed.
 */
#include <gmock/gmock.h>

#include "account/SocialSignIn.h"
#include "app/ConfigLoader.h"
#include "app/OfPlayer.h"
#include "app/Settings.h"
#include "base/Files.h"
#include "engine/input/PhoneKeyboard.h"
#include "engine/ui/InputField.h"
#include "match/LudoController.h"
#include "match/setup/MatchOrder.h"
#include "net/CSocketHandler.h"
#include "server/Friends.h"
#include "social/FriendRequests.h"
#include "social/GameChallengeNotification.h"
#include "social/PersonalChatManager.h"
#include "social/PersonalChatUIScript.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/TwoPhones.h"

namespace {

using testing::ElementsAre;

// The two are friends. Ann has signed in, Ben plays as a guest.
struct FriendChat : TwoPhones {
  // A request from each side makes a friendship, so nobody has to accept. The order matters: Ann's
  // request has to arrive before Ben's, and she fetches her list only when both are in.
  void SetUp() override {
    TwoPhones::SetUp();
    ann.In([&] { FriendRequests::Instance()->AddFriend(benId); });
    ann.Play(1);
    ben.In([&] { FriendRequests::Instance()->AddFriend(annId); });
    ben.Play(12);  // until all banners have gone
    ann.In([&] { FriendRequests::Instance()->Fetch(ListType::GameFriend); });
    ann.Play(5);
    // Set directly instead of going through the sign-in screens, because guests get no input line.
    // Ben stays a guest.
    ann.In([] { ThePlayer().LoginType = ELoginType::GOOGLE; });
  }
  // Needs a phone on which the friends button can be reached, and at least one friend in the list
  // that comes up.
  static void Open(Driver& phone) {
    phone.Tap("friends");
    phone.Tap("chatBtn");
    phone.Play(1);
  }
  static void Write(Driver& phone, const std::string& text) {
    phone.Tap("inputCustomMessage");
    phone.Type(text);
    phone.Tap("btnSend");
    phone.Play(1);
  }
  static int Unread(Driver& phone, const std::string& from) {
    return phone.In([&] { return PersonalChatManager::Instance()->UnreadFrom(from); });
  }
  // What the chat shows, from the top down.
  static std::vector<std::string> Read(Driver& phone) {
    return phone.In([&] {
      std::vector<std::string> texts;
      // Day headings are texts too, so a chat of two messages from one day gives three entries.
      for (auto& text : phone.Find("rows/content")->AllBelow<Text>(::Look::Shown))
        texts.push_back(text->Shown());
      return texts;
    });
  }
};

TEST_F(FriendChat, WhatOneWritesTheOtherHearsOfAndAnswersOnceSignedIn) {
  Open(ann);
  // Blanks alone aren't sent, so the list below begins with "Hi!".
  Write(ann, "   ");
  Write(ann, "Hi!");
  Write(ann, "Again tonight?");
  EXPECT_THAT(Read(ann), ElementsAre("Today", "Hi!", "Again tonight?"));

  ben.Play(1);
  EXPECT_EQ(ben.Text("line"), "Again tonight?") << "of two messages the last one is told";
  EXPECT_TRUE(ben.Shows("friendNotificationBadge"));
  ben.Tap("friends");
  ben.Tap("BtnGameFriend");
  ben.Play(1);
  EXPECT_EQ(ben.Text("unreadCount"), "2");
  ben.Tap("chatBtn");
  ben.Play(1);
  EXPECT_THAT(Read(ben), ElementsAre("Today", "Hi!", "Again tonight?"));
  EXPECT_FALSE(ben.Shows("friendNotificationBadge"));
  EXPECT_FALSE(ben.Shows("inputCustomMessage")) << "guests can't write";
  ben.Tap("signIns/button");
  ben.Tap("Amira");
  ASSERT_TRUE(ben.Until([] { return ThePlayer().LoginType == ELoginType::FACEBOOK; }));
  ben.Tap("Btn_Ok");
  ben.Play(2);
  Open(ben);
  Write(ben, "Sure, at eight");
  EXPECT_THAT(Read(ann), ElementsAre("Today", "Hi!", "Again tonight?", "Sure, at eight"));
  // Ann has the chat open while the answer comes, so it counts as read at once.
  EXPECT_EQ(Unread(ann, benId), 0);

  ann.Tap("deleteBtn");
  ann.Tap("btnDelete");
  ann.Play(0.5);
  // Deleting empties Ann's side alone, the heading included. Ben keeps his heading and three
  // messages, which makes four.
  EXPECT_THAT(Read(ann), ElementsAre());
  EXPECT_EQ(Read(ben).size(), 4u);
}

TEST_F(FriendChat, WhatWasWrittenTodayIsFromYesterdayAfterMidnight) {
  Open(ann);
  Write(ann, "Good night!");
  // 24 hours cross midnight whatever the time at which the test runs. The chat stays open
  // meanwhile, so its headings have to be made anew: the first message moves from "Today" to "1 d
  // ago".
  ann.TheLoop().Advance(24 * 3600);
  ann.Play(10);
  Write(ann, "Good morning!");
  EXPECT_THAT(Read(ann), ElementsAre("1 d ago", "Good night!", "Today", "Good morning!"));
}

TEST_F(FriendChat, StandsWholeAboveAPhonesKeyboard) {
  constexpr float kKeyboard = 800;
  Open(ann);
  for (int i = 0; i < 12; ++i) Write(ann, "Hi!");
  ann.In([] { Of<PhoneKeyboard>().height = kKeyboard; });
  ann.Play(0.2);
  ann.Shot(testing::TempDir() + "letters-keyboard.png");
  auto lowest = [&] {
    // The texts come from the top down, so the last one is the lowest bubble.
    auto bubble = ann.Find("rows/content")->AllBelow<Text>(::Look::Shown).back();
    return bubble->Object().WorldPosition().y;
  };
  // World height and keyboard height are compared directly: the last bubble has to stand above
  // 800.
  EXPECT_GT(ann.In(lowest), kKeyboard);
  ann.In([] { GameChallengeNotification::Ask({}); });
  // The keyboard gives up its room as soon as the question opens, without a step in between, so
  // the height is asked for right away.
  EXPECT_EQ(ann.In([] { return Of<PhoneKeyboard>().HiddenHeight(); }), 0) << "the question is seen whole";
  ann.Tap("declineBtn");
  ann.Tap("btnClose");
  EXPECT_TRUE(ann.Until([&] { return !ann.Shows("inputCustomMessage"); }));
}

TEST_F(FriendChat, WhoeverSignsInToAnswerFindsTheirFriendsAgain) {
  Open(ann);
  Write(ann, "Hi!");
  ben.Play(1);
  ben.Tap("chatBtn");  // on the banner
  ben.Play(1);
  ben.Tap("signIns/button");
  ben.Tap("Amira");
  ben.Tap("Btn_Ok");
  EXPECT_TRUE(ben.Until([&] { return ben.Shows("FriendsScreen"); }));
}

TEST_F(FriendChat, AFriendWhoGoesIsSeenToBeAwayInTheirChatAndInTheList) {
  // Cuts the connection from Ben's side and leaves his game running, so Ann can only hear of it
  // from the server.
  auto disconnect = [] { CSocketHandler::Instance()->DisconnectSocketConnection(); };
  ann.In([&] { PersonalChatUIScript::Open(benId); });
  ASSERT_TRUE(ann.Until([&] { return ann.Text("isOnlineText") == "Online"; }));
  ben.In(disconnect);
  EXPECT_TRUE(ann.Until([&] { return ann.Text("isOnlineText") == "Offline"; }));
  ann.Back();

  ben.In([] { CSocketHandler::Instance()->StartReconnecting(); });
  ben.Play(2);
  ann.Tap("friends");
  auto seenAs = [&](const char* mark) {
    // Asks whether the mark is shown before it looks at its picture, since the list may not have
    // been built yet.
    return ann.Until(
        [&] { return ann.Shows("isOnline") && ann.Find("isOnline")->Get<Image>()->Art() == mark; });
  };
  ASSERT_TRUE(seenAs("ui/online"));
  ben.In(disconnect);
  EXPECT_TRUE(seenAs("ui/offline"));
}

TEST_F(FriendChat, WhetherToDeleteAChatIsAskedAboutThatOneAlone) {
  Open(ann);
  Write(ann, "Hi!");
  ann.Tap("deleteBtn");
  ASSERT_TRUE(ann.Until([&] { return ann.Shows("btnDelete"); }));
  // Another chat opens while the question about Ben's is still up. The question has to go with the
  // chat it was about, or a yes could be taken for the one now shown.
  ann.In([] { PersonalChatUIScript::Open("another friend, who has written just now"); });
  EXPECT_FALSE(ann.Shows("btnDelete"));
}

TEST_F(FriendChat, WhatCantBeSentStandsInTheLineAgain) {
  Open(ann);
  // Ann's chat is already open when Ben ends the friendship, so she can still write. Her message
  // is refused; it mustn't stay in the list as if it had been sent, and it mustn't be lost either.
  ben.In([&] { FriendRequests::Instance()->Remove(annId); });
  ben.Play(1);
  Write(ann, "Still there?");
  EXPECT_THAT(Read(ann), ElementsAre());
  EXPECT_EQ(ann.In([&] { return ann.Find("inputCustomMessage")->Get<InputField>()->Value(); }),
            "Still there?");
}

TEST_F(FriendChat, WhatAServerOnlyConfirmsIsSentOnce) {
  int sent = 0;
  // Answers a chat message with an empty Json, which confirms it without giving the message back.
  // The phone then has to show its own copy, once, and mustn't send again for want of an echo.
  auto confirm = [&](Call&) {
    ++sent;
    return Json();
  };
  ann.Server().Add({{}, {{ESocketCallType::PersonalChat, confirm}}, {}});
  Open(ann);
  Write(ann, "Hi!");
  EXPECT_THAT(Read(ann), ElementsAre("Today", "Hi!"));
  EXPECT_EQ(sent, 1);
}

TEST_F(FriendChat, WhoeverIsNoFriendAnyMoreLeavesTheList) {
  Open(ann);
  // Ended in the server's own records, without either phone having asked for it. Ann's list still
  // shows Ben until she writes to him and goes back.
  Friends(ann.Server(), *ann.Server().players.Find(benId)).Remove(annId);
  Write(ann, "Still there?");
  ann.Back();
  EXPECT_TRUE(ann.Until([&] { return ann.Shows("emptyInfo"); }));
}

TEST_F(FriendChat, WhatSomebodyWroteWhoIsNoFriendAnyMoreIsNoNews) {
  Open(ann);
  Write(ann, "Bye!");
  ASSERT_TRUE(ben.Until([&] { return ben.Shows("friendNotificationBadge"); }));
  // The message has already raised the badge when the friendship ends. Once the list has been
  // fetched again without Ann, her unread message mustn't keep the badge alive.
  Friends(ann.Server(), *ann.Server().players.Find(annId)).Remove(benId);
  ben.Tap("friends");
  ben.Tap("BtnGameFriend");
  ben.Tap("home");
  ben.Play(1);
  EXPECT_FALSE(ben.Shows("friendNotificationBadge")) << "there is no chat left to open";
}

TEST_F(FriendChat, AFriendOfWhomThePhoneHasntHeardYetIsNewsAsWell) {
  ben.In([] { OfPlayer<FriendLists>().GameFriendsList.clear(); });  // as if the answer had been lost
  Open(ann);
  Write(ann, "Hi!");
  EXPECT_TRUE(ben.Until([&] { return ben.Shows("friendNotificationBadge"); }));
}

TEST_F(FriendChat, OfALongOneTheBeginningComesWhenThePlayerGoesThere) {
  constexpr int kMany = 100;
  for (int i = 1; i <= kMany; ++i) {
    std::string number = std::to_string(i);
    // Pushed straight to Ann as if Ben had written. Each message has its own id, since one whose
    // id is known already is dropped.
    ann.Server().live.Push(
        annId, ESocketCallType::PersonalChat,
        InGameChatResponse{.sender = benId, .msg = "Nr " + number, .receiverId = annId, .id = number});
  }
  ann.Play(1);
  Open(ann);
  EXPECT_EQ(Read(ann).back(), "Nr 100");
  // A long chat first builds only its latest part, so fewer than 100 entries are there although
  // all the messages have arrived.
  EXPECT_LT(Read(ann).size(), size_t(kMany));
  // Position 0 is the top. Getting there brings in the rest: 100 messages and one heading, 101
  // entries.
  ann.In([&] { ann.Find("rows")->Get<Scroll>()->SetPosition(0); });
  EXPECT_EQ(Read(ann).size(), size_t(kMany) + 1) << "and the day";
}

TEST_F(FriendChat, NothingIsLostWhileSomebodyIsAwayOrWantsNoNotices) {
  // Without notices there is no banner, but the message is kept and counted all the same.
  ben.In([] { Of<Settings>().notifOn = false; });
  Open(ann);
  Write(ann, "One");
  EXPECT_FALSE(ben.Shows("FriendBanner(Clone)"));
  EXPECT_EQ(Unread(ben, annId), 1);
  ben.In([] { CSocketHandler::Instance()->DisconnectSocketConnection(); });
  Write(ann, "Two");
  // Ben is away and still knows of one message. The second waits at the server and raises the
  // count to 2 when he reconnects.
  EXPECT_EQ(Unread(ben, annId), 1);
  ben.In([] { CSocketHandler::Instance()->StartReconnecting(); });
  EXPECT_TRUE(ben.Until([&] { return Unread(ben, annId) == 2; }));
  // Takes a message that Ben has already and pushes it to him again with the same id, as may
  // happen after a reconnection.
  auto known = ben.In([&] { return PersonalChatManager::Instance()->With(annId).back(); });
  ann.Server().live.Push(benId, ESocketCallType::PersonalChat, known);
  ben.Play(0.5);
  EXPECT_EQ(Unread(ben, annId), 2) << "it has come before";
  ben.In([&] { PersonalChatManager::Instance()->SetChatOn(annId, false); });
  Write(ann, "Three");
  EXPECT_EQ(Unread(ben, annId), 2) << "Ben keeps Ann's messages out";

  // Forgetting the player drops what is held in memory, so the next count has to come from the
  // file.
  auto logInAgain = [&] { ben.In([] { Of<PlayerStates>().ForgetPlayer(); }); };
  logInAgain();
  EXPECT_EQ(Unread(ben, annId), 2);
  std::string folder = ben.Data() + "/PersonalChat";
  // The file bears Ben's own id, not Ann's. What can't be parsed is taken as no chats at all, so
  // the count is 0, but the damaged file stays in the folder.
  Files::Write(folder + "/" + benId + ".dat", "{damaged");
  logInAgain();
  EXPECT_EQ(Unread(ben, annId), 0);
  EXPECT_EQ(Files::List(folder).size(), 1u) << "it may still be rescued";
  ben.In([&] { PersonalChatManager::Instance()->DeleteLocalPersonalChatData(annId); });
  // Deleting a chat saves the player's data again. That makes a second file beside the damaged one
  // instead of writing over it.
  EXPECT_EQ(Files::List(folder).size(), 2u);
}

TEST_F(FriendChat, InAMatchTheStripComesWithTheChatAndLeavesTheBoardAsItWas) {
  // Goes once without and once with a strip of the match's own. The open chat shows one in both
  // cases, and closing it has to restore what was there: none in the first round, the strip in the
  // second.
  for (bool hasOwn : {false, true}) {
    ann.In([&] {
      ConfigLoader::Instance()->gameConfig.start.InGameBannerAdPNP = hasOwn;
      MatchOrder::From("pass,2")->Begin();
    });
    // There may be no controller until the match has been set up, so it is tested for before
    // gameStarted is read.
    ASSERT_TRUE(
        ann.Until([] { return LudoController::Instance() && LudoController::Instance()->gameStarted; }));
    EXPECT_EQ(ann.Shows("AdStrip(Clone)"), hasOwn);
    ann.In([&] { PersonalChatUIScript::Open(benId); });
    ann.Play(1);
    EXPECT_TRUE(ann.Shows("AdStrip(Clone)"));
    ann.Back();
    ann.Play(1);
    EXPECT_EQ(ann.Shows("AdStrip(Clone)"), hasOwn);
    ann.In([] { LudoController::Instance()->GoToMainMenu(); });
    ASSERT_TRUE(ann.Until([&] { return ann.Shows("MainMenuScreen"); }));
  }
}

TEST(LettersFromAfar, ArriveAlsoWhenTheProfileComesAfterThem) {
  FarServer far;
  // Ben reaches the server by its file and not through far.phone, so the middleman doesn't touch
  // him. Sharing far.loop keeps both phones on one clock.
  Driver ben({.servers = GameServer::ServersFile(far.data + "/server"), .loop = &far.loop});
  // Ann's Driver lives only until her id has been read. She is away when Ben writes, and far.phone
  // is free for her second start below.
  std::string benId = NewPlayer(ben), annId = NewPlayer(*std::make_unique<Driver>(far.phone));
  Friends(far.server, *far.server.players.Find(annId)).Ask(benId);
  Friends(far.server, *far.server.players.Find(benId)).Ask(annId);
  ben.In([&] {
    PersonalChatManager::Instance()->Draft(annId) = "Back again?";
    PersonalChatManager::Instance()->SendDraft(annId);
  });
  ben.Play(1);

  // Holds up the profile alone, so Ben's message can reach Ann's phone before it knows who its
  // player is. It must neither be lost nor be kept twice once the profile is there.
  far.middleman.only = NetworkConstant::getUser;
  far.middleman.harm = Middleman::Harm::Late;
  Driver ann(far.phone);
  ann.Play(8);
  ASSERT_FALSE(ann.In([] { return ThePlayer().IsKnown(); }));
  far.middleman.harm = Middleman::Harm::None;
  EXPECT_TRUE(ann.Until([&] { return PersonalChatManager::Instance()->With(benId).size() == 1; }));
}

TEST(LostReceipts, WhatWasChangedMeanwhileArrivesInItsLastWordsAlone) {
  FarServer far;
  Driver ann(far.phone), ben({.servers = GameServer::ServersFile(far.data + "/server"), .loop = &far.loop});
  std::string annId = NewPlayer(ann), benId = NewPlayer(ben);
  Friends(far.server, *far.server.players.Find(annId)).Ask(benId);
  Friends(far.server, *far.server.players.Find(benId)).Ask(annId);
  ben.In([] { FriendRequests::Instance()->Fetch(ListType::GameFriend); });
  ben.Play(2);
  for (auto text : {"Tonight?", "Tonight at eight?"}) {
    // The first text goes out while the middleman is mute, so Ann gets no receipt and may change
    // her words. The second then has to take its place on both phones, with one message and one
    // unread in the end.
    far.middleman.isMute = text == std::string("Tonight?");
    ann.In([&] {
      PersonalChatManager::Instance()->Draft(benId) = text;
      PersonalChatManager::Instance()->SendDraft(benId);
    });
    ann.Play(10);
  }
  for (auto [phone, with] : {std::pair(&ann, benId), {&ben, annId}}) {
    auto chat = phone->In([&] { return PersonalChatManager::Instance()->With(with); });
    ASSERT_EQ(chat.size(), 1u);
    EXPECT_EQ(chat[0].msg, "Tonight at eight?");
  }
  EXPECT_EQ(ben.In([&] { return PersonalChatManager::Instance()->UnreadFrom(annId); }), 1);

  // Two in a row, and the next is begun before they come back.
  far.middleman.isMute = true;
  // Refers to the manager's own draft, not to a copy. It is read and written below while messages
  // go out and come back, so it has to stay the same object throughout.
  std::string& draft = *ann.In([&] { return &PersonalChatManager::Instance()->Draft(benId); });
  for (auto text : {"At eight,", "then."}) {
    ann.In([&] {
      draft = text;
      PersonalChatManager::Instance()->SendDraft(benId);
    });
    ann.Play(1);
  }
  draft = "Bring di";
  ann.Play(10);
  // What wasn't confirmed comes back in the order in which it was written, joined by blanks and
  // put before the new beginning: "At eight," and "then." and "Bring di".
  EXPECT_EQ(draft, "At eight, then. Bring di");
  far.middleman.isMute = false;
  draft += "ce.";
  ann.In([&] { PersonalChatManager::Instance()->SendDraft(benId); });
  ann.Play(1);
  // Five sendings come down to two messages: "Tonight at eight?" from before, and the joined text
  // in place of the two unconfirmed ones.
  auto heard = ben.In([&] { return PersonalChatManager::Instance()->With(annId); });
  ASSERT_EQ(heard.size(), 2u) << "nothing twice";
  EXPECT_EQ(heard[1].msg, "At eight, then. Bring dice.");

  ann.In([&] {
    // No earlier text contains a z, so counting them over the whole chat counts this message
    // alone. Exactly 500 means that nothing was lost or doubled where it was cut.
    draft = std::string(500, 'z');
    PersonalChatManager::Instance()->SendDraft(benId);
  });
  ann.Play(2);
  std::string whole;
  for (auto& message : ben.In([&] { return PersonalChatManager::Instance()->With(annId); }))
    whole += message.msg;
  EXPECT_EQ(std::ranges::count(whole, 'z'), 500) << "in several messages";
}

}  // namespace
