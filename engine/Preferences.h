#pragma once

#include <map>
#include <string>
#include <string_view>

#include "base/Json.h"

// Small values that survive restarts, by key. What is changed is written by Save, which the app calls every
// few seconds, when it pauses and when it ends. One damaged byte loses nothing (see base/TwinFile.h).
class Preferences {
 public:
  // With a key the file is enciphered.
  explicit Preferences(std::string path, std::string key = {});
  ~Preferences() { Save(); }

  bool Has(std::string_view key) const { return values.find(key) != values.end(); }
  int GetInt(std::string_view key, int fallback = 0) const { return int(Get(key).Int(fallback)); }
  int64_t GetLong(std::string_view key, int64_t fallback = 0) const { return Get(key).Int(fallback); }
  bool GetBool(std::string_view key, bool fallback = false) const { return Get(key).Bool(fallback); }
  std::string GetText(std::string_view key, std::string fallback = {}) const {
    return Get(key).Text(std::move(fallback));
  }
  void Set(std::string_view key, Json value);
  void Delete(std::string_view key);
  void DeleteAll();
  // False when it couldn't be written; the next call tries again.
  bool Save();

  // 32 bytes made at the first start and readable only by the user; kept in that file.
  static std::string KeyIn(const std::string& path);

 private:
  const Json& Get(std::string_view key) const;

  std::string path, key;
  std::map<std::string, Json, std::less<>> values;
  bool changed = false;
};
