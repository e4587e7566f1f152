#include "tools/raster/Rasterise.h"

#include <spawn.h>
#include <sys/wait.h>

#include <cstdio>
#include <filesystem>
#include <map>

namespace fs = std::filesystem;
extern char** environ;

bool Rasterise(const std::vector<SvgFile>& files, size_t atOnce) {
  std::map<pid_t, std::string> running;
  bool fine = true;
  auto wait = [&] {
    int status = 0;
    pid_t done = ::wait(&status);
    if (status != 0) {
      std::fprintf(stderr, "%s can't be drawn\n", running[done].c_str());
      fine = false;
    }
    running.erase(done);
  };
  for (auto& [svg, png] : files) {
    std::error_code error;
    if (fs::exists(png) && fs::last_write_time(png, error) > fs::last_write_time(svg, error)) continue;
    if (running.size() >= atOnce) wait();
    const char* arguments[] = {"rsvg-convert", "-o", png.c_str(), svg.c_str(), nullptr};
    pid_t child = 0;
    if (posix_spawnp(&child, "rsvg-convert", nullptr, nullptr, const_cast<char**>(arguments), environ) != 0) {
      std::fprintf(stderr, "rsvg-convert is missing\n");
      return false;
    }
    running[child] = svg;
  }
  while (!running.empty()) wait();
  return fine;
}
