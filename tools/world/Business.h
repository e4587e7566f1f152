#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "tools/world/Pen.h"
#include "tools/world/Podium.h"
#include "tools/world/Sentence.h"

constexpr int kLevels = 4;

// What of a building is drawn. A new one can spring up from its ground.
enum class Layer { Ground, Body, Both };

// A business: its colours, its podium, and its buildings, which grow over four levels. On the map it's about
// 230 wide, and there it has a plot, a building site and, when all went wrong, a ruin.
struct Business {
  std::string name, icon;
  std::map<std::string, std::string> palette;  // "wall", "roof" and "trim"
  std::array<size_t, 3> onMap{};               // the building in front, then left and right of it
  Podium podium;
  std::vector<std::vector<Sentence>> buildings;
  // As the game's map has it.
  std::string slug;
  int sequence = 0;

  void DrawBuilding(Pen& pen, size_t index, int level, Layer layer = Layer::Both) const;

  // Three of the buildings share one podium.
  void DrawWhole(Pen& pen, Layer layer = Layer::Both) const;
  // Cleared, with a board and a fence.
  void DrawPlot(Pen& pen) const;
  // The finished building as a plan of light paper, and of it what is built already.
  void DrawSite(Pen& pen, double done) const;
  // Broken off and black with soot, its sign lying in front.
  void DrawRuin(Pen& pen) const;

  // A bank has a single building, which can also be full to the roof, or shot at.
  bool IsBank() const { return buildings.size() == 1; }
  void DrawFullBank(Pen& pen, int level) const;
  void DrawDamagedBank(Pen& pen, int level) const;

 private:
  // How far a building reaches at a level, on an empty sheet.
  Box Reach(const Pen& pen, size_t index, int level) const;
  // The building alone, without its ground and what stands in front.
  void DrawBody(Pen& pen, size_t index, int level, double x = 0, double y = 0, double size = 1) const;
};

std::vector<Business> ReadBusinesses(const std::string& file, const Colours& colours, const Things& things);
const Business& Named(const std::vector<Business>& all, std::string_view name);
