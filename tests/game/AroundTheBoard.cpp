/*
 * Plays through menus and matches as a new player would, mostly by tapping, and checks what
 * surrounds the board: settings, music, questions before leaving, store, offers, lost connection
 * and analytics. Setting up ends in the menu, and a test that needs a match calls Begin, which
 * returns when the dice can be thrown. Where taps can't bring about a state, such as an empty
 * purse or a won seat, it is written straight into the game's objects, and the screen is given
 * time to follow.
 */
#include <gtest/gtest.h>

#include "app/OfPlayer.h"
#include "app/SoundManager.h"
#include "base/Files.h"
#include "city/MapAPIController.h"
#include "engine/Device.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "match/UndoState.h"
#include "match/online/UndoHolder.h"
#include "match/setup/MatchOrder.h"
#include "net/PlayerProfile.h"
#include "net/Purse.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/PlayMatch.h"

namespace {

struct AroundTheBoard : testing::Test {
  Driver game;

  void SetUp() override {
    NewPlayer(game);
    game.Play(1);
  }
  // Takes the mode, the number of players and, if wanted, a variant, as in "computer,2,quick".
  void Begin(const char* match) {
    game.In([&] { MatchOrder::From(match)->Begin(); });
    ASSERT_TRUE(
        game.Until([] { return LudoController::Instance()->Machine().Is(LudoStateType::DiceInputState); }));
  }
  bool IsSeen(const std::string& path) {
    // A path that leads nowhere counts as not seen, so a missing switch and an inactive one give
    // the same answer.
    SceneObject* object = game.Find(path);
    return object && object->IsActive();
  }
  bool IsAt(const std::string& screen) {
    // Waits for the screen instead of checking at once, since the last tap may still be leading
    // there.
    return game.Until([&] { return ScreenFlow::Instance()->CurrentActiveScreen() == screen; });
  }
};

TEST_F(AroundTheBoard, TheSettingsAreThoseOfTheMenu) {
  game.Tap("btn_Setting");
  game.Tap("BtnMusic");
  game.Back();
  Begin("online,2");
  game.Tap("btnSetting");
  EXPECT_TRUE(IsSeen("switches/btnMusic/stroke")) << "it was switched off in the menu";
  EXPECT_FALSE(IsSeen("switches/btnChat/stroke"));
  game.Tap("switches/btnChat");
  EXPECT_TRUE(game.Until([&] { return game.Text("txtMessage") == "The chat is off"; }));
  game.Back();
  EXPECT_TRUE(IsAt("LudoScreen"));
  EXPECT_TRUE(game.Until([&] { return game.Shows("ChatToggleImage"); }));
  game.Tap("btnChat");
  EXPECT_TRUE(IsAt("ChatDisableScreen"));
}

TEST_F(AroundTheBoard, TheMusicBelongsToTheMenu) {
  auto plays = [] { return SoundManager::Instance()->isBackgroundMusicPlaying(); };
  EXPECT_TRUE(game.In(plays));
  Begin("pass,2");
  EXPECT_FALSE(game.In(plays));
  game.Tap("btnSetting");
  // Two taps leave the music switched on again, so only the match keeps it silent. That it plays
  // back in the menu proves the setting.
  for (int offAndOn = 0; offAndOn < 2; ++offAndOn) game.Tap("btnMusic");
  EXPECT_FALSE(game.In(plays)) << "it is for later";
  game.In([] { LudoController::Instance()->BackClicked(); });
  ASSERT_TRUE(IsAt("MainMenuScreen"));
  game.Play(1);
  EXPECT_TRUE(game.In(plays));
}

TEST_F(AroundTheBoard, OnOneDeviceThereIsNobodyToChatWith) {
  Begin("pass,2");
  EXPECT_FALSE(game.Shows("ResourceUI"));
  game.Tap("btnSetting");
  EXPECT_TRUE(IsSeen("switches/btnVibration"));
  EXPECT_FALSE(IsSeen("switches/btnChat"));
  // The board has a btnExit too, so this one is looked up below the current screen and clicked
  // directly.
  game.In(
      [] { ScreenFlow::Instance()->CurrScreen()->Object().FindBelow("btnExit")->Get<Button>()->Click(); });
  game.Play(0.5);
  EXPECT_EQ(game.Text("question"), "You can save the match and play on later.");
  game.Tap("btnLeave");
  EXPECT_TRUE(IsAt("SaveGameScreen"));
}

TEST_F(AroundTheBoard, TheRulesOpenOnThoseThatArePlayed) {
  Begin("computer,2,quick");
  game.Tap("btnInfo");
  EXPECT_TRUE(game.Shows("quickModeInfo"));
  game.Tap("closeBtn");
  EXPECT_TRUE(IsAt("LudoScreen"));
}

TEST_F(AroundTheBoard, TheGameIsQuitFromTheMenuOnlyAfterAQuestion) {
  bool hasQuit = false;
  // Puts a flag in place of quitting, so that the test program lives on to check it.
  game.In([&] { Of<Device>().quits = [&] { hasQuit = true; }; });
  game.Back();
  ASSERT_TRUE(IsAt("QuitScreen"));
  EXPECT_EQ(game.Text("title"), "Quit the game?");
  EXPECT_TRUE(game.Shows("Btnprofile") && game.Shows("FooterPanel")) << "home lies behind it as it was";
  game.Tap("btnStay");
  ASSERT_TRUE(IsAt("MainMenuScreen"));
  EXPECT_FALSE(hasQuit);
  game.Back();
  game.Tap("btnLeave");
  EXPECT_TRUE(hasQuit);
}

TEST_F(AroundTheBoard, ThereIsRoomForAnAdInTheQuestionAndNoneWithoutOne) {
  auto height = [&] {
    return game.In(
        [&] { return ScreenFlow::Instance()->CurrScreen()->Object().FindBelow("panel")->Size().y; });
  };
  Begin("computer,2");
  game.Tap("btnExit");
  ASSERT_TRUE(game.Until([&] { return game.Shows("AdRectangle(Clone)"); }));
  float withAd = height();
  game.Tap("btnStay");
  game.Play(1);
  EXPECT_FALSE(game.Shows("AdRectangle(Clone)"));
  // From here on no ad may come, so the panel is measured without one and must be lower than
  // before.
  game.In([] { ThePlayer().noAds = 1; });
  game.Tap("btnExit");
  game.Play(1);
  EXPECT_FALSE(game.Shows("AdRectangle(Clone)"));
  EXPECT_LT(height(), withAd);
}

TEST_F(AroundTheBoard, WhatIsTooDearLeadsToMoreAndTheChoiceStaysOpen) {
  Begin("online,2");
  game.Tap("btnGift");
  // The purse is emptied only after the gifts are open, so the choice itself meets the missing
  // money and must survive the detour to the store.
  game.In([] { Of<Purse>().Take({.coins = 0, .gems = 0}); });
  game.Tap("GiftItem(Clone)");
  EXPECT_TRUE(game.Until([&] { return game.Shows("InGameStore(Clone)"); }));
  game.Back();
  EXPECT_TRUE(game.Until([&] { return !game.Shows("InGameStore(Clone)"); }));
  EXPECT_TRUE(game.Shows("GiftScreen"));
}

TEST_F(AroundTheBoard, UndoDoesntSeemToWorkWhenTheGemsForItComeTooLate) {
  Begin("online,2");
  auto isUsable = [&] { return game.Find("btUndo")->Get<Button>()->IsUsable(); };
  game.In([] {
    OfPlayer<UndoState>().undoInitData.gemsRequired = 5;
    Of<Purse>().Take({.gems = 0});
    UndoHolder::Instance()->SetUndoState();
  });
  EXPECT_TRUE(isUsable()) << "it leads to more gems";
  // The button was set up with 0 of the 5 gems needed, to lead to more. Now 50 cover the price,
  // and it goes dead instead of changing its meaning under the player's finger.
  game.In([] { Of<Purse>().Take({.gems = 50}); });
  EXPECT_FALSE(isUsable()) << "until the next roll";
}

TEST_F(AroundTheBoard, ItIsCountedWhatCouldBeBuilt) {
  Begin("online,2");
  auto buildings = [] {
    return MapAPIController::Instance()->GetCurOrMaxBusinessUserData()->allBuildingUserData;
  };
  // The cheapest building sets the limit: if it takes 10 bricks, 9 show no notification and 10
  // show one.
  auto cheapest = game.In(
      [&] { return std::ranges::min(buildings(), {}, &BuildingUserData::bricksRequired).bricksRequired; });
  game.In([&] { Of<Purse>().Take({.bricks = cheapest - 1}); });
  game.Play(0.1);
  EXPECT_FALSE(game.Shows("BuildNotification"));
  game.In([&] { Of<Purse>().Take({.bricks = cheapest}); });
  game.Play(0.1);
  EXPECT_TRUE(game.Shows("BuildNotification"));
  EXPECT_GT(std::stoi(game.Text("buildNotificationText")), 0);
}

TEST_F(AroundTheBoard, OnlyWhoStillPlaysIsOfferedTheirSeatBack) {
  Begin("online,2");
  auto own = []() -> int { return TheBoard().SelfId; };
  game.In([&] { TheBoard().player[size_t(own())].data.isBot = true; });
  ASSERT_TRUE(game.Until([&] { return game.Shows("objPopup"); }));
  // The seat is still marked as a bot's; having won is enough to take the offer away.
  game.In([&] { TheBoard().position.seats[size_t(own())].status = EPlayerState::WON; });
  game.Play(0.5);
  EXPECT_FALSE(game.Shows("objPopup"));
}

TEST_F(AroundTheBoard, TryingAgainWaitsForTheConnectionAndSaysWhenNoneCame) {
  Begin("computer,2");
  game.StopServer();
  game.Play(6);
  game.In([] { ScreenFlow::Instance()->ShowPopup(EPopup::NOINTERNET); });
  game.Tap("btnRetry");
  ASSERT_TRUE(game.Until([&] { return game.Shows("NoInternetRetry(Clone)"); }));
  game.Play(15);
  EXPECT_TRUE(game.Shows("NoInternetRetry(Clone)"));
  ASSERT_TRUE(game.Until([&] { return game.Shows("NoInternetPopup(Clone)"); }));
  // This retry begins while the server is still down and has to notice its return by itself.
  // Playing 1 more at the end would reveal a failure popup that comes late.
  game.Tap("btnRetry");
  game.StartServer();
  EXPECT_TRUE(game.Until([&] { return !ScreenFlow::Instance()->IsPopActive(); }));
  game.Play(1);
  EXPECT_FALSE(game.Shows("NoInternetPopup(Clone)"));
}

TEST_F(AroundTheBoard, TheAnalyticsLearnWhoLeftAndWhoOnlyStoppedWatching) {
  // Both rounds are told in the same file, so the values are searched for in the whole text and
  // not in its last line.
  auto told = [&] { return Files::Read(game.Data() + "/analytics.jsonl").value_or(""); };
  for (bool watches : {false, true}) {
    Begin("online,4");
    game.In([&] {
      auto& match = TheMatch();
      // These values must turn up again in the event: 7, shy and fair for a player who leaves, but
      // only the 7 for a watcher.
      match.tableInit.lobbyId = 7;
      match.DiceLogicType = "fair";
      match.botsTypeIngame = {"shy"};
      LudoController::Instance()->isPlayerWatching = watches;
    });
    game.Tap("btnExit");
    EXPECT_EQ(game.Text("title"), watches ? "Seen enough?" : "Leave the match?");
    game.Tap("btnLeave");
    ASSERT_TRUE(IsAt("MainMenuScreen"));
    std::string value = watches ? "4p_classic_watchgame_exit_7_b" : "4p_classic_bot_exit_(shy)_7_dice_fair_b";
    EXPECT_NE(told().find(value), std::string::npos) << value;
  }
  EXPECT_NE(told().find("online_4p_classic_0_exit"), std::string::npos) << "rolls taken back";
}

}  // namespace
