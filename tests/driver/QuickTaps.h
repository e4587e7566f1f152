/*
 * Presses and releases one spot directly through Input, so that a later tap hits whatever lies
 * there by then.
 */
#pragma once

#include "engine/input/Input.h"
#include "engine/ui/Painter.h"
#include "tests/driver/Driver.h"

// Taps one place quickly, whatever appears there meanwhile.
inline void TapQuickly(Driver& game, Vec2 place, int times = 2) {
  for (; times > 0; --times) {
    game.In([&] {
      Of<Input>().Press(0, place);
      Of<Input>().Release(0, place);
    });
    game.Play(0.2);
  }
}
inline void TapQuickly(Driver& game, const std::string& name, int times = 2) {
  // Looked up once, before the first tap: later ones don't follow the object.
  TapQuickly(game, *game.In([&] { return Of<Painter>().PlaceToTap(*game.Find(name)); }), times);
}
