#include "engine/draw/FontFiles.h"

#include <map>
#include <tuple>
#include <unordered_map>

#include "base/Files.h"
#include "base/Log.h"
#include "engine/draw/TextLayout.h"

namespace {

// Header and body faces stand side by side, so that a fallback keeps the weight.
constexpr const char* kFiles[] = {"HeaderLatin", "BodyLatin",      "HeaderArabic", "BodyArabic", "NotoSans",
                                  "NotoArabic",  "NotoDevanagari", "NotoEmoji",    "NotoSymbols"};
constexpr int kCount = int(std::size(kFiles)), kEmoji = kCount - 2, kNeutral = 4;

struct Opened {
  std::string folder = "fonts";
  std::string bytes[kCount];
  bool read[kCount] = {}, broken[kCount] = {};
  std::map<std::tuple<int, int, int>, TTF_Font*> fonts;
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
  for (auto& [key, font] : all.fonts) TTF_CloseFont(font);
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
  if (!all.read[font]) {
    all.read[font] = true;
    if (auto bytes = Files::Read(all.folder + "/" + kFiles[font] + ".ttf"))
      all.bytes[font] = std::move(*bytes);
  }
  if (all.bytes[font].empty() || all.broken[font]) return nullptr;
  auto known = all.fonts.find({font, pixels, outline});
  if (known != all.fonts.end()) return known->second;
  auto& bytes = all.bytes[font];
  TTF_Font* opened = TTF_OpenFontRW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1, pixels);
  if (!opened) {
    Log::Error("the font {} can't be used: {}", kFiles[font], TTF_GetError());
    all.broken[font] = true;  // another one draws its characters
    return nullptr;
  }
  TTF_SetFontHinting(opened, TTF_HINTING_NONE);
  if (outline) TTF_SetFontOutline(opened, outline);
  return all.fonts[{font, pixels, outline}] = opened;
}

int FontFiles::First(bool header, char32_t c) {
  auto& chosen = All().chosen;
  auto [entry, isNew] = chosen.try_emplace(uint32_t(c) << 1 | header, 0);
  if (!isNew) return entry->second;
  int fallback = -1;
  for (int i = 0; i < kCount; ++i) {
    if (i < kNeutral && (i % 2 == 0) != header) continue;
    TTF_Font* font = Open(i, 40, 0);
    if (font && fallback < 0) fallback = i;
    if (font && TTF_GlyphIsProvided32(font, c)) return chosen[uint32_t(c) << 1 | header] = i;
  }
  return chosen[uint32_t(c) << 1 | header] = std::max(fallback, 0);
}

void FontFiles::Direct(TTF_Font* font, bool rightToLeft, const char* script) {
  TTF_SetFontDirection(font, rightToLeft ? TTF_DIRECTION_RTL : TTF_DIRECTION_LTR);
  TTF_SetFontScriptName(font, script);
}
