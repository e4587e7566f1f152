#include "engine/Device.h"

#include <spawn.h>
#include <sys/utsname.h>
#include <unistd.h>

#include "base/Cipher.h"
#include "base/Files.h"
#include "base/Log.h"

extern char** environ;

void Device::SetDataFolder(const std::string& to) {
  folder = to;
  Files::MakeFolder(folder);
  plain.reset();
  hidden.reset();
  identifier.clear();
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
  if (plain) plain->Save();
  if (hidden) hidden->Save();
}

const std::string& Device::Identifier() {
  if (!identifier.empty()) return identifier;
  std::string file = folder + "/device";
  if (auto stored = Files::Read(file); stored && stored->size() == 32) return identifier = *stored;
  identifier = RandomId(32);
  Files::Write(file, identifier, true);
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
