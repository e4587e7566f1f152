/*
 * Drives an Animator through a small door plan, frame by frame, and checks which states it enters,
 * which events it tells and how far it has got. The fixture loads the plan through Animators and
 * puts the Animator on a hidden object, so each test chooses the moment of showing. Entered states
 * and events both land in told, in the order they come.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "base/Files.h"
#include "engine/core/Run.h"
#include "engine/core/Stage.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Image.h"
#include "tests/TestFolder.h"

using testing::ElementsAre;

namespace {

constexpr const char* kDoor = R"(
  <animator name="Door">
    <state name="Shut"/>
    <state name="Opening" length="0.2">
      <move what="x" keys="0:0 0.2:100" ease="Linear"/>
      <event at="0.1" name="creak" value="3"/>
    </state>
    <state name="Open" length="0.1" loop="yes"/>
    <go from="Shut" to="Opening" trigger="Open"/>
    <go from="Opening" to="Open"/>
    <go from="Open" to="Shut" if="guests" is="2"/>
  </animator>)";

class AnimatorsTest : public testing::Test, public Entity {
 protected:
  AnimatorsTest() {
    Files::Write(folder + "/Door.xml", kDoor);
    Of<Animators>().AddFolder(folder);
    EXPECT_THAT(Of<Animators>().problems, ElementsAre());
    door.plan = "Door";
    door.onEnter += {this, [this](const std::string& state) { told.push_back(state); }};
    door.onEvent += {this, [this](const std::string& name, float value) {
                       told.push_back(name + std::to_string(int(value)));
                     }};
  }
  std::string Description() const override { return "a test"; }
  SceneObject& Hidden() {
    SceneObject& made = *SceneObject::Make(stage.Scene(), "door");
    made.Hide();
    return made;
  }
  // Steps of 0.02 s, rounded to the nearest count because seconds * 50 may fall just short of a
  // whole number. 0.06 gives 3 frames and 0.25 gives 13.
  void Play(double seconds) {
    for (int i = 0; i < int(seconds * 50 + 0.5); ++i) stage.Frame(0.02);
  }

  TestFolder folder;
  ::Run run;
  ::Run::Entry entry{run};
  Stage& stage = Of<Stage>();
  SceneObject& object = Hidden();
  Animator& door = object.Add<Animator>();
  std::vector<std::string> told;
};

}  // namespace

TEST_F(AnimatorsTest, ATriggerCountsInTheStepThatShowsTheObject) {
  door.SetTrigger("Open");
  object.Show();
  EXPECT_EQ(door.State(), "Opening");
  EXPECT_FALSE(door.HasTrigger("Open"));
  EXPECT_EQ(door.NormalizedTime(), 0) << "never the end of the state before";
  Play(0.16);
  // Eight frames make 0.16 s of the 0.2 s in which x goes from 0 to 100, hence 80.
  EXPECT_NEAR(object.Position().x, 80, 0.1);
  Play(0.06);
  // No frame follows, so the way from Open to Shut has to be taken within this call.
  door.SetInt("guests", 2);
  EXPECT_THAT(told, ElementsAre("Shut", "Opening", "creak3", "Open", "Shut"));
}

TEST_F(AnimatorsTest, AnEventIsToldOnceAlsoWhereOneStepEndsAndTheNextBegins) {
  object.Show();
  door.Play("Opening");
  for (int step = 0; step < 2; ++step) stage.Frame(0.1);
  EXPECT_EQ(std::ranges::count(told, "creak3"), 1);
}

TEST_F(AnimatorsTest, AStateCanBePlayedAgainAndFaster) {
  object.Show();
  door.speed = 2;
  door.Play("Opening", 0.5f);
  // One frame of 0.02 s at double speed is 0.04 s, a fifth of the state's 0.2 s, so 0.5 becomes
  // 0.7.
  Play(0.02);
  EXPECT_NEAR(door.NormalizedTime(), 0.7f, 0.01f);
  door.Play("Opening");
  EXPECT_EQ(door.NormalizedTime(), 0);
  EXPECT_NEAR(door.Length("Opening"), 0.2f, 1e-6f);
  Play(0.1);
  EXPECT_EQ(door.State(), "Open");
}

TEST_F(AnimatorsTest, ALoopGoesOnInAGameThatIsLeftOpenForWeeks) {
  object.Show();
  door.Play("Open");
  // Two weeks are 12,096,000 laps of 0.1 s, where neighbouring floats lie 1 apart. A frame is 0.2
  // laps and would be rounded away if it were added to such a float.
  stage.Frame(14 * 86400);
  float laps = door.NormalizedTime();
  Play(1);
  EXPECT_NEAR(door.NormalizedTime(), laps + 10, 1);
}

TEST_F(AnimatorsTest, ACharacterNamesTheAnimationThatHasEndedAndChangesItsSkin) {
  Image& hat = SceneObject::Make(object, "hat")->Add<Image>();
  hat.SetArt("pirate/hat");
  Character& character = object.Add<Character>();
  character.SetSkin("pirate");
  character.SetSkin("sailor");
  EXPECT_EQ(hat.Art(), "sailor/hat");
  object.Show();
  character.onComplete += {this, [this](const std::string& name) { told.push_back("done " + name); }};
  told.clear();
  character.Play("Opening");
  Play(0.5);
  EXPECT_THAT(told, ElementsAre("Opening", "creak3", "Open", "done Opening")) << "though the plan leads on";
  told.clear();
  character.Play("Open", true);
  // Thirteen frames, 0.26 s, pass the end of the 0.1 s state twice. At each end the state is
  // entered again before its completion is told.
  Play(0.25);
  EXPECT_THAT(told, ElementsAre("Open", "Open", "done Open", "Open", "done Open"));
}
