#pragma once

#include "city/tilemap/CityGridData.h"
#include "engine/ui/World.h"

// The clouds over a city that stands on tile layers: they part region by region, and small markers tell how
// far each has come. Regions only ever come out of them.
class MetaCItyFOW {
 public:
  MetaCItyFOW(const CityGridData& gridData, MetaCityRegionUnlock& regionData,
              CityDecorationGridData& decorations, TileLayer* FOWLayer)
      : gridData(gridData), regionData(regionData), decorations(decorations), FOWLayer(FOWLayer) {}

  std::shared_ptr<const Tile> Tile_Progress, Tile_Complete, Tile_Locked;
  int icon_offset = 1;  // cells from an area's corner to its marker

  // For a player who has come to that part of the city and has so many stars.
  void Start(int subCity, int stars);
  // That part is open now, and no other.
  void UnlockBusinessWithSubCityID(int subCity);
  // An area and what comes out of the clouds with it.
  void UnhideBusinessOnMap(const std::string& id);
  void UnhideMapRegion(const std::string& id);
  void UnhideMapRegionsMarkedVisible();
  // Whatever its region says.
  void ShowGridWithUID(const std::string& id);

 private:
  void Clear(const AreaIdentifier& area);
  void UnlockWithStars(const AreaIdentifier& area, int stars);
  void Mark(const AreaIdentifier& area, int subCity);

  const CityGridData& gridData;
  MetaCityRegionUnlock& regionData;
  CityDecorationGridData& decorations;
  TileLayer* FOWLayer;
};
