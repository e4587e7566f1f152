/*
 * Turns a text file into numbered lines without comments, and cuts text into words, pieces and
 * numbers, throwing when a file or a number can't be read.
 */
#include "tools/world/Lines.h"

#include <algorithm>
#include <filesystem>
#include <sstream>
#include <stdexcept>

#include "base/Files.h"
#include "base/Text.h"

std::vector<TextLine> ReadLines(const std::string& file) {
  auto text = Files::Read(file);
  if (!text) throw std::runtime_error(file + " can't be read");
  std::string name = std::filesystem::path(file).filename().string();
  std::vector<TextLine> lines;
  int number = 0;
  for (std::string line : Split(*text, '\n')) {
    ++number;
    // Without "# ", find gives npos and min keeps the whole line. A colour like "#fff" has no
    // space behind its mark and stays.
    line.resize(std::min(line.size(), line.find("# ")));
    // On a blank line npos + 1 wraps to 0, which empties it.
    line.resize(line.find_last_not_of(" \t\r") + 1);
    if (!line.empty()) lines.push_back({line, name + ":" + std::to_string(number)});
  }
  return lines;
}

std::vector<std::string> Words(std::string_view text) {
  std::istringstream from{std::string(text)};
  std::vector<std::string> words;
  for (std::string word; from >> word;) words.push_back(word);
  return words;
}

std::vector<std::string> Pieces(std::string_view text, char mark) {
  std::vector<std::string> pieces;
  for (auto& piece : Split(text, mark))
    if (auto trimmed = Trim(piece); !trimmed.empty()) pieces.emplace_back(trimmed);
  return pieces;
}

double Number(const std::string& word) {
  size_t read = 0;
  double value = 0;
  try {
    value = std::stod(word, &read);
  } catch (const std::exception&) {
  }
  // "12px" reads 2 of 4 characters and fails; after an exception read is still 0.
  if (read == 0 || read != word.size()) throw std::invalid_argument("'" + word + "' is no number");
  return value;
}
