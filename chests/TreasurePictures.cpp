/*
 * Shows a picture of the event from the web or from the downloaded content, depending on its
 * address, and works out where on the device a web picture is kept.
 */
#include "chests/TreasurePictures.h"

#include "app/AddressableDownloadController.h"
#include "app/GameConfig.h"
#include "base/Files.h"
#include "base/Text.h"
#include "engine/Device.h"
#include "net/WebPictures.h"

namespace {

// The device has the folders of the address, from the event's own on.
std::string FileOf(const std::string& address) {
  // An empty folder name would match at 0, so it counts as not found. With "event",
  // "base/event/icon.png" becomes event/icon.png in the data folder.
  auto& event = TheConfig().IapTreasure.IAPTresurepath;
  size_t begin = event.empty() ? address.npos : address.find(event);
  if (begin == address.npos) return "";
  std::string file = Of<Device>().DataFolder();
  for (auto& name : Split(address.substr(begin), '/')) {
    auto inside = Files::Inside(file, name);
    // One name that doesn't stay inside drops the whole address, and no picture is shown.
    if (!inside) return "";
    file = *inside;
  }
  return file;
}

}  // namespace

void ShowTreasurePicture(const std::string& address, Image& image) {
  std::string file = FileOf(address);
  if (file.empty()) return;
  if (address.starts_with("http"))
    WebPictures::Instance()->Show(address, image, file);
  else
    AddressableDownloadController::Instance()->ShowPicture(address, image);
}
