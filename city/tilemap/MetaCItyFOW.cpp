/*
 * Clears the tiles of a cloud layer from the areas that a player has reached and sets markers on
 * them. Progress is kept in the region records passed in, not here: the methods change `Visible`
 * and `Locked` there and clear the boxes of cells that belong to those regions. `Start` does all
 * of it for a player's state.
 */
#include "city/tilemap/MetaCItyFOW.h"

#include "base/Log.h"

namespace {
constexpr int kBankStars = 24, kRaidStars = 40;  // more than that opens the bank, the police and the pirates
}  // namespace

void MetaCItyFOW::Start(int subCity, int stars) {
  // This comes first because it writes `Locked` for every region that has an area, those that
  // stars open included; the loop below then opens these again.
  UnlockBusinessWithSubCityID(subCity);
  for (auto& area : gridData.cityGridDatabaseTable) {
    auto region = regionData.GetRegionWithUID(area.uniqueId);
    if (!region) continue;
    if (area.gridIdentifier != GridIdentifier::Business)
      UnlockWithStars(area, stars);
    else if (region->SubCityID < subCity)
      region->Visible = region->Locked = region->Completed = true;
  }
  if (FOWLayer) UnhideMapRegionsMarkedVisible();
  // Markers come last: clearing an area empties its cells, and a marker can stand on one of them.
  for (auto& area : gridData.cityGridDatabaseTable) Mark(area, subCity);
}

void MetaCItyFOW::UnlockWithStars(const AreaIdentifier& area, int stars) {
  using enum GridIdentifier;
  bool isForRaids = area.gridIdentifier == Police || area.gridIdentifier == Pirate;
  if (!isForRaids && area.gridIdentifier != Bank) return;
  // The limit itself is not enough: the bank is still locked at 24 stars and opens at 25.
  if (stars > (isForRaids ? kRaidStars : kBankStars))
    regionData.GetRegionWithUID(area.uniqueId)->Locked = false;
}

void MetaCItyFOW::Mark(const AreaIdentifier& area, int subCity) {
  using enum GridIdentifier;
  auto region = regionData.GetRegionWithUID(area.uniqueId);
  if (!region || !FOWLayer) return;
  auto& box = area.Box();
  TileLayer::Cell cell{box.positionX + icon_offset, box.positionY + icon_offset, box.positionZ};
  bool isSpecial =
      area.gridIdentifier == Police || area.gridIdentifier == Pirate || area.gridIdentifier == Bank;
  if (isSpecial && Tile_Locked)
    FOWLayer->SetTile(cell, region->Locked ? Tile_Locked : nullptr);
  else if (area.gridIdentifier == Business && region->SubCityID <= subCity)
    FOWLayer->SetTile(cell, region->SubCityID == subCity ? Tile_Progress : Tile_Complete);
}

void MetaCItyFOW::UnlockBusinessWithSubCityID(int subCity) {
  for (auto& area : gridData.cityGridDatabaseTable) {
    auto region = regionData.GetRegionWithUID(area.uniqueId);
    if (!region) continue;
    region->Locked = region->SubCityID != subCity;
    if (region->Locked) continue;
    region->Visible = true;
    UnhideBusinessOnMap(area.uniqueId);
  }
  UnhideMapRegionsMarkedVisible();
}

void MetaCItyFOW::UnhideBusinessOnMap(const std::string& id) {
  UnhideMapRegion(id);
  if (auto region = regionData.GetRegionWithUID(id))
    for (auto& other : region->UnlockregionUIDs) UnhideMapRegion(other);
}

void MetaCItyFOW::UnhideMapRegion(const std::string& id) {
  if (!FOWLayer) return Log::Error("Missing Tilemap Component on {}", id);
  auto area = gridData.GetAreaWithUID(id);
  auto region = regionData.GetRegionWithUID(id);
  if (!area || !region) return;
  // Remembered in the record, so that later passes over the visible regions clear it too.
  region->Visible = true;
  Clear(*area);
}

void MetaCItyFOW::UnhideMapRegionsMarkedVisible() {
  for (auto& region : regionData.cityRegionList) {
    if (!region.Visible) continue;
    ShowGridWithUID(region.UID);
    // Showing leaves the `Visible` of the listed regions alone, so it goes one link deep: where A
    // lists B and B lists C, a visible A clears B but not C.
    for (auto& id : region.UnlockregionUIDs)
      if (auto decoration = decorations.GetDecorationAreaIdentifier(id))
        decoration->isInteractable = true;  // and stays where it is
      else
        ShowGridWithUID(id);
  }
}

void MetaCItyFOW::ShowGridWithUID(const std::string& id) {
  if (auto area = gridData.GetAreaWithUID(id)) Clear(*area);
}

void MetaCItyFOW::Clear(const AreaIdentifier& area) {
  if (!FOWLayer) return;
  auto& box = area.Box();
  for (int x = 0; x < box.sizeX; ++x)
    for (int y = 0; y < box.sizeY; ++y) FOWLayer->SetTile({box.positionX + x, box.positionY + y}, nullptr);
}
