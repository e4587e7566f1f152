#pragma once

#include <cstdint>

// Chance that can be repeated: the same seed gives the same game.
class Random {
 public:
  explicit Random(uint64_t seed) : state(seed) {}
  uint64_t Next() {
    uint64_t z = state += 0x9E3779B97F4A7C15;
    z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9;
    z = (z ^ z >> 27) * 0x94D049BB133111EB;
    return z ^ z >> 31;
  }
  // From 0 to below that.
  int Below(int count) { return int((Next() >> 32) * uint64_t(count) >> 32); }
  int Die() { return 1 + Below(6); }
  uint64_t State() const { return state; }

 private:
  uint64_t state;
};
