#pragma once

#include <string>
#include <vector>

#include "engine/AssetStore.h"

// A template from the store, which `Of<Templates>().Copy(key, parent)` knows as long as this stands. In it
// pictures of the store are named by their keys: <image art="Ship/sail.png"/>.
struct StoredTemplate {
  std::string key;
  std::vector<std::string> pictures;
  StoredTemplate(std::string key, std::vector<std::string> pictures);
  ~StoredTemplate();
};

// The run's asset store, `Of<GameAssets>()`, kept in its data folder. It loads pictures as `Art` and whole
// templates as `StoredTemplate`.
class GameAssets : public AssetStore {
 public:
  GameAssets();

 private:
  std::shared_ptr<StoredTemplate> MakeTemplate(const std::string& key, const std::string& bytes);
};
