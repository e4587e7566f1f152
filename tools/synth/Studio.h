#pragma once

#include <string>

#include "tools/synth/Instruments.h"

// Plays a piece in a small room, evens it out and brings it to the loudness of its kind.
Stereo Record(const Piece& piece);

// Perceived loudness in decibels below full scale: the loudest moment of an effect, the mean of music.
double Loudness(const Stereo& sound, bool isMusic);

void WriteWav(const Stereo& sound, const std::string& path);
