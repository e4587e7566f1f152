/*
 * Reads the businesses from their text and draws them in each state: finished, as a plot, half
 * built, ruined, or as a full or damaged bank. ReadBusinesses checks the words of a head at once
 * and its map digits at the end, so the drawing methods look nothing up twice. They paint from
 * back to front: ground, buildings, then what stands before them. Where a state needs the size of
 * a building, Reach first builds it on another sheet. Changes to the pen's place, palette, look or
 * limits sit in the scope of a Place, so that they end with it.
 */
#include "tools/world/Business.h"

#include <algorithm>
#include <cmath>

#include "tools/world/Builder.h"
#include "tools/world/Lines.h"
#include "tools/world/Things.h"

namespace {

constexpr double kGrowth[kLevels] = {1.08, 1, .92, 1};  // so that the last level is a good deal bigger
// Measured before kGrowth, which DrawBuilding applies to the ground as well: at level 1 it comes
// to 90.72.
constexpr double kWidest = 84;                          // of a building's ground, to each side
constexpr double kHalfPlot = 112;

// "= Toy Shop: yellow red blue teddy 231 | blue blocks blue yellow rings orange lollipop ball"
Business ReadHead(const TextLine& line, const Colours& colours, const Things& things) {
  auto parts = Pieces(line.text.substr(1), ':');
  auto sides = parts.size() == 2 ? Pieces(parts[1], '|') : std::vector<std::string>();
  // Without exactly one bar both lists are the same, and no list has 5 and 8 words at once, so the
  // check below fails.
  auto looks = sides.size() == 2 ? Words(sides[0]) : sides,
       ground = sides.size() == 2 ? Words(sides[1]) : sides;
  if (looks.size() != 5 || ground.size() != 8 || looks[4].size() != 3)
    Fail(
        line.where,
        "a business needs: wall roof trim icon map | edge pattern colour paving pattern colour lamp planter");
  auto check = [&](bool isKnown, const std::string& word) {
    if (!isKnown) Fail(line.where, "'" + word + "' is unknown here");
  };
  for (auto& colour : {looks[0], looks[1], looks[2], ground[0], ground[2], ground[3], ground[5]})
    check(colours.Has(colour), colour);
  for (auto& thing : {looks[3], ground[6], ground[7]}) check(things.Has(thing), thing);
  check(Podium::HasEdge(ground[1]), ground[1]);
  check(Podium::HasPaving(ground[4]), ground[4]);

  // The fields go by their order in Business; slug and sequence come last and keep their defaults.
  Business business{parts[0], looks[3], {{"wall", looks[0]}, {"roof", looks[1]}, {"trim", looks[2]}},
                    {},       {},       {}};
  // The digits count from 1: "231" puts the second building in front, the third on the left and
  // the first on the right. A 0 wraps round to a huge index, which ReadBusinesses turns down.
  for (size_t i = 0; i < 3; ++i) business.onMap[i] = size_t(looks[4][i] - '1');
  business.podium = {ground[0], ground[1], ground[2], ground[3], ground[4], ground[5], ground[6], ground[7]};
  return business;
}

// A line of teeth along which a wall broke: heights from one x to another.
double Broken(std::initializer_list<double> teeth, double x, double from, double to) {
  // Finds the tooth at or before x and goes in a straight line to the next one. With 12 teeth from
  // -90 to 90, x = 9 gives 5.5, halfway between teeth[5] and teeth[6]. Left of `from` the first
  // height holds on. It takes at least two teeth, as tooth[1] is read too.
  auto last = int(teeth.size()) - 2;
  double at = (x - from) / (to - from) * last;
  int i = std::clamp(int(at), 0, last);
  const double* tooth = teeth.begin() + i;
  return tooth[0] + (tooth[1] - tooth[0]) * std::clamp(at - i, 0., 1.);
}

// The beam turns about x, y. With a foot of 0 that is its lower end; with minus half its length it
// is its middle.
void Beam(Pen& pen, double x, double y, double turn, double foot, double width, double length) {
  Place place(pen, x, y, 1, turn);
  pen.Block(0, foot, width, length, 2, "wood", 2.8);
}

// The ink shows where the inner line is narrower: 11 and 6 leave an edge of 2.5 on each side.
void Girder(Pen& pen, const Points& points, double width, double inner) {
  pen.Line(points, INK, width);
  pen.Line(points, "orange=", inner);
}

// Just three numbers to unpack in a loop; for smoke the second is a height and not a place on the
// ground.
struct Lying {
  double x, y, size;
};

}  // namespace

std::vector<Business> ReadBusinesses(const std::string& file, const Colours& colours, const Things& things) {
  Language language(colours, things);
  std::vector<Business> all;
  for (auto& line : ReadLines(file)) {
    if (line.text[0] == '=') {
      all.push_back(ReadHead(line, colours, things));
      continue;
    }
    if (all.empty()) Fail(line.where, "a building stands below its business");
    auto& buildings = all.back().buildings;
    std::string_view sentences = line.text;
    // A line that isn't indented begins a building, and its name up to the colon is dropped.
    // Without a colon, npos + 1 is 0 and the whole line is read as sentences. An indented line
    // goes on with the building above.
    if (line.text[0] != ' ') {
      buildings.emplace_back();
      sentences.remove_prefix(std::min(sentences.size(), sentences.find(':') + 1));
    }
    if (buildings.empty()) Fail(line.where, "a building begins with its name");
    std::ranges::copy(language.Read(sentences, line.where), std::back_inserter(buildings.back()));
  }
  // This has to wait until the end, as a head stands above its buildings. A business with a single
  // building must say "111".
  for (auto& business : all)
    for (size_t index : business.onMap)
      if (index >= business.buildings.size())
        Fail(business.name, "it hasn't got that many buildings for the map");
  return all;
}

// The result points into `all` and holds only as long as that vector isn't changed.
const Business& Named(const std::vector<Business>& all, std::string_view name) {
  auto found = std::ranges::find(all, name, &Business::name);
  if (found == all.end()) Fail(std::string(name), "there is no such business");
  return *found;
}

// A full drawing on another sheet, just to measure it. kGrowth isn't in the result, so who draws
// with DrawBody must multiply by it.
Box Business::Reach(const Pen& pen, size_t index, int level) const {
  Pen sheet = pen.Another();
  sheet.now.palette = palette;
  Builder(sheet, level).Build(buildings[index]);
  return sheet.Reach();
}

void Business::DrawBody(Pen& pen, size_t index, int level, double x, double y, double size) const {
  Place place(pen, x, y, size * kGrowth[level - 1]);
  // Set after the Place, so that the palette goes back with it.
  pen.now.palette = palette;
  Builder(pen, level).Build(buildings[index]);
}

void Business::DrawBuilding(Pen& pen, size_t index, int level, Layer layer) const {
  Box reach = Reach(pen, index, level);
  double left = std::max(reach.left, -kWidest), right = std::min(reach.right, kWidest);
  Place place(pen, 0, 0, kGrowth[level - 1]);
  // Ground is the podium alone, Body is the building with what stands in front of it, and Both is
  // everything.
  if (layer != Layer::Body) podium.Draw(pen, level, left, right);
  if (layer == Layer::Ground) return;
  {
    // A scope of its own, so that the podium is dressed without the palette of the walls.
    Place colours(pen);
    pen.now.palette = palette;
    Builder(pen, level).Build(buildings[index]);
  }
  podium.Dress(pen, level, left, right);
}

void Business::DrawWhole(Pen& pen, Layer layer) const {
  if (layer != Layer::Body) podium.Draw(pen, kLevels, -kHalfPlot, kHalfPlot);
  if (layer == Layer::Ground) return;
  // The two at the sides come first, smaller and higher up, so that the front one covers their
  // edges.
  DrawBody(pen, onMap[1], kLevels, -62, 20, .62);
  DrawBody(pen, onMap[2], kLevels, 62, 20, .62);
  DrawBody(pen, onMap[0], kLevels, 0, -5, .84);
  podium.Dress(pen, kLevels, -kHalfPlot, kHalfPlot);
}

void Business::DrawSite(Pen& pen, double done) const {
  Box reach = Reach(pen, onMap[0], kLevels);
  // The tightest limit wins: a building 200 high and 160 wide gets .75 by its height, so it is 150
  // high, and at .4 done 60 of that is built. The growth of the last level is 1 and can be left
  // out.
  double size = std::min({1.05, 150 / reach.high, 176 / (reach.right - reach.left)});
  double top = reach.high * size, built = top * done;
  pen.Oval(0, -2, 106, 30, SHADE, 0, INK, .2);
  pen.Oval(0, 1, 102, 28, "earth", 0);
  pen.Oval(-3, 3, 90, 22, "earth+", 0, INK, .5);
  for (int side : {-1, 1}) pen.Block(side * 58, 4, 6, top * .96, 2, "yellow", 2.6);
  pen.Block(0, 4 + top * .9, 132, 7, 2, "wood", 2.6);
  {
    Place plan(pen);
    pen.now.look = Look::Plan;
    // The plan keeps what lies above the built height, and the walls reach 6 further up over it,
    // so no gap shows between them. The plank drawn next hides the seam.
    pen.KeepAbove(Pen::Level(built));
    DrawBody(pen, onMap[0], kLevels, 0, 6, size);
  }
  {
    Place walls(pen);
    pen.KeepBelow(Pen::Level(built + 6));
    DrawBody(pen, onMap[0], kLevels, 0, 6, size);
  }
  pen.Block(0, built + 2, 134, 7, 2, "wood", 2.8);
  pen.Thing("bricks", -44, built + 9, 26);
  pen.Thing("worker", 34, built + 8, 34);

  // The crane, with bricks on its rope.
  Girder(pen, {{74, 0}, {74, top + 26}}, 11, 6);
  Girder(pen, {{-30, top + 26}, {96, top + 26}}, 10, 5);
  pen.Line({{74, top + 44}, {-26, top + 28}}, INK, 2);
  pen.Line({{74, top + 44}, {94, top + 28}}, INK, 2);
  pen.Line({{74, top + 26}, {74, top + 44}}, INK, 5);
  // Rope and bricks go by the built height, so the load rises with the walls.
  pen.Line({{-18, top + 24}, {-18, built + 44}}, INK, 2.4);
  pen.Thing("bricks", -18, built + 30, 30);
  pen.Block(94, top + 16, 15, 15, 2, "slate", 3);

  pen.Thing("barrow", -82, -12, 42);
  pen.Thing("trafficcone", 62, -16, 26);
  pen.Thing("trafficcone", 88, -8, 26);
  pen.Thing("crate", 34, -20, 32);
}

void Business::DrawRuin(Pen& pen) const {
  constexpr int kLevel = 3;
  Box reach = Reach(pen, onMap[0], kLevel);
  double growth = kGrowth[kLevel - 1], width = (reach.right - reach.left) * growth;
  // The walls break at about 52 hundredths of the height. A reach of 100 by 100 is 92 wide at this
  // level, gets the size 1.3 and breaks near 62.
  double size = std::min(1.3, 160 / width), height = reach.high * growth * size * .52;
  pen.Oval(0, -2, 100, 28, SHADE, 0, INK, .26);
  pen.Oval(0, 1, 94, 25, "earth-", 0);
  pen.Oval(0, 2, 80, 19, "slate-", 0, INK, .35);
  {
    Place walls(pen);
    pen.now.look = Look::Soot;
    // The limit is asked for at each x. The last term tilts the break: 6 higher at -50 and 6 lower
    // at 50.
    pen.KeepBelow([height](double x) {
      return height + Broken({0, 14, -8, 20, 2, -16, 10, -4, 22, -12, 6, 0}, x, -90, 90) - x * .12;
    });
    DrawBody(pen, onMap[0], kLevel, 0, 6, size);
  }
  Beam(pen, -30, 8, -32, 0, 7, 54);
  Beam(pen, 44, 8, 26, 0, 7, 50);
  for (auto [x, y, rock] : {Lying{-74, 0, 34}, Lying{70, 0, 38}, Lying{-40, -8, 34}, Lying{50, -10, 30}})
    pen.Thing("rock", x, y, rock);
  pen.Thing(icon, 4, -16, 46, -24);
  pen.Thing("rock", -14, -18, 24);
  pen.Thing("rock", 26, -20, 28);
  pen.Thing("bricks", -62, -14, 22);
  for (auto [x, up, puff] : {Lying{-10, 26, 9}, Lying{4, 42, 13}, Lying{-4, 64, 8}})
    pen.Oval(x, height + up, puff, puff * .85, "slate", 0, INK, .4);
}

void Business::DrawPlot(Pen& pen) const {
  pen.Oval(0, -2, 98, 29, SHADE, 0, INK, .18);
  pen.Oval(0, 1, 94, 27, "earth", 0);
  pen.Oval(-2, 3, 84, 22, "sand", 0);
  // Nine posts on the far half of an oval: the outer ones stand at a height of 10, the middle one
  // at 26.
  for (int i = 0; i < 9; ++i) {
    double u = -1 + i / 4.;
    pen.Block(u * 80, 10 + 16 * std::sqrt(1 - u * u), 6, 16, 2, podium.edge, 2.2);
  }
  Path rope = Path().M(-80, 20).Q(-66, 42, 0, 40).Q(66, 42, 80, 20);
  pen.Draw(rope, NONE, 6);
  // The pen has no palette of this business here, so the colours are looked up by hand. ReadHead
  // has put in all three names.
  pen.Draw(rope, NONE, 3, Light(palette.at("trim")));
  for (int side : {-1, 1}) pen.Block(side * 34, 0, 8, 46, 2, "wood", 3);
  pen.Block(0, 34, 118, 66, 12, palette.at("roof"), 4);
  pen.Block(0, 41, 102, 52, 8, "cream", 2.6);
  pen.Thing(icon, 0, 46, 42);
  pen.Thing(podium.planter, -66, -10, 28);
  pen.Thing(podium.planter, 66, -10, 28, 0, true);
  pen.Thing("spade", 40, -12, 38, 14);
}

void Business::DrawFullBank(Pen& pen, int level) const {
  DrawBuilding(pen, 0, level);
  for (auto [x, y, size] : {Lying{-52, -6, 40}, Lying{50, -8, 42}, Lying{-30, -16, 32}})
    pen.Thing("sack", x, y, size);
  for (auto [x, y, size] : {Lying{22, -18, 22}, Lying{34, -24, 22}, Lying{8, -24, 22}, Lying{-8, -26, 20},
                            Lying{66, -18, 20}, Lying{-66, -18, 20}})
    pen.Thing("coin", x, y, size);
}

void Business::DrawDamagedBank(Pen& pen, int level) const {
  Box reach = Reach(pen, 0, level);
  double growth = kGrowth[level - 1], height = reach.high * growth;
  // No Place enlarges the podium here as in DrawBuilding, so its sides are multiplied by the
  // growth themselves.
  podium.Draw(pen, level, reach.left * growth, reach.right * growth);
  {
    Place walls(pen);
    pen.now.look = Look::Soot;
    pen.KeepBelow([height](double x) {
      // The teeth fall from left to right: for a height of 100 the limit is 142 at -70 and 44 at
      // 70, so the left side stays up and the right one is torn down.
      return height * .82 + Broken({60, 10, -6, 8, -22, -8, -34, -18, -46, -38, -52}, x, -70, 70);
    });
    DrawBody(pen, 0, level);
  }
  Beam(pen, -16, 34, 72, -26, 8, 52);
  Beam(pen, -10, 30, 106, -26, 8, 52);
  for (auto [x, size] : {std::pair{58, 34}, std::pair{34, 24}, std::pair{-64, 26}})
    pen.Thing("rock", x, -10, size);
  pen.Thing("coin", 14, -20, 26, 20);
  pen.Thing("flame", 48, height * .42, 34);
  pen.Thing("flame", -44, height * .2, 22);
  // Here the second number is a part of the height, not a distance above the break as in DrawRuin.
  for (auto [x, up, puff] : {Lying{50, .72, 10}, Lying{58, .86, 14}, Lying{48, 1.04, 9}})
    pen.Oval(x, height * up, puff, puff * .85, "slate", 0, INK, .45);
}
