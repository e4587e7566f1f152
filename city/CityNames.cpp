/*
 * Gives cities and businesses their texts for the screen and words their building progress. A text
 * is looked up by a term made from the slug, and the one in the map data is used if that term is
 * unknown.
 */
#include "city/CityNames.h"

#include <algorithm>

#include "app/LocalizationManager.h"
#include "city/MapRecords.h"

namespace {

// The fallback also serves while there is no LocalizationManager.
std::string Said(const std::string& term, const std::string& otherwise) {
  auto texts = LocalizationManager::Instance();
  return texts && texts->HasTerm(term) ? texts->GetTerm(term) : otherwise;
}

int AllLevels(const BusinessUserData& business) {
  return int(business.allBuildingUserData.size()) * kTopLevel;
}

}  // namespace

std::string NameOf(const CityData& city) {
  return Said("map.city." + city.slug, city.name);
}

std::string NameOf(const BusinessData& business) {
  return Said("map.business." + business.slug, business.name);
}

std::string ProgressOf(const BusinessUserData& business) {
  return std::to_string(business.Levels()) + "/" + std::to_string(AllLevels(business));
}

float PartOf(const BusinessUserData& business) {
  // 13 of 20 levels give 0.65. max prevents a division by zero for a business without buildings.
  return float(business.Levels()) / float(std::max(1, AllLevels(business)));
}

std::string InfoOf(const BusinessData& business) {
  return Said("business.info." + business.slug, business.info);
}

std::string LetterOf(const CityData& city) {
  return Said("map.letter." + city.slug, city.letterData.header);
}

std::string SendersOf(const CityData& city) {
  return Said("map.letter-from." + city.slug, city.letterData.footer);
}
