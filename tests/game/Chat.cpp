/*
 * Plays an online match for two on two simulated phones that share one server and one event loop,
 * and checks chat, emojis, gifts, blocking and reporting from either side. SetUp brings both
 * phones into a started match. A test then either taps and types as a player would, or builds a
 * message with Said and hands it to one phone's receiver with Hear. Play and Until let simulated
 * time pass, so answers and animations have to be waited for before they are checked. The last
 * test needs no phone: it feeds characters one at a time to the filter of the chat's input.
 */
#include <gtest/gtest.h>

#include "app/BlockedPlayers.h"
#include "app/GameConfig.h"
#include "app/LocalizationManager.h"
#include "app/Scenes.h"
#include "app/Settings.h"
#include "engine/input/PhoneKeyboard.h"
#include "engine/ui/Image.h"
#include "engine/ui/Scroll.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "match/online/OnlineEventReceiver.h"
#include "match/setup/MatchOrder.h"
#include "match/states/RollStates.h"
#include "match_ui/GroupChatScreen.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "social/ReportPlayerScript.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/PlayMatch.h"

namespace {

// Two phones at one table. The first one has signed in, so it may write.
struct Chat : testing::Test {
  // The order of these two matters: the second phone takes its servers and its loop from the
  // first, so the first must be built before it and destroyed after it.
  Driver one, other{{.servers = one.ServersFile(), .loop = &one.TheLoop()}};

  void SetUp() override {
    for (Driver* game : {&one, &other}) NewPlayer(*game);
    one.Play(1);
    // Both ask for a match before either is waited for, so that the two can meet at one table.
    for (Driver* game : {&one, &other}) game->In([] { MatchOrder::From("online,2")->Begin(); });
    one.In([] { ThePlayer().LoginType = ELoginType::FACEBOOK; });
    // A fatal failure in SetUp keeps gtest from running the test body, so no test goes on tapping
    // at a table where the match never began.
    for (Driver* game : {&one, &other})
      ASSERT_TRUE(game->Until([] { return LudoController::Instance()->gameStarted; }));
  }
  static void Open(Driver& game, EGameScreens screen) {
    game.In([&] { ScreenFlow::Instance()->ShowScreen(screen); });
    game.Play(0.5);
  }
  // Goes through the real field and button. The second at the end gives the words time to reach
  // the server and the other phone, which runs on the same loop.
  static void Write(Driver& game, const std::string& text) {
    game.Tap("input");
    game.Type(text);
    game.Tap("btnSend");
    game.Play(1);
  }
  // How many rows the history has, and how many bubbles in the last of them.
  static std::pair<size_t, size_t> Rows(Driver& game) {
    // An empty history gives (0, 0), whether the list is missing or has no rows. Without the check
    // for no rows, the last line would ask for the row before the first.
    auto rows = game.Find("rows/content");
    if (!rows || rows->ChildCount() == 0) return {};
    return {rows->ChildCount(), rows->Child(rows->ChildCount() - 1)->Find("bubbles")->ChildCount()};
  }
  // The sender's id is read from that player's own phone. The prepared kinds are chosen by index,
  // while LIVE carries its words in text.
  static InGameChatResponse Said(Driver& by, EChatMsgType type, int index, const std::string& text = "") {
    InGameChatResponse said;
    said.sender = by.In([] { return ThePlayer().UserId(); });
    said.type = type;
    said.index = index;
    said.msg = text;
    return said;
  }
  // Skips the server: only the given phone gets the message, and nothing is stored for the other
  // one.
  static void Hear(Driver& game, const InGameChatResponse& said) {
    game.In([&] { OnlineEventReceiver::Instance()->InGameChatOnResponse(said); });
    game.Play(0.1);
  }
};
using Rows = std::pair<size_t, size_t>;

TEST_F(Chat, WhatOneWritesBothCanRead) {
  one.Tap("btnChat");
  Write(one, "Hi");
  Write(one, "   ");
  Write(one, "How are you?");
  // Within a test the plain name Rows finds the fixture's method, so the pair type has to be
  // written as ::Rows. Here it means one row with two bubbles, "Hi" and "How are you?".
  EXPECT_EQ(Chat::Rows(one), ::Rows(1, 2)) << "one row for who goes on writing, nothing for blanks";
  Open(other, EGameScreens::GROUP_CHAT);
  EXPECT_EQ(Chat::Rows(other), ::Rows(1, 2));

  EXPECT_TRUE(other.Shows("warning")) << "a guest has to sign in first";

  Hear(one, Said(other, EChatMsgType::QUICK, 1));
  Hear(one, Said(other, EChatMsgType::QUICK, 999));
  // The speaker changes twice after the first row: the other's quick text opens row two, and these
  // words open row three with a single bubble.
  Hear(one, Said(one, EChatMsgType::LIVE, 0, "Thanks"));
  EXPECT_EQ(Chat::Rows(one), ::Rows(3, 1)) << "a text that doesn't exist is dropped";
  // After a reconnection there is only what the server kept.
  one.In([] { TheMatch().InGameChatHistory.erase(TheMatch().InGameChatHistory.begin() + 2); });
  Hear(one, Said(other, EChatMsgType::LIVE, 0, "Bye"));
  // The erased entry was the other's quick text. Without it "Hi", "How are you?" and "Thanks" run
  // together into one row, and "Bye" opens the second. So the rows have to follow the history as
  // it is now, not be added to those already drawn.
  EXPECT_EQ(Chat::Rows(one), ::Rows(2, 1));
  one.Back();
  one.Play(0.5);
  EXPECT_FALSE(one.Shows("GroupChatScreen"));
}

TEST_F(Chat, WhatIsSaidInATapEachReadsInTheirOwnLanguage) {
  other.In([] { LocalizationManager::Instance()->SetLanguage(LanguageType::DE); });
  one.Tap("btnChat");
  one.Play(0.5);
  one.Tap(*one.Find("quickTexts")->Child(1));
  // One tap, two languages: the message says which text was chosen, and the phone that shows it
  // looks up the words in its own language.
  EXPECT_TRUE(other.Until([&] { return other.Text("bubblePlate") == "Viel Glück!"; }));
  EXPECT_TRUE(one.Until([&] { return !one.Shows("GroupChatScreen"); })) << "back to where it is seen";
  one.Play(4);  // until the last words have been read
  one.Tap("btnEmoji");
  one.Play(0.5);
  one.Tap(*one.Find("texts")->Child(0));
  EXPECT_TRUE(other.Until([&] { return other.Text("bubblePlate") == "Hallo!"; }));
}

TEST_F(Chat, MakesRoomForThePlayersTurnAndKeepsWhatWasTyped) {
  other.In([] { ThePlayer().LoginType = ELoginType::FACEBOOK; });
  other.Tap("btnChat");
  other.Tap("input");
  other.Type("Wait");
  // Nobody closes the chat here. It has to go by itself when the turn comes to this phone,
  // although a text is still being typed.
  EXPECT_TRUE(other.Until([&] { return !other.Shows("GroupChatScreen"); }));
  EXPECT_TRUE(other.In([] { return TheBoard().IsOwnTurn(); }));
  other.Tap("btnChat");
  EXPECT_EQ(other.In([&] { return other.Find("input")->Get<InputField>()->Value(); }), "Wait");
  // So it does when they roll again.
  other.In([] { LudoController::Instance()->Fire(LudoEvent::RollDiceFromServer, ServerRoll{6}); });
  // This time the turn doesn't change hands. The chat was opened during the player's own turn, and
  // it is the roll that has to close it.
  EXPECT_TRUE(other.Until([&] { return !other.Shows("GroupChatScreen"); }));
}

TEST_F(Chat, StandsAboveAPhonesKeyboardWhileSomebodyTypes) {
  constexpr float kKeyboard = 800;
  // The lower edge of the input in world coordinates. Bounds are the object's own, so they can't
  // be compared with the keyboard's height until they are converted.
  auto foot = [&] {
    SceneObject& line = *one.Find("input");
    return line.ToWorld({0, line.Bounds().y}).y;
  };
  one.In([] { Of<PhoneKeyboard>().height = kKeyboard; });
  one.Tap("btnChat");
  one.Play(0.5);
  float before = one.In(foot);
  // The field has to begin below the keyboard's upper edge, or the later check that it stands
  // above it would prove nothing.
  EXPECT_LT(before, kKeyboard);
  one.Tap("input");
  one.Play(0.2);
  EXPECT_GT(one.In(foot), kKeyboard);
  one.Shot(testing::TempDir() + "keyboard.png");
  one.Type("Hi");
  one.Tap("btnSend");  // a finger on it ends the typing, but it stays in its place until the tap is over
  one.Play(1);
  EXPECT_EQ(Chat::Rows(one), ::Rows(1, 1));
  // Compared exactly: the field returns to the very place it came from, so repeated typing can't
  // make it drift.
  EXPECT_EQ(one.In(foot), before);
}

TEST_F(Chat, AnEmojiIsPaidOnceAndShowsAtBothPhones) {
  // Each number is used in two ways, as the id in the configuration and as the place in the list
  // on the screen. The test relies on the two being the same.
  constexpr int kFree = 0, kDear = 8;
  auto coins = [&] { return one.In([] { return ThePlayer().coins; }); };
  auto isShown = [](Driver& game) { return game.Shows("Emoji(Clone)"); };
  std::string payer = one.In([] { return ThePlayer().UserId(); });
  for (int emoji : {kFree, kDear}) {
    // Read anew in each round, since an emoji may have been paid for in the round before.
    int64_t before = coins();
    int price = 0;
    one.In([&] {
      // The price comes from the game's own configuration, so the test still holds when prices
      // change.
      for (auto& item : TheConfig().emojiconfigpack)
        if (item.id == emoji) price = item.costByLevel->front().cost;
    });
    one.Tap("btnEmoji");
    one.Play(0.5);
    // Both clicks fall into one call, with no time between them, which is the hardest case of a
    // double tap. If each click counted, twice the price would be gone below.
    one.In([&] {
      auto list = one.Find("emojis");
      for (int twice = 0; twice < 2; ++twice)
        list->Child(size_t(emoji))->Find("btnEmoji")->Get<Button>()->Click();
    });
    ASSERT_TRUE(other.Until([&] { return isShown(other); }));
    EXPECT_TRUE(one.Until([&] { return isShown(one) && !one.Shows("EmojiScreen"); }));
    one.Play(4);
    EXPECT_EQ(coins(), before - price);
    // Both phones must show the new sum at the payer's seat. The seat is looked up by the payer's
    // id, because on the other phone it belongs to the opponent.
    for (Driver* game : {&one, &other}) {
      std::string atSeat = game->In([&] {
        auto& seat = BoardController::Instance()->HolderOf(TheBoard().Find(payer)->id);
        return seat.Object().FindBelow("coins")->Get<Text>()->Shown();
      });
      EXPECT_EQ(atSeat, std::to_string(coins()));
    }
    EXPECT_FALSE(isShown(one)) << "it goes again";
  }
}

TEST_F(Chat, WhatTheServerRefusesIsntSilentlyLost) {
  Open(one, EGameScreens::EMOJI);
  auto account = *one.Server().players.Find(one.In([] { return ThePlayer().UserId(); }));
  // Takes all coins away on the server alone. The phone still reckons with its old sum and lets
  // the click through, so the refusal comes from the server.
  ASSERT_TRUE(
      one.Server().players.Book(account, {.coins = -account.profile.coins}, "spent on another phone"));
  one.In([&] { one.Find("emojis")->Child(8)->Find("btnEmoji")->Get<Button>()->Click(); });
  EXPECT_TRUE(one.Until([&] { return one.Shows("txtMessage"); }));
  EXPECT_EQ(one.Text("txtMessage"), "Something went wrong");
}

TEST_F(Chat, OfWhoeverIsBlockedNothingIsHeardNotEvenAfterAReconnection) {
  std::string id = other.In([] { return ThePlayer().UserId(); });
  one.In([&] { BlockedPlayers().BlockAll(id); });
  auto gift = Said(other, EChatMsgType::GIFT, 2);
  gift.sendAll = 1;
  Hear(one, gift);
  EXPECT_FALSE(one.Shows("Gift(Clone)"));
  auto words = Said(other, EChatMsgType::LIVE, 0, "Loser");
  Hear(one, words);
  // Sets the history as a reconnection would, past the receiver. So it isn't enough to turn
  // blocked messages away on arrival: the rows have to leave them out as well.
  one.In([&] { TheMatch().InGameChatHistory = {words}; });
  one.Tap("btnChat");
  one.Play(0.5);
  EXPECT_EQ(Chat::Rows(one), ::Rows());
  one.In([&] { BlockedPlayers().UnBlockAll(id); });
  Hear(one, words);
  // Two bubbles: the entry put into the history above, which shows again once its sender is
  // unblocked, and the same words heard once more.
  EXPECT_EQ(Chat::Rows(one), ::Rows(1, 2));
}

TEST_F(Chat, AnotherPlayerIsReportedWithAReasonAndNotMoreThanThreeADay) {
  std::string id = other.In([] { return ThePlayer().UserId(); });
  auto report = [&](const char* told) {
    one.In([&] { ReportPlayerScript::Open({id, "Maximiliana Featherstonehaugh", "9", 1}); });
    // The first attempt gives no reason, so the screen has to stay open. Only after a reason is
    // ticked does the same button send the report.
    one.Tap("submitBtn");
    one.Play(1);
    ASSERT_TRUE(one.Shows("ReportPlayerScreen")) << "there is nothing to report yet";
    one.In([&] { one.Find("tglAbusiveChat")->Get<Toggle>()->SetOn(true); });
    one.Tap("submitBtn");
    EXPECT_TRUE(one.Until([&] { return one.Text("txtMessage") == told; }));
    EXPECT_FALSE(one.Shows("ReportPlayerScreen"));
  };
  report("Player has been reported");
  auto& server = one.Server();
  EXPECT_EQ(server.players.Find(id)->profile.reportedStatus, 1);
  std::string own = one.In([] { return ThePlayer().UserId(); });
  // With the report just made, these two rows bring the day to three, so the next one is refused.
  // They carry the server's present time so as to count for today.
  for (const char* culprit : {"another", "a third"})
    server.database.Change("INSERT INTO reports VALUES(?, ?, ?)", {culprit, own, server.Now()});
  report("You have exceeded the daily report limit");
}

TEST_F(Chat, WhoeverSwitchedTheChatOffStillGetsGifts) {
  one.In([] { Of<Settings>().isChatDisable = true; });
  one.Tap("btnChat");
  one.Tap("btnOk");
  ASSERT_TRUE(one.Until([&] { return !one.Shows("ChatDisableScreen"); }));
  Hear(one, Said(other, EChatMsgType::LIVE, 0, "Hello?"));
  // With the chat switched off, words aren't merely hidden: they don't get into the history at
  // all.
  EXPECT_TRUE(one.In([] { return TheMatch().InGameChatHistory.empty(); }));
  auto gift = Said(other, EChatMsgType::GIFT, 2);
  gift.sendAll = 1;
  Hear(one, gift);
  EXPECT_TRUE(one.Shows("Gift(Clone)"));
}

TEST_F(Chat, ALockedEmojiCanBeLookedAt) {
  Open(one, EGameScreens::EMOJI);
  one.In([&] { one.Find("emojis")->GetAbove<Scroll>()->SetPosition(1); });
  one.Tap("btnLock");
  one.Tap("btnLook");
  one.Play(1);
  one.Shot(testing::TempDir() + "emoji-preview.png");
  auto shown = [&] { return one.In([&] { return one.Find("emojiParent")->GetBelow<Image>()->Art(); }); };
  std::string first = shown();
  EXPECT_FALSE(one.Shows("leftBtn")) << "it is the first of the locked ones";
  one.Tap("rigthBtn");
  EXPECT_NE(shown(), first);
  one.Play(8);
  one.Tap("leftBtn");
  EXPECT_EQ(shown(), first);
  one.Tap("btnOk");
  EXPECT_TRUE(one.Until([&] { return !one.Shows("EmojiLockedScreen"); }));
}

TEST_F(Chat, ALostConnectionLeadsBackToTheBoardFromAnyOfItsScreens) {
  for (auto over : {EGameScreens::GROUP_CHAT, EGameScreens::EMOJI_LOCK_SCREEN}) {
    // The screen of the locked emojis is opened above the list of emojis, so in this round two
    // screens have to go when the connection is lost.
    if (over == EGameScreens::EMOJI_LOCK_SCREEN) Open(one, EGameScreens::EMOJI);
    Open(one, over);
    one.In([] { InternetReachability::Instance()->TurnOffNet = true; });
    ASSERT_TRUE(one.Until([&] { return one.Shows("NoInternetUiScreen"); }));
    one.In([] { InternetReachability::Instance()->TurnOffNet = false; });
    ASSERT_TRUE(one.Until([&] { return !one.Shows("NoInternetUiScreen"); }));
    one.Play(1);
    EXPECT_EQ(one.In([] { return ScreenFlow::Instance()->CurrentActiveScreen(); }), "LudoScreen");
    EXPECT_FALSE(one.Shows("EmojiScreen") || one.Shows("GroupChatScreen"));
  }
}

TEST(ChatText, KeepsWhatLanguagesAreWrittenWith) {
  // Types as a keyboard does, one character at a time. Validate gets what has been kept so far and
  // returns zero for a character to be dropped, so a later decision can depend on what came
  // before.
  auto leftOf = [](std::u32string_view typed) {
    std::u32string left;
    for (char32_t c : typed)
      if (char32_t kept = GroupChatScreen::Validate(FromCodePoints(left), int(left.size()), c)) left += kept;
    return FromCodePoints(left);
  };
  std::u32string_view words = U"a é ß ж 漢 ا َ ि ु 7 ? क्\u200Dष";
  EXPECT_EQ(leftOf(words), FromCodePoints(words));
  // Nothing here finds a letter to lean on. The accent, the joiner and the variation selector are
  // dropped along with the emojis, whereas the text above keeps its vowel signs, and its joiner
  // between two letters.
  EXPECT_EQ(leftOf(U"\u0301😂☀\U0001F3FB🤷\u200D♂\uFE0F🏴\U000E0067\U000E0062\U000E007F"), "");
  // A keycap is a digit followed by two marks. The marks go and the plain digit stays.
  EXPECT_EQ(leftOf(U"7\uFE0F\u20E3"), "7");
}

}  // namespace
