/*
 * Serves a folder of assets from an index built at the first request. Read walks each subfolder,
 * hashes its files and prepares the catalogues and the list of versions as JSON, which stays in
 * memory. Answer looks a path up there first, then among the files found, whose bytes it reads
 * from the disk each time.
 */
#include "base/AssetShelf.h"

#include <filesystem>

#include "base/Cipher.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/Text.h"

namespace fs = std::filesystem;

namespace {

std::string KeyOf(const fs::path& file) {
  bool isNamedWithoutEnding = file.extension() == ".xml" || file.extension() == ".json";
  return (isNamedWithoutEnding ? fs::path(file).replace_extension() : file).generic_string();
}

void FindNeeds(AssetCatalogue& catalogue) {
  for (auto& [key, entry] : catalogue.assets) {
    // Sorted keys with the same beginning lie together, so the walk stops at the first other one.
    // The slash keeps "Shipyard" from counting as a need of "Ship".
    std::string own = fs::path(entry.file).replace_extension().generic_string() + "/";
    for (auto at = catalogue.assets.lower_bound(own);
         at != catalogue.assets.end() && at->first.starts_with(own); ++at)
      entry.needs.push_back(at->first);
  }
}

}  // namespace

void AssetShelf::Read() {
  AssetVersions versions;
  for (auto& name : Files::List(folder)) {
    fs::path top = fs::path(folder) / name;
    if (!fs::is_directory(top)) continue;
    AssetCatalogue catalogue;
    for (auto& found : fs::recursive_directory_iterator(top, fs::directory_options::skip_permission_denied)) {
      if (!found.is_regular_file()) continue;
      auto bytes = Files::Read(found.path().string());
      if (!bytes) continue;
      fs::path file = found.path().lexically_relative(top);
      AssetEntry entry{file.generic_string(), ToHex(Sha256(*bytes)), int64_t(bytes->size()), {}};
      if (!catalogue.assets.try_emplace(KeyOf(file), std::move(entry)).second)
        Log::Error("two files in {} have the key {}", top.string(), KeyOf(file));
      files["/" + name + "/" + file.generic_string()] = found.path().string();
    }
    FindNeeds(catalogue);
    std::string text = ToJson(catalogue);
    // Hashes the very text that is served, before it is moved away. The map's fixed order gives
    // the same hash for the same files.
    versions.catalogues[name] = ToHex(Sha256(text));
    texts["/" + name + ".json"] = std::move(text);
  }
  texts["/versions.json"] = ToJson(versions);
}

HttpServer::Reply AssetShelf::Answer(std::string_view path) {
  // Read writes the versions even for an empty store, so it runs only once.
  if (texts.empty()) Read();
  if (auto text = texts.find(path); text != texts.end()) return {200, text->second, "application/json", {}};
  auto file = files.find(path);
  auto bytes = file == files.end() ? std::nullopt : Files::Read(file->second);
  if (!bytes) return {404, "", {}, {}};
  return {200, std::move(*bytes), "application/octet-stream", {}};
}
