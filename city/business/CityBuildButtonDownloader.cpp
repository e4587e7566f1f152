#include "city/business/CityBuildButtonDownloader.h"

#include "base/Text.h"
#include "city/AddressableDownloadController.h"
#include "engine/draw/Art.h"
#include "engine/ui/Image.h"

namespace {
constexpr const char* ITEM_KEY_FORMAT = "CityBuildImages/CityBuild_{0}.png";
constexpr const char* defaultCityImage = "icons/city";
}  // namespace

void CityBuildButtonDownloader::DownloadCityBuildImage(int id, Image& into) {
  if (id < 0) return;
  into.SetArt(defaultCityImage);
  DownloadImage(Fill(ITEM_KEY_FORMAT, id), into);
}

void CityBuildButtonDownloader::DownloadImage(const std::string& key, Image& into) {
  auto downloads = AddressableDownloadController::Instance();
  auto show = [&into, key](const DownloadData&) {
    auto art = AddressableDownloadController::Instance()->GetDownloadedAsset<Art>(key);
    if (art) into.SetPicture(art);
  };
  downloads->Download<Art>(key, {&into, show});
}
