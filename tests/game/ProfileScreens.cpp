/*
 * Drives the profile screens by tapping objects by name and compares what they show with the
 * account the server holds. Tests of the own profile change a copy of that account, save it and
 * then open the screen; ProfileEditor starts in the editor and checks what reaches the server
 * after saveBtn. ProfileAtTheTable puts two phones into one match and opens a player's profile
 * from the board. Until bridges the frames that screens and answers take to arrive.
 */
#include "account/LoginManager.h"
#include "account/SocialSignIn.h"
#include "app/BlockedPlayers.h"
#include "app/GameConfig.h"
#include "app/ItemArt.h"
#include "app/OfPlayer.h"
#include "engine/ui/InputField.h"
#include "items/ItemRequests.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/setup/MatchOrder.h"
#include "rewards/LeagueManager.h"
#include "server/Friends.h"
#include "server/Items.h"
#include "server/Leagues.h"
#include "social/FriendRequests.h"
#include "social/profile/ProfilePanel.h"
#include "tests/driver/NewPlayer.h"

namespace {

// Halves go to the even neighbour: 1 of 8 is 12.5 and becomes 12, 3 of 8 is 37.5 and becomes 38.
// No matches at all give 0 instead of a division by zero.
TEST(ProfileScreens, ThePartOfWonMatchesIsRoundedToTheEvenNeighbour) {
  const struct {
    int won, matches, share;
  } cases[] = {{0, 0, 0}, {1, 3, 33}, {1, 8, 12}, {3, 8, 38}, {5, 5, 100}};
  for (auto& [won, matches, share] : cases) EXPECT_EQ(ProfilePanel::WinPercentage(won, matches), share);
}

TEST(ProfileScreens, TheOwnOneTellsWhatTheServerHasCounted) {
  Driver game;
  // This is a copy, so changes to it count only after Save, which has to come before the profile
  // is opened.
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
  // The name is cut after twelve characters, the space included, and three stars follow.
  EXPECT_EQ(game.Text("playerName"), "Maximiliana ***");
  EXPECT_EQ(game.Text("totalMatchWon"), "3 / 8");
  EXPECT_EQ(game.Text("bestWinStreak"), "2");
  EXPECT_EQ(game.Text("countryFlag"), "🇩🇪");
  game.Play(1);
  game.Shot(testing::TempDir() + "profile.png");
  game.Back();
  EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
}

TEST(ProfileScreens, TheBadgeTellsHowThePlayerStandsInTheLeague) {
  Driver game;
  auto player = *game.Server().players.Find(NewPlayer(game));
  player.profile.level = kLeagueLevel;
  game.Server().players.Save(player);
  Leagues(game.Server(), player).Count(40);
  // The badge comes with the profile, so that is fetched again after the server has counted the
  // 40, and the screen is opened once the badge is there.
  game.In([] { LoginManager::Instance()->GetUserProfile(); });
  ASSERT_TRUE(game.Until([] { return ThePlayer().badges == int(LeagueBadge::ELITE); }));
  game.Tap("Btnprofile");
  game.Play(1);
  game.Tap("btnBadge");
  ASSERT_TRUE(game.Until([&] { return game.Text("PlayerScoreText") == "40"; }));
  EXPECT_TRUE(game.Until([&] { return game.Find("MyRewardslist")->ChildCount() > 0; }));
  game.Play(1);
  game.Shot(testing::TempDir() + "profile-standing.png");
  game.Back();
  EXPECT_FALSE(game.Shows("standing"));
  EXPECT_TRUE(game.Shows("PlayerProfileScreen"));
  // This way out doesn't go through Back, so the standing is still open when the screen is left
  // and must be gone on the next visit.
  game.Tap("btnBadge");
  game.Tap("btn_CoinsBuy");
  game.Tap("home");
  game.Tap("Btnprofile");
  EXPECT_FALSE(game.Shows("standing")) << "whoever has left from there begins at the profile";
}

// Each test begins in the open editor with a new player. The game is declared before the player's
// id because NewPlayer needs it; if the assertion in SetUp fails, the test body is skipped.
struct ProfileEditor : testing::Test {
  Driver game;
  std::string player = NewPlayer(game);

  void SetUp() override {
    game.Play(2);
    game.Tap("Btnprofile");
    game.Tap("btnEdit");
    ASSERT_TRUE(game.Until([&] { return game.Shows("saveBtn"); }));
    game.Play(1);
  }
  PlayerAccount AtServer() { return *game.Server().players.Find(player); }
  void TypeName(const std::string& name) {
    game.In([&] { game.Find("playerName")->Get<InputField>()->SetValue(""); });
    game.Tap("playerName");
    game.Type(name);
  }
  // The place in the list is also what gets saved: avatar 6 ends up as pImg "6", frame 1 as
  // frameId 1.
  void Choose(const std::string& list, size_t place) {
    game.Tap(*game.Find(list)->Child(place)->Find("button"));
  }
};

TEST_F(ProfileEditor, WhatIsSavedEverybodySees) {
  TypeName("Amira");
  Choose("avatarContent", 6);
  game.Shot(testing::TempDir() + "profile-edit.png");
  game.Tap("btnCountry");
  game.Play(1);
  game.Shot(testing::TempDir() + "profile-countries.png");
  // The test doesn't care which row this is, so it checks just the length of the code and keeps
  // the name for the failure message.
  game.Tap("CountryRow(Clone)");
  std::string country = game.Text("countryName");
  game.Tap("saveBtn");
  ASSERT_TRUE(game.Until([&] { return game.Shows("PlayerProfileScreen"); }));
  EXPECT_EQ(game.Text("playerName"), "Amira");
  EXPECT_EQ(AtServer().name, "Amira");
  EXPECT_EQ(AtServer().profile.pImg, "6");
  EXPECT_EQ(AtServer().profile.country.size(), 2u) << country;
}

TEST_F(ProfileEditor, WhoeverSignsInThereCanChooseTheirPicture) {
  size_t pictures = game.Find("avatarContent")->ChildCount();
  game.Tap("BtnLoginFB");
  game.Tap("Amira");
  game.Tap("Btn_Ok");
  ASSERT_TRUE(game.Until([&] { return game.Shows("saveBtn"); }));
  EXPECT_EQ(game.Find("avatarContent")->ChildCount(), pictures + 1);
}

TEST_F(ProfileEditor, WhoeverLeavesFacebookThereLosesItsPicture) {
  size_t pictures = game.Find("avatarContent")->ChildCount();
  // Apple adds no tile: after both sign-ins the count is one up, and leaving Facebook brings it
  // back to where it began.
  game.In([] { SocialSignIn::With(ELoginType::APPLE)->Login(); });
  game.Tap("Amira");
  ASSERT_TRUE(
      game.Until([&] { return ThePlayer().LoginType == ELoginType::APPLE && game.Shows("saveBtn"); }));
  game.Tap("BtnLoginFB");
  game.Tap("Amira");
  game.Tap("Btn_Continue");
  game.Tap("Btn_Ok");
  ASSERT_TRUE(game.Until([&] { return game.Shows("saveBtn"); }));
  EXPECT_EQ(game.Find("avatarContent")->ChildCount(), pictures + 1);
  game.Tap("BtnLoginFB");
  EXPECT_EQ(game.Find("avatarContent")->ChildCount(), pictures);
  game.Tap("saveBtn");
  // After Facebook was left, saving leads to the main menu instead of the profile, and the picture
  // falls back to 0.
  ASSERT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
  EXPECT_EQ(AtServer().profile.pImg, "0");
}

TEST_F(ProfileEditor, AFrameIsPutOnWithTheRest) {
  auto account = AtServer();
  Items(game.Server(), account).Lend(EquipmentItemType::FRAME, 1, 3600 * 1000);
  game.Server().players.Save(account);
  // The frame was lent at the server, so the game fetches its inventory and enters the editor
  // again before looking for it.
  game.In([] { ItemRequests::Instance()->GetUserInventory(); });
  game.Play(1);
  game.Back();
  game.Tap("btnEdit");
  game.Tap("frameButton");
  ASSERT_TRUE(game.In([&] { return game.Find("frameContent")->ChildCount() > 2; }))
      << "the crown is unlocked";
  Choose("frameContent", 1);
  game.Play(0.5);
  game.Shot(testing::TempDir() + "profile-frames.png");
  game.Tap("saveBtn");
  ASSERT_TRUE(game.Until([&] { return game.Shows("PlayerProfileScreen"); }));
  auto isShown = [&] { return game.Find("frame")->Get<Image>()->Art() == FrameArt(1, ""); };
  EXPECT_TRUE(game.Until(isShown));
  EXPECT_EQ(AtServer().profile.equippedItem.frameId, 1);
}

TEST_F(ProfileEditor, WhatCantBeSavedStaysAsItWasTyped) {
  std::string before = AtServer().name;
  TypeName("Amira");
  game.StopServer();
  game.Tap("saveBtn");
  // Time for the request to fail. The editor and the typed name stay, while the player's own name
  // is still the old one.
  game.Play(20);
  EXPECT_TRUE(game.Shows("PlayerProfileEditScreen"));
  EXPECT_EQ(game.In([&] { return game.Find("playerName")->Get<InputField>()->Value(); }), "Amira");
  EXPECT_EQ(game.In([] { return ThePlayer().Name.Get(); }), before);
}

TEST_F(ProfileEditor, NobodyIsCalledNothingOrAnInsult) {
  std::string before = AtServer().name;
  // Tapping avatarButton ends the typing, and that is when a name of blanks or an abusive word
  // gives way to the old one.
  for (std::string name : {std::string("   "), game.In([] { return TheConfig().abusive_words.at(0); })}) {
    TypeName(name);
    game.Tap("avatarButton");
    EXPECT_EQ(game.In([&] { return game.Find("playerName")->Get<InputField>()->Value(); }), before);
  }
  TypeName("Amira123456");
  game.Tap("avatarButton");
  EXPECT_TRUE(game.Shows("playerNameInfo"));
  game.Back();
  game.Play(1);
  EXPECT_EQ(AtServer().name, before);
}

// Ann's phone brings the server; ben gets its server file and the same loop. That is why ann is
// declared first, and so destroyed last.
struct ProfileAtTheTable : testing::Test {
  Driver ann, ben{{.servers = ann.ServersFile(), .loop = &ann.TheLoop()}};
  std::string annId, benId;

  void SetUp() override {
    annId = NewPlayer(ann);
    benId = NewPlayer(ben);
    ann.Play(1);
    // Both order before either is waited for. A single phone comes to a match too, as in
    // Purse.cpp, so ann alone could be seated with somebody other than ben.
    for (Driver* game : {&ann, &ben}) game->In([] { MatchOrder::From("online,2")->Begin(); });
    for (Driver* game : {&ann, &ben})
      ASSERT_TRUE(game->Until([] { return LudoController::Instance()->gameStarted; }));
  }
  // Goes from the user id to the seat on the board, then to its holder and the picture in it, so
  // the player must sit at ann's table.
  void OpenProfile(const std::string& userId) {
    SceneObject* picture = ann.In([&] {
      auto table = BoardController::Instance();
      return table->HolderOf(table->board.Find(userId)->id).Object().FindBelow("btnProfile");
    });
    ann.Play(0.2);  // what was closed before fades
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

TEST_F(ProfileAtTheTable, AnOpponentWhomAnotherPhoneHasAskedIsNotOfferedAnyMore) {
  OpenProfile(benId);
  ASSERT_TRUE(ann.Until([&] { return ann.Shows("btnAddFriend"); }));
  // Asked directly at the server once the profile is open, so ann's screen still offers the
  // button; her tap must then end as if the request had been her own.
  Friends(ann.Server(), *ann.Server().players.Find(annId)).Ask(benId);
  ann.Tap("btnAddFriend");
  ann.Play(1);
  EXPECT_EQ(ann.Text("waitingText"), "Request sent");
}

TEST_F(ProfileAtTheTable, AnOpponentWhoSaysNoCanBeAskedAgain) {
  ann.In([&] { FriendRequests::Instance()->AddFriend(benId); });
  ann.Play(1);
  OpenProfile(benId);
  ben.Tap("rejectBtn");
  // Short enough to catch the refusal, which later makes way for the button.
  ann.Play(0.5);
  EXPECT_EQ(ann.Text("waitingText"), "Request has Declined");
  EXPECT_TRUE(ann.Until([&] { return ann.Shows("btnAddFriend"); }));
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
  ann.Tap("tglAbusiveChat");
  ann.Tap("submitBtn");
  EXPECT_TRUE(ann.Until([&] { return !ann.Shows("ReportPlayerScreen"); }));
  ann.Play(0.5);
  EXPECT_FALSE(ann.Find("reportPlayerBtn")->Get<Button>()->IsUsable()) << "once is enough";
  ann.Back();
  // The own picture opens the same details, but without the buttons meant for others.
  OpenProfile(annId);
  for (auto button : {"btnAddFriend", "btnBlock", "reportPlayerBtn"}) EXPECT_FALSE(ann.Shows(button));
}

}  // namespace
