#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

struct sqlite3;

// The second copy of a store, with its checksum: what a damaged file has lost comes back from here. The
// store's user_version counts its copies, so that it is known which of the two is older.
class StoreCopy {
 public:
  explicit StoreCopy(std::string path) : path(std::move(path)) {}

  // Before the store is opened. One that was closed for good and has changed since, by a single bit, is
  // replaced.
  void MendAtRest();
  int64_t Generation() const { return generation; }  // 0 when there is no copy that holds
  // The copy takes the place of a damaged store, and what can still be read of that is added.
  void PutInPlace();
  void Salvage(sqlite3* into) const;

  // Copies the open store; one that is damaged leaves the copy as it is.
  void Renew(sqlite3* store);
  // After whoever had it open last has closed it.
  void Seal() const;

 private:
  std::optional<std::string> Read() const;
  void Write(std::string_view bytes) const;
  bool HasLog() const;
  void PutAside();

  std::string path, aside;
  int64_t generation = 0;
};
