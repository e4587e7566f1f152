#pragma once

class Image;

// Shows the picture of a business in a small format, by its number counted from 0. It comes from the asset
// store; the image shows an ordinary house until then.
struct CityBuildButtonDownloader {
  static void DownloadCityBuildImage(int id, Image& into);
};
