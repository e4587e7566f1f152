/*
 * Filters texts before others see them: names lose hidden characters, messages are cut, and
 * pictures and country codes must have an expected form. Names and messages are measured in code
 * points, so that no cut falls inside a character's bytes.
 */
#include "server/Names.h"

#include <algorithm>
#include <cstdlib>

#include "base/SignInPicture.h"
#include "base/Text.h"

namespace {
constexpr size_t kLongestName = 40, kLongestMessage = 200, kLongestAddress = 400;

// Letters and pictures are joined by two invisible characters; the others can turn a text round or hide it.
bool IsHidden(char32_t c) {
  constexpr char32_t kNonJoiner = 0x200C, kJoiner = 0x200D;
  return CategoryOf(c).starts_with('C') && c != kNonJoiner && c != kJoiner;
}

bool IsCountry(const std::string& code) {
  auto isLetter = [](char c) { return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z'); };
  return code.size() == 2 && isLetter(code[0]) && isLetter(code[1]);
}
}  // namespace

std::string CleanName(const std::string& name) {
  std::u32string clean;
  for (char32_t c : ToCodePoints(Trim(name)))
    if (!IsHidden(c) && clean.size() < kLongestName) clean += c;
  return FromCodePoints(clean);
}

std::string CutMessage(const std::string& message) {
  return FromCodePoints(ToCodePoints(message).substr(0, kLongestMessage));
}

bool IsOwnPicture(const std::string& picture, const std::string& facebookId) {
  // An empty text passes here too, as nothing in it is not a digit.
  if (picture.size() <= kLongestAvatar) return picture.find_first_not_of("0123456789") == picture.npos;
  return picture == facebookId || (IsSignInPicture(picture) && picture.size() <= kLongestAddress);
}

std::string CleanCountry(const std::string& code) {
  return IsCountry(code) ? code : "null";
}

std::string CountryOf(const std::string& language) {
  size_t start = language.find('_');
  if (start == language.npos) return "";
  // In "de_AT.UTF-8" the underscore is at 2 and the dot at 5, so 5 - 2 - 1 = 2 letters are taken.
  // Without a dot or @ the length is huge, and substr stops at the end.
  std::string code = language.substr(start + 1, language.find_first_of(".@") - start - 1);
  return IsCountry(code) ? code : "";
}

std::string SystemLanguage() {
  // LC_ALL outranks the others, and an empty variable counts as unset.
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
    if (const char* language = std::getenv(name); language && *language) return language;
  return "";
}
