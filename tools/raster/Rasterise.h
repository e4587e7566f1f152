#pragma once

#include <string>
#include <vector>

struct SvgFile {
  std::string svg, png;
};

// A picture has this behind its name until it is whole: left half drawn, it would pass for a new one.
inline constexpr const char* kUnfinished = ".part";

// Draws those whose picture is older than they are, several at a time. False, with a line on the console,
// when one can't be drawn.
bool Rasterise(const std::vector<SvgFile>& files, size_t atOnce);
