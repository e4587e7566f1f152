/*
 * Turns the text of a score into pieces whose notes are already placed in seconds and hertz.
 * ReadScore cuts away comments, hands each line that is left to one Reader, and puts path and line
 * number before the message of whatever that throws. A [NAME] line opens a piece, and later lines
 * add to the piece opened last. They also use the tempo, bar length, swing and chords set so far,
 * so these belong above the lines that need them: tempo and bar before chords, chords before beat.
 * Notes sway by chance, from a seed set anew for each piece.
 */
#include "tools/synth/Score.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <iterator>
#include <map>
#include <random>
#include <sstream>
#include <stdexcept>

namespace {

// An empty text gives no parts, and a separator at the very end adds none, so "C4>" gives just
// "C4". Empty parts before that stay.
std::vector<std::string> Split(const std::string& text, char by) {
  std::vector<std::string> parts;
  std::istringstream stream(text);
  for (std::string part; std::getline(stream, part, by);) parts.push_back(part);
  return parts;
}

std::vector<std::string> Words(const std::string& text) {
  std::istringstream stream(text);
  return {std::istream_iterator<std::string>(stream), {}};
}

double Number(const std::string& text) {
  size_t used = 0;
  double value = 0;
  try {
    value = std::stod(text, &used);
  } catch (const std::exception&) {
  }
  // When stod throws, used is still 0. "12x" gets here without a throw, but used is 2 of 3.
  if (used == 0 || used != text.size()) throw std::runtime_error("\"" + text + "\" is no number");
  return value;
}

// "F#" as half tones above C; `place` moves behind it.
int Tone(const std::string& text, size_t& place) {
  static const std::map<char, int> tones = {{'C', 0}, {'D', 2}, {'E', 4}, {'F', 5},
                                            {'G', 7}, {'A', 9}, {'B', 11}};
  auto tone = place < text.size() ? tones.find(std::toupper(text[place])) : tones.end();
  if (tone == tones.end()) throw std::runtime_error("\"" + text + "\" is no note");
  int value = tone->second;
  // A b in first place is the tone, later ones are flats: "bb" is 11 - 1 = 10. "Cb" gives -1 and
  // "B#" 12, so callers can't count on 0 to 11.
  for (place++; place < text.size() && (text[place] == '#' || text[place] == 'b'); place++) {
    value += text[place] == '#' ? 1 : -1;
  }
  return value;
}

// "A4" as a MIDI number, 69.
int Key(const std::string& text) {
  size_t place = 0;
  int tone = Tone(text, place);
  // What is left must be the octave, so a bare "A" throws. "C4" gives 0 + 12 * (4 + 1) = 60.
  return tone + 12 * (int(Number(text.substr(place))) + 1);
}

double Hertz(double key) {
  return 440 * std::pow(2, (key - 69) / 12);
}

// "C4", or "C4>G4" for a slide.
void SetPitch(Note& note, const std::string& text) {
  auto ends = Split(text, '>');
  note.from = Hertz(Key(ends.front()));
  note.to = Hertz(Key(ends.back()));
}

struct Chord {
  int root = 0, bass = 0;  // half tones above C
  std::vector<int> tones;  // above the root
};

Chord ReadChord(const std::string& text) {
  // KeysOf reads the third tone of a chord, so each kind needs at least three.
  static const std::map<std::string, std::vector<int>> kinds = {
      {"", {0, 4, 7}},        {"m", {0, 3, 7}},        {"7", {0, 4, 7, 10}}, {"m7", {0, 3, 7, 10}},
      {"sus", {0, 5, 7}},     {"maj7", {0, 4, 7, 11}}, {"6", {0, 4, 7, 9}},  {"dim", {0, 3, 6}},
      {"add9", {0, 2, 4, 7}}, {"m6", {0, 3, 7, 9}}};
  auto parts = Split(text, '/');
  size_t place = 0;
  Chord chord;
  chord.bass = chord.root = Tone(parts[0], place);
  auto kind = kinds.find(parts[0].substr(place));
  if (kind == kinds.end()) throw std::runtime_error("\"" + text + "\" is no chord");
  chord.tones = kind->second;
  place = 0;
  if (parts.size() > 1) chord.bass = Tone(parts[1], place);
  return chord;
}

// The lowest key from `low` on with this tone.
int KeyFrom(int low, int tone) {
  // The remainder of a negative number is negative in C++, hence the second one: from 45 to tone
  // 0, -45 % 12 is -9, plus 12 is 3, and the key is 48.
  return low + ((tone - low) % 12 + 12) % 12;
}

class Reader {
 public:
  void Read(const std::string& line) {
    if (line[0] == '[') return Begin(line);
    auto words = Words(line);
    if (pieces.empty()) throw std::runtime_error("a sound begins with its [NAME]");
    Piece& piece = pieces.back();
    if (words[0] == "loop") {
      piece.loop = Number(words.at(1));
    } else if (words[0] == "quieter") {
      piece.quieter = Number(words.at(1));
    } else if (words[0] == "tempo") {
      piece.isMusic = true;
      // Half a beat in seconds: a tempo of 120 gives 0.25. Begin doesn't reset it, so a piece
      // without a tempo goes on with the last one.
      step = 30 / Number(words.at(1));
    } else if (words[0] == "bar") {
      steps = Number(words.at(1));
    } else if (words[0] == "swing") {
      swing = Number(words.at(1));
    } else if (words[0] == "chords") {
      for (size_t i = 1; i < words.size(); i++) chords.push_back(ReadChord(words[i]));
      // Counts all chords of the piece so far, with the step as it is now: 4 chords of 8 steps at
      // 0.25 s make 8 s. A tempo or bar line further down doesn't change it.
      piece.loop = chords.size() * steps * step;
    } else if (words[0] == "beat") {
      ReadBeat(words);
    } else if (words[0] == "tune") {
      ReadTune(words, line);
    } else {
      ReadNotes(words);
    }
  }

  std::vector<Piece> pieces;

 private:
  void Begin(const std::string& line) {
    std::string name = line.substr(1, line.find(']') - 1);
    pieces.push_back({.name = name, .clip = count[name]++});
    chords.clear();
    steps = 8;
    swing = 0;
    // The count has gone up by now, so a second piece of the same name gets another seed.
    chance.seed(std::hash<std::string>()(name) % 1000 + count[name]);
  }

  // From -1 to 1.
  double Chance() { return 2.0 * chance() / chance.max() - 1; }

  // marimba START PITCHES LENGTH STRENGTH [GAP [COUNT]]
  void ReadNotes(const std::vector<std::string>& words) {
    Note note{.instrument = words[0], .start = Number(words.at(1)), .length = Number(words.at(3))};
    note.strength = Number(words.at(4));
    auto pitches = Split(words[2], ',');
    std::string gap = words.size() > 5 ? words[5] : "0";
    bool loose = gap.back() == '~';
    if (loose) gap.pop_back();
    auto gaps = Split(gap, '>');
    double first = Number(gaps.front()), last = Number(gaps.back());
    int times = words.size() > 6 ? Number(words[6]) : pitches.size();
    for (int i = 0; i < times; i++) {
      SetPitch(note, pitches[i % pitches.size()]);
      // The sway goes into a copy, so that it doesn't add up in the start of later notes.
      Note played = note;
      // The gap moves towards its last value but doesn't reach it: 0.1>0.3 with 4 notes gives 0.1,
      // 0.15, 0.2 and 0.25.
      double between = first + (last - first) * i / times;
      if (loose) {
        played.start += 0.4 * between * Chance();
        played.strength *= 0.75 + 0.25 * Chance();
        played.pan = 0.4 * Chance();
      }
      played.start = std::max(played.start, 0.0);
      pieces.back().notes.push_back(played);
      note.start += between;
    }
  }

  // Odd steps come late by a share of a step: with 8 steps of 0.25 s and a swing of 0.2, step 3 of
  // bar 1 is at 11.2 * 0.25 = 2.8 s.
  double TimeOf(int bar, int at) const { return (bar * steps + at + (at % 2 ? swing : 0)) * step; }

  // Nobody plays like a clock.
  void Add(Note note) {
    note.strength *= 1 + 0.08 * Chance();
    note.start += 0.003 * (1 + Chance());
    pieces.back().notes.push_back(note);
  }

  // beat INSTRUMENT STRENGTH PAN LOWEST PATTERN ...: a pattern for each bar, again and again.
  void ReadBeat(const std::vector<std::string>& words) {
    int low = Key(words.at(4));
    for (size_t bar = 0; bar < chords.size(); bar++) {
      const std::string& pattern = words.at(5 + bar % (words.size() - 5));
      if (int(pattern.size()) != steps) throw std::runtime_error("\"" + pattern + "\" doesn't fill its bar");
      for (int at = 0; at < steps; at++) {
        if (pattern[at] == '.' || pattern[at] == '-') continue;
        int held = 1;
        while (at + held < steps && pattern[at + held] == '-') held++;
        Note note{.instrument = words[1], .start = TimeOf(bar, at), .length = held * step};
        note.strength = Number(words[2]);
        note.pan = Number(words[3]);
        for (int key : KeysOf(pattern[at], chords[bar], low)) {
          note.from = note.to = Hertz(key);
          Add(note);
          note.start += 0.012;  // a hand across the strings
        }
      }
    }
  }

  static std::vector<int> KeysOf(char sign, const Chord& chord, int low) {
    if (sign == 'x') return {low};
    if (sign == 'r') return {KeyFrom(low, chord.bass)};
    if (sign == 'f') return {KeyFrom(low, chord.root + chord.tones[2])};
    std::vector<int> keys;
    for (int tone : chord.tones) keys.push_back(KeyFrom(low, chord.root + tone));
    std::sort(keys.begin(), keys.end());
    if (sign == 'c') return keys;
    int number = sign - '1', size = keys.size();
    if (number < 0 || number > 8)
      throw std::runtime_error(std::string("\"") + sign + "\" is nothing to play");
    // Counts up the sorted keys and goes on an octave higher: a C chord from 60 has 60, 64 and 67,
    // so '5' is number 4 and gives keys[1] + 12 = 76.
    return {keys[number % size] + 12 * (number / size)};
  }

  // tune INSTRUMENT STRENGTH PAN FIRST-BAR | e5 - g5 . | ...
  void ReadTune(const std::vector<std::string>& words, const std::string& line) {
    auto bars = Split(line.substr(line.find('|') + 1), '|');
    int first = Number(words.at(4)) - 1;
    for (size_t bar = 0; bar < bars.size(); bar++) {
      auto signs = Words(bars[bar]);
      // An empty bar is a rest but still counts, so later bars keep their time.
      if (signs.empty()) continue;
      if (int(signs.size()) != steps) throw std::runtime_error("\"" + bars[bar] + "\" doesn't fill its bar");
      for (int at = 0; at < steps; at++) {
        if (signs[at] == "." || signs[at] == "-") continue;
        int held = 1;
        while (at + held < steps && signs[at + held] == "-") held++;
        Note note{.instrument = words[1], .start = TimeOf(first + bar, at), .length = held * step};
        note.strength = Number(words[2]);
        note.pan = Number(words[3]);
        SetPitch(note, signs[at]);
        Add(note);
      }
    }
  }

  std::map<std::string, int> count;
  std::vector<Chord> chords;
  double step = 0.3, swing = 0;
  int steps = 8;
  std::minstd_rand chance;
};

}  // namespace

std::vector<Piece> ReadScore(const std::string& path) {
  std::ifstream file(path);
  if (!file) throw std::runtime_error(path + " can't be read");
  Reader reader;
  int number = 0;
  for (std::string line; std::getline(file, line);) {
    number++;
    line = line.substr(0, line.find(';'));
    if (line.find_first_not_of(" \t") == std::string::npos) continue;
    try {
      reader.Read(line);
    } catch (const std::exception& error) {
      throw std::runtime_error(fmt::format("{}:{}: {}", path, number, error.what()));
    }
  }
  return reader.pieces;
}
