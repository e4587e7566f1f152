/*
 * Turns world units into the screen's through a camera, sizes sprites from their pictures and
 * paints a grid of tiles. SetTile is the one way into the layer's sorted map and keeps `moving`,
 * the count of cells with several pictures, in step with it. OnBeat uses that count to look for
 * changes that need a redraw. Draw walks the map, then the tiles that are fading out.
 */
#include "engine/ui/World.h"

#include <cmath>

#include "base/Log.h"
#include "engine/core/Run.h"
#include "engine/core/Stage.h"
#include "engine/draw/Canvas.h"
#include "engine/template/Templates.h"
#include "engine/ui/Image.h"

COMPONENT(Camera);
WIDGET("tiles", TileLayer);

namespace {

constexpr int kLargestBox = 1000;  // cells along a side; more is a slip

SceneObject& BuildWorld(SceneObject& object, FieldReader&) {
  object.beginsWorld = true;
  return object;
}
const TemplateElement world("world", BuildWorld);

SceneObject& BuildSprite(SceneObject& object, FieldReader&) {
  object.Add<Image>();
  object.Add<Sprite>();
  return object;
}
const TemplateElement sprite("sprite", BuildSprite);

}  // namespace

void Camera::SetSize(float to) {
  if (size == to) return;
  size = to;
  Of<Stage>().Changed();
}

Affine Camera::ToScreen() const {
  Vec2 screen = Of<Stage>().ScreenSize(), eye = Object().WorldPosition();
  // The size divides here and mustn't be 0. A screen 1000 high at size 5 gives 1000 / 10 = 100 to
  // a unit, on both axes.
  float unit = screen.y / (2 * size);
  return {unit, 0, 0, unit, screen.x / 2 - eye.x * unit, screen.y / 2 - eye.y * unit};
}

Rect Camera::Seen() const {
  Vec2 screen = Of<Stage>().ScreenSize(), low = ScreenToWorld({0, 0}), high = ScreenToWorld(screen);
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void Sprite::Stand(const std::string& art, Vec2 at) {
  foot = at;
  Get<Image>()->SetArt(art);
  Place();
}

// `foot` counts down from the top, the pivot up from the bottom. A picture of 424 by 400 with its
// foot at 212 390 and a density of 80 becomes 5.3 by 5 units, with the pivot at 0.5, 0.025.
void Sprite::Place() {
  Vec2 size = Get<Image>()->NativeSize();
  if (size == Vec2{}) return;
  Vec2 on = foot == Vec2{} ? Vec2{size.x / 2, size.y} : foot;
  Object().SetSize(size * (1 / density));
  Object().SetPivot({on.x / size.x, 1 - on.y / size.y});
}

void TileLayer::OnCreate() {
  // Five entries make a box: "places/road 0 0 10 1" fills cells 0 to 9 of row 0. A box that can't
  // be read ends the loop, but those before it stay.
  for (size_t i = 0; i + 5 <= cells.size(); i += 5) {
    int box[4] = {};
    bool fine = true;
    for (size_t k = 0; k < 4; ++k) fine = fine && FieldReader::Parse(cells[i + 1 + k], box[k]);
    fine = fine && std::max(box[2], box[3]) <= kLargestBox;
    if (!fine) return Log::Error("{}: {} needs a cell, a width and a height", Description(), cells[i]);
    auto tile = std::make_shared<Tile>(Tile{cells[i], {cells[i]}});
    for (int x = 0; x < box[2]; ++x)
      for (int y = 0; y < box[3]; ++y) SetTile({box[0] + x, box[1] + y}, tile);
  }
}

void TileLayer::SetTile(Cell cell, std::shared_ptr<const Tile> tile) {
  auto found = placed.find(Key(cell));
  if (found != placed.end()) {
    if (found->second.tile == tile) return;
    // Has to come before the move below, which would leave the old pictures empty and the count
    // too high.
    moving -= found->second.pictures.size() > 1;
    if (fades > 0 && !tile)
      leaving.push_back({PlaceOf(cell), std::move(found->second), Of<Stage>().Time() + fades});
    placed.erase(found);
  } else if (!tile) {
    return;
  }
  if (tile) {
    Placed now{tile, {}};
    for (auto& art : tile->art)
      if (auto picture = ArtStore::Find(art)) now.pictures.push_back(picture);
    moving += now.pictures.size() > 1;
    placed.emplace(Key(cell), std::move(now));
  }
  Changed();
}

std::shared_ptr<const Tile> TileLayer::TileAt(Cell cell) const {
  auto found = placed.find(Key(cell));
  return found == placed.end() ? nullptr : found->second.tile;
}

TileLayer::Cell TileLayer::CellAt(Vec2 point) const {
  // Rounds down, not towards zero: with a side of 2, x = -0.5 lies in cell -1.
  return {int(std::floor(point.x / side)), int(std::floor(point.y / side))};
}

bool TileLayer::Touches(Vec2 point) const {
  return TileAt(CellAt(point)) != nullptr;
}

size_t TileLayer::Step(const Placed& p, double time) {
  // At 4.2 seconds and 2 pictures a second, the last of three shows: 8 % 3 = 2. Needs at least one
  // picture.
  return size_t(time * p.tile->speed) % p.pictures.size();
}

void TileLayer::OnBeat() {
  // Comes before the erasing, so that the last tile to go still gets a redraw without it.
  if (!leaving.empty()) Changed();
  std::erase_if(leaving, [](auto& one) { return one.gone <= Of<Stage>().Time(); });
  if (moving == 0) return;
  double now = Of<Stage>().Time(), before = now - Of<Stage>().BeatDelta();
  for (auto& [key, p] : placed)
    if (p.pictures.size() > 1 && Step(p, now) != Step(p, before)) return Changed();
}

void TileLayer::Draw(Canvas& canvas, const DrawPlace& view) const {
  for (auto& [key, p] : placed) Draw(canvas, view, PlaceOf({std::get<2>(key), -std::get<1>(key)}), p, 1);
  for (auto& one : leaving)
    Draw(canvas, view, one.corner, one.placed, float((one.gone - Of<Stage>().Time()) / fades));
}

void TileLayer::Draw(Canvas& canvas, const DrawPlace& view, Vec2 corner, const Placed& p,
                     float opacity) const {
  if (p.pictures.empty()) return;
  const Art& art = *p.pictures[Step(p, Of<Stage>().Time())];
  Vec2 size = art.size * (p.tile->density > 0 ? 1 / p.tile->density : side / art.size.x);
  float middle = corner.x + side / 2;
  // The picture is laid around x = 0, so a mirrored one turns in place over its cell's middle.
  Affine turned{p.tile->isMirrored ? -1.f : 1.f, 0, 0, 1, middle, corner.y - p.tile->below};
  canvas.Picture(art, view.toScreen * turned, {-size.x / 2, 0, size.x, size.y},
                 {color.Faded(view.opacity * opacity)});
}
