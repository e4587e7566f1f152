#include "base/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <filesystem>

#include "base/Log.h"

namespace fs = std::filesystem;

std::string Files::OfThisUser() {
  if (const char* home = std::getenv("XDG_DATA_HOME"); home && *home) return std::string(home) + "/varnel";
  const char* home = std::getenv("HOME");
  return std::string(home ? home : ".") + "/.local/share/varnel";
}

// Desktops name the folder in the user's language, and note in a file what it is called.
std::string Files::PicturesOfThisUser() {
  const char* home = std::getenv("HOME");
  if (!home || !*home) return "";
  std::string folder = std::string(home) + "/Pictures";
  constexpr std::string_view kNote = "XDG_PICTURES_DIR=\"$HOME/";
  std::string notes = Read(std::string(home) + "/.config/user-dirs.dirs").value_or("");
  if (size_t at = notes.find(kNote); at != std::string::npos) {
    at += kNote.size();
    folder = std::string(home) + "/" + notes.substr(at, notes.find('"', at) - at);
  }
  return std::filesystem::is_directory(folder) ? folder : "";
}

std::optional<std::string> Files::Read(const std::string& path, bool* isUnreadable) {
  if (isUnreadable) *isUnreadable = false;
  int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0 && (errno == ENOENT || errno == ENOTDIR)) return std::nullopt;
  std::string bytes;
  char part[1 << 16];
  ssize_t count = file < 0 ? -1 : 1;
  while (count > 0 || (count < 0 && file >= 0 && errno == EINTR))
    if ((count = ::read(file, part, sizeof part)) > 0) bytes.append(part, size_t(count));
  int reason = errno;
  if (file >= 0) ::close(file);
  if (count == 0) return bytes;
  if (reason == EISDIR) return std::nullopt;  // no file of ours; Write puts it aside
  if (isUnreadable) *isUnreadable = true;
  Log::Error("{} can't be read: {}", path, std::strerror(reason));
  return std::nullopt;
}

bool Files::Write(const std::string& path, std::string_view bytes, bool secret) {
  std::error_code error;
  if (auto folder = fs::path(path).parent_path(); !folder.empty()) fs::create_directories(folder, error);
  std::string beside = path + ".new";
  for (auto& place : {path, beside})
    if (fs::is_directory(place, error)) PutAside(place);
  int file = ::open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, secret ? 0600 : 0644);
  bool fine = file >= 0;
  while (fine && !bytes.empty()) {
    ssize_t written = ::write(file, bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    fine = written > 0;
    if (fine) bytes.remove_prefix(size_t(written));
  }
  fine = fine && ::fsync(file) == 0;
  int reason = errno;
  if (file >= 0) ::close(file);
  if (fine && std::rename(beside.c_str(), path.c_str()) == 0) return true;
  Log::Error("{} can't be written: {}", path, std::strerror(fine ? errno : reason));
  ::unlink(beside.c_str());
  return false;
}

bool Files::Has(const std::string& path) {
  std::error_code error;
  return fs::exists(path, error);
}

bool Files::Remove(const std::string& path) {
  std::error_code error;
  return fs::remove(path, error);
}

bool Files::MakeFolder(const std::string& path) {
  std::error_code error;
  fs::create_directories(path, error);
  return fs::is_directory(path, error);
}

std::vector<std::string> Files::List(const std::string& folder) {
  std::vector<std::string> names;
  std::error_code error;
  for (auto& entry : fs::directory_iterator(folder, error)) names.push_back(entry.path().filename().string());
  std::sort(names.begin(), names.end());
  return names;
}

void Files::PutAside(const std::string& path) {
  std::string aside = path + ".damaged";
  for (int i = 2; Has(aside); ++i) aside = path + ".damaged" + std::to_string(i);
  std::error_code error;
  fs::rename(path, aside, error);
  if (error)
    Log::Error("{} is in the way and can't be put aside: {}", path, error.message());
  else
    Log::Error("{} can't be used; it is kept as {}", path, aside);
}

std::optional<std::string> Files::Inside(const std::string& folder, std::string_view name) {
  if (name.empty() || name == "." || name == ".." ||
      name.find_first_of(std::string_view("/\\\0", 3)) != name.npos)
    return std::nullopt;
  return folder + "/" + std::string(name);
}
