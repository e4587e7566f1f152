#pragma once

#include <string>

class Image;

// The event can bring pictures of its own, which lie on the web and are kept on the device. Without one the
// image stays as it is.
void ShowTreasurePicture(const std::string& address, Image& image);
