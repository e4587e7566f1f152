#include "server/Names.h"

#include "base/Text.h"

namespace {
constexpr size_t kLongestName = 40;

// Letters and pictures are joined by two invisible characters; the others can turn a text round or hide it.
bool IsHidden(char32_t c) {
  constexpr char32_t kNonJoiner = 0x200C, kJoiner = 0x200D;
  return CategoryOf(c).starts_with('C') && c != kNonJoiner && c != kJoiner;
}
}  // namespace

std::string CleanName(const std::string& name) {
  std::u32string clean;
  for (char32_t c : ToCodePoints(Trim(name)))
    if (!IsHidden(c) && clean.size() < kLongestName) clean += c;
  return FromCodePoints(clean);
}

std::string CleanCountry(const std::string& code) {
  auto isLetter = [](char c) { return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z'); };
  return code.size() == 2 && isLetter(code[0]) && isLetter(code[1]) ? code : "null";
}
