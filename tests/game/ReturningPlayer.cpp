/*
 * Checks which popups a player meets on coming back: that each can be left, that they come in
 * order, are told once, and aren't lost when the connection or a screen is in the way. Many tests
 * call ComeHome first, which brings a player into the menu and keeps the configured popup order,
 * and then Begin, which makes chosen popups due and queues only those. Others leave the queue
 * alone: they have the operator or the server change the account, often between two starts on the
 * same folder, and look at what the game shows.
 */
#include <gtest/gtest.h>

#include "account/AccountNotices.h"
#include "account/LoginManager.h"
#include "account/PlayerSession.h"
#include "app/AppNotices.h"
#include "app/ConfigLoader.h"
#include "app/OfPlayer.h"
#include "app/SceneTransition.h"
#include "app/TutorialProgress.h"
#include "base/Files.h"
#include "city/MapAPIController.h"
#include "engine/Device.h"
#include "home/FeaturePopups.h"
#include "lobby/LobbieConfigManager.h"
#include "match/setup/RunningMatch.h"
#include "menu/InsufficientPopups.h"
#include "menu/LastMatch.h"
#include "menu/PopupOrderManager.h"
#include "menu/Promotion.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "rewards/CPendingRewaredVideoPopUp.h"
#include "rewards/RewardVideos.h"
#include "server/Operator.h"
#include "server/PlayerNotices.h"
#include "social/Reports.h"
#include "social/SocialRequests.h"
#include "store/StoreOffer.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"

// What players are shown when they come back.
namespace {

// Sets the bank to built and level 1 on each call, so whatever should differ has to be set on the
// result, as TheBank().isBuilt = false does. It changes the running game and is therefore called
// from within game.In.
BankData& TheBank() {
  auto& bank = OfPlayer<PlayersCity>().bankData;
  if (!bank) bank.emplace();
  bank->isBuilt = true;
  bank->level = 1;
  return *bank;
}

// What makes a popup due and how it is left. The function is a plain pointer, so its lambda can't
// capture anything and reaches the game through its globals.
struct Notice {
  POPUPORDER kind;
  const char *popup, *button;
  void (*comes)();
  bool stays = false;  // the back key doesn't close it
};

// Three have nothing to prepare or little more than the entry that Begin switches on. The others
// set the state in which the popup is due, and they must do so again each time, because one test
// goes through the whole table three times in the same game.
const Notice kNotices[] = {
    {POPUPORDER::SoftUpdate, "AppSoftUpdatePopUp", "laterBtn", [] {}, true},
    {POPUPORDER::WhatsNew, "AfterUpdatePopUp", "laterBtn", [] { Of<AppNotices>().PopupAfterUpdate = true; },
     true},
    {POPUPORDER::UnderMaintenance, "UnderMaintenacePopUp", "closeBtn", [] {}, true},
    {POPUPORDER::AccountBlock, "BlockPlayerPopUp", "closeBtn", [] { ThePlayer().reportedStatus = 2; }},
    {POPUPORDER::ReportPlayer, "ReportPlayerPopUp", "ignoreBtn",
     [] { OfPlayer<Reports>().reportedPlayerData.data.popUpSeen = 2; }},
    {POPUPORDER::FBLoginReward, "FbLoginRewardPopUp", "Btn_Ok",
     [] {
       OfPlayer<PlayerSession>().loginStreak.data.fbLoginReward =
           FbLoginReward{.Gems = 25, .IsFbReward = true};
     }},
    {POPUPORDER::refundPopup, "RefundPopup", "OkayBtn",
     [] { OfPlayer<PlayerSession>().loginStreak.data.showRefundPopup = true; }},
    {POPUPORDER::rewardedvideoPopup, "PendingRewaredVideoPopUp", "okayBtn",
     [] { OfPlayer<PendingVideoReward>().showRewardVideoPopup = true; }},
    {POPUPORDER::FTUELoginWithFbPopUp, "FTUELoginWithFbPopUp", "Btn_Guest",
     [] { Of<Device>().Protected().Set(kSignInOffer, true); }},
    {POPUPORDER::StoreOfferPopup, "StoreOfferPopUp", "closeBtn",
     [] {
       ThePlayer().offerPack = 1;
       Of<StoreOffer>().showStoreOfferPopup = true;
     }},
    {POPUPORDER::PreviousGameInfo, "PreviousGameSummery", "OkBtn",
     [] { OfPlayer<RunningMatch>().isLastGame = true; }},
    {POPUPORDER::feedBackPopup, "FeedBackPopup", "closeBtn",
     [] { Of<Device>().Protected().Set("ShowFeedbackForm", true); }},
    {POPUPORDER::BuildButtonPopupFTUE, "BuildButtonPopUp", "closeButton",
     [] {
       // Removes what the device remembers of earlier showings, which would otherwise count
       // against the second and third round.
       Of<Device>().Protected().Delete("BuildButtonPopupCount");
       ThePlayer().bricks = 30;
       TheBank().isBuilt = false;
     }},
    {POPUPORDER::GenericFeaturePopup, "GenericFeaturePopup", "closeBtn",
     [] {
       Of<Device>().Protected().Delete("SHIELD_ALERT");
       OfPlayer<Promotion>() = {};
       // Set after TheBank has made the bank built, so that a bank without a shield is what the
       // prompt finds.
       TheBank().currentShield = 0;
       ThePlayer().energies = 3;
     }},
};

// The menu, with a queue in which only these kinds stand.
class ReturningPlayer : public testing::Test, protected Installation {
 protected:
  // The account is changed on the server first and then fetched by the game, so both agree. Find's
  // result is copied here, so the change counts only once it is saved. A failed assertion leaves
  // only this method, not the test that called it.
  void ComeHome(Driver& game) {
    auto player = *game.Server().players.Find(NewPlayer(game));
    player.profile.totalMatches = 1;
    game.Server().players.Save(player);
    ASSERT_TRUE(game.Until([] { return InternetReachability::Instance()->IsOnline(); }));
    game.In([] { LoginManager::Instance()->GetUserProfile(); });
    game.Play(3);
    // Copied before any Begin replaces the order in the game, so that each Begin can choose from
    // the full list.
    configured = game.In([] { return *ConfigLoader::Instance()->gameConfig.newPopupOrder.popupOrder; });
  }
  // The outer loop runs over the configured entries, so the queue has their order and not that of
  // the argument. A kind that isn't configured drops out without a word, and the test then waits
  // in vain for its popup.
  void Begin(Driver& game, std::initializer_list<const Notice*> notices) {
    std::vector<PopupData> order;
    for (auto entry : configured)
      for (auto notice : notices)
        if (entry.priority == notice->kind) {
          // Switched on, whatever the configuration says.
          entry.active = 1;
          if (entry.updateInfo)
            entry.updateInfo->version = notice->kind == POPUPORDER::WhatsNew ? "0.1" : "99.0";
          order.push_back(entry);
        }
    game.In([&] {
      // The states are set before the queue is filled, so that they already hold when the popups
      // are added.
      for (auto notice : notices) notice->comes();
      ConfigLoader::Instance()->gameConfig.newPopupOrder.popupOrder = order;
      PopupOrderManager::Instance()->AddPopupsToList();
    });
  }
  // Popups are made from prefabs, and such an object carries "(Clone)" behind the prefab's name.
  static bool Shows(Driver& game, const Notice& notice) {
    return game.Shows(std::string(notice.popup) + "(Clone)");
  }
  // Both have to hold: the queue may be empty while its last popup is still open, and between two
  // popups none is open although more are waiting.
  static bool IsThrough(Driver& game) {
    return game.In(
        [] { return !PopupOrderManager::Instance()->Head() && !ScreenFlow::Instance()->IsPopActive(); });
  }
  std::vector<PopupData> configured;
};

TEST_F(ReturningPlayer, LeavesEveryNoticeByItsButtonTheBackKeyAndWithoutAConnection) {
  Driver game;
  ComeHome(game);
  // All three ways run in one game, so each popup must leave a state in which the next can come.
  for (const char* way : {"button", "back key", "lost connection"}) {
    SCOPED_TRACE(way);
    bool isLost = std::string(way) == "lost connection";
    for (auto& notice : kNotices) {
      SCOPED_TRACE(notice.popup);
      Begin(game, {&notice});
      ASSERT_TRUE(game.Until([&] { return Shows(game, notice); }));
      game.Play(1);
      if (isLost) {
        game.StopServer();
        ASSERT_TRUE(game.Until([] { return !InternetReachability::Instance()->IsReachable(); }));
        // Losing the connection must not take the popup away; the player still leaves it by its
        // button below.
        EXPECT_TRUE(Shows(game, notice));
      }
      if (std::string(way) == "back key") {
        game.Back();
        game.Play(1);
        // The back key closes it, except where the table says that it stays; the button below then
        // closes those.
        EXPECT_EQ(Shows(game, notice), notice.stays);
      }
      if (Shows(game, notice)) game.Tap(notice.button);
      // Has to be waited for, or the next Begin would meet a queue that isn't finished.
      EXPECT_TRUE(game.Until([&] { return IsThrough(game); }));
      if (isLost) {
        game.StartServer();
        ASSERT_TRUE(game.Until([] { return InternetReachability::Instance()->IsOnline(); }));
        game.Play(1);
      }
      // The notice about a blocked account has set this to 2, which would otherwise still hold for
      // the notices after it.
      game.In([] { ThePlayer().reportedStatus = 0; });
    }
  }
}

TEST_F(ReturningPlayer, IsShownOneNoticeAfterTheOtherInTheConfiguredOrder) {
  Driver game;
  ComeHome(game);
  // The search in the array gives a pointer to the entry, which Begin can take as it is.
  auto find = [](POPUPORDER kind) { return std::ranges::find(kNotices, kind, &Notice::kind); };
  auto offer = find(POPUPORDER::StoreOfferPopup), news = find(POPUPORDER::WhatsNew),
       refund = find(POPUPORDER::refundPopup);
  // Given in another order than expected below, so the test fails if the queue follows the
  // argument.
  Begin(game, {offer, news, refund});
  for (auto notice : {news, refund, offer}) {
    if (notice == offer) {
      // The offer was queued with the others, but the queue ends without it having been shown;
      // only a second Begin with the offer alone brings it.
      EXPECT_TRUE(game.Until([&] { return IsThrough(game); })) << "an offer comes alone";
      Begin(game, {offer});
    }
    EXPECT_TRUE(game.Until([&] { return Shows(game, *notice); }));
    // Exactly one of the three is open at a time.
    for (auto other : {news, refund, offer}) EXPECT_EQ(Shows(game, *other), other == notice);
    game.Tap(notice->button);
  }
  EXPECT_TRUE(game.Until([&] { return IsThrough(game); }));
}

TEST_F(ReturningPlayer, HearsTheNewsAfterAQuestionAboutTheAccount) {
  Driver game;
  ComeHome(game);
  auto refund = std::ranges::find(kNotices, POPUPORDER::refundPopup, &Notice::kind);
  auto ask = [&](bool isAsked) { game.In([&] { Of<AccountNotices>().disconnectedPopupActive = isAsked; }); };
  ask(true);
  Begin(game, {refund});
  game.Play(3);
  // The refund is due and queued, yet waits as long as the question is open. Once that is over it
  // comes by itself, without another Begin.
  EXPECT_FALSE(Shows(game, *refund));
  ask(false);
  EXPECT_TRUE(game.Until([&] { return Shows(game, *refund); }));
}

TEST_F(ReturningPlayer, HearsTheNewsAlsoWhenTheServerAnswersNonsenseAboutAMatch) {
  Driver game;
  ComeHome(game);
  // From now on the server answers the question about a running match with a bare string where the
  // game expects an object.
  game.Server().Add({{}, {{ESocketCallType::RunningGame, [](Call&) { return Json("nonsense"); }}}, {}});
  auto refund = std::ranges::find(kNotices, POPUPORDER::refundPopup, &Notice::kind);
  Begin(game, {refund});
  game.In([&] {
    auto& order = *ConfigLoader::Instance()->gameConfig.newPopupOrder.popupOrder;
    // Begin has already filled the queue from an order without this entry, so the popups have to
    // be added again after it.
    order.push_back({.priority = POPUPORDER::ResumeGameOnAppKill, .active = 1});
    PopupOrderManager::Instance()->AddPopupsToList();
  });
  EXPECT_TRUE(game.Until([&] { return Shows(game, *refund); }));
}

TEST_F(ReturningPlayer, IsRemindedOfAFullBankInAQuietMomentAndOnceADay) {
  Driver game;
  ComeHome(game);
  auto prompt = std::ranges::find(kNotices, POPUPORDER::GenericFeaturePopup, &Notice::kind);
  auto comeWithAFullBank = [&] {
    // Takes kind, popup and button from the table but prepares another state: the bank is full and
    // has a shield, and the coins are just enough for the first lobby's bet.
    Notice full{
        prompt->kind, prompt->popup, prompt->button, [] {
          OfPlayer<Promotion>() = {};
          auto& bank = TheBank();
          bank.capacity = bank.balance = 100;
          bank.currentShield = 1;
          ThePlayer().coins = LobbieConfigManager::CurrentLobbies().PUBLIC.CLASSIC->front().betCoins;
          ThePlayer().energies = 1;
          // All others were shown today.
          for (auto state : {PromotionStates::OUT_OF_COINS_BANK, PromotionStates::OUT_OF_COINS_RAID,
                             PromotionStates::OUT_OF_COINS_REWARDED_VIDEOS, PromotionStates::BANK_UPGRAGE})
            Of<Device>().Protected().Set(NameOf(state), TheLoop().UtcMilliseconds());
        }};
    Begin(game, {&full});
  };
  comeWithAFullBank();
  // Nothing within the first 10 seconds, but after 25 it has to be there.
  game.Play(10);
  EXPECT_FALSE(Shows(game, *prompt)) << "the player has just come";
  game.Play(15);
  ASSERT_TRUE(Shows(game, *prompt));
  game.Tap(prompt->button);
  // Prepares the same state again. This clears Promotion, but not what the device remembers of the
  // full bank, so another 30 seconds bring nothing.
  comeWithAFullBank();
  game.Play(30);
  EXPECT_FALSE(Shows(game, *prompt)) << "that was today";
}

// Each of these also leads to a match, but only one of them wants the player to begin one.
TEST_F(ReturningPlayer, WhatAPromptHasLedToIsCountedForThatPromptAlone) {
  using enum PromotionStates;
  // A new game for each of the two, so that neither the device's memory nor the analytics of the
  // first reach the second.
  for (auto due : {SHIELD_ALERT, OUT_OF_COINS_BANK}) {
    Driver game;
    ComeHome(game);
    // Popup and button stay empty, because Begin uses only the kind and the function. The state
    // suits both prompts: the bank is full and without a shield.
    Notice prompt{POPUPORDER::GenericFeaturePopup, "", "", [] {
                    OfPlayer<Promotion>() = {};
                    auto& bank = TheBank();
                    bank.capacity = bank.balance = 100;
                    bank.currentShield = 0;
                    ThePlayer().energies = 1;
                    ThePlayer().coins =
                        LobbieConfigManager::CurrentLobbies().PUBLIC.CLASSIC->front().betCoins;
                  }};
    game.In([&] {
      // Marks all states but one as shown just now, so only the one under test can still come up.
      for (auto state : AllOf<PromotionStates>())
        if (state != due) Of<Device>().Protected().Set(NameOf(state), TheLoop().UtcMilliseconds());
    });
    Begin(game, {&prompt});
    game.Tap("button2");
    game.Play(1);
    // The button may lead to the store or to the menu. These two lines bring the player from
    // either to the lobby, so both prompts end in the start of a match.
    if (game.Shows("StoreScreen")) game.Tap("home");
    if (game.Shows("MainMenuScreen")) game.Tap("btnOnline2P");
    game.Tap("btnPlay");
    game.Play(1);
    auto told = *Files::Read(game.Data() + "/analytics.jsonl");
    // The event must be in the file for the shield prompt and must be missing for the other,
    // although a match was begun after both.
    EXPECT_EQ(told.find("shield_alert_playludo_gamestart") != told.npos, due == SHIELD_ALERT);
  }
}

TEST_F(ReturningPlayer, IsAskedForARatingOnceAndHearsTheRestTheNextTime) {
  Driver game;
  ComeHome(game);
  // Has no popup name, since the rating is a screen of its own and is looked for without
  // "(Clone)".
  Notice rating{POPUPORDER::RateUs, "", "", [] { ThePlayer().RateUsWinIndex = 10; }};
  auto feedback = std::ranges::find(kNotices, POPUPORDER::feedBackPopup, &Notice::kind);
  Begin(game, {&rating, feedback});
  EXPECT_TRUE(game.Until([&] { return game.Shows("RateUsScreen"); }));
  game.Play(1);
  game.Back();
  game.Play(1);
  // The rating ends this round: the feedback stood in the same queue and still doesn't come.
  EXPECT_FALSE(Shows(game, *feedback));
  // Sets RateUsWinIndex to 10 again, so the rating would be due once more. That it stays away and
  // the feedback comes shows that the first time was remembered.
  Begin(game, {&rating, feedback});
  EXPECT_TRUE(game.Until([&] { return Shows(game, *feedback); }));
  EXPECT_FALSE(game.Shows("RateUsScreen"));
}

TEST_F(ReturningPlayer, LearnsHowALeftMatchStands) {
  using enum ELUDO_GAME_STATUS;
  // What the server tells of a match and what the game should make of it: goesOn is compared with
  // isRunningGame, isNews with isLastGame. A place of -1 stands for none yet, and places count
  // from 0.
  struct Case {
    const char* what;
    ELUDO_GAME_STATUS status;
    int seats, place, bricks;
    bool goesOn, isNews;
  };
  // A result isn't news while the player's own part still goes on, nor for the first of two who
  // won no bricks. With 4 bricks the same place is news, and so is the last place of three without
  // any.
  const Case cases[] = {
      {"still waits for players", WAITING, 2, -1, 0, true, false},
      {"still plays", RUNNING, 4, -1, 0, true, false},
      {"others still play", RUNNING, 4, 1, 3, false, true},
      {"won something", COMPLETED, 2, 0, 4, false, true},
      {"won nothing as the first of two", COMPLETED, 2, 0, 0, false, false},
      {"came last of three", COMPLETED, 3, 2, 0, false, true},
  };
  Driver game;
  ComeHome(game);
  game.In([&] {
    for (auto& [what, status, seats, place, bricks, goesOn, isNews] : cases) {
      SCOPED_TRACE(what);
      // Cleared for each case, or a result seen in the case before could hide this one.
      Of<Device>().Protected().Set("PlayerSeenResult", false);
      CheckResumeGame answer;
      // The description also serves as the table's id, so each case is a different table and only
      // the second Take meets a known one.
      answer.data.tableId = what;
      answer.data.gameStatus = status;
      answer.data.players.resize(size_t(seats));
      // The player sits in the second seat, so a case needs at least two. The reference is taken
      // after the resize, which could otherwise leave it dangling.
      auto& own = answer.data.players[1];
      own._userId = ThePlayer().UserId();
      own.status = EPlayerState::PLAYING;
      own.winIndex = place;
      own.wonBricks = bricks;
      auto& match = OfPlayer<RunningMatch>();
      match.Take(answer);
      EXPECT_EQ(match.isRunningGame, goesOn);
      EXPECT_EQ(match.isLastGame, isNews);
      match.Take(answer);
      EXPECT_FALSE(match.isLastGame) << "each table's result is told once";
    }
  });
}

TEST_F(ReturningPlayer, LearnsWhatTheServerWasTold) {
  // Works on the same folder as the games. In this test no game is running while the order is
  // given, so the player learns of it at the next start.
  auto order = [&](const char* word) {
    std::string answer;
    EXPECT_TRUE(Operator(data, Engine::Folder() + "/assets").Do({word}, answer)) << answer;
  };
  { NewPlayer(*std::make_unique<Driver>(Start{.data = data})); }
  const std::pair<const char*, const char*> cases[] = {{"warn", "ReportPlayerPopUp(Clone)"},
                                                       {"refund", "RefundPopup(Clone)"}};
  for (auto& [word, popup] : cases) {
    SCOPED_TRACE(word);
    order(word);
    // Two starts on one folder. Nobody taps the popup's button in the first, so having been shown
    // must be enough for it not to come again.
    for (bool again : {false, true}) {
      Driver game({.data = data});
      ASSERT_TRUE(game.Until([] { return InternetReachability::Instance()->IsOnline(); }));
      game.Play(5);
      EXPECT_EQ(game.Shows(popup), !again) << "it is told once";
    }
  }
}

TEST_F(ReturningPlayer, HearsAtTheNextStartWhatTheGameHadNoTimeToSay) {
  auto order = [&](const char* word) {
    std::string answer;
    EXPECT_TRUE(Operator(data, Engine::Folder() + "/assets").Do({word}, answer)) << answer;
  };
  NewPlayer(*std::make_unique<Driver>(Start{.data = data}));
  order("refund");
  {
    Driver game({.data = data});
    // Closed as soon as the menu is reached, before the refund can be told; the next start has to
    // tell it.
    game.Until([] { return IsIn(EScene::Menu); });
  }
  {
    Driver game({.data = data});
    game.Tap("RefundPopup(Clone)/panel/OkayBtn");
    game.Tap("btnBrassmoor");
    game.Until([] { return IsIn(EScene::Map); });
    // The warning arrives while the player is on the map. The profile is fetched there, and the
    // game closes 3 seconds later, so the last start has to show what was still open.
    order("warn");
    game.In([] { LoginManager::Instance()->GetUserProfile(); });
    game.Play(3);
  }
  Driver game({.data = data});
  EXPECT_TRUE(game.Until([&] { return game.Shows("ReportPlayerPopUp(Clone)"); }));
}

TEST(ReturningPlayerFromAfar, IsWarnedAlthoughTheFirstAnswerIsLost) {
  FarServer far;
  { NewPlayer(*std::make_unique<Driver>(far.phone)); }
  std::string answer;
  ASSERT_TRUE(Operator(far.data + "/server", ASSETS).Do({"warn"}, answer)) << answer;
  // Limits the harm to this one call, so signing in and the profile come through. Set only after
  // the player exists and has been warned.
  far.middleman.only = NetworkConstant::report_popup;
  far.middleman.harm = Middleman::Harm::Doubled;
  Driver game(far.phone);
  EXPECT_TRUE(game.Until([&] { return game.Shows("ReportPlayerPopUp(Clone)"); }));
}

TEST_F(ReturningPlayer, IsWarnedAlsoWhenTwoProfilesTellOfIt) {
  Driver game({.data = data});
  std::string player = NewPlayer(game);
  game.Play(2);
  Warn(game.Server().players, *game.Server().players.Find(player));
  // Both checks are sent off without any time played between them, so the second leaves before the
  // game can have dealt with an answer to the first. The profile fetched half a second later tells
  // of the warning once more.
  game.In([] {
    PopupOrderManager::Instance()->AwaitProfile();
    ThePlayer().reportedStatus = 1;
    for (int i = 0; i < 2; ++i) SocialRequests::Instance()->CheckReportPlayerStatus();
  });
  game.Play(0.5);
  game.In([] { LoginManager::Instance()->GetUserProfile(); });
  EXPECT_TRUE(game.Until([&] { return game.Shows("ReportPlayerPopUp(Clone)"); }));
}

TEST_F(ReturningPlayer, WhoCameWithoutAConnectionHearsTheNewsOnceItIsThere) {
  { NewPlayer(*std::make_unique<Driver>(Start{.data = data})); }
  std::string answer;
  ASSERT_TRUE(Operator(data, Engine::Folder() + "/assets").Do({"refund"}, answer)) << answer;
  // The refund is already booked, but the game starts without a server and can't know of it yet.
  Driver game({.data = data, .server = false});
  ASSERT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
  game.Tap("btnComputer");
  game.Play(10);
  game.StartServer();
  // The connection comes while the player is choosing a match against the computer. The news has
  // to wait there and may come only once the back key leads out.
  game.Play(10);
  EXPECT_TRUE(game.Shows("VsComputerScreen")) << "nobody is taken out of what they choose";
  game.Back();
  EXPECT_TRUE(game.Until([&] { return game.Shows("RefundPopup(Clone)"); }));
}

TEST_F(ReturningPlayer, IsNotStoppedOnTheWayToTheNextMatch) {
  Driver game;
  ComeHome(game);
  auto refund = std::ranges::find(kNotices, POPUPORDER::refundPopup, &Notice::kind);
  // Set before the scene changes, because it decides that the menu opens with the online lobby
  // instead of the main screen.
  game.In([] { TheLastMatch().GotoMenuMode = EGameType::ONLINE; });
  // Queued before the scene change, so the test also shows that the queue outlasts it.
  Begin(game, {refund});
  game.In([] { SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::None); });
  ASSERT_TRUE(game.Until([&] { return game.Shows("OnlineMultiplayerLobbyScreen"); }));
  game.Play(5);
  EXPECT_FALSE(Shows(game, *refund));
  game.Back();
  EXPECT_TRUE(game.Until([&] { return Shows(game, *refund); }));
}

TEST_F(ReturningPlayer, WithoutEnergyIsGivenSomeOnceADay) {
  Driver game({.data = data});
  ComeHome(game);
  auto energy = [&] { return game.In([] { return ThePlayer().energies; }); };
  // Changes the account on the server's side while the game runs, so the profile has to be fetched
  // before the game can see the new state.
  auto order = [&](const char* word) {
    std::string answer;
    EXPECT_TRUE(Operator(data, Engine::Folder() + "/assets").Do({word}, answer)) << answer;
    game.In([] { LoginManager::Instance()->GetUserProfile(); });
    game.Play(2);
  };
  // Tells whether the popup offers energy, and leaves it open. The caller has to close it before
  // asking again, as the back key does below.
  auto ask = [&] {
    game.In(
        [] { InsufficientPopup::Show(InsufficientCurrencyType::Energy, popuplistForInsufficient::bank); });
    game.Play(1);
    return game.Shows("btnGo");
  };
  order("no-energy");
  EXPECT_EQ(energy(), 0);
  ASSERT_TRUE(ask());
  game.Tap("btnGo");
  // Waits for both, the one energy and the closed popup.
  EXPECT_TRUE(game.Until([&] { return energy() == 1 && !game.Shows("InsufficientPopup(Clone)"); }));
  // Takes the energy away again on the same day: the popup then comes without its button, until
  // the operator's new day brings it back.
  order("no-energy");
  EXPECT_FALSE(ask()) << "not twice a day";
  game.Back();
  game.Play(1);
  order("new-day");
  EXPECT_TRUE(ask());
}

TEST_F(ReturningPlayer, WhoLacksCoinsSeesTheWaysThatAreOpen) {
  Driver game;
  ComeHome(game);
  // Sets the balance before the popup opens and reads the button within the same call, so no time
  // passes in which the popup could change. The popup stays open.
  auto usable = [&](int coinsInBank) {
    return game.In([&] {
      TheBank().balance = coinsInBank;
      InsufficientCurrencyPopup::Show(InsufficientCurrencyType::Coins);
      auto popup = ScreenFlow::Instance()->GetLastPopup();
      return popup->Object().FindBelow("toBank")->Get<Button>()->IsUsable();
    });
  };
  EXPECT_FALSE(usable(0));
  // The first popup has to be gone before the second opens, since usable looks at the last one.
  game.Play(1);
  game.Back();
  game.Play(1);
  EXPECT_TRUE(usable(100));
  // The other way out leads to the map and there to the popup for building a ship.
  game.Tap("toRaid");
  EXPECT_TRUE(game.Until([] { return IsIn(EScene::Map); }));
  EXPECT_TRUE(game.Until([&] { return game.Shows("BuildShipPopup"); }));
}

}  // namespace
