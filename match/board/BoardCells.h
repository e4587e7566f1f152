#pragma once

#include <string>
#include <utility>

#include "engine/ui/Image.h"
#include "match/rules/GameTypes.h"

// A board as it lies there, whatever is played on it. Places are counted in cells from the upper left corner,
// and the whole board can be turned by quarters.
struct BoardCells {
  static constexpr float kCell = 66, kMiddle = 7;

  // Its cells, bases and middle, in place of what was there.
  static void Build(SceneObject& path, int theme, int turns);
  static Image& Put(SceneObject& path, const std::string& name, const std::string& art,
                    std::pair<float, float> place, float size, int turns);
  // From the board's middle.
  static Vec2 OnScreen(std::pair<float, float> place, int turns);
  // Where that token of a colour stands at an index of its path, or in its base.
  static Vec2 PlaceOf(EColor color, int token, int index, int turns);
  // Where a colour's column and home lie: 0 below, then with the clock.
  static int SideOf(EColor color, int turns) { return (int(color) + 5 - turns) % 4; }
  static std::pair<float, float> MiddleOfYard(EColor color);
};
