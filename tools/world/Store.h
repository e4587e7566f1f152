#pragma once

#include <functional>
#include <string>
#include <vector>

#include "tools/world/Scenes.h"

// A picture of the asset store.
struct Picture {
  // How much of the sheet it shows. On its foot, its middle lies over the foot and its lower edge always as
  // far below: whoever shows it needs to know no more than its scale.
  enum class Frame { OnFoot, Centred, Page, Near };

  std::string key;  // without ".png"
  std::function<void(Pen&)> draw;
  double scale = kUsual;  // pixels a unit
  Frame frame = Frame::OnFoot;

  static constexpr double kUsual = 2;
  static constexpr double kBelow = 40;  // units from the foot to the lower edge
  Pen Drawn(const World& world) const;
  std::string Svg(const World& world) const;
};

struct StoreText {
  std::string file, text;
};

// All that the store has of the world, under the keys by which the game asks for it.
class Store {
 public:
  // The templates in that folder are written once, for "{slug}" of every business and city.
  Store(const World& world, const std::string& templates);

  std::vector<Picture> pictures;
  std::vector<StoreText> texts;

 private:
  void AddBusiness(const Business& business, const City& city);
  void AddBank(const Business& bank, const City& city);
  void AddCity(const City& city);
  // What comes in a template for "{walkers}" and the like.
  using Fillings = std::map<std::string, std::string>;
  // Those who stand, who go about, and who stand before the road.
  Fillings AddMovers(const City& city, const std::string& layout, const std::string& folder);
  // Where the structures stand, and the cells of the businesses among them.
  Fillings Structures() const;
  void AddBook();
  void AddThings();
  void AddCityLife();
  void AddTemplate(const std::string& kind, const std::string& key, Fillings fillings = {});

  const World& world;
  std::string templates;
};
