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
