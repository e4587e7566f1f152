/*
 * Checks the popups that tell of a missing connection: which text and buttons they show, where
 * they lead and when they go away. The connection is broken by stopping the server, or the popup
 * is opened directly with a cause. NoInternetPopup covers the requests and screens that need the
 * net, and the one for SOCKET_DISCONNECTED covers the live connection.
 */
#include <gtest/gtest.h>

#include "account/LoginManager.h"
#include "account/LoginScreen.h"
#include "app/NoInternetPopup.h"
#include "app/ScreenFlow.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "tests/driver/NewPlayer.h"

namespace {

TEST(ConnectionPopups, SayWhatTheConnectionIsMissingFor) {
  Driver game;
  NewPlayer(game);
  game.Play(2);
  struct Case {
    int cause;
    const char *title, *button;
  };
  for (auto& [cause, title, button] : {Case{1, "You're offline", "btnRetry"},
                                       {100, "You're offline", "btnOk"},
                                       {106, "Download failed", "btnRetry"},
                                       {2, "No connection", "btnMenu"}}) {
    game.In([cause = cause] {
      NoInternetPopup::Show(cause);
      // A second cause arrives while the popup is open. Title and button must still be those of
      // the first.
      ScreenFlow::Instance()->GetLastPopup()->Get<NoInternetPopup>()->SetInfo(14);
    });
    game.Play(1);
    EXPECT_EQ(game.Text("title"), title) << "the first cause stays";
    EXPECT_EQ(game.Shows("btnOk"), cause == 100);
    game.Tap(button);
    EXPECT_TRUE(game.Until([&] { return !game.Shows("NoInternetPopup(Clone)"); })) << cause;
  }
}

TEST(ConnectionPopups, ComeWhereACounterLeadsToTheStore) {
  Driver game;
  NewPlayer(game);
  game.StopServer();
  // The game has to notice the loss before the tap, or the tap could still lead to the store.
  game.Until([] { return !InternetReachability::Instance()->IsReachable(); });
  game.Tap("btn_GemsBuy");
  EXPECT_TRUE(game.Until([&] { return game.Shows("NoInternetPopup(Clone)"); }));
  game.Tap("btnMenu");
  EXPECT_TRUE(game.Until([&] { return !game.Shows("NoInternetPopup(Clone)"); }));
}

TEST(ConnectionPopups, LeadHomeFromEveryScreenOfTheMenu) {
  Driver game;
  NewPlayer(game);
  // Two different screens lie over the friends. The way home must clear both the upper one and
  // FriendsScreen beneath it.
  for (auto over : {EMenuScreens::SETTING, EMenuScreens::REMOVEPLAYERPOP}) {
    game.In([over] {
      ScreenFlow::Instance()->ShowScreen(EMenuScreens::FRIENDS);
      ScreenFlow::Instance()->ShowScreen(over);
      NoInternetPopup::Show(NoInternetPopup::NoSignIn);
    });
    game.Tap("btnMenu");
    EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
    EXPECT_FALSE(game.Shows("FriendsScreen"));
  }
}

TEST(ConnectionPopups, SayNothingMoreOfItAtTheLoginOnceTheServerIsBack) {
  Driver game;
  NewPlayer(game);
  game.In([] {
    LoginManager::Instance()->LogoutClicked();
    LoginScreen::Open();
  });
  game.StopServer();
  game.Until([] { return !InternetReachability::Instance()->IsReachable(); });
  game.Tap("BtnFB");
  game.StartServer();
  game.Until([] { return InternetReachability::Instance()->IsReachable(); });
  // The popup was raised by BtnFB while the server was away. With the server back, a retry has to
  // close it within half a second and leave no toast behind.
  game.Tap("btnRetry");
  game.Play(0.5);
  EXPECT_FALSE(game.Shows("NoInternetPopup(Clone)"));
  EXPECT_FALSE(game.Shows("noServerToast")) << "nobody is connected before the login";
}

TEST(ConnectionPopups, WaitForTheLiveConnectionAndOfferMoreInTime) {
  Driver game;
  NewPlayer(game);
  game.In([] { ScreenFlow::Instance()->ShowPopup(EPopup::SOCKET_DISCONNECTED); });
  // The buttons come one by one: the menu between 7 and 9 seconds, the retry only after 9 and by
  // 31.
  game.Play(7);
  EXPECT_FALSE(game.Shows("Btn_Menu"));
  game.Play(2);
  EXPECT_TRUE(game.Shows("Btn_Menu"));
  EXPECT_FALSE(game.Shows("Btn_Retry"));
  game.Play(22);
  EXPECT_TRUE(game.Shows("Btn_Retry"));
  // Trying again is not yet a connection, so the popup stays until the state is Connected.
  game.In([] { CSocketHandler::Instance()->SocketConnectionActions(SOCKET_STATE::Reconnecting); });
  game.Play(1);
  EXPECT_TRUE(game.Shows("SocketDisconnectCanvas(Clone)"));
  game.In([] { CSocketHandler::Instance()->SocketConnectionActions(SOCKET_STATE::Connected); });
  EXPECT_TRUE(game.Until([&] { return !game.Shows("SocketDisconnectCanvas(Clone)"); }));
}

}  // namespace
