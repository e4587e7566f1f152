#include "match/board/SkinArt.h"

#include "match/board/SeatArt.h"
#include "net/EquippedItem.h"

std::string TokenArt(EColor color, int tokensId) {
  constexpr const char* figures[EquippedItem::kTokenSets] = {"king-", "star-", "tower-", "knight-"};
  bool isKnown = tokensId >= 0 && tokensId < EquippedItem::kTokenSets;
  return std::string("tokens/") + (isKnown ? figures[tokensId] : "") + ArtNameOf(color);
}

Color DiceTone(int diceId) {
  constexpr uint32_t tones[EquippedItem::kDice] = {0xFFD964, 0x9BE8FF, 0xFFB3C9,
                                                   0xB9F28D, 0xD3B8FF, 0xFFB27A};
  bool isKnown = diceId >= 0 && diceId < EquippedItem::kDice;
  return isKnown ? Color::Hex(tones[diceId]) : Color();
}

std::string FrameArt(EColor color, int frameId) {
  constexpr const char* metals[EquippedItem::kFrames] = {"bronze", "silver", "gold", "violet"};
  bool isKnown = frameId >= 0 && frameId < EquippedItem::kFrames;
  return "people/frame-" + (isKnown ? metals[frameId] : ArtNameOf(color));
}

BoardTones ThemeTone(int themeId) {
  constexpr uint32_t tones[EquippedItem::kThemes][3] = {{0xFF9AC8, 0xFFC9DC, 0xFFE9F1},   // rose
                                                        {0x8FE3A0, 0xC9F2A6, 0xF1F8DA},   // meadow
                                                        {0x9FD4FF, 0xC8F0FF, 0xE6F7FF},   // ice
                                                        {0xFFB48A, 0xFFD0A0, 0xFFF0D8}};  // sunset
  if (themeId < 1 || themeId > EquippedItem::kThemes) return {};
  auto& [sky, frame, cell] = tones[themeId - 1];
  return {Color::Hex(sky), Color::Hex(frame), Color::Hex(cell)};
}
