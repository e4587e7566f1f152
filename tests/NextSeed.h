#pragma once

#include <gtest/gtest.h>

#include <cstdint>
#include <cstdlib>
#include <string>
#include <utility>

// Each server and each phone in a test leaves to chance what follows from a seed of its own, so that the test
// goes the same way each time. SEED=7 before the command lets all tests go another way.
inline uint64_t NextSeed() {
  static const testing::TestInfo* test = nullptr;
  static uint64_t given = 0;
  auto running = testing::UnitTest::GetInstance()->current_test_info();
  if (std::exchange(test, running) != running) given = 0;
  const char* wish = std::getenv("SEED");
  return (wish ? std::stoull(wish) : 1) * 1000 + given++;
}
