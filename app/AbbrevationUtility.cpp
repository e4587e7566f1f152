/*
 * Shortens counts by walking a table of thresholds; the first entry that fits gives divisor and
 * suffix. The public methods differ in their table and in how they write the quotient.
 */
#include "app/AbbrevationUtility.h"

#include <fmt/format.h>

#include <span>

#include "base/Text.h"

namespace {

struct Abbrevation {
  int64_t threshold;
  char suffix;
};
// The largest first.
constexpr Abbrevation abbrevations[] = {{1'000'000'000, 'B'}, {1'000'000, 'M'}};
constexpr Abbrevation abbrevations2[] = {
    {1'000'000'000, 'B'}, {1'000'000, 'M'}, {100'000, 'L'}, {1'000, 'K'}};
constexpr Abbrevation abbrevations3[] = {{1'000'000'000, 'B'}, {1'000'000, 'M'}, {1'000, 'K'}};

// Relies on the table running from the largest threshold down. The test is an integer division, so
// a negative count is shortened by its size too, and a count below every threshold comes back in
// plain digits.
template <class Write>
std::string Abbreviate(int64_t count, std::span<const Abbrevation> table, Write write) {
  for (auto& entry : table)
    if (count / entry.threshold != 0) return write(entry) + entry.suffix;
  return std::to_string(count);
}

// The division cuts instead of rounding: 1,999,999 gives 1M.
std::string Whole(int64_t count, std::span<const Abbrevation> table) {
  return Abbreviate(count, table, [&](auto& entry) { return std::to_string(count / entry.threshold); });
}

}  // namespace

std::string AbbrevationUtility::AbbreviateNumber(int64_t count) {
  return Whole(count, abbrevations);
}

std::string AbbrevationUtility::AbbreviateNumberForSpinWheel(int64_t count) {
  return Whole(count, abbrevations3);
}

std::string AbbrevationUtility::AbbreviateNumberFromK(int64_t count) {
  return Abbreviate(count, abbrevations2, [&](auto& entry) {
    return fmt::format("{:.2f}", double(count) / double(entry.threshold));
  });
}

std::string AbbrevationUtility::AbbreviateNumFromKWithOneRound(int64_t count) {
  return Abbreviate(count, abbrevations2, [&](auto& entry) {
    double quotient = double(count) / double(entry.threshold);
    // 150,000 meets the L entry first and reads 1.5L.
    return entry.suffix == 'K' ? fmt::format("{:.0f}", RoundEven(quotient)) : fmt::format("{:.1f}", quotient);
  });
}
