/*
 * Picks a font file for each character and hands out its opened font in the size asked for.
 * `First` chooses the file and remembers the answer; `Open` loads that file on its first use and
 * afterwards only changes its size and outline. Both share one state, which a new folder discards,
 * so fonts and choices from the old folder end there.
 */
#include "engine/draw/FontFiles.h"

#include <unordered_map>
#include <utility>

#include "base/Log.h"
#include "engine/draw/TextLayout.h"

namespace {

// Header and body faces stand side by side, so that a fallback keeps the weight.
constexpr const char* kFiles[] = {"HeaderLatin", "BodyLatin",      "HeaderArabic", "BodyArabic", "NotoSans",
                                  "NotoArabic",  "NotoDevanagari", "NotoEmoji",    "NotoSymbols"};
constexpr int kCount = int(std::size(kFiles)), kEmoji = kCount - 2, kNeutral = 4;

// Each file is opened once and changes its size: what is known of its letters and how they join takes up to a
// megabyte.
struct Opened {
  std::string folder = "fonts";
  struct File {
    TTF_Font* font = nullptr;
    int pixels = 0, outline = 0;
    bool broken = false;
  } files[kCount];
  std::unordered_map<uint32_t, int> chosen;
  bool begun = false;
};
Opened& All() {
  static Opened opened;
  return opened;
}

}  // namespace

void Fonts::SetFolder(const std::string& folder) {
  auto& all = All();
  if (all.folder == folder) return;
  for (auto& file : all.files) {
    if (file.font) TTF_CloseFont(file.font);
  }
  // Survives the reset below, since the library stays initialised and `Open` would otherwise call
  // `TTF_Init` again.
  bool begun = all.begun;
  all = {};
  all.folder = folder;
  all.begun = begun;
}

bool FontFiles::IsEmoji(int font) {
  return font == kEmoji;
}

TTF_Font* FontFiles::Open(int font, int pixels, int outline) {
  auto& all = All();
  if (!all.begun) all.begun = TTF_Init() == 0;
  auto& file = all.files[font];
  if (file.broken) return nullptr;
  if (!file.font) {
    file.font = TTF_OpenFont((all.folder + "/" + kFiles[font] + ".ttf").c_str(), file.pixels = pixels);
    file.broken = !file.font;  // another one draws its characters
    if (file.broken) {
      Log::Error("the font {} can't be used: {}", kFiles[font], TTF_GetError());
      return nullptr;
    }
    TTF_SetFontHinting(file.font, TTF_HINTING_NONE);
  }
  if (std::exchange(file.pixels, pixels) != pixels) TTF_SetFontSize(file.font, pixels);
  if (std::exchange(file.outline, outline) != outline) TTF_SetFontOutline(file.font, outline);
  return file.font;
}

int FontFiles::First(bool header, char32_t c) {
  auto& chosen = All().chosen;
  // The lowest bit of the key holds the style: 'A', which is 65, is kept under 131 for headers and
  // 130 for bodies.
  auto [entry, isNew] = chosen.try_emplace(uint32_t(c) << 1 | header, 0);
  if (!isNew) return entry->second;
  int fallback = -1;
  for (int i = 0; i < kCount; ++i) {
    if (i < kNeutral && (i % 2 == 0) != header) continue;
    // A search leaves the files it tries at 40 pixels without an outline, so `Open` has to come
    // after it with the real size.
    TTF_Font* font = Open(i, 40, 0);
    if (font && fallback < 0) fallback = i;
    if (font && TTF_GlyphIsProvided32(font, c)) return chosen[uint32_t(c) << 1 | header] = i;
  }
  // No file has the character, so the first that opens is remembered, or 0 when none does.
  return chosen[uint32_t(c) << 1 | header] = std::max(fallback, 0);
}

void FontFiles::Direct(TTF_Font* font, bool rightToLeft, const char* script) {
  TTF_SetFontDirection(font, rightToLeft ? TTF_DIRECTION_RTL : TTF_DIRECTION_LTR);
  TTF_SetFontScriptName(font, script);
}
