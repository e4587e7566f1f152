/*
 * Follows the news about the city from the operator's command "city-news" to the player's screen.
 * The game is closed while the command works on its data, and the news appears at the next start.
 * It returns at later visits until it is read to the end, and stays away from a player without a
 * city.
 */
#include "account/LoginManager.h"
#include "account/LoginScreen.h"
#include "server/City.h"
#include "server/Operator.h"
#include "server/PlayerNotices.h"
#include "tests/driver/CityView.h"
#include "tests/driver/NewPlayer.h"

namespace {

TEST(CityNews, AreToldUntilThePlayerHasReadThem) {
  Installation phone;
  {
    // The block ends this Driver before the Operator opens the same data.
    Driver game({.data = phone.data});
    auto account = *game.Server().players.Find(NewPlayer(game));
    // So many open a popup at home, which comes after the news.
    game.Server().players.Book(account, {.bricks = 100}, "test");
    City(game.Server(), account).Unlock("bank");
  }
  std::string answer;
  EXPECT_TRUE(Operator(phone.data, Engine::Folder() + "/assets").Do({"city-news"}, answer)) << answer;

  // The first round dismisses the news on page 1, so the second, a new visit, must show it again
  // and reads it through.
  for (bool reads : {false, true}) {
    SCOPED_TRACE(reads);
    Driver game({.data = phone.data});
    EXPECT_TRUE(game.Until([&] { return game.Shows("IntroduceNewChanges"); }));
    game.Tap("btnBrassmoor");
    game.Tap("MigrationMapIntroduce/tapToskipTextBtn");
    game.Tap("btnRightArrow");
    game.Tap("btnLeftArrow");
    EXPECT_EQ(game.Text("TextPage"), "Page 1 of 6");
    EXPECT_FALSE(game.Shows("btnLeftArrow"));
    if (!reads) {
      game.Back();
      game.Play(2);
      EXPECT_FALSE(game.Shows("MigrationMapPages")) << "not again at this visit";
      continue;
    }
    // Five taps lead from page 1 to page 6.
    for (int page = 1; page < 6; ++page) game.Tap("btnTapToContinue");
    EXPECT_EQ(game.Text("TextPage"), "Page 6 of 6");
    EXPECT_FALSE(game.Shows("btnRightArrow"));
    game.Tap("btnContinueToCity");
    // The bank explains itself, once.
    TapInCity(game, "bank");
    EXPECT_TRUE(game.Until([&] { return game.Shows("BankInfoPopup(Clone)"); }));
    // One Back for the explanation and one for the bank beneath it.
    for (int i = 0; i < 2; ++i) {
      game.Back();
      game.Play(1);
    }
    TapInCity(game, "bank");
    game.Play(2);
    EXPECT_TRUE(game.Shows("collectBtn"));
    EXPECT_FALSE(game.Shows("BankInfoPopup(Clone)"));
  }
  for (bool hasGrown : {false, true}) {
    SCOPED_TRACE(hasGrown);
    Driver game({.data = phone.data});
    auto id = WhoIsAtHome(game);
    game.Play(5);
    EXPECT_EQ(game.Shows("IntroduceNewChanges"), hasGrown);
    // Sets the noted map back to 0, so that the second round takes the map for a newer one and has
    // news again.
    game.Server().players.Store(id, PlayerNotices::kept, PlayerNotices{.map = 0});
  }
}

TEST(CityNews, AreNotForWhoeverPlaysOnThatPhoneNext) {
  Installation phone;
  // The Driver is a temporary and is destroyed at the end of this statement, so the game is closed
  // before the command runs.
  NewPlayer(*std::make_unique<Driver>(Start{.data = phone.data}));
  std::string answer;
  EXPECT_TRUE(Operator(phone.data, Engine::Folder() + "/assets").Do({"city-news"}, answer)) << answer;
  Driver game({.data = phone.data, .firstLevel = 0});
  EXPECT_TRUE(game.Until([&] { return game.Shows("IntroduceNewChanges"); }));
  game.In([] {
    LoginManager::Instance()->LogoutClicked();
    LoginScreen::Open();
  });
  game.Tap("BtnGoogleLogins");
  game.Tap("Amira");
  game.Until([&] { return game.Shows("ShowLudoRulesBtn"); });
  game.Play(3);
  EXPECT_FALSE(game.Shows("IntroduceNewChanges")) << "somebody who has no city yet";
}

}  // namespace
