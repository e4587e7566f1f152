#pragma once

#include <string>
#include <vector>

#include "city/tilemap/CityGridData.h"
#include "tools/world/Scenes.h"

// The map of a city in cells, as its tile layers have them.

// The cell of a place on the ground.
GridTransform CellOf(Point place);
// What the structures need: the same in every city.
std::vector<AreaIdentifier> AreasOf(const CityTexts& texts);

// For whoever works with a city's map elsewhere, as JSON: what lies on which cell, layer by layer, the areas,
// and the roads and cars of a city's template.
std::string CreateJsonInfoForMetacity(const World& world, const City& city);
std::string AreasAsData(const World& world);
std::string TrafficAsData(const std::string& city);
