#include "tools/world/Store.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "base/Files.h"
#include "base/Json.h"
#include "base/Text.h"

namespace {

constexpr double kPeople = 1, kGround = 1, kSea = .25, kShip = 4;  // pixels a unit
constexpr double kDensity = 40;  // a ground's units in one of the game's world

// What comes in several colours. Then nobody looks like the next one.
const std::vector<std::string> kPainted = {"carside", "carfront",   "carback",     "busside",    "busfront",
                                           "busback", "copterside", "copterfront", "copterback", "person",
                                           "girl",    "cart",       "kiosk",       "balloon",    "camptent",
                                           "rowboat", "boat",       "parasol",     "treasure"};
struct Paint {
  const char *own, *skin, *hair;
};
constexpr Paint kPaints[] = {{"red", "peach", "choco"},
                             {"yellow", "tan", "ink"},
                             {"blue", "cocoa", "ink"},
                             {"green", "tan", "oak"},
                             {"violet", "peach", "gold"}};

bool IsAmong(std::initializer_list<std::string_view> names, const std::string& name) {
  return std::ranges::find(names, name) != names.end();
}

double ScaleOf(const std::string& thing) {
  if (IsAmong({"person", "girl", "officer", "captain", "worker", "dog"}, thing)) return kPeople;
  return IsAmong({"ship", "shipfire", "shipsink", "wreck"}, thing) ? kShip : Picture::kUsual;
}

}  // namespace

Pen Picture::Drawn(const World& world) const {
  Pen pen(world.colours, world.things);
  draw(pen);
  return pen;
}

std::string Picture::Svg(const World& world) const {
  constexpr double kOutline = 4;
  Pen pen = Drawn(world);
  if (frame == Frame::Page) return pen.Svg({0, -kPageHeight, kPageWidth, 0}, scale);
  const Box& reach = pen.Reach();
  double half = std::ceil(std::max(-reach.left, reach.right) + kOutline);
  double high = std::ceil(std::max(reach.high, frame == Frame::Centred ? -reach.low : 0) + kOutline);
  return pen.Svg({-half, frame == Frame::Centred ? -high : -kBelow, half, high}, scale);
}

Store::Store(const World& world, const std::string& templates) : world(world), templates(templates) {
  const Business& bank = *std::ranges::find_if(world.businesses, &Business::IsBank);
  for (auto& city : world.cities.cities) {
    AddCity(city);
    AddBank(bank, city);
    for (auto& name : city.businesses) AddBusiness(Named(world.businesses, name), city);
  }
  AddBook();
  AddThings();
}

void Store::AddTemplate(const std::string& kind, const std::string& slug, const std::string& figures) {
  auto text = Files::Read(templates + "/" + kind + ".xml");
  if (!text) Fail(kind + ".xml", "it can't be read");
  std::string name = slug.empty() ? kind : kind + "_" + slug;
  texts.push_back({name + ".xml", Replace(Replace(*text, "{slug}", slug), "{figures}", figures)});
}

void Store::AddBusiness(const Business& business, const City& city) {
  std::string slug = business.slug, map = "Business_" + slug + "/", levels = "Upgrade_" + slug + "/";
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
  AddTemplate("Scene", slug, AddMovers(city, "business", scene));
  pictures.push_back({fmt::format("CityBuildImages/CityBuild_{}", business.sequence - 1),
                      [&](Pen& pen) { business.DrawWhole(pen); }, 1});
}

void Store::AddBank(const Business& bank, const City& city) {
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
  pictures.push_back({folder + "ground", [&](Pen& pen) { world.DrawGround(pen, city, "map"); }, kGround,
                      Picture::Frame::Page});
  AddTemplate("City", slug, AddMovers(city, "map", folder));
}

// Each has a picture of its own. Answers the lines of the template that place them.
std::string Store::AddMovers(const City& city, const std::string& layout, const std::string& folder) {
  std::string figures;
  int number = 0;
  for (Figure figure : world.Movers(city, layout)) {
    std::string name = fmt::format("{}-{}", figure.thing, ++number);
    auto [x, y] = std::exchange(figure.at, {});
    figures += fmt::format("    <sprite name=\"{}\" art=\"{}{}.png\" density=\"{}\" pos=\"{} {}\"/>\n", name,
                           folder, name, kDensity, (x - kPageWidth / 2) / kDensity,
                           (y + kPageHeight / 2 - Picture::kBelow) / kDensity);
    pictures.push_back({folder + name, [figure](Pen& pen) { figure.Draw(pen); }, kPeople});
  }
  return figures;
}

void Store::AddBook() {
  using Progress = World::Progress;
  AddTemplate("BookMapScreen", "");
  pictures.push_back(
      {"BookMapScreen/page", [this](Pen& pen) { world.DrawBookPage(pen); }, kGround, Picture::Frame::Page});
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
    for (auto& paint : kPaints) {
      auto draw = [thing, paint](Pen& pen) {
        pen.now.palette = {{"skin", paint.skin}, {"hair", paint.hair}};
        pen.Thing(thing, 0, 0, 100, 0, false, paint.own);
      };
      pictures.push_back(
          {folder + thing + (isPainted ? "-" + std::string(paint.own) : ""), draw, ScaleOf(thing),
           thing == "sails" ? Picture::Frame::Centred : Picture::Frame::OnFoot});  // those turn
      if (!isPainted) break;
    }
  }
  pictures.push_back({"Things/twinkle", [](Pen& pen) {
                        pen.Draw(
                            Path::From("M0 10Q1.2 1.2 10 0Q1.2 -1.2 0 -10Q-1.2 -1.2 -10 0Q-1.2 1.2 0 10Z"),
                            "#FFFFF0", 0);
                      }});
  AddTemplate("Ship", "");
}
