#pragma once

#include <string>
#include <vector>

// What is to be played: the notes of one sound, already spread over time.
struct Note {
  std::string instrument;
  double start = 0, length = 0;  // seconds
  double from = 440, to = 440;   // Hz: a slide when they differ
  double strength = 1;
  double pan = 0;  // -1 left, 1 right
};

struct Piece {
  std::string name;
  int clip = 0;  // counts the sounds of one name
  std::vector<Note> notes;
  double loop = 0;     // seconds after which it joins its own beginning; 0 for a sound that ends
  double quieter = 0;  // decibels below others of its kind
  bool isMusic = false;
};

// Reads the scores of assets/sounds; its README tells how they are written. Throws std::runtime_error with
// the line of a mistake.
std::vector<Piece> ReadScore(const std::string& path);
