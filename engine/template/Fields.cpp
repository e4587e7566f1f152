/*
 * Turns the text of attributes into values. A Parse here takes the whole text or returns false and
 * leaves its target as it was, so a field's default survives a bad attribute.
 */
#include "engine/template/Fields.h"

#include <charconv>

namespace {

template <class T>
bool ParseNumber(std::string_view text, T& to) {
  T value{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // The number must reach to the end of the text: "12px" is refused, and so is an int out of
  // range.
  if (error != std::errc() || end != text.data() + text.size()) return false;
  to = value;
  return true;
}

}  // namespace

bool FieldReader::Parse(std::string_view text, int& to) {
  return ParseNumber(text, to);
}
bool FieldReader::Parse(std::string_view text, float& to) {
  return ParseNumber(text, to);
}
bool FieldReader::Parse(std::string_view text, double& to) {
  return ParseNumber(text, to);
}

bool FieldReader::Parse(std::string_view text, std::string& to) {
  to = text;
  return true;
}

bool FieldReader::Parse(std::string_view text, bool& to) {
  bool yes = text == "yes" || text == "true";
  if (!yes && text != "no" && text != "false") return false;
  to = yes;
  return true;
}

bool FieldReader::Parse(std::string_view text, Vec2& to) {
  auto words = Words(text);
  Vec2 value;
  // Read into a value of its own, so that "3 x" doesn't change half of the point.
  if (words.size() != 2 || !Parse(words[0], value.x) || !Parse(words[1], value.y)) return false;
  to = value;
  return true;
}

bool FieldReader::Parse(std::string_view text, Color& to) {
  auto value = Color::From(text);
  to = value.value_or(to);
  return value.has_value();
}

std::vector<std::string> FieldReader::Words(std::string_view text) {
  std::vector<std::string> words;
  size_t at = 0;
  // Separators in a row count as one: "1, 2" gives two words, and blank text gives none.
  while ((at = text.find_first_not_of(" ,\n\t", at)) != text.npos) {
    size_t end = std::min(text.find_first_of(" ,\n\t", at), text.size());
    words.emplace_back(text.substr(at, end - at));
    at = end;
  }
  return words;
}
