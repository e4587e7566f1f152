/*
 * Checks the built wave files against the scores they belong to, and the synthesiser by itself.
 * AllScores reads the pieces, Built finds the wave of a piece by its name and clip, and the
 * measurements look at loudness, beginning, peaks and both ends. The synthesiser's tests call Play
 * and ReadScore directly and need no built sounds.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <set>

#include "app/EGameSfx.h"
#include "base/Files.h"
#include "tests/TestFolder.h"
#include "tools/synth/Studio.h"

namespace {

// As it was built; without samples when there is none.
Stereo Built(const Piece& piece) {
  Stereo sound;
  std::string path = SOUNDS "/" + piece.name + "-" + std::to_string(piece.clip) + ".wav";
  std::string bytes = Files::Read(path).value_or("");
  // A WAV file's usual header takes 44 bytes; after it each four bytes are a left and a right
  // sample of 16 bits. An incomplete pair at the end is left out.
  for (size_t at = 44; at + 4 <= bytes.size(); at += 4) {
    int16_t pair[2];
    std::memcpy(pair, &bytes[at], 4);
    sound.left.push_back(pair[0] / 32768.f);
    sound.right.push_back(pair[1] / 32768.f);
  }
  return sound;
}

std::vector<Piece> AllScores() {
  std::vector<Piece> pieces;
  for (auto& file : std::filesystem::directory_iterator(ASSETS "/sounds")) {
    if (file.path().extension() != ".txt") continue;
    for (Piece& piece : ReadScore(file.path())) pieces.push_back(std::move(piece));
  }
  return pieces;
}

// The first moment at which anything is heard, in seconds.
double Beginning(const std::vector<float>& wave) {
  auto heard = std::find_if(wave.begin(), wave.end(), [](float value) { return std::abs(value) > 0.01; });
  // In a wave that stays below the threshold this is its whole length, so silence longer than 0.12
  // seconds fails as coming too late.
  return double(heard - wave.begin()) / kRate;
}

// The pitch by the first lag at which the wave is again like itself.
double PitchOf(const std::vector<float>& wave) {
  auto likeness = [&](int lag) {
    double sum = 0;
    // Compares 4000 samples with those a lag later, starting after the attack. The wave must
    // therefore hold at least 8000 samples and the longest lag.
    for (int i = 4000; i < 8000; i++) sum += wave[i] * wave[i + lag];
    return sum;
  };
  double whole = likeness(0);
  // Searches from 1500 Hz down to 100 Hz and stops at a peak that has 60 percent of the full
  // likeness. Starting at lag 0 would end the search at once, as a wave is most like itself there.
  int lag = kRate / 1500;
  while (lag < kRate / 100 && (likeness(lag) < 0.6 * whole || likeness(lag + 1) > likeness(lag))) lag++;
  return double(kRate) / lag;
}

}  // namespace

TEST(Sounds, AllAreThere) {
  std::set<std::string> names;
  for (const Piece& piece : AllScores()) names.insert(piece.name);
  for (auto effect : AllOf<EGameSfx>()) EXPECT_TRUE(names.contains(NameOf(effect))) << NameOf(effect);
  for (auto music : AllOf<EGameMusic>()) EXPECT_TRUE(names.contains(NameOf(music))) << NameOf(music);
}

// The game plays every sound as it is, so this is what players hear.
TEST(Sounds, EachIsAsLoudAsItsKindAndNoneIsCutOrClicks) {
  for (const Piece& piece : AllScores()) {
    SCOPED_TRACE(piece.name + "-" + std::to_string(piece.clip));
    Stereo sound = Built(piece);
    ASSERT_FALSE(sound.left.empty());
    bool lasts = piece.loop > 0;
    // What goes on and on stays behind what happens.
    double loudness = Loudness(sound, lasts);
    // Three kinds have three ranges: an effect that loops may lie at -25, while one that plays
    // once would be too quiet there.
    EXPECT_GT(loudness, piece.isMusic ? -25.5 : lasts ? -31 : -21);
    EXPECT_LT(loudness, piece.isMusic ? -23.5 : lasts ? -19 : -14);
    if (piece.isMusic) {
      EXPECT_GE(sound.left.size(), 30 * kRate) << "it would soon be known by heart";
    }
    for (auto* wave : {&sound.left, &sound.right}) {
      for (float value : *wave) ASSERT_LT(std::abs(value), 0.9);
      EXPECT_LT(Beginning(*wave), 0.12) << "it comes too late";
      float first = wave->front(), last = wave->back(), before = (*wave)[wave->size() - 2];
      // If a loop ends with 0.10 and 0.12, it should begin near 0.14; a sound that plays once must
      // start and end near 0, or the jump is heard as a click.
      if (lasts) {
        // The step over the seam goes on as the one before it.
        EXPECT_NEAR(first - last, last - before, 0.01);
      } else {
        EXPECT_NEAR(first, 0, 0.002);
        EXPECT_NEAR(last, 0, 0.002);
      }
    }
  }
}

TEST(Synthesiser, InstrumentsAreInTune) {
  for (const char* instrument : {"pluck", "marimba", "kalimba", "flute", "brass", "reed", "bass"}) {
    for (double hertz : {261.63, 440.0, 783.99}) {
      Stereo sound;
      Play({.instrument = instrument, .length = 0.5, .from = hertz, .to = hertz}, sound);
      // Lags are whole samples, so even a perfect tone is measured slightly off. The 1.2 percent
      // allowed are about a fifth of a semitone.
      EXPECT_NEAR(PitchOf(sound.left) / hertz, 1, 0.012) << instrument << " at " << hertz;
    }
  }
}

TEST(Synthesiser, AMistakeInAScoreIsToldWithItsLine) {
  TestFolder folder;
  std::string path = folder + "/score.txt";
  for (const char* line : {"glass 0 H5 .1 1", "glass 0 C5 .1", "glass zero C5 .1 1", "chords Cxy"}) {
    // The faulty line is the third of the file, which also shows that headings and comments count
    // as lines.
    Files::Write(path, std::string("[A]\n; a comment\n") + line + "\n");
    try {
      ReadScore(path);
      // Reached only when ReadScore took the faulty line without throwing.
      ADD_FAILURE() << line;
    } catch (const std::runtime_error& error) {
      EXPECT_NE(std::string(error.what()).find("score.txt:3: "), std::string::npos) << error.what();
    }
  }
}
