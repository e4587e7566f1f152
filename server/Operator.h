#pragma once

#include <string>
#include <vector>

// What a person can order from outside, whether the server of that data folder runs or not, and also when it
// runs inside the game: so that every notice a player can get can be seen.
class Operator {
 public:
  Operator(std::string data, std::string assets) : data(std::move(data)), assets(std::move(assets)) {}

  static std::string Help();
  // Answers what was done; false for an order that it doesn't know.
  bool Do(const std::vector<std::string>& words, std::string& answer);

 private:
  std::string data, assets;
};
