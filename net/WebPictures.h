#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "app/Singleton.h"
#include "engine/draw/Art.h"

// Pictures that lie somewhere on the web. One is fetched once for all who want it, and kept as long as
// anybody holds it.
class WebPictures : public WholeRun<WebPictures> {
 public:
  using Taker = HandlerOf<std::shared_ptr<const Art>>;
  // Hands over none when it can't be had.
  void Get(const std::string& address, Taker taker);

 private:
  void OnPicture(const std::string& address, std::shared_ptr<const Art> picture);

  std::map<std::string, std::weak_ptr<const Art>> here;
  std::map<std::string, std::vector<Taker>> waiting;
};
