/*
 * Works on text in UTF-8: puts numbers into patterns, changes case, cuts, splits and replaces, and
 * writes bytes as Base64, hex or URL form. What needs whole characters goes through ToCodePoints
 * and back through FromCodePoints, so bytes that aren't UTF-8 come out as U+FFFD; the rest works
 * on bytes. Fill hands its values to TextValue::Shown, which builds on RoundEven and on helpers
 * for zeros and commas. Nothing is kept between calls.
 */
#include "base/Text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cwctype>

namespace {

constexpr char32_t kBroken = 0xFFFD;

std::string WithDecimals(double number, int decimals) {
  // Rounded beforehand because to_chars goes by the exact binary value: 2.675 is stored slightly
  // below itself and would give 2.67, while the scaled 267.5 rounds to 268 and gives 2.68.
  number = RoundEven(number, decimals);
  char digits[400];
  auto end = std::to_chars(digits, digits + sizeof digits, number, std::chars_format::fixed, decimals).ptr;
  return std::string(digits, end);
}

std::string Group(std::string digits) {
  size_t point = std::min(digits.find('.'), digits.size()), first = digits.starts_with('-') ? 1 : 0;
  // From the right, so that the places still to come don't shift: "-1234567.5" gets commas at 5
  // and then at 2, giving "-1,234,567.5".
  for (size_t at = point; at > first + 3;) digits.insert(at -= 3, ",");
  return digits;
}

std::string Padded(std::string digits, size_t width) {
  size_t sign = digits.starts_with('-') ? 1 : 0, whole = std::min(digits.find('.'), digits.size()) - sign;
  if (whole < width) digits.insert(sign, width - whole, '0');
  return digits;
}

}  // namespace

std::string TextValue::Shown(std::string_view format) const {
  if (!isNumber) return text;
  if (format.empty()) {
    char digits[40];
    auto end = isWhole ? std::to_chars(digits, digits + sizeof digits, whole)
                       : std::to_chars(digits, digits + sizeof digits, number);
    return std::string(digits, end.ptr);
  }
  // Stays -1 for a letter without a number: N and F then take 2 decimals, save that a whole number
  // under N gets none. So N shows 1234.5 as 1,234.50 and the whole 1234 as 1,234.
  int count = -1;
  if (std::isalpha(format[0])) {
    std::from_chars(format.data() + 1, format.data() + format.size(), count);
    count = std::min(count, 30);
    if (format[0] == 'D') return Padded(std::to_string(whole), size_t(std::max(count, 0)));
    if (format[0] == 'N')
      return Group(isWhole && count <= 0 ? std::to_string(whole)
                                         : WithDecimals(number, count < 0 ? 2 : count));
    if (format[0] == 'F') return WithDecimals(number, count < 0 ? 2 : count);
  }
  // A picture: "0" is a digit that always stands, "#" one that may; what follows them is written as it is.
  size_t end = std::min(format.find_first_not_of("0#.,"), format.size());
  std::string_view digits = format.substr(0, end);
  // In "#,##0.00 m" the digits end at the blank, point is 5 and decimals are 8 - 5 - 1 = 2, so
  // 1234.5 becomes "1,234.50 m".
  size_t point = std::min(digits.find('.'), digits.size());
  int decimals = point < digits.size() ? int(digits.size() - point) - 1 : 0;
  auto zeros = size_t(std::count(digits.begin(), digits.begin() + long(point), '0'));
  // Zeros come before commas, so that the commas count them too: "00,000" shows 1234 as "01,234".
  std::string shown = Padded(WithDecimals(number, decimals), zeros);
  if (digits.find(',') != digits.npos) shown = Group(shown);
  return shown + std::string(format.substr(end));
}

std::string Fill(std::string_view text, const std::vector<TextValue>& values) {
  std::string filled;
  for (size_t i = 0; i < text.size(); ++i) {
    char c = text[i];
    if ((c == '{' || c == '}') && i + 1 < text.size() && text[i + 1] == c) {
      filled += c;
      ++i;
      continue;
    }
    size_t end = c == '{' ? text.find('}', i) : text.npos, index = 0;
    if (end != text.npos) {
      auto [rest, error] = std::from_chars(text.data() + i + 1, text.data() + end, index);
      bool plain = rest == text.data() + end;
      // A placeholder without a number that has a value, such as {name}, stays in the text as it
      // stands. "{0} of {1:D2}" with the whole numbers 3 and 7 gives "3 of 07".
      if (error == std::errc() && index < values.size() && (plain || *rest == ':')) {
        filled +=
            values[index].Shown(plain ? std::string_view() : std::string_view(rest + 1, text.data() + end));
        i = end;
        continue;
      }
    }
    filled += c;
  }
  return filled;
}

std::string Grouped(int64_t number) {
  return Group(std::to_string(number));
}

double RoundEven(double number, int decimals) {
  double scale = std::pow(10., decimals), scaled = number * scale;
  // A number too large to scale comes back unchanged instead of as infinity.
  return std::isfinite(scaled) ? std::nearbyint(scaled) / scale : number;
}

std::u32string ToCodePoints(std::string_view text) {
  std::u32string points;
  points.reserve(text.size());
  for (size_t i = 0; i < text.size();) {
    auto first = (unsigned char)text[i++];
    // How many bytes follow, by the leading bits of the first; -1 for one that can't begin a
    // character. For C3 A9 one follows, the mask 0x1F leaves 3, and 3 << 6 | 0x29 gives 0xE9.
    int more = first < 0x80 ? 0 : first >> 5 == 6 ? 1 : first >> 4 == 14 ? 2 : first >> 3 == 30 ? 3 : -1;
    char32_t point = more <= 0 ? first : first & (0x3F >> more);
    size_t begin = i;
    for (int k = 0; k < more; ++k) {
      if (i >= text.size() || ((unsigned char)text[i] >> 6) != 2) more = -1;
      if (more < 0) break;
      point = point << 6 | ((unsigned char)text[i++] & 0x3F);
    }
    constexpr char32_t least[] = {0, 0x80, 0x800, 0x10000};
    // A negative more has to be ruled out first, or least would be read before its start. The
    // other tests turn down forms longer than needed, such as C0 80 for 0, surrogates, and what
    // lies beyond Unicode.
    if (more < 0 || point < least[more] || point > 0x10FFFF || (point >= 0xD800 && point < 0xE000)) {
      // Back to just behind the first byte, so the next ones are judged anew: a cut-off E2 82
      // gives two U+FFFD.
      i = begin;
      point = kBroken;
    }
    points += point;
  }
  return points;
}

std::string FromCodePoint(char32_t p) {
  if (p > 0x10FFFF || (p >= 0xD800 && p < 0xE000)) p = kBroken;
  if (p < 0x80) return {char(p)};
  if (p < 0x800) return {char(0xC0 | p >> 6), char(0x80 | (p & 0x3F))};
  if (p < 0x10000) return {char(0xE0 | p >> 12), char(0x80 | (p >> 6 & 0x3F)), char(0x80 | (p & 0x3F))};
  return {char(0xF0 | p >> 18), char(0x80 | (p >> 12 & 0x3F)), char(0x80 | (p >> 6 & 0x3F)),
          char(0x80 | (p & 0x3F))};
}

std::string FromCodePoints(std::u32string_view points) {
  std::string text;
  for (char32_t p : points) text += FromCodePoint(p);
  return text;
}

size_t LengthInUnits(std::string_view text) {
  size_t units = 0;
  for (char32_t p : ToCodePoints(text)) units += p >= 0x10000 ? 2 : 1;
  return units;
}

std::string CutToUnits(std::string_view text, size_t units) {
  constexpr char32_t kJoiner = 0x200D;
  std::u32string cut;
  for (char32_t p : ToCodePoints(text)) {
    size_t own = p >= 0x10000 ? 2 : 1;
    // A pair of UTF-16 units isn't split: "a" and an emoji, cut to 2 units, leave "a".
    if (own > units) break;
    units -= own;
    cut += p;
  }
  // It would join whatever comes behind the cut.
  while (cut.ends_with(kJoiner)) cut.pop_back();
  return FromCodePoints(cut);
}

std::string_view CategoryOf(char32_t point) {
  struct Run {
    char32_t from;
    const char* category;
  };
  static constexpr Run runs[] = {
#include "base/UnicodeCategories.inc"
  };
  // Finds the first run that begins behind the point; the one before it holds the point. The runs
  // must be sorted by from and begin at 0, or std::prev would step before the array.
  auto after = std::upper_bound(std::begin(runs), std::end(runs), point,
                                [](char32_t p, const Run& r) { return p < r.from; });
  return std::prev(after)->category;
}

namespace {

// The letters whose two forms lie at a fixed distance or side by side: Latin, Greek, Cyrillic.
char32_t Lower(char32_t p) {
  if ((p >= 'A' && p <= 'Z') || (p >= 0xC0 && p <= 0xDE && p != 0xD7) || (p >= 0x391 && p <= 0x3A9) ||
      (p >= 0x410 && p <= 0x42F))
    return p + 32;
  if (p >= 0x400 && p <= 0x40F) return p + 80;
  if (p == 0x178) return 0xFF;
  bool oddIsUpper = (p >= 0x139 && p <= 0x148) || (p >= 0x179 && p <= 0x17E);
  bool evenIsUpper = (p >= 0x100 && p <= 0x137 && p != 0x130 && p != 0x131) || (p >= 0x14A && p <= 0x177);
  if ((oddIsUpper && p % 2) || (evenIsUpper && p % 2 == 0)) return p + 1;
  return p;
}

// Tries Lower backwards at its distances, so a pair added to Lower at another distance needs its
// own case here, as 0xFF has. 'a' fails at 1 and gives 'A' at 32.
char32_t Upper(char32_t p) {
  for (char32_t distance : {1, 32, 80})
    if (p > distance && Lower(p - distance) == p && p - distance != p) return p - distance;
  return p == 0xFF ? 0x178 : p;
}

template <class F>
std::string Each(std::string_view text, F change) {
  auto points = ToCodePoints(text);
  for (char32_t& p : points) p = change(p);
  return FromCodePoints(points);
}

}  // namespace

std::string ToLower(std::string_view text) {
  return Each(text, Lower);
}
std::string ToUpper(std::string_view text) {
  return Each(text, Upper);
}
bool SameIgnoringCase(std::string_view a, std::string_view b) {
  return ToLower(a) == ToLower(b);
}

// The result points into the text given, which has to outlive it.
std::string_view Trim(std::string_view text) {
  constexpr std::string_view blank = " \t\r\n";
  size_t first = text.find_first_not_of(blank);
  return first == text.npos ? std::string_view()
                            : text.substr(first, text.find_last_not_of(blank) - first + 1);
}

std::vector<std::string> Split(std::string_view text, char at) {
  std::vector<std::string> parts;
  for (;;) {
    size_t end = text.find(at);
    parts.emplace_back(text.substr(0, end));
    if (end == text.npos) return parts;
    text.remove_prefix(end + 1);
  }
}

std::string Replace(std::string_view text, std::string_view from, std::string_view to) {
  std::string result;
  // An empty from would be found at 0 without end. What was put in isn't searched again, so "a"
  // can be replaced by "aa".
  for (size_t at = 0; !from.empty() && (at = text.find(from)) != text.npos;
       text.remove_prefix(at + from.size())) {
    result += text.substr(0, at);
    result += to;
  }
  return result += text;
}

namespace {
constexpr char kBase64[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr char kHex[] = "0123456789abcdef";
}  // namespace

std::string ToBase64(std::string_view bytes) {
  std::string text;
  for (size_t i = 0; i < bytes.size(); i += 3) {
    unsigned three = 0;
    for (size_t k = 0; k < 3; ++k)
      three = three << 8 | (i + k < bytes.size() ? (unsigned char)bytes[i + k] : 0);
    // One byte left over gives two digits and two "=": "M" is 0x4D0000, whose first two groups of
    // six bits are 19 and 16, so "TQ==".
    for (size_t k = 0; k < 4; ++k) text += i + k <= bytes.size() ? kBase64[three >> (18 - 6 * k) & 63] : '=';
  }
  return text;
}

std::string FromBase64(std::string_view text) {
  std::string bytes;
  if (text.size() % 4) return bytes;
  unsigned held = 0;
  int bits = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    // Passed over in the last two places alone; elsewhere "=" isn't found in kBase64 and the whole
    // result is empty.
    if (text[i] == '=' && i + 2 >= text.size()) continue;
    auto digit = std::string_view(kBase64).find(text[i]);
    if (digit == std::string_view::npos || (i && text[i - 1] == '=')) return {};
    held = held << 6 | unsigned(digit);
    bits += 6;
    if (bits >= 8) bytes += char(held >> (bits -= 8) & 255);
  }
  return bytes;
}

std::string ToHex(std::string_view bytes) {
  std::string text;
  for (unsigned char c : bytes) text += {kHex[c >> 4], kHex[c & 15]};
  return text;
}

std::string UrlEncode(std::string_view text) {
  std::string encoded;
  for (unsigned char c : text)
    if (std::isalnum(c) || c == '-' || c == '_' || c == '.' || c == '~')
      encoded += char(c);
    else
      encoded += {'%', char(std::toupper(kHex[c >> 4])), char(std::toupper(kHex[c & 15]))};
  return encoded;
}

std::string UrlDecode(std::string_view text) {
  std::string decoded;
  for (size_t i = 0; i < text.size(); ++i) {
    unsigned value = 0;
    // Both hex digits have to be there, or the "%" stays as it is, as in "100%".
    if (text[i] == '%' && i + 2 < text.size() &&
        std::from_chars(text.data() + i + 1, text.data() + i + 3, value, 16).ptr == text.data() + i + 3) {
      decoded += char(value);
      i += 2;
    } else {
      decoded += text[i] == '+' ? ' ' : text[i];
    }
  }
  return decoded;
}
