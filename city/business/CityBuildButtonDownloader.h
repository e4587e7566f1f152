#pragma once

#include <string>

class Image;

// Pictures that come from the asset store one by one, when they are first asked for.
struct CityBuildButtonDownloader {
  // A business in a small format, by its number counted from 0; an ordinary house until it is here.
  static void DownloadCityBuildImage(int id, Image& into);
  // "Things/girl-red.png"; the image stays as it is until then.
  static void DownloadImage(const std::string& key, Image& into);
};
