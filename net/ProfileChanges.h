#pragma once

#include "engine/core/Operation.h"

// `Of<ProfileChanges>()` is told when the player's profile at the server may say something new. LoginManager
// fetches it then; those who tell lie below it.
struct ProfileChanges {
  Event<> onBooked;  // the player's balances have changed
  // No answer came: what was asked for may have been done all the same, and paid. Or the connection is back,
  // and nobody has heard anything yet. Says in how many seconds it is worth asking.
  Event<double> onDoubt;
};
