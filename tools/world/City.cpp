/*
 * Reads the texts of the cities and turns what they place into figures that can be drawn.
 * ReadCities walks the lines, and each header chooses the list to which the items below it are
 * added; names are checked against the known colours and things on the way. FiguresOf later gives
 * the placed items their thing, size and colours for one city. Island is the geometry of the
 * ground, where Rim and Has both rest on At. The texts count y downwards and the results count it
 * upwards, so y is negated once, while reading.
 */
#include "tools/world/City.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "tools/world/Lines.h"
#include "tools/world/Things.h"

namespace {

using std::numbers::pi;

// A city line names its cast in this order and ReadHead pairs the two by index, so a new role
// needs one more word in each city line.
constexpr std::array kRoles = {"TREE", "TALL", "BUSH", "BLOOM", "LAMP", "CENTRE", "SHORE"};
// The position in this list also sets `turn` in Island, so another order would change the shape of
// the coasts.
constexpr std::array kEdges = {"beach", "earth", "strata", "ice", "quay", "icing"};
constexpr std::array kMarks = {"tuft", "ripple", "spark", "slab", "sprinkles"};

template <class List>
bool Has(const List& list, std::string_view word) {
  return std::ranges::find(list, word) != std::end(list);
}

// The texts count downwards from the upper edge.
Path Upright(const Path& path) {
  Path upright;
  for (auto stroke : path.Strokes()) {
    for (auto& point : stroke.points) point.y = -point.y;
    upright.Add(stroke.kind, stroke.points);
  }
  return upright;
}

Item ReadItem(const std::string& sentence, const Colours& colours, const Things& things) {
  auto words = Words(sentence);
  bool isWay = words[0] == "walks" && words.size() > 1;
  if (isWay) words.erase(words.begin());
  // A road may leave out its word and begin with its path, as in "M10 20L30 40"; the M needs a
  // digit right behind it.
  bool isRoad =
      words[0] == "road" || (words[0][0] == 'M' && words[0].size() > 1 && std::isdigit(words[0][1]));
  Item item{isRoad ? "road" : words[0], {}, {}, 0, {}, isWay};
  if (words[0] == item.word) words.erase(words.begin());
  if (!isRoad && !things.Has(item.word) && !Has(kRoles, item.word) &&
      !Has(std::array{"square", "lake", "river", "FOLK"}, item.word))
    throw std::invalid_argument("there is no thing called '" + item.word + "'");
  // The colour has to go first, because the width is then the last word and the places need an
  // even count. "river M0 0L9 9 40 blue" gives up blue, then 40, and the rest is the path.
  if (!words.empty() && colours.Has(words.back())) {
    item.colour = words.back();
    words.pop_back();
  }
  if (item.word == "river") {
    // With no words left the index wraps around and `at` throws, which ReadCities reports together
    // with the line.
    item.width = Number(words.at(words.size() - 1));
    words.pop_back();
  }
  if (isRoad || item.word == "river") {
    std::string path;
    for (auto& word : words) path += word + " ";
    item.path = Upright(Path::From(path));
    return item;
  }
  if (words.empty() || words.size() % 2) throw std::invalid_argument("a place has two numbers");
  bool hasReach = item.word == "lake" || item.word == "square";
  if (hasReach && words.size() != 4) throw std::invalid_argument("it needs its middle and its half sizes");
  for (size_t i = 0; i < words.size(); i += 2) {
    // The second pair of a lake or a square is its half sizes and keeps its sign: "500 600 80 40"
    // becomes {500, -600} and {80, 40}.
    double y = Number(words[i + 1]);
    item.places.push_back({Number(words[i]), hasReach && i > 0 ? y : -y});
  }
  return item;
}

// "structure bank 278 640"
bool ReadStructure(const std::string& sentence, CityTexts& texts) {
  auto words = Words(sentence);
  if (words[0] != "structure") return false;
  if (words.size() != 4) throw std::invalid_argument("it needs a name and its place");
  texts.structures[words[1]] = {Number(words[2]), -Number(words[3])};
  return true;
}

City ReadHead(const TextLine& line, const Colours& colours, const Things& things) {
  auto parts = Pieces(line.text.substr(1), ':');
  auto sides = Pieces(parts.back(), '|');
  if (parts.size() != 2 || sides.size() != 2) Fail(line.where, "a city needs its ground | its things");
  auto ground = Words(sides[0]), cast = Words(sides[1]);
  if (ground.size() != 6 || cast.size() != kRoles.size())
    Fail(line.where, "a city needs: sea rim land road edge marks | TREE TALL BUSH BLOOM LAMP CENTRE SHORE");
  auto check = [&](bool isKnown, const std::string& word) {
    if (!isKnown) Fail(line.where, "'" + word + "' is unknown here");
  };
  for (size_t i = 0; i < 4; ++i) check(colours.Has(ground[i]), ground[i]);
  check(Has(kEdges, ground[4]), ground[4]);
  check(Has(kMarks, ground[5]), ground[5]);
  City city{parts[0], ground[0], ground[1], ground[2], ground[3], ground[4], ground[5], {}, {}, {}, {}};
  for (size_t i = 0; i < cast.size(); ++i) {
    check(things.Has(cast[i]), cast[i]);
    city.cast[kRoles[i]] = cast[i];
  }
  return city;
}

}  // namespace

CityTexts ReadCities(const std::string& file, const Colours& colours, const Things& things) {
  CityTexts texts;
  Items* items = nullptr;
  for (auto& line : ReadLines(file)) {
    if (line.text[0] == '@') {
      items = &texts.layouts[std::string(Words(line.text.substr(1)).at(0))];
    } else if (line.text[0] == '=') {
      texts.cities.push_back(ReadHead(line, colours, things));
      // Adding a city may move the earlier ones in memory, so the pointer is taken anew after each
      // push.
      items = &texts.cities.back().own;
    } else if (!items) {
      Fail(line.where, "a layout or a city begins with its name");
    } else {
      for (auto& sentence : Pieces(line.text, ';')) try {
          if (!ReadStructure(sentence, texts)) items->push_back(ReadItem(sentence, colours, things));
        } catch (const std::logic_error& error) {
          // ReadItem and ReadStructure throw logic errors without knowing the line; here they
          // become a runtime error that names it.
          Fail(line.where, sentence + ": " + error.what());
        }
    }
  }
  return texts;
}

Island::Island(Point middle, Point reach, const std::string& edge, double deep)
    : middle(middle),
      reach(reach),
      deep(deep * (edge == "quay" ? 92 : 58)),
      isQuay(edge == "quay"),
      turn(double(std::ranges::find(kEdges, edge) - kEdges.begin()) * 1.3 + 1) {}

// A superellipse: the higher `corner` is, the nearer it comes to a rectangle. At 45 degrees a quay
// reaches about .91 of both half sizes, and a natural island about .77 before its two waves, which
// add or take at most 4.2 percent. `out` is added along the angle, after the scaling.
Point Island::At(double angle, double out, double below) const {
  double c = std::cos(angle), s = std::sin(angle), corner = isQuay ? 7 : 2.7;
  double part = std::pow(std::pow(std::abs(c), corner) + std::pow(std::abs(s), corner), -1 / corner);
  if (!isQuay) part *= 1 + .024 * std::sin(3 * angle + turn) + .018 * std::sin(5 * angle + 2 * turn);
  return {middle.x + (reach.x * part + out) * c, middle.y - (reach.y * part + out) * s - below};
}

Points Island::Rim(double out, double below) const {
  constexpr int kCorners = 140;
  Points rim;
  for (int i = 0; i < kCorners; ++i) rim.push_back(At(2 * pi * i / kCorners, out, below));
  return rim;
}

// Dividing by the half sizes gives the angle that At would need for this direction; the point is
// inside if it is nearer to the middle than the rim there. A point exactly on the rim is outside.
bool Island::Has(Point point, double out) const {
  double x = point.x - middle.x, y = middle.y - point.y;
  Point rim = At(std::atan2(y / reach.y, x / reach.x), out);
  return std::hypot(x, y) < std::hypot(rim.x - middle.x, rim.y - middle.y);
}

void Figure::Draw(Pen& pen) const {
  Place place(pen);
  pen.now.palette = palette;
  pen.Thing(thing, at.x, at.y, size, 0, isMirrored);
}

// What swims or belongs to the ground has none.
bool Figure::HasShadow() const {
  return !Has(std::array{"jetty", "rowboat", "boat", "freighter", "duck", "bridge", "tunnel", "helipad"},
              thing);
}

// This goes by the word in the text, not by the thing that a city casts for it.
bool Moves(const Item& item) {
  return item.isWay || Has(std::array{"FOLK", "dog", "duck", "penguin", "camel"}, item.word);
}

std::vector<Figure> FiguresOf(const City& city, const Items& items, const Things& things) {
  constexpr std::array colours = {"red", "yellow", "blue", "violet", "pink"};
  constexpr std::array skins = {"peach", "cocoa", "tan", "peach", "tan"};
  constexpr std::array hairs = {"choco", "ink", "ink", "gold", "oak"};
  constexpr double sizes[] = {1, .94, 1.06};
  constexpr double kLandmark = 110;  // the middle of a city has something of this size, or it is made larger
  std::vector<Figure> figures;
  size_t n = 0;
  for (auto& item : items) {
    if (!item.path.Strokes().empty() || item.word == "lake" || item.word == "square") continue;
    for (auto& place : item.places) {
      if (item.isWay && &place != &item.places.front()) break;
      // The count runs through all items and picks every look, so the same texts give the same
      // figures, but an item put in between changes those after it. The first figure has n = 1: if
      // it is FOLK, it is a girl at .94 of the size, in yellow, with cocoa skin and choco hair.
      ++n;
      auto role = city.cast.find(item.word);
      bool isPerson = item.word == "FOLK";
      Figure figure;
      figure.thing = isPerson                  ? (n % 2 ? "girl" : "person")
                     : role == city.cast.end() ? item.word
                                               : role->second;
      figure.at = place;
      figure.size = things.SizeOnMap(figure.thing) * sizes[n % 3];
      // The plain size decides, without the variation: a thing of 90 with n = 3 becomes 90 * 1 *
      // 1.35 = 121.5.
      if (item.word == "CENTRE" && things.SizeOnMap(figure.thing) < kLandmark) figure.size *= 1.35;
      figure.isMirrored =
          n % 2 == 0 && Has(std::array{"tree", "palm", "dog", "camel", "surfboard", "penguin"}, figure.thing);
      figure.palette = {{"own", colours[n % 5]}, {"skin", skins[n % 5]}, {"hair", hairs[n / 2 % 5]}};
      if (item.isWay) figure.way = item.places;
      if (item.word == "tunnel") {
        figure.palette["own"] = city.land;
        figure.isMirrored = place.x > kPageWidth / 2;
      }
      figures.push_back(std::move(figure));
    }
  }
  return figures;
}
