#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Singleton.h"
#include "engine/ui/Image.h"

// Pictures that lie somewhere on the web. One is fetched once for all who want it, and kept as long as
// anybody holds it.
class WebPictures : public WholeRun<WebPictures> {
 public:
  using Taker = HandlerOf<std::shared_ptr<const Art>>;
  // Hands over none when it can't be had. With a file it is kept there, and never fetched again.
  void Get(const std::string& address, Taker taker, const std::string& file = {});
  // In the image as soon as it is here, unless that was given something else meanwhile.
  void Show(const std::string& address, Image& image, const std::string& file = {});
  // The image gets something else.
  void Leave(const Image& image) { wishes.erase(&image); }

 private:
  std::shared_ptr<const Art> Kept(const std::string& address, const std::string& file);
  void OnPicture(const std::string& address, std::shared_ptr<const Art> picture);

  std::map<std::string, std::weak_ptr<const Art>> here;
  std::map<std::string, std::vector<Taker>> waiting;
  std::map<const Image*, std::string> wishes;
};
