#pragma once

#include <string>
#include <vector>

#include "base/Record.h"

struct CountryDetail {
  std::string CountryCode;
  std::string CountryName;
  RECORD(CountryCode, CountryName)
};

// The countries to choose from, in the order of their flags; the first stands for none. In
// assets/config/CountryList.json.
struct AllCountries {
  std::vector<CountryDetail> CountryDetails;
  RECORD(CountryDetails)
};
