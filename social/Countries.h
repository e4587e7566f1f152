#pragma once

#include <string>
#include <vector>

#include "social/CountryList.h"

// The countries that players choose from: `Of<Countries>()`.
struct Countries {
  Countries();
  AllCountries Countrys;

  // A country's place in the list, 0 for none; and the code of that place or name.
  int GetCountryIndex(const std::string& code) const;
  std::string GetCountryCode(int index, const std::string& name) const;
  // What it is called in the language of the game.
  std::string NameOf(const std::string& code) const;
  // The places of all countries, as that language sorts their names.
  std::vector<int> ByName() const;
  // The flag is an emoji: the two letters of the code in the alphabet that is kept for them.
  static std::string FlagOf(const std::string& code);
};
