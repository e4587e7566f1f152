#pragma once

class Image;

// A business's picture comes from the asset store when it is first asked for.
struct CityBuildButtonDownloader {
  // A business in a small format, by its number counted from 0; an ordinary house until it is here.
  static void DownloadCityBuildImage(int id, Image& into);
};
