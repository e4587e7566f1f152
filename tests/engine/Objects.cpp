/*
 * Checks the life of objects and components on a Stage: the order of their notices, references
 * that go empty, routines, delayed calls, places, templates and scenes. Each Teller writes its
 * object's name and a word into the shared list told when a notice or a routine step reaches it.
 * Tests act on objects, let frames pass and take the list with Told, which empties it, so an
 * expectation covers what has come since the last one. Some notices come at once and others with a
 * frame, so moving a Frames call changes the lists.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

#include "engine/core/Run.h"
#include "engine/core/Scenes.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "tests/TestFolder.h"

using testing::ElementsAre;

namespace {

std::vector<std::string> told;

class Teller : public Component {
 public:
  int number = 0;
  Ref<Teller> friendly;
  std::vector<Ref<Teller>> rows;
  OPTIONAL_FIELDS(number, friendly, rows)

  Routine Count(int to) {
    // Tells first and waits after, so Count(3) tells 1 at once, 2 and 3 with the next two frames,
    // and ends with the third.
    for (int i = 1; i <= to; ++i) {
      Tell(std::to_string(i));
      co_await NextFrame();
    }
  }
  Routine CountTwice() {
    co_await Count(2);
    Tell("again");
    co_await Count(2);
    Tell("done");
  }
  Routine CloseItself() {
    co_await Seconds(0.1);
    // The routine goes on up to its next wait although its object is destroyed. Tell still reads
    // the object's name, so both must stay whole until then.
    Object().DestroyNow();
    Tell("still whole");
    co_await NextFrame();
    Tell("never");
  }
  Routine Fail() {
    co_await NextFrame();
    // The test leaves friendly empty, so the arrow throws EmptyReference before Tell is reached.
    friendly->Tell("never");
  }
  void Later() { Tell("later"); }
  void Tell(const std::string& what) { told.push_back(Object().Name() + " " + what); }

 private:
  void OnCreate() override { Tell("create"); }
  void OnEnable() override { Tell("enable"); }
  void OnDisable() override { Tell("disable"); }
  void OnStart() override { Tell("start"); }
  void OnDestroy() override { Tell("destroy"); }
};
COMPONENT(Teller);

class Objects : public testing::Test {
 protected:
  // told is global and outlives each fixture, so leftovers of an earlier test must go.
  Objects() { told.clear(); }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) stage.Frame(1 / 30.);
  }
  Teller& Make(const char* name, SceneObject* parent = nullptr) {
    return SceneObject::Make(parent ? *parent : stage.Scene(), name)->Add<Teller>();
  }
  std::vector<std::string> Told() { return std::exchange(told, {}); }

  ::Run run;
  ::Run::Entry entry{run};
  Stage& stage = Of<Stage>();
};

TEST_F(Objects, NoticesComeInTheirOrder) {
  SceneObject& panel = *SceneObject::Make(stage.Scene(), "panel");
  panel.Hide();
  Teller& a = Make("a", &panel);
  EXPECT_THAT(Told(), ElementsAre()) << "a hidden one waits for its first showing";
  panel.Show();
  Frames(1);
  panel.Hide();
  panel.Show();
  a.Object().Destroy();
  EXPECT_EQ(panel.ChildCount(), 1u) << "until the end of the frame it still counts";
  Frames(1);
  EXPECT_EQ(panel.ChildCount(), 0u);
  EXPECT_THAT(Told(), ElementsAre("a create", "a enable", "a start", "a disable", "a enable", "a disable",
                                  "a destroy"));
}

TEST_F(Objects, AReferenceReadsAsNoneAfterTheEnd) {
  Ref<Teller> a = &Make("a");
  EXPECT_TRUE(a);
  a->Object().DestroyNow();
  EXPECT_FALSE(a);
  EXPECT_THROW(a->Tell("x"), EmptyReference);
}

TEST_F(Objects, RoutinesNestAndEndWithTheirOwner) {
  Teller& a = Make("a");
  Frames(1);
  Told();
  Routine whole = a.CountTwice();
  EXPECT_THAT(Told(), ElementsAre("a 1")) << "at once up to the first wait";
  // The first frame tells 2. In the second the inner Count ends, and "again" and the new 1 follow
  // without another wait. The third tells 2.
  Frames(3);
  EXPECT_THAT(Told(), ElementsAre("a 2", "a again", "a 1", "a 2"));
  a.Object().Hide();
  Frames(3);
  EXPECT_THAT(Told(), ElementsAre("a disable"));
  EXPECT_FALSE(whole.IsRunning());
}

TEST_F(Objects, ARoutineOutlivesItsScreenWhenAnotherTakesItOver) {
  Teller &a = Make("a"), &b = Make("b");
  // Count has told 1 before b gets it. From then on hiding a doesn't end it, while Tell still
  // speaks for a. Since a is hidden before its first frame, it tells no start.
  b.Run(a.Count(3));
  a.Object().Hide();
  Told();
  Frames(3);
  EXPECT_THAT(Told(), ElementsAre("b start", "a 2", "a 3"));
}

TEST_F(Objects, ARoutineMayDestroyTheObjectItRunsIn) {
  Teller& a = Make("a");
  a.CloseItself();
  Told();
  Frames(6);
  EXPECT_THAT(Told(), ElementsAre("a start", "a disable", "a destroy", "a still whole"));
}

TEST_F(Objects, AFailureEndsTheRoutineAndNothingElse) {
  Teller& a = Make("a");
  Routine failing = a.Fail();
  Routine counting = a.Count(3);
  // Two frames are enough for the failure and leave Count(3) at its last wait.
  Frames(2);
  EXPECT_FALSE(failing.IsRunning());
  EXPECT_TRUE(counting.IsRunning());
}

TEST_F(Objects, DelayedCallsFireThoughHiddenAndDieWithTheirObject) {
  Teller &a = Make("a"), &b = Make("b"), &c = Make("c");
  for (Teller* t : {&a, &b, &c}) t->CallLater(0.05, &Teller::Later);
  a.Object().Hide();
  b.Object().DestroyNow();
  c.CancelCalls(&Teller::Later);
  Told();
  Frames(3);
  EXPECT_THAT(Told(), ElementsAre("c start", "a later"));
}

TEST_F(Objects, PlacesFollowAnchorsPivotsAndParents) {
  SceneObject& panel = *SceneObject::Make(stage.Scene(), "panel");
  // Stretched over the whole scene of 1080 by 1920, the panel takes its size as a difference: 1080
  // - 80 and 1920 - 120. Being centred, it reaches from 40 to 1040 and from 60 to 1860. The
  // corner's pivot lies 10 inside its far end, at 1030 and 1850.
  panel.SetPlace({{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 0}, {-80, -120}});
  EXPECT_EQ(panel.Size(), (Vec2{1000, 1800}));
  SceneObject& corner = *SceneObject::Make(panel, "corner");
  corner.SetPlace({{1, 1}, {1, 1}, {1, 1}, {-10, -10}, {100, 50}});
  EXPECT_EQ(corner.WorldPosition(), (Vec2{1030, 1850}));
  corner.SetParent(stage.Scene());
  EXPECT_EQ(corner.WorldPosition(), (Vec2{1030, 1850}));
  corner.MirrorPlace();
  EXPECT_EQ(corner.Place().pivot.x, 0);
}

TEST_F(Objects, TemplatesFillFieldsBeforeTheFirstNotice) {
  TestFolder folder;
  // Each stream is a temporary and closes at the end of its statement, so the files are complete
  // when AddFolder reads them.
  std::ofstream(folder + "/Box.xml") << R"(
    <template name="Box"><object size="300 200">
      <component type="Teller" number="7" friendly="no" rows="no"/>
      <object name="friendly" anchor="top right" pos="-10 -10" size="50 50"><component type="Teller"/></object>
      <object name="rows"><use template="Row" name="r1"/><use template="Row" name="r2"/></object>
      <use template="Later"/>
    </object></template>)";
  std::ofstream(folder + "/Later.xml") << R"(<template name="Later"><object hidden="yes"/></template>)";
  std::ofstream(folder + "/Row.xml") << R"(
    <template name="Row"><object><component type="Teller"/><object name="friendly"/></object></template>)";
  auto& templates = Of<Templates>();
  templates.AddFolder(folder);
  SceneObject* box = templates.Copy("Box", stage.Scene());
  ASSERT_TRUE(box);
  Teller& teller = *box->Get<Teller>();
  EXPECT_EQ(teller.number, 7);
  // The copy carries (Clone) in its name, yet Is still knows it as Box. The field friendly holds
  // the Teller on the child of the same name.
  EXPECT_EQ(teller.friendly->Object().Path(), "Kept/Box(Clone)/friendly");
  EXPECT_EQ(teller.rows.size(), 2u);
  EXPECT_FALSE(box->Find("Later")->IsShown());
  EXPECT_TRUE(box->Is("Box"));
  EXPECT_EQ(templates.Copy("Missing", stage.Scene()), nullptr);
  EXPECT_THAT(templates.problems, ElementsAre());
}

TEST_F(Objects, OldScenesEndBeforeNewOnesBegin) {
  TestFolder folder;
  for (std::string name : {"One", "Two", "Over"})
    std::ofstream(folder + "/" + name + ".xml") << "<scene name='" + name + "'><object name='" + name +
                                                       "-thing'><component type='Teller'/></object></scene>";
  Of<Templates>().AddFolder(folder);
  auto& scenes = Of<Scenes>();
  scenes.Load("One");
  EXPECT_FALSE(scenes.IsLoaded("One")) << "not before the frame has ended";
  Frames(1);
  Make("kept").Object().KeepAcrossScenes();
  Told();
  auto loading = scenes.LoadInBackground("Two");
  Frames(2);
  EXPECT_TRUE(loading->IsDone());
  // Two is loaded by now, but its objects have told nothing yet; that waits for Activate.
  EXPECT_THAT(Told(), ElementsAre("One-thing start", "kept start"));
  loading->Activate();
  Frames(1);
  // Two-thing has no start here, because that comes with a later frame than enable.
  EXPECT_THAT(Told(),
              ElementsAre("One-thing disable", "One-thing destroy", "Two-thing create", "Two-thing enable"));

  scenes.LoadOver("Over");
  Frames(1);
  EXPECT_TRUE(scenes.IsLoaded("Two"));
  EXPECT_EQ(scenes.Current(), "Over");
  scenes.Unload("Over");
  Frames(1);
  EXPECT_EQ(scenes.Current(), "Two");
  scenes.Load("Nowhere");
  Frames(1);
  EXPECT_EQ(scenes.Current(), "Two") << "a scene that isn't there changes nothing";
  EXPECT_TRUE(stage.FindObject("kept"));
}

}  // namespace
