#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "base/AssetShelf.h"
#include "base/HttpClient.h"
#include "base/Loop.h"

// Art and data that aren't part of the app: fetched by key from a server, and kept on the device by their
// hash, so that they are there at the next start and a damaged file is fetched anew.
//
// Whatever is asked for ends later on the loop, with a problem in plain words or an empty one. A key that no
// catalogue holds is refused at once with false, and then nobody is called.
class AssetStore {
 public:
  using Done = std::function<void(const std::string& problem)>;
  using Progress = std::function<void(double part)>;  // from 0 to 1
  static constexpr const char* kNoRoom = "it can't be stored";

  AssetStore(Loop& loop, std::string cacheFolder);
  AssetStore(const AssetStore&) = delete;

  // Where the server's store lies; nothing can be fetched before.
  void SetAddress(std::string url) { address = std::move(url); }

  // Names the catalogues that have another version on the server.
  void CheckCatalogues(std::function<void(const std::string& problem, std::vector<std::string> names)> done);
  // Fetches these catalogues, all or none, and drops files that none needs any more.
  void UpdateCatalogues(std::vector<std::string> names, Done done);

  bool Knows(std::string_view key) const { return Find(key) != nullptr; }
  // Whether the key and all that it needs lie on the device.
  bool IsHere(std::string_view key);
  // Brings the key and all that it needs to the device.
  [[nodiscard]] bool Download(std::string_view key, Done done, Progress onProgress = nullptr);

  // How assets of a kind are made from their file. Records are read from JSON without being named here.
  template <class T>
  using Maker = std::function<std::shared_ptr<T>(const std::string& key, const std::string& bytes)>;
  template <class T>
  void Makes(Maker<T> make) {
    makers[typeid(T)] = std::move(make);
  }
  // Downloads what is missing and makes the asset; none without a problem when its file holds no such thing.
  // All who load it share one, and it is released when the last of them lets go.
  template <class T>
  [[nodiscard]] bool Load(std::string_view key,
                          std::function<void(std::shared_ptr<T>, const std::string& problem)> done) {
    if constexpr (IsRecord<T>)
      makers.try_emplace(typeid(T), [](const std::string&, const std::string& bytes) {
        auto made = std::make_shared<T>();
        return ReadJson(bytes, *made) ? made : nullptr;
      });
    return LoadAs(typeid(T), key, [done](std::shared_ptr<void> made, const std::string& problem) {
      done(std::static_pointer_cast<T>(made), problem);
    });
  }

 protected:
  // The key, if it is known, and all that it can't be shown without.
  std::set<std::string> WithNeeds(std::string_view key) const;
  // What lies on the device under a key; none when it isn't here or damaged.
  std::optional<std::string> Read(std::string_view key);

 private:
  struct Job;
  struct Fetch;
  using Loaded = std::function<void(std::shared_ptr<void>, const std::string& problem)>;

  bool LoadAs(std::type_index kind, std::string_view key, Loaded done);
  std::shared_ptr<void> Make(std::type_index kind, const std::string& key, std::string& problem);
  const AssetEntry* Find(std::string_view key, std::string* catalogue = nullptr) const;
  std::string PlaceOf(const std::string& hash) const { return cacheFolder + "/" + hash; }
  std::optional<std::string> ReadChecked(const std::string& hash);
  bool IsWhole(const std::string& hash);
  void Begin(const std::string& key, const std::shared_ptr<Job>& job);
  void End(const std::string& hash, const HttpReply& reply);
  bool Store(const std::string& hash, const std::string& bytes) const;
  void WaitForMore();
  void TakeOver(const std::map<std::string, std::string>& texts);
  void DropUnused() const;
  void Soon(std::function<void()> call);
  void Ask(const std::string& path, std::function<void(const HttpReply&)> done);

  Loop& loop;
  std::string cacheFolder, address;
  AssetVersions versions, onServer;
  std::map<std::string, AssetCatalogue> catalogues;
  std::set<std::string> whole;  // hashes of the files that were checked in this run
  std::map<std::type_index, Maker<void>> makers;
  std::map<std::pair<std::type_index, std::string>, std::weak_ptr<void>> held;  // by kind, key and hash
  std::map<std::string, std::shared_ptr<Fetch>> fetches;                        // by hash
  std::vector<HttpClient::Call> questions;
  std::shared_ptr<bool> alive = std::make_shared<bool>(true);
  HttpClient client;
  Loop::Timer silence;
};
