/*
 * Plays the city map as a player would, with taps, drags and single finger events, and checks what
 * is shown, heard and owned afterwards. A test prepares its state either in the server's records,
 * which the game then has to fetch, or in the game's own data, where a change after entering needs
 * an update call to be seen. Many tests mark the city's moments as cleared before they enter,
 * because otherwise a scene plays on arrival and holds the map. Time passes only through the
 * driver, so each step is followed by Play or Until before its effect is read.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "account/LoginManager.h"
#include "app/LocalizationManager.h"
#include "app/OfPlayer.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/SoundManager.h"
#include "base/Milliseconds.h"
#include "city/CityMoments.h"
#include "city/CityPlans.h"
#include "city/MapAPIController.h"
#include "engine/core/Stage.h"
#include "engine/input/Input.h"
#include "engine/ui/Painter.h"
#include "menu/InsufficientPopups.h"
#include "menu/Promotion.h"
#include "net/PlayerProfile.h"
#include "server/City.h"
#include "server/Rewards.h"
#include "tests/driver/CityView.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/QuickTaps.h"

namespace {

class CityMap : public testing::Test {
 protected:
  // These seconds let the late answers of the login arrive; coming later, they could overwrite
  // what a test has set.
  CityMap() {
    NewPlayer(game);
    game.Play(5);
  }
  // Starts from the menu, and whatever the map should find on arrival has to be set before. The
  // ground shows that the map is there; the three seconds after it are for the arrival itself.
  void Enter() {
    game.Tap("btnBrassmoor");
    EXPECT_TRUE(game.Until([&] { return game.Shows("ground"); }));
    game.Play(3);
  }
  // Not on the phone alone: the map asks the server.
  void HaveBank(int64_t balance) {
    auto player = *game.Server().players.Find(game.In([] { return ThePlayer().UserId(); }));
    City city(game.Server(), player);
    city.kept.hasBank = true;
    city.kept.balance = balance;
    city.kept.countedAt = game.Server().Now();
    // The order matters: the game fetches what the server has kept, so a fetch before the save
    // would bring the old bank.
    city.Save();
    game.In([] { MapAPIController::Instance()->FetchAllSpecialBusinessData(); });
    game.Play(1);
  }
  // The children of a place are its structures, and the first one that has the part decides. A
  // hidden part and one that doesn't exist both give false, so a false answer alone doesn't prove
  // that the part is there and hidden.
  bool ShowsPart(const std::string& place, const std::string& part) {
    return game.In([&] {
      for (auto& structure : game.Find(place)->Children())
        if (auto found = structure->Find(part)) return found->IsShown();
      return false;
    });
  }
  // The sea is known only by its audio source: whatever sound plays on that one counts as the sea.
  bool HearsSea() {
    return game.In([] { return SoundManager::Instance()->isSfxPlaying(EAudioSource::AUDIO_SOURCE_SFX3); });
  }
  // Looked up at each call, since the camera belongs to the map; it can be used only after Enter.
  Camera& View() { return *game.Find("touchGestureControllerRef")->Get<Camera>(); }
  Driver game;
};

TEST_F(CityMap, EachStructureStandsAsFarAsItIsBuilt) {
  game.In([] {
    auto& player = OfPlayer<PlayersCity>();
    player.mapUserData->curBusinessSequence = 2;
    player.mapUserData->businessProgressForCurCity = 1;
    // The first number of each entry is how far it is built: 3 + 4 + 0 = 7, which the sign below
    // shows as 7 of 12.
    player.mapUserData->allBusinessUserData = {{2, {{"a", 3, 1, 10}, {"b", 4, 2, 10}, {"c", 0, 3, 10}}}};
    player.bankData->isBuilt = player.shipData->isBuilt = true;
    OfPlayer<CityMoments>().Revealed();
    OfPlayer<CityMoments>().Cleared();
  });
  Enter();
  EXPECT_EQ(game.Text("business2/StructureSign(Clone)/boardTitle"), "Ludo Park");
  EXPECT_EQ(game.Text("business2/StructureSign(Clone)/progress/progressText"), "7/12");
  // Business 2 is the current one, so the one before it has to stand finished, the one after it in
  // ruins, and only this one as a building site.
  EXPECT_TRUE(ShowsPart("business1", "finished"));
  EXPECT_TRUE(ShowsPart("business2", "site2"));
  EXPECT_TRUE(ShowsPart("business3", "ruin"));
  EXPECT_TRUE(ShowsPart("ship", "body"));
  EXPECT_FALSE(ShowsPart("ship", "wreck"));
}

TEST_F(CityMap, AFullBankLeadsToTheBusinessThatMakesItLarger) {
  // Far more than the bank can hold, so that its popup offers the way to a larger one.
  HaveBank(1'000'000);
  Enter();
  TapInCity(game, "bank");
  game.Tap("exceedBtn");
  game.Back();  // to the bank
  game.Tap("exceedBtn");
  game.Tap("upgradeBtn");
  EXPECT_TRUE(game.Until([] { return IsIn(EScene::Business); }));
}

TEST_F(CityMap, FingersMoveTheViewAndNeverBeyondTheCity) {
  HaveBank(0);
  game.In([] { OfPlayer<CityMoments>().Cleared(); });
  Enter();
  auto isInside = [&] {
    return game.In([&] {
      Rect seen = View().Seen();
      Vec2 screen = Of<Stage>().ScreenSize();
      // The city, and the sea that the shape of the screen adds.
      float x = std::max(13.51f, 24.01f * screen.x / screen.y),
            y = std::max(24.01f, 13.51f * screen.y / screen.x);
      return seen.x >= -x && seen.y >= -y && seen.x + seen.w <= x && seen.y + seen.h <= y;
    });
  };
  EXPECT_TRUE(isInside());
  // The last shape stays for the rest of the test, so the sizes and finger places below belong to
  // 1080 x 1920.
  for (Vec2 device : {Vec2{1080, 2520}, Vec2{2000, 2000}, Vec2{1080, 1920}}) {
    game.In([&] { Of<Stage>().SetDevice(device); });
    game.Play(0.1);
    EXPECT_TRUE(isInside()) << device.x << " x " << device.y;
  }
  // A smaller size is a nearer view. The wheel turns away from the middle of the screen, so coming
  // nearer could also push the view to the side.
  game.In([] { Of<Input>().Wheel(6, {300, 1200}); });
  game.Play(0.5);
  float size = game.In([&] { return View().Size(); });
  EXPECT_LT(size, 24);
  EXPECT_TRUE(isInside());
  game.In([] { Of<Input>().Wheel(40, {300, 1200}); });
  game.Play(2);
  EXPECT_NEAR(game.In([&] { return View().Size(); }), 11, 0.1) << "it springs back from too near";
  EXPECT_TRUE(isInside());
  Vec2 before = game.In([&] { return View().Object().Position(); });
  // The ground goes with the finger, so the view moves the opposite way: a drag to the left makes
  // its x larger.
  game.Drag("bank", {-200, 0});
  EXPECT_GT(game.In([&] { return View().Object().Position(); }).x, before.x);
  // Four quick swipes of 600 units each way, all towards the same corner, are more than enough to
  // run past the edge if nothing stops the view. Each gets a second to run out.
  for (int i = 0; i < 4; ++i) {
    game.In([] { Of<Input>().Press(0, {700, 700}); });
    game.Play(0.05);
    game.In([] { Of<Input>().Move(0, {100, 1300}); });
    game.Play(0.05);
    game.In([] { Of<Input>().Release(0, {100, 1300}); });
    game.Play(1);
  }
  game.Play(2);
  EXPECT_TRUE(isInside());
}

TEST_F(CityMap, TwoFingersOnTheBareGroundBringItNearerAndTheLastOneMovesIt) {
  HaveBank(0);
  game.In([] { OfPlayer<CityMoments>().Cleared(); });
  Enter();
  Vec2 left{500, 1100}, right{580, 1100};
  // The two fingers go opposite ways by the same amount, so the point halfway between them stays
  // where it is.
  auto move = [&](Vec2 by) {
    for (int i = 0; i < 8; ++i) {
      left = left + by;
      right = right - by;
      game.In([&] {
        Of<Input>().Move(0, left);
        Of<Input>().Move(1, right);
      });
      game.Play(0.03);
    }
  };
  game.In([&] {
    Of<Input>().Press(0, left);
    Of<Input>().Press(1, right);
  });
  game.Play(0.1);
  Vec2 between = game.In([&] { return View().ScreenToWorld({540, 1100}); });
  // Eight steps of 20 take the left finger from 500 to 340 and the right one from 580 to 740.
  // Their distance grows from 80 to 400 while the middle stays at 540, so the place in the city
  // below that point has to stay there too.
  move({-20, 0});
  EXPECT_LT(game.In([&] { return View().Size(); }), 14);
  EXPECT_LT((game.In([&] { return View().ScreenToWorld({540, 1100}); }) - between).Length(), 0.1f);
  game.In([&] { Of<Input>().Release(1, right); });
  game.Play(0.5);
  float before = game.In([&] { return View().Object().Position(); }).y;
  // The released finger still sends its moves, in the opposite direction, and they have to count
  // for nothing. The one that is left goes 160 units, and the view has to follow it alone.
  move({0, 20});
  EXPECT_LT(game.In([&] { return View().Object().Position(); }).y, before - 1);
  game.In([&] { Of<Input>().Release(0, left); });
  TapInCity(game, "bank");
  // Any movement of the view towards the bank has to be over before the size is taken, because the
  // comparison below is exact.
  game.Play(1);
  float size = game.In([&] { return View().Size(); });
  game.In([] { Of<Input>().Wheel(-3, {540, 960}); });
  game.Play(0.5);
  EXPECT_EQ(game.In([&] { return View().Size(); }), size) << "the bank's popup lies over it";
}

TEST_F(CityMap, TheBankIsBuiltForBricksAndCollected) {
  Enter();
  game.Tap("bank");
  game.Tap("buildBtn");  // with no bricks
  EXPECT_TRUE(game.Until([&] { return game.Shows("InsufficientPopup(Clone)"); }));
  // Only the topmost popup may close: the next tap on buildBtn comes without another tap on the
  // bank.
  game.Back();
  game.Play(1);
  EXPECT_FALSE(game.In([] { return OfPlayer<PlayersCity>().bankData->isBuilt; }));
  std::string id = game.In([] { return ThePlayer().UserId(); });
  auto account = *game.Server().players.Find(id);
  // The bricks are booked on the server, and the phone learns of them only by fetching the
  // profile. Of these 10, building takes 6, which leaves the 4 expected below.
  game.Server().players.Book(account, {.bricks = 10}, "test", "test");
  game.In([] { LoginManager::Instance()->GetUserProfile(); });
  EXPECT_TRUE(game.Until([] { return ThePlayer().bricks == 10; }));
  game.Tap("buildBtn");
  EXPECT_TRUE(game.Until([] { return OfPlayer<PlayersCity>().bankData->isBuilt; }));
  game.Play(3);
  EXPECT_EQ(game.In([] { return ThePlayer().bricks; }), 4);
  EXPECT_FALSE(game.Shows("buildBtn"));
  EXPECT_NEAR(game.In([&] { return View().Size(); }), 14, 0.1) << "they look at it";

  TapInCity(game, "bank");
  game.Tap("collectBtn");  // with nothing in it
  EXPECT_TRUE(game.Until([&] { return game.Shows("txtMessage"); }));
  game.Tap("closeBtn");

  // A little more than an hour, in which the bank has to earn something.
  game.Play(3700);
  TapInCity(game, "bank");
  game.Play(2);
  int earned = game.In([] { return OfPlayer<PlayersCity>().bankData->balance; });
  // Taken before collecting, like the balance, so that the whole balance and nothing else has to
  // show up as the difference.
  auto coins = game.In([] { return ThePlayer().coins; });
  EXPECT_GT(earned, 0);
  game.Tap("collectBtn");
  game.Play(8);
  EXPECT_EQ(game.In([] { return ThePlayer().coins; }), coins + earned);
}

// It may be of another version than the phone.
TEST_F(CityMap, ABankThatTheServerDrawsInOtherPartsCanBeBuilt) {
  Enter();
  game.In([&] {
    for (auto& structure : game.Find("bank")->Children()) {
      // Takes away each part name the phone could look for. The new "built" has a body without a
      // picture of its own, and building must still end with the pig on the bank.
      for (auto& part : structure->Children()) part->SetName("other");
      SceneObject::Make(*SceneObject::Make(*structure, "built"), "body");  // of several pictures
    }
  });
  auto account = *game.Server().players.Find(game.In([] { return ThePlayer().UserId(); }));
  game.Server().players.Book(account, {.bricks = 10}, "test");
  game.In([] { LoginManager::Instance()->GetUserProfile(); });
  game.Tap("bank/StructureSign(Clone)");
  game.Tap("buildBtn");
  EXPECT_TRUE(game.Until([&] { return game.Shows("bank/PiggyEarning(Clone)"); }));
}

TEST_F(CityMap, TheBanksPigTellsHowItIsAndABubbleWhatCanBeDone) {
  HaveBank(0);
  game.In([] { OfPlayer<CityMoments>().Cleared(); });
  Enter();
  struct Case {
    int balance, damage, energies, coins;
    const char *pig, *bubble;  // none when nothing can be done
  };
  // The bank holds 100 and a repair costs 800. Half full, there is nothing to do. Full, it can be
  // collected, but not without energy. Damaged, it can be repaired with 900 coins but not with
  // 700; with 80 in it and no coins, collecting is what remains.
  for (auto& c : {Case{50, 0, 5, 0, "PiggyEarning", ""}, Case{100, 0, 5, 0, "PiggyFull", "collect"},
                  Case{100, 0, 0, 900, "PiggyFull", ""}, Case{10, 20, 5, 900, "PiggyDamaged", "repair"},
                  Case{10, 20, 5, 700, "PiggyDamaged", ""}, Case{80, 20, 5, 0, "PiggyDamaged", "collect"}}) {
    SCOPED_TRACE(fmt::format("{} coins, {} % damage", c.balance, c.damage));
    game.In([&] {
      Of<Purse>().Take({.coins = c.coins, .energies = c.energies});
      auto& bank = *OfPlayer<PlayersCity>().bankData;
      bank.capacity = 100;
      bank.repairCoin = 800;
      bank.balance = c.balance;
      bank.damagePercentage = c.damage;
      // Setting the fields alone changes nothing on the screen; this call makes the map show them.
      MapAPIController::Instance()->onUpdateBankData();
    });
    game.Play(0.1);
    EXPECT_TRUE(game.Shows(std::string(c.pig) + "(Clone)"));
    // Both signs are checked in each case. An empty bubble equals neither of them, so then neither
    // may be seen.
    for (std::string sign : {"collect", "repair"})
      EXPECT_EQ(game.Shows("bank/BankNotification(Clone)") && game.Shows(sign), sign == c.bubble) << sign;
  }
}

// The server is mistaken, or its answer was damaged.
TEST_F(CityMap, NumbersThatMakeNoSenseHarmNobody) {
  auto player = *game.Server().players.Find(game.In([] { return ThePlayer().UserId(); }));
  City city(game.Server(), player);
  city.kept.hasBank = true;
  // The values are far too large, negative or without meaning as levels. What is shown in their
  // place is left open; the test only wants the bank, the police popup and the business to open
  // and to be left as usual.
  city.kept.damage = std::numeric_limits<int>::max();
  city.kept.shields = -1;
  city.kept.levels = {-100'000'000, 99};
  city.Save();
  game.In([] {
    OfPlayer<CityMoments>().Cleared();
    MapAPIController::Instance()->FetchPlayersCity();
  });
  Enter();
  TapInCity(game, "bank");
  EXPECT_TRUE(game.Until([&] { return game.Shows("BankPopup"); }));
  game.Play(1);
  game.Tap("closeBtn");
  game.In([] { ScreenFlow::Instance()->ShowPopup(EPopup::POLICEHIRE_POPUP); });
  game.Tap("hireApolice");
  game.Back();
  game.Play(1);
  TapInCity(game, "business1");
  game.Tap("BtnBusiness");
  EXPECT_TRUE(game.Until([&] { return game.Shows("BuildScreen"); }));
}

// The bank stays below the finger, since the view goes with it.
TEST_F(CityMap, WhoeverMovesTheViewByABuildingOrRestsThereOpensNothing) {
  HaveBank(0);
  game.In([] { OfPlayer<CityMoments>().Cleared(); });
  Enter();
  // A quick drag, a drag after a rest, and a rest without any movement: the distance alone or the
  // time alone has to be enough to make it no tap.
  for (auto [way, seconds] : {std::pair(200.f, 0.1), {200.f, 1.}, {0.f, 1.}}) {
    // Asked for anew each time, since the view has moved and the bank with it.
    Vec2 finger = game.In([&] { return *Of<Painter>().PlaceToTap(*game.Find("bank")); });
    game.In([&] { Of<Input>().Press(0, finger); });
    game.Play(seconds);
    game.In([&] { Of<Input>().Move(0, finger + Vec2{0, way}); });
    game.Play(0.1);
    game.In([&] { Of<Input>().Release(0, finger + Vec2{0, way}); });
    game.Play(1);
    EXPECT_FALSE(game.Shows("BankPopup")) << way << " units, " << seconds << " s";
  }
  Vec2 finger = game.In([&] { return *Of<Painter>().PlaceToTap(*game.Find("bank")); });
  game.In([&] {
    Of<Input>().Press(0, finger);
    Of<Input>().Press(1, finger + Vec2{0, 300});
  });
  // The second finger leaves first. The other one then lifts after a tenth of a second just where
  // it came down, which would be a tap if it had been alone.
  for (int leaves : {1, 0}) {
    game.Play(0.05);
    game.In([&] { Of<Input>().Release(leaves, finger); });
  }
  game.Play(1);
  EXPECT_FALSE(game.Shows("BankPopup")) << "two fingers";
}

TEST_F(CityMap, AFingerMayLeaveFromAnotherPartOfTheBankThanItCameDownOn) {
  HaveBank(0);
  game.In([] { OfPlayer<CityMoments>().Cleared(); });
  Enter();
  SceneObject& pig = *game.Find("bank/PiggyEarning(Clone)");
  Vec2 finger = game.In([&] { return *Of<Painter>().PlaceToTap(pig); });
  game.In([&] { Of<Input>().Press(0, finger); });
  game.Play(0.1);
  // All in one step between press and release: the finger came down on the pig and leaves from the
  // sign that now stands there. Both belong to the bank, so it still counts as a tap on it.
  game.In([&] {
    pig.Hide();  // it hops
    game.Find("BankSign(Clone)")->SetPosition(pig.Position());
    Of<Input>().Release(0, finger);
  });
  EXPECT_TRUE(game.Until([&] { return game.Shows("BankPopup"); }));
}

TEST_F(CityMap, TheSeaIsHeardOnlyThere) {
  Enter();
  EXPECT_TRUE(HearsSea());
  game.In([] { SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::Cloud); });
  game.Play(4);
  EXPECT_FALSE(HearsSea());
}

TEST_F(CityMap, MusicAndSeaEndWhereTheyAreSwitchedOffAndComeBack) {
  Enter();
  auto plays = [] { return SoundManager::Instance()->isBackgroundMusicPlaying(); };
  EXPECT_TRUE(game.In(plays));
  game.Tap("btn_DownArrow");
  game.Play(1);
  game.Tap("btn_Settings");
  // Both are on at the start, so the first round switches them off and the second on again. Each
  // is checked right after its own button, before the other one is touched.
  for (bool on : {false, true}) {
    game.Tap("BtnMusic");
    EXPECT_EQ(game.In(plays), on);
    game.Tap("BtnSfx");
    EXPECT_EQ(HearsSea(), on);
  }
}

TEST_F(CityMap, ASecondTapOnWhatMovesAwayOpensNothingThatComesThere) {
  HaveBank(0);
  game.In([] { OfPlayer<CityMoments>().Cleared(); });
  Enter();
  // Bare map: the main screen is on and no popup lies over it, not even one that a second tap has
  // opened.
  auto isLookedAt = [] {
    auto flow = ScreenFlow::Instance();
    return flow->IsOn(MapScreens::MainMapScreen) && !flow->IsPopActive();
  };
  // The first of each pair is tapped to bring up what will move away; an empty one needs nothing.
  // The order counts, as the up arrow is there only after the down arrow was tapped.
  for (auto [opener, moves] : {std::pair("bank", "closeBtn"), {"", "btn_DownArrow"}, {"", "btn_UpArrow"}}) {
    SCOPED_TRACE(moves);
    if (*opener) TapInCity(game, opener);
    game.Play(1);
    TapQuickly(game, moves);
    game.Play(2);
    EXPECT_TRUE(game.In(isLookedAt));
  }
}

TEST_F(CityMap, WhoeverHurriesWhatPlaysOpensNothingWhenItIsOver) {
  Enter();
  auto plays = [] { return MapSceneController::Instance()->IsHeld(); };
  // The moments aren't cleared here, so something has to play. Without it the loop below would end
  // at once and the test would show nothing.
  ASSERT_TRUE(game.Until(plays));
  Vec2 bank = game.In([] { return Of<Stage>().ScreenSize() * 0.5f; });
  while (game.In(plays)) TapQuickly(game, bank, 1);
  // These taps come just after the hold has ended, when the player is still hurrying and the city
  // below already listens.
  TapQuickly(game, bank);
  game.Play(1);
  EXPECT_TRUE(game.In([] { return ScreenFlow::Instance()->IsOn(MapScreens::MainMapScreen); }));
}

// A popup there would only let them go to the menu.
TEST_F(CityMap, WithoutAConnectionWhatNeedsOneSaysSoAndThePlayerStays) {
  Enter();
  game.StopServer();
  game.Play(20);
  game.Tap("btn_DownArrow");
  game.Play(1);
  for (auto button : {"btn_Shield", "btn_DailyGoal"}) {
    game.Tap(button);
    EXPECT_TRUE(game.Until([&] { return game.Shows("noInternetToast"); })) << button;
    EXPECT_FALSE(game.In([] { return ScreenFlow::Instance()->IsPopActive(); })) << button;
    // Long enough for the toast to go, so that the second button has to bring its own.
    game.Play(10);
  }
}

TEST_F(CityMap, WithoutEnergyThePlayerIsShownTheWaysToIt) {
  game.In([] {
    OfPlayer<PlayersCity>().bankData->isBuilt = true;
    OfPlayer<CityPlans>().option = Options::BankCollection;  // what they came for opens by itself
  });
  Enter();
  game.Play(1);
  game.In([] {
    OfPlayer<PlayersCity>().bankData->balance = 50;
    // Set again after entering, since the server knows of no such bank and its answer may have
    // replaced the first setting.
    OfPlayer<PlayersCity>().bankData->isBuilt = true;
    MapAPIController::Instance()->onUpdateBankData();
    Of<Purse>().Take({.energies = 0});
  });
  game.Tap("collectBtn");
  game.Play(1);
  game.Back();
  game.Play(1);
  game.Back();
  game.Play(10);  // the first plot is cleared
  game.Back();
  EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
}

TEST_F(CityMap, WhoComesBackToItTheNextDayHasThatDaysFreeEnergy) {
  auto player = *game.Server().players.Find(game.In([] { return ThePlayer().UserId(); }));
  // Brings the energy to zero, so that the day's free one is given; the next booking spends it.
  // The server then counts this day's gift as used, and only a new day can bring another.
  game.Server().players.Book(player, {.energies = -player.profile.energies}, "test");
  ASSERT_TRUE(GiveFreeEnergy(game.Server(), player));
  game.Server().players.Book(player, {.energies = -1}, "test");
  Enter();
  game.TheLoop().SetUtc(game.TheLoop().UtcMilliseconds() + Milliseconds::kDay);
  // The player comes back to the app with the map still open, a day later by the clock, and has to
  // get the gift without leaving the city.
  game.In([] { Of<Stage>().Pause(false); });
  EXPECT_TRUE(game.Until([] { return ThePlayer().claimFreeEnergy; }));
}

TEST_F(CityMap, TheCityStandsTheSameWayInEveryLanguage) {
  game.In([] { LocalizationManager::Instance()->SetLanguage(LanguageType::AR); });
  Enter();
  // Arabic runs from right to left, and the screens turn round with it. The city must not: the
  // bank stays in its left half.
  EXPECT_LT(game.Find("bank")->WorldPosition().x, 0);
  // Brings the button and the ship, which stand in different spaces, into screen units so that
  // they can be compared.
  auto middle = [&](const char* name) {
    return game.In([&] { return Painter::ToScreen(*game.Find(name)) * game.Find(name)->Bounds().Center(); });
  };
  EXPECT_LT(middle("btn_DailyGoal").x + 200, middle("ship").x) << "it would cover the ship";
  EXPECT_EQ(game.Text("bank/StructureSign(Clone)/boardTitle"), "البنك");
}

TEST_F(CityMap, ThePlayerComesAndGoesAsOftenAsTheyLike) {
  for (int i = 0; i < 3; ++i) {
    Enter();
    game.Tap("bank");
    game.Tap("btnClose");
    game.Play(1);
    // The middle round leaves with the back key and the other two with the button, so each way out
    // is followed by another visit or comes after one.
    if (i == 1)
      game.Back();
    else
      game.Tap("btn_Home");
    EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
    game.Play(3);
  }
}

TEST_F(CityMap, RemembersItsVisitors) {
  Enter();
  EXPECT_TRUE(game.In([] { return OfPlayer<Promotion>().cityVisited; })) << "home may speak of the city now";
}

TEST_F(CityMap, WhoIsBlockedThereCanAskWhy) {
  Enter();
  game.In([] { ThePlayer().reportedStatus = 2; });
  game.Tap("btn_StarMilestone");
  game.Tap("contactBtn");
  EXPECT_TRUE(game.Until([&] { return game.Shows("Btn_Send"); }));
  // Has to lead back to the map they came from and not to the menu.
  game.Tap("btnBack");
  EXPECT_TRUE(game.Until([&] { return game.Shows("MapUIScreen"); }));
}

TEST_F(CityMap, WhoeverSignsInThereIsntShownTheirBankInTheOtherPlayersCity) {
  // Turns each error in the log into a failure for as long as the test runs, so a fault during the
  // change of players is noticed even if the menu is reached.
  Log::Listener faults([](Log::Level level, const std::string& line) {
    if (level == Log::Level::Error) ADD_FAILURE() << line;
  });
  HaveBank(50);
  Enter();
  // Both happen in one step, while the map of the first player is still open with their bank in
  // it.
  game.In([] {
    LoginManager::Instance()->ForgetPlayer();
    LoginManager::Instance()->LoginClicked();
  });
  EXPECT_TRUE(game.Until([] { return IsIn(EScene::Menu); }));
}

TEST_F(CityMap, WhoLacksCoinsFindsTheBankAndTheStoreBesideThem) {
  HaveBank(50);
  Enter();
  auto lackCoins = [&] {
    game.In([] { InsufficientCurrencyPopup::Show(InsufficientCurrencyType::Coins); });
    game.Play(1);
  };
  lackCoins();
  game.Tap("toBank");
  EXPECT_TRUE(game.Until([&] { return game.Shows("BankPopup"); }));
  game.Play(1);
  // This time the popup comes up over the open bank. The store then covers everything, and Back
  // has to restore the bank and the map's own screen together.
  lackCoins();
  game.Tap("btn_Buy");
  EXPECT_TRUE(game.Until([&] { return game.Shows("coinsPackParent"); }));
  game.Play(1);
  EXPECT_FALSE(game.Shows("MapUIScreen"));
  game.Back();
  EXPECT_TRUE(game.Until([&] { return game.Shows("BankPopup") && game.Shows("MapUIScreen"); }));
}

}  // namespace
