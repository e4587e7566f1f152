#pragma once

#include "net/Purse.h"

// What the player gets of a grant: the server drops energy for which they have no room.
Money Fitting(Money granted);
