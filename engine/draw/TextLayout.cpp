#include "engine/draw/TextLayout.h"

#include <fribidi/fribidi.h>

#include <algorithm>
#include <map>
#include <unordered_map>

#include "base/Text.h"
#include "engine/draw/FontFiles.h"

namespace {

constexpr int kMeasured = 64;  // fonts are measured at this size, and all sizes follow from it
constexpr float kLineHeight = 1.16f;
constexpr float kSlack = 0.0125f;  // what rounding may add to a size, as a part of the letters' size
constexpr size_t kKept = 2000;

// Characters that the one before them takes along: joiners, variation marks, skin tones.
bool Joins(char32_t c) {
  return c == 0x200D || c == 0xFE0F || (c >= 0x1F3FB && c <= 0x1F3FF) || (c >= 0xE0020 && c <= 0xE007F);
}

// Whether whoever reads sees one sign in it and the character before: vowel signs, letters that Hindi melts
// together, the parts of an emoji.
bool BelongsToLast(const std::u32string& text, size_t i) {
  constexpr char32_t kJoiner = 0x200D, kVirama = 0x94D;
  size_t letters = 0;  // of flags, each of which has two
  while (letters <= i && text[i - letters] >= 0x1F1E6 && text[i - letters] <= 0x1F1FF) ++letters;
  if (letters > 0) return letters % 2 == 0;
  return Joins(text[i]) || text[i - 1] == kJoiner || text[i - 1] == kVirama || CategoryOf(text[i])[0] == 'M';
}

const char* ScriptOf(char32_t c) {
  if ((c >= 0x600 && c < 0x780) || (c >= 0xFB50 && c < 0xFEFF)) return "Arab";
  if (c >= 0x900 && c < 0x980) return "Deva";
  return "Latn";
}

bool IsNeutral(char32_t c) {
  return c == ' ' || c == 0xA0 || (c < 0x40 && c > 0x20 && !(c >= '0' && c <= '9'));
}

// What one character needs to be set.
struct Character {
  char32_t point;
  Color color;
  int font = 0;
  const char* script = "Latn";
  FriBidiLevel level = 0;
};

// Gives each character its colour and takes the marks for it out of the text.
std::vector<Character> ReadMarkup(const std::u32string& text, Color plain, bool markup) {
  static const std::map<std::string, uint32_t, std::less<>> named = {
      {"red", 0xE0372F},    {"green", 0x35B120}, {"blue", 0x1E86E5},  {"yellow", 0xFFC93C},
      {"orange", 0xF2761B}, {"white", 0xFFFFFF}, {"black", 0x000000}, {"magenta", 0xC23BD9}};
  std::vector<Character> all;
  std::vector<Color> colors{plain};
  for (size_t i = 0; i < text.size(); ++i) {
    size_t end = markup && text[i] == '<' ? text.find(U'>', i) : text.npos;
    std::string mark = end == text.npos ? "" : FromCodePoints(text.substr(i + 1, end - i - 1));
    if (mark == "/color") {
      if (colors.size() > 1) colors.pop_back();
      i = end;
    } else if (mark.starts_with("color=")) {
      std::string value = mark.substr(6);
      auto known = named.find(value);
      colors.push_back(known != named.end() ? Color::Hex(known->second)
                                            : Color::From(value).value_or(colors.back()));
      i = end;
    } else {
      all.push_back({text[i], colors.back()});
    }
  }
  return all;
}

// A word, or the room between two, of one font, script and direction.
struct Word {
  TextLayout::Piece piece;
  FriBidiLevel level = 0;
  bool space = false, breaks = false;  // a new line may begin after it; it must
};

float Measure(const std::string& text, int font, bool rightToLeft, const char* script) {
  static std::unordered_map<std::string, float> known;
  if (known.size() > 20000) known.clear();
  std::string key = text + char('0' + font) + (rightToLeft ? '<' : '>');
  auto [entry, isNew] = known.try_emplace(std::move(key), 0.f);
  if (!isNew) return entry->second;
  TTF_Font* opened = FontFiles::Open(font, kMeasured, 0);
  if (!opened) return entry->second = 0.5f * float(ToCodePoints(text).size());
  FontFiles::Direct(opened, rightToLeft, script);
  int width = 0, height = 0;
  TTF_SizeUTF8(opened, text.c_str(), &width, &height);
  // Emoji are drawn pictures of one size, scaled to the line.
  if (FontFiles::IsEmoji(font)) return entry->second = height ? float(width) / float(height) * 1.1f : 0;
  return entry->second = float(width) / kMeasured;
}

// The language's direction, unless no letter is written that way: a name, a chat or "12 / 20" reads as it was
// meant in every language.
FriBidiParType DirectionOf(const std::vector<FriBidiCharType>& types, bool rightToLeft) {
  auto has = [&](bool turned) {
    return std::ranges::any_of(
        types, [&](auto type) { return FRIBIDI_IS_LETTER(type) && bool(FRIBIDI_IS_RTL(type)) == turned; });
  };
  return has(true) && (rightToLeft || !has(false)) ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_LTR;
}

// The level of each character, whose lowest bit says that it is written from right to left; false when there
// is none.
bool FindLevels(std::vector<Character>& text, bool rightToLeft) {
  std::vector<FriBidiChar> points;
  for (auto& c : text) points.push_back(c.point);
  auto length = FriBidiStrIndex(points.size());
  std::vector<FriBidiCharType> types(points.size());
  std::vector<FriBidiBracketType> brackets(points.size());
  std::vector<FriBidiLevel> levels(points.size());
  fribidi_get_bidi_types(points.data(), length, types.data());
  // A sign stays before its number in every direction, as "+25" does.
  for (size_t i = 0; i + 1 < points.size(); ++i) {
    bool isSign = (points[i] == '+' || points[i] == '-') && (i == 0 || points[i - 1] == ' ');
    if (isSign && points[i + 1] >= '0' && points[i + 1] <= '9') types[i] = FRIBIDI_TYPE_EN;
  }
  FriBidiParType base = DirectionOf(types, rightToLeft);
  fribidi_get_bracket_types(points.data(), length, types.data(), brackets.data());
  if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &base, levels.data()))
    return false;
  for (size_t i = 0; i < text.size(); ++i) text[i].level = levels[i];
  return true;
}

void FindFontsAndScripts(std::vector<Character>& text, bool header) {
  for (size_t i = 0; i < text.size(); ++i) {
    auto& c = text[i];
    bool joins = i > 0 && (Joins(c.point) || text[i - 1].point == 0x200D);
    bool emojiNext = i + 1 < text.size() && text[i + 1].point == 0xFE0F;
    c.font = joins ? text[i - 1].font : FontFiles::First(header, emojiNext ? U'\U0001F600' : c.point);
    c.script = joins || (IsNeutral(c.point) && i > 0) ? text[i - 1].script : ScriptOf(c.point);
  }
}

// One paragraph in reading order, as words whose widths count for a size of 1.
std::vector<Word> ToWords(std::vector<Character>& text, const TextRequest& request, int& characters) {
  std::vector<Word> words;
  if (text.empty() || !FindLevels(text, request.rightToLeft)) return words;
  FindFontsAndScripts(text, request.style.header);
  for (size_t i = 0; i < text.size();) {
    auto& first = text[i];
    bool space = first.point == ' ';
    size_t end = i + 1;
    while (end < text.size() && (text[end].point == ' ') == space && text[end].font == first.font &&
           text[end].script == first.script && text[end].level == first.level &&
           text[end].color == first.color)
      ++end;
    std::u32string part;
    for (size_t k = i; k < end; ++k) part += text[k].point;
    bool turned = first.level % 2;
    std::string utf8 = FromCodePoints(part);
    float width = Measure(utf8, first.font, turned, first.script);
    words.push_back(
        {{utf8, first.font, turned, first.script, first.color, {}, width, characters, int(end - i)},
         first.level,
         space});
    characters += int(end - i);
    i = end;
  }
  return words;
}

// From reading order to the order on the screen.
void Order(std::vector<Word>& line) {
  int highest = 0;
  for (auto& word : line) highest = std::max<int>(highest, word.level);
  for (int level = highest; level > 0; --level)
    for (size_t i = 0; i < line.size();) {
      size_t end = i;
      while (end < line.size() && line[end].level >= level) ++end;
      std::reverse(line.begin() + long(i), line.begin() + long(end));
      i = end + 1;
    }
}

// A word that is wider than a whole line is cut where the line ends.
void CutLongWords(std::vector<Word>& words, float width) {
  for (size_t i = 0; i < words.size(); ++i) {
    if (words[i].space || words[i].piece.width <= width || words[i].piece.count < 2) continue;
    auto points = ToCodePoints(words[i].piece.text);
    size_t keep = std::clamp(size_t(double(points.size()) * width / words[i].piece.width), size_t(1),
                             points.size() - 1);
    auto measured = [&](const std::u32string& part) {
      auto& p = words[i].piece;
      return Measure(FromCodePoints(part), p.font, p.rightToLeft, p.script);
    };
    while (keep > 1 && measured(points.substr(0, keep)) > width) --keep;
    while (keep > 1 && BelongsToLast(points, keep)) --keep;
    Word rest = words[i];
    auto shorten = [&](Word& word, const std::u32string& part) {
      word.piece.width = measured(part);
      word.piece.text = FromCodePoints(part);
      word.piece.count = int(part.size());
    };
    rest.piece.first += int(keep);
    shorten(rest, points.substr(keep));
    shorten(words[i], points.substr(0, keep));
    words[i].breaks = true;
    words.insert(words.begin() + long(i) + 1, std::move(rest));
  }
}

// How wide the words are that follow each other from there without a space.
float TogetherFrom(const std::vector<Word>& words, size_t first) {
  float width = 0;
  for (size_t i = first; i < words.size() && !words[i].space; ++i) {
    width += words[i].piece.width;
    if (words[i].breaks) break;
  }
  return width;
}

struct Line {
  std::vector<Word> words;
  float width = 0;
};

// Breaks a paragraph where it would become wider than that; all widths count for a size of 1.
void Break(std::vector<Word> paragraph, float limit, std::vector<Line>& lines) {
  if (std::isfinite(limit)) CutLongWords(paragraph, limit);
  Line line;
  auto endLine = [&] {
    while (!line.words.empty() && line.words.back().space) {
      line.width -= line.words.back().piece.width;
      line.words.pop_back();
    }
    lines.push_back(std::exchange(line, {}));
  };
  bool isTooWide = false;  // what stands together here, for any line
  for (size_t i = 0; i < paragraph.size(); ++i) {
    bool isForced = i > 0 && paragraph[i - 1].breaks;
    bool begins = i == 0 || paragraph[i - 1].space || isForced;
    // What stands together without a space stays together, though its fonts or colours differ, unless no line
    // could hold it.
    float needed = begins ? TogetherFrom(paragraph, i) : paragraph[i].piece.width;
    if (begins) isTooWide = needed > limit;
    bool mayBreak = !paragraph[i].space && (begins || isTooWide);
    bool isFull = mayBreak && line.width > 0 && needed > 0 && line.width + needed > limit;
    if (!line.words.empty() && (isForced || isFull)) endLine();
    if (line.words.empty() && paragraph[i].space && i > 0) continue;
    line.width += paragraph[i].piece.width;
    line.words.push_back(paragraph[i]);
  }
  endLine();
}

// The narrowest limit that makes no more lines: they are about equally long then, and no last word stands
// alone.
float EvenLimit(const std::vector<Word>& paragraph, float limit) {
  constexpr int kHalvings = 6;
  auto count = [&](float width) {
    std::vector<Line> lines;
    Break(paragraph, width, lines);
    return lines.size();
  };
  size_t fewest = count(limit);
  float narrow = 0;
  for (size_t i = 0; i < paragraph.size(); ++i) narrow = std::max(narrow, TogetherFrom(paragraph, i));
  if (fewest == 1 || narrow >= limit) return limit;
  if (count(narrow) == fewest) return narrow;
  for (int i = 0; i < kHalvings; ++i) {
    float middle = (narrow + limit) / 2;
    (count(middle) == fewest ? limit : narrow) = middle;
  }
  return limit;
}

// Sets all paragraphs at one size.
TextLayout Set(const std::vector<std::vector<Word>>& paragraphs, const TextRequest& request, float size,
               int characters, bool isEven = false) {
  float limit = request.width > 0 ? request.width / size + kSlack : HUGE_VALF, widest = 0;
  std::vector<Line> lines;
  for (auto& paragraph : paragraphs) Break(paragraph, isEven ? EvenLimit(paragraph, limit) : limit, lines);
  for (auto& line : lines) widest = std::max(widest, line.width);

  float step = size * kLineHeight * request.lineSpacing, slack = size * kSlack;
  float room = request.width > 0 ? request.width : widest * size;
  TextLayout layout;
  layout.fontSize = size;
  layout.characters = characters;
  layout.size = {widest * size, size * kLineHeight + step * float(lines.size() - 1)};
  layout.lines = int(lines.size());
  layout.fits =
      layout.size.x <= room + slack && (request.height <= 0 || layout.size.y <= request.height + slack);
  for (size_t i = 0; i < lines.size(); ++i) {
    auto& [words, width] = lines[i];
    Order(words);
    auto align = request.align;
    float left = align == TextAlign::Center                           ? (room - width * size) / 2
                 : (align == TextAlign::Start) == request.rightToLeft ? room - width * size
                                                                      : 0;
    for (auto& word : words) {
      word.piece.place = {left, float(i) * step + size * 0.86f};
      word.piece.width *= size;
      left += word.piece.width;
      (word.space ? layout.spaces : layout.pieces).push_back(std::move(word.piece));
    }
  }
  return layout;
}

std::shared_ptr<const TextLayout> Build(const TextRequest& request) {
  auto characters = ReadMarkup(ToCodePoints(request.text), request.style.color, request.markup);
  std::vector<std::vector<Word>> paragraphs;
  int count = 0;
  std::vector<Character> paragraph;
  for (auto& c : characters) {
    if (c.point == '\n') {
      paragraphs.push_back(ToWords(paragraph, request, count));
      paragraph.clear();
    } else if (c.point >= ' ') {
      paragraph.push_back(c);
    }
  }
  paragraphs.push_back(ToWords(paragraph, request, count));

  float size = request.style.size;
  auto layout = Set(paragraphs, request, size, count);
  // A text that may shrink keeps its words whole as long as it can.
  auto good = [&](const TextLayout& l) {
    if (!l.fits) return false;
    float longest = 0;
    for (auto& p : paragraphs)
      for (size_t i = 0; i < p.size(); ++i) longest = std::max(longest, TogetherFrom(p, i));
    return request.width <= 0 || (longest - kSlack) * l.fontSize <= request.width;
  };
  while (request.smallest > 0 && !good(layout) && size > request.smallest) {
    size = std::max(request.smallest, size * 0.94f);
    layout = Set(paragraphs, request, size, count);
  }
  if (request.align == TextAlign::Center && layout.lines > int(paragraphs.size()))
    layout = Set(paragraphs, request, size, count, /*isEven=*/true);
  return std::make_shared<TextLayout>(std::move(layout));
}

struct Hash {
  size_t operator()(const TextRequest& r) const {
    size_t h = std::hash<std::string>()(r.text);
    for (float f : {r.style.size, r.width, r.height, r.style.color.r, r.style.color.g})
      h = h * 31 + std::hash<float>()(f);
    return h;
  }
};

}  // namespace

std::shared_ptr<const TextLayout> TextLayout::Make(const TextRequest& request) {
  static std::unordered_map<TextRequest, std::shared_ptr<const TextLayout>, Hash> made;
  if (made.size() > kKept) made.clear();
  auto& layout = made[request];
  if (!layout) layout = Build(request);
  return layout;
}

bool TextLayout::ReadsLeftwards(const TextRequest& request) {
  std::vector<FriBidiCharType> types;
  for (char32_t c : ToCodePoints(request.text)) types.push_back(fribidi_get_bidi_type(c));
  return DirectionOf(types, request.rightToLeft) == FRIBIDI_PAR_RTL;
}

std::vector<TextLayout::Gap> TextLayout::Gaps(TextRequest request) {
  // A mark without a width ends each line: so an empty one has a gap too, and so has the end after a space.
  constexpr char32_t kEnd = 0x200B, kJoiner = 0x200D;
  std::string end = FromCodePoint(kEnd);
  auto drawn = Make(request);
  request.style.size = drawn->fontSize;  // spaces at the end don't make it smaller
  request.smallest = 0;
  request.text = Replace(request.text, "\n", end + "\n") + end;
  auto layout = Make(request);
  std::vector<Gap> gaps;
  auto add = [&](const Piece& piece, size_t i, const std::u32string& points) {
    // A letter that joins the next one is narrower than alone.
    bool joins = i < points.size() && FRIBIDI_JOINS_RIGHT(fribidi_get_joining_type(points[i]));
    std::u32string before = points.substr(0, i) + std::u32string(joins, kJoiner);
    float width =
        Measure(FromCodePoints(before), piece.font, piece.rightToLeft, piece.script) * layout->fontSize;
    float x = piece.place.x + (piece.rightToLeft ? piece.width - width : width);
    if (request.width > 0) x = std::clamp(x, 0.f, request.width);
    gaps.push_back({size_t(piece.first) + i, {x, piece.place.y - 0.28f * layout->fontSize}});
  };
  size_t words = 0;
  for (auto piece : layout->pieces) {
    auto points = ToCodePoints(piece.text);
    if (points.back() == kEnd) points.pop_back();
    // Spaces that end a line move no word.
    if (!points.empty() && words < drawn->pieces.size()) piece.place.x = drawn->pieces[words++].place.x;
    for (size_t i = 0; i <= points.size(); ++i)
      if (i == 0 || i == points.size() || !BelongsToLast(points, i)) add(piece, i, points);
  }
  // Beside a word its own gap counts.
  for (auto& piece : layout->spaces)
    for (size_t i = 0; i < size_t(piece.count); ++i)
      if (std::ranges::find(gaps, size_t(piece.first) + i, &Gap::place) == gaps.end())
        add(piece, i, ToCodePoints(piece.text));
  return gaps;
}
