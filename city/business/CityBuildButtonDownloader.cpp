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
  auto show = [&into](const DownloadData& data) {
    into.SetPicture(std::any_cast<std::shared_ptr<Art>>(data.result));
  };
  AddressableDownloadController::Instance()->Await<Art>(key, {&into, show});
}
