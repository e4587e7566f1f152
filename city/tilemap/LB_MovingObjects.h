#pragma once

#include <vector>

#include "engine/ui/World.h"

// Walks a figure along the cells of the tile layer that it is a child of, looks where it goes, rests once in
// a round, and begins again at the first cell: a way that shall not end in a leap leads back there.
class LB_MovingObjects : public Component {
 public:
  float MoveSpeed = 0.035f;       // units for a step; not more than 0.2, or it could miss a cell for ever
  double UpdateTime = 0;          // seconds between steps, at least
  std::vector<int> PatrolPoints;  // cells: x and y of each
  int startIndex = 0;
  int pauseIndex = -1;  // the leg on which it rests
  double PauseTime = 0;
  bool ShallFlip = true;  // mirrors it when it turns round
  bool UpdateObject = true;
  TEMPLATE_FIELDS(PatrolPoints)
  OPTIONAL_FIELDS(MoveSpeed, UpdateTime, startIndex, pauseIndex, PauseTime, ShallFlip, UpdateObject)

 private:
  void OnStart() override;
  void OnBeat() override;
  void Step();
  void BeginLeg();
  Vec2 PointAt(int index) const;
  int Count() const { return int(PatrolPoints.size() / 2); }

  Ref<TileLayer> RenderTileMap;
  int index = 0;  // of the leg
  Vec2 P1Vec, P2Vec;
  double Timer = 0, pauseTimer = 0;
};
