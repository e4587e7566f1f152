#include <gtest/gtest.h>

#include <cmath>
#include <cstring>

#include "app/EGameSfx.h"
#include "base/Files.h"
#include "tests/TestFolder.h"
#include "tools/synth/Studio.h"

namespace {

// A clip as it was built; without samples when there is none.
Stereo Built(const std::string& name, int clip = 0) {
  Stereo sound;
  std::string path = SOUNDS "/" + name + "-" + std::to_string(clip) + ".wav";
  std::string bytes = Files::Read(path).value_or("");
  for (size_t at = 44; at + 4 <= bytes.size(); at += 4) {
    int16_t pair[2];
    std::memcpy(pair, &bytes[at], 4);
    sound.left.push_back(pair[0] / 32768.f);
    sound.right.push_back(pair[1] / 32768.f);
  }
  return sound;
}

template <class E>
std::vector<std::string> NamesOf() {
  std::vector<std::string> names;
  for (E id : AllOf<E>()) names.push_back(NameOf(id));
  return names;
}

float Peak(const std::vector<float>& wave) {
  float peak = 0;
  for (float value : wave) peak = std::max(peak, std::abs(value));
  return peak;
}

// The pitch by the first lag at which the wave is again like itself.
double PitchOf(const std::vector<float>& wave) {
  auto likeness = [&](int lag) {
    double sum = 0;
    for (int i = 4000; i < 8000; i++) sum += wave[i] * wave[i + lag];
    return sum;
  };
  double whole = likeness(0);
  int lag = kRate / 1500;
  while (lag < kRate / 100 && (likeness(lag) < 0.6 * whole || likeness(lag + 1) > likeness(lag))) lag++;
  return double(kRate) / lag;
}

}  // namespace

TEST(Sounds, EveryEffectIsHeardAsLoudAsTheOthersAndNoneIsCut) {
  for (const std::string& name : NamesOf<EGameSfx>()) {
    Stereo sound = Built(name);
    EXPECT_FALSE(sound.left.empty()) << name << " has no sound";
    for (int clip = 0; !sound.left.empty(); sound = Built(name, ++clip)) {
      EXPECT_LT(std::max(Peak(sound.left), Peak(sound.right)), 0.9) << name << clip;
      double loudness = Loudness(sound, false);
      EXPECT_GT(loudness, -22) << name << clip;
      EXPECT_LT(loudness, -14) << name << clip;
    }
  }
}

TEST(Sounds, MusicStaysBehindTheEffectsAndJoinsItsBeginning) {
  for (const std::string& name : NamesOf<EGameMusic>()) {
    Stereo sound = Built(name);
    double seconds = double(sound.left.size()) / kRate;
    EXPECT_GE(seconds, 30) << name;
    EXPECT_LE(seconds, 60) << name;
    EXPECT_NEAR(Loudness(sound, true), -22.5, 1) << name;
    for (auto* wave : {&sound.left, &sound.right}) {
      ASSERT_FALSE(wave->empty()) << name;
      // The step over the seam, and the change of direction there, are like those beside it.
      size_t end = wave->size() - 1;
      float before = (*wave)[end] - (*wave)[end - 1], over = wave->front() - (*wave)[end];
      EXPECT_LT(std::abs(over - before), 0.01) << name;
    }
  }
}

TEST(Synthesiser, InstrumentsAreInTune) {
  for (const char* instrument : {"pluck", "marimba", "kalimba", "flute", "brass", "reed", "bass"}) {
    for (double hertz : {261.63, 440.0, 783.99}) {
      Stereo sound;
      Play({.instrument = instrument, .length = 0.5, .from = hertz, .to = hertz}, sound);
      EXPECT_NEAR(PitchOf(sound.left) / hertz, 1, 0.012) << instrument << " at " << hertz;
    }
  }
}

TEST(Synthesiser, AMistakeInAScoreIsToldWithItsLine) {
  TestFolder folder;
  std::string path = folder + "/score.txt";
  for (const char* line : {"glass 0 H5 .1 1", "glass 0 C5 .1", "glass zero C5 .1 1", "chords Cxy"}) {
    Files::Write(path, std::string("[A]\n; a comment\n") + line + "\n");
    try {
      ReadScore(path);
      ADD_FAILURE() << line;
    } catch (const std::runtime_error& error) {
      EXPECT_NE(std::string(error.what()).find("score.txt:3: "), std::string::npos) << error.what();
    }
  }
}
