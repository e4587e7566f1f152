#include "engine/GameAssets.h"

#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/draw/Art.h"

GameAssets::GameAssets() : AssetStore(TheLoop(), Of<Device>().DataFolder() + "/assets") {
  Makes<Art>([](const std::string& key, const std::string& bytes) {
    auto texture = Texture::FromBytes(bytes, key);
    return texture ? Art::From(texture, key) : nullptr;
  });
}
