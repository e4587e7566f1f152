#pragma once

#include <array>

#include "base/Record.h"

// For developers: where the own tokens start, as steps from the own start cell; -1 for where they always do.
struct InitTokenPositions {
  int initTokenPosition_1 = -1;
  int initTokenPosition_2 = -1;
  int initTokenPosition_3 = -1;
  int initTokenPosition_4 = -1;
  RECORD(initTokenPosition_1, initTokenPosition_2, initTokenPosition_3, initTokenPosition_4)

  std::array<int, 4> ByToken() const {
    return {initTokenPosition_1, initTokenPosition_2, initTokenPosition_3, initTokenPosition_4};
  }
};
