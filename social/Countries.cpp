/*
 * Loads the list of countries once and finds entries by place, code or name. The first entry
 * stands for no country, so place 0 also means not found. Names for display don't come from the
 * list but from ICU, in the current language of the game.
 */
#include "social/Countries.h"

#include <unicode/coll.h>
#include <unicode/locid.h>

#include <algorithm>
#include <cctype>

#include "app/LocalizationManager.h"
#include "base/Files.h"
#include "base/Text.h"
#include "engine/Engine.h"

namespace {

icu::Locale Language() {
  constexpr const char* kCodes[] = {"en", "es", "de", "fr",    "it", "nl", "pt-PT",
                                    "id", "ar", "ms", "pt-BR", "ur", "hi"};
  // The language's number is the index into kCodes, so the two must keep the same order. A number
  // outside the table falls back to English.
  auto language = size_t(LocalizationManager::Instance()->CurrentLanguage());
  return icu::Locale(language < std::size(kCodes) ? kCodes[language] : "en");
}

icu::UnicodeString NameIn(const icu::Locale& language, const std::string& code) {
  icu::UnicodeString name;
  return icu::Locale("", code.c_str()).getDisplayCountry(language, name);
}

}  // namespace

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
  // A place above 0 wins and the name is ignored; past the end it gives an empty text. Otherwise
  // the name decides, and without one the answer is the word "null".
  if (index > 0) return size_t(index) < countries.size() ? countries[size_t(index)].CountryCode : "";
  if (name.empty()) return "null";
  auto found = std::ranges::find(countries, name, &CountryDetail::CountryName);
  return found == countries.end() ? "" : found->CountryCode;
}

std::string Countries::NameOf(const std::string& code) const {
  int place = GetCountryIndex(code);
  if (place == 0) return LocalizationManager::Instance()->GetTerm("profile.no-country");
  std::string name;
  return NameIn(Language(), code).toUTF8String(name);
}

std::vector<int> Countries::ByName() const {
  auto language = Language();
  UErrorCode failed = U_ZERO_ERROR;
  std::unique_ptr<icu::Collator> alphabet(icu::Collator::createInstance(language, failed));
  std::vector<std::pair<icu::UnicodeString, int>> names;
  // Starts at 1 to leave out the entry for no country.
  for (size_t i = 1; i < Countrys.CountryDetails.size(); ++i)
    names.emplace_back(NameIn(language, Countrys.CountryDetails[i].CountryCode), int(i));
  // Without a collator for the language the places stay in the order of the list.
  if (alphabet)
    std::ranges::stable_sort(names,
                             [&](auto& a, auto& b) { return alphabet->compare(a.first, b.first) < 0; });
  std::vector<int> places;
  for (auto& [name, place] : names) places.push_back(place);
  return places;
}

std::string Countries::FlagOf(const std::string& code) {
  if (code.size() != 2) return "🌍";
  std::u32string letters;
  // Counts from the regional indicator for A: in "DE", D is 3 further, 0x1F1E9, and E is 4
  // further, 0x1F1EA. Lower case works too.
  for (char letter : code) letters += char32_t(0x1F1E6 + std::toupper(letter) - 'A');
  return FromCodePoints(letters);
}
