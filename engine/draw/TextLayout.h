#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Record.h"
#include "engine/Geometry.h"

// How a kind of text looks. The kinds stand in assets/styles.xml.
struct TextStyle {
  bool header = false;  // the heavier typeface
  float size = 40;
  Color color;
  Color outline{0, 0, 0, 0};
  float outlineWidth = 0;  // as a part of the size
  Color shadow{0, 0, 0, 0};
  float drop = 0;  // how far the shadow falls, as a part of the size
  bool operator==(const TextStyle&) const = default;
};

enum class TextAlign { Start, Center, End };  // with the direction of the language
ENUM_NAMES(TextAlign, Start, Center, End)

// What is to be set.
struct TextRequest {
  std::string text;  // in reading order
  TextStyle style;
  float width = 0;     // wraps there; 0 for one line for each line of the text
  float height = 0;    // with `smallest`: what it must fit into
  float smallest = 0;  // the size it may shrink to until it fits; 0 for not at all
  float lineSpacing = 1;
  TextAlign align = TextAlign::Center;
  bool markup = false;  // takes <color=#RRGGBB> or <color=red> as such; else it shows
  bool rightToLeft = false;
  bool operator==(const TextRequest&) const = default;
};

// A text set into lines: shaped and ordered by script and direction, measured in reference units. Wherever it
// is drawn, it has this size.
class TextLayout {
 public:
  // Kept for as long as it is used often.
  static std::shared_ptr<const TextLayout> Make(const TextRequest& request);

  struct Piece {
    std::string text;
    int font;
    bool rightToLeft;
    const char* script;
    Color color;
    Vec2 place;  // of its baseline's left end, from the layout's upper left corner, y down
    float width;
    int first;  // how many characters of the text come before it
    int count;
  };
  Vec2 size;  // of the widest line and all lines
  float fontSize = 0;
  int lines = 0, characters = 0;
  bool fits = true;
  std::vector<Piece> pieces, spaces;  // the words, and what is between them

  // Where a caret can stand.
  struct Gap {
    size_t place;  // how many characters of the text come before it, line ends too
    Vec2 middle;   // from the layout's upper left corner, y down
  };
  static std::vector<Gap> Gaps(TextRequest request);
  static bool ReadsLeftwards(const TextRequest& request);
};

// The typefaces. The first one that has a character draws it.
class Fonts {
 public:
  static void SetFolder(const std::string& folder);
};
