#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// A value to be filled into a text.
class TextValue {
 public:
  template <class T>
  requires std::is_arithmetic_v<T> TextValue(T number)
      : isNumber(true),
        isWhole(!std::is_floating_point_v<T>),
        whole(int64_t(number)),
        number(double(number)) {}
  TextValue(std::string_view text) : text(text) {}
  TextValue(const std::string& text) : text(text) {}
  TextValue(const char* text) : text(text) {}
  // "" as it is, "D2" with leading zeros, "N0" grouped by thousands, "F1" with decimals, "00.0s" by a
  // pattern.
  std::string Shown(std::string_view format) const;

 private:
  bool isNumber = false, isWhole = false;
  int64_t whole = 0;
  double number = 0;
  std::string text;
};

// Puts values into the places "{0}", "{1:D2}" of a text; "{{" and "}}" stand for braces. A place without a
// value and a lone brace stay as they are, since the text may come from a translator.
std::string Fill(std::string_view text, const std::vector<TextValue>& values);
template <class... A>
std::string Fill(std::string_view text, const A&... values) {
  return Fill(text, std::vector<TextValue>{TextValue(values)...});
}

// 12,345,678
std::string Grouped(int64_t number);
// Rounds halves to the even neighbour.
double RoundEven(double number, int decimals = 0);

// Texts are UTF-8; anything else reads as U+FFFD.
std::u32string ToCodePoints(std::string_view text);
std::string FromCodePoints(std::u32string_view points);
std::string FromCodePoint(char32_t point);
// As the server and stored texts count: in 16-bit units.
size_t LengthInUnits(std::string_view text);
// No more than that many units, never half a character.
std::string CutToUnits(std::string_view text, size_t units);

// Two letters as in the Unicode standard: "Lu", "Nd", "Zs"...
std::string_view CategoryOf(char32_t point);

std::string ToLower(std::string_view text);  // of Latin, Greek and Cyrillic letters
std::string ToUpper(std::string_view text);
bool SameIgnoringCase(std::string_view a, std::string_view b);
std::string_view Trim(std::string_view text);
std::vector<std::string> Split(std::string_view text, char at);
std::string Replace(std::string_view text, std::string_view from, std::string_view to);

std::string ToBase64(std::string_view bytes);
// Empty when it isn't Base64.
std::string FromBase64(std::string_view text);
std::string ToHex(std::string_view bytes);
std::string UrlEncode(std::string_view text);
std::string UrlDecode(std::string_view text);
