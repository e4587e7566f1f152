#pragma once

#include <vector>

#include "tools/synth/Score.h"

constexpr int kRate = 44100;

struct Stereo {
  std::vector<float> left, right;
};

// Adds one note to the sound, which grows as needed. Throws std::runtime_error for an unknown instrument.
void Play(const Note& note, Stereo& sound);
