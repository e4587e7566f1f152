/*
 * Gives orders to the server's program from outside and checks which notices they bring up in the
 * game, at the start, in the menu or in a match. The fixture's client and its operator work on the
 * same data folder, so an order reaches the server that the Driver plays with. Where a notice
 * depends on a fresh start, one Driver is destroyed before the next is made, and the folder
 * carries the player over. Two tests use a FarServer instead, because they need a middleman to
 * disturb the answers.
 */
#include <gtest/gtest.h>

#include "app/AppNotices.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "engine/Device.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/PlayerProfile.h"
#include "server/Operator.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"

namespace {

// Everything that a person can bring about with the server's program, as a player sees it.
class Notices : public testing::Test, protected Installation {
 protected:
  // Makes a new operator on the shared folder for each order. A refused order fails the test and
  // prints the operator's answer, but the test goes on.
  void Order(std::vector<std::string> words) {
    std::string answer;
    EXPECT_TRUE(Operator(data, Engine::Folder() + "/assets").Do(words, answer)) << answer;
  }
};

// The first Driver lives only for its own statement. It leaves a player in the folder, so the
// starts below are those of somebody who has played before.
TEST_F(Notices, OfUpdatesAndMaintenanceComeAtTheNextStart) {
  { NewPlayer(*std::make_unique<Driver>(Start{.data = data})); }
  const std::pair<const char*, const char*> cases[] = {
      {"forced-update", "AppForceUpdatePopUp(Clone)"},
      {"soft-update", "AppSoftUpdatePopUp(Clone)"},
      {"maintenance", "UnderMaintenacePopUp(Clone)"},
  };
  for (auto& [order, popup] : cases) {
    Order({order, "on"});
    Driver game({.data = data});
    EXPECT_TRUE(game.Until([&] { return game.Shows(popup); })) << order;
    // Taken back before the next round, so that one notice can't hide another.
    Order({order, "off"});
  }
}

TEST_F(Notices, OfMaintenanceKeepPlayersFromNewTablesUntilItIsOver) {
  Driver game({.data = data});
  NewPlayer(game);
  game.Until([] { return CBestHttpNetworkManager::Instance()->IsConnected(); });
  game.Play(1);
  // Opened while the server is still in service, so that both ways to a table are tried from a
  // screen that was already there.
  game.Tap("btnOnline2P");
  Order({"maintenance", "on"});
  for (auto way : {"btnPlay", "btnPrivate"}) {
    game.Tap(way);
    ASSERT_TRUE(game.Until([&] { return game.Shows("UnderMaintenacePopUp(Clone)"); })) << way;
    game.Tap("closeBtn");
    game.Play(1);
    // Closing the notice may lead to either of two screens. Going back only when btnPrivate is
    // missing gives the next round the same starting point.
    if (!game.Shows("btnPrivate")) game.Back();
  }
  Order({"maintenance", "off"});
  game.Tap("btnOnline2P");  // asks whether it is over
  game.Tap("closeBtn");
  game.Play(1);
  // The tap before this one still ended in a notice that had to be closed; this one has to lead on
  // to a table.
  game.Tap("btnOnline2P");
  game.Tap("btnPlay");
  EXPECT_TRUE(game.Until([] { return IsIn(EScene::Ludo); }));
}

// Four starts on one folder: the first notes the gems, the second meets the offered update, the
// third finds it over and brings 5 gems, and the fourth must stay quiet. The blocks close each
// game before the next one opens.
TEST_F(Notices, OfWhatIsNewComesOnceAfterAnUpdateWithItsReward) {
  int64_t gems = 0;
  {
    Driver game({.data = data});
    NewPlayer(game);
    gems = game.In([] { return ThePlayer().gems; });
  }
  Order({"soft-update", "on"});
  {
    Driver game({.data = data});
    game.Tap("updateBtn");
    EXPECT_EQ(game.opened, "https://example.com/varnel");
    game.Tap("laterBtn");
    EXPECT_TRUE(game.Until([&] { return !game.Shows("AppSoftUpdatePopUp(Clone)"); }));
  }
  Order({"soft-update", "off"});
  {
    Driver game({.data = data});
    EXPECT_TRUE(game.Until([&] { return game.Shows("AfterUpdatePopUp(Clone)"); }));
    game.Play(1);
    game.Tap("laterBtn");
    EXPECT_TRUE(
        game.Until([&] { return !game.Shows("AfterUpdatePopUp(Clone)") && ThePlayer().gems == gems + 5; }));
  }
  Driver game({.data = data});
  game.Until([&] { return game.Shows("MainMenuScreen"); });
  // A popup that comes late would still show up in this time, so its absence means something.
  game.Play(3);
  EXPECT_FALSE(game.Shows("AfterUpdatePopUp(Clone)"));
}

TEST(UpdateNotice, ComesAgainWithItsRewardWhenTheServerWasntHeard) {
  FarServer far;
  std::string player;
  {
    Driver game(far.phone);
    player = NewPlayer(game);
    // Set by hand, which spares this test the way through an offered update.
    game.In([] { Of<AppNotices>().PopupAfterUpdate = true; });
  }
  int64_t gems = MoneyAt(far.server, player).gems;
  far.middleman.only = "claim_app_update_rewards";
  // The notice has to appear in both rounds, yet the gems may rise by 5 only once. If each round
  // paid, the server would have gems + 10.
  for (auto harm : {Middleman::Harm::Unheard, Middleman::Harm::None}) {
    far.middleman.harm = harm;
    Driver game(far.phone);
    EXPECT_TRUE(game.Until([&] { return game.Shows("AfterUpdatePopUp(Clone)"); }));
    game.Tap("laterBtn");
    game.Play(15);
  }
  EXPECT_EQ(MoneyAt(far.server, player).gems, gems + 5);
  Driver game(far.phone);
  game.Play(12);
  EXPECT_FALSE(game.Shows("AfterUpdatePopUp(Clone)"));
}

TEST_F(Notices, ThatTheSessionIsOverLeadToTheLogin) {
  Driver game({.data = data});
  std::string player = NewPlayer(game);
  game.Until([] { return CBestHttpNetworkManager::Instance()->IsConnected(); });
  Order({"log-out"});
  EXPECT_TRUE(game.Until([&] { return game.Shows("AutoLogOutScreenNew"); }));
  // Going back must not get past this notice; only the button leads on.
  game.Back();
  EXPECT_TRUE(game.Shows("AutoLogOutScreenNew"));
  game.Tap("Btn_Continue");
  EXPECT_TRUE(game.Until([&] { return game.Shows("LoginScreen"); }));
  game.In([] {
    EXPECT_EQ(CBestHttpNetworkManager::Instance()->m_AuthToken, "");
    EXPECT_EQ(ThePlayer().LoginType, ELoginType::NONE);
    // Logging out clears the token and the login type, but the chosen language stays on the
    // device.
    EXPECT_TRUE(Of<Device>().Protected().GetBool("LanguageSelected"));
  });
  game.Play(1);
  PlayAsGuest(game);
  // Logging in as a guest on the same device has to find the old account, not make a new one.
  EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen") && ThePlayer().UserId() == player; }));
  game.Play(1);
  EXPECT_TRUE(game.In([] { return ThePlayer().Name.Get(); }).starts_with("Guest"));
}

TEST_F(Notices, ReachThePlayerInAMatch) {
  Driver game({.data = data});
  std::string player = NewPlayer(game);
  // Starts a match against the computer from the menu. It is used twice, as the second notice ends
  // the first match.
  auto play = [&] {
    game.Until([] { return CBestHttpNetworkManager::Instance()->IsConnected(); });
    game.Tap("btnComputer");
    game.Tap("btnPlay");
    game.Until([&] { return game.Shows("LudoScreen"); });
    game.Play(3);
  };
  play();
  Order({"other-device"});
  game.Tap("Btn_Continue");
  game.Play(3);
  EXPECT_TRUE(game.Shows("LudoScreen")) << "whoever stays plays on";
  Order({"other-device"});
  game.Tap("Btn_Cancel");
  PlayAsGuest(game);
  EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen") && ThePlayer().UserId() == player; }));
  play();
  Order({"log-out"});
  game.Tap("Btn_Continue");
  EXPECT_TRUE(game.Until([&] { return game.Shows("BtnGuest"); }));
}

TEST_F(Notices, OfADeletionSayWhenItIsTooLateToKeepTheAccount) {
  { NewPlayer(*std::make_unique<Driver>(Start{.data = data})); }
  for (const char* meanwhile : {"delete", "revoke-deletion"}) {
    { std::make_unique<Driver>(Start{.data = data})->Play(10); }
    Order({"request-deletion"});
    Driver game({.data = data});
    game.Until([&] { return game.Shows("AccountDeletionInProgressPopUp(Clone)"); });
    // Comes while the popup is already open, so the tap on Btn_Revoke is based on a state that no
    // longer holds.
    Order({meanwhile});
    game.Tap("Btn_Revoke");
    game.Play(0.5);
    // One side has to be a std::string, or two pointers would be compared instead of the words.
    if (meanwhile == std::string("delete"))
      EXPECT_EQ(game.Text("txtMessage"), "This account has been deleted");
    else
      EXPECT_TRUE(game.Until([&] { return game.Shows("AutoLogOutScreenNew"); }));
  }
}

TEST_F(Notices, OfADeletionLetThePlayerKeepTheAccount) {
  { NewPlayer(*std::make_unique<Driver>(Start{.data = data})); }
  Order({"request-deletion"});
  Driver game({.data = data});
  game.Tap("Btn_Revoke");
  game.Tap("Btn_Ok");
  EXPECT_TRUE(
      game.Until([&] { return game.Shows("MainMenuScreen") && !ScreenFlow::Instance()->IsPopActive(); }));
}

TEST(NoticesFromAfar, WhoTapsTwiceToKeepTheAccountStaysInIt) {
  FarServer far;
  { NewPlayer(*std::make_unique<Driver>(far.phone)); }
  std::string answer;
  // The far server keeps its data in a folder of its own below data, so the operator has to be
  // pointed there.
  EXPECT_TRUE(Operator(far.data + "/server", Engine::Folder() + "/assets").Do({"request-deletion"}, answer));
  Driver game(far.phone);
  far.middleman.only = NetworkConstant::ACCOUNT_DELETE_REVOKE;
  far.middleman.harm = Middleman::Harm::Late;
  game.Tap("Btn_Revoke");
  // The first answer is still out after 0.4, so the second tap sends the player's wish again. Two
  // requests must still end in one confirmation and the menu.
  game.Play(0.4);
  far.middleman.harm = Middleman::Harm::None;
  game.Tap("Btn_Revoke");
  game.Tap("Btn_Ok");
  EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
}

}  // namespace
