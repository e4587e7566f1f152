/*
 * Lets a running game show short messages and reads from the screen which of them is up at a given
 * moment. Say hands a message to the game, Play and Until let time pass, and Shown gives back the
 * text, so the tests are timelines of requests and sightings. Sequential messages queue behind the
 * one on show, while the other kind pushes in front. A change of scene drops whatever was queued
 * before it.
 */
#include <gtest/gtest.h>

#include "app/LocalizationManager.h"
#include "app/SceneTransition.h"
#include "app/Settings.h"
#include "app/ToastManager.h"
#include "engine/Device.h"
#include "start/AppManager.h"
#include "tests/driver/Driver.h"

namespace {

class Toasts : public testing::Test {
 protected:
  Toasts() {
    // Once the app has loaded, shakes are counted instead of passed to a phone. The counter is
    // declared before the driver, so it still exists while the driver is torn down.
    game.Until([] { return AppManager::Instance()->isAppLoaded; });
    game.In([&] { Of<Device>().vibrates = [&] { ++shakes; }; });
  }
  void Say(const std::string& message, ToastMsgType type = ToastMsgType::Sequential) {
    game.In([&] { ToastManager::Instance()->ShowToast(message, type); });
  }
  // An empty answer means that no toast is in sight, which is how the tests wait for one to end.
  std::string Shown() { return game.Shows("messageToast") ? game.Text("txtMessage") : ""; }
  int shakes = 0;
  Driver game;
};

TEST_F(Toasts, WaitForEachOther) {
  Say("first");
  Say("second");
  game.Play(0.3);
  EXPECT_EQ(Shown(), "first");
  EXPECT_TRUE(game.Until([&] { return Shown() == "second"; }));
  EXPECT_TRUE(game.Until([&] { return Shown() == ""; }));
  Say("first");
  // This displaces "first" before anybody could read it, so "first" has to come back afterwards.
  Say("at once", ToastMsgType::Non_Sequential);
  game.Play(0.1);
  EXPECT_EQ(Shown(), "at once");
  EXPECT_TRUE(game.Until([&] { return Shown() == "first"; })) << "nobody has read it yet";
}

TEST_F(Toasts, SaidAgainAreSaidOnce) {
  // Twenty requests within two seconds, yet only one "a" and one "b" may come of them: three
  // seconds after "b" was seen nothing is left.
  for (int i = 0; i < 10; ++i) {
    Say("a");
    Say("b");
    game.Play(0.2);
    EXPECT_EQ(Shown(), "a");
  }
  EXPECT_TRUE(game.Until([&] { return Shown() == "b"; }));
  game.Play(3);
  EXPECT_EQ(Shown(), "");

  Say("c");
  SceneObject& toast = *game.Find("messageToast");
  // The repeat comes while the toast is partly transparent, when starting it anew would show as a
  // change of position.
  game.Until([&] { return toast.Get<Fader>()->Opacity() < 1; });
  Vec2 place = toast.Position();
  Say("c");
  game.Play(0.4);
  EXPECT_EQ(toast.Position(), place) << "it stays instead of sliding in anew";
}

TEST_F(Toasts, StayUntilTheyAreRead) {
  double began = game.TheLoop().Now();
  Say("A long sentence that tells the player why the match that they were waiting for has not begun");
  game.Until([&] { return Shown() == ""; });
  EXPECT_GT(game.TheLoop().Now() - began, 4);
}

TEST_F(Toasts, SpeakThePlayersLanguage) {
  game.In([] { LocalizationManager::Instance()->SetLanguage(LanguageType::DE); });
  std::string german = game.In([] { return LocalizationManager::Instance()->GetTerm("627"); });
  EXPECT_FALSE(german.empty());
  // The first two differ only in their capitals and find the same term; the third is misspelt,
  // finds none and appears as it was said. Waiting for an empty screen each time keeps the second
  // from passing on the sight of the first.
  for (auto [said, shown] :
       {std::pair("Back Key Functionality is not available!", german),
        {"Back key functionality is not available!", german},
        {"Back Key Functionality is not avilable", "Back Key Functionality is not avilable"}}) {
    Say(said);
    EXPECT_TRUE(game.Until([&] { return Shown() == shown; })) << said;
    EXPECT_TRUE(game.Until([&] { return Shown() == ""; }));
  }
  game.In([] { Of<Device>().onNotSaved(); });
  EXPECT_TRUE(game.Until([&] { return Shown().starts_with("Dein Fortschritt"); }));
}

TEST_F(Toasts, AreHeardAfterAChangeOfScene) {
  Say("of the old scene");
  game.Play(0.3);
  game.In([] { SceneTransition::Instance()->ChangeScene(EScene::Raid, SceneTransitionType::None); });
  Say("why it had to end");
  for (int i = 0; i < 15; ++i) {
    game.Play(0.1);
    EXPECT_EQ(Shown(), "why it had to end");
  }
}

TEST_F(Toasts, GoWithTheirScene) {
  Say("first");
  Say("second");
  game.Play(0.3);
  game.In([] { SceneTransition::Instance()->ChangeScene(EScene::Raid, SceneTransitionType::None); });
  // Three seconds, looked at every tenth, so that even a brief appearance of "second" would be
  // noticed.
  for (int i = 0; i < 30; ++i) {
    game.Play(0.1);
    EXPECT_EQ(Shown(), "");
  }
}

TEST_F(Toasts, TellWhatIsMissing) {
  game.In([] { Of<Settings>().vibOn = true; });
  auto tell = [&] { game.In([] { ToastManager::Instance()->ShowConnectionToast(); }); };
  tell();  // the player hasn't logged in, so there is no live connection
  game.Play(0.3);
  EXPECT_TRUE(game.Shows("noServerToast"));
  EXPECT_EQ(shakes, 1);
  // An ordinary message waits behind the connection toast as well.
  Say("something else");
  game.Play(0.3);
  EXPECT_TRUE(game.Shows("noServerToast"));
  EXPECT_TRUE(game.Until([&] { return Shown() == "something else"; }));
  EXPECT_FALSE(game.Shows("noServerToast"));
  game.Play(3);
  game.StopServer();
  // After twelve seconds without a server the same call chooses the other toast.
  game.Play(12);
  tell();
  game.Play(0.3);
  EXPECT_TRUE(game.Shows("noInternetToast"));
}

}  // namespace
