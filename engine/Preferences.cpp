#include "engine/Preferences.h"

#include "base/Cipher.h"
#include "base/Files.h"
#include "base/Log.h"

Preferences::Preferences(std::string path, std::string key) : path(std::move(path)), key(std::move(key)) {
  auto stored = Files::Read(this->path);
  if (!stored) return;
  if (!this->key.empty()) stored = Unseal(*stored, this->key);
  auto json = stored ? Json::Parse(*stored) : std::nullopt;
  if (!json || !json->IsObject()) {
    Files::PutAside(this->path);
    return;
  }
  for (auto& [name, value] : json->Members()) values[name] = value;
}

const Json& Preferences::Get(std::string_view name) const {
  static const Json none;
  auto found = values.find(name);
  return found == values.end() ? none : found->second;
}

void Preferences::Set(std::string_view name, Json value) {
  auto found = values.find(name);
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
  changed = !Files::Write(path, text, true);
  return !changed;
}

std::string Preferences::KeyIn(const std::string& path) {
  if (auto stored = Files::Read(path)) {
    if (stored->size() == 32) return *stored;
    Files::PutAside(path);
  }
  std::string made = RandomBytes(32);
  Files::Write(path, made, true);
  return made;
}
