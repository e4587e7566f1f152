/*
 * Draws dice values from weighted tables, with a state machine choosing the table by the course of
 * the match. Roll draws with the current state, CountRoll then updates the counters, and
 * ChooseNext uses them to pick the state for the next roll, so their order matters. Between rolls,
 * events such as kills, boosts or an empty track switch the state directly. DiceMemory comes from
 * the caller and carries the last branch and face, beside the machine's own last face. Ranges and
 * offsets are computed on eStateType, so the order of its values is part of the logic.
 */
#include "match/rules/DiceFSM.h"

#include <algorithm>

using State = DiceFSM::eStateType;

namespace {

// kSix also serves as an index into a table, so the branch of sixes must stand at that place.
constexpr int kSix = int(ERollMode::Six), kKillRolls = 3, kForcedFrom = 4;

// Walks a weighted list; -1 when the weights don't reach the draw.
template <class List>
int Draw(const List& list, Random& random) {
  // With weights 20, 50, 30 and a draw of 45 the sums are 20 and 70, so index 1 is returned. With
  // weights that add up to 90, a draw of 95 gives -1.
  int drawn = 1 + random.Below(100), sum = 0;
  for (size_t i = 0; i < list.size(); ++i)
    if ((sum += list[i].percent) >= drawn) return int(i);
  return -1;
}

// Draws from what isn't left out; -1 when that is nothing.
template <class List, class LeftOut>
int DrawOther(const List& list, Random& random, LeftOut&& leftOut) {
  // The draw is scaled to the weights that remain. With 20, 50, 30 and the second left out, the
  // sum is 50; a draw of 35 falls to 15 at the first, skips the second and drops below 0 at the
  // third, so index 2 is returned.
  int sum = 0;
  for (auto& item : list) sum += leftOut(item) ? 0 : item.percent;
  if (sum <= 0) return -1;
  int drawn = 1 + random.Below(sum);
  for (size_t i = 0; i < list.size(); ++i)
    if (!leftOut(list[i]) && (drawn -= list[i].percent) <= 0) return int(i);
  return -1;
}

// After a six from the branch of sixes, one time in ten another branch is drawn, if there is one.
int DrawBranch(const DiceFSMConfig::Table& table, int last, Random& random) {
  // A draw beyond the weights falls to the first branch, so for a table with entries the result
  // can be used as an index.
  int mode = std::max(0, Draw(table, random));
  if (mode != kSix || last != kSix || random.Below(100) < 90) return mode;
  int other = DrawOther(table, random, [&](auto& branch) { return &branch == &table[kSix]; });
  return other < 0 ? mode : other;
}

}  // namespace

// The accumulated state looks the same wherever it was entered from; only the previous state tells
// that a kill came before it.
bool DiceFSM::IsKillAccumulation() const {
  return current == State::DiceAccumulatedState &&
         (previous == State::KillOppoState || previous == State::SelfKillState);
}

// A counter of 3 gives the arena, 4 gives Forced6State1, 5 the next one, and 7 or more stays at
// Forced6State4.
State DiceFSM::Forced() const {
  if (diceRoll6Counter < kForcedFrom) return State::IdealArenaState;
  return State(
      std::min(int(State::Forced6State1) + diceRoll6Counter - kForcedFrom, int(State::Forced6State4)));
}

void DiceFSM::BeforeRoll(int held) {
  if (held > 1) SwitchState(State::DiceAccumulatedState);
}

const DiceFSMConfig::Table* DiceFSM::TableOf(const DiceFSMConfig& t) const {
  // Indexed by the state's number, so the entries must follow the order of eStateType. The null
  // entry makes Roll use a fair die.
  const DiceFSMConfig::Table* tables[] = {nullptr,
                                          &t.launchRoll1,
                                          &t.launchRoll2,
                                          &t.launchRoll3,
                                          &t.arena,
                                          &t.forced6RollOne,
                                          &t.forced6RollTwo,
                                          &t.forced6RollThree,
                                          &t.forced6RollFour,
                                          &t.accumulated,
                                          &t.accumulatedBooHigh,
                                          &t.booHigh,
                                          &t.booLow,
                                          &t.booOdd,
                                          &t.accumulatedBooEven,
                                          &t.booEven,
                                          &t.nearWin,
                                          &t.oppoKill,
                                          &t.accumulatedOppKill,
                                          &t.selfKill};
  return tables[int(loaded)];
}

int DiceFSM::Roll(const DiceFSMConfig& config, DiceMemory& memory, int before, Random& random) {
  // None and the two undo states don't change the loaded state, so a roll in them draws from the
  // table used last.
  if (current != State::UndoOddState && current != State::UndoEvenState && current != State::None)
    loaded = current;
  // Stays set after the state is left, and with it DrawFace no longer avoids repeated faces.
  nearWin |= current == State::NearWinState;
  auto table = TableOf(config);
  int face = table && !table->empty() ? DrawFace(*table, memory, before, random) : 0;
  // This also catches the 0 that DrawFace returns when the weights of a branch don't reach the
  // draw.
  if (face < 1 || face > 6) face = random.Die();  // an empty table: a fair die
  memory.lastChildFaceValue = localLastChildFaceValue = face;
  CountRoll(face);
  ChooseNext();
  return face;
}

int DiceFSM::DrawFace(const DiceFSMConfig::Table& table, DiceMemory& memory, int before,
                      Random& random) const {
  int mode = DrawBranch(table, memory.lastMode, random);
  auto& children = table[size_t(mode)].child;
  int drawn = Draw(children, random), face = drawn < 0 ? 0 : children[size_t(drawn)].dv;
  // The same face again feels wrong, unless there is no other.
  auto repeats = [&](int value) {
    // The two differ when another machine has used the same memory in between. Normally both are
    // avoided: with 2 and 3, neither should come again. With 4 and 5, just the own one is avoided,
    // so the other stays possible. After the branch of sixes, only the caller's earlier value
    // counts.
    int last = memory.lastChildFaceValue, own = localLastChildFaceValue;
    if (memory.lastMode == kSix) return value == before;
    if ((last == 4 && own == 5) || (last == 5 && own == 4)) return value == own;
    return value == last || value == own;
  };
  if (!nearWin && mode != kSix && repeats(face))
    if (int other = DrawOther(children, random, [&](auto& child) { return repeats(child.dv); }); other >= 0)
      face = children[size_t(other)].dv;
  // Written last, because DrawBranch and the repeat check still need the branch of the roll
  // before.
  memory.lastMode = mode;
  return face;
}

void DiceFSM::CountRoll(int face) {
  bool inKill = current == State::KillOppoState || current == State::DiceAccumulatedKillOppoState ||
                current == State::SelfKillState;
  if (face == 6) {
    diceRoll6Counter = 0;
  } else {
    // During the launch the state itself gives the count: in the second launch state it is set to
    // 1, the increment below makes it 2, and ChooseNext moves on to the third.
    if (current >= State::LaunchRollOneState && current <= State::LaunchRollThreeState)
      diceRoll6Counter = int(current) - int(State::LaunchRollOneState);
    if (!inKill && !IsKillAccumulation()) ++diceRoll6Counter;
  }
  // Counts down the rolls after a kill, sixes included, while the six counter stands still unless
  // a six clears it.
  if (inKill || IsKillAccumulation()) --diceRollCount;
}

// Each check looks at what the one before it has left.
void DiceFSM::ChooseNext() {
  if (current == State::DiceAccumulatedState)
    SwitchState(IsKillAccumulation() ? Forced() : State::IdealArenaState);
  // At exactly 4 this goes to the arena, but the arena's check below asks Forced again and returns
  // to Forced6State1. After a six the counter is 0 and the arena remains.
  if (current >= State::Forced6State1 && current <= State::Forced6State4)
    SwitchState(diceRoll6Counter > kForcedFrom ? Forced() : State::IdealArenaState);
  // In the third launch state a roll without a six always makes the counter 3, so neither case
  // applies and the state stays until a six comes.
  if (current >= State::LaunchRollOneState && current <= State::LaunchRollThreeState) {
    if (diceRoll6Counter == 0)
      SwitchState(State::IdealArenaState);
    else if (diceRoll6Counter < 3)
      SwitchState(State(int(State::LaunchRollOneState) + diceRoll6Counter));
  }
  if (current == State::IdealArenaState) SwitchState(Forced());
  // A boost lasts one roll. As this comes after the arena's check, the next roll uses the arena's
  // table even with a counter of 4 or more; Forced is asked again after that.
  if (current >= State::DiceAccumulatedBooHighState && current <= State::BooEvenState)
    SwitchState(State::IdealArenaState);
  // Killed and WasKilled set the count to 3, so unless another switch comes between, the third
  // roll brings it to 0 and ends the phase.
  if (current == State::KillOppoState && diceRollCount <= 0) SwitchState(Forced());
  if (current == State::DiceAccumulatedKillOppoState) SwitchState(State::KillOppoState);
  if (current == State::SelfKillState && diceRollCount <= 0) SwitchState(Forced());
}

void DiceFSM::Killed(int held) {
  diceRollCount = kKillRolls;
  SwitchState(held < 2 ? State::KillOppoState : State::DiceAccumulatedKillOppoState);
}

void DiceFSM::WasKilled() {
  diceRollCount = kKillRolls;
  SwitchState(State::SelfKillState);
}

void DiceFSM::AllInBase() {
  diceRoll6Counter = 0;
  SwitchState(State::LaunchRollOneState);
}

void DiceFSM::Boost(int option, int held) {
  constexpr State few[] = {State::BooHighState, State::BooLowState, State::BooOddState, State::BooEvenState};
  constexpr State many[] = {State::DiceAccumulatedBooHighState, State::BooLowState, State::BooOddState,
                            State::DiceAccumulatedBooEvenState};
  // Other options are ignored. From 3 held on, only options 0 and 3 have an accumulated state of
  // their own; 1 and 2 use the same state in both lists.
  if (option >= 0 && option < 4) SwitchState(held < 3 ? few[option] : many[option]);
}
