/*
 * Builds outlines stroke by stroke, from calls or from text like SVG's; every stroke passes
 * through Add, which remembers the last point so that H and V can become plain lines.
 */
#include "tools/world/Path.h"

#include <cctype>
#include <cstdlib>
#include <stdexcept>

Path& Path::Add(char kind, Points points) {
  // Has to come before the move below, which empties points. Z has none and leaves end as it is.
  if (!points.empty()) end = points.back();
  strokes.push_back({kind, std::move(points)});
  return *this;
}

Path& Path::Append(const Path& other) {
  for (auto& stroke : other.strokes) Add(stroke.kind, stroke.points);
  return *this;
}

Path Path::Line(const Points& points) {
  Path path;
  for (auto& point : points) path.Add(path.strokes.empty() ? 'M' : 'L', {point});
  return path;
}

Path Path::From(std::string_view text) {
  Path path;
  std::string all(text);
  const char* at = all.c_str();
  auto skip = [&] {
    while (std::isspace(static_cast<unsigned char>(*at))) ++at;
    return *at;
  };
  auto number = [&] {
    char* behind = nullptr;
    double value = std::strtod(at, &behind);
    if (behind == at) throw std::invalid_argument("a path needs a number at '" + std::string(at) + "'");
    at = behind;
    return value;
  };
  char kind = 0;
  while (skip()) {
    // A number without a letter repeats the last kind: "L 1 2 3 4" makes two lines.
    if (std::isalpha(static_cast<unsigned char>(*at))) kind = *at++;
    size_t points = kind == 'M' || kind == 'L' ? 1 : kind == 'Q' ? 2 : kind == 'C' ? 3 : 0;
    if (kind == 'Z') {
      path.Z();
      // Z reads no number, so if it stayed the kind, a number behind it would keep the loop
      // running forever; with 0 it throws.
      kind = 0;
    } else if (kind == 'H') {
      path.H(number());
    } else if (kind == 'V') {
      path.V(number());
    } else if (points > 0) {
      Points read(points);
      for (auto& point : read) {
        point.x = number();
        point.y = number();
      }
      path.Add(kind, std::move(read));
    } else {
      throw std::invalid_argument("a path doesn't know '" + std::string(at) + "'");
    }
  }
  return path;
}
