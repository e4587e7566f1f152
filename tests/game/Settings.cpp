/*
 * Plays through the settings and the pages around them as a player would, by taps, typing and the
 * back key, and checks the screens, the stored switches and the letters that reach the server.
 * SettingsPages supplies a new player who is online, and Banners adds messages pushed by the
 * server. Where a state would take long to reach by play, a test sets it directly inside In.
 * Reactions take game time, so most checks follow a Play, an Until or a step of the loop's clock.
 */
#include "app/Settings.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "account/AccountDeletion.h"
#include "account/ContactUsScreen.h"
#include "account/LoginManager.h"
#include "ads/facade/AdsManager.h"
#include "ads/mediation/AdController.h"
#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "app/PreferenceKeys.h"
#include "app/Scenes.h"
#include "city/CityRequests.h"
#include "city/MapAPIController.h"
#include "city/MapRecords.h"
#include "city/PlayersCity.h"
#include "city/StarMilestones.h"
#include "engine/Device.h"
#include "engine/core/Stage.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Scroll.h"
#include "home/LocalNotificationManager.h"
#include "menu/InGameNotificationUI.h"
#include "menu/PopupOrderManager.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "phone/LocalNotices.h"
#include "phone/WebView.h"
#include "settings/FeedbackForm.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"

using testing::HasSubstr;

namespace {

// A player at home, and what the server keeps of what they write.
struct SettingsPages : testing::Test {
  // GoogleTest builds the fixture anew for each test, so each begins with a Driver and a player of
  // its own.
  SettingsPages() {
    NewPlayer(game);
    game.Until([] { return InternetReachability::Instance()->IsOnline(); });
    game.Play(2);
  }
  // Goes straight to the screen without the way through the menu, then leaves half a second for it
  // to settle.
  void Open(EMenuScreens screen) {
    game.In([&] { ScreenFlow::Instance()->ShowScreen(screen); });
    game.Play(0.5);
  }
  // Waits for the screen instead of looking once, so it can follow directly on a tap. It gives
  // false when the wait runs out, and some callers use it just to wait.
  bool IsAt(const std::string& screen) {
    return game.Until([&] { return ScreenFlow::Instance()->CurrentActiveScreen() == screen; });
  }
  void Fill(const std::string& field, const std::string& text) {
    game.Tap(field);
    game.Type(text);
  }
  void FillLetter(const std::string& message) {
    Fill("IF_Email", "lena@example.com ");  // with the space that keyboards put behind words
    Fill("IF_Message", message);
    game.Back();  // ends the typing, and the letter stays
    // Reads the sum from the characters at 0 and 2, so it relies on two one-digit numbers with a
    // single character between them: "3+4" gives 7.
    std::string question = game.Text("Text_Question");
    std::string answer;  // as an Arabic keyboard writes it
    // Arabic-Indic digits are two bytes in UTF-8, D9 followed by A0 to A9. A sum of 7 becomes D9
    // A7, and 12 becomes D9 A1 D9 A2.
    for (char digit : std::to_string(question[0] - '0' + question[2] - '0'))
      answer += {'\xD9', char('\xA0' + digit - '0')};
    Fill("IF_Answer", answer);
  }
  // The last letter, with its kind before it.
  std::string Letter() {
    // The highest id is the newest letter. Without letters the result is empty, so a HasSubstr
    // check fails instead of reading a row that isn't there.
    auto letters = game.Server().database.Ask("SELECT kind, text FROM letters ORDER BY id DESC LIMIT 1");
    return letters.empty() ? "" : letters[0][0].Text() + " " + letters[0][1].Text();
  }
  Driver game;
};

TEST_F(SettingsPages, SwitchesStayAsThePlayerLeavesThem) {
  game.Tap("btn_Setting");
  EXPECT_TRUE(IsAt("SettingScreen"));
  struct {
    const char* button;
    EKey key;
    bool before;
  } switches[] = {{"BtnMusic", EKey::MUSIC, true},
                  {"BtnSfx", EKey::SFX, true},
                  {"BtnVib", EKey::VIBRATION, false},
                  {"BtnNotif", EKey::NOTIFICATION, true},
                  {"BtnChat", EKey::IS_CHAT_DISABLE, false}};
  // One tap must turn the stored value into the opposite of its starting value. IS_CHAT_DISABLE is
  // worded the other way round, so its false means that chat is on.
  for (auto& s : switches) {
    game.Tap(s.button);
    game.In([&] { EXPECT_EQ(Of<Device>().Protected().GetBool(NameOf(s.key)), !s.before) << s.button; });
  }
  // The values in memory must agree with the stored ones: the three that began true are now off,
  // the two that began false are on.
  game.In([] {
    auto& settings = Of<Settings>();
    EXPECT_FALSE(settings.musicOn || settings.sfxOn || settings.notifOn);
    EXPECT_TRUE(settings.vibOn && settings.isChatDisable);
  });
  game.Back();
  EXPECT_TRUE(IsAt("MainMenuScreen"));
}

TEST_F(SettingsPages, SwitchesKeepTheirSize) {
  game.Tap("btn_Setting");
  EXPECT_TRUE(IsAt("SettingScreen"));
  // Two presses in a row, because a scale wrongly taken over from the first would carry on into
  // the second. After a second of rest both the button and its icon have to be back at 1.
  for (int taps = 0; taps < 2; ++taps) game.Drag("BtnVib", {}, 0.1);  // a finger takes its time
  game.Play(1);
  for (auto part : {"BtnVib", "BtnVib/icon"}) EXPECT_FLOAT_EQ(game.Find(part)->Scale().x, 1) << part;
}

TEST(SettingsPage, SaysWhoThePlayerIsAlsoWhereThatIsHeardLate) {
  FarServer far;
  // The temporary Driver lives until the end of this statement. It creates the player and is gone
  // before the second Driver starts with the same far.phone.
  std::string id = NewPlayer(*std::make_unique<Driver>(far.phone));
  // Set after the player exists, so the delay falls on the start that is under test and not on the
  // sign-up.
  far.middleman.delay = 0.5;
  Driver game(far.phone);
  game.Tap("btn_Setting");
  game.Play(10);
  EXPECT_THAT(game.Text("playerID"), HasSubstr(far.server.players.Find(id)->profile.playerId));
  // The change goes out past the settings page, which has to take up the new name by itself once
  // the answer has come.
  game.In([] {  // as whoever leaves the editor before the answer
    auto wish = LoginManager::GetPlayerProfileData();
    wish.name = "Amira";
    LoginManager::Instance()->ChangeProfile(wish, {});
  });
  EXPECT_TRUE(game.Until([&] { return game.Text("playerName") == "Amira"; }));
}

TEST_F(SettingsPages, TheLanguageChangesAtAnyTime) {
  Open(EMenuScreens::SETTING);
  game.Tap("BtnChangeLanguage");
  game.Tap("Deutsch");
  game.Tap("confirmBtn");
  EXPECT_TRUE(game.Until([&] { return game.Shows("SettingScreen") && game.Text("language") == "Deutsch"; }));
}

TEST_F(SettingsPages, WhoSignsInFromThereCanLogOutAgain) {
  Open(EMenuScreens::SETTING);
  game.Tap("BtnLoginFB");
  // Leaving the sign-in page must not sign anyone in, so the same button can be used again right
  // after.
  game.Back();
  EXPECT_FALSE(game.Shows("SignInPage(Clone)"));
  game.Tap("BtnLoginFB");
  game.Tap("Amira");
  EXPECT_TRUE(game.Until([] { return ThePlayer().LoginType == ELoginType::FACEBOOK; }));
  // Used here just to wait for the menu. The popups that may follow a sign-in are then removed, so
  // that they don't cover the settings.
  IsAt("MainMenuScreen");
  game.Play(3);
  game.In([] { ScreenFlow::Instance()->RemoveAllActivePopups(); });
  Open(EMenuScreens::SETTING);
  // For a signed-in player the same button logs out. Login type and token both have to go, since a
  // token left behind would still belong to the old account.
  game.Tap("BtnLoginFB");
  EXPECT_TRUE(IsAt("LoginScreen"));
  game.In([] {
    EXPECT_EQ(ThePlayer().LoginType, ELoginType::NONE);
    EXPECT_EQ(CBestHttpNetworkManager::Instance()->m_AuthToken, "");
  });
}

TEST_F(SettingsPages, PagesOfTheWebLieOverTheGameUntilTheBackKey) {
  Open(EMenuScreens::SETTING);
  for (const char* button : {"BtnTerms", "BtnFAQ", "BtnMoregames", "BtnInsta"}) {
    game.Tap(button);
    EXPECT_TRUE(game.Until([&] { return game.Shows("WebPage(Clone)"); })) << button;
    // The page must be gone at once, as the check after the back key doesn't wait.
    game.Back();
    EXPECT_FALSE(game.Shows("WebPage(Clone)")) << button;
  }
  EXPECT_TRUE(IsAt("SettingScreen"));
  // An address of a local file has to be refused, which Show tells by returning false.
  EXPECT_FALSE(game.In([] { return Of<WebView>().Show("file:///etc/passwd"); }));
}

TEST_F(SettingsPages, TheRulesLeadToFairPlay) {
  Open(EMenuScreens::HOWTOPLAY);
  // Moves the rules to the position where BtnFairPlay can be tapped.
  game.In([&] { game.Find("RectContent")->Get<Scroll>()->SetPosition(1); });
  game.Tap("BtnFairPlay");
  EXPECT_TRUE(game.Until([&] { return game.Shows("CunductSummery(Clone)"); }));
  game.Tap("menuBtn");
  EXPECT_TRUE(game.Until([&] { return !game.Shows("CunductSummery(Clone)"); }));
  EXPECT_TRUE(IsAt("HowtoPlayRules"));
}

TEST_F(SettingsPages, ALetterIsCheckedAndReachesTheServer) {
  Open(EMenuScreens::SETTING);
  game.Tap("BtnSupport");
  FillLetter("My token is gone");
  // No subject is chosen yet, so the letter stays on the page and a message asks for one.
  game.Tap("Btn_Send");
  game.Play(0.5);
  EXPECT_EQ(game.Text("txtMessage"), "Please choose what it is about");
  game.Tap("Dd_IssuesList");
  // With the list open, the back key closes the list and not the page. The next tap on the same
  // list depends on that.
  game.Back();
  EXPECT_FALSE(game.Shows("option1"));
  game.Tap("Dd_IssuesList");
  game.Tap("option1");
  game.Tap("Btn_Send");
  EXPECT_TRUE(IsAt("SettingScreen"));
  EXPECT_THAT(Letter(), HasSubstr("feedback {"));
  EXPECT_THAT(Letter(), HasSubstr("My token is gone"));
  // The closing quote right behind the address shows that the space typed by FillLetter was cut
  // off.
  EXPECT_THAT(Letter(), HasSubstr("\"lena@example.com\""));
}

TEST_F(SettingsPages, WhoCantPlayComesBackFromTheLetterToTheReason) {
  game.In([] {
    OfPlayer<AccountDeletion>().accountState = ACCOUNT_STATE::BLOCKED;
    ScreenFlow::Instance()->ShowPopup(EPopup::ACCOUNT_DELBLOCKED);
  });
  game.Tap("contactBtn");
  EXPECT_TRUE(IsAt("ContactUsScreen"));
  game.Play(1);
  // The subject is already chosen for a player who comes from the blocked popup, without a tap on
  // the list.
  EXPECT_EQ(game.In([&] { return game.Find("Dd_IssuesList")->Get<DropDown>()->Chosen(); }), 4);
  game.Back();
  EXPECT_TRUE(game.Until([&] { return game.Shows("AccountBlockedDelPopUp(Clone)"); }));
}

TEST_F(SettingsPages, AfterFewStarsALetterTellsThem) {
  Open(EMenuScreens::RATEUS);
  // Children count from 0, so Child(2) is the third star and the letter says 3. Coming from the
  // rating also changes its kind from feedback to rating.
  game.In([&] { game.Find("rateButton")->Child(2)->Get<Button>()->Click(); });
  game.Tap("submitBtn");
  EXPECT_TRUE(IsAt("ContactUsScreen"));
  FillLetter("It could be faster, please");
  game.Tap("Dd_IssuesList");
  game.Tap("option5");
  game.Tap("Btn_Send");
  EXPECT_TRUE(IsAt("MainMenuScreen"));
  EXPECT_THAT(Letter(), HasSubstr("rating {"));
  EXPECT_THAT(Letter(), HasSubstr("\"stars\":3"));
}

TEST_F(SettingsPages, WhoWinsOftenIsAskedHowTheyLikeIt) {
  game.In([] {
    ThePlayer().RateUsWinIndex = 100;
    // Counts exactly as many wins as the configuration asks for. Together with the high
    // RateUsWinIndex this makes both questions due, so the test can see which comes first and that
    // the other waits.
    for (int i = 0; i < TheConfig().feedbackFormData.m_numberofmatches; ++i) FeedBackPopup::CountOnlineWin();
    PopupOrderManager::Instance()->AddPopupsToList();
  });
  EXPECT_TRUE(IsAt("RateUsScreen"));
  game.Play(1);
  game.In([&] { game.Find("rateButton")->Child(1)->Get<Button>()->Click(); });
  game.Tap("submitBtn");
  EXPECT_TRUE(IsAt("ContactUsScreen"));
  game.Back();
  game.Play(2);
  EXPECT_FALSE(game.Shows("FeedBackPopup(Clone)")) << "one question a visit is enough";
  // Stands for the next visit: the rating has been answered, so the feedback question gets its
  // turn. Closing it with the back key counts as having been asked, which the third call checks.
  game.In([] { PopupOrderManager::Instance()->AddPopupsToList(); });
  EXPECT_TRUE(game.Until([&] { return game.Shows("FeedBackPopup(Clone)"); }));
  game.Play(1);
  game.Back();
  EXPECT_TRUE(game.Until([] { return !ScreenFlow::Instance()->IsPopActive(); }));
  game.In([] { PopupOrderManager::Instance()->AddPopupsToList(); });
  game.Play(2);
  EXPECT_TRUE(IsAt("MainMenuScreen")) << "asked once";
  EXPECT_FALSE(game.Shows("FeedBackPopup(Clone)"));
}

TEST_F(SettingsPages, AfterManyStarsTheStoreOpens) {
  Open(EMenuScreens::RATEUS);
  // Child(3) is the fourth star. Three stars lead to a letter and four to the store, so the border
  // lies between them.
  game.In([&] { game.Find("rateButton")->Child(3)->Get<Button>()->Click(); });
  game.Tap("submitBtn");
  EXPECT_TRUE(IsAt("MainMenuScreen"));
  EXPECT_EQ(game.opened, "https://example.com/varnel");
  // The win index alone would make the question due again, but a rating already given must keep it
  // away.
  game.In([] {
    ThePlayer().RateUsWinIndex = 100;
    PopupOrderManager::Instance()->AddPopupsToList();
  });
  game.Play(2);
  EXPECT_TRUE(IsAt("MainMenuScreen")) << "nobody is asked what they have said";
}

TEST(Letters, NeedAnAddressAndSomeWords) {
  for (auto* good :
       {"lena@example.com", "a.b-c@mail.example.org", "me_too@10.0.0.1", "lena+varnel@1und2.example"})
    EXPECT_TRUE(ContactUsScreen::validateEmail(good)) << good;
  // In turn: nothing, no @, no domain, no name, a space inside, a domain without a dot, and a
  // domain that ends in one.
  for (auto* bad :
       {"", "lena", "lena@", "@example.com", "le na@example.com", "lena@example", "lena@example.com."})
    EXPECT_FALSE(ContactUsScreen::validateEmail(bad)) << bad;
  // The limit is 15 characters, with the space between the words counted: 8 + 1 + 5 is 14 and too
  // short, 7 + 1 + 7 is 15. Spaces alone don't count as a message, even 20 of them.
  EXPECT_FALSE(ContactUsScreen::validateMessage("fourteen signs"));
  EXPECT_TRUE(ContactUsScreen::validateMessage("fifteen letters"));
  EXPECT_FALSE(ContactUsScreen::validateMessage("                    "));
}

TEST_F(SettingsPages, TheFeedbackFormGoesOnceEverythingNeededIsAnswered) {
  game.In([] { ScreenFlow::Instance()->ShowPopup(EPopup::FEEDBACKPOPUP); });
  game.Tap("feedbackBtn");
  game.Until([&] { return game.Shows("FeedBackForm(Clone)"); });
  game.Play(0.5);
  auto canSend = [&] { return game.In([&] { return game.Find("SubmitBtn")->Get<Button>()->IsUsable(); }); };
  auto answer = [&](size_t question, size_t option) {
    game.In([&] {
      SceneObject& row = *game.Find("rows")->Child(question);
      row.FindBelow("FiveOptions")->Child(option)->Get<Toggle>()->SetOn(true);
    });
  };
  // Two choices for the same question are one answer, so the button stays unusable until the
  // second question has its own.
  answer(0, 4);
  answer(0, 3);
  EXPECT_FALSE(canSend());
  answer(1, 0);
  EXPECT_TRUE(canSend());

  // Closing it leads back to the question whether there is time.
  game.Back();
  EXPECT_TRUE(game.Until([&] { return !game.Shows("FeedBackForm(Clone)"); }));
  EXPECT_TRUE(game.Shows("FeedBackPopup(Clone)"));
  game.Tap("feedbackBtn");
  game.Until([&] { return game.Shows("FeedBackForm(Clone)"); });
  game.Play(0.5);
  // Index 4 is the last of the five options and reaches the server as "ans":"4".
  answer(0, 4);
  answer(1, 2);
  game.Tap("SubmitBtn");
  EXPECT_TRUE(
      game.Until([&] { return game.Shows("ThankYouPopUp(Clone)") && !game.Shows("FeedBackPopup(Clone)"); }));
  game.Tap("btnOk");
  EXPECT_TRUE(game.Until([] { return !ScreenFlow::Instance()->IsPopActive(); }));
  EXPECT_THAT(Letter(), HasSubstr("\"ans\":\"4\""));
  EXPECT_TRUE(game.In([] { return Of<Device>().Protected().GetBool("feedBackSubmitted"); }));
}

TEST(Feedback, CountsAlsoForWhoClosesItBeforeTheServerHasAnswered) {
  FarServer far;
  Driver game(far.phone);
  NewPlayer(game);
  game.Play(2);
  game.In([] { ScreenFlow::Instance()->ShowPopup(EPopup::FEEDBACKPOPUP); });
  game.Tap("feedbackBtn");
  game.Play(1);
  game.In([&] {
    for (size_t question : {0, 1})
      game.Find("rows")->Child(question)->FindBelow("FiveOptions")->Child(2)->Get<Toggle>()->SetOn(true);
  });
  // The submit goes out while the connection is harmed, and the form that sent it is closed at
  // once. When the harm ends a second later, the thanks must still come and the question must go,
  // so neither may depend on the form being open.
  far.middleman.harm = Middleman::Harm::Unheard;
  game.Tap("SubmitBtn");
  game.Tap("CloseBtn");
  game.Play(1);
  far.middleman.harm = Middleman::Harm::None;
  EXPECT_TRUE(game.Until([&] { return game.Shows("ThankYouPopUp(Clone)"); }));
  EXPECT_TRUE(game.Until([&] { return !game.Shows("FeedBackPopup(Clone)"); }));
}

struct Banners : SettingsPages {
  // The id is read inside the game, because ThePlayer belongs to the running application. The
  // server then sends to that id, with the type given by its name.
  void Push(Notification_Type type, NotificationData data) {
    std::string id = game.In([] { return ThePlayer().UserId(); });
    game.Server().live.Push(id, ESocketCallType::Notifications, InGameNotificationData{NameOf(type), data});
  }
  // An empty result means that no banner is showing, so Text isn't asked for a header that isn't
  // there.
  std::string Shown() { return game.Shows("InGameNotification(Clone)") ? game.Text("Header") : ""; }
};

TEST_F(Banners, ComeOneAfterAnotherTheGoalsFirst) {
  using enum Notification_Type;
  Push(KILL_CHEST, {.target = 5, .targetAchieved = 7});  // says nothing and holds up nobody
  Push(KILL_CHEST, {.target = 5, .targetAchieved = 10});
  Push(XP_LEVEL_UP, {.level = 12});
  Push(DAILY_GOAL, {.name = "Win 2 matches", .target = 5, .targetAchieved = 3});
  Push(DAILY_GOAL, {.name = "Win 3 matches", .target = 3, .targetAchieved = 3});
  std::vector<std::string> seen;
  // Looks every 0.1 seconds for 16 seconds and notes a header only when it differs from the last
  // one noted, so a banner that stands for a while counts once. The chest was pushed first and is
  // seen last.
  for (int i = 0; i < 160; ++i) {
    game.Play(0.1);
    if (auto now = Shown(); !now.empty() && (seen.empty() || seen.back() != now)) seen.push_back(now);
  }
  EXPECT_THAT(seen, testing::ElementsAre("Daily Goal Completed", "Level Upgraded", "Kill chest ready"));
}

TEST_F(Banners, BeginAnewBehindAnAd) {
  game.Until([] { return AdController::Instance()->IsAdAvailable(AdType::INTERSTITIAL); });
  Push(Notification_Type::DAILY_GOAL, {.name = "Win 3 matches", .target = 3, .targetAchieved = 3});
  game.Play(1);
  ASSERT_EQ(Shown(), "Daily Goal Completed");
  game.In([] {
    auto ads = AdsManager::Instance();
    EXPECT_TRUE(ads->Show_InterstitialAd({ads.get(), [](AdStatus) {}}));
  });
  // Ten seconds are longer than a banner stands. After the ad is closed it still shows at 3
  // seconds and is gone at 5, so its time must have started again.
  game.Play(10);
  game.Tap("btnClose");
  game.Play(3);
  EXPECT_EQ(Shown(), "Daily Goal Completed");
  game.Play(2);
  EXPECT_EQ(Shown(), "");
}

TEST_F(Banners, TellOfAMilestoneOnlyWhenItIsReached) {
  // Looks directly after the profile event, then plays 5 seconds so that this banner is gone
  // before the next call and can't be taken for a new one.
  auto isTold = [&](int stars) {
    game.In([&] {
      ThePlayer().stars = stars;
      LoginManager::Instance()->onProfile();
    });
    bool told = Shown() == "Reward Unlocked";
    game.Play(5);
    return told;
  };
  game.In([] {
    OfPlayer<StarMilestones>().StarMilestone.data = {{10, {}}, {20, {}}};
    ThePlayer().stars = 0;
    CityRequests::Instance()->onStarMilestones();
  });
  // With milestones at 10 and 20, 9 reaches none, 11 passes the first, 12 adds nothing, and
  // exactly 20 already counts as reached.
  EXPECT_FALSE(isTold(9));
  EXPECT_TRUE(isTold(11));
  EXPECT_FALSE(isTold(12));
  EXPECT_TRUE(isTold(20));
  EXPECT_FALSE(isTold(99)) << "there is none above";
}

TEST_F(Banners, TellOfTheBankOnceItIsFull) {
  game.In([] {
    auto& bank = OfPlayer<PlayersCity>().bankData.emplace();
    bank.isBuilt = true;
    bank.capacity = 100;
    bank.balance = 60;
    bank.perHrEarn = 40;
    // In seconds. The bank lacks 40 and the next payment brings 40, so it is full after 120
    // seconds: nothing shows at 110, the banner does at 121.
    bank.nextCollectTime = 120;
    MapAPIController::Instance()->onUpdateBankData();
  });
  game.Play(110);
  EXPECT_EQ(Shown(), "");
  game.Play(11);
  EXPECT_EQ(Shown(), "Storage Full");
}

// The same kind of push shows "Level Upgraded" when notifications are on.
TEST_F(Banners, AreSilentWhenSwitchedOff) {
  game.In([] { Of<Settings>().notifOn = false; });
  Push(Notification_Type::XP_LEVEL_UP, {.level = 12});
  game.Play(1);
  EXPECT_EQ(Shown(), "");
}

TEST_F(SettingsPages, ThePhoneRemindsWhoIsAway) {
  std::vector<std::string> reminded;
  game.In([&] {
    OfPlayer<PlayersCity>().bankData->isBuilt = true;
    Of<LocalNotices>().shows = [&](auto& notice) { reminded.push_back(notice.title); };
    // Pausing twice without a return must not plan the reminders twice, as the expected list holds
    // each title once.
    Of<Stage>().Pause(true);
    Of<Stage>().Pause(true);
  });
  // A day and an hour on the loop's clock, enough for what comes daily to fall due.
  game.TheLoop().Advance(25 * 3600);
  EXPECT_THAT(reminded, testing::UnorderedElementsAre("Bank capacity full", "Daily goals has reset",
                                                      "Daily reward is ready"));
  reminded.clear();
  // Coming back has to withdraw what the pause had planned, so another 25 hours bring nothing.
  game.In([] {
    Of<Stage>().Pause(true);
    Of<Stage>().Pause(false);
  });
  game.TheLoop().Advance(25 * 3600);
  EXPECT_TRUE(reminded.empty());
}

TEST(Reminders, OfTheBankComeWhenItIsFull) {
  auto minutes = [](int capacity, int balance, int perHour, int next) {
    BankData bank;
    bank.capacity = capacity;
    bank.balance = balance;
    bank.perHrEarn = perHour;
    bank.nextCollectTime = next;
    return LocalNotificationManager::GetRemainingForBankFull(bank);
  };
  // 600 are missing at 100 an hour, which takes six payments. The first comes in 1800 seconds, or
  // 30 minutes, and five more hours add 300, making 330.
  EXPECT_EQ(minutes(1000, 400, 100, 1800), 330);
  EXPECT_LT(minutes(1000, 1000, 100, 600), 1);
  EXPECT_LT(minutes(1000, 1000, 0, 600), 1);
  // A bank that earns nothing gives less than a minute as well, though it isn't full, and the rate
  // of 0 must not upset the calculation.
  EXPECT_LT(minutes(1000, 400, 0, 600), 1);
}

}  // namespace
