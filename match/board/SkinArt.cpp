/*
 * Turns item ids into the names of pictures and effects. LookOf reads the tables by position and
 * sends an id outside of them to entry 0, so the functions that use it need no range check of
 * their own. Several of them then compare the look with entry 0, because the plain pictures are
 * named by another pattern than the rest. Nothing is stored here: a result follows from the
 * arguments, and for avatars also from what ArtStore has.
 */
#include "match/board/SkinArt.h"

#include <fmt/format.h>

#include <algorithm>

#include "chests/ChestRewards.h"
#include "engine/draw/Art.h"
#include "match/board/SeatArt.h"

namespace {

// In the order of their ids.
constexpr const char* kDice[] = {"classic", "ember", "frost", "candy", "sprout", "night",
                                 "royal",   "ocean", "melon", "robot", "kitty",  "dragon"};
// New looks belong at the end of a table, since one put in between shifts the ids of those behind
// it.
constexpr const char* kTokens[] = {"classic", "king", "knight", "star", "tower"};
constexpr const char* kFrames[] = {"plain", "crown", "wings", "blaze", "stars", "laurel"};
constexpr const char* kThemes[] = {"classic", "space", "candy", "jungle", "ice"};

constexpr int kFreeFaces = 24;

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
      // A picture under the avatar's own id wins. Without one, ids 1 to 23 give a numbered face,
      // such as people/07 for 7, while 24 and -1 both end at people/00.
      if (std::string bought = fmt::format("items/avatar-{}", id); ArtStore::Has(bought)) return bought;
      return fmt::format("people/{:02}", id > 0 && id < kFreeFaces ? id : 0);
    case EquipmentItemType::EMOJI:
      return fmt::format("emojis/{}", std::max(id, 0));
  }
  return "icons/gift";
}

std::string TokenArt(EColor color, int tokensId) {
  std::string set = LookOf(kTokens, tokensId), seat = ArtNameOf(color);
  // Id 2 gives tokens/knight- and then the seat's name; id 0 gives the seat's name alone.
  return "tokens/" + (set == kTokens[0] ? seat : set + "-" + seat);
}

std::string DiceArt(int diceId, int value) {
  std::string look = LookOf(kDice, diceId);
  // The value is held within 1 to 6: look 0 with value 0 gives dice/face-1, look 1 with value 9
  // gives dice/ember-6.
  return fmt::format("dice/{}-{}", look == kDice[0] ? "face" : look, std::clamp(value, 1, 6));
}

std::string FrameArt(int frameId, const std::string& plain) {
  std::string frame = LookOf(kFrames, frameId);
  return "people/frame-" + (frame == kFrames[0] ? plain : frame);
}

std::string EffectOf(EquipmentItemType kind, int id) {
  constexpr struct {
    const char *item, *effect;
  } moving[] = {{"items/dice-ember", "EffectSparks"},
                {"items/dice-royal", "EffectGlitter"},
                {"items/dice-dragon", "EffectBreath"},
                {"items/frame-wings", "EffectFeathers"},
                {"items/frame-blaze", "EffectSparks"}};
  // Matches by the picture's name, so a look renamed in its table must be renamed above too. DICE
  // with id 1 becomes items/dice-ember and gets EffectSparks; an unknown id becomes the plain
  // look, which has no effect.
  std::string item = ItemArt(kind, id);
  for (auto& [name, effect] : moving)
    if (item == name) return effect;
  return "";
}

std::string ThemeArt(const std::string& part, int themeId) {
  std::string theme = LookOf(kThemes, themeId);
  return theme == kThemes[0] ? part : part + "-" + theme;
}

std::string ThemeCorner(int themeId) {
  std::string corner = ThemeArt("board/corner", themeId);
  // Id 1 gives board/corner-space. An empty result stands for the plain theme, and so for unknown
  // ids too.
  return corner == "board/corner" ? "" : corner;
}
