#pragma once

#include <string>
#include <vector>

struct SvgFile {
  std::string svg, png;
};

// Draws those whose picture is older than they are, several at a time. False, with a line on the console,
// when one can't be drawn.
bool Rasterise(const std::vector<SvgFile>& files, size_t atOnce);
