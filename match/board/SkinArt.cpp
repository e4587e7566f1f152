#include "match/board/SkinArt.h"

#include <iterator>

#include "match/board/SeatArt.h"

std::string TokenArt(EColor color, int tokensId) {
  constexpr const char* figures[] = {"king-", "star-", "tower-", "knight-"};
  bool isKnown = tokensId >= 0 && tokensId < int(std::size(figures));
  return std::string("tokens/") + (isKnown ? figures[tokensId] : "") + ArtNameOf(color);
}

Color DiceTone(int diceId) {
  constexpr uint32_t tones[] = {0xFFD964, 0x9BE8FF, 0xFFB3C9, 0xB9F28D, 0xD3B8FF, 0xFFB27A};
  bool isKnown = diceId >= 0 && diceId < int(std::size(tones));
  return isKnown ? Color::Hex(tones[diceId]) : Color();
}
