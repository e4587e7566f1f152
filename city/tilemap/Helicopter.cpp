/*
 * Flies a helicopter tile along a route of legs, again and again. `OnStart` turns the route's text
 * into legs with their vectors and tiles, then starts `StartAnimation`, which stands, waits and
 * hands over to `StartEngine` for each flight. Both go by `previousPosition`, which isn't set back
 * in between, so a flight starts where the last one landed.
 */
#include "city/tilemap/Helicopter.h"

#include "base/Log.h"
#include "city/tilemap/CityBeat.h"
#include "engine/template/Templates.h"

COMPONENT(Helicopter);

namespace {

constexpr float kTurns = 12;  // pictures of the rotor a second

TileLayer::Cell VectorOf(HelicopterMoveDirection direction) {
  using enum HelicopterMoveDirection;
  switch (direction) {
    case Left:
      return {-1, 0};
    case Right:
      return {1, 0};
    case Down:
    case Forward:
      return {0, -1};
    case Up:
    case BackWard:
      return {0, 1};
  }
  return {};
}

}  // namespace

// It always shows us its side.
std::shared_ptr<const Tile> Helicopter::TileOf(HelicopterMoveDirection direction, bool isStill) const {
  using Art = std::vector<std::string>;
  Tile tile{
      .name = "helicopter",
      .art = isStill ? Art{"CityLife/flyside.png"} : Art{"CityLife/flyside.png", "CityLife/flyside2.png"},
      .speed = kTurns,
      .density = density,
      .below = kBelowFoot / density,
      .isMirrored = direction == HelicopterMoveDirection::Left};
  return std::make_shared<Tile>(tile);
}

void Helicopter::ReadRoute() {
  for (size_t i = 0; i + 2 <= route.size(); i += 2) {
    HelicopterPathUnit leg;
    // A leg that can't be read ends the reading, but the legs before it stay and are flown.
    if (!FieldReader::Parse(route[i], leg.movedirection) || !FieldReader::Parse(route[i + 1], leg.unitPath))
      return Log::Error("{}: {} {} is no leg of a route", Description(), route[i], route[i + 1]);
    leg.directionVector = VectorOf(leg.movedirection);
    leg.helicopterTileAtThatDirection = TileOf(leg.movedirection, false);
    path.push_back(leg);
  }
}

void Helicopter::OnStart() {
  ReadRoute();
  previousPosition = {int(startPosition.x), int(startPosition.y)};
  StartAnimation();
}

Routine Helicopter::StartAnimation() {
  // Without legs the routine ends at once and no tile is drawn.
  while (!path.empty()) {
    if (visible) Get<TileLayer>()->SetTile(previousPosition, TileOf(HelicopterMoveDirection::Up, true));
    co_await Seconds(waitBeforeFlyingAgain);
    isFlying = true;
    co_await StartEngine();
    isFlying = false;
  }
}

Routine Helicopter::StartEngine() {
  int rounds = 0;
  for (size_t leg = 0; leg < path.size();) {
    for (int step = 0; step < path[leg].unitPath; ++step) {
      Move(path[leg]);
      co_await Seconds(path[leg].helicopterSpeedAtThatDirection);
      // After its own pause it also waits for the beat, so that its steps fall on it.
      co_await Until([] { return CityBeat::IsNow(); });
    }
    // True on the last leg before the landing. With six legs and two extra rounds, leg 4 leads
    // back to leg 1 twice: legs 1 to 4 are flown three times between leg 0 and leg 5.
    bool isRoundOver = leg + 2 == path.size();
    if (isRoundOver && rounds < numberOfRotationBeforeLand) {
      ++rounds;
      leg = 1;
    } else {
      ++leg;
    }
  }
}

void Helicopter::Move(const HelicopterPathUnit& leg) {
  auto layer = Get<TileLayer>();
  layer->SetTile(previousPosition, nullptr);
  previousPosition.x += leg.directionVector.x;
  previousPosition.y += leg.directionVector.y;
  if (visible) layer->SetTile(previousPosition, leg.helicopterTileAtThatDirection);
}
