#include "city/BusinessNames.h"

#include <algorithm>

#include "engine/ui/Text.h"

// Their texts are numbered from 866 on. Whatever a newer map brings shows the name that it brings.
constexpr std::string_view kBusinesses[] = {
    "Beach Resort",  "Ludo Park",    "Food Court", "Library",     "Beer Brewery", "Casino",
    "Tower Hotel",   "Fire Station", "Garden",     "Toy Shop",    "Water Park",   "University",
    "Boating point", "Bakery",       "Carnival",   "Cinema Hall", "High Court"};
constexpr int kFirstBusinessTerm = 866;

void SayBusiness(Text& title, const std::string& name) {
  auto found = std::ranges::find(kBusinesses, name);
  if (found == std::end(kBusinesses)) return title.Set(name);
  title.SetTerm(std::to_string(kFirstBusinessTerm + (found - std::begin(kBusinesses))));
}
