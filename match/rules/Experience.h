#pragma once

#include <cmath>

// The experience that fills a level.
inline int ExperienceOf(int level) {
  constexpr double kStep = 310 / 3.;
  return int(std::lround((level + 1) * kStep));
}
