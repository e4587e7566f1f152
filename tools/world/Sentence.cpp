/*
 * Turns a line of the buildings' text into sentences that say which part or thing to draw, at
 * which levels and how. Read cuts the line at semicolons and takes off the levels, then ReadOne
 * sorts the other words, first by their form (size, number, leading mark) and then by their
 * meaning. The constructor refuses colours and things whose names are taken already, so a word's
 * meaning doesn't hang on the order of those tests.
 */
#include "tools/world/Sentence.h"

#include <algorithm>
#include <regex>
#include <stdexcept>

#include "tools/world/Body.h"
#include "tools/world/Builder.h"
#include "tools/world/Colours.h"
#include "tools/world/Lines.h"
#include "tools/world/Things.h"

namespace {

// "60/70/84" are the first levels' values; the last one stays.
Levels ReadLevels(const std::string& text) {
  auto given = Pieces(text, '/');
  if (given.empty() || given.size() > 4)
    throw std::invalid_argument("'" + text + "' aren't one to four values");
  Levels levels;
  // "60/70" becomes 60, 70, 70, 70. The check above keeps size() - 1 from wrapping round on an
  // empty list.
  for (size_t i = 0; i < levels.size(); ++i) levels[i] = Number(given[std::min(i, given.size() - 1)]);
  return levels;
}

// "34x14" or "0,4", the second one only if it is there.
Sentence::Pair ReadPair(const std::string& text, char mark) {
  auto both = Pieces(text, mark);
  // "@5" gives 5 at all levels and zeros for the second value. If there is nothing at all, at(0)
  // throws a logic_error, which ReadOne reports like its own.
  return {ReadLevels(both.at(0)), both.size() > 1 ? ReadLevels(both[1]) : Levels{}};
}

bool IsSize(const std::string& word) {
  return std::isdigit(static_cast<unsigned char>(word[0])) && word.find('x') != word.npos;
}
bool IsNumber(const std::string& word) {
  return word.find_first_not_of("0123456789./-") == word.npos;
}

}  // namespace

// Both references are kept, so the colours and things must outlive the Language.
Language::Language(const Colours& colours, const Things& things) : colours(colours), things(things) {
  auto demand = [](bool isFree, const std::string& word) {
    if (!isFree) Fail(word, "this word has another meaning already; rename one");
  };
  auto isWord = [](const std::string& word) {
    return Body::HasPattern(word) || Body::HasShape(word) || Builder::Parts().contains(word);
  };
  for (auto& [name, tones] : colours.All()) demand(!isWord(name) && !things.Has(name), name);
  for (auto& name : things.Names()) demand(!isWord(name), name);
}

std::vector<Sentence> Language::Read(std::string_view line, const std::string& where) const {
  static const std::regex kLevels(R"(^(\d)(?:-(\d))?(:?)(?: +|$))");
  std::vector<Sentence> sentences;
  int low = 1, high = 4;  // "3: ..." holds for the rest of the line
  for (std::string text : Pieces(line, ';')) {
    int from = low, to = high;
    if (std::smatch found; std::regex_search(text, found, kLevels)) {
      // "2-3 ^drum" holds for levels 2 to 3 and "2 ^drum" for 2 to 4, in this sentence only; a
      // colon after the levels makes them the default for the following ones too. The match points
      // into text, so text may be replaced only after the numbers are read.
      from = std::stoi(found[1]);
      to = found[2].matched ? std::stoi(found[2]) : 4;
      if (found[3].length() > 0) low = from, high = to;
      text = found.suffix();
    }
    // A lone "3:" has done its work by now and makes no sentence.
    if (text.empty()) continue;
    Sentence sentence = ReadOne(text, where);
    sentence.low = from;
    sentence.high = to;
    sentences.push_back(std::move(sentence));
  }
  return sentences;
}

Sentence Language::ReadOne(const std::string& text, const std::string& where) const {
  auto words = Words(text);
  Sentence sentence;
  sentence.where = where;
  sentence.standsAbove = words[0][0] == '^';
  sentence.name = words[0].substr(sentence.standsAbove);
  auto part = Builder::Parts().find(sentence.name);
  bool isPart = part != Builder::Parts().end();
  if (!isPart && !things.Has(sentence.name))
    Fail(where, "there is no part or thing called '" + sentence.name + "'");
  // The try stands inside the loop's body, so a bad word is reported with the sentence's place and
  // name. A second size, offset or turn replaces the first, while numbers, colours and words pile
  // up in their order.
  for (size_t i = 1; i < words.size(); ++i) try {
      auto& word = words[i];
      if (IsSize(word))
        sentence.size = ReadPair(word, 'x');
      else if (IsNumber(word))
        sentence.numbers.push_back(ReadLevels(word));
      else if (word[0] == '@')
        sentence.offset = ReadPair(word.substr(1), ',');
      else if (word.starts_with("<>"))
        sentence.aside = ReadPair(word.substr(2), ',');
      else if (word[0] == '~')
        sentence.turn = ReadLevels(word.substr(1));
      else if (colours.Has(WithoutTone(word)) || word == "wall" || word == "roof" || word == "trim")
        sentence.colours.push_back(word);
      else if (Takes(isPart ? part->second.words : "flip", word))
        sentence.words.push_back(word);
      else
        throw std::invalid_argument("it doesn't understand '" + word + "'");
    } catch (const std::logic_error& error) {
      Fail(where, sentence.name + ": " + error.what());
    }
  if (isPart && part->second.needsSize && !sentence.size)
    Fail(where, "'" + sentence.name + "' needs a size like 50x30");
  return sentence;
}

// What is known lists kinds, such as "pattern" or "thing", and plain words. A word is first
// replaced by its kind, if it has one, and then looked up whole in that list.
bool Language::Takes(const std::string& known, const std::string& word) const {
  std::string kind = Body::HasPattern(word) ? "pattern"
                     : Body::HasShape(word) ? "shape"
                     : things.Has(word)     ? "thing"
                                            : word;
  return std::ranges::count(Words(known), kind) > 0;
}
