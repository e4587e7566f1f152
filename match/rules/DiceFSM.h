#pragma once

#include "base/Random.h"
#include "match/rules/DiceTables.h"

// What the offline dice remember across all seats.
struct DiceMemory {
  int lastMode = 0;            // the branch of the last roll
  int lastChildFaceValue = 0;  // its face
};

// Decides for one seat of an offline match from which table its next roll is drawn: newcomers to the board
// get their six in time, long droughts end, and a kill is followed by three livelier rolls for both sides.
class DiceFSM {
 public:
  enum class eStateType {
    None,
    LaunchRollOneState,
    LaunchRollTwoState,
    LaunchRollThreeState,
    IdealArenaState,
    Forced6State1,
    Forced6State2,
    Forced6State3,
    Forced6State4,
    DiceAccumulatedState,
    DiceAccumulatedBooHighState,
    BooHighState,
    BooLowState,
    BooOddState,
    DiceAccumulatedBooEvenState,
    BooEvenState,
    NearWinState,
    KillOppoState,
    DiceAccumulatedKillOppoState,
    SelfKillState,
    UndoOddState,
    UndoEvenState
  };

  eStateType CurrentState() const { return current; }
  eStateType PreviousState() const { return previous; }
  void SwitchState(eStateType to) {
    previous = current;
    current = to;
  }
  void InitWithState(eStateType state) { current = previous = state; }

  // The seat is asked to roll, with that many values held already.
  void BeforeRoll(int held);
  // Draws a face. `before` is the last face of the seat that had the turn before.
  int Roll(const DiceFSMConfig& tables, DiceMemory& memory, int before, Random& random);
  void Killed(int held);  // this seat killed
  void WasKilled();       // it lost a token
  void AllInBase();
  void AllNearHome() { SwitchState(eStateType::NearWinState); }
  // A power-up: high, low, odd or even.
  void Boost(int option, int held);

  int diceRoll6Counter = 0;  // rolls since the last six
  int diceRollCount = 0;     // rolls left in a kill's state
  int localLastChildFaceValue = 0;
  bool nearWin = false;  // for good, once it was near

 private:
  bool IsKillAccumulation() const;
  void CountRoll(int face);
  void ChooseNext();
  eStateType Forced() const;
  const DiceFSMConfig::Table* TableOf(const DiceFSMConfig& tables) const;
  int DrawFace(const DiceFSMConfig::Table& table, DiceMemory& memory, int before, Random& random) const;

  eStateType current = eStateType::LaunchRollOneState, previous = eStateType::LaunchRollOneState;
  eStateType loaded = eStateType::LaunchRollOneState;  // the undo states have no table of their own
};
ENUM_NAMES(DiceFSM::eStateType, None, LaunchRollOneState, LaunchRollTwoState, LaunchRollThreeState,
           IdealArenaState, Forced6State1, Forced6State2, Forced6State3, Forced6State4, DiceAccumulatedState,
           DiceAccumulatedBooHighState, BooHighState, BooLowState, BooOddState, DiceAccumulatedBooEvenState,
           BooEvenState, NearWinState, KillOppoState, DiceAccumulatedKillOppoState, SelfKillState,
           UndoOddState, UndoEvenState)
