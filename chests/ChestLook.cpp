/*
 * Maps chests to the names of their pictures and to text ids, by type number for the player's
 * chests and by name for the store's.
 */
#include "chests/ChestLook.h"

#include <iterator>

std::string ChestLook(int chestType) {
  constexpr const char* looks[] = {"bronze",      "silver",  "gold",     "",  // there is no 3
                                   "handcrafted", "crystal", "platinum", "diamond"};
  // The index is checked first: -1 and 8 give an empty text, as 3 does.
  return chestType >= 0 && chestType < int(std::size(looks)) ? looks[chestType] : "";
}

std::string ChestName(int chestType) {
  constexpr const char* names[] = {"315", "317", "316", "", "326", "327", "328", "329"};
  return chestType >= 0 && chestType < int(std::size(names)) ? names[chestType] : "";
}

std::string ChestLook(const std::string& storeChest) {
  if (storeChest == "Supreme") return "supreme";
  // Any name but "Supreme" and "Master" gets the look of "pro".
  return storeChest == "Master" ? "master" : "pro";
}

std::string ChestName(const std::string& storeChest) {
  return "reveal." + ChestLook(storeChest);
}
