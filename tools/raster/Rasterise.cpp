/*
 * Draws SVG files with rsvg-convert in child processes, at most atOnce together, and gives a
 * picture its final name once it is whole. Running children are kept by their process id, so wait
 * knows which file is done whichever ends first.
 */
#include "tools/raster/Rasterise.h"

#include <spawn.h>
#include <sys/wait.h>

#include <cstdio>
#include <filesystem>
#include <map>

namespace fs = std::filesystem;
extern char** environ;

bool Rasterise(const std::vector<SvgFile>& files, size_t atOnce) {
  std::map<pid_t, SvgFile> running;
  bool fine = true;
  auto beside = [](const SvgFile& file) { return file.png + kUnfinished; };
  auto wait = [&] {
    int status = 0;
    std::error_code error;
    SvgFile done = running.extract(::wait(&status)).mapped();
    // Only a child that ended with 0 has its picture moved into place, so a failure leaves the old
    // one there.
    if (status == 0) fs::rename(beside(done), done.png, error);
    if (status == 0 && !error) return;
    std::fprintf(stderr, "%s can't be drawn\n", done.svg.c_str());
    fine = false;
  };
  for (auto& file : files) {
    auto& [svg, png] = file;
    std::error_code error;
    if (fs::exists(png) && fs::last_write_time(png, error) > fs::last_write_time(svg, error)) continue;
    // Makes room before the next child starts; atOnce must be at least 1, or there would be none
    // to wait for.
    if (running.size() >= atOnce) wait();
    std::string part = beside(file);
    // In place of an old one rsvg-convert would write another file first, which varnel-world may tidy away.
    fs::remove(part, error);
    const char* arguments[] = {"rsvg-convert", "-o", part.c_str(), svg.c_str(), nullptr};
    pid_t child = 0;
    if (posix_spawnp(&child, "rsvg-convert", nullptr, nullptr, const_cast<char**>(arguments), environ) != 0) {
      std::fprintf(stderr, "rsvg-convert is missing\n");
      return false;
    }
    running[child] = file;
  }
  while (!running.empty()) wait();
  return fine;
}
