#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Record.h"

// Files are written next to their place and renamed over it: a write is complete or hasn't happened.
namespace Files {

// Where this user's games are kept by default.
std::string OfThisUser();
// Where they keep their pictures; empty when there is no such folder.
std::string PicturesOfThisUser();

// None when there is no such file, or when the system can't read it now; `isUnreadable` tells the two apart.
std::optional<std::string> Read(const std::string& path, bool* isUnreadable = nullptr);
// With `secret` only the user who runs the game can read it. Makes missing folders, and moves aside a folder
// that is in the file's place.
bool Write(const std::string& path, std::string_view bytes, bool secret = false);
bool Has(const std::string& path);
bool Remove(const std::string& path);
bool MakeFolder(const std::string& path);
// The names in a folder, sorted.
std::vector<std::string> List(const std::string& folder);
// Renames a file that can't be read, so that nothing overwrites what may still be rescued.
void PutAside(const std::string& path);
// The place of a name that came from outside; none if that wouldn't be directly in the folder.
std::optional<std::string> Inside(const std::string& folder, std::string_view name);

// Records in files. One that can't be read is put aside.
template <IsRecord T>
bool Save(const std::string& path, const T& record) {
  return Write(path, ToJson(record));
}
template <IsRecord T>
std::optional<T> Load(const std::string& path) {
  bool isUnreadable = false;
  auto text = Read(path, &isUnreadable);
  if (!text && !isUnreadable) return std::nullopt;
  T record{};
  if (text && ReadJson(*text, record)) return record;
  PutAside(path);
  return std::nullopt;
}

}  // namespace Files
