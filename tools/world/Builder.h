#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "tools/world/Body.h"
#include "tools/world/Sentence.h"

// Draws the sentences of one building at a level. The level dresses by itself: planks at first, then painted
// walls on stone, white cornices, and at last gold.
class Builder {
 public:
  Builder(Pen& pen, int level) : pen(pen), level(level) {}
  void Build(const std::vector<Sentence>& sentences);

  // A body stands on the ground or on another one. What belongs to a body is drawn on all bodies named last.
  using Bodily = std::optional<Body> (Builder::*)(double x, double y);
  using Belonging = void (Builder::*)(Body& body, double dx, double dy);
  struct Part {
    Bodily body = nullptr;
    Belonging belonging = nullptr;
    const char* words = "";  // that it understands: some of its own, or every "pattern", "shape" or "thing"
    bool needsSize = false;
  };
  static const std::map<std::string, Part, std::less<>>& Parts();

 private:
  void Say(const Sentence& sentence);

  // What the sentence says at this level, or else what suits the part.
  double Number(double otherwise) const { return numbers.empty() ? otherwise : numbers[0]; }
  std::string Colour(size_t index, const std::string& otherwise) const {
    return colours.size() > index ? colours[index] : otherwise;
  }
  std::string Pattern(const std::string& otherwise) const;
  std::string Shape() const;
  bool Says(std::string_view word) const;
  std::string WhiteOrGold() const { return level < 4 ? "white" : "gold"; }

  // Bodies.
  std::optional<Body> Box(double x, double y);
  std::optional<Body> Drum(double x, double y);
  std::optional<Body> Wall(double x, double y);
  std::optional<Body> Deck(double x, double y);
  std::optional<Body> Slab(double x, double y);
  std::optional<Body> Posts(double x, double y);
  std::optional<Body> Pool(double x, double y);
  std::optional<Body> Spot(double x, double y);
  std::optional<Body> Chute(double x, double y);
  // Roofs.
  void Roof(Body& body, double dx, double dy);
  void Gable(Body& body, double dx, double dy);
  void Flat(Body& body, double dx, double dy);
  void Crenel(Body& body, double dx, double dy);
  void Pediment(Body& body, double dx, double dy);
  void Tent(Body& body, double dx, double dy);
  void Knob(Body& body, double dx, double dy);
  void Flag(Body& body, double dx, double dy);
  void Chimney(Body& body, double dx, double dy);
  // What hangs on the front.
  void Door(Body& body, double dx, double dy);
  void Gate(Body& body, double dx, double dy);
  void Windows(Body& body, double dx, double dy);
  void Awning(Body& body, double dx, double dy);
  void Columns(Body& body, double dx, double dy);
  void Balcony(Body& body, double dx, double dy);
  void Spiral(Body& body, double dx, double dy);
  void Pips(Body& body, double dx, double dy);
  void Clock(Body& body, double dx, double dy);
  void Banner(Body& body, double dx, double dy);
  void Lights(Body& body, double dx, double dy);
  void Hatch(Body& body, double dx, double dy);
  void Trim(Body& body, double dx, double dy);
  void Hang(Body& body, double dx, double dy);

  Pen& pen;
  int level;
  std::vector<Body> bodies;  // named last
  // Of the sentence that is being said.
  std::string name;
  std::optional<Point> size;
  Point offset;
  std::vector<double> numbers;
  std::vector<std::string> colours, words;
};
