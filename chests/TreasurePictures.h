#pragma once

#include <string>

class Image;

// The event brings pictures of its own, which are kept on the device: by their keys in the asset store, or
// from the web. Without one the image stays as it is.
void ShowTreasurePicture(const std::string& address, Image& image);
