#pragma once

#include "engine/Geometry.h"

// How many points the phone's screen really has, whatever the reference units say.
struct ScreenPixels : Vec2 {};
