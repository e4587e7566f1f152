/*
 * Turns the sentences of one building into strokes of the pen. Build lets through the sentences
 * meant for its level. Say unpacks one of them into the members, looks its name up in the table
 * and calls the part's method, which takes its size, colours and words from those members. A
 * sentence that names a body part replaces the list of bodies, and the roofs, doors and windows
 * after it go onto that list, so the order of the sentences matters.
 */
#include "tools/world/Builder.h"

#include <algorithm>
#include <cmath>
#include <numbers>

// Each row fills one of the two pointers, and Say tells by the second whether a part belongs to a
// body. Eight roof names share one method, with only `name` to tell them apart.
const std::map<std::string, Builder::Part, std::less<>>& Builder::Parts() {
  using B = Builder;
  constexpr Belonging none = nullptr;
  static const std::map<std::string, Part, std::less<>> parts = {
      // What stands.
      {"box", {&B::Box, none, "pattern shape bare", true}},
      {"drum", {&B::Drum, none, "pattern shape bare", true}},
      {"wall", {&B::Wall, none, "pattern shape", true}},
      {"deck", {&B::Deck, none, "", true}},
      {"slab", {&B::Slab, none, "", true}},
      {"posts", {&B::Posts, none, "open", true}},
      {"pool", {&B::Pool, none, "", true}},
      {"spot", {&B::Spot, none, "", true}},
      {"chute", {&B::Chute, none, "left", true}},
      // What covers it.
      {"hip", {nullptr, &B::Roof, "pattern"}},
      {"steep", {nullptr, &B::Roof, "pattern"}},
      {"cone", {nullptr, &B::Roof, "pattern"}},
      {"hat", {nullptr, &B::Roof, "pattern"}},
      {"swoop", {nullptr, &B::Roof, "pattern"}},
      {"dome", {nullptr, &B::Roof, "pattern"}},
      {"kettle", {nullptr, &B::Roof, "pattern"}},
      {"onion", {nullptr, &B::Roof, "pattern"}},
      {"gable", {nullptr, &B::Gable}},
      {"flat", {nullptr, &B::Flat}},
      {"crenel", {nullptr, &B::Crenel}},
      {"pediment", {nullptr, &B::Pediment, "thing"}},
      {"tent", {nullptr, &B::Tent}},
      {"knob", {nullptr, &B::Knob}},
      {"flag", {nullptr, &B::Flag}},
      {"chimney", {nullptr, &B::Chimney}},
      // What its front has.
      {"door", {nullptr, &B::Door}},
      {"gate", {nullptr, &B::Gate, "arch shut"}},
      {"win", {nullptr, &B::Windows, "arch round square wide slit bare"}},
      {"awning", {nullptr, &B::Awning}},
      {"columns", {nullptr, &B::Columns}},
      {"balcony", {nullptr, &B::Balcony}},
      {"spiral", {nullptr, &B::Spiral}},
      {"pips", {nullptr, &B::Pips}},
      {"clock", {nullptr, &B::Clock}},
      {"banner", {nullptr, &B::Banner, "thing"}},
      {"lights", {nullptr, &B::Lights}},
      {"hatch", {nullptr, &B::Hatch, "thing"}},
      {"trim", {nullptr, &B::Trim}},
      {"hang", {nullptr, &B::Hang, "thing"}},
  };
  return parts;
}

void Builder::Build(const std::vector<Sentence>& sentences) {
  for (auto& sentence : sentences)
    if (sentence.low <= level && level <= sentence.high) Say(sentence);
}

void Builder::Say(const Sentence& said) {
  // Levels count from 1 and the values of a sentence from 0, so level 3 takes the third x and the
  // third y of a pair.
  size_t now = size_t(level) - 1;
  auto point = [now](const Sentence::Pair& pair) { return Point{pair[0][now], pair[1][now]}; };
  name = said.name;
  // The bodies read the size without asking whether there is one, so a part marked needsSize must
  // come with it.
  size = said.size ? std::optional(point(*said.size)) : std::nullopt;
  offset = said.offset ? point(*said.offset) : Point();
  numbers.clear();
  for (auto& number : said.numbers) numbers.push_back(number[now]);
  colours = said.colours;
  words = said.words;

  struct Aside {
    Point at;
    bool isMirrored = false;
  };
  std::vector<Aside> spots = {{offset}};
  // An aside takes the place of the offset and makes two spots: 40 and 5 give (-40, 5) and a
  // mirrored (40, 5).
  if (said.aside) {
    auto [x, y] = point(*said.aside);
    spots = {{{-x, y}}, {{x, y}, true}};
  }
  auto part = Parts().find(name);
  if (part != Parts().end() && part->second.belonging) {
    // The bodies stay in the list, so several roofs and windows can follow one another. Without a
    // body nothing is drawn.
    for (auto& body : bodies)
      for (auto& spot : spots) (this->*part->second.belonging)(body, spot.at.x, spot.at.y);
    return;
  }
  Points feet;
  if (said.standsAbove)
    for (auto& body : bodies) feet.push_back({body.x, body.top});
  // A sentence that doesn't stand above, or finds no body to stand on, starts from the ground at
  // 0, 0.
  if (feet.empty()) feet = {{}};
  std::vector<Body> made;
  // Feet and spots multiply: an aside on top of two towers makes four bodies.
  for (auto& foot : feet)
    for (auto& spot : spots) {
      double x = foot.x + spot.at.x, y = foot.y + spot.at.y;
      // A name that isn't in the table is drawn as a thing. The mirrored one of a pair turns the
      // other way, so that both lean alike.
      if (part == Parts().end())
        pen.Thing(name, x, y, Number(60), said.turn[now] * (spot.isMirrored ? -1 : 1),
                  spot.isMirrored || Says("flip"), Colour(0, ""));
      else if (auto body = (this->*part->second.body)(x, y))
        made.push_back(*body);
    }
  // A thing leaves the list as it is, so a roof named after it still finds the bodies before it.
  if (part != Parts().end()) bodies = std::move(made);
}

// The first word that is a pattern wins, wherever it stands among the others.
std::string Builder::Pattern(const std::string& otherwise) const {
  auto found = std::ranges::find_if(words, Body::HasPattern);
  return found == words.end() ? otherwise : *found;
}
std::string Builder::Shape() const {
  auto found = std::ranges::find_if(words, Body::HasShape);
  return found == words.end() ? "wall" : *found;
}
bool Builder::Says(std::string_view word) const {
  return std::ranges::count(words, word) > 0;
}

std::optional<Body> Builder::Box(double x, double y) {
  auto [w, h] = *size;
  std::string pattern = Pattern(level == 1 ? "plank" : level == 2 ? "masonry" : "plain");
  Body body(x, y, w, h, Shape());
  body.Draw(pen, {level == 1 && colours.empty() ? "wood" : Colour(0, "wall"), pattern, Colour(1, "white")});
  if (pattern == "panes") return body;
  // Only a body on the ground gets a stone foot, not one on top of another. Heights on a body are
  // parts of 1, so 7 / h is 7 units: a tenth of a body 70 high.
  if (y <= 2 && level > 1) pen.Shape(body.Slice(-1.03, 1.03, 0, 7 / h), "stone", 3);
  // The cornice reaches from 4 below the top to 3 above it, and 4 past each side.
  if (level > 2 && !Says("bare")) pen.Block(x, y + h - 4, 2 * body.HalfWidth(1) + 8, 7, 3, WhiteOrGold(), 3);
  return body;
}

std::optional<Body> Builder::Drum(double x, double y) {
  auto [w, h] = *size;
  std::string pattern = Pattern(level == 1 ? "plank" : "plain");
  Body body(x, y, w, h, Shape(), true);
  body.Draw(pen, {Colour(0, "wall"), pattern, Colour(1, "white")});
  if (level > 2 && !Says("bare") && pattern != "panes")
    pen.Shape(body.Slice(-1.04, 1.04, 1 - 6 / h, 1), WhiteOrGold(), 3);
  // The upper row hangs lower in the middle than at its ends, so the next body starts half a sag
  // down and seems to stand on the round top.
  body.top = y + h - body.sag * .5;
  return body;
}

std::optional<Body> Builder::Wall(double x, double y) {
  Body body(x, y, size->x, size->y);
  return body.Draw(pen, {Colour(0, "wall"), Pattern("plain"), Colour(1, "white")});
}

// A platform on posts, its boards seen from above.
std::optional<Body> Builder::Deck(double x, double y) {
  auto [w, h] = *size;
  std::string colour = Colour(0, "wood");
  // Two posts at least, because the loop divides by the gaps between them. A width of 120 gives 4
  // posts and 8 boards.
  int posts = std::max(2, int(std::lrint(w / 34))), boards = int(w / 14);
  for (int i = 0; i < posts; ++i) pen.Block(x - w * .44 + w * .88 * i / (posts - 1), y, 7, h, 2, "oak", 3);
  pen.Shape(
      {{x - w / 2, y + h}, {x - w / 2 + 8, y + h + 12}, {x + w / 2 - 8, y + h + 12}, {x + w / 2, y + h}},
      colour, 3.5);
  pen.Block(x, y + h - 7, w, 8, 2, Dark(colour), 3.5);
  for (int i = 1; i < boards; ++i) {
    // The seams lean inwards with the sides of the deck: at a width of 120 the first runs from -45
    // in front to -39 at the back.
    double u = -1 + 2. * i / boards;
    pen.Line({{x + u * w / 2, y + h + 1}, {x + u * (w / 2 - 8), y + h + 11}}, Dark(colour), 1.6, .6);
  }
  // The boards are 12 deep on the picture, so what comes next stands in their middle.
  return Body(x, y, w, h + 6);
}

// A podium with its top seen from above.
std::optional<Body> Builder::Slab(double x, double y) {
  auto [w, h] = *size;
  std::string colour = Colour(0, "stone");
  pen.Block(x, y, w, h + 7, 6, colour, 4);
  pen.Block(x, y, w, h, 5, Dark(colour), 0, INK, .55);
  // The outline once more, since the darker front has covered its inner half.
  pen.Block(x, y, w, h + 7, 6, NONE, 4);
  return Body(x, y, w, h + 3);
}

// An open hall: posts, with what stands behind them in shade.
std::optional<Body> Builder::Posts(double x, double y) {
  auto [w, h] = *size;
  // The posts are spread over n - 1 gaps, so the number must be 2 or more. At a width of 110 three
  // of them stand at -50, 0 and 50.
  int n = int(Number(3));
  if (!Says("open")) pen.Block(x, y, w - 8, h, 2, Colour(1, "choco"), 0, INK, .85);
  for (int i = 0; i < n; ++i)
    pen.Block(x - w / 2 + 5 + (w - 10) * i / (n - 1), y, level < 3 ? 8 : 10, h, 3,
              Colour(0, level < 3 ? "wood" : "white"), 3);
  return Body(x, y, w, h);
}

std::optional<Body> Builder::Pool(double x, double y) {
  auto [w, h] = *size;
  pen.Oval(x, y + h / 2 - 3, w / 2, h / 2, level < 4 ? Colour(1, "stone-") : "gold-", 4);
  pen.Oval(x, y + h / 2, w / 2, h / 2, level < 4 ? Colour(1, "white") : "gold", 3);
  pen.Oval(x, y + h / 2 - 2, w / 2 - 7, h / 2 - 5, Colour(0, "water"), 2.5);
  for (auto [u, v] : {Point{-.2, .1}, Point{.18, -.16}, Point{.05, .22}}) {
    double wx = x + u * w, wy = y + h / 2 + v * h;
    pen.Draw(Path().M(wx - 7, wy).Q(wx - 3, wy + 4, wx, wy).Q(wx + 3, wy - 4, wx + 7, wy), NONE, 2, WHITE,
             .8);
  }
  // The body is smaller than the pool and lies within it, so that what stands on it is in the
  // water and not on the rim.
  return Body(x, y + h * .3, w * .7, 4);
}

// Nothing to see: a place for doors and roofs on a thing.
std::optional<Body> Builder::Spot(double x, double y) {
  return Body(x, y, size->x, size->y);
}

// A water slide: from the top, out to the side and down.
std::optional<Body> Builder::Chute(double x, double y) {
  auto [w, h] = *size;
  std::string colour = Colour(0, "blue");
  // Each sideways step below is a part of `out`, so its sign alone turns the whole slide to the
  // left.
  double side = Says("left") ? -1 : 1, wide = Number(15), out = side * w;
  pen.Block(x + out * .45, y, 5, h * .5, 1, "slate", 2.5);
  pen.Block(x + out * .95, y, 5, h * .68, 1, "slate", 2.5);
  Path path;
  path.M(x, y + h)
      .C(x + out * .9, y + h, x + out * 1.15, y + h * .62, x + out * .55, y + h * .5)
      .C(x + out * .1, y + h * .38, x + out * .4, y + 5, x + out, y + 5);
  // One path, drawn from wide to narrow: at 15 the edge is 21 wide, then come 15, 8.25 and 3. In
  // another order the wide strokes would hide the narrow ones.
  pen.Draw(path, NONE, wide + 6);
  pen.Draw(path, NONE, wide, Full(colour));
  pen.Draw(path, NONE, wide * .55, Light(colour));
  pen.Draw(path, NONE, wide * .2, WHITE, .9);
  // No body comes back, so the list is empty after a chute, and a roof or door needs a new body
  // first.
  return {};
}
