/*
 * Runs the game and its server in one process and takes away the room to write, to see what is
 * kept, what is refused and what goes on afterwards. The shortage is a limit on the whole process,
 * so it strikes both sides at once. It sits in an optional, which lets a test begin it with
 * emplace or in_place and end it with reset while everything else lives on. The last test needs no
 * such limit and blocks a single folder instead.
 */
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>

#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "base/Files.h"
#include "chests/ChestRequests.h"
#include "chests/ChestSlots.h"
#include "match/setup/MatchOrder.h"
#include "net/InternetReachability.h"
#include "server/OwnServer.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/PlayMatch.h"

namespace {

// As long as it lives no file can grow, whosoever it is.
struct FullDisk {
  FullDisk() {
    // A write beyond the limit raises this signal, which by default ends the process. Ignored, it
    // leaves the write to fail with an error.
    std::signal(SIGXFSZ, SIG_IGN);
    getrlimit(RLIMIT_FSIZE, &before);
    // Only the soft limit goes down to 0. The hard one keeps its value, since an ordinary process
    // could not raise it again when the destructor restores the old state.
    rlimit none{0, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &none);
  }
  ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before); }
  rlimit before{};
};

struct WithoutRoom : testing::Test, Installation {
  static void RentSlot(Driver& game) {
    game.In([] { ChestRequests::Instance()->PurchaseSlot(TheConfig().iap.chestSlotUnlockPacks.at(0), {}); });
  }
};

TEST_F(WithoutRoom, NothingIsLostThatWasStoredAndThePlayerIsTold) {
  std::string id;
  Money before;
  // Declared outside the block, so that the disk is still full when the first game has ended and
  // the second one starts on the same data.
  std::optional<FullDisk> full;
  {
    Driver game({.data = data});
    id = NewPlayer(game);
    game.Until([] { return InternetReachability::Instance()->IsLive(); });
    game.Play(5);
    before = MoneyAt(game.Server(), id);
    full.emplace();
    game.In([] { Of<Device>().Plain().Set("what they did", 1); });
    EXPECT_TRUE(game.Until([&] { return game.Text("txtMessage") == "Your progress can’t be saved"; }));
    RentSlot(game);
    game.Play(15);
    EXPECT_EQ(MoneyAt(game.Server(), id), before) << "what can't be stored isn't paid";
    EXPECT_EQ(MoneyShown(game), before);
  }
  Loop loop(Loop::Time::Driven);
  OwnServer server(loop, {.data = data, .assets = Engine::Folder() + "/assets"});
  Driver game({.data = data, .servers = GameServer::ServersFile(data), .loop = &loop});
  EXPECT_EQ(WhoIsAtHome(game), id);
  game.Play(5);
  // Checked before the reset, so that the connection made afterwards can only follow from the room
  // regained.
  EXPECT_FALSE(game.In([] { return InternetReachability::Instance()->IsLive(); }));
  full.reset();
  game.Until([] { return InternetReachability::Instance()->IsLive(); });
  game.Play(5);
  EXPECT_EQ(MoneyShown(game), before);
  RentSlot(game);
  game.Play(5);
  EXPECT_GT(game.In([] { return OfPlayer<ChestSlots>().RentLeft(); }), 0) << "all is well again";
}

TEST_F(WithoutRoom, AVeryFirstStartGoesOnlineAsSoonAsThereIsRoom) {
  std::optional<FullDisk> full(std::in_place);
  Loop loop(Loop::Time::Driven);
  OwnServer server(loop, {.data = data, .assets = Engine::Folder() + "/assets", .firstLevel = 21});
  Driver game({.data = data, .servers = GameServer::ServersFile(data), .loop = &loop});
  PassTheStory(game);
  game.Until([&] { return game.Shows("MainMenuScreen"); });
  game.Play(15);
  full.reset();
  EXPECT_TRUE(game.Until([] { return InternetReachability::Instance()->IsLive() && ThePlayer().IsKnown(); }));
}

TEST_F(WithoutRoom, AMatchStandsStillAndThenGoesOnToItsEnd) {
  Driver game({.data = data});
  std::string id = NewPlayer(game);
  game.Play(3);
  game.In([] { MatchOrder::From("online,2,quick")->Begin(); });
  auto isOver = [] { return ScreenFlow::Instance()->CurrentActiveScreen() == "OnlineResultScreen"; };
  // The match must still be running after 25 seconds, or the disk would fill up too late to
  // interrupt anything.
  EXPECT_FALSE(PlayUntil(game, isOver, 25));
  std::optional<FullDisk> full(std::in_place);
  EXPECT_FALSE(PlayUntil(game, isOver, 20));
  full.reset();
  EXPECT_TRUE(PlayUntil(game, isOver));
  game.Play(5);
  EXPECT_EQ(MoneyShown(game), MoneyAt(game.Server(), id));
  EXPECT_EQ(game.Server().players.Find(id)->profile.totalMatches, 1);
}

TEST_F(WithoutRoom, TheCitySaysWhyItCantBeSeen) {
  // A plain file under this name keeps a folder of the same name from being made.
  Files::Write(data + "/assets", "a file where its pictures would lie");
  Driver game({.data = data});
  PassTheStory(game);
  game.Until([&] { return game.Shows("MainMenuScreen"); });
  game.Tap("btnBrassmoor");
  EXPECT_TRUE(game.Until([&] { return game.Text("info").starts_with("There’s no room for the city"); }));
  game.Tap("btnMenu");
  EXPECT_TRUE(game.Until([&] { return game.Shows("btnBrassmoor"); }));
}

}  // namespace
