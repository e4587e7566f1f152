/*
 * Keeps a city's areas, decorations and regions in vectors and finds them by id, one after
 * another. The lookups return pointers into these vectors, or null for an unknown id. Adding or
 * removing entries can make such pointers invalid, so they shouldn't be kept across changes.
 */
#include "city/tilemap/CityGridData.h"

#include "base/Log.h"
#include "engine/ui/World.h"

namespace {

// The return type follows the list: a const list gives a pointer to const, so const and changing
// methods can share this search.
template <class List>
auto Find(List& list, std::string_view id) -> decltype(list.data()) {
  auto found = std::ranges::find(list, id, &AreaIdentifier::uniqueId);
  return found == list.end() ? nullptr : &*found;
}

}  // namespace

bool CityGridData::StoreAsset(const AreaIdentifier& area) {
  if (GetAreaWithUID(area.uniqueId)) {
    Log::Error("Already An item exist with same Id {}", area.uniqueId);
    return false;
  }
  cityGridDatabaseTable.push_back(area);
  return true;
}

void CityGridData::UpdateAsset(const AreaIdentifier& old, const AreaIdentifier& now) {
  auto area = Find(cityGridDatabaseTable, old.uniqueId);
  // An unknown id changes nothing. For a known one the name and id stay, so it is still found
  // under the old id.
  if (!area) return;
  area->gridIdentifier = now.gridIdentifier;
  area->selectedGrid = now.selectedGrid;
}

bool CityGridData::RemoveAsset(std::string_view id) {
  return std::erase_if(cityGridDatabaseTable, [id](auto& area) { return area.uniqueId == id; }) > 0;
}

const AreaIdentifier* CityGridData::GetAreaWithUID(std::string_view id) const {
  return Find(cityGridDatabaseTable, id);
}

std::vector<const AreaIdentifier*> CityGridData::At(int x, int y) const {
  std::vector<const AreaIdentifier*> found;
  // Areas may overlap, and all that cover the cell are returned in stored order. Box() throws for
  // an area without boxes.
  for (auto& area : cityGridDatabaseTable)
    if (area.Box().HasX(x) && area.Box().HasY(y)) found.push_back(&area);
  return found;
}

void DecorationAreaIdentifier::PerformUpgrade(TileLayer& layer,
                                              const std::shared_ptr<const Tile>& upgrade) const {
  auto& box = Box();
  // A box of 2 by 3 at (5, 7) paints x 5 to 6 and y 7 to 9, six cells that share one tile.
  for (int x = 0; x < box.sizeX; ++x)
    for (int y = 0; y < box.sizeY; ++y)
      layer.SetTile({box.positionX + x, box.positionY + y, box.positionZ}, upgrade);
}

void CityDecorationGridData::FetchDecorationItemsFromGridDatabase(const CityGridData& grid) {
  // Decorations already known are skipped, so their isInteractable survives another call. New ones
  // are copies and don't follow later changes of the grid.
  for (auto& area : grid.cityGridDatabaseTable)
    if (area.gridIdentifier == GridIdentifier::Decoration && !GetDecorationAreaIdentifier(area.uniqueId))
      cityDecorationGridDatabaseTable.push_back({area});
}

DecorationAreaIdentifier* CityDecorationGridData::GetDecorationAreaIdentifier(std::string_view id) {
  return Find(cityDecorationGridDatabaseTable, id);
}

CityRegion* MetaCityRegionUnlock::GetRegionWithUID(std::string_view id) {
  auto found = std::ranges::find(cityRegionList, id, &CityRegion::UID);
  return found == cityRegionList.end() ? nullptr : &*found;
}
