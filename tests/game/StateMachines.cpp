/*
 * Sends events to StateMachine and CounterBasedStateMachine and compares the order in which states
 * are entered and left. Each state writes into a story that it shares with the others, and Ring
 * sets up the same states and transitions for either kind of machine. Tests may add automatic
 * transitions or let a state raise an event while it is entered, then send events and read the
 * story.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/CounterBasedStateMachine.h"
#include "engine/core/Stage.h"

using testing::ElementsAre;

namespace {

// Entering writes the name, with the number if one was sent, and leaving writes the name after a
// minus: "b 1", then "-b". The story is held by reference and must outlive the state.
class Told : public State {
 public:
  explicit Told(std::vector<std::string>& story) : story(story) {}
  void Enter(const std::any& data) override {
    // The pointer form of any_cast gives null for empty or other data, where the other form would
    // throw.
    auto number = std::any_cast<int>(&data);
    story.push_back(Name + (number ? " " + std::to_string(*number) : ""));
    // Emptied before the event runs, because that event may lead back into this state, which would
    // otherwise raise it again.
    if (!raises.empty()) stateMachine->ExecuteEvent(std::exchange(raises, {}));
  }
  void Exit() override { story.push_back("-" + Name); }

  std::string raises;  // on its next entry

 private:
  std::vector<std::string>& story;
};

// Three states in a ring: a -go-> b -go-> c -back-> a, and b -stay-> b; "reset" leads to a from anywhere.
template <class Machine>
class Ring {
 public:
  Ring() {
    machine.Initialize();
    // The first pair names its type, from which the braces after it take theirs.
    for (auto [name, state] : {std::pair("a", a), {"b", b}, {"c", c}, {"end", end}})
      machine.AddState(name, state);
    machine.AddTransition(*a, *b, "go");
    machine.AddTransition(*b, *c, "go");
    machine.AddTransition(*b, *b, "stay");
    machine.AddTransition(*c, *a, "back");
    machine.AddTransition(*c, *end, "finish");
    machine.AddMasterTransition(*a, "reset");
    machine.SetEndState(*end);
  }
  // Hands the story over and leaves it empty, so each expectation sees only what happened since
  // the last one.
  std::vector<std::string> Story() { return std::exchange(story, {}); }
  void Frame() { Of<Stage>().Frame(1 / 30.); }

 private:
  ::Run run;
  ::Run::Entry entry{run};
  std::vector<std::string> story;

 public:
  // Stands below story because the four states are given a reference to it.
  std::shared_ptr<Told> a = std::make_shared<Told>(story), b = std::make_shared<Told>(story),
                        c = std::make_shared<Told>(story), end = std::make_shared<Told>(story);
  Machine& machine = SceneObject::Make(Of<Stage>().Scene(), "machine")->template Add<Machine>();
};

TEST(StateMachines, AnEventWaitsForAStateThatTakesIt) {
  Ring<StateMachine> ring;
  ring.machine.ExecuteEvent("go");
  EXPECT_EQ(ring.machine.CurrentState(), nullptr) << "before the start events are ignored";
  ring.machine.StartStateMachine();
  // State a has no "back", so it waits with its 7 through b, which has none either, until c takes
  // it.
  ring.machine.ExecuteEvent("back", 7);
  ring.machine.ExecuteEvent("go", 1);
  EXPECT_THAT(ring.Story(), ElementsAre("a", "-a", "b 1"));
  ring.machine.ExecuteEvent("go", 2);
  EXPECT_THAT(ring.Story(), ElementsAre("-b", "c 2", "-c", "a 7"));
}

TEST(StateMachines, AWaitingEventGoesBeforeTheAutomaticTransition) {
  Ring<StateMachine> ring;
  // "stay" is sent in a and waits. On entering b it is used first, giving "-b", "b", and only then
  // does the automatic transition lead to the end.
  ring.machine.AddAutoTransition(*ring.b, *ring.end);
  ring.machine.StartStateMachine();
  ring.machine.ExecuteEvent("stay");
  ring.machine.ExecuteEvent("go");
  EXPECT_THAT(ring.Story(), ElementsAre("a", "-a", "b", "-b", "b", "-b", "end"));
  ring.machine.ExecuteEvent("reset");
  EXPECT_THAT(ring.Story(), ElementsAre()) << "the end state takes nothing, no master transition either";
  ring.machine.RestartStateMachine();
  ring.machine.ExecuteEvent("go");
  EXPECT_THAT(ring.Story(), ElementsAre("a", "-a", "b", "-b", "end")) << "nothing waited";
}

TEST(StateMachines, AnEventRaisedWhileEnteringRunsToItsEndFirst) {
  Ring<StateMachine> ring;
  ring.machine.AddAutoTransition(*ring.c, *ring.a);
  // The "go" raised inside b's Enter brings the machine to c before anything else, and c's
  // automatic transition follows after that.
  ring.b->raises = "go";
  ring.machine.StartStateMachine();
  ring.machine.ExecuteEvent("go");
  EXPECT_THAT(ring.Story(), ElementsAre("a", "-a", "b", "-b", "c", "-c", "a"));
}

TEST(StateMachines, AMasterTransitionForgetsWhatWaits) {
  Ring<CounterBasedStateMachine> ring;
  ring.machine.AddAutoTransition(*ring.a, *ring.end);
  ring.machine.RestartStateMachine(ring.b.get());
  // b can't take "back", so it waits until "reset" clears it. Started at c, which does take
  // "back", the machine stays there, so nothing was kept.
  ring.machine.ExecuteEvent("back", {}, 4);
  ring.machine.ExecuteEvent("reset", 3);
  EXPECT_THAT(ring.Story(), ElementsAre("b", "-b", "a 3")) << "and no automatic transition follows";
  ring.machine.RestartStateMachine(ring.c.get());
  EXPECT_THAT(ring.Story(), ElementsAre("c"));
}

TEST(StateMachines, TheServersCounterOrdersWaitingEvents) {
  struct Case {
    int counterOfGo;
    std::vector<std::string> story;  // after "stay" 3, "stay" 2, "stay" 5 and "go" have come, in state a
  };
  // Events wait in the order of their counters, not of their arrival: 2, 3, 5. "go" with 3 drops
  // the older 2 but keeps the equal 3, "go" with 9 drops all three, and "go" with 0 drops none.
  for (auto& [counter, story] : std::vector<Case>{
           {0, {"-a", "b", "-b", "b 2", "-b", "b 3", "-b", "b 5"}},
           {3, {"-a", "b", "-b", "b 3", "-b", "b 5"}},
           {9, {"-a", "b"}},
       }) {
    Ring<CounterBasedStateMachine> ring;
    ring.machine.StartStateMachine();
    // Throws away the "a" of the start, which the stories above leave out.
    ring.Story();
    for (int i : {3, 2, 5}) ring.machine.ExecuteEvent("stay", i, i);
    ring.machine.ExecuteEvent("stay", 8);  // without a counter it is dropped
    ring.machine.ExecuteEvent("go", {}, counter);
    EXPECT_EQ(ring.Story(), story) << "go with " << counter;
  }
}

TEST(StateMachines, OnlyTheOldestWaitingEventIsTried) {
  Ring<CounterBasedStateMachine> ring;
  ring.machine.StartStateMachine();
  ring.machine.ExecuteEvent("back", {}, 2);
  // b could take this one, but "back" with the lower counter 2 stands before it and b doesn't take
  // that, so the machine stays in b.
  ring.machine.ExecuteEvent("stay", {}, 3);
  ring.machine.ExecuteEvent("go", {}, 1);
  EXPECT_THAT(ring.Story(), ElementsAre("a", "-a", "b"));
}

TEST(StateMachines, WhatIsOvertakenIsDroppedBeforeTheNextStateRaisesAnything) {
  Ring<CounterBasedStateMachine> ring;
  ring.machine.StartStateMachine();
  ring.machine.ExecuteEvent("back", {}, 2);
  ring.b->raises = "go";
  // Counter 5 overtakes the waiting 2. Were "back" dropped only after b had raised its "go", c
  // would still find it and the story would go on with "-c", "a".
  ring.machine.ExecuteEvent("go", {}, 5);
  EXPECT_THAT(ring.Story(), ElementsAre("a", "-a", "b", "-b", "c"));
}

TEST(StateMachines, ThreeWaitingEventsAskForOneSynchronisation) {
  Ring<CounterBasedStateMachine> ring;
  int syncs = 0;
  ring.machine.onSyncCounter = [&] { ++syncs; };
  ring.machine.StartStateMachine();
  ring.Frame();
  auto wait = [&](std::initializer_list<int> counters) {
    for (int i : counters) ring.machine.ExecuteEvent("back", {}, i);
    int before = syncs;
    // Two frames, so that asking again in each frame would be noticed.
    ring.Frame();
    ring.Frame();
    return syncs - before;
  };
  EXPECT_EQ(wait({1, 2}), 0);
  // Nothing in a takes "back", so all of them go on waiting: two ask for nothing, five ask once,
  // no newcomer means no new request, and a sixth asks once more.
  EXPECT_EQ(wait({3, 4, 5}), 1);
  EXPECT_EQ(wait({}), 0);
  EXPECT_EQ(wait({6}), 1);
}

}  // namespace
