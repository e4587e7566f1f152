/*
 * Checks small behaviours, three on a bare stage that is moved on frame by frame and two in a
 * whole game. Of finds its objects in the run that has been entered, so the bare tests keep an
 * Entry alive while they work, and the others go through the driver.
 */
#include <gtest/gtest.h>

#include "app/spare/SpareBehaviours.h"
#include "engine/core/Stage.h"
#include "engine/ui/Scroll.h"
#include "tests/driver/Driver.h"

namespace {

TEST(Behaviours, ACoinTurnsAHundredDegreesASecond) {
  ::Run run;
  ::Run::Entry entry(run);
  SceneObject& coin = *SceneObject::Make(Of<Stage>().Scene(), "coin");
  coin.SetScale({2, 2});
  coin.Add<Rotate>();
  // 27 frames of a thirtieth of a second are 0.9 seconds, so 90 degrees, where the width of 2
  // shrinks to nothing.
  for (int i = 0; i < 27; ++i) Of<Stage>().Frame(1 / 30.);
  EXPECT_NEAR(coin.Scale().x, 0, 0.01) << "seen from the edge";
  EXPECT_EQ(coin.Scale().y, 2);
}

TEST(Behaviours, RaysTurnAboutTheirMiddleWhereverTheyAreHeld) {
  ::Run run;
  ::Run::Entry entry(run);
  SceneObject& rays = *SceneObject::Make(Of<Stage>().Scene(), "rays");
  // Held at the top and not in the middle, so a plain turn would carry the centre away.
  rays.SetPlace({{0.5f, 1}, {0.5f, 1}, {0.5f, 1}, {0, -20}, {200, 200}});
  rays.SetScale({2, 2});
  auto middle = [&] { return rays.ToWorld(rays.Bounds().Center()); };
  Vec2 before = middle();
  rays.Add<AutoRotate>();
  for (int i = 0; i < 30; ++i) Of<Stage>().Frame(1 / 30.);
  EXPECT_GT(rays.Rotation(), 50);
  EXPECT_NEAR(middle().x, before.x, 0.01);
  EXPECT_NEAR(middle().y, before.y, 0.01);
}

TEST(Behaviours, OnlyFewerThanTwoFingersCount) {
  ::Run run;
  ::Run::Entry entry(run);
  auto& input = Of<Input>();
  // The number serves as the finger's id too. The first finger is never lifted, so the second
  // round has two down.
  for (int fingers : {1, 2}) {
    input.Press(fingers, {});
    Of<Stage>().Frame(0.02);
    EXPECT_EQ(TouchCountCheck::checkTouchCount(), fingers < 2);
  }
}

TEST(Behaviours, ThePauseNoticeSkipsTheSplashButNotALostFocus) {
  struct Hearer : Component {
    void Hear(bool paused) { heard += paused ? "paused " : "back "; }
    std::string heard;
  };
  Driver game;
  game.Play(0.1);
  game.In([] {
    auto handler = InterruptHandler::Instance();
    auto& hearer = SceneObject::Make(Of<Stage>().Scene(), "hearer")->Add<Hearer>();
    handler->OnApplicationPauseEvent += Handler(&hearer, &Hearer::Hear);
    // Only 0.1 seconds have passed, so the splash is still on and neither call is passed on.
    Of<Stage>().Pause(true);
    Of<Stage>().Pause(false);
    EXPECT_EQ(hearer.heard, "");
    Of<Stage>().Focus(false);
    // A focus lost twice is told once.
    Of<Stage>().Focus(false);
    Of<Stage>().Focus(true);
    EXPECT_EQ(hearer.heard, "paused back ");
  });
}

TEST(Behaviours, MoveOnTheSheetOfTheKit) {
  Driver game({.open = "Gallery"});
  game.Play(0.5);
  auto list = game.Find("list")->Get<Scroll>();
  game.Tap("onwards");
  game.Play(1.2);
  float step = game.In([&] { return list->Position(); });
  EXPECT_GT(step, 0.3);
  game.Tap("onwards");
  game.Tap("onwards");
  game.Play(1.2);
  // Both taps together would lead past the end, so the position has to stop at 1.
  EXPECT_EQ(game.In([&] { return list->Position(); }), 1) << "never beyond the end";

  Vec2 star = game.Find("far")->WorldPosition();
  game.Drag("view", {150, 0});
  EXPECT_GT(game.Find("far")->WorldPosition().x, star.x + 20);
  game.Tap("speak");
  EXPECT_FALSE(game.Shows("bubble"));
  game.Tap("signIn");
  EXPECT_EQ(game.Text("authStatus"), "Signed in as: Maximiliana");
}

}  // namespace
