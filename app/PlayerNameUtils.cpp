/*
 * Fits player names to the room for them by cutting in units and adding a mark, and judges names
 * by the Unicode category of their characters or by the configured words.
 */
#include "app/PlayerNameUtils.h"

#include <algorithm>

#include "app/GameConfig.h"
#include "base/Text.h"

namespace {

// The mark comes on top of the kept units: a Facebook name of 16 units becomes 12 plus three
// asterisks.
std::string Shorten(const std::string& name, size_t longest, size_t kept, const char* mark) {
  return LengthInUnits(name) > longest ? CutToUnits(name, kept) + mark : name;
}

template <class Test>
long Count(const std::string& name, Test test) {
  return std::ranges::count_if(ToCodePoints(name), [&](char32_t point) { return test(CategoryOf(point)); });
}

}  // namespace

std::string PlayerNameUtils::FacebookName(const std::string& name) {
  return Shorten(name, 15, 12, "***");
}

std::string PlayerNameUtils::InGameName(const std::string& name) {
  return Shorten(name, 12, 11, "..");
}

std::string PlayerNameUtils::InResultName(const std::string& name) {
  return Shorten(name, 12, 10, "..");
}

std::string PlayerNameUtils::OfflineName(const std::string& name) {
  long upper = Count(name, [](auto category) { return category == "Lu"; });
  // Spaces count as signs too. MARIANNE has no signs but eight capitals, so it becomes MARIA with
  // two dots.
  long signs = Count(name, [](auto category) { return category[0] != 'L' && category != "Nd"; });
  return CutToUnits(name, signs >= 2 ? 4 : upper >= 3 ? 5 : 7) + "..";
}

bool PlayerNameUtils::CheckNumberCountInName(const std::string& name) {
  // Every N category counts, so fractions and Roman numeral characters do too.
  return Count(name, [](auto category) { return category[0] == 'N'; }) < 6;
}

bool PlayerNameUtils::IsForbidden(const std::string& name) {
  return std::ranges::any_of(TheConfig().abusive_words,
                             [&](auto& word) { return SameIgnoringCase(word, name); });
}
