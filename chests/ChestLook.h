#pragma once

#include <string>

// What a chest looks like: "gold" has the pictures "chests/gold" and "chests/gold-open", and so ChestReveal
// takes it.

// By its ChestType, as the server's records have it; empty for -1, which is none.
std::string ChestLook(int chestType);
// What it is called: a text id.
std::string ChestName(int chestType);
// One of the store's, by the name that the server gives it: "Pro", "Master" or "Supreme".
std::string ChestLook(const std::string& storeChest);
std::string ChestName(const std::string& storeChest);
