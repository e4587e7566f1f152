#pragma once

#include "base/Record.h"

// The tutorial level, on this device and on the server. Levels 1 and 2 are passed while the scripted first
// match runs, and 100 stands for play without the server; they have no state of their own.
enum class eFTUEState {
  None = -1,
  TwoPlayerFTUEState = 0,
  BuildBankState = 3,
  BankCollectState,
  BankCollectCompleteState,
  SecondLudoFtue,
  BuildBusinessState = 8,
  BuildBusinessCompletedState,
  RaidFTUEState,
  PoliceHireState,
  BuildFirstBuilding = 13,
  BuildFirstBuildingComplete,
  BuiltFirstBusiness,
  BuiltFirstBusinessComplete,
  BuiltFirstArea,
  BuiltFirstAreaComplete,
  BankRepairState,
  BankRepairStateCompleteState,
  allFTUECompleted,
  GachaChestFTUEState,
  offlineFTUEState = 1001,
};
ENUM_NAMES(eFTUEState, None, TwoPlayerFTUEState, BuildBankState, BankCollectState, BankCollectCompleteState,
           SecondLudoFtue, BuildBusinessState, BuildBusinessCompletedState, RaidFTUEState, PoliceHireState,
           BuildFirstBuilding, BuildFirstBuildingComplete, BuiltFirstBusiness, BuiltFirstBusinessComplete,
           BuiltFirstArea, BuiltFirstAreaComplete, BankRepairState, BankRepairStateCompleteState,
           allFTUECompleted, GachaChestFTUEState, offlineFTUEState)

// Whoever has hired police once knows what a shield is for.
constexpr bool KnowsPolice(eFTUEState step) {
  return step > eFTUEState::PoliceHireState;
}

// The lion leads them through the city. Nobody asks them for anything else meanwhile.
constexpr bool IsLed(eFTUEState step) {
  return !KnowsPolice(step) || step == eFTUEState::BankRepairState;
}

// Newcomers there play as they like, until their bank is damaged. Whoever always has police stays there.
constexpr bool IsFree(eFTUEState step) {
  return step == eFTUEState::BuildFirstBuildingComplete || step == eFTUEState::BuiltFirstAreaComplete;
}
