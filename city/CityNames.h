#pragma once

#include <string>

struct CityData;
struct BusinessData;
struct BusinessUserData;

// What places are called in the player's language. Whatever a newer map brings has the name that it brings.
std::string NameOf(const CityData& city);
std::string NameOf(const BusinessData& business);
// "13/20": how many levels its buildings have reached, as every screen says it; and as a part of 1.
std::string ProgressOf(const BusinessUserData& business);
float PartOf(const BusinessUserData& business);
// A line about it.
std::string InfoOf(const BusinessData& business);
// How the people of a finished city thank its builder, and who signs it.
std::string LetterOf(const CityData& city);
std::string SendersOf(const CityData& city);
