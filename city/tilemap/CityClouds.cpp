/*
 * Lays clouds over the plots that the player can't see yet and parts them as building goes on.
 * Cover turns the boxes in `plots` into areas and regions that share an id, then hides each
 * structure whose region isn't visible. Later AreDue tells whether a new business uncovers
 * anything, and PartFor reveals it. Cover has to come first, because it makes the `fog` that
 * PartFor uses.
 */
#include "city/tilemap/CityClouds.h"

#include <algorithm>
#include <utility>

#include "app/SoundManager.h"
#include "engine/template/Templates.h"
#include "engine/ui/Animator.h"

COMPONENT(CityClouds);

namespace {

constexpr double kPart = 3, kAppears = 0.8;  // seconds until they have gone, and until the plot is there
const auto shade =
    std::make_shared<Tile>(Tile{.name = "shade", .art = {"effects/glow"}, .density = 64, .below = 3});
constexpr int kApart = 3;  // cells from one such tile to the next

}  // namespace

void CityClouds::Cover(const std::vector<BusinessData>& businesses, int current) {
  // Four numbers make a plot, and the shorter list ends the loop: 3 businesses with 10 numbers
  // give 2 plots, as the third would need 12.
  for (size_t i = 0; i < businesses.size() && i * 4 + 4 <= plots.size(); ++i) {
    const int* box = &plots[i * 4];
    Add("business" + std::to_string(i + 1), businesses[i].sequence, {box[0], box[1], 0, box[2], box[3], 1});
  }
  // Only shade that the player has seen fades.
  double fades = std::exchange(Get<TileLayer>()->fades, 0);
  fog.emplace(grid, regions, decorations, Get<TileLayer>());
  // A player before the first business is treated as being at it. The list of businesses mustn't
  // be empty.
  current = std::max(current, businesses.front().sequence);
  fog->Start(current, 0);
  Unhide(current);
  // Put back only now, so that shade taken away above goes at once and later shade fades.
  Get<TileLayer>()->fades = fades;
  for (auto& area : grid.cityGridDatabaseTable)
    if (!regions.GetRegionWithUID(area.uniqueId)->Visible) Hide(area);
}

void CityClouds::Add(const std::string& plot, int business, const GridTransform& box) {
  regions.cityRegionList.push_back({plot, {}, business});
  grid.StoreAsset({plot, GridIdentifier::Business, plot, {box}});
  // Starts one cell in and steps by 3: a width of 7 gets columns 1 and 4, a width of 1 gets none.
  for (int x = 1; x < box.sizeX; x += kApart)
    for (int y = 1; y < box.sizeY; y += kApart)
      Get<TileLayer>()->SetTile({box.positionX + x, box.positionY + y}, shade);
}

// The next one is always in sight.
void CityClouds::Unhide(int current) {
  // With current at 2, businesses up to 3 come into sight and 4 stays covered. AreDue uses the
  // same bound and must keep to it.
  for (auto& region : regions.cityRegionList)
    if (region.SubCityID <= current + 1) fog->UnhideMapRegion(region.UID);
}

bool CityClouds::AreDue(int current) const {
  return std::ranges::any_of(regions.cityRegionList, [&](auto& region) {
    return region.SubCityID <= current + 1 && clouds.contains(region.UID);
  });
}

void CityClouds::PartFor(int current) {
  fog->UnlockBusinessWithSubCityID(current);
  Unhide(current);
  // Reveal erases from `clouds`, so the loop goes over the regions instead.
  for (auto& region : regions.cityRegionList)
    if (region.Visible && clouds.contains(region.UID)) Reveal(region.UID);
  PlaySound(EGameSfx::CLOUD_TRANSITION);
}

void CityClouds::Hide(const AreaIdentifier& plot) {
  auto& box = plot.Box();
  // Halved as floats, in cells: x 4 and width 3 give 5.5, which the side of a tile then turns into
  // a position.
  Vec2 middle{float(box.positionX) + float(box.sizeX) / 2, float(box.positionY) + float(box.sizeY) / 2};
  SceneObject& cloud = *Of<Templates>().Copy("PlotClouds", Object());
  cloud.SetPosition(middle * Get<TileLayer>()->side);
  clouds[plot.uniqueId] = &cloud;
  Object().Parent()->Find(plot.uniqueId)->Hide();
}

void CityClouds::Reveal(const std::string& plot) {
  SceneObject &cloud = *clouds.at(plot), &structure = *Object().Parent()->Find(plot);
  // Forgotten at once, though the cloud takes 3 more seconds to go, so that AreDue and another
  // PartFor no longer count it.
  clouds.erase(plot);
  cloud.GetBelow<Animator>()->SetTrigger("Part");
  cloud.Destroy(kPart);
  structure.Show();
  FadeTo(structure.Add<Fader>(), 0, kAppears).From();
}
