#pragma once

#include <string>

#include "social/CountryList.h"

// The countries that players choose from: `Of<Countries>()`.
struct Countries {
  Countries();
  AllCountries Countrys;

  // A country's place in the list, 0 for none; and the code of that place or name.
  int GetCountryIndex(const std::string& code) const;
  std::string GetCountryCode(int index, const std::string& name) const;
  // The flag is an emoji: the two letters of the code in the alphabet that is kept for them.
  static std::string FlagOf(const std::string& code);
};
