/*
 * Joins the world's texts with the game's map and paints the large pictures from them. The texts
 * say how things look; the map gives slugs, sequences and which business stands in which city,
 * matched by name. For a ground, the layout's items are split into still and moving ones, turned
 * into figures, wrapped by Stand and painted from far to near by DrawLayers. DrawGround and
 * DrawNear share out the map's still figures, so that cars can pass between the two pictures.
 */
#include "tools/world/Scenes.h"

#include <algorithm>
#include <functional>

#include "base/Files.h"
#include "city/MapRecords.h"
#include "tools/world/Things.h"

namespace {

constexpr double kHalfRoad = 40;

struct Standing {
  double y;  // of its foot
  std::function<void(Pen&)> draw;
};

// What is nearer covers what is behind.
void DrawLayers(Pen& pen, std::vector<Standing> all) {
  // A greater y is higher on the page and so farther away: a foot at -400 is painted before one at
  // -700. Equal feet keep the order in which they were given.
  std::ranges::stable_sort(all, std::greater(), &Standing::y);
  for (auto& one : all) one.draw(pen);
}

// The closures refer to the given figures, so that vector has to outlive the result and mustn't
// change meanwhile.
std::vector<Standing> Stand(const std::vector<Figure>& figures) {
  std::vector<Standing> all;
  for (auto& figure : figures)
    all.push_back({figure.at.y, [&figure](Pen& pen) {
                     if (figure.HasShadow())
                       pen.Oval(figure.at.x + 4, figure.at.y, figure.size * .34, figure.size * .1, SHADE, 0,
                                INK, .2);
                     figure.Draw(pen);
                   }});
  return all;
}

// Whether cars on the map's straight road pass behind it.
bool IsBeforeRoad(const Figure& figure) {
  // Turned round, y counts downwards from the page's upper edge. A figure 100 high with its foot
  // 60 below the cars' line reaches 40 above it and counts; with its foot 160 below, it ends 60
  // under the line, clear of the road's 40, and doesn't.
  double y = -figure.at.y;
  return y > kCarsDrive && y - figure.size < kCarsDrive + kHalfRoad;
}

}  // namespace

// Members are built in the order of their declaration, which matters here: things need the
// colours, and businesses and cities need both.
World::World(const std::string& assets)
    : colours(assets + "/world/colours.txt"),
      things(assets + "/world/things.txt", colours),
      businesses(ReadBusinesses(assets + "/world/buildings.txt", colours, things)),
      cities(ReadCities(assets + "/world/cities.txt", colours, things)) {
  MapDataParent map;
  if (auto text = Files::Read(assets + "/config/citymap.json"); text) ReadJson(*text, map);
  if (!map.data) Fail("citymap.json", "there is no map");
  for (auto& known : map.data->cities) {
    auto city = std::ranges::find(cities.cities, known.name, &City::name);
    if (city == cities.cities.end()) Fail("cities.txt", "there is no " + known.name);
    city->slug = known.slug;
    for (auto& built : known.businesses) {
      auto business = std::ranges::find(businesses, built.name, &Business::name);
      if (business == businesses.end() || business->buildings.size() != built.buildings.size())
        Fail("buildings.txt", "there is no " + built.name + " as the map has it");
      business->slug = built.slug;
      business->sequence = built.sequence;
      city->businesses.push_back(built.name);
    }
  }
}

Items World::ItemsOf(const City& city, const std::string& layout, bool moving) const {
  // A copy, as the next lines add to it and erase from it. An unknown layout makes at() throw.
  Items items = cities.layouts.at(layout);
  if (layout == "map") items.insert(items.end(), city.own.begin(), city.own.end());
  std::erase_if(items, [moving](auto& item) { return Moves(item) != moving; });
  return items;
}

void World::DrawGround(Pen& pen, const City& city, const std::string& layout) const {
  Island island = layout == "map" ? Island({540, -945}, {492, 636}, city.edge)
                                  : Island({540, -985}, {502, 672}, city.edge);
  Items items = ItemsOf(city, layout, false);
  DrawSoil(pen, city, items, island);
  auto figures = StillFigures(city, layout);
  // These are left for DrawNear, which keeps exactly the ones dropped here. Other layouts keep
  // them all.
  std::erase_if(figures, [&](auto& figure) { return layout == "map" && IsBeforeRoad(figure); });
  DrawLayers(pen, Stand(figures));
}

void World::DrawNear(Pen& pen, const City& city) const {
  auto figures = StillFigures(city, "map");
  std::erase_if(figures, [](auto& figure) { return !IsBeforeRoad(figure); });
  DrawLayers(pen, Stand(figures));
}

std::vector<Figure> World::StillFigures(const City& city, const std::string& layout) const {
  return FiguresOf(city, ItemsOf(city, layout, false), things);
}

std::vector<Figure> World::Movers(const City& city, const std::string& layout) const {
  return FiguresOf(city, ItemsOf(city, layout, true), things);
}

void World::DrawEmblem(Pen& pen, const City& city, Progress progress) const {
  constexpr double kWhole = 1.08;
  Place place(pen, 0, 0, .6);
  bool isLocked = progress == Progress::Locked;
  if (isLocked) pen.now.look = Look::Locked;
  Items items = {{"TALL", {}, {{-190, 70}, {-130, 96}, {0, 92}, {70, 104}, {200, 60}}, 0, {}},
                 {"TREE", {}, {{-235, -30}, {238, -40}}, 0, {}},
                 {"BLOOM", {}, {{-10, -120}}, 0, {}}};
  if (!isLocked) items.push_back({"FOLK", {}, {{10, -76}}, 0, {}});
  DrawSoil(pen, city, items, Island({0, 0}, {290, 170}, city.edge, .8), false);

  auto figures = FiguresOf(city, items, things);
  auto standing = Stand(figures);
  // An emblem shows the city's first two businesses in the map's order; with fewer than two, at()
  // throws.
  const Business &first = Named(businesses, city.businesses.at(0)),
                 &second = Named(businesses, city.businesses.at(1));
  standing.push_back({-60, [&](Pen& pen) {
                        Place at(pen, -112, -60, kWhole);
                        first.DrawWhole(pen);
                      }});
  standing.push_back({-46, [&](Pen& pen) {
                        bool isOpen = progress == Progress::Open;
                        Place at(pen, 118, -46, isOpen ? 1 : kWhole);
                        // An open city has its second business half built; a done or locked one
                        // shows it whole and slightly larger.
                        isOpen ? second.DrawSite(pen, .5) : second.DrawWhole(pen);
                      }});
  DrawLayers(pen, standing);
  // Back to plain before the padlock, so that it isn't drawn in the locked look.
  pen.now.look = Look::Plain;
  if (isLocked) pen.Thing("padlock", 0, -70, 130);
}
