/*
 * Opens the leaderboard popup and reads its rows for a player who is alone, has met somebody, has
 * friends or loses the connection. The fixture's two phones share one server and one loop;
 * meetings, friendships and stars are mostly set up directly on that server, and the popup is then
 * opened and read on ann's phone. The test from afar uses a FarServer instead, so that single
 * answers can be held up on their way.
 */
#include <gmock/gmock.h>

#include "server/Friends.h"
#include "social/LeaderboardPopup.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"

namespace {

using testing::ElementsAre;

// What the rows that can be seen say, from the top down.
std::vector<std::string> Names(Driver& phone) {
  return phone.In([&] {
    std::vector<std::string> names;
    // A row adds its shown texts in the order of the inner list, so a heading stands before the
    // name in its row, and texts that are hidden add nothing.
    for (auto& row : phone.Find("board/content")->AllBelow<LeaderboardRow>())
      for (const char* name : {"heading", "playerName", "playerProfileNameText"})
        if (auto text = row->Object().FindBelow(name, Look::Shown))
          names.push_back(text->Get<Text>()->Shown());
    return names;
  });
}

struct StarBoard : testing::Test {
  // The order matters: ben is built from ann's servers file and loop, and is destroyed before her.
  Driver ann, ben{{.servers = ann.ServersFile(), .loop = &ann.TheLoop()}};
  std::string annId = NewPlayer(ann), benId = NewPlayer(ben);
  std::string benName = ben.In([] { return ThePlayer().Name.Get(); });

  // In a match, without becoming friends.
  void MeetBen() {
    PlayerJoinedData seat;
    seat._userId = benId;
    Friends(ann.Server(), *ann.Server().players.Find(annId)).Meet(seat);
  }
  void Open() {
    ann.Tap("Btn_Leaderboard");
    ann.Play(2);
  }
};

TEST_F(StarBoard, WhoeverHasNoFriendsIsShownWhomTheyHaveMet) {
  Open();
  EXPECT_THAT(Names(ann), ElementsAre("You"));
  EXPECT_TRUE(ann.Shows("fbLoginBtn"));
  // The first Back leaves the info, the second the board, so that the next Open starts from home
  // and asks again.
  ann.Tap("infoBtn");
  ann.Play(1);
  ann.Back();
  ann.Play(1);
  ann.Back();
  ann.Play(1);

  MeetBen();
  Open();
  EXPECT_THAT(Names(ann), ElementsAre("You", "Do you know them?", benName));
  ann.Tap("addBtn");
  ann.Play(1);
  EXPECT_TRUE(ann.Shows("sentMark"));
}

TEST_F(StarBoard, ComesWithTheConnection) {
  ann.Play(5);
  ann.StopServer();  // just as the player taps
  ann.In([] { ScreenFlow::Instance()->ShowPopup(EPopup::LEADERBOARD_POPUP); });
  EXPECT_TRUE(ann.Until([&] { return ann.Shows("messageText"); }));
  // No tap follows the restart, so the rows have to come from the board's own asking.
  ann.StartServer();
  EXPECT_TRUE(ann.Until([&] { return ann.Shows("LeaderboardRow(Clone)"); }));
}

TEST(StarBoardFromAfar, ComesAlthoughItsAnswersGetLost) {
  FarServer far;
  Driver game(far.phone);
  NewPlayer(game);
  // Set after NewPlayer and for this one request, so that signing up isn't disturbed.
  far.middleman.only = NetworkConstant::FriendsLeaderboardList;
  far.middleman.harm = Middleman::Harm::Late;
  game.Tap("Btn_Leaderboard");
  EXPECT_TRUE(game.Until([&] { return game.Shows("messageText"); }));
  far.middleman.harm = Middleman::Harm::None;
  EXPECT_TRUE(game.Until([&] { return game.Shows("LeaderboardRow(Clone)"); }));
}

TEST_F(StarBoard, WhoeverSignsInThereIsLedBackToIt) {
  Open();
  ann.Tap("fbLoginBtn");
  ann.Tap("Amira");
  ann.Tap("Btn_Ok");
  EXPECT_TRUE(ann.Until([&] { return ann.Shows("inviteFbBtn"); }));
}

TEST_F(StarBoard, InTheCityANewFriendCanBeInvitedToo) {
  MeetBen();
  ann.Tap("btnBrassmoor");
  ASSERT_TRUE(ann.Until([&] { return ann.Shows("MapUIScreen"); }));
  ann.In([] { ScreenFlow::Instance()->ShowPopup(EPopup::LEADERBOARD_POPUP); });
  ann.Play(2);
  // Ben asks while ann's board is already open, so her tap on addBtn answers his request and makes
  // them friends. Going to the world and back then shows him with an invite button.
  Friends(ann.Server(), *ann.Server().players.Find(benId)).Ask(annId);
  ann.Tap("addBtn");
  ann.Play(1);
  ann.Tap("globalBtn");
  ann.Tap("friendsBtn");
  ann.Tap("inviteBtn");
  EXPECT_TRUE(ann.Until([&] { return ann.Shows("createRooBtn"); }));
}

TEST_F(StarBoard, FriendsAndTheWorldAreRankedByTheirStars) {
  auto& server = ann.Server();
  auto player = *server.players.Find(benId);
  server.players.Book(player, {.stars = 7}, "test");
  // It takes a request from each side to make a friendship, hence the two calls.
  Friends(server, player).Ask(annId);
  Friends(server, *server.players.Find(annId)).Ask(benId);
  Driver blocked({.servers = ann.ServersFile(), .loop = &ann.TheLoop()});
  auto cheat = *server.players.Find(NewPlayer(blocked));
  // Nine stars would put this player above Ben's seven: if blocked players counted, ann would be
  // 53rd and not 50 + 1 + 1 = 52nd.
  server.players.Book(cheat, {.stars = 9}, "test");
  server.players.SetState(cheat.id, ACCOUNT_STATE::BLOCKED);
  Open();
  EXPECT_THAT(Names(ann), ElementsAre(benName, "You"));
  EXPECT_TRUE(ann.Shows("inviteFbBtn"));
  ann.Tap("globalBtn");
  ann.Play(1);
  EXPECT_EQ(ann.Find("own")->FindBelow("rankText")->Get<Text>()->Shown(), "52")
      << "behind the server's own fifty and Ben, but nobody who is blocked";
  EXPECT_FALSE(ann.Shows("inviteFbBtn"));
  ann.Tap("friendsBtn");
  ann.Play(1);
  EXPECT_THAT(Names(ann), ElementsAre(benName, "You"));
}

}  // namespace
