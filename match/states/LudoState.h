/*
 * Gives the states of a match short ways to its controllers, and passes a LudoEvent on to the
 * state machine by its name. The controllers must exist before a state uses them, as their
 * instances are dereferenced directly.
 */
#pragma once

#include "app/Settings.h"
#include "engine/Device.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/LudoStateMachine.h"

// What all states of a match have at hand.
class LudoState : public State {
 protected:
  static LudoController& Ludo() { return *LudoController::Instance(); }
  static BoardController& Table() { return *BoardController::Instance(); }
  static BoardTokens& Tokens() { return *Table().tokens; }
  static void Vibrate() {
    if (Of<Settings>().vibOn) Of<Device>().Vibrate();
  }
  void Fire(LudoEvent event, const std::any& data = {}) const {
    stateMachine->ExecuteEvent(NameOf(event), data);
  }
};
