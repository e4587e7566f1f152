#pragma once

#include <map>
#include <optional>

#include "city/MapRecords.h"
#include "city/tilemap/MetaCItyFOW.h"

// The clouds over the plots of a city whose turn is two or more businesses away. Their shade lies on the tile
// layer beside this; what is below them isn't there until they part.
class CityClouds : public Component {
 public:
  std::vector<int> plots;  // boxes of cells, one for each business: x, y, width, height
  TEMPLATE_FIELDS(plots)

  // Lays the clouds for a player who builds that business.
  void Cover(const std::vector<BusinessData>& businesses, int current);
  // The player builds another one now: whether clouds lie where it gives sight, and taking these away.
  bool AreDue(int current) const;
  void PartFor(int current);

 private:
  void Add(const std::string& plot, int business, const GridTransform& box);
  void Unhide(int current);
  void Hide(const AreaIdentifier& plot);
  void Reveal(const std::string& plot);

  CityGridData grid;
  MetaCityRegionUnlock regions;
  CityDecorationGridData decorations;  // none
  std::optional<MetaCItyFOW> fog;
  std::map<std::string, Ref<SceneObject>> clouds;  // by the plot
};
