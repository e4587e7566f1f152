/*
 * Sends server pushes to a running game and checks who hears them, in what order, and how long an
 * unheard one is kept. Listen registers a callback that appends its receiver's number to `heard`;
 * Push empties that string, sends one event and plays on, so an empty result means that nobody
 * heard it. One test looks at the money shown instead.
 */
#include <gtest/gtest.h>

#include "account/AccountDeleteHandler.h"
#include "app/CSocketRegisterEventListener.h"
#include "app/ConfigLoader.h"
#include "app/ScreenFlow.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "tests/driver/NewPlayer.h"

// What the server pushes reaches whoever waits for it.
namespace {

struct Pushes : testing::Test {
  Pushes() {
    PassTheStory(game);
    game.Until([] { return InternetReachability::Instance()->IsOnline(); });
  }
  void Listen(PushReceiver receiver, ESocketCallType event) {
    game.In([&] {
      auto pushes = CSocketRegisterEventListener::Instance();
      pushes->Register(receiver, event, SocketCallback(pushes.get(), [this, receiver](const std::string&) {
                         heard += std::to_string(int(receiver));
                       }));
    });
  }
  std::string Push(ESocketCallType event, double seconds = 0.2) {
    // Whatever earlier pushes left is dropped first, so the result covers this call alone.
    heard.clear();
    std::string id = game.In([] { return ThePlayer().UserId(); });
    game.Server().live.Push(id, event, Json::MakeObject());
    game.Play(seconds);
    return heard;
  }
  Driver game;
  std::string heard;
};

TEST_F(Pushes, NewsOfFriendsDontDisturbWhoCouldntAnswer) {
  using enum ESocketCallType;
  auto maintenance = [](bool on) {
    for (auto& notice : *ConfigLoader::Instance()->gameConfig.newPopupOrder.popupOrder)
      if (notice.priority == POPUPORDER::UnderMaintenance) notice.active = on;
  };
  auto blocked = [](bool on) { ThePlayer().reportedStatus = on ? 2 : 0; };
  auto deletion = [](bool on) {
    auto handler = AccountDeleteHandler::Instance();
    handler->shown = on ? handler.get() : nullptr;
  };
  // The row {ResponseGameInvite, true, false, false} is heard under maintenance, but neither when
  // blocked nor during a deletion.
  struct {
    ESocketCallType event;
    bool maintenance, blocked, deletion;  // whether it is heard all the same
  } cases[] = {{FriendOnline, false, false, false},
               {GameInvite, false, false, false},
               {ResponseGameInvite, true, false, false},
               {AutoLogoutResponce, false, false, true},
               {UserMultipleLogin, true, true, true}};
  for (auto& c : cases) {
    SCOPED_TRACE(NameOf(c.event));
    Listen(c.event == AutoLogoutResponce ? PushReceiver::AthenticationFailerHandler
                                         : PushReceiver::GameInviteManager,
           c.event);
    // Heard with nothing in the way; otherwise a callback that never fires would satisfy every
    // expected false below.
    EXPECT_NE(Push(c.event), "");
    // Takes the state back before returning, so that the three are tried one at a time.
    auto heardDuring = [&](void (*set)(bool)) {
      game.In([&] { set(true); });
      bool isHeard = !Push(c.event).empty();
      game.In([&] { set(false); });
      return isHeard;
    };
    EXPECT_EQ(heardDuring(maintenance), c.maintenance);
    EXPECT_EQ(heardDuring(blocked), c.blocked);
    EXPECT_EQ(heardDuring(deletion), c.deletion);
  }
}

TEST_F(Pushes, TheEndOfAMatchThatWasLeftBringsWhatItWon) {
  std::string id = WhoIsAtHome(game);
  game.Play(5);
  auto player = *game.Server().players.Find(id);
  // Booked on the server alone, so the two amounts agree only once the phone has fetched its money
  // again.
  game.Server().players.Book(player, {.bricks = 7}, "test");
  Push(ESocketCallType::FetchResult, 3);
  EXPECT_EQ(MoneyShown(game), MoneyAt(game.Server(), id));
}

TEST_F(Pushes, APrivateRoomsNewsWaitForItsScreen) {
  using enum ESocketCallType;
  auto room = PushReceiver::PrivateRoomSearchingScreen;
  std::string number = std::to_string(int(room));
  // Nobody listens yet: after 3 seconds the push must still reach the late listener, while the one
  // further down, 11 seconds old, must not.
  Push(JoinRoom, 3);
  Listen(room, JoinRoom);
  game.Play(0.1);
  EXPECT_EQ(heard, number);
  EXPECT_EQ(Push(JoinRoom), number);
  game.In([&] { CSocketRegisterEventListener::Instance()->Unregister(room); });
  Push(JoinRoom, 11);
  Listen(room, JoinRoom);
  game.Play(1);
  EXPECT_EQ(heard, "") << "too late";

  // Several who want the same have their order, whoever came first.
  Listen(PushReceiver::OnlineResultScreen, NoPlayerFound);
  Listen(PushReceiver::OnlineSearchingScreen, NoPlayerFound);
  // The result screen registered first and is still heard last.
  EXPECT_EQ(Push(NoPlayerFound), std::to_string(int(PushReceiver::OnlineSearchingScreen)) +
                                     std::to_string(int(PushReceiver::OnlineResultScreen)));
}

}  // namespace
