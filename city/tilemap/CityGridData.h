#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "city/tilemap/GridTransform.h"

class TileLayer;
struct Tile;

enum class GridIdentifier { Police, Pirate, Bank, Business, Decoration, Hospital, UnlockCityRegion };
ENUM_NAMES(GridIdentifier, Police, Pirate, Bank, Business, Decoration, Hospital, UnlockCityRegion)

// A named part of a city that stands on tile layers. Its first box is the one that counts.
struct AreaIdentifier {
  std::string name;
  GridIdentifier gridIdentifier = GridIdentifier::Business;
  std::string uniqueId;
  std::vector<GridTransform> selectedGrid;

  const GridTransform& Box() const { return selectedGrid.at(0); }
};

// All areas of a city, each with an id of its own.
struct CityGridData {
  std::vector<AreaIdentifier> cityGridDatabaseTable;

  // False, and a line in the log, when its id is taken.
  bool StoreAsset(const AreaIdentifier& area);
  // What stands there under the first one's id gets the kind and the boxes of the second.
  void UpdateAsset(const AreaIdentifier& old, const AreaIdentifier& now);
  bool RemoveAsset(std::string_view id);
  const AreaIdentifier* GetAreaWithUID(std::string_view id) const;
  // Those that a cell belongs to.
  std::vector<const AreaIdentifier*> At(int x, int y) const;
};

// A decoration that the player may see to: a tree, a statue.
struct DecorationAreaIdentifier : AreaIdentifier {
  bool isInteractable = false;
  // Paints that tile over all of it.
  void PerformUpgrade(TileLayer& layer, const std::shared_ptr<const Tile>& upgrade) const;
};

struct CityDecorationGridData {
  std::vector<DecorationAreaIdentifier> cityDecorationGridDatabaseTable;

  // Adds the decorations of a city that aren't known yet.
  void FetchDecorationItemsFromGridDatabase(const CityGridData& grid);
  DecorationAreaIdentifier* GetDecorationAreaIdentifier(std::string_view id);
};

// A region of the map, which lies below clouds until it is visible. It has the id of its area.
struct CityRegion {
  std::string UID;
  std::vector<std::string> UnlockregionUIDs;  // areas that come out of the clouds with it
  int SubCityID = -1;
  bool Visible = false, Locked = true, Completed = false;
};

struct MetaCityRegionUnlock {
  std::vector<CityRegion> cityRegionList;

  CityRegion* GetRegionWithUID(std::string_view id);
};
