#pragma once

#include <gtest/gtest.h>

#include "app/SceneTransition.h"
#include "city/MapSceneController.h"
#include "city/StructureController.h"
#include "tests/driver/Driver.h"

// Taps a structure that may lie outside the screen: looks at it first, once nothing plays there any more that
// moves the view as well.
inline void TapInCity(Driver& game, const std::string& structure) {
  int quietFrames = 0;
  bool isQuiet = game.Until([&] {
    auto map = MapSceneController::Instance();
    bool plays = !map || map->IsHeld() || SceneTransition::Instance()->IsCovering();
    quietFrames = plays ? 0 : quietFrames + 1;
    return quietFrames > 3;
  });
  ASSERT_TRUE(isQuiet && game.Shows(structure));
  SceneObject& found = *game.Find(structure);
  game.In([&] { MapSceneController::Instance()->LookAt(*found.GetBelow<StructureController>()); });
  game.Play(2.5);
  game.Tap(structure);
}
