#pragma once

#include <random>

// The chance of a run. With a seed everything repeats.
class Random {
 public:
  void Seed(unsigned seed) { generator.seed(seed); }
  // 0 up to, not including, `count`.
  int Below(int count) { return count < 2 ? 0 : std::uniform_int_distribution(0, count - 1)(generator); }
  double Between(double from, double to) { return std::uniform_real_distribution(from, to)(generator); }

 private:
  std::mt19937 generator{std::random_device{}()};
};
