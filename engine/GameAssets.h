#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/AssetStore.h"

struct Art;

// Pictures from the store that can be drawn by their keys, <image art="Ship/sail.png"/>, as long as this
// stands.
class StoredPictures {
 public:
  explicit StoredPictures(std::vector<std::shared_ptr<Art>> pictures);
  ~StoredPictures();
  StoredPictures(const StoredPictures&) = delete;

 private:
  std::vector<std::string> keys;
};

// A template from the store, which `Of<Templates>().Copy(key, parent)` knows as long as this stands, with the
// pictures beside it.
struct StoredTemplate {
  std::string key;
  std::shared_ptr<StoredPictures> pictures;
};

// The run's asset store, `Of<GameAssets>()`, kept in its data folder. It loads pictures as `Art` and whole
// templates as `StoredTemplate`.
class GameAssets : public AssetStore {
 public:
  GameAssets();
  // All that the key needs.
  std::shared_ptr<StoredPictures> PicturesOf(const std::string& key);

 private:
  std::shared_ptr<StoredTemplate> MakeTemplate(const std::string& key, const std::string& bytes);
};
