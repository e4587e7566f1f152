#pragma once

#include <functional>
#include <string>

#include "base/Random.h"
#include "net/EquippedItem.h"

class Configuration;

// Whom the server makes up where players are missing. Women and men take turns.
struct Stranger {
  const char* name;
  int face;
};
constexpr int kAvatars = 24;  // faces that come with the game, from 0
inline constexpr Stranger kStrangers[] = {
    {"Layla", 13}, {"Mateo", 8},  {"Sofia", 14}, {"Omar", 10},  {"Chloe", 19}, {"Hugo", 0},
    {"Aisha", 5},  {"Luca", 2},   {"Maya", 9},   {"Felix", 18}, {"Priya", 3},  {"Jonas", 4},
    {"Zara", 17},  {"Emil", 12},  {"Nadia", 11}, {"Bruno", 16}, {"Leila", 21}, {"Theo", 7},
    {"Farah", 22}, {"Marco", 23}, {"Ines", 6},   {"Yusuf", 15}, {"Elena", 1},  {"Kenji", 20}};

// One of many with a letter behind their name, for long lists: always the same for the same number.
struct LetteredStranger {
  static constexpr int kAll = int(std::size(kStrangers)) * 26;
  explicit LetteredStranger(int number);
  std::string name;
  int face;  // not the same for all who share the name
};

// Somebody who isn't in a list already; anybody, when all are.
const Stranger& AnyStranger(Random& random, const std::function<bool(const Stranger&)>& isListed);
// What one of them wears who plays for that bet: of each kind half of them have something to show off.
EquippedItem AnyOutfit(Random& random, const Configuration& configuration, int64_t bet);
