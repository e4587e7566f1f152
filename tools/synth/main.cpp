#include <fmt/format.h>

#include <filesystem>

#include "tools/synth/Studio.h"

// varnel-synth SCORE FOLDER: plays each piece of a score into a WAV file.
int main(int count, char** arguments) {
  if (count != 3) {
    fmt::print(stderr, "varnel-synth SCORE FOLDER\n");
    return 2;
  }
  try {
    std::filesystem::create_directories(arguments[2]);
    for (const Piece& piece : ReadScore(arguments[1])) {
      auto path = [&](int clip) { return fmt::format("{}/{}-{}.wav", arguments[2], piece.name, clip); };
      WriteWav(Record(piece), path(piece.clip));
      std::filesystem::remove(path(piece.clip + 1));  // of an older score that had more
    }
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
