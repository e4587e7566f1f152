/*
 * Holds named Json values in memory and writes them as one object, sealed when there is a key. The
 * constructor reads the file once; after that Set and the deletes only mark a change, and nothing
 * reaches the disk until Save.
 */
#include "engine/Preferences.h"

#include "base/Cipher.h"
#include "base/Files.h"
#include "base/TwinFile.h"

Preferences::Preferences(std::string path, std::string key) : path(std::move(path)), key(std::move(key)) {
  auto read = [this](const std::string& stored) {
    // The parameters share the members' names and have been moved from, hence this->.
    auto text = this->key.empty() ? std::optional(stored) : Unseal(stored, this->key);
    auto json = text ? Json::Parse(*text) : std::nullopt;
    return json && json->IsObject() ? json : std::nullopt;
  };
  auto stored = TwinFile::Read(this->path, [&](auto& text) { return read(text).has_value(); });
  if (!stored) return;
  if (auto json = read(*stored))
    for (auto& [name, value] : json->Members()) values[name] = value;
  else
    Files::PutAside(this->path);
}

const Json& Preferences::Get(std::string_view name) const {
  static const Json none;
  auto found = values.find(name);
  return found == values.end() ? none : found->second;
}

void Preferences::Set(std::string_view name, Json value) {
  auto found = values.find(name);
  // An equal value leaves the mark alone, so Save has nothing to write.
  if (found != values.end() && found->second == value) return;
  values.insert_or_assign(std::string(name), std::move(value));
  changed = true;
}

void Preferences::Delete(std::string_view name) {
  auto found = values.find(name);
  if (found == values.end()) return;
  values.erase(found);
  changed = true;
}

void Preferences::DeleteAll() {
  // An earlier change that is still unsaved must stay marked, even when the store is already
  // empty.
  changed = changed || !values.empty();
  values.clear();
}

bool Preferences::Save() {
  if (!changed) return true;
  Json all = Json::MakeObject();
  for (auto& [name, value] : values) all.Append(name, value);
  std::string text = all.Dump();
  if (!key.empty()) {
    auto sealed = Seal(text, key);
    if (!sealed) return false;
    text = std::move(*sealed);
  }
  // A failed write keeps the mark, so the next Save tries again.
  changed = !TwinFile::Write(path, text);
  return !changed;
}

std::string Preferences::KeyIn(const std::string& path) {
  constexpr size_t kLength = 32;
  if (auto stored = TwinFile::Read(path, [](auto& bytes) { return bytes.size() == kLength; })) return *stored;
  std::string made = RandomBytes(kLength);
  TwinFile::Write(path, made);
  return made;
}
