#pragma once

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/GameAssets.h"
#include "engine/core/Singleton.h"
#include "net/LoginTypes.h"

class Image;

enum class DownloadStatus { None, Downloading, Downloaded, Retrying, Failed };
ENUM_NAMES(DownloadStatus, None, Downloading, Downloaded, Retrying, Failed)

// One key of the asset store.
struct DownloadData {
  std::any result;  // the asset, once it is there
  DownloadStatus downloadStatus = DownloadStatus::None;
  std::vector<HandlerOf<const DownloadData&>> waiting;
};

// What the game fetches from the asset store while it runs. Steps that fail are tried again for a while; what
// was loaded stays for the rest of the run.
class AddressableDownloadController : public WholeRun<AddressableDownloadController> {
 public:
  // The store's address is known. Nothing is fetched before.
  bool isReadyToDownload = false;

  // Brings the catalogues up to date. Whoever asks is told each time that this was achieved.
  void DownloadCatalogs(HandlerOf<> updated = {});
  DownloadStatus downloadStatusForCatalogs = DownloadStatus::None;
  bool hasRoom = true;  // the device could store what came last

  // Asked for again after a failure it starts anew. All who ask are told how it ended.
  template <class T>
  void Download(const std::string& key, HandlerOf<const DownloadData&> ended = {}) {
    auto load = [key](std::any& result, const AssetStore::Done& done) {
      return Of<GameAssets>().Load<T>(key,
                                      [&result, done](std::shared_ptr<T> made, const std::string& problem) {
                                        if (made) result = made;
                                        done(problem);
                                      });
    };
    Begin(key, load, std::move(ended));
  }
  // Tells only when it is here: after a failure it goes on as soon as the connection is back.
  template <class T>
  void Await(const std::string& key, HandlerOf<const DownloadData&> here) {
    auto ended = [this, key, here](const DownloadData& data) {
      if (data.result.has_value()) return here(data);
      if (here.IsAlive()) missing.push_back([this, key, here] { Await<T>(key, here); });
    };
    Download<T>(key, {this, ended});
  }
  // The image stays as it is until the picture is here.
  void ShowPicture(const std::string& key, Image& into);
  DownloadStatus GetDownloadStatus(const std::string& key) const;
  // Null unless it is there.
  template <class T>
  std::shared_ptr<T> GetDownloadedAsset(const std::string& key) const {
    auto found = allDownloadData.find(key);
    auto made =
        found == allDownloadData.end() ? nullptr : std::any_cast<std::shared_ptr<T>>(&found->second.result);
    return made ? *made : nullptr;
  }

 private:
  void OnStart() override;
  void OnSocket(SOCKET_STATE state);
  using Loading = std::function<bool(std::any& result, const AssetStore::Done& done)>;
  using Asking = std::function<void(const AssetStore::Done& done)>;

  void Begin(const std::string& key, Loading load, HandlerOf<const DownloadData&> ended);
  Routine DownloadAsset(std::string key, Loading load);
  Routine CheckForCatalogsUpdateCoroutine();
  Routine AskForCatalogs(Asking ask, int attempts);

  std::map<std::string, DownloadData> allDownloadData;
  std::vector<std::function<void()>> missing;  // what is asked for again with the next connection
  std::vector<std::string> catalogsToUpdate;
  Event<> onUpdateCatalogs;
  Routine downloadCatalogsCoroutine;
};
