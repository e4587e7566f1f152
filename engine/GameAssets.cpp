#include "engine/GameAssets.h"

#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/draw/Art.h"
#include "engine/template/Templates.h"

StoredTemplate::StoredTemplate(std::string key, std::vector<std::string> pictures)
    : key(std::move(key)), pictures(std::move(pictures)) {}
StoredTemplate::~StoredTemplate() {
  for (auto& picture : pictures) ArtStore::Remove(picture);
}

GameAssets::GameAssets() : AssetStore(TheLoop(), Of<Device>().DataFolder() + "/assets") {
  Makes<Art>([](auto& key, auto& bytes) { return Art::FromBytes(bytes, key); });
  Makes<StoredTemplate>([this](auto& key, auto& bytes) { return MakeTemplate(key, bytes); });
}

std::shared_ptr<StoredTemplate> GameAssets::MakeTemplate(const std::string& key, const std::string& bytes) {
  if (!Of<Templates>().Add(bytes, key) || !Of<Templates>().Has(key)) return nullptr;
  std::vector<std::string> pictures;
  for (auto& needed : WithNeeds(key)) {
    if (!needed.ends_with(".png") && !needed.ends_with(".jpg")) continue;
    auto stored = Read(needed);
    if (auto picture = stored ? Art::FromBytes(*stored, needed) : nullptr) {
      ArtStore::Add(picture);
      pictures.push_back(needed);
    }
  }
  return std::make_shared<StoredTemplate>(key, std::move(pictures));
}
