#pragma once

#include "engine/core/Singleton.h"

// Keeps its object for the whole run. There is only one: later ones go with their objects.
class DontDestroy : public WholeRun<DontDestroy> {};
