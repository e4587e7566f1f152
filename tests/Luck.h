#pragma once

#include <gtest/gtest.h>

#include <cstdint>
#include <cstdlib>
#include <string>
#include <utility>

// From this follows whatever chance decides in a test, so that a test goes the same way each time. Each
// server and each phone in it asks for luck of its own. LUCK=7 before the command lets all tests go another
// way.
inline uint64_t Luck() {
  static const testing::TestInfo* test = nullptr;
  static uint64_t asked = 0;
  auto running = testing::UnitTest::GetInstance()->current_test_info();
  if (std::exchange(test, running) != running) asked = 0;
  const char* wish = std::getenv("LUCK");
  return (wish ? std::stoull(wish) : 1) * 1000 + asked++;
}
