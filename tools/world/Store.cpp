/*
 * Gathers everything the game needs of the world into two lists: pictures, each a key with a
 * function that draws it, and texts, which are filled templates and JSON. The constructor fills
 * both, city by city and then the common things. Nothing is drawn at that point; Picture::Svg does
 * it later with a fresh pen. Many of the functions refer to the world's cities and businesses, so
 * the world must stay alive and unmoved as long as the pictures are used.
 */
#include "tools/world/Store.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "base/Files.h"
#include "base/Json.h"
#include "base/Text.h"
#include "tools/world/CityLayers.h"

namespace {

constexpr double kPeople = 1, kGround = 1, kSea = .25, kShip = 4;  // pixels a unit
constexpr double kDensity = 40;  // a ground's units in one of the game's world
// Both count downwards from the page's upper edge, so the near picture is a strip 320 units high.
// What DrawNear paints outside it is cut off.
constexpr double kNearAbove = 1180,
                 kNearBelow = 1500;  // the part of the map that has anything before the road

// What comes in several colours. Then nobody looks like the next one.
const std::vector<std::string> kPainted = {"carside", "carfront",   "carback",     "busside",    "busfront",
                                           "busback", "copterside", "copterfront", "copterback", "person",
                                           "girl",    "cart",       "kiosk",       "balloon",    "camptent",
                                           "rowboat", "boat",       "parasol",     "treasure"};
struct Paint {
  const char *own, *skin, *hair;
};
// The own colour also ends the picture's name, so no two rows may share it.
constexpr Paint kPaints[] = {{"red", "peach", "choco"},
                             {"yellow", "tan", "ink"},
                             {"blue", "cocoa", "ink"},
                             {"green", "tan", "oak"},
                             {"violet", "peach", "gold"}};

// Compares whole names, so "shipfire" isn't covered by "ship" and has to be listed as well.
bool IsAmong(std::initializer_list<std::string_view> names, const std::string& name) {
  return std::ranges::find(names, name) != names.end();
}

void DrawTwinkle(Pen& pen) {
  pen.Draw(Path::From("M0 10Q1.2 1.2 10 0Q1.2 -1.2 0 -10Q-1.2 -1.2 -10 0Q-1.2 1.2 0 10Z"), "#FFFFF0", 0);
}

double ScaleOf(const std::string& thing) {
  if (IsAmong({"person", "girl", "officer", "captain", "worker", "dog"}, thing)) return kPeople;
  return IsAmong({"ship", "shipfire", "shipsink", "wreck"}, thing) ? kShip : Picture::kUsual;
}

}  // namespace

Pen Picture::Drawn(const World& world) const {
  // A pen for each picture, so a look or palette set by one can't leak into the next.
  Pen pen(world.colours, world.things);
  draw(pen);
  return pen;
}

std::string Picture::Svg(const World& world) const {
  constexpr double kOutline = 4;
  Pen pen = Drawn(world);
  if (frame == Frame::Page) return pen.Svg({0, -kPageHeight, kPageWidth, 0}, scale);
  if (frame == Frame::Near) return pen.Svg({0, -kNearBelow, kPageWidth, -kNearAbove}, scale);
  const Box& reach = pen.Reach();
  // The picture reaches equally far to both sides, which keeps x = 0 in its middle: from -30 to 50
  // gives 54 each way with the outline. A centred one does the same with its height, while one on
  // foot always ends kBelow under its foot, so pictures of different heights stand on the same
  // line.
  double half = std::ceil(std::max(-reach.left, reach.right) + kOutline);
  double high = std::ceil(std::max(reach.high, frame == Frame::Centred ? -reach.low : 0) + kOutline);
  return pen.Svg({-half, frame == Frame::Centred ? -high : -kBelow, half, high}, scale);
}

Store::Store(const World& world, const std::string& templates) : world(world), templates(templates) {
  // The texts have to contain a bank, as the result is used at once. It is shared by all cities.
  const Business& bank = *std::ranges::find_if(world.businesses, &Business::IsBank);
  for (auto& city : world.cities.cities) {
    AddCity(city);
    AddBank(bank, city);
    for (auto& name : city.businesses) AddBusiness(Named(world.businesses, name), city);
  }
  AddBook();
  AddThings();
  AddCityLife();
}

// Fillings come by value because the slug is added to them. The kind "Bank" with the slug "north"
// reads Bank.xml, puts "north" for {slug} and becomes Bank_north.xml; without a slug the name
// stays as it is.
void Store::AddTemplate(const std::string& kind, const std::string& slug, Fillings fillings) {
  auto text = Files::Read(templates + "/" + kind + ".xml");
  if (!text) Fail(kind + ".xml", "it can't be read");
  std::string name = slug.empty() ? kind : kind + "_" + slug;
  fillings["slug"] = slug;
  for (auto& [word, filling] : fillings) text = Replace(*text, "{" + word + "}", filling);
  texts.push_back({name + ".xml", *text});
}

void Store::AddBusiness(const Business& business, const City& city) {
  std::string slug = business.slug, map = "Business_" + slug + "/", levels = "Upgrade_" + slug + "/";
  // The functions run long after this method has ended. They may refer to the business and the
  // city, which belong to the world, but must copy counters such as i and level.
  auto add = [&](const std::string& key, auto draw) { pictures.push_back({key, draw}); };
  add(map + "ground", [&](Pen& pen) { business.DrawWhole(pen, Layer::Ground); });
  add(map + "finished", [&](Pen& pen) { business.DrawWhole(pen, Layer::Body); });
  add(map + "plot", [&](Pen& pen) { business.DrawPlot(pen); });
  for (int i = 1; i < 4; ++i)
    add(map + fmt::format("site-{}", i), [&business, i](Pen& pen) { business.DrawSite(pen, i / 4.); });
  add(map + "ruin", [&](Pen& pen) { business.DrawRuin(pen); });
  AddTemplate("Business", slug);

  // Its buildings at every level, and which picture is which.
  add(levels + "icon", [&](Pen& pen) { pen.Thing(business.icon); });
  Json buildings = Json::MakeArray();
  for (size_t i = 0; i < business.buildings.size(); ++i) {
    // Names count buildings from 1, while the index given to DrawBuilding starts at 0.
    add(levels + fmt::format("{}-plan", i + 1), [&business, i](Pen& pen) {
      pen.now.look = Look::Plan;
      business.DrawBuilding(pen, i, 1);
    });
    Json upgrades = Json::MakeArray();
    for (int level = 1; level <= kLevels; ++level) {
      std::string key = levels + fmt::format("{}-{}", i + 1, level);
      add(key, [&business, i, level](Pen& pen) { business.DrawBuilding(pen, i, level, Layer::Body); });
      add(key + "-ground",
          [&business, i, level](Pen& pen) { business.DrawBuilding(pen, i, level, Layer::Ground); });
      // Only the bodies are listed. Their grounds go by the same key with "-ground" at its end.
      upgrades.Add(key + ".png");
    }
    buildings.Add(Json::MakeObject({{"upgrades", upgrades}}));
  }
  texts.push_back({"Upgrade_" + slug + ".json",
                   Json::MakeObject({{"BusinessIncon", levels + "icon.png"}, {"Images", buildings}}).Dump()});

  std::string scene = "Scene_" + slug + "/";
  pictures.push_back({scene + "ground", [&](Pen& pen) { world.DrawGround(pen, city, "business"); }, kGround,
                      Picture::Frame::Page});
  // Goes on where the ground ends.
  pictures.push_back({scene + "sea", [&](Pen& pen) { DrawSea(pen, city); }, kSea, Picture::Frame::Page});
  // AddMovers does two things at once: it adds the pictures of those who move and answers the
  // template's lines that name them.
  AddTemplate("Scene", slug, AddMovers(city, "business", scene));
  // The picture's number is one less than the sequence, so sequence 1 becomes CityBuild_0.
  pictures.push_back({fmt::format("CityBuildImages/CityBuild_{}", business.sequence - 1),
                      [&](Pen& pen) { business.DrawWhole(pen); }});
}

void Store::AddBank(const Business& bank, const City& city) {
  // The drawings are the same in each city; only the folder changes with its slug. A bank has its
  // levels in building 0.
  std::string slug = city.slug, folder = "Bank_" + slug + "/";
  auto add = [&](const std::string& key, auto draw) { pictures.push_back({folder + key, draw}); };
  for (int level = 1; level <= kLevels; ++level) {
    std::string name = std::to_string(level);
    add(name, [&bank, level](Pen& pen) { bank.DrawBuilding(pen, 0, level, Layer::Body); });
    add(name + "-ground", [&bank, level](Pen& pen) { bank.DrawBuilding(pen, 0, level, Layer::Ground); });
    add(name + "-full", [&bank, level](Pen& pen) { bank.DrawFullBank(pen, level); });
    add(name + "-damaged", [&bank, level](Pen& pen) { bank.DrawDamagedBank(pen, level); });
  }
  add("plot", [&](Pen& pen) { bank.DrawPlot(pen); });
  add("ruin", [&](Pen& pen) { bank.DrawRuin(pen); });
  for (int i = 1; i < 4; ++i)
    add(fmt::format("site-{}", i), [&bank, i](Pen& pen) { bank.DrawSite(pen, i / 4.); });
  AddTemplate("Bank", slug);
}

void Store::AddCity(const City& city) {
  std::string slug = city.slug, folder = "City_" + slug + "/";
  auto add = [&](const std::string& key, auto draw, double scale, Picture::Frame frame) {
    pictures.push_back({folder + key, draw, scale, frame});
  };
  add(
      "ground", [&](Pen& pen) { world.DrawGround(pen, city, "map"); }, kGround, Picture::Frame::Page);
  add(
      "near", [&](Pen& pen) { world.DrawNear(pen, city); }, kGround, Picture::Frame::Near);
  add(
      "sea", [&](Pen& pen) { DrawSea(pen, city); }, kSea, Picture::Frame::Page);
  Fillings fillings = AddMovers(city, "map", folder);
  // The areas and plots don't depend on the city. Their keys differ from those of the movers, so
  // merge takes both over.
  fillings.merge(Structures());
  AddTemplate("City", slug, fillings);
}

// Each has a picture of its own. Answers the lines of the template that place them.
Store::Fillings Store::AddMovers(const City& city, const std::string& layout, const std::string& folder) {
  std::string figures, walkers, nearer;
  int number = 0;
  for (Figure figure : world.Movers(city, layout)) {
    std::string name = fmt::format("{}-{}", figure.thing, ++number);
    // Takes the place out of the figure and leaves it at the origin, so the picture is drawn round
    // its own foot and the template alone says where it stands. The loop works on a copy, and the
    // world's figure stays put.
    auto [x, y] = std::exchange(figure.at, {});
    std::string art = fmt::format("art=\"{}{}.png\" density=\"{}\"", folder, name, kDensity);
    // Without a way the figure gets a fixed position, measured from the page's middle in the
    // game's units: 80 to the right becomes 2. With a way it becomes an object that patrols
    // between cells.
    if (figure.way.empty()) {
      (layout == "map" && -y > kCarsDrive ? nearer : figures) +=
          fmt::format("    <sprite name=\"{}\" {} pos=\"{} {}\"/>\n", name, art,
                      (x - kPageWidth / 2) / kDensity, (y + kPageHeight / 2 - Picture::kBelow) / kDensity);
    } else {
      std::string cells;
      auto go = [&](Point to) {
        auto cell = CellOf(to);
        cells += fmt::format("{} {}, ", cell.positionX, cell.positionY);
      };
      for (auto& place : figure.way) go(place);
      // Adds the way back without repeating the far end: A, B, C becomes A, B, C, B, A. The test
      // comes before the decrement, so the unsigned i stops at 0, and a way of one place adds
      // nothing.
      for (size_t i = figure.way.size() - 1; i-- > 0;) go(figure.way[i]);
      walkers += fmt::format(
          "      <object name=\"{}\"><component type=\"LB_MovingObjects\" PatrolPoints=\"{}\"/><sprite {} "
          "pos=\"0 {}\"/>"
          "</object>\n",
          name, cells, art, -Picture::kBelow / kDensity);
    }
    // The figure is copied into the function, since the loop's own one is gone before the picture
    // is drawn.
    pictures.push_back({folder + name, [figure](Pen& pen) { figure.Draw(pen); }, kPeople});
  }
  return {{"figures", figures}, {"walkers", walkers}, {"nearer", nearer}};
}

Store::Fillings Store::Structures() const {
  std::string structures, plots;
  for (auto& area : AreasOf(world.cities)) {
    // Each area needs a place in the cities' text, or at() throws. Unlike the movers' positions,
    // this one isn't lowered by kBelow, as no picture goes with it here.
    Point at = world.cities.structures.at(area.uniqueId);
    structures += fmt::format("    <object name=\"{}\" pos=\"{} {}\"/>\n", area.uniqueId,
                              (at.x - kPageWidth / 2) / kDensity, (at.y + kPageHeight / 2) / kDensity);
    auto& box = area.Box();
    // Only business areas become plots, each as its cell followed by its size in cells.
    if (area.gridIdentifier == GridIdentifier::Business)
      plots += fmt::format("{} {} {} {}, ", box.positionX, box.positionY, box.sizeX, box.sizeY);
  }
  return {{"structures", structures}, {"plots", plots}};
}

void Store::AddBook() {
  using Progress = World::Progress;
  AddTemplate("BookMapScreen", "");
  for (std::string thing : {"pin", "compass", "rowboat"})
    pictures.push_back(
        {"BookMapScreen/" + thing, [thing](Pen& pen) { pen.Thing(thing, 0, 0, 100, 0, false, "red"); }});
  // Three pictures a city, one for each state of progress. They are centred because the emblem's
  // island lies round the origin and reaches below it.
  for (auto& city : world.cities.cities)
    for (auto [name, progress] : {std::pair{"done", Progress::Done}, std::pair{"open", Progress::Open},
                                  std::pair{"locked", Progress::Locked}})
      pictures.push_back({fmt::format("BookMapScreen/{}-{}", city.slug, name),
                          [&, progress](Pen& pen) { world.DrawEmblem(pen, city, progress); }, Picture::kUsual,
                          Picture::Frame::Centred});
}

void Store::AddThings() {
  for (auto& thing : world.things.Names()) {
    std::string folder = thing.starts_with("ship") || thing == "wreck" ? "Ship/" : "Things/";
    bool isPainted = std::ranges::count(kPainted, thing) > 0;
    // A painted thing gets five pictures, from "cart-red" to "cart-violet". Others leave the loop
    // after the first and have no colour in their name, but are still drawn with the first paint.
    for (auto& paint : kPaints) {
      auto draw = [thing, paint](Pen& pen) {
        // The palette sets skin and hair, and the own colour goes to Thing directly. This pen
        // draws nothing else, so neither is set back.
        pen.now.palette = {{"skin", paint.skin}, {"hair", paint.hair}};
        pen.Thing(thing, 0, 0, 100, 0, false, paint.own);
      };
      pictures.push_back(
          {folder + thing + (isPainted ? "-" + std::string(paint.own) : ""), draw, ScaleOf(thing),
           thing == "sails" ? Picture::Frame::Centred : Picture::Frame::OnFoot});  // those turn
      if (!isPainted) break;
    }
  }
  pictures.push_back({"Things/twinkle", DrawTwinkle});
  AddTemplate("Ship", "");
}

void Store::AddCityLife() {
  auto add = [&](const std::string& thing, const std::string& name, const std::string& own) {
    // The strings are copied, as they belong to the loops below and are gone when the picture is
    // drawn.
    pictures.push_back(
        {"CityLife/" + name, [thing, own](Pen& pen) { pen.Thing(thing, 0, 0, 100, 0, false, own); }});
  };
  for (std::string thing : {"carfront", "carside", "carback"})
    for (auto& paint : kPaints) add(thing, thing + "-" + paint.own, paint.own);
  for (std::string thing : {"wave", "bird", "bird2", "flyside", "flyside2", "smoke"})
    add(thing, thing, "yellow");
  pictures.push_back({"CityLife/twinkle", DrawTwinkle});
  AddTemplate("CityLife", "");
}
