/*
 * Checks small helpers that need no running game: shortened numbers and names, a pool of objects,
 * city records, paths in the scene tree and shared instances. Number and name tests compare plain
 * values. The tests with scene objects first make a Run and enter it, because the stage they build
 * on is looked up through it.
 */
#include <gtest/gtest.h>

#include "app/AbbrevationUtility.h"
#include "app/PlayerNameUtils.h"
#include "app/spare/ObjectPool.h"
#include "app/spare/OldCity.h"
#include "app/spare/SceneObjectUtils.h"
#include "engine/core/Singleton.h"
#include "engine/core/Stage.h"

namespace {

TEST(Abbreviations, KeepTheirMagnitude) {
  using U = AbbrevationUtility;
  // One count and what four functions make of it: 1499 stays whole in the first, is cut to 1K in
  // the second, rounded to 1.50K in the third and to 1K in the last.
  struct Case {
    int64_t count;
    const char *plain, *wheel, *fromK, *rounded;
  };
  // L stands for 100'000, so 150'000 is 1.50L. In the last column halves go to the even neighbour:
  // 1500 and 2500 both give 2K. The unit is chosen before rounding, which is why 999'999'970
  // becomes 1000.00M and not 1.00B.
  for (auto& c : std::vector<Case>{
           {0, "0", "0", "0", "0"},
           {-999, "-999", "-999", "-999", "-999"},
           {1499, "1499", "1K", "1.50K", "1K"},
           {1500, "1500", "1K", "1.50K", "2K"},
           {2500, "2500", "2K", "2.50K", "2K"},
           {99'999, "99999", "99K", "100.00K", "100K"},
           {150'000, "150000", "150K", "1.50L", "1.5L"},
           {999'999, "999999", "999K", "10.00L", "10.0L"},
           {12'345'678, "12M", "12M", "12.35M", "12.3M"},
           {-3'400'000, "-3M", "-3M", "-3.40M", "-3.4M"},
           {999'999'970, "999M", "999M", "1000.00M", "1000.0M"},
           {2'500'000'000, "2B", "2B", "2.50B", "2.5B"},
       }) {
    EXPECT_EQ(U::AbbreviateNumber(c.count), c.plain);
    EXPECT_EQ(U::AbbreviateNumberForSpinWheel(c.count), c.wheel);
    EXPECT_EQ(U::AbbreviateNumberFromK(c.count), c.fromK);
    EXPECT_EQ(U::AbbreviateNumFromKWithOneRound(c.count), c.rounded);
  }
}

TEST(PlayerNames, AreCutToTheirPlace) {
  using U = PlayerNameUtils;
  EXPECT_EQ(U::FacebookName("Fifteen letters"), "Fifteen letters");
  // Fifteen characters fit; of sixteen, twelve stay and three stars fill the place up again.
  EXPECT_EQ(U::FacebookName("Sixteen letters!"), "Sixteen lett***");
  EXPECT_EQ(U::InGameName("Twelve chars"), "Twelve chars");
  EXPECT_EQ(U::InGameName("Thirteen char"), "Thirteen ch..");
  EXPECT_EQ(U::InResultName("Thirteen char"), "Thirteen c..");
  // How much stays depends on the letters: five capitals, seven small ones, or four when spaces
  // are among them.
  EXPECT_EQ(U::OfflineName("ABCDEFGHIJ"), "ABCDE..");
  EXPECT_EQ(U::OfflineName("a b c defgh"), "a b ..");
  EXPECT_EQ(U::OfflineName("plainletters"), "plainle..");
  // The face counts for more than one character, otherwise the name would have twelve and fit. It
  // goes as a whole.
  EXPECT_EQ(U::InGameName("twelvetwelv😀"), "twelvetwelv..") << "no half character";
  EXPECT_TRUE(U::CheckNumberCountInName("player12345"));
  // Three Devanagari digits and three Latin ones make six, one more than in the name that passes.
  EXPECT_FALSE(U::CheckNumberCountInName("player१२३456"));
}

TEST(ObjectPools, GiveBackTheLongestIdle) {
  ::Run run;
  ::Run::Entry entry(run);
  SceneObject &top = Of<Stage>().Scene(), &a = *SceneObject::Make(top, "a"),
              &b = *SceneObject::Make(top, "b");
  auto& pool = SceneObject::Make(top, "pool")->Add<ObjectPool>();
  SceneObject& gone = *SceneObject::Make(top, "gone");
  // The order of pushing counts: "gone" has waited longest but is destroyed, so the next in line,
  // "a", must come out before "b".
  for (SceneObject* object : {&gone, &a, &b}) pool.PushObject(*object);
  EXPECT_FALSE(b.IsShown());
  gone.DestroyNow();
  EXPECT_EQ(pool.PopObject(&top), &a);
  EXPECT_TRUE(a.IsShown());
  EXPECT_EQ(a.Parent(), &top);
}

TEST(OldCities, AreFinishedWithFiveFullBuildings) {
  OldCity::CUserCommonBussinessData city;
  // The second entry has five buildings of level 4 or more and one of level 0, which is enough.
  ASSERT_TRUE(ReadJson(R"({"data": {"metaProfile": [{"unlockSequence": 1}, {"unlockSequence": 2, "assets": [
      {"level": 4}, {"level": 4}, {"level": 5}, {"level": 4}, {"level": 4}, {"level": 0}]}]}})",
                       city));
  auto island = city.GetMetaProfileWithUnlockSequence(2);
  ASSERT_TRUE(island);
  EXPECT_TRUE(island->AllUpgradesDone());
  // Leaves four full buildings. The island sees the change because it refers to the city's own
  // record and isn't a copy.
  city.data.metaProfile[1].assets[0].level = 3;
  EXPECT_FALSE(island->AllUpgradesDone());
  EXPECT_FALSE(city.GetMetaProfileWithUnlockSequence(3));
}

TEST(Paths, BeginBelowTheNearestParentOfThatName) {
  ::Run run;
  ::Run::Entry entry(run);
  SceneObject& outer = *SceneObject::Make(Of<Stage>().Scene(), "Popup");
  SceneObject& inner = *SceneObject::Make(*SceneObject::Make(outer, "Row"), "Popup");
  SceneObject& title = *SceneObject::Make(*SceneObject::Make(inner, "Ribbon"), "Title");
  // Two parents are called Popup; the inner one is nearer, so Row and the outer one don't appear.
  // Without a parent of that name the whole path comes back.
  EXPECT_EQ(GetPathUpto(title, "Popup"), "Ribbon/Title");
  EXPECT_EQ(GetPathUpto(title, "Elsewhere"), GetPath(title));
}

// The two kinds differ in when a second instance goes: here at once, with WholeRun at the end of
// the frame.
class Service : public Singleton<Service> {};
class LongService : public WholeRun<LongService> {};

template <class T>
Ref<T> Added() {
  // The reference turns empty when its object is destroyed, so the test can ask whether an
  // instance is still there.
  return &SceneObject::Make(Of<Stage>().Scene(), "service")->Add<T>();
}

TEST(SharedInstances, TheFirstOneWins) {
  ::Run run;
  ::Run::Entry entry(run);
  auto first = Added<Service>();
  EXPECT_FALSE(Added<Service>()) << "the second went at once";
  EXPECT_EQ(Service::Instance(), first);
  // Once the first is destroyed its place is free, and a later one can take it.
  first->Object().DestroyNow();
  EXPECT_FALSE(Service::Instance());
  auto next = Added<Service>();
  EXPECT_EQ(Service::Instance(), next);

  auto kept = Added<LongService>(), second = Added<LongService>();
  EXPECT_TRUE(second);
  Of<Stage>().Frame(1 / 30.);
  EXPECT_FALSE(second) << "gone at the end of the frame";
  EXPECT_EQ(LongService::Instance(), kept);
}

}  // namespace
