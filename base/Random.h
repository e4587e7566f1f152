#pragma once

#include <cstdint>
#include <random>

// Chance that can be repeated: the same seed gives the same game on every machine.
class Random {
 public:
  Random() : state(uint64_t(std::random_device{}()) << 32 | std::random_device{}()) {}
  explicit Random(uint64_t seed) : state(seed) {}
  void Seed(uint64_t seed) { state = seed; }

  uint64_t Next() {
    uint64_t z = state += 0x9E3779B97F4A7C15;
    z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9;
    z = (z ^ z >> 27) * 0x94D049BB133111EB;
    return z ^ z >> 31;
  }
  // From 0 to below that; 0 when there is nothing to choose.
  int Below(int count) { return count < 2 ? 0 : int((Next() >> 32) * uint64_t(count) >> 32); }
  int Die() { return 1 + Below(6); }
  double Between(double from, double to) {
    return from + (to - from) * double(Next() >> 11) / double(1ull << 53);
  }

 private:
  uint64_t state;
};
