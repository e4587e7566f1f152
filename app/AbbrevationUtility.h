#pragma once

#include <cstdint>
#include <string>

// Counts of coins, gems and rewards in few letters: K thousand, L hundred thousand, M million, B billion.
struct AbbrevationUtility {
  static std::string AbbreviateNumber(int64_t count);                // 999999, 1M, 2B
  static std::string AbbreviateNumberForSpinWheel(int64_t count);    // 999, 25K, 2M
  static std::string AbbreviateNumberFromK(int64_t count);           // 999, 1.50K, 2.50L, 12.35M
  static std::string AbbreviateNumFromKWithOneRound(int64_t count);  // 999, 2K, 1.5L, 1.2M
};
