#include "social/Countries.h"

#include <algorithm>
#include <cctype>

#include "base/Files.h"
#include "base/Text.h"
#include "engine/Engine.h"

Countries::Countries() {
  ReadJson(Files::Read(Engine::Folder() + "/assets/config/CountryList.json").value_or(""), Countrys);
}

int Countries::GetCountryIndex(const std::string& code) const {
  auto& countries = Countrys.CountryDetails;
  auto found = std::ranges::find(countries, code, &CountryDetail::CountryCode);
  return found == countries.end() ? 0 : int(found - countries.begin());
}

std::string Countries::GetCountryCode(int index, const std::string& name) const {
  auto& countries = Countrys.CountryDetails;
  if (index > 0) return size_t(index) < countries.size() ? countries[size_t(index)].CountryCode : "";
  if (name.empty()) return "null";
  auto found = std::ranges::find(countries, name, &CountryDetail::CountryName);
  return found == countries.end() ? "" : found->CountryCode;
}

std::string Countries::FlagOf(const std::string& code) {
  if (code.size() != 2) return "🌍";
  std::u32string letters;
  for (char letter : code) letters += char32_t(0x1F1E6 + std::toupper(letter) - 'A');
  return FromCodePoints(letters);
}
