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
  std::string key = Fill(ITEM_KEY_FORMAT, id);
  auto downloads = AddressableDownloadController::Instance();
  auto show = [&into, key](const DownloadData&) {
    if (auto art = AddressableDownloadController::Instance()->GetDownloadedAsset<Art>(key))
      into.SetPicture(art);
  };
  into.SetArt(defaultCityImage);
  downloads->Download<Art>(key, {&into, show});
}
