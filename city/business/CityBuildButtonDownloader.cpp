/*
 * Puts the stock city picture into an image first, then asks the asset store for the numbered one;
 * a negative number leaves the image untouched.
 */
#include "city/business/CityBuildButtonDownloader.h"

#include "app/AddressableDownloadController.h"
#include "base/Text.h"
#include "engine/ui/Image.h"

namespace {
constexpr const char* ITEM_KEY_FORMAT = "CityBuildImages/CityBuild_{0}.png";
constexpr const char* defaultCityImage = "icons/city";
}  // namespace

void CityBuildButtonDownloader::DownloadCityBuildImage(int id, Image& into) {
  if (id < 0) return;
  into.SetArt(defaultCityImage);
  AddressableDownloadController::Instance()->ShowPicture(Fill(ITEM_KEY_FORMAT, id), into);
}
