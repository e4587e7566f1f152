/*
 * Turns a note into samples and adds them to a stereo sound. Play gets a function from WaveOf,
 * chosen by the instrument's name, and asks it for one sample after the other; strings have a
 * builder of their own, while struck, held and blown instruments take their settings from tables.
 * These functions carry phases, noise and filters from call to call, so they must be called once
 * for each sample, in order from time 0. They also refer to the note, which has to outlive them.
 */
#include "tools/synth/Instruments.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <map>
#include <numbers>
#include <random>
#include <stdexcept>
#include <utility>

namespace {

constexpr double kTurn = 2 * std::numbers::pi;

// A sine by its phase in turns, which are never negative.
float Sine(double turns) {
  constexpr int kSteps = 4096;
  static const auto table = [] {
    // One value more than there are steps, so that step + 1 exists for the last one too.
    std::array<float, kSteps + 1> values;
    for (int i = 0; i <= kSteps; i++) values[i] = std::sin(kTurn * i / kSteps);
    return values;
  }();
  // Whole turns are dropped: 2.25 turns become step 1024 of 4096, where the sine is 1. A negative
  // phase would lead to a place before the table.
  double place = (turns - int64_t(turns)) * kSteps;
  int step = int(place);
  return table[step] + float(place - step) * (table[step + 1] - table[step]);
}

class Noise {
 public:
  // The seed comes from the note itself, so a note sounds the same each time it is played: at
  // start 0 and 440 Hz it is 441.
  explicit Noise(const Note& note) : chance(unsigned(note.start * 9973 + note.from) + 1) {}
  float Next() { return 2.f * chance() / chance.max() - 1; }

 private:
  std::minstd_rand chance;
};

// Lets through what lies around one pitch.
class Band {
 public:
  float Pass(float in, double hertz, double sharpness) {
    // The tangent grows without end towards half of kRate, so the pitch is held below that.
    double g = std::tan(std::numbers::pi * std::min(hertz, 0.45 * kRate) / kRate), k = 1 / sharpness;
    double high = (in - (g + k) * first - second) / (1 + g * (g + k));
    double band = g * high + first;
    first = band + g * high;
    double low = g * band + second;
    second = low + g * band;
    // Multiplying by k keeps the level at the middle pitch the same however sharp the band is.
    return band * k;
  }

 private:
  double first = 0, second = 0;
};

// The pitch at a moment of a note; slides are even to the ear.
double PitchAt(const Note& note, double time) {
  if (note.from == note.to) return note.from;
  // A slide from 200 to 800 Hz is at 400 halfway, not at 500. After the note's length it stays at
  // the last pitch.
  return note.from * std::pow(note.to / note.from, std::min(time / note.length, 1.0));
}

// Rings on by itself until its note ends, then is damped.
double Damp(const Note& note, double time) {
  constexpr double kDamping = 0.07;
  // Starts from 1 at the note's end, so there is no jump, and is down to about 37 percent 0.07
  // seconds later.
  return time < note.length ? 1 : std::exp((note.length - time) / kDamping);
}

using Wave = std::function<float(double time)>;

// What is struck: each partial with its own pitch, level and time to fade.
struct Struck {
  struct Partial {
    // The ratio multiplies the note's pitch, and fade is the seconds in which the partial sinks to
    // about 37 percent, before Strike adapts it to the pitch.
    double ratio, level, fade;
  };
  std::vector<Partial> partials;
  double knock = 0;       // the noise of the mallet
  double knockHertz = 0;  // its colour
};

// WaveOf searches this table before the other two, so a name used here hides the same name there.
const std::map<std::string, Struck> kStruck = {
    {"marimba", {{{1, 1, 0.34}, {3.93, 0.22, 0.09}, {9.4, 0.06, 0.03}}, 0.25, 900}},
    {"kalimba", {{{1, 1, 0.5}, {2.01, 0.12, 0.3}, {5.6, 0.1, 0.06}}, 0.15, 1500}},
    {"glass", {{{1, 1, 0.55}, {2.76, 0.28, 0.22}, {5.4, 0.1, 0.08}}, 0.05, 4000}},
    {"bell",
     {{{0.5, 0.25, 1.1},
       {1, 1, 0.9},
       {1.19, 0.12, 0.6},
       {2, 0.45, 0.55},
       {2.74, 0.14, 0.35},
       {3.8, 0.08, 0.2}},
      0.04,
      3000}},
    {"coin", {{{1, 1, 0.16}, {1.48, 0.6, 0.2}, {2.37, 0.35, 0.12}, {3.61, 0.15, 0.05}}, 0.2, 5000}},
    {"wood", {{{1, 1, 0.035}, {2.27, 0.45, 0.02}, {3.9, 0.15, 0.01}}, 0.5, 1800}},
    {"dice", {{{1, 1, 0.016}, {1.7, 0.7, 0.012}, {2.9, 0.4, 0.007}}, 1, 1900}},
    {"drum", {{{1, 0.75, 0.11}, {1.59, 0.5, 0.08}, {2.3, 0.3, 0.05}, {3.6, 0.1, 0.03}}, 0.5, 700}},
    {"bongo", {{{1, 1, 0.09}, {1.61, 0.4, 0.05}, {2.9, 0.15, 0.02}}, 0.6, 1300}},
    {"anvil", {{{1, 1, 0.12}, {1.34, 0.6, 0.16}, {2.1, 0.5, 0.09}, {3.3, 0.25, 0.05}}, 0.6, 2600}},
    {"drop", {{{1, 1, 0.07}, {2, 0.12, 0.03}}, 0, 1000}},
};

// The fades are stretched by the pitch, with 440 Hz as the middle: a marimba's first partial fades
// in 0.34 seconds there and in about 0.21 at 1760 Hz, where the clamp at 0.3 already holds.
Wave Strike(const Struck& struck, const Note& note) {
  // Small bars fade sooner than large ones.
  double size = std::pow(std::clamp(440 / note.from, 0.3, 3.0), 0.4);
  return [&struck, &note, size, turns = 0.0, noise = Noise(note),
          band = Band()](double time) mutable -> float {
    // The phase is added up sample by sample; pitch times time would give wrong pitches during a
    // slide.
    turns += PitchAt(note, time) / kRate;
    float sum = 0;
    for (auto [ratio, level, fade] : struck.partials) {
      // After nine fades a partial is down to about a ten-thousandth, so leaving it out saves work
      // without being heard.
      if (note.from * ratio > 15000 || time > 9 * fade * size) continue;
      sum += level * std::exp(-time / (fade * size)) * Sine(turns * ratio);
    }
    constexpr double kKnock = 0.006;
    if (struck.knock > 0 && time < 8 * kKnock) {
      sum += struck.knock * std::exp(-time / kKnock) * band.Pass(noise.Next(), struck.knockHertz, 0.8) * 3;
    }
    // The last factor lets the sound rise within 1.5 milliseconds, as a sudden start would click.
    return sum * Damp(note, time) * std::min(time / 0.0015, 1.0);
  };
}

// What is blown, bowed or sung: overtones under an envelope.
struct Held {
  double attack, release;
  double softness;  // how fast overtones weaken
  int overtones;
  // Vibrato and detune are parts of the pitch: 0.01 moves it by one percent.
  double vibrato = 0, breath = 0;
  double detune = 0;             // a second voice beside the first
  double fade = 0;               // seconds; 0 holds its level
  double rough = 0;              // a growl
  std::vector<double> formants;  // the mouth
};

const std::map<std::string, Held> kHeld = {
    {"flute",
     {.attack = 0.035, .release = 0.07, .softness = 2.4, .overtones = 4, .vibrato = 0.004, .breath = 0.05}},
    {"whistle",
     {.attack = 0.02, .release = 0.05, .softness = 4, .overtones = 2, .vibrato = 0.006, .breath = 0.02}},
    {"brass",
     {.attack = 0.03, .release = 0.08, .softness = 1.25, .overtones = 9, .vibrato = 0.002, .detune = 0.003}},
    {"reed", {.attack = 0.03, .release = 0.06, .softness = 1.1, .overtones = 8, .detune = 0.005}},
    {"pad", {.attack = 0.25, .release = 0.4, .softness = 1.9, .overtones = 5, .detune = 0.004}},
    {"bass", {.attack = 0.006, .release = 0.06, .softness = 1.7, .overtones = 5, .fade = 0.5}},
    {"motor", {.attack = 0.05, .release = 0.1, .softness = 1, .overtones = 8, .detune = 0.01, .rough = 0.5}},
    {"ah",
     {.attack = 0.04,
      .release = 0.08,
      .softness = 0.9,
      .overtones = 30,
      .vibrato = 0.01,
      .breath = 0.03,
      .formants = {730, 1090, 2440}}},
    {"eh",
     {.attack = 0.04,
      .release = 0.06,
      .softness = 0.9,
      .overtones = 30,
      .vibrato = 0.008,
      .breath = 0.05,
      .rough = 0.25,
      .formants = {530, 1840, 2480}}},
    {"oh",
     {.attack = 0.05,
      .release = 0.12,
      .softness = 0.9,
      .overtones = 30,
      .vibrato = 0.012,
      .breath = 0.03,
      .rough = 0.25,
      .formants = {500, 880, 2540}}},
    {"oink",
     {.attack = 0.015,
      .release = 0.05,
      .softness = 0.8,
      .overtones = 14,
      .vibrato = 0.02,
      .breath = 0.08,
      .rough = 0.35,
      .formants = {700, 1700, 2800}}},
};

// How loud the overtones are at a pitch, together 1. A tone opens as it begins, then mellows.
std::vector<float> Levels(const Held& held, double hertz, double time) {
  double softness = held.softness;
  // For a flute the softness starts at 3.6, sinks to about 2.5 after 0.15 seconds, which brightens
  // the tone, and climbs to 2.9 by the end of the first second. Voices with formants keep theirs.
  if (held.formants.empty()) softness += 1.2 * std::exp(-time / 0.04) + 0.5 * std::min(time, 1.0);
  std::vector<float> levels;
  float sum = 0;
  // Overtones from 9000 Hz on are left out: a reed at 2000 Hz has four of its eight. A pitch that
  // high itself has no levels and is silent.
  for (int i = 1; i <= held.overtones && hertz * i < 9000; i++) {
    double level = std::pow(i, -softness);
    if (!held.formants.empty()) {
      // The small base keeps overtones between the formants from vanishing. A formant adds 1 at
      // its own pitch and half of that 110 Hz away.
      double mouth = 0.03;
      for (double formant : held.formants) mouth += 1 / (1 + std::pow((hertz * i - formant) / 110, 2));
      level *= mouth;
    }
    levels.push_back(level);
    sum += level;
  }
  // Without this a tone would change its loudness with the number of overtones that fit below the
  // limit.
  for (float& level : levels) level /= sum;
  return levels;
}

// All overtones at once: each sine follows from the two before it.
float Overtones(const std::vector<float>& levels, double turns) {
  // The sine of the next multiple is twice the cosine times this one, less the one before. A
  // quarter turn more makes the cosine out of Sine, and the sine of 0 is the first value before.
  // So two lookups do for any number of overtones.
  float before = 0, sine = Sine(turns), twice = 2 * Sine(turns + 0.25), sum = 0;
  for (float level : levels) {
    sum += level * sine;
    before = std::exchange(sine, twice * sine - before);
  }
  return sum;
}

Wave Hold(const Held& held, const Note& note) {
  return [&, turns = 0.0, beside = 0.0, levels = std::vector<float>(), count = 0, noise = Noise(note),
          band = Band()](double time) mutable -> float {
    constexpr int kRefresh = 256;  // samples
    // By now the release below has brought the level down to e^-9, so stopping here isn't heard.
    if (time > note.length + 3 * held.release) return 0;
    // The vibrato swings 5.3 times a second and grows to its full width during the first 0.3
    // seconds.
    double hertz = PitchAt(note, time) * (1 + held.vibrato * std::min(time / 0.3, 1.0) * Sine(time * 5.3));
    // Levels is costly, so its result serves for 256 samples. The count starts at 0, which fills
    // the list before its first use.
    if (count++ % kRefresh == 0) levels = Levels(held, hertz, time);
    turns += hertz / kRate;
    beside += hertz * (1 + held.detune) / kRate;
    float sum = Overtones(levels, turns);
    // Two voices so close beat against each other: at 440 Hz a detune of 0.005 gives 2.2 beats a
    // second.
    if (held.detune > 0) sum += Overtones(levels, beside);
    if (held.breath > 0) sum += held.breath * 4 * band.Pass(noise.Next(), hertz * 2, 1.5);
    // The level swings 31 times a second between 1 - rough and 1, for a motor between 0.5 and 1.
    if (held.rough > 0) sum *= 1 - held.rough * (0.5 + 0.5 * Sine(time * 31));
    double level = time < held.attack ? time / held.attack : 1;
    if (held.fade > 0) level *= std::exp(-time / held.fade);
    // With a third of the release as its measure, the level is at about 5 percent once the release
    // is over.
    if (time > note.length) level *= std::exp((note.length - time) / (held.release / 3));
    return sum * level;
  };
}

// Air and dust: noise around a pitch.
struct Blown {
  double sharpness;
  double rise;  // the part of the length in which it swells
  double fade;  // how often it falls to a third in the rest
};

const std::map<std::string, Blown> kBlown = {
    {"wind", {1.1, 0.45, 0}},    // swells and sinks
    {"shaker", {1.0, 0.25, 4}},  // a short soft hiss
    {"clap", {1.4, 0.01, 5}},   {"blast", {0.6, 0.005, 4.5}}, {"sea", {0.7, 0.5, 0}},
};

Wave Blow(const Blown& blown, const Note& note) {
  return [&, noise = Noise(note), band = Band()](double time) mutable -> float {
    if (time >= note.length) return 0;
    double part = time / note.length, level;
    // The level swells to 1 at the end of the rise, then falls by one of two curves: wind of 2
    // seconds is loudest at 0.9.
    if (part < blown.rise) {
      level = std::pow(std::sin(part / blown.rise * kTurn / 4), 2);
    } else if (blown.fade > 0) {
      // The exponential alone wouldn't reach 0, so the last eighth of the note is also drawn down
      // evenly to it.
      level = std::exp(-blown.fade * (part - blown.rise) / (1 - blown.rise)) * std::min(1.0, (1 - part) * 8);
    } else {
      level = std::pow(std::cos((part - blown.rise) / (1 - blown.rise) * kTurn / 4), 2);
    }
    return 3 * level * band.Pass(noise.Next(), PitchAt(note, time), blown.sharpness);
  };
}

// A string: a burst of noise that goes round and loses its edge.
Wave Pluck(const Note& note) {
  // The string must hold one period, less the half sample by which averaging two neighbours delays
  // each round. If a period is 100.2 samples, around is 99.7, the string has 100 places and part
  // is 0.7.
  double around = kRate / note.from - 0.5;
  std::vector<float> string(int(around) + 1);
  Noise noise(note);
  float soft = 0, softer = 0, mean = 0;  // a thumb, no plectrum
  for (float& value : string) {
    soft += 0.4f * (noise.Next() - soft);
    softer += 0.4f * (soft - softer);
    mean += value = softer;
  }
  // A constant offset would pass the averaging unchanged and linger in the string, so the mean is
  // taken out.
  mean /= string.size();
  for (float& value : string) value = 3 * (value - mean);
  // A note goes round as many times a second as its pitch, so this loss per round makes it fade to
  // about 37 percent in 0.9 seconds at any pitch.
  float part = around - std::floor(around), keep = std::exp(-1 / (note.from * 0.9));
  return [&note, string, part, keep, place = size_t(0), before = 0.f](double time) mutable {
    size_t next = (place + 1) % string.size();
    // Mixing the oldest sample with the next gives a delay between whole samples; without it high
    // strings would be out of tune.
    float out = string[place] * part + string[next] * (1 - part);
    // The average of two samples weakens high overtones more than low ones, so the tone grows
    // duller as it rings.
    float round = keep * 0.5f * (out + before);
    before = out;
    string[place] = round;
    place = next;
    return float(out * Damp(note, time) * std::min(time / 0.003, 1.0));
  };
}

Wave WaveOf(const Note& note) {
  if (note.instrument == "pluck") return Pluck(note);
  if (auto it = kStruck.find(note.instrument); it != kStruck.end()) return Strike(it->second, note);
  if (auto it = kHeld.find(note.instrument); it != kHeld.end()) return Hold(it->second, note);
  if (auto it = kBlown.find(note.instrument); it != kBlown.end()) return Blow(it->second, note);
  throw std::runtime_error("there is no instrument \"" + note.instrument + "\"");
}

}  // namespace

void Play(const Note& note, Stereo& sound) {
  // With the damping of 0.07 seconds in Damp, less than a thousandth of the level is left after
  // this tail.
  constexpr double kTail = 0.5;  // after its end a note is damped within this time
  // An unknown instrument throws here, before the sound is changed.
  Wave wave = WaveOf(note);
  size_t begin = note.start * kRate, length = (note.length + kTail) * kRate;
  // The sound only grows and notes are added to what is there, so they may overlap and come in any
  // order.
  if (sound.left.size() < begin + length) {
    sound.left.resize(begin + length);
    sound.right.resize(begin + length);
  }
  // At pan -1 all goes to the left, at 1 all to the right, and at 0 both sides get about 0.71. The
  // squares always add up to the same, so a note keeps its power wherever it stands.
  float left = note.strength * std::cos((note.pan + 1) * kTurn / 8);
  float right = note.strength * std::sin((note.pan + 1) * kTurn / 8);
  for (size_t i = 0; i < length; i++) {
    float value = wave(double(i) / kRate);
    sound.left[begin + i] += left * value;
    sound.right[begin + i] += right * value;
  }
}
