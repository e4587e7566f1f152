/*
 * Turns stored files into pictures and templates that can be used by key. A template is registered
 * first, then the pictures among its needs are read and held beside it, and their art is taken out
 * again when the last holder lets go.
 */
#include "engine/GameAssets.h"

#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/draw/Art.h"
#include "engine/template/Templates.h"

StoredPictures::StoredPictures(std::vector<std::shared_ptr<Art>> pictures) {
  for (auto& picture : pictures) {
    keys.push_back(picture->name);
    ArtStore::Add(picture);
  }
}

StoredPictures::~StoredPictures() {
  for (auto& key : keys) ArtStore::Remove(key);
}

GameAssets::GameAssets() : AssetStore(TheLoop(), Of<Device>().DataFolder() + "/assets") {
  Makes<Art>([](auto& key, auto& bytes) { return Art::FromBytes(bytes, key); });
  Makes<StoredTemplate>([this](auto& key, auto& bytes) { return MakeTemplate(key, bytes); });
}

std::shared_ptr<StoredTemplate> GameAssets::MakeTemplate(const std::string& key, const std::string& bytes) {
  // Bytes that were accepted but gave no template under this very key count as a failure too.
  if (!Of<Templates>().Add(bytes, key) || !Of<Templates>().Has(key)) return nullptr;
  return std::make_shared<StoredTemplate>(StoredTemplate{key, PicturesOf(key)});
}

std::shared_ptr<StoredPictures> GameAssets::PicturesOf(const std::string& key) {
  std::vector<std::shared_ptr<Art>> pictures;
  for (auto& needed : WithNeeds(key)) {
    if (!needed.ends_with(".png") && !needed.ends_with(".jpg")) continue;
    auto stored = Read(needed);
    // A picture that is missing, damaged or unreadable is left out, so the result may hold none
    // but is never null.
    if (auto picture = stored ? Art::FromBytes(*stored, needed) : nullptr) pictures.push_back(picture);
  }
  return std::make_shared<StoredPictures>(std::move(pictures));
}
