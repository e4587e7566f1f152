/*
 * Moves bird tiles over a tile layer in steps of whole cells. `OnStart` builds one tile that the
 * whole flock shares and starts `Fly`, a routine that goes through the birds beat by beat and
 * sends back those that have come too far.
 */
#include "city/tilemap/FlyingObjects.h"

#include <cmath>

#include "city/tilemap/CityBeat.h"
#include "engine/template/Templates.h"

COMPONENT(FlyingObjects);

namespace {
constexpr int kNear = 50;  // cells around its start where a bird comes anew
}  // namespace

Bird::Bird(TileLayer& layer, std::shared_ptr<const Tile> tile, TileLayer::Cell start,
           TileLayer::Cell direction, double refreshTime)
    : tilemapLayer(layer),
      selectedAnimatedTileForBird(std::move(tile)),
      startPosition(start),
      previousPosition(start),
      direction(direction),
      refreshTime(refreshTime) {
  tilemapLayer.SetTile(start, selectedAnimatedTileForBird);
}

void Bird::FlyTo(TileLayer::Cell cell) {
  tilemapLayer.SetTile(previousPosition, nullptr);
  previousPosition = cell;
  tilemapLayer.SetTile(cell, selectedAnimatedTileForBird);
}

void Bird::Move(double seconds) {
  _redrawTimer += seconds;
  if (_redrawTimer < refreshTime) return;
  // What the timer has beyond `refreshTime` is dropped, so a step takes a whole number of calls.
  _redrawTimer = 0;
  FlyTo({previousPosition.x + direction.x, previousPosition.y + direction.y, previousPosition.z});
}

double Bird::Distance() const {
  return std::hypot(previousPosition.x - startPosition.x, previousPosition.y - startPosition.y);
}

void Bird::Reset(Random& random) {
  // One offset from -50 to 49 serves both x and y, so birds come back on a diagonal through their
  // start, at most 71 cells away: less than the default `resetDistance` of 80.
  int away = random.Below(2 * kNear) - kNear;
  FlyTo({startPosition.x + away, startPosition.y + away, startPosition.z});
}

void FlyingObjects::OnStart() {
  for (auto& picture : art) picture = "CityLife/" + picture + ".png";
  auto tile = std::make_shared<Tile>(Tile{.name = "bird",
                                          .art = art,
                                          .speed = animationSpeed,
                                          .density = density,
                                          .below = kBelowFoot / density});
  // Two numbers make a bird; an odd last one is left out.
  for (size_t i = 0; i + 2 <= birds.size(); i += 2)
    flock.emplace_back(*Get<TileLayer>(), tile, TileLayer::Cell{birds[i], birds[i + 1]},
                       TileLayer::Cell{int(direction.x), int(direction.y)}, birdMovingSpeed);
  Fly();
}

Routine FlyingObjects::Fly() {
  while (true) {
    for (auto& bird : flock) {
      bird.Move(CityBeat::kSeconds);
      if (bird.Distance() < resetDistance) continue;
      bird.Reset(random);
      // This wait holds up the whole flock: no other bird moves until it is over.
      co_await Seconds(birdsResetInterval);
    }
    co_await Until([] { return CityBeat::IsNow(); });
  }
}
