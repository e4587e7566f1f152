/*
 * Moves one tile over roads given as boxes of cells. `Tick` waits while the way is blocked,
 * gathers time and calls `Step`, which takes the old tile away, works out the new cell from the
 * road and the offsets in it, and goes forward or backward. These two paint that cell first and
 * then set offsets and direction for the next step.
 */
#include "city/tilemap/Vehicle.h"

namespace {

constexpr int kRoad = 5;                      // cells; less is none
constexpr int kSees = 19;                     // cells ahead
constexpr int kRightward = 3, kLeftward = 1;  // lanes of a horizontal road, from below
constexpr int kUpward = 1, kDownward = 3;     // of a vertical one, from the left
constexpr int kAfterCorner = 2;               // where a chain goes on

}  // namespace

Vehicle::Vehicle(TileLayer& layer, const Looks& looks, Random& random, double RefreshTime)
    : layer(layer), looks(looks), random(random), RefreshTime(RefreshTime) {
  TakeLook();
}

void Vehicle::SetRoad(const GridTransform& road, bool forward) {
  roads = {road};
  switchDirection = forward;
}

void Vehicle::SetConnectedRoad(std::vector<GridTransform> chain) {
  roads = std::move(chain);
  isChain = true;
}

void Vehicle::SetCurrentPos(int x, int y) {
  currentPosX = x;
  currentPosY = y;
}

void Vehicle::TakeLook() {
  look = looks.empty() ? nullptr : &looks[size_t(random.Below(int(looks.size())))];
}

bool Vehicle::IsBlocked() const {
  if (direction.x == 0 && direction.y == 0) return false;  // it hasn't set out yet
  for (int k = 1; k <= kSees; ++k)
    if (layer.TileAt({CurrentPos.x + k * direction.x, CurrentPos.y + k * direction.y, CurrentPos.z}))
      return true;
  return false;
}

void Vehicle::Tick(double seconds) {
  stopMovement = IsBlocked();
  if (stopMovement) return;
  RedrawTimer += seconds;
  if (RedrawTimer < RefreshTime) return;
  // With beats of 0.5 and a `RefreshTime` of 0.75, it steps on beats 2, 3, 5 and 6.
  RedrawTimer -= RefreshTime;  // or each step would wait for the next beat
  Step();
}

void Vehicle::Step() {
  if (roads.empty()) return;
  const GridTransform& road = roads[CurrentRoadIndex];
  // Width decides first: a box five or more cells wide is horizontal, however high it is, so a
  // vertical road must be narrower.
  bool isHorizontal = road.sizeX >= kRoad;
  if (!isHorizontal && road.sizeY < kRoad) return;
  // Without the check, a vehicle that painted nothing would empty a cell that isn't its own.
  if (isPainted) layer.SetTile(CurrentPos, nullptr);
  CurrentPos = {road.positionX + currentPosX, road.positionY + currentPosY, road.positionZ};
  if (switchDirection)
    StepForward(isHorizontal);
  else
    StepBackward(isHorizontal);
}

void Vehicle::Paint(MovingObjectTiles::Side side) {
  isPainted = visible && look && look->Tiles.size() > size_t(side);
  if (isPainted) layer.SetTile(CurrentPos, look->Tiles[size_t(side)]);
}

void Vehicle::StepForward(bool isHorizontal) {
  const GridTransform& road = roads[CurrentRoadIndex];
  Paint(isHorizontal ? MovingObjectTiles::Right : MovingObjectTiles::Up);
  int &along = isHorizontal ? currentPosX : currentPosY, &lane = isHorizontal ? currentPosY : currentPosX;
  lane = isHorizontal ? kRightward : kUpward;
  direction = isHorizontal ? TileLayer::Cell{1, 0} : TileLayer::Cell{0, 1};
  if (++along < (isHorizontal ? road.sizeX : road.sizeY)) return;
  // Between roads of different kinds the offsets swap roles: from a horizontal road onto a
  // vertical one, this 2 is the x and the lane's 3 the y of the first cell; the lane is set after
  // painting it.
  along = isChain ? kAfterCorner : 0;
  if (++CurrentRoadIndex < roads.size()) return;
  CurrentRoadIndex = 0;
  TakeLook();
}

void Vehicle::StepBackward(bool isHorizontal) {
  const GridTransform& road = roads[CurrentRoadIndex];
  Paint(isHorizontal ? MovingObjectTiles::Left : MovingObjectTiles::Down);
  int &along = isHorizontal ? currentPosX : currentPosY, &lane = isHorizontal ? currentPosY : currentPosX;
  lane = isHorizontal ? kLeftward : kDownward;
  direction = isHorizontal ? TileLayer::Cell{-1, 0} : TileLayer::Cell{0, -1};
  if (--along > 0) return;
  // Backward it stays on the same road; only forward steps go along a chain.
  along = isHorizontal ? road.sizeX : road.sizeY;
  TakeLook();
}
