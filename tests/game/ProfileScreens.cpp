#include "app/OfPlayer.h"
#include "match/LudoController.h"
#include "match/setup/MatchOrder.h"
#include "server/Friends.h"
#include "social/BlockedPlayers.h"
#include "social/FriendLists.h"
#include "social/profile/ProfilePanel.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/PlayMatch.h"

namespace {

TEST(ProfileScreens, ThePartOfWonMatchesIsRoundedToTheEvenNeighbour) {
  const struct {
    int won, matches, share;
  } cases[] = {{0, 0, 0}, {1, 3, 33}, {1, 8, 12}, {3, 8, 38}, {5, 5, 100}};
  for (auto& [won, matches, share] : cases) EXPECT_EQ(ProfilePanel::WinPercentage(won, matches), share);
}

TEST(ProfileScreens, TheOwnOneTellsWhatTheServerHasCounted) {
  Driver game;
  auto player = *game.Server().players.Find(NewPlayer(game));
  player.name = "Maximiliana Amalia";
  auto& profile = player.profile;
  profile.totalMatches = 8;
  profile.won4p = 3;
  profile.bestWinStreak = 2;
  profile.country = "DE";
  game.Server().players.Save(player);
  game.Tap("Btnprofile");
  EXPECT_TRUE(game.Until([&] { return game.Text("winPercentage") == "38%"; }));
  EXPECT_EQ(game.Text("playerName"), "Maximiliana ***");
  EXPECT_EQ(game.Text("totalMatchWon"), "3 / 8");
  EXPECT_EQ(game.Text("bestWinStreak"), "2");
  EXPECT_EQ(game.Text("countryFlag"), "🇩🇪");
  game.Play(1);
  game.Shot(testing::TempDir() + "profile.png");
  game.Back();
  EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
}

struct ProfileAtTheTable : testing::Test {
  Driver ann, ben{{.servers = ann.ServersFile(), .loop = &ann.TheLoop()}};
  std::string annId, benId;

  void SetUp() override {
    annId = NewPlayer(ann);
    benId = NewPlayer(ben);
    ann.Play(1);
    for (Driver* game : {&ann, &ben}) game->In([] { MatchOrder::From("online,2")->Begin(); });
    for (Driver* game : {&ann, &ben})
      ASSERT_TRUE(game->Until([] { return LudoController::Instance()->gameStarted; }));
  }
  void OpenProfile(const std::string& userId) {
    SceneObject* picture = ann.In([&] {
      auto table = BoardController::Instance();
      return table->HolderOf(table->board.Find(userId)->id).Object().FindBelow("btnProfile");
    });
    ann.Tap(*picture);
    ASSERT_TRUE(ann.Until([&] { return ann.Shows("details"); }));
    ann.Play(1);
  }
};

TEST_F(ProfileAtTheTable, AnOpponentIsAskedToBecomeAFriend) {
  OpenProfile(benId);
  ann.Shot(testing::TempDir() + "profile-other.png");
  ann.Tap("btnAddFriend");
  EXPECT_TRUE(ann.Until([&] { return !ann.Shows("GamePlayerProfileScreen"); }));
  EXPECT_TRUE(Friends(ann.Server(), *ann.Server().players.Find(annId)).HasAsked(benId));
  OpenProfile(benId);
  EXPECT_FALSE(ann.Shows("btnAddFriend")) << "once is enough";
}

TEST_F(ProfileAtTheTable, AnOpponentIsSilencedAndReported) {
  OpenProfile(benId);
  ann.Tap("btnBlock");
  EXPECT_TRUE(ann.In([&] { return BlockedPlayers().IsExists(benId); }));
  ann.Tap("btnBlock");
  EXPECT_FALSE(ann.In([&] { return BlockedPlayers().IsExists(benId); }));
  ann.Tap("reportPlayerBtn");
  EXPECT_TRUE(ann.Until([&] { return ann.Shows("ReportPlayerScreen"); }));
  ann.Play(1);
  ann.Shot(testing::TempDir() + "profile-report.png");
  ann.Back();
  EXPECT_TRUE(ann.Until([&] { return ann.Shows("GamePlayerProfileScreen"); }));
  ann.Back();
  OpenProfile(annId);
  for (auto button : {"btnAddFriend", "btnBlock", "reportPlayerBtn"}) EXPECT_FALSE(ann.Shows(button));
}

}  // namespace
