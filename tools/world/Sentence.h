#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class Colours;
class Things;

// One value for each of a building's four levels.
using Levels = std::array<double, 4>;

// What buildings.txt says of one part: "3 ^drum 34x14 wood plank bare @0,4".
struct Sentence {
  using Pair = std::array<Levels, 2>;

  std::string where;
  int low = 1, high = 4;     // the levels that have it
  bool standsAbove = false;  // on the body named last
  std::string name;          // a part or a thing
  std::optional<Pair> size, offset, aside;
  std::vector<Levels> numbers;
  Levels turn{};
  std::vector<std::string> colours, words;
};

// Every word has one meaning: an unknown, misplaced or double one is a mistake.
class Language {
 public:
  Language(const Colours& colours, const Things& things);
  std::vector<Sentence> Read(std::string_view line, const std::string& where) const;

 private:
  Sentence ReadOne(const std::string& text, const std::string& where) const;
  bool Takes(const std::string& known, const std::string& word) const;

  const Colours& colours;
  const Things& things;
};
