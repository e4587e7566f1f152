#pragma once

#include <string>
#include <vector>

#include "tests/driver/Driver.h"

// What a person would find wrong with the screen as it stands now: texts that are cut, tiny or covered, or
// leave what they stand on; buttons that can't be reached. One line for each.
std::vector<std::string> FlawsOf(Driver& game);
