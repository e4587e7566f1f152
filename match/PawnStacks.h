#pragma once

#include <vector>

#include "base/Record.h"

// Where the tokens of the server's seats 0 to 3 stand on their paths: -1 at the base, 56 at home.
struct PawnStacks {
  std::vector<int> p0;
  std::vector<int> p1;
  std::vector<int> p2;
  std::vector<int> p3;
  RECORD(p0, p1, p2, p3)

  std::vector<int>& operator[](int seat) { return seat == 0 ? p0 : seat == 1 ? p1 : seat == 2 ? p2 : p3; }
  const std::vector<int>& operator[](int seat) const { return const_cast<PawnStacks&>(*this)[seat]; }
};
