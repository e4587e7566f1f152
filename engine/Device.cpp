/*
 * Keeps two preference stores and an identifier under one data folder, and asks the system for the
 * rest. SetDataFolder comes first, since the stores and the identifier are opened under its folder
 * and then kept. Vibrate, Quit and OpenAddress hand the request to functions set from outside;
 * only OpenAddress has a way of its own without one.
 */
#include "engine/Device.h"

#include <spawn.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <utility>

#include "base/Cipher.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/TwinFile.h"

extern char** environ;

void Device::SetDataFolder(const std::string& to) {
  folder = to;
  Files::MakeFolder(folder);
  // Nothing is saved here, so SavePreferences has to run before the folder is changed.
  plain.reset();
  hidden.reset();
  identifier.clear();
  Plain();
  Protected();
  Identifier();
}

Preferences& Device::Plain() {
  if (!plain) plain = std::make_unique<Preferences>(folder + "/preferences.json");
  return *plain;
}

Preferences& Device::Protected() {
  if (!hidden)
    hidden =
        std::make_unique<Preferences>(folder + "/preferences.sealed", Preferences::KeyIn(folder + "/key"));
  return *hidden;
}

void Device::SavePreferences() {
  // Both saves are tried even if the first fails, and a store that was never opened counts as
  // saved. Results of true, false, false, true, false call onNotSaved twice, at each turn from
  // true to false.
  bool isPlainSaved = !plain || plain->Save(), isHiddenSaved = !hidden || hidden->Save();
  bool wasSaved = std::exchange(isSaved, isPlainSaved && isHiddenSaved);
  if (wasSaved && !isSaved && onNotSaved) onNotSaved();
}

const std::string& Device::Identifier() {
  if (!identifier.empty()) return identifier;
  constexpr size_t kLength = 32;
  auto isWhole = [](const std::string& text) {
    return text.size() == kLength && text.find_first_not_of("0123456789abcdef") == text.npos;
  };
  std::string file = folder + "/device";
  if (auto stored = TwinFile::Read(file, isWhole)) return identifier = *stored;
  identifier = RandomId(kLength);
  TwinFile::Write(file, identifier);
  return identifier;
}

std::string Device::Model() const {
  utsname name{};
  uname(&name);
  return std::string("Desktop ") + name.machine;
}

std::string Device::System() const {
  utsname name{};
  uname(&name);
  return std::string(name.sysname) + " " + name.release;
}

int Device::MemoryMegabytes() const {
  // Kilobytes per page come first, which keeps the product small: 2097152 pages of 4096 bytes give
  // 2097152 * 4 / 1024 = 8192.
  return int(sysconf(_SC_PHYS_PAGES) * (sysconf(_SC_PAGE_SIZE) / 1024) / 1024);
}

bool Device::OpenAddress(const std::string& address) const {
  bool known =
      address.starts_with("https://") || address.starts_with("http://") || address.starts_with("mailto:");
  if (!known) {
    Log::Warning("an address of an unknown kind isn't opened");
    return false;
  }
  if (opens) {
    opens(address);
    return true;
  }
  const char* arguments[] = {"xdg-open", address.c_str(), nullptr};
  pid_t child = 0;
  return posix_spawnp(&child, "xdg-open", nullptr, nullptr, const_cast<char**>(arguments), environ) == 0;
}

void Device::Vibrate() {
  if (vibrates) vibrates();
}

void Device::Quit() {
  if (quits) quits();
}
