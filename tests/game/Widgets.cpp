/*
 * Tests the pieces that screens are built from, such as buttons, fields, lists, veils and worlds,
 * each laid out from a few lines of markup. Lay turns the markup into a template and copies it
 * into the scene; a test then taps, drags and types through the driver, or hands single presses
 * and keys to Input where their timing matters. Handlers write what they hear into one list, so
 * that the order of events can be compared as well as their number. Other tests read places and
 * sizes, or draw the screen into a tiny picture and look at its pixels.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/Random.h"
#include "engine/core/Stage.h"
#include "engine/draw/MemoryTarget.h"
#include "engine/input/PhoneKeyboard.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Painter.h"
#include "engine/ui/Scroll.h"
#include "engine/ui/World.h"
#include "tests/TestFolder.h"
#include "tests/driver/QuickTaps.h"

using testing::ElementsAre;

namespace {

// It is an Entity so that the handlers the tests attach can name it as their owner.
class Widgets : public testing::Test, public Entity {
 protected:
  std::string Description() const override { return "a test"; }
  // Lays the elements out on an otherwise empty screen.
  void Lay(const std::string& elements) {
    TestFolder folder;
    // The outer object fills the screen, so an element without a pos lies in its middle. Many
    // tests rely on this when they tap at half the screen size.
    Files::Write(folder + "/Page.xml",
                 "<template name=\"Page\"><object anchor=\"fill\">" + elements + "</object></template>");
    game.In([&] {
      Of<Templates>().AddFolder(folder);
      // A failed ASSERT leaves only this lambda, so Lay and the test go on after it. Mistakes in
      // the markup show up in the problems checked next.
      ASSERT_TRUE(Of<Templates>().Copy("Page", Of<Stage>().Scene()));
      EXPECT_THAT(Of<Templates>().problems, ElementsAre());
    });
    game.Play(0.1);
  }
  template <class T>
  T& Get(const char* name) {
    return *game.Find(name)->Get<T>();
  }
  // The word is copied into the handler, which is called long after Tells has returned.
  HandlerOf<> Tells(std::string what) {
    return {this, [this, what] { told.push_back(what); }};
  }

  Driver game{{.open = "Night"}};
  std::vector<std::string> told;
};

TEST_F(Widgets, AnArrowOnAButtonTurnsWithTheLanguageUnlessItsPlaceStays) {
  Lay(R"(<button name="turns" mood="calm" icon="icons/back" size="116 116"/>)"
      R"(<button name="stays" mood="calm" icon="icons/back" size="116 116" mirror="no" pos="0 300"/>)");
  game.In([&] {
    // The direction changes after the page is laid out, so buttons that already stand there have
    // to follow it too.
    Of<Templates>().SetRightToLeft(true);
    EXPECT_TRUE(Of<Templates>().Turns(*game.Find("turns/icon")));
    EXPECT_FALSE(Of<Templates>().Turns(*game.Find("stays/icon")));
  });
}

TEST_F(Widgets, AFieldTakesWhatItMayAndEndsBeforeTheTapThatLeavesIt) {
  Lay(R"(<field name="field" limit="5" size="600 120" pos="0 300"/><button name="ok" text="OK" size="300 140"/>)");
  auto& field = Get<InputField>("field");
  // Returning 0 drops the character, so the dash in the typed text leaves no trace and takes no
  // room.
  field.filter = [](const std::string&, int, char32_t typed) { return typed == '-' ? 0 : typed; };
  field.onEnd += {this, [this](const std::string& value) { told.push_back("ended with " + value); }};
  Get<Button>("ok").onClick += Tells("ok");
  game.Tap("field");
  game.Type("a-b\r\n😀cde");
  game.Tap("ok");
  // The line break arrives as one space. What is left has four signs but fills the limit of five,
  // so the limit doesn't count signs as they are seen, and c, d and e find no room.
  EXPECT_THAT(told, ElementsAre("ended with ab 😀", "ok"));
}

TEST_F(Widgets, WhoeverMissesCanTapWhatLiesBesideItAtOnce) {
  // The buttons are 50 wide and their middles 55 apart, which leaves a gap of 5. The second tap is
  // near the first in place and time, yet must count, because it meets something that was there
  // all along.
  Lay(R"(<button name="missed" size="50 50"/><button name="meant" size="50 50" pos="55 0"/>)");
  Get<Button>("meant").onClick += Tells("meant");
  for (auto name : {"missed", "meant"}) TapQuickly(game, name, 1);
  EXPECT_THAT(told, ElementsAre("meant"));
}

TEST_F(Widgets, WhoeverHasTappedSomethingAwayGoesOnAtOnce) {
  Lay(R"(<object name="anywhere" anchor="fill"><component type="TapArea"/><component type="Button"/></object>
         <button name="news" text="OK" size="300 140" hidden="yes"/>)");
  // Looked up through the parent and kept, since the news is still hidden at this point.
  Ref<SceneObject> news = Get<Button>("anywhere").Object().Parent()->FindBelow("news");
  Get<Button>("anywhere").onClick += {this, [&] { told.push_back("on"), news->Show(); }};
  news->Get<Button>()->onClick += {this, [&] { told.push_back("news"), news->Hide(); }};
  Vec2 middle = game.In([] { return Of<Stage>().ScreenSize() * 0.5f; });
  // The first tap shows the news in the middle, right under the finger. The other four follow too
  // quickly to be meant for it, and they must not reach the button behind it either.
  TapQuickly(game, middle, 5);
  EXPECT_THAT(told, ElementsAre("on")) << "nobody has seen the news yet";
  // By now the news has been there long enough: the first tap sends it away, and the second goes
  // at once to the button behind, which the player already knows.
  TapQuickly(game, middle, 2);
  EXPECT_THAT(told, ElementsAre("on", "news", "on"));
}

TEST_F(Widgets, WhoeverTapsOnWhileSomethingOpensTapsNothingInIt) {
  Lay(R"(<button name="opens" text="1" size="300 140"/><button name="pays" text="2" size="300 140" hidden="yes"/>)");
  Ref<SceneObject> pays = Get<Button>("opens").Object().Parent()->FindBelow("pays");
  // Showing and blocking happen in the same tap, so the later taps of this run fall into the
  // blocked time.
  Get<Button>("opens").onClick +=
      {this, [&] { told.push_back("opens"), pays->Show(), Of<Input>().BlockTouch(); }};
  pays->Get<Button>()->onClick += Tells("pays");
  Vec2 middle = game.In([] { return Of<Stage>().ScreenSize() * 0.5f; });
  TapQuickly(game, middle, 3);
  game.In([] { Of<Input>().AllowTouch(); });
  // Touches are allowed again, but these taps still belong to the quick run, so they must not pay
  // either.
  TapQuickly(game, middle, 2);
  EXPECT_THAT(told, ElementsAre("opens"));
}

TEST_F(Widgets, ASecondTapThatSlipsOrComesLateTapsNothingNewEither) {
  Lay(R"(<button name="opens" text="1" size="300 140"/>
         <button name="news" text="2" size="900 900" hidden="yes"/>)");
  Ref<SceneObject> news = Get<Button>("opens").Object().Parent()->FindBelow("news");
  Get<Button>("opens").onClick += {this, [&] { news->Show(); }};
  news->Get<Button>()->onClick += Tells("news");
  Vec2 middle = game.In([] { return Of<Stage>().ScreenSize() * 0.5f; });
  // Each pair is how far the second tap slips aside and how many seconds it waits: late, slipped,
  // and both. At 90 aside it still lies on the news, which reaches 450 to each side of the middle.
  for (auto [slips, after] : {std::pair(0, 0.25), {90, 0.}, {90, 0.25}}) {
    game.In([&] { news->Hide(); });
    // Two quiet seconds part the rounds, so that the taps of one aren't taken for a run with those
    // of the next.
    game.Play(2);
    TapQuickly(game, middle, 1);
    game.Play(after);
    TapQuickly(game, middle + Vec2{float(slips), 0}, 1);
    EXPECT_THAT(told, ElementsAre()) << slips << " aside, " << after;
  }
}

TEST_F(Widgets, AFingerTapsNothingOnceTheWindowIsLeftOrTouchesAreBlocked) {
  Lay(R"(<button name="ok" text="OK" size="300 140"/>)");
  Get<Button>("ok").onClick += Tells("ok");
  Vec2 middle = game.In([] { return Of<Stage>().ScreenSize() * 0.5f; });
  // The order matters. Blocking comes last because nothing here allows touches again, and after it
  // the other case would pass whatever CancelAll did.
  for (bool isLeft : {true, false}) {
    game.In([&] { Of<Input>().Press(0, middle); });
    game.Play(0.1);
    game.In([&] {
      isLeft ? Of<Input>().CancelAll() : Of<Input>().BlockTouch();
      Of<Input>().Release(0, middle);
    });
    game.Play(0.1);
    EXPECT_THAT(told, ElementsAre()) << isLeft;
  }
}

TEST_F(Widgets, ADragOnAButtonMovesTheListAndTapsNothing) {
  Lay(R"(<scroll name="list" bar="yes" size="600 400"><button name="first" text="1" size="500 300"/>
         <button text="2" size="500 300"/><button text="3" size="500 300"/></scroll>)");
  Get<Button>("first").onClick += Tells("tapped");
  // The three rows are 900 high in a window of 400, so there is enough to scroll for a drag of
  // 150.
  game.Drag("first", {0, 150});
  EXPECT_GT(Get<Scroll>("list").Position(), 0);
  Placement bar = game.Find("bar")->Place();
  // The handle gets its length from its anchors: their distance is the share of the list that is
  // in view.
  EXPECT_NEAR(bar.anchorMax.y - bar.anchorMin.y, Get<Scroll>("list").SeenPart(), 0.001);
  EXPECT_THAT(told, ElementsAre());
}

TEST_F(Widgets, AFingerStopsAListThatGlidesAndTapsNothingThere) {
  std::string rows;
  for (int i = 0; i < 20; ++i) rows += R"(<button name="row" text="1" size="500 300"/>)";
  Lay(R"(<scroll name="list" size="600 1400">)" + rows + "</scroll>");
  auto& list = Get<Scroll>("list");
  // Each row tells the same word, as it doesn't matter which of them lies under the finger when
  // the list stops.
  for (auto& row : game.In([&] { return list.Object().AllBelow<Button>(); })) row->onClick += Tells("tapped");
  Vec2 middle = game.In([] { return Of<Stage>().ScreenSize() * 0.5f; });
  // 400 units in 0.15 seconds is quick enough to throw the list, so that it glides on after the
  // finger has left.
  game.Drag("list", {0, 400}, 0.15);
  float thrown = list.Position();
  game.Play(0.1);
  float caught = list.Position();
  // Makes sure that the list really glides. If it stood still already, the tap below would have
  // nothing to stop.
  EXPECT_GT(caught, thrown);
  // This tap only stops the list. The same tap once more, now on a list at rest, reaches the row.
  TapQuickly(game, middle, 1);
  EXPECT_NEAR(list.Position(), caught, 0.02);
  EXPECT_THAT(told, ElementsAre());
  TapQuickly(game, middle, 1);
  EXPECT_THAT(told, ElementsAre("tapped"));
}

TEST_F(Widgets, AListStaysWhereAFingerHasHeldIt) {
  Lay(R"(<scroll name="list" size="600 400"><object size="500 9000"/></scroll>)");
  Vec2 place = game.In([] { return Of<Stage>().ScreenSize() * 0.5f; });
  game.In([&] { Of<Input>().Press(0, place); });
  // Five moves of 60 units, one each thirtieth of a second, make 1800 units a second, a speed that
  // would throw the list if the finger left now.
  for (int step = 1; step <= 5; ++step) {
    game.Play(1 / 30.);
    game.In([&] { Of<Input>().Move(0, place + Vec2{0, 60.f * float(step)}); });
  }
  // The finger rests before it leaves, and the speed from before must be forgotten by then. The
  // release is at the last place of the finger, 5 * 60 = 300, so it adds no movement of its own.
  game.Play(0.4);
  float held = Get<Scroll>("list").Position();
  game.In([&] { Of<Input>().Release(0, place + Vec2{0, 300}); });
  game.Play(1);
  EXPECT_NEAR(Get<Scroll>("list").Position(), held, 0.001);
}

TEST_F(Widgets, AButtonSwitchedOffBeforeItsFirstShowingGetsItsColourBack) {
  Lay(R"(<button name="ok" mood="go" size="300 140" hidden="yes"/>)");
  Button* button = game.In([] { return Of<Stage>().Scene().FindBelow("ok")->Get<Button>(); });
  std::string art = button->Get<Image>()->Art();
  game.In([&] {
    // Switched off while hidden, the button has its first showing in the off state. It must not
    // take the look it has then for its usual one, or switching it on would bring back the wrong
    // art.
    button->SetUsable(false);
    button->Object().Show();
    button->SetUsable(true);
  });
  EXPECT_EQ(button->Get<Image>()->Art(), art);
}

TEST_F(Widgets, ArrowsMoveAListByStepsAndRestAtItsEnds) {
  Lay(R"(<scroll name="list" direction="across" size="600 200">
           <object size="600 100"/><object size="600 100"/>
         </scroll>
         <image name="toStart" art="icons/back" taps="yes" size="120 120" pos="-200 -300">
           <component type="ScrollButton" direction="LEFT"/>
         </image>
         <image name="toEnd" art="icons/next" taps="yes" size="120 120" pos="200 -300">
           <component type="ScrollButton" direction="RIGHT"/>
         </image>)");
  auto& list = Get<Scroll>("list");
  // Position runs from 0 to 1, and one tap moves by 0.5 here, ending at 1 when started from 0.95.
  // A list within 0.004 of the end it is sent to counts as being there and stays, while at 0.006
  // it still goes the rest of the way.
  struct Step {
    const char* arrow;
    float from, to;
  } steps[] = {{"toStart", 0.004f, 0.004f},
               {"toStart", 0.006f, 0},
               {"toEnd", 0, 0.5f},
               {"toEnd", 0.95f, 1},
               {"toEnd", 0.996f, 0.996f}};
  for (auto& [arrow, from, to] : steps) {
    game.In([&] { list.SetPosition(from); });
    game.Play(0.1);
    game.Tap(arrow);
    game.Play(1.2);
    // The tolerance is well below 0.004, so that staying there can be told from moving on to 0.
    EXPECT_NEAR(list.Position(), to, 0.0015) << arrow << " from " << from;
  }
}

TEST_F(Widgets, AListAcrossBeginsWherePeopleBeginToRead) {
  Lay(R"(<scroll name="list" direction="across" size="600 200">
           <object name="first" size="600 100"/><object name="last" size="600 100"/>
         </scroll>)");
  // Left to right comes twice, so that turning back is tested as well.
  for (bool isRightToLeft : {false, true, false}) {
    game.In([&] {
      Of<Templates>().SetRightToLeft(isRightToLeft);
      for (const char* child : {"first", "last"}) {
        // The comparison gives 0 for the first child and 1 for the last. Each child is as wide as
        // the list, so the one fully in view has its middle where the list has its own.
        Get<Scroll>("list").SetPosition(child == std::string_view("last"));
        EXPECT_NEAR(game.Find(child)->WorldPosition().x, Get<Scroll>("list").Object().WorldPosition().x, 1)
            << child << " from the " << (isRightToLeft ? "right" : "left");
      }
    });
  }
}

TEST_F(Widgets, TheWheelMovesTheListBelowItAndElsewhereIsAPinch) {
  Lay(R"(<scroll name="list" size="600 400"><object size="500 900"/></scroll>)");
  // Turns the wheel at a place, lets the game take it up, and gives the pinch that came of it; 1
  // stands for none.
  auto turn = [&](float steps, Vec2 at) {
    game.In([&] { Of<Input>().Wheel(steps, at); });
    game.Play(1 / 30.);
    return game.In([] { return Of<Input>().Pinch(); });
  };
  EXPECT_EQ(turn(-1, {540, 960}), 1);
  EXPECT_GT(Get<Scroll>("list").Position(), 0);
  // The list reaches from 760 to 1160 in height, so at 100 the wheel turns beside it and becomes a
  // pinch around that point.
  EXPECT_GT(turn(1, {540, 100}), 1);
  EXPECT_EQ(game.In([] { return Of<Input>().PinchCenter(); }), (Vec2{540, 100}));
  // Without another turn the pinch is over and must not go on enlarging.
  EXPECT_EQ(turn(0, {540, 100}), 1);
}

TEST_F(Widgets, InAGroupTheOldOptionIsOffBeforeTheNewOneIsOn) {
  Lay(R"(<object><component type="ToggleGroup"/>
         <radio name="a" isOn="yes" pos="-100 0"/><radio name="b" pos="100 0"/></object>)");
  for (const char* name : {"a", "b"})
    Get<Toggle>(name).onChange +=
        {this, [this, name](bool on) { told.push_back(std::string(name) + (on ? " on" : " off")); }};
  game.Tap("b");
  // The second tap meets an option that is already on. It neither goes off nor tells anything, so
  // two words are all that is heard.
  game.Tap("b");
  EXPECT_THAT(told, ElementsAre("a off", "b on"));
}

TEST_F(Widgets, WhatIsLiftedAboveAShadeCanBeTappedAlone) {
  // Both buttons come before the shade and would lie beneath it. The drawing order brings the
  // first above it, for the eye as well as for the finger.
  Lay(R"(<object><button name="lifted" text="1" size="300 140" pos="0 200"><component type="DrawingOrder" order="5"/>
         </button><button name="covered" text="2" size="300 140" pos="0 -200"/></object>
         <shade color="#00000080" taps="yes" anchor="fill"/>)");
  Get<Button>("lifted").onClick += Tells("lifted");
  game.Tap("lifted");
  EXPECT_THAT(told, ElementsAre("lifted"));
  Vec2 place = game.Find("covered")->WorldPosition();
  game.In([&] { EXPECT_EQ(Of<Painter>().At(place)->Object().Name(), "shade"); });
}

TEST_F(Widgets, VeilsOverEachOtherDarkenLikeOne) {
  Lay(R"(<shade color="#FFFFFF" anchor="fill"/>
         <object name="behind" anchor="fill"><component type="Fader"/><veil/>
           <shade color="#FFFFFF" anchor="top wide" height="200"/></object>
         <object name="before" anchor="fill"><component type="Fader"/><veil/></object>)");
  // Of the screen, and of what stands on the veil behind.
  auto light = [&](float behind, float before) {
    return game.In([&] {
      Get<Fader>("behind").SetOpacity(behind);
      Get<Fader>("before").SetOpacity(before);
      MemoryTarget target(9, 16);
      Canvas canvas(target, Of<Stage>().ScreenSize());
      Of<Painter>().Draw(canvas);
      auto of = [&](int row) { return int(target.Picture().Pixels()[row * 9 + 4] & 255); };
      return std::pair(of(8), of(0));
    });
  };
  auto [dark, bright] = light(1, 0);
  EXPECT_LT(dark, 100);
  EXPECT_EQ(bright, 255);
  // While the front veil comes, the rear one gives way, so the ground stays as dark as under one
  // full veil. Simply laid over each other, two full veils would be darker and two halves lighter.
  for (auto [behind, before] : {std::pair(1.f, 0.3f), {1, 0.7f}, {1, 1}, {0.5f, 0.5f}, {0, 1}})
    EXPECT_NEAR(light(behind, before).first, dark, 2) << behind << " and " << before;
  // The strip was bright above the rear veil alone, but a full veil in front has to darken it too.
  EXPECT_NEAR(light(1, 1).second, dark, 2);
  // Guards against a veil that is dark at any opacity, which would pass the checks above.
  EXPECT_GT(light(0.3f, 0).first, dark + 50);
}

TEST_F(Widgets, AWorldIsSeenThroughItsCameraAndCanBeTapped) {
  Lay(R"(<world><object name="view" pos="2 0"><component type="Camera" size="8"/></object>
           <tiles name="ground" pos="-5 -8" taps="yes" cells="board/cell 0 0 3 2, board/cell-red 9 9 1 1"/>
           <object name="bank" pos="4 3" mirror="no"><object scale="0.01">
             <image name="house" art="chests/gift" taps="yes"><component type="Button"/></image>
             <text name="sign" text="Bank" pos="0 120"/></object></object></world>
         <button name="hud" text="1" size="300 140" anchor="bottom"/>)");
  Get<Button>("house").onClick += Tells("house");
  game.Tap("house");
  EXPECT_THAT(told, ElementsAre("house"));
  game.In([&] {
    auto& camera = Get<Camera>("view");
    // The house stands 2 to the right of the camera and 3 above it. With 1920 / 16 = 120 units for
    // each, that is 780 and 1320 on the screen.
    Vec2 screen = camera.WorldToScreen({4, 3});
    EXPECT_NEAR(screen.x, 540 + 2 * 120, 0.01);  // 1920 units for a height of 16
    EXPECT_NEAR(screen.y, 960 + 3 * 120, 0.01);
    // The width seen follows from the screen's shape: 1080 / 120 = 9.
    EXPECT_NEAR(camera.Seen().w, 9, 0.01);
    Pointer overHouse, overHud;
    overHouse.position = screen;
    overHud.position = game.Find("hud")->ToWorld({0, 70});
    EXPECT_FALSE(Of<Input>().IsOverInterface(overHouse));
    EXPECT_TRUE(Of<Input>().IsOverInterface(overHud));

    auto& ground = Get<TileLayer>("ground");
    // Seen from the layer's place at -5 -8 this point is 2.5 to the right and 1.5 up, within the 3
    // by 2 cells that begin at 0 0.
    auto cell = ground.CellAt(ground.Object().FromWorld({-2.5f, -6.5f}));
    EXPECT_EQ(ground.TileAt(cell)->name, "board/cell");
    Vec2 place = camera.WorldToScreen({-2.5f, -6.5f});
    EXPECT_EQ(Of<Painter>().At(place), &ground);
    // Where a tile is taken away the layer has a hole, and a tap there must no longer find it.
    ground.SetTile(cell, nullptr);
    EXPECT_NE(Of<Painter>().At(place), &ground);
  });
}

TEST_F(Widgets, APictureThatKeepsItsShapeStaysWithinItsPlace) {
  Lay(R"(<shade color="#000000" anchor="fill"/><image art="icons/coin" keep="yes" anchor="fill"/>)");
  game.In([] {
    MemoryTarget target(9, 16);
    Canvas canvas(target, Of<Stage>().ScreenSize());
    Of<Painter>().Draw(canvas);
    // The mask leaves out the top byte, so that the three others decide. Row 1 lies near the top
    // edge, where a coin stretched to fill the screen would show; row 8 lies in the middle.
    auto isBlack = [&](int row) { return (target.Picture().Pixels()[row * 9 + 4] & 0xFFFFFF) == 0; };
    EXPECT_TRUE(isBlack(1));
    EXPECT_FALSE(isBlack(8));
  });
}

TEST_F(Widgets, ASpriteStandsWithItsFootOnItsPlace) {
  // The other world's camera doesn't count.
  Lay(R"(<world><object><component type="Camera" size="99"/></object></world>
         <world><object name="view"><component type="Camera" size="24"/></object>
           <sprite name="house" art="icons/coin" density="10" pos="3 -2"/>
           <sprite name="tree" art="icons/coin" density="10" foot="20 30" pos="3 -2"/></world>)");
  game.In([&] {
    Vec2 art = ArtStore::Find("icons/coin")->size;
    SceneObject &house = *game.Find("house"), &tree = *game.Find("tree");
    // With 10 points of art to a unit, the sprite is a tenth of its art in size.
    EXPECT_EQ(house.Size(), art * 0.1f);
    EXPECT_EQ(house.ToWorld({0, 0}), (Vec2{3, -2}));
    // A sprite without a foot of its own stands on the middle of its lower edge.
    EXPECT_EQ(house.Place().pivot, (Vec2{0.5f, 0}));
    Rect around = tree.Bounds();
    // Bounds count from the foot, which lies 20 points from the left edge of the art and 30 from
    // the upper one. At density 10 the left edge is at -2 and the upper one at 3.
    EXPECT_NEAR(around.x, -2, 1e-4);
    EXPECT_NEAR(around.y + around.h, 3, 1e-4);
    // A new picture brings its own foot, while the density stays: 10 / 10 puts the left edge at
    // -1.
    tree.Get<Sprite>()->Stand("icons/gem", {10, 10});
    EXPECT_NEAR(tree.Bounds().x, -1, 1e-4);
    Vec2 foot = Painter::ToScreen(house) * Vec2{};
    EXPECT_NEAR(foot.x, 540 + 3 * 40, 1e-3);  // 1920 units for a height of 48
    EXPECT_NEAR(foot.y, 960 - 2 * 40, 1e-3);
  });
}

TEST_F(Widgets, EveryShapeOfScreenHasRoomForAllThatStandsOnIt) {
  Lay(R"(<object name="screen" anchor="fill"><image name="back" art="back/night"><component type="Backdrop"/>
         <object name="clear"><component type="SafeArea"/></object></image></object>)");
  // A device in its own pixels and what is hidden at its edges, then the screen expected in layout
  // units and the part of it that is free, counted from the lower left corner.
  struct Case {
    Vec2 device;
    float above, below, banner;
    Vec2 screen;
    Rect safe;
  };
  // The free part starts above what is hidden below and the banner: 40 + 170 = 210, which leaves
  // 2400 - 210 - 90 = 2100. In the last case too little would be left, so the screen becomes 1920
  // + 90 + 40 + 160 = 2210 high, and 1080 * 2210 / 1920 gives the width of 1243.
  const Case cases[] = {
      {{1080, 1920}, 0, 0, 0, {1080, 1920}, {0, 0, 1080, 1920}},
      {{720, 1280}, 0, 0, 0, {1080, 1920}, {0, 0, 1080, 1920}},
      {{1536, 2048}, 0, 0, 0, {1440, 1920}, {0, 0, 1440, 1920}},
      {{2400, 1080}, 0, 0, 0, {1920, 1920}, {0, 0, 1920, 1920}},
      {{1080, 4000}, 0, 0, 0, {1080, 2520}, {0, 0, 1080, 2520}},
      {{1080, 2400}, 90, 40, 170, {1080, 2400}, {0, 210, 1080, 2100}},
      {{1080, 1920}, 90, 40, 160, {1243, 2210}, {0, 200, 1243, 1920}},  // all grows a little smaller
  };
  for (auto& c : cases) {
    game.In([&] {
      auto& stage = Of<Stage>();
      stage.SetDevice(c.device);
      stage.SetHidden(c.above, c.below);
      stage.SetBanner(c.banner);
    });
    game.Play(0.1);
    SceneObject &screen = *game.Find("screen"), &back = *game.Find("back");
    EXPECT_EQ(game.In([] { return Of<Stage>().ScreenSize(); }), c.screen);
    EXPECT_EQ(screen.Size(), c.safe.Size());
    EXPECT_EQ(screen.WorldPosition(), c.safe.Center());
    // The backdrop covers the whole screen although its parent ends with the free part, and what
    // stands on it keeps to the free part again.
    EXPECT_EQ(back.Size(), c.screen);
    EXPECT_EQ(back.WorldPosition(), c.screen * 0.5f);
    EXPECT_EQ(game.Find("clear")->Size(), c.safe.Size());
    EXPECT_EQ(game.Find("clear")->WorldPosition(), c.safe.Center());
  }
}

TEST_F(Widgets, TheKeyboardTakesItsRoomWhileSomebodyTypes) {
  Lay(R"(<field name="field" size="600 120"/>)");
  // Sets the height a keyboard would have; nothing of it counts as hidden until a field is being
  // typed into.
  game.In([&] { Of<PhoneKeyboard>().height = 700; });
  auto hidden = [&] { return game.In([] { return Of<PhoneKeyboard>().HiddenHeight(); }); };
  EXPECT_EQ(hidden(), 0);
  game.Tap("field");
  EXPECT_EQ(hidden(), 700);
  // In a field of one line Enter ends the typing, and with it the room for the keyboard is given
  // back.
  game.In([] { Of<Input>().Type(KeyHandler::Key::Enter); });
  game.Play(0.1);
  EXPECT_EQ(hidden(), 0);
  EXPECT_TRUE(game.In([] { return Of<Input>().IsTypingDone(); }));
}

TEST_F(Widgets, EnterBeginsANewLineWhereThereIsRoomForSeveral) {
  Lay(R"(<field name="letter" size="600 400" tall="yes" limit="8"/>)");
  game.Tap("letter");
  game.In([] {
    for (const char* line : {"one", "two", "three"}) {
      Of<Input>().Type(line);
      Of<Input>().Type(KeyHandler::Key::Enter);
    }
  });
  game.Play(0.1);
  // "one" and "two" with their line breaks make 4 + 4 = 8 and reach the limit, so nothing of
  // "three" goes in, nor its Enter.
  EXPECT_EQ(game.Find("letter")->Get<InputField>()->Value(), "one\ntwo\n");
}

TEST_F(Widgets, ATapIntoWhatIsTypedPutsTheCaretThere) {
  // The x typed after the tap shows where the caret went: then is the typed text with x at that
  // place.
  struct Case {
    const char *typed, *then;
    bool isTall, isTurned;
    Vec2 tap;  // as a part of the field, from its lower left corner
  };
  // Turned round, a short text stands at the right, so a tap far to the left still finds the
  // beginning of "Anna", while Arabic letters begin at the right end. A consonant with its vowel
  // sign can't be parted by the caret. In the tall field the heights 0.89, 0.77 and 0.66 meet the
  // three lines, of which the second is empty.
  for (auto& [typed, then, isTall, isTurned, tap] : std::initializer_list<Case>{
           {"Anna", "xAnna", false, false, {0.02f, 0.5f}},
           {"Anna ", "Anna x", false, false, {0.9f, 0.5f}},
           {"Anna", "xAnna", false, true, {0.1f, 0.5f}},
           {"Anna", "Annax", false, true, {0.98f, 0.5f}},
           {"\u0633\u0644\u0627\u0645", "x\u0633\u0644\u0627\u0645", false, true, {0.98f, 0.5f}},
           {"\u0915\u093E", "\u0915\u093Ex", false, false, {0.1f, 0.5f}},
           {"one\n\ntwo", "onex\n\ntwo", true, false, {0.9f, 0.89f}},
           {"one\n\ntwo", "one\nx\ntwo", true, false, {0.5f, 0.77f}},
           {"one\n\ntwo", "one\n\nxtwo", true, false, {0.02f, 0.66f}}}) {
    game.In([&] { Of<Templates>().SetRightToLeft(isTurned); });
    Lay(isTall ? R"(<field name="field" size="600 400" tall="yes"/>)"
               : R"(<field name="field" size="600 120"/>)");
    auto& field = Get<InputField>("field");
    game.Tap("field");
    game.In([&] { field.SetValue(typed); });
    game.Play(1);
    game.In([&] {
      Rect box = field.Object().Bounds();
      // Bounds are the field's own measure, so the point is taken within the box first and then
      // carried to the screen. A part of 0.02 is 12 units from the left edge of 600.
      Vec2 at = Painter::ToScreen(field.Object()) * Vec2{box.x + box.w * tap.x, box.y + box.h * tap.y};
      Of<Input>().Press(0, at);
      Of<Input>().Release(0, at);
    });
    game.Play(0.1);
    game.Type("x");
    EXPECT_EQ(field.Value(), then);
    // Each round lays out another page with a field of the same name, so the former one has to be
    // gone before the next is looked for.
    game.In([&] { field.Object().Parent()->DestroyNow(); });
  }
}

TEST_F(Widgets, TheCaretGoesPastEachCharacterAndStaysWithItsLine) {
  struct Case {
    const char* typed;
    bool isTall, isTurned;
  };
  for (auto& [typed, isTall, isTurned] : std::initializer_list<Case>{{" I  am ", false, false},
                                                                     {" I  am ", true, false},
                                                                     {"\u0628\u064A\u0646", false, true},
                                                                     {"\u0628\u064A\u0646", true, true}}) {
    game.In([&] { Of<Templates>().SetRightToLeft(isTurned); });
    Lay(isTall ? R"(<field name="field" size="600 400" tall="yes"/>)"
               : R"(<field name="field" size="600 120"/>)");
    auto& field = Get<InputField>("field");
    auto caret = [&] { return game.In([&] { return field.caret->Position(); }); };
    game.Tap("field");
    game.Type(typed);
    EXPECT_EQ(field.text->Shown(), typed) << "the letters stay joined";
    // One key press for each code point brings the caret back to the beginning. Spaces count too,
    // also the two side by side and the one at the end.
    for (size_t i = ToCodePoints(typed).size(); i > 0; --i) {
      Vec2 before = caret();
      game.In([&] { Of<Input>().Type(isTurned ? KeyHandler::Key::Right : KeyHandler::Key::Left); });
      game.Play(0.1);
      // Left makes x smaller, and Right in a turned text makes it larger, so the sign is changed
      // there to have one check for both. Less than 5 units would mean that the caret got stuck.
      EXPECT_GT((before.x - caret().x) * (isTurned ? -1.f : 1.f), 5) << typed << " " << i;
    }
    float line = caret().y;
    game.In([] { Of<Input>().Type(KeyHandler::Key::End); });
    // Eighty spaces are more than the line can hold, but spaces at its end don't take the caret to
    // another line.
    game.Type(std::string(80, ' '));
    EXPECT_EQ(caret().y, line) << "what comes next may still fit there";
    game.In([&] { field.Object().Parent()->DestroyNow(); });
  }
}

TEST_F(Widgets, AnArrowKeyPassesAWholeSign) {
  Lay(R"(<field name="field" size="600 120"/>)");
  auto& field = Get<InputField>("field");
  game.Tap("field");
  // Each sign is made of two code points: a consonant with its vowel sign, and the pair that makes
  // a flag. One press of Left from the end has to pass both, so that x lands between the two signs
  // and not inside one.
  for (std::string sign : {"\u0915\u093E", "\U0001F1E9\U0001F1EA"}) {
    game.In([&] { field.SetValue(sign + sign); });
    game.In([] { Of<Input>().Type(KeyHandler::Key::Left); });
    game.Type("x");
    EXPECT_EQ(field.Value(), sign + "x" + sign);
  }
}

TEST_F(Widgets, AnEmojiIsErasedAtOnceAndOfASyllableWhatWasTypedLast) {
  using enum KeyHandler::Key;
  Lay(R"(<field name="field" size="600 120"/>)");
  auto& field = Get<InputField>("field");
  game.Tap("field");
  // Each row has a text, the key that places the caret, the key that erases, and what is left.
  // Backwards, an emoji goes as a whole but a syllable loses just its vowel sign; forwards, the
  // whole syllable goes. Erase at the beginning and Delete at the end change nothing.
  for (auto [typed, first, key, left] : {std::tuple{"ab", End, Erase, "a"},
                                         {"a\u2764\uFE0F", End, Erase, "a"},
                                         {"a\U0001F1E9\U0001F1EA", End, Erase, "a"},
                                         {"\u0915\u093E", End, Erase, "\u0915"},
                                         {"a", Home, Erase, "a"},
                                         {"ab", Home, Delete, "b"},
                                         {"\u0915\u093Eb", Home, Delete, "b"},
                                         {"a", End, Delete, "a"}}) {
    game.In([&] { field.SetValue(typed); });
    for (auto each : {first, key}) game.In([&] { Of<Input>().Type(each); });
    game.Play(0.1);
    EXPECT_EQ(field.Value(), left) << typed;
  }
}

TEST_F(Widgets, OfSpacesWhereALineWrapsOneIsErasedAtATime) {
  using enum KeyHandler::Key;
  Lay(R"(<field name="field" tall="yes" size="400 460"/>)");
  auto& field = Get<InputField>("field");
  game.Tap("field");
  std::string line(12, 'w'), spaces(3, ' ');
  game.In([&] {
    field.SetValue(line + spaces + line);
    // Twelve steps left from the end pass the second word and stop right behind the spaces, where
    // Erase takes one of the three.
    for (int i = 0; i < 12; ++i) Of<Input>().Type(Left);
    Of<Input>().Type(Erase);
  });
  game.Play(0.1);
  EXPECT_EQ(field.Value(), line + "  " + line);
  game.In([&] {
    Of<Input>().Type(Home);
    // From the other side, twelve steps right pass the first word, and Delete takes one of the two
    // spaces left.
    for (int i = 0; i < 12; ++i) Of<Input>().Type(Right);
    Of<Input>().Type(Delete);
  });
  game.Play(0.1);
  EXPECT_EQ(field.Value(), line + " " + line);
}

TEST_F(Widgets, TheCaretStaysAtItsLetterWhateverSpacesEndTheLine) {
  game.In([] { Of<Templates>().SetRightToLeft(true); });
  Lay(R"(<field name="field" size="600 120"/>)");
  auto& field = Get<InputField>("field");
  game.Tap("field");
  std::vector<float> places;
  // In a turned field the text stands at the right. Spaces that end it must not push the letters
  // away, so the caret before the A has the same place in both rounds.
  for (const char* typed : {"Anna", "Anna   "}) {
    game.In([&] { field.SetValue(typed); });
    game.In([] { Of<Input>().Type(KeyHandler::Key::Home); });
    game.Play(0.1);
    places.push_back(field.caret->Position().x);
  }
  EXPECT_EQ(places[0], places[1]);
}

TEST_F(Widgets, DamagedTemplatesAndPicturesAreALineInTheLog) {
  // A fixed seed gives the same damage in each run, so a failure can be repeated.
  Random random(7);
  // Works on a copy, so the whole page and picture serve for each round. Four bytes are
  // overwritten, and about one time in four the rest is cut off at a random length, which may be
  // 0.
  auto damage = [&](std::string bytes) {
    for (int i = 0; i < 4; ++i) bytes[size_t(random.Below(int(bytes.size())))] = char(random.Below(256));
    if (random.Below(4) == 0) bytes.resize(size_t(random.Below(int(bytes.size()))));
    return bytes;
  };
  std::string page = *Files::Read(std::string(ASSETS) + "/templates/Gallery.xml");
  TestFolder folder;
  Texture whole(40, 30);
  std::string picture = whole.ToPng();
  game.In([&] {
    for (int i = 0; i < 60; ++i) {
      Files::Write(folder + "/Gallery.xml", damage(page));
      Of<Templates>().AddFolder(folder);
      // A damaged page may still give something usable. It is removed at once so that the scene
      // doesn't fill up over the 60 rounds.
      if (auto made = Of<Templates>().Copy("Gallery", Of<Stage>().Scene())) made->DestroyNow();
    }
    for (int i = 0; i < 1000; ++i)
      if (auto read = Texture::FromBytes(damage(picture), "a damaged one")) {
        // Damage may hit the size written in the picture, so whatever is still read has to stay
        // within a bound that memory can bear.
        EXPECT_LE(read->width * read->height, 4096 * 4096);
      }
  });
  // The game has to keep running after all this, not just get through the reading.
  game.Play(0.1);
}

}  // namespace
