#include "match/board/SkinArt.h"

#include <fmt/format.h>

#include <algorithm>

#include "chests/ChestRewards.h"
#include "match/board/SeatArt.h"
#include "net/EquippedItem.h"

namespace {

// In the order of their ids.
constexpr const char* kDice[] = {"classic", "ember", "frost", "candy", "sprout", "night",
                                 "royal",   "ocean", "melon", "robot", "kitty",  "dragon"};
constexpr const char* kTokens[] = {"classic", "king", "knight", "star", "tower"};
constexpr const char* kFrames[] = {"plain", "crown", "wings", "blaze", "stars", "laurel"};
constexpr const char* kThemes[] = {"classic", "space", "candy", "jungle", "ice"};

template <class T, size_t N>
const T& LookOf(const T (&looks)[N], int id) {
  return looks[id >= 0 && id < int(N) ? id : 0];
}

}  // namespace

std::string ItemArt(EquipmentItemType kind, int id) {
  switch (kind) {
    case EquipmentItemType::DICE:
      return std::string("items/dice-") + LookOf(kDice, id);
    case EquipmentItemType::FRAME:
      return std::string("items/frame-") + LookOf(kFrames, id);
    case EquipmentItemType::TOKEN:
      return std::string("items/tokens-") + LookOf(kTokens, id);
    case EquipmentItemType::THEME:
      return std::string("items/board-") + LookOf(kThemes, id);
    case EquipmentItemType::AVATAR:
      return fmt::format("people/{:02}", std::max(id, 0));
    case EquipmentItemType::EMOJI:
      return fmt::format("emojis/{}", std::max(id, 0));
  }
  return "icons/gift";
}

std::string TokenArt(EColor color, int tokensId) {
  std::string set = LookOf(kTokens, tokensId), seat = ArtNameOf(color);
  return "tokens/" + (set == kTokens[0] ? seat : set + "-" + seat);
}

Color DiceTone(int diceId) {
  constexpr uint32_t tones[] = {0xFFFFFF, 0xFFB27A, 0x9BE8FF, 0xFFB3C9, 0xB9F28D, 0xB9B0FF,
                                0xFFD964, 0x8FD8FF, 0xFF9F9F, 0xC9D2EE, 0xFFDDA8, 0xD3B8FF};
  return Color::Hex(LookOf(tones, diceId));
}

std::string FrameArt(EColor color, int frameId) {
  std::string frame = LookOf(kFrames, frameId);
  return "people/frame-" + (frame == kFrames[0] ? ArtNameOf(color) : frame);
}

BoardTones ThemeTone(int themeId) {
  constexpr uint32_t tones[][3] = {{0xFFFFFF, 0xFFFFFF, 0xFFFFFF},
                                   {0x9FD4FF, 0xC8B8FF, 0xE6E0FF},
                                   {0xFF9AC8, 0xFFC9DC, 0xFFE9F1},
                                   {0x8FE3A0, 0xC9F2A6, 0xF1F8DA},
                                   {0x9FD4FF, 0xC8F0FF, 0xE6F7FF}};
  auto& [sky, frame, cell] = LookOf(tones, themeId);
  return {Color::Hex(sky), Color::Hex(frame), Color::Hex(cell)};
}
