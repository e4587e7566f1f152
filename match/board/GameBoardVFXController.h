#pragma once

#include <functional>
#include <string>

#include "engine/core/SceneObject.h"

class Image;

// What bursts, glitters and flies over the board. Places count from its middle.
class GameBoardVFXController : public Component {
 public:
  // How long the sword swings before the blow falls.
  static constexpr double kSwing = 0.42;
  void Show_KillVFX(Vec2 place);
  // Somebody is killed without a fight: a double was broken.
  void ShowPuff(Vec2 place);
  // `last`: with this token the seat has brought all of them home.
  void Show_TokenReachedHomeVFX(Vec2 place, bool last);
  // The way home opens.
  void Show_BarricadeVFX(Image& lock);
  // What was won rises from the board and flies to its place on the screen.
  void FlyReward(const std::string& art, Vec2 from, SceneObject& to, std::function<void()> landed);
  // Stops and removes everything: what was still to come doesn't happen.
  void Clear();

 private:
  SceneObject* Show(const char* effect, Vec2 place, double seconds);
};
