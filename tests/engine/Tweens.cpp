/*
 * Moves a scene object with tweens, springs and sequences and checks where it stands after a given
 * number of frames. Time passes only through the stage's frames, at 30 a second unless a test sets
 * its own pace. The fixture enters a Run first, because the stage and the object it hands to the
 * tests belong to that run.
 */
#include <gtest/gtest.h>

#include "engine/core/Run.h"
#include "engine/core/Stage.h"
#include "engine/motion/SpringIn.h"

namespace {

class Watcher : public Component {
 public:
  bool hadEnded = false;
  Tween tween;
  Routine Watch() {
    co_await Seconds(0.3);
    // Noted in the very frame the routine wakes up; asking after the frames have run would hide a
    // tween that ended one frame late.
    hadEnded = tween.IsDone();
  }
};

class TweensTest : public testing::Test {
 protected:
  void Frames(int count) {
    for (int i = 0; i < count; ++i) stage.Frame(1 / 30.);
  }
  ::Run run;
  ::Run::Entry entry{run};
  // Has to come after entry, since Of looks in the run that has been entered.
  Stage& stage = Of<Stage>();
  SceneObject& object = *SceneObject::Make(stage.Scene(), "object");
};

TEST_F(TweensTest, EasingsBeginAndEndWhereTheyShould) {
  for (Ease ease : AllOf<Ease>()) {
    if (ease == Ease::Flash) continue;
    EXPECT_NEAR(Eased(ease, 0), 0, 1e-3) << NameOf(ease);
    EXPECT_NEAR(Eased(ease, 1), 1, 1e-3) << NameOf(ease);
  }
  EXPECT_GT(Eased(Ease::OutBack, 0.7f), 1) << "it overshoots";
}

TEST_F(TweensTest, OneHasEndedWhenARoutineOfTheSameLengthGoesOn) {
  Watcher& watcher = object.Add<Watcher>();
  watcher.tween = MoveTo(object, {100, 0}, 0.3);
  watcher.Watch();
  // 0.4 seconds, enough for the 0.3 of both.
  Frames(12);
  EXPECT_TRUE(watcher.hadEnded);
  EXPECT_EQ(object.Position(), (Vec2{100, 0}));
}

TEST_F(TweensTest, WhatIsPunchedTwiceComesToRestWhereItWas) {
  for (int taps = 0; taps < 3; ++taps) {
    PunchScale(object, 0.2f, 0.3);
    // 0.07 seconds into a punch of 0.3, so the next one starts from a scale that isn't 1 and
    // mustn't take that for the resting size.
    Frames(2);
    EXPECT_NE(object.Scale(), (Vec2{1, 1}));
  }
  Frames(12);
  EXPECT_EQ(object.Scale(), (Vec2{1, 1}));
}

TEST_F(TweensTest, WhatSpringsInAgainBeginsAnew) {
  SpringIn(object);
  Frames(6);
  SpringIn(object);
  Frames(1);
  // Six frames had already brought it some way in; a size this small shows that it started over.
  EXPECT_LT(object.Scale().x, 0.9f);
  Frames(10);
  EXPECT_EQ(object.Scale(), (Vec2{1, 1}));
}

TEST_F(TweensTest, AZeroLengthOneEndsAtTheNextUpdate) {
  bool told = false;
  Tween tween = ScaleTo(object, 2, 0).OnDone([&] { told = true; });
  // Not done on creation, which leaves time to attach OnDone.
  EXPECT_FALSE(tween.IsDone());
  Frames(1);
  EXPECT_TRUE(told);
  EXPECT_EQ(object.Scale().x, 2);
}

TEST_F(TweensTest, SequencesKeepTheirOrderAndRepeat) {
  std::string told;
  Sequence s(object);
  s.Then(MoveTo(object, {10, 0}, 0.1).OnDone([&] { told += "a"; }))
      .Beside(ScaleTo(object, 3, 0.1))
      .Wait(0.1)
      .Call([&] { told += "b"; })
      .Whole()
      .Repeat(2);
  // One round lasts 0.2 seconds. After four frames, 0.13 seconds, the move and the scaling beside
  // it are over and the wait isn't.
  Frames(4);
  EXPECT_EQ(told, "a");
  EXPECT_EQ(object.Scale().x, 3);
  Frames(12);
  EXPECT_EQ(told, "abab");
  EXPECT_TRUE(s.IsDone());
}

TEST_F(TweensTest, WhatMovesForEverKeepsOneBeatAtAnyPaceOfFrames) {
  struct Walker : Component {
    void OnBeat() override { beats.push_back(Of<Stage>().FrameCount()); }
    std::vector<long> beats;
  };
  auto& walker = object.Add<Walker>();
  SceneObject& glow = *SceneObject::Make(object, "glow");
  MoveTo(glow, {100, 0}, 1).With(Ease::Linear).Repeat(-1, true);
  Frames(1);
  for (int pace : {30, 60, 120}) {
    walker.beats.clear();
    std::vector<long> moves;
    for (int i = 0; i < pace; ++i) {
      Vec2 before = glow.Position();
      stage.Frame(1. / pace);
      if (glow.Position() != before) moves.push_back(stage.FrameCount());
    }
    // One second holds 30 beats at each pace, so at 120 frames the glow moves in every fourth one,
    // together with the walker.
    EXPECT_EQ(walker.beats.size(), 30u) << pace;
    EXPECT_EQ(moves, walker.beats) << pace;
  }
}

TEST_F(TweensTest, ItEndsQuietlyWithItsTargetAndCanBeKilled) {
  SceneObject& other = *SceneObject::Make(stage.Scene(), "other");
  Tween lost = MoveTo(other, {10, 0}, 1), killed = MoveTo(object, {10, 0}, 1);
  other.DestroyNow();
  Of<Tweens>().Kill(object, true);
  Frames(2);
  EXPECT_TRUE(lost.IsDone());
  EXPECT_TRUE(killed.IsDone());
  // Killing with true puts the object at the end of its move, while the other tween just ends with
  // its target.
  EXPECT_EQ(object.Position().x, 10);
  EXPECT_EQ(Of<Tweens>().Count(), 0u);
}

}  // namespace
